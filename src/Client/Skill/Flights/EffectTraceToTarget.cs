using kq;
using kq.skill;
using kq.skill.SkillAnimaShow;

/// <summary>
/// Carries an effect to where a hero stood at the start, or to a point, on the game's clock, and removes it there; a paused effect stands. The
/// component lives on the effect's container. A flight whose end time is past when it begins stays at its start.
/// </summary>
public class EffectTraceToTarget : Component
{
    const float ARC_HEIGHT = 2;

    /// <summary>The effect in flight; otherwise null.</summary>
    EffectItem? effect;
    Vector3 startPoint;
    Vector3 targetPoint;
    bool inArc;
    float flyTm;
    float startTm;

    /// <summary>Starts a straight flight. Does nothing for an effect that is gone.</summary>
    /// <param name="targetPos">Where the flight ends when there is no target.</param>
    /// <param name="bShowParabola">Aims at the ground below the target, not at its torso.</param>
    /// <param name="bRandom">Misses by up to two units, by the same amount on x and z.</param>
    public void Begin(int effectIndex, Role? target, Vector3 targetPos, float endTime, bool bShowParabola, bool bRandom)
    {
        if (!Aim(effectIndex, target, bShowParabola ? SkillBones.GROUND : SkillBones.TORSO, targetPos, endTime) || !bRandom)
            return;
        float miss = Rng.Range(-100, 200) * 0.01f;
        targetPoint += new Vector3(miss, 0, miss);
    }

    /// <summary>Starts a flight to a point up to one unit above or below the target's torso.</summary>
    /// <param name="flyHeight">Above 0 the flight is an arc, always of the same height.</param>
    public void Begin(int effectIndex, Role? target, Vector3 targetPos, float endTime, float flyHeight)
    {
        if (!Aim(effectIndex, target, SkillBones.TORSO, targetPos, endTime))
            return;
        targetPoint.Y += Rng.Range(-1f, 1f);
        inArc = flyHeight > 0;
    }

    /// <summary>Ends the flight; the effect stays where it is.</summary>
    public void Stop() => effect = null;

    /// <summary>The point of this flight's arc at the fraction t. The two points are not read.</summary>
    public Vector3 PathPaowu(float t, Vector3 from, Vector3 to) => Straight(t) + Vector3.UnitY * (4 * ARC_HEIGHT * t * (1 - t));

    /// <summary>The same as <see cref="PathPaowu"/>.</summary>
    public Vector3 PathLinear(float t, Vector3 from, Vector3 to) => PathPaowu(t, from, to);

    protected override void OnUpdate()
    {
        if (effect == null || flyTm < 0)
            return;
        if (effect.paused)
        {
            startTm += Time.Delta;
            return;
        }
        float t = SkillAnimData.Fraction(Time.Now - startTm, flyTm);
        var point = inArc ? PathPaowu(t, startPoint, targetPoint) : Straight(t);
        if (inArc && point != Transform.Position)
            Transform.Rotation = Rotations.Look(point - Transform.Position);
        Transform.Position = point;
        if (t < 1)
            return;
        EffectManager.GetInst().RemoveEffect(effect.handle);
        Stop();
    }

    Vector3 Straight(float t) => Vector3.Lerp(startPoint, targetPoint, Math.Clamp(t, 0, 1));

    /// <summary>Sets start, target point and duration of the flight. Returns whether the flight has begun.</summary>
    bool Aim(int effectIndex, Role? target, string bone, Vector3 targetPos, float endTime)
    {
        if (EffectManager.GetInst().GetEffectItem(effectIndex) is not { } found || found.m_obj == null)
            return false;
        effect = found;
        startPoint = Transform.Position;
        // the hero may have lost its model while the effect was loading
        targetPoint = target == null ? targetPos : target.GetBone(bone)?.Position ?? target.Position;
        startTm = Time.Now;
        flyTm = endTime - startTm;
        return true;
    }
}
