namespace kq;

/// <summary>The hashes of the states that every hero's animator has.</summary>
public static class RoleAnimHash
{
    public static readonly int IDLE = Animator.StringToHash(RoleAnimName.IDLE);
    public static readonly int WALK = Animator.StringToHash("Base Layer.walk");
    public static readonly int DIE = Animator.StringToHash("Base Layer.die");
    public static readonly int STUN_HASH = Animator.StringToHash("Base Layer.stun");
    public static readonly int HURT_HASH = Animator.StringToHash("Base Layer.hurt");
    public static readonly int[] SKILL_HASHS = [.. Enumerable.Range(1, 5).Select(n => Animator.StringToHash("Base Layer.skill" + n))];
}

public static class RoleAnimName
{
    public const string IDLE = "Base Layer.idle";
}

/// <summary>One step of a scripted animation.</summary>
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

    public enum AnimParamType { INT, STRING, TRIGGER, BOOL, }

    public enum AnimType { ANIM, MOVE, MOVE_X, MOVE_Y, MOVE_Z, ROTATE, ROTATE_X, ROTATE_Y, ROTATE_Z, SCALE, SCALE_X, SCALE_Y, SCALE_Z, }
}

public class RoleConfig;

/// <summary>The phases of a move that knocks a unit back or up.</summary>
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

    public enum Stage { UP, DOWN, BACK, }

    public void Reset()
    {
        moveType = MoveType.NONE;
        xOvershootOrAmplitude = yOvershootOrAmplitude = zOvershootOrAmplitude = 0;
    }
}

public static class MoveType
{
    public const int NONE = 0;
    public const int NORMAL = 1;

    /// <summary>Knocked back.</summary>
    public const int JITUI = 2;

    /// <summary>Knocked up.</summary>
    public const int JIFEI = 3;
}
