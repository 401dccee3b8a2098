namespace kq;

// Straight moves at a speed, and facing.
public partial class RoleCtrl
{
    /// <summary>A straight move runs.</summary>
    public bool isMoving { get; set; }

    public void StopMove()
    {
        NotBuilt.Log();
        StopAnimation(eRoleAnimaState.WALK);
        parent.StopMove();
        isMoving = false;
    }

    /// <summary>Stands the hero on the ground, at x and depth.</summary>
    public void StopAt(Vector2 pos)
    {
        parent.Position = new Vector3(pos.X, 0, pos.Y);
        if (m_bFly)
            PauseAnimation(false);
        StopAnimation(eRoleAnimaState.WALK);
        isMoving = false;
    }

    public void LookAt(Vector3 dir) => Transform.LocalRotation = Rotations.Look(dir);

    public void LookAt(Role target) => LookAt(Ground.Direction(Transform.Position, target.Position));

    void UpdateMovement() { }
}
