namespace kq.skill;

/// <summary>The bones that flights, wires and bullets aim at. A model without one answers with itself.</summary>
static class SkillBones
{
    public const string TORSO = "QuGan";
    public const string GROUND = "DiMian";
}
