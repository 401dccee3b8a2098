namespace kq.cfgutil;

/// <summary>Durations, reach and costs from the rows of the skill table.</summary>
public static class SkillConfigUtil
{
    const int COSTS_ANGER = 1;

    /// <param name="x">The distance in world units.</param>
    public static bool CanAttack(SkillConfig cfg, float x, float y) =>
        cfg.range switch
        {
            [1 or 4, ..] => x <= cfg.dist / 1000f,
            [3, ..] => x <= cfg.dist / 2000f,
            [2 or 6, ..] => true,
            _ => false,
        };

    /// <summary>Returns the life time, in seconds, of the effects of a skill that strikes in beats; 0 for all other skills.</summary>
    public static float GetSkillEffectLiveTime(int skillID) =>
        ConfigAsset.Instance.GetById<SkillConfig>(skillID) is { casttype: [2 or 4 or 5, ..] } cfg && CastingTime(cfg) is { } seconds
            ? seconds + cfg.synctime / 1000f
            : 0;

    /// <summary>Returns the seconds that the caster of a channelled skill keeps its pose; 0 for all other skills.</summary>
    public static float GetSkillAnimaLiveTime(int skillID) =>
        ConfigAsset.Instance.GetById<SkillConfig>(skillID) is { casttype: [2, ..] } cfg ? CastingTime(cfg) ?? 0 : 0;

    /// <summary>Returns the rage that a skill costs: the hero's maximum for a skill that costs rage, otherwise 0.</summary>
    public static float GetSkillCost(SkillConfig skillCfg, Role role, out int skillCostType)
    {
        skillCostType = skillCfg.consume is [var type, ..] ? type : 0;
        return skillCostType == COSTS_ANGER ? role.unitInfo.angerMax : 0;
    }

    static float? CastingTime(SkillConfig cfg)
    {
        if (cfg.casttype is [_, var interval, var beats])
            return cfg.starttm / 1000f + interval / 1000f * beats;
        Log.Error("skill casettype error, skill id：" + cfg.id);
        return null;
    }
}
