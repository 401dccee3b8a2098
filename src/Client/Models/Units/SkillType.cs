/// <summary>What a skill is aimed at.</summary>
[LuaVisible("SkillType")]
public static class SkillType
{
    public const int TO_HERO = 0;
    public const int TO_SOLDIER = 1;
}
