using kq.skill.SkillAnimaShow;

namespace kq;

/// <summary>Plays an authored motion on a unit, relative to how the unit stood at the start. The owner supplies the clock.</summary>
public class RoleMove
{
    // the factors of the three position curves
    public float xMult = 1;
    public float yMult = 1;
    public float zMult = 1;

    /// <summary>The rotation that is applied to the motion's offsets.</summary>
    public Quaternion rot = Quaternion.Identity;

    SkillAnimData? data;
    IUnitBase role;
    float startTm;
    float duration;
    Vector3 basePos;
    Quaternion baseRot;
    Vector3 baseScale;
    int nextStatus;

    public void StartAnim(float duration, IUnitBase role, SkillAnimData data, float tm)
    {
        this.duration = duration;
        this.role = role;
        this.data = data;
        startTm = tm;
        basePos = role.Position;
        baseRot = role.Rotation;
        baseScale = role.Scale;
        nextStatus = 0;
        LoggerHelper.Debug($"rolemove id:{role.unitInfo.unitID} duration:{duration},zMult:{zMult},yMult:{yMult}");
    }

    /// <summary>Returns true while the motion has not reached its end.</summary>
    public bool Update(float t)
    {
        if (data == null)
            return false;
        float n = duration > 0 ? Math.Min((t - startTm) / duration, 1) : 1;
        AdjustStatus(n);
        AdjustPos(n);
        AdjustRot(n);
        AdjustScale(n);
        return n < 1;
    }

    /// <summary>Plays the next animation state that is due: at most one an update, so that the animator sees each.</summary>
    public void AdjustStatus(float n)
    {
        if (data?.opts is { } states && nextStatus < states.Length && n >= states[nextStatus].tm)
            role.PlayAnimation(states[nextStatus++].status);
    }

    public void AdjustPos(float n)
    {
        if (data?.Offset(n) is { } offset)
            role.Position = basePos + Vector3.Transform(offset * new Vector3(xMult, yMult, zMult), rot);
    }

    public void AdjustRot(float n)
    {
        if (data?.Turn(n) is { } turn)
            role.Rotation = baseRot * turn;
    }

    public void AdjustScale(float n)
    {
        if (data?.Growth(n) is { } growth)
            role.Scale = baseScale * growth;
    }
}
