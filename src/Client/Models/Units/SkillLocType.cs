/// <summary>Where a skill's effect is placed.</summary>
[LuaVisible("SkillLocType")]
public static class SkillLocType
{
    /// <summary>
    /// C# copies a const into the code that uses it, so changing a number means rebuilding
    /// dependent assemblies.
    /// </summary>
    public const int Attack_pos = 0;
    public const int Attack_area = 1;
    public const int Attack_self = 2;
    public const int Self_area = 3;
    public const int Attack_self_by_world = 4;
    public const int Attack_pos_by_world = 5;
}
