namespace kq.skill.SkillAnimaShow;

/// <summary>An authored motion: nine curves over the times 0 to 1. A curve without keys takes no part.</summary>
[Authored]
public class SkillAnimData : EngineObject
{
    public Curve? xPos;
    public Curve? yPos;
    public Curve? zPos;
    public Curve? xRot;
    public Curve? yRot;
    public Curve? zRot;
    public Curve? xScale;
    public Curve? yScale;
    public Curve? zScale;

    /// <summary>Animation states to play on the way, in order.</summary>
    public AnimOpt[]? opts;

    /// <summary>Returns how far a motion has come, from 0 to 1. A motion without duration is at its end as soon as it starts.</summary>
    public static float Fraction(float elapsed, float duration)
    {
        if (elapsed < 0)
            return 0;
        return elapsed < duration ? elapsed / duration : 1;
    }

    /// <summary>Returns the position offset at a time; null when the motion does not move.</summary>
    public Vector3? Offset(float t) => Sample(xPos, yPos, zPos, t, 0);

    /// <summary>Returns the rotation at a time; null when the motion does not turn.</summary>
    public Quaternion? Turn(float t) => Sample(xRot, yRot, zRot, t, 0) is { } degrees ? Rotations.Euler(degrees) : null;

    /// <summary>Returns the scale factors at a time; null when the motion does not scale.</summary>
    public Vector3? Growth(float t) => Sample(xScale, yScale, zScale, t, 1);

    static Vector3? Sample(Curve? x, Curve? y, Curve? z, float t, float neutral)
    {
        if (!HasKeys(x) && !HasKeys(y) && !HasKeys(z))
            return null;
        return new Vector3(At(x), At(y), At(z));

        float At(Curve? curve) => HasKeys(curve) ? curve!.Evaluate(t) : neutral;
    }

    static bool HasKeys(Curve? curve) => curve is { Count: > 0 };

    [Authored]
    public class AnimOpt
    {
        public float tm;

        /// <summary>One of <see cref="eRoleAnimaState"/>.</summary>
        public int status;
    }
}
