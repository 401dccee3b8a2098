/*
 * Shows the start effects of a skill for one actor and one aim. Show pairs each effect with the
 * target type and delay at its index, PlaceOf turns the type into a unit and perhaps a point and
 * direction, and the second Show picks the anchors. Create makes the effect at once and records
 * its handle, while for a formation CacheOn leaves the effect with each soldier, along with the
 * callback that records it.
 */
using kq.model;

namespace kq.skill;

/// <summary>The effects that go with a skill's pose: the <c>start</c> list of its show row.</summary>
sealed class StartEffects(SkillStageHandler stages, SkillActionData info, SkillConfig skill, IUnitBase actor, IUnitBase aim)
{
    // the values of startTarget that do not mean the actor itself
    const int ON_AIM = 1;
    const int AT_OPPOSING_ROW = 2;
    const int AT_OWN_FRONT = 4;
    const int AT_AIM = 6;
    const int AT_AIM_FACING_ON = 7;

    /// <summary>
    /// Bind values resolved through getOtherWeapon, which can give several anchors, instead of
    /// through showPos.
    /// </summary>
    const string OTHER_WEAPONS = "8";
    const string OTHER_WEAPON_EFFECTS = "9";

    /// <summary>
    /// The lists run in parallel: entry i of startTarget and startDelay belongs to effect i. A
    /// delay of 1500 becomes 1.5.
    /// </summary>
    public void Show(SkillShowConfig show) =>
        SkillRows.ForEachEffect(show.start, (i, effect) => Show(effect, PlaceOf(show.startTarget.At(i)), show.startDelay.At(i) / 1000f));

    int Layer
    {
        get
        {
            // Tested first, so refinement wins over the main and highlighted cases.
            if (SkillKind.IsRefined(actor, info))
                return LayerConst.fitskill;
            bool ownMainSkill = info.skilltype == SkillKind.MAIN && actor.roleType == battleSide.SELF;
            return ownMainSkill || info.skilltype == SkillKind.HIGHLIGHTED ? LayerConst.skillcam : LayerConst.DEFAULT;
        }
    }

    Place PlaceOf(int type)
    {
        var scene = stages.Scene;
        uint side = actor.unitInfo.sid;
        // A type without a case, such as 0 or 3, stays on the actor with no point. Side 1 faces
        // row 2, and any other side faces row 1.
        return type switch
        {
            ON_AIM or AT_AIM => new(type, aim),
            AT_OPPOSING_ROW => new(type, actor, scene.GetSideCenterPos(side == 1 ? 2 : 1, skill.range2.At(0))),
            AT_OWN_FRONT => new(type, actor, side == 2 ? scene.centerPos_front_right : scene.centerPos_front_left),
            AT_AIM_FACING_ON => new(type, aim, aim.Position, (actor as Role)?.ctrl?.Transform.Forward ?? Vector3.Zero),
            _ => new(type, actor),
        };
    }

    void Show(EffectConfig effect, Place place, float delay)
    {
        if (effect.bind is OTHER_WEAPONS or OTHER_WEAPON_EFFECTS)
        {
            // A null list shows nothing, but a null weapon in it still reaches Create, with a null
            // anchor.
            foreach (var weapon in place.Unit.getOtherWeapon(effect.bind) ?? [])
                Create(effect, place, weapon?.Transform, delay);
        }
        else if (actor is SoldierUnit formation)
        {
            // Each soldier supplies its own anchor, so place.Unit plays no part here; the type,
            // point and direction still do.
            foreach (var soldier in formation.Soldiers)
                CacheOn(soldier, effect, place, delay);
        }
        else
            Create(effect, place, place.Unit.showPos(effect.bind), delay);
    }

    void Create(EffectConfig effect, Place place, Transform? anchor, float delay)
    {
        // a formation has no anchors, nor has a hero that is still loading
        if (anchor == null)
            place = place with { Type = EffectPosition.AT_POINT, Point = place.Point ?? place.Unit.Position };
        // Zero is passed only when there is an anchor; without one the point was filled in above.
        var point = place.Point ?? Vector3.Zero;
        int handle = EffectManager
            .GetInst()
            .CreateEffect1(effect.id, place.Type, anchor, point, place.Direction, (int)info.unitid, delayTime: delay, layer: Layer);
        if (actor is Role hero)
        {
            hero.SaveEffect(handle);
            hero.SaveInterruptEffect(handle);
        }
        stages.SaveSkillEffect(info.unitid, handle);
    }

    /// <summary>Hands the effect to a soldier, who shows it when the charge arrives.</summary>
    void CacheOn(SoldierCtrl soldier, EffectConfig effect, Place place, float delay) =>
        soldier.OnEffectCache(
            [
                effect.id,
                place.Type,
                soldier.showPos(effect.bind),
                place.Point ?? Vector3.Zero,
                place.Direction,
                (int)info.unitid,
                effect.lifetime / 1000,
                delay,
                Layer,
                info.unitid,
            ],
            stages.SaveSkillEffect
        );

    /// <param name="Type">One of <see cref="EffectPosition"/>.</param>
    /// <param name="Unit">The unit whose anchor the effect takes.</param>
    readonly record struct Place(int Type, IUnitBase Unit, Vector3? Point = null, Vector3 Direction = default);
}
