using static kq.eRoleAnimaState;

namespace kq;

/// <summary>
/// Lets a hero model stroll from point to point outside battles. At the last point it announces the end and destroys the model. The stroll
/// goes by the frame's time, whatever the speed of battles.
/// </summary>
[LuaVisible("kq.HomeRoleMoveCtrl")]
public partial class HomeRoleMoveCtrl : Component
{
    /// <summary>The animation state of the stroll. Battles use the same number for the attack.</summary>
    public const int SANBU = 8;

    /// <summary>The speed in world units per second, on all legs but the first.</summary>
    const float StrollSpeed = 2;

    public delegate void MoveCallback(HomeRoleMoveCtrl ctrl, Vector3 position, Transform model);

    /// <summary>Whether a leg of the stroll is under way.</summary>
    public bool isMoving;
    public Vector3 m_targetPos;
    public Vector3 moveDir;
    public float moveSpeed;
    public int m_eCurAnimaState = IDLE;
    public int m_eTargetAnimaState = IDLE;
    public Animator? animator;

    /// <summary>The value of the animator's "skill" parameter in the skill state, which picks the clip.</summary>
    public int logicSkillIndex;

    /// <summary>The time at which the state of a skill is ended; 0 for never.</summary>
    public float m_fAnimEndTime;
    public bool m_bPauseCtrl;

    /// <summary>The battle unit of the model, where it has one.</summary>
    [LuaHidden]
    public Role? parent;
    public Transform? headTransform;

    /// <summary>Whether a step to a NaN position was logged. Such a step repeats in every frame, and is logged once.</summary>
    bool hasLoggedBadStep;

    /// <summary>The model that walks.</summary>
    public Transform? target;
    public List<Vector3>? posList;

    /// <summary>The index of the next point.</summary>
    public int mark;

    MoveCallback? moveEndCallBack;
    int heroIndex;
    int posIndex;

    /// <summary>Starts the leg to the next point. The two indices come back with the event at the end of the stroll.</summary>
    public void MoveToPos(
        int heroIndex,
        int posIndex,
        List<Vector3> posList,
        Transform target,
        float speed,
        MoveCallback? moveBeginCallback = null,
        MoveCallback? moveEndCallback = null
    )
    {
        this.heroIndex = heroIndex;
        this.posIndex = posIndex;
        this.posList = posList;
        this.target = target;
        m_targetPos = posList[mark++];
        PlayAnimation(SANBU);
        m_fAnimEndTime = 0;
        isMoving = true;
        moveDir = Ground.Normalized(m_targetPos - target.Position);
        moveSpeed = speed;
        LookAt(Ground.Direction(target.Position, m_targetPos));
        moveBeginCallback?.Invoke(this, target.Position, target);
        moveEndCallBack = moveEndCallback;
    }

    /// <summary>Ends the leg, and starts the next one or ends the stroll.</summary>
    public void StopMove()
    {
        StopAnimation(SANBU);
        isMoving = false;
        if (target == null || posList is not { } points)
            return;
        var ended = moveEndCallBack;
        moveEndCallBack = null;
        ended?.Invoke(this, target.Position, target);
        if (mark < points.Count)
        {
            MoveToPos(heroIndex, posIndex, points, target, StrollSpeed);
            return;
        }
        Messenger.Broadcast(SceneEventType.REMOVE_MOVE_HERO, heroIndex, posIndex);
        EndStroll();
    }

    /// <summary>Asks for an animation state. Returns false when the state that was asked for last outranks this one.</summary>
    public bool PlayAnimation(int eStatus)
    {
        if (!CanPlayAnimation(eStatus))
            return false;
        StopAnimation(m_eTargetAnimaState);
        if (m_eCurAnimaState == IDLE)
            play(eStatus);
        if (m_eCurAnimaState == eStatus)
            m_eCurAnimaState = IDLE;
        m_eTargetAnimaState = eStatus;
        return true;
    }

    /// <summary>Whether a state may start: walks and skills interrupt a skill; otherwise the rank decides.</summary>
    public bool CanPlayAnimation(int eStatus) =>
        (m_eTargetAnimaState == SKILL && eStatus is WALK or SKILL or SANBU) || AnimaLevelCompare(eStatus);

    /// <summary>Whether a state outranks the one asked for last: a higher number wins, and only standing follows death.</summary>
    public bool AnimaLevelCompare(int eStatus) => eStatus > m_eTargetAnimaState || (m_eTargetAnimaState == DIE && eStatus == IDLE);

    public void play(int eState) => SetParameters(eState, true);

    public void StopAnimation(int eStatus)
    {
        if (eStatus is HURT or SKILL)
            animator?.SetBool("break", true);
        SetParameters(eStatus, false);
        if (eStatus == m_eTargetAnimaState)
            m_eTargetAnimaState = IDLE;
    }

    public void PauseAnimation(bool bIs) => animator?.Speed = bIs ? 0 : 1;

    public void LookAt(Vector3 dir)
    {
        if (dir != Vector3.Zero)
            (target ?? Transform).Rotation = Rotations.Look(dir);
    }

    /// <summary>Ends this component when the model goes back to its pool, without destroying the model.</summary>
    [Callable]
    public void OnDespawn()
    {
        target = null;
        Destroy(this);
    }

    protected override void OnEnabled() => animator = GetComponent<Animator>();

    protected override void OnStart()
    {
        if (parent != null)
            headTransform = parent.showPos("TouDing");
    }

    protected override void OnUpdate()
    {
        if (m_bPauseCtrl)
            return;
        if (isMoving && target != null)
            Advance(target);
        if (m_eCurAnimaState != IDLE && m_fAnimEndTime > 0 && Time.Now > m_fAnimEndTime)
        {
            m_fAnimEndTime = 0;
            StopAnimation(SKILL);
        }
    }

    protected override void OnDestroyed() => EndStroll();

    void Advance(Transform model)
    {
        var position = model.Position + moveDir * moveSpeed * Time.Delta;
        if (float.IsNaN(position.X))
        {
            if (!hasLoggedBadStep)
                LoggerHelper.Error("error val:" + position);
            hasLoggedBadStep = true;
            return;
        }
        model.Position = position;
        if (Vector3.Dot(moveDir, m_targetPos - position) <= 0)
            StopMove();
    }

    void EndStroll()
    {
        Destroy(target?.GameObject);
        posList?.Clear();
        posList = null;
    }

    void SetParameters(int state, bool on)
    {
        if (state == SKILL)
            animator?.SetInt("skill", on ? logicSkillIndex : 0);
        string? flag = state switch
        {
            HURT => "hurt",
            WALK => "walk",
            SKILL => "doskill",
            STUN => "stun",
            WIN => "win",
            DIE => "die",
            SANBU => "sanbu",
            _ => null,
        };
        if (flag != null)
            animator?.SetBool(flag, on);
    }
}
