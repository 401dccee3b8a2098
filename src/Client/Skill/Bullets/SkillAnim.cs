namespace kq.skill.SkillAnimaShow;

/// <summary>Moves, turns and scales its object along a curve record, from where it is. Offsets are world units.</summary>
public class SkillAnim : Component
{
    public SkillAnimData? data;

    /// <summary>Factors of the position curves: sideways, up and forward.</summary>
    public float xMult = 1;
    public float yMult = 1;
    public float zMult = 1;

    /// <summary>The rotation that is applied to the offsets, and so sets the forward direction.</summary>
    public Quaternion rot = Quaternion.Identity;

    float startTm;
    float stoppedTm;
    float duration;
    Vector3 basePos;
    Quaternion baseRot;
    Vector3 baseScale;

    public bool started { get; private set; }

    /// <summary>Before the heroes, who so report the end of a throw in the frame in which they land.</summary>
    public override int UpdateOrder => -1;

    public void StartAnim(float duration)
    {
        startTm = stoppedTm = Time.Now;
        this.duration = duration;
        basePos = Transform.Position;
        baseRot = Transform.LocalRotation;
        baseScale = Transform.LocalScale;
        started = true;
    }

    /// <summary>Puts the object to where a running motion ends.</summary>
    public void Finish()
    {
        if (started && data != null)
            Apply(data, 1);
        started = false;
    }

    /// <summary>The time during which the component is off does not count.</summary>
    protected override void OnEnabled() => startTm += Time.Now - stoppedTm;

    protected override void OnDisabled() => stoppedTm = Time.Now;

    protected override void OnUpdate()
    {
        if (!started || data == null)
            return;
        float t = SkillAnimData.Fraction(Time.Now - startTm, duration);
        Apply(data, t);
        started = t < 1;
    }

    void Apply(SkillAnimData data, float t)
    {
        if (data.Offset(t) is { } offset)
            Transform.Position = basePos + Vector3.Transform(offset * new Vector3(xMult, yMult, zMult), rot);
        if (data.Turn(t) is { } turn)
            Transform.LocalRotation = baseRot * turn;
        if (data.Growth(t) is { } scale)
            Transform.LocalScale = baseScale * scale;
    }
}
