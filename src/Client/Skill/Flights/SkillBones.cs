namespace kq.skill;

/// <summary>The bones that flights, wires and bullets aim at. The model itself stands in for a missing bone.</summary>
static class SkillBones
{
    public const string TORSO = "QuGan";
    public const string GROUND = "DiMian";
}
