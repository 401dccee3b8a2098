/// <summary>Lets its object drift up and down at an even pace.</summary>
[LuaVisible("MoveUpDown"), Authored]
public class MoveUpDown : Component
{
    const float StartSpeed = 0.6f;

    public bool move;
    public Vector3 startMoveVec;

    /// <summary>The speed in units a frame, not a second.</summary>
    public float speed = StartSpeed;

    /// <summary>The distance from the start at which the object turns.</summary>
    public int border = 10;

    [Callable]
    public void DoMove()
    {
        move = true;
        startMoveVec = Transform.LocalPosition;
        speed = StartSpeed;
    }

    [Callable]
    public void StopMove() => move = false;

    protected override void OnUpdate()
    {
        if (!move)
            return;
        Transform.LocalPosition += new Vector3(0, speed, 0);
        if (Math.Abs(Transform.LocalPosition.Y - startMoveVec.Y) >= border)
            speed = -speed;
    }
}
