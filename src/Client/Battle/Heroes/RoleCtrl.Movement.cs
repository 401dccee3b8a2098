using kq.skill;

namespace kq;

// Straight moves at a speed, and facing. Ground positions hold x and the depth.
public partial class RoleCtrl
{
    /// <summary>The speed of the straight move or the path move, in world units a second.</summary>
    float moveSpeed;

    /// <summary>The end of the straight move, or the next waypoint.</summary>
    Vector3 targetPos;
    Vector3 moveDir;
    Action<RoleCtrl, Vector3>? moveEndCallBack;

    /// <summary>True when the last step led to a NaN position, which has been logged.</summary>
    bool isStepFailing;

    /// <summary>True while a straight move runs.</summary>
    public bool isMoving { get; set; }

    /// <summary>
    /// Walks without turning, until the target is reached or passed. The callbacks get the hero's position. A dead hero stays where it is.
    /// </summary>
    /// <param name="moveEndCallback">Also called when the move is ended by <see cref="StopMove"/>.</param>
    public void MoveToPos(
        Vector2 targetPos,
        float speed,
        Action<RoleCtrl, Vector3>? moveBeginCallback = null,
        Action<RoleCtrl, Vector3>? moveEndCallback = null
    )
    {
        if (parent.stance.Lies)
            return;
        play(eRoleAnimaState.WALK);
        isSkilling = false;
        StartStraightMove(targetPos, speed);
        moveEndCallBack = moveEndCallback;
        moveBeginCallback?.Invoke(this, Transform.Position);
    }

    /// <summary>Starts a straight move that plays the clip of a skill.</summary>
    public void SkillMove(Vector2 targetPos, float speed, int skillID)
    {
        if (ConfigAsset.Instance.GetById<SkillShowConfig>(skillID) is not { } show)
            return;
        logicSkillIndex = show.actidx;
        play(eRoleAnimaState.SKILL);
        StartStraightMove(targetPos, speed);
    }

    public void WalkToPos(float x, float y, float tm) => parent.MoveRole(RoleMoveHelper.EVEN, x, y, tm, true, 0, false, 0);

    /// <summary>Ends moves of every kind. A hero with an AI then decides what to do next.</summary>
    public void StopMove()
    {
        StopAnimation(eRoleAnimaState.WALK);
        parent.StopMove();
        isMoving = false;
        isMovingToPos = false;
        var ended = moveEndCallBack;
        moveEndCallBack = null; // cleared first: the callback may start the next move
        ended?.Invoke(this, Transform.Position);
        if (uinfo.isSoldier && !despawned)
            OnAiStopped();
    }

    /// <summary>
    /// Puts the hero on a ground position. A straight move ends without its callback, and so does a flight.
    /// </summary>
    public void StopAt(Vector2 pos)
    {
        parent.Position = Ground.Point(pos);
        PauseAnimation(false);
        StopAnimation(eRoleAnimaState.WALK);
        isMoving = false;
        moveEndCallBack = null;
    }

    /// <summary>Looks along the direction; zero keeps the facing, and so does a body on the ground.</summary>
    public void LookAt(Vector3 dir)
    {
        if (dir != Vector3.Zero && !parent.stance.Lies)
            Transform.LocalRotation = Rotations.Look(dir);
    }

    public void LookAt(Role target) => LookAtPos(target.Position);

    public void LookAt2(Vector3 targetPos) => LookAtPos(targetPos);

    /// <summary>Turns on the ground plane towards a point.</summary>
    public void LookAtPos(Vector3 target) => LookAt(Ground.Direction(Transform.Position, target));

    bool HasPassedTarget => Vector3.Dot(moveDir, targetPos - Transform.Position) <= 0;

    void StartStraightMove(Vector2 target, float speed)
    {
        m_fAnimEndTime = 0;
        isMoving = true;
        moveSpeed = speed;
        HeadFor(Ground.Point(target));
    }

    void HeadFor(Vector3 point)
    {
        targetPos = point;
        moveDir = Ground.Direction(Transform.Position, point);
    }

    void UpdateMovement()
    {
        if (isMovingToPos && !parent.stance.IsRooted)
            DoMovingPath();
        if (isMoving && !parent.stance.IsRooted)
            DoMoving();
        Trajectory.UpdateAll(missiles);
    }

    void DoMoving()
    {
        if (TryStep() && HasPassedTarget)
            StopMove();
    }

    /// <summary>Moves the hero on by a frame. Returns false, without moving, when the new position would be NaN.</summary>
    bool TryStep()
    {
        var position = Transform.Position + moveDir * (moveSpeed * Time.Delta * CombatTime.scale);
        if (float.IsNaN(position.X))
        {
            if (!isStepFailing)
                LoggerHelper.Error("error val:" + position);
            isStepFailing = true;
            return false;
        }
        isStepFailing = false;
        Transform.Position = position;
        return true;
    }

    void TakeOverMove(RoleCtrl former)
    {
        isMoving = former.isMoving;
        moveSpeed = former.moveSpeed;
        moveEndCallBack = former.moveEndCallBack;
        HeadFor(former.targetPos);
    }
}
