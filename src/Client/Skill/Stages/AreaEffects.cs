/*
 * Area effects are placed according to the first elements of range2 and casttype. Show reads both
 * once and, for each listed effect that has a row, runs Create and then Keep with the new handle.
 * Both ask Lasts, so the life time and the registration with owners follow the same rule.
 * SkillStageStart builds one instance for an action.
 */
using kq.cfgutil;
using kq.model;

namespace kq.skill;

/// <summary>The effects that cover a skill's area from its start on: the <c>effect</c> list of its show row.</summary>
sealed class AreaEffects(SkillStageHandler stages, SkillActionData info, SkillConfig skill, Role attacker, Role target)
{
    // values of the first element of SkillConfig.range2
    const int AROUND_CASTER = 3;
    const int AROUND_TARGET = 5;

    // values of the first element of SkillConfig.casttype
    const int CHANNELLED = 2;
    const int LASTS_WITH_UNIT = 4;
    const int LASTS_ALONE = 5;
    const int WITHOUT_AREA = 9;

    const int AMID_TARGETS = 1;

    public void Show(SkillShowConfig show)
    {
        if (skill.range2 is not [int range, ..] || skill.casttype is not [int cast, ..] || cast == WITHOUT_AREA)
            return;
        // Delays are milliseconds matched by index: 1500 becomes 1.5 seconds, and an effect beyond
        // the end of effectDelay starts at once.
        SkillRows.ForEachEffect(show.effect, (i, effect) => Keep(Create(effect, range, cast, show.effectDelay.At(i) / 1000f), range, cast));
    }

    static bool Lasts(int range, int cast) =>
        range is (AROUND_CASTER or AROUND_TARGET) && cast is (CHANNELLED or LASTS_WITH_UNIT or LASTS_ALONE);

    int Create(EffectConfig effect, int range, int cast, float delay)
    {
        bool lasts = Lasts(range, cast);
        // A lasting effect gets no bone and stays at its point; a brief one around the caster
        // hangs on the bone that its row names.
        var bone = range == AROUND_CASTER && !lasts ? attacker.GetBone(effect.bind) : null;
        var point = range == AROUND_CASTER ? attacker.Position with { Y = 0 } : Centre();
        // With casttype [2, 500, 4], starttm 300 and synctime 200, a lasting effect lives 0.3 + 2
        // + 0.2 = 2.5 seconds.
        float life = lasts ? SkillConfigUtil.GetSkillEffectLiveTime(skill.id) : 0;
        // The body must exist here; SkillStageStart checks it after its broadcasts, before it
        // calls Show.
        var direction = attacker.GetBody()!.Forward;
        return EffectManager
            .GetInst()
            .CreateEffect(effect.id, bone, point, direction, (int)info.unitid, life, delay, layer: LayerConst.DEFAULT);
    }

    /// <summary>Registers the effect's handle with each owner that may end the effect early.</summary>
    void Keep(int handle, int range, int cast)
    {
        stages.SaveSkillEffect(info.unitid, handle);
        bool lasts = Lasts(range, cast);
        if (lasts && cast == CHANNELLED)
        {
            attacker.SaveInterruptEffect(handle);
            return;
        }
        if (lasts && cast == LASTS_WITH_UNIT)
            (range == AROUND_CASTER ? attacker : target).SaveEffect(handle);
        if (info.skilltype == SkillKind.MAIN)
            attacker.SavemInterruptDelMapEffect(handle);
    }

    Vector3 Centre()
    {
        if (skill.skillmid != AMID_TARGETS)
            return target.Position;
        // Targets that are no longer found are skipped; if none remains, the main target's
        // position serves.
        Vector3[] positions = [.. (info.realTargets ?? []).Select(stages.Scene.FindUnit).OfType<IUnitBase>().Select(unit => unit.Position)];
        return positions.Length == 0 ? target.Position : Bounds.Around(positions).Center with { Y = 0 };
    }
}
