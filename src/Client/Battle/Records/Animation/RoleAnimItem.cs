namespace kq;

/// <summary>One step of a scripted animation. Nothing here uses it; <see cref="RoleMove"/> plays authored motions.</summary>
public class RoleAnimItem
{
    public float startTm;
    public float endTm;
    public float durationTm;
    public Vector3 startPos;
    public Vector3 EndPos;
    public int animParam;
    public AnimParamType animParamTp;
    public AnimType animTp;

    public enum AnimParamType
    {
        INT,
        STRING,
        TRIGGER,
        BOOL,
    }

    public enum AnimType
    {
        ANIM,
        MOVE,
        MOVE_X,
        MOVE_Y,
        MOVE_Z,
        ROTATE,
        ROTATE_X,
        ROTATE_Y,
        ROTATE_Z,
        SCALE,
        SCALE_X,
        SCALE_Y,
        SCALE_Z,
    }
}
