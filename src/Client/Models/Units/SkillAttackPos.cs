/// <summary>Where a unit stands while it uses a skill.</summary>
[LuaVisible("SkillAttackPos")]
public static class SkillAttackPos
{
    public const int self = 0;
    public const int middle = 1;
    public const int targetPos = 2;
}
