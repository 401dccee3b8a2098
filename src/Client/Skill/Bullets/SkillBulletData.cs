using kq.skill.SkillAnimaShow;

namespace kq.skill;

/// <summary>One flight of a bullet: straight, or along a curve whose z runs from start to end. The records are pooled.</summary>
sealed class SkillBulletData
{
    public SkillAnimData? animData;

    /// <summary>The height of the curve.</summary>
    public float yMult;
    public float startTm;
    public float duration;
    public int effectIndex;

    /// <summary>True when the bullet was shot during the main or super skill that is playing.</summary>
    public bool runOnMainSkill;

    /// <summary>The effect's container, once that is shown.</summary>
    Transform? trans;
    Role? target;
    Vector3 startPos;
    Vector3 endPos;
    Vector3 prevPos;
    Quaternion baseRot;
    Vector3 baseScale;

    /// <param name="traced">
    /// The hero that the bullet follows; without one the flight ends above or below <paramref name="destPos"/>.
    /// </param>
    public void Aim(Vector3 muzzle, Vector3 offset, Role? traced, Vector3 destPos)
    {
        target = traced;
        prevPos = muzzle;
        startPos = muzzle + offset;
        endPos = traced == null ? destPos with { Y = startPos.Y } : TorsoOf(traced);
        baseRot = Rotations.Look(endPos - startPos);
    }

    public void Show(GameObject obj)
    {
        trans = obj.Transform;
        trans.Position = startPos;
        trans.Rotation = baseRot;
        baseScale = trans.LocalScale;
        obj.Name += "_" + Time.FrameCount;
    }

    /// <summary>Moves the bullet to its position at that time. Returns whether the bullet is still flying.</summary>
    public bool Run(float tm)
    {
        float t = SkillAnimData.Fraction(tm - startTm, duration);
        if (trans == null)
            return t < 1;
        if (target != null)
            endPos = TorsoOf(target);
        if (animData == null)
            trans.Position = Vector3.Lerp(startPos, endPos, t);
        else
            FollowCurve(animData, trans, t);
        return t < 1;
    }

    public void Reset()
    {
        effectIndex = EffectManager.INVALID_EFFECT_ID;
        animData = null;
        trans = null;
        target = null;
    }

    static Vector3 TorsoOf(Role hero) => hero.GetBody() == null ? hero.Position : hero.GetBone(SkillBones.TORSO)!.Position;

    void FollowCurve(SkillAnimData curves, Transform place, float t)
    {
        if (curves.Offset(t) is { } offset)
        {
            var way = endPos - startPos;
            var point = startPos + Vector3.Transform(offset * new Vector3(1, yMult, way.Length()), Rotations.Look(way));
            place.Position = point;
            if (point != prevPos)
                place.Rotation = Rotations.Look(point - prevPos);
            prevPos = point;
        }
        if (curves.Turn(t) is { } turn)
            place.Rotation = baseRot * turn;
        if (curves.Growth(t) is { } scale)
            place.LocalScale = baseScale * scale;
    }
}
