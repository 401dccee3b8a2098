using kq.skill;

namespace kq;

// Straight moves at a speed, and facing. Ground positions hold x and the depth.
public partial class RoleCtrl
{
    /// <summary>True while a straight move runs.</summary>
    public bool isMoving => parent.motion.Is<StraightMove>();

    /// <summary>
    /// Walks until the target is reached or passed. The callbacks get the hero's position. A dead hero stays where it is.
    /// </summary>
    /// <param name="moveEndCallback">Called once, however the move ends.</param>
    public void MoveToPos(
        Vector2 targetPos,
        float speed,
        Action<RoleCtrl, Vector3>? moveBeginCallback = null,
        Action<RoleCtrl, Vector3>? moveEndCallback = null,
        bool turns = false
    )
    {
        if (parent.stance.Lies)
            return;
        Move(targetPos, speed, isWalk: true, turns, _ => moveEndCallback?.Invoke(parent.ctrl ?? this, parent.Position));
        moveBeginCallback?.Invoke(this, parent.Position);
    }

    /// <summary>Starts a straight move, face first, that plays the clip of a skill. A dead hero stays where it is.</summary>
    public void SkillMove(Vector2 targetPos, float speed, int skillID)
    {
        if (parent.stance.Lies || ConfigAsset.Instance.GetById<SkillShowConfig>(skillID) is not { } show)
            return;
        logicSkillIndex = show.actidx;
        m_fAnimEndTime = 0;
        parent.motion.Begin(new StraightMove(parent, Ground.Point(targetPos), speed, eRoleAnimaState.SKILL, turns: true) { IsWalk = true });
    }

    public void WalkToPos(float x, float y, float tm) => parent.MoveRole(RoleMoveHelper.EVEN, x, y, tm, true, 0, false, 0);

    /// <summary>Stops the hero where it is. A hero with an AI then decides what to do next.</summary>
    public void StopMove()
    {
        bool decidesAnyway = startMoveToPos && parent.motion.IsUnderWay;
        StopAnimation(eRoleAnimaState.WALK);
        parent.StopMove();
        if (!decidesAnyway)
            OnAiStopped();
    }

    /// <summary>Puts the hero on a ground position, and lets one go on that was stopped in the air.</summary>
    /// <param name="facing">Zero keeps the facing.</param>
    public void StopAt(Vector2 pos, Vector3 facing = default)
    {
        PauseAnimation(false);
        StopAnimation(eRoleAnimaState.WALK);
        parent.motion.StopAt(Ground.Point(pos), facing);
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

    /// <summary>Starts a straight move: a walk, or a push, which moves a body too.</summary>
    /// <param name="ended">Called once, however the move ends: with true when the target is reached.</param>
    internal void Move(Vector2 target, float speed, bool isWalk, bool turns = false, Action<bool>? ended = null)
    {
        m_fAnimEndTime = 0;
        isSkilling = false;
        parent.motion.Begin(
            new StraightMove(parent, Ground.Point(target), speed, eRoleAnimaState.WALK, turns) { IsWalk = isWalk, Ended = ended }
        );
    }

    void EndStraightMove()
    {
        if (isMoving)
            parent.motion.End();
    }
}
