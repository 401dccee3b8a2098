namespace kq.skill;

/// <summary>The steps of a skill action, as the scripts number them.</summary>
public static class SkillActionCode
{
    public const int START = 0;
    public const int SING = 1;
    public const int PREPARE = 2;
    public const int FLY = 3;
    public const int ACTION = 4;

    /// <summary>The caster of a main skill shrinks back.</summary>
    public const int SHRINK = 5;

    /// <summary>The caster shrinks back as for <see cref="SHRINK"/>, after a main skill that was broken.</summary>
    public const int BROKEN = 6;
    public const int END = 7;
}
