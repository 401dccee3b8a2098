namespace kq;

/// <summary>
/// The phases of a move that knocks a unit back or up. Nothing here uses it; <see cref="RoleMoveHelper"/> and <see cref="RoleMove"/> move
/// the units.
/// </summary>
public class MoveData
{
    /// <summary>One of <see cref="MoveType"/>.</summary>
    public int moveType;
    public float totalTm;
    public float startTm;
    public float stageTm;
    public float stageStartTm;
    public float upTm;
    public float downTm;
    public float backTm;
    public float flyHeight;
    public Vector3 startPos;
    public Vector3 endPos;
    public Vector3 stageStartPos;
    public Vector3 stageEndPos;
    public Easing? xfunc;
    public Easing? yfunc;
    public Easing? zfunc;
    public float xOvershootOrAmplitude;
    public float yOvershootOrAmplitude;
    public float zOvershootOrAmplitude;

    public delegate float Easing(float time, float start, float end, float overshootOrAmplitude);

    public enum Stage
    {
        UP,
        DOWN,
        BACK,
    }

    public void Reset()
    {
        moveType = MoveType.NONE;
        xOvershootOrAmplitude = yOvershootOrAmplitude = zOvershootOrAmplitude = 0;
    }
}
