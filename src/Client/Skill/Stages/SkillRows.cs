namespace kq.skill;

/// <summary>Look-ups in the skill tables. A missing row is null, a missing list value 0.</summary>
static class SkillRows
{
    /// <summary>Returns the skill row and the show row of an action's skill; null when either is missing.</summary>
    public static (SkillConfig Skill, SkillShowConfig Show)? Of(SkillActionData info) =>
        Skill((int)info.skillid) is { } skill && Show(skill.id) is { } show ? (skill, show) : null;

    public static SkillConfig? Skill(int id) => ConfigAsset.Instance.GetById<SkillConfig>(id);

    public static SkillShowConfig? Show(int id) => ConfigAsset.Instance.GetById<SkillShowConfig>(id);

    public static EffectConfig? Effect(string? id) => string.IsNullOrEmpty(id) ? null : ConfigAsset.Instance.GetById<EffectConfig>(id);

    public static int At(this int[]? values, int index) => index < values?.Length ? values[index] : 0;

    /// <summary>
    /// Calls <paramref name="show"/> with index and row of each listed effect that has a row. A failure is logged and does not stop the
    /// others.
    /// </summary>
    public static void ForEachEffect(string[]? ids, Action<int, EffectConfig> show)
    {
        for (int i = 0; i < ids?.Length; i++)
        {
            try
            {
                if (Effect(ids[i]) is { } effect)
                    show(i, effect);
            }
            catch (Exception e)
            {
                LoggerHelper.Except(e, "skill effect:" + ids[i]);
            }
        }
    }
}
