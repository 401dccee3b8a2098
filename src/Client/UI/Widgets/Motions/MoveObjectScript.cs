/// <summary>Lets its object float up and down on a sine.</summary>
[LuaVisible("MoveObjectScript"), Authored]
public class MoveObjectScript : Component
{
    /// <summary>The phase, in radians.</summary>
    public float moveY;
    public float speed = 7.34f;

    /// <summary>The amplitude.</summary>
    public float lengh = 11.69f;
    public Vector3 initPos;
    public bool isStart;

    protected override void OnStart() => initPos = Transform.LocalPosition;

    protected override void OnUpdate()
    {
        if (!isStart)
            return;
        moveY += Time.Delta * speed;
        Transform.LocalPosition = new Vector3(Transform.LocalPosition.X, initPos.Y + lengh * MathF.Sin(moveY), 0);
    }
}
