namespace kq.skill;

/// <summary>The <c>skilltype</c> of a skill action. Any other value is an ordinary skill.</summary>
static class SkillKind
{
    public const uint MAIN = 1;

    /// <summary>A super skill, which is always a cinematic.</summary>
    public const uint SUPER = 2;

    /// <summary>A skill whose start effects are drawn on the main skill's layer.</summary>
    public const uint HIGHLIGHTED = 3;

    /// <summary>A skill that neither turns nor poses its caster.</summary>
    public const uint WITHOUT_POSE = 4;

    public static bool MayBeCinematic(SkillActionData info) => info.skilltype is SUPER or HIGHLIGHTED;

    /// <summary>Returns whether the action is the unit's refined skill, whose effects have a layer of their own.</summary>
    public static bool IsRefined(IUnitBase unit, SkillActionData info) => unit.unitInfo.hero?.godSkillRefineSkillID == info.skillid;
}
