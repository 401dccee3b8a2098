namespace uiext;

/// <summary>Keeps an element of a panel over a point that another camera sees.</summary>
[LuaVisible("UIFollow"), Authored]
public class UIFollow : Component
{
    public Transform? target;

    /// <summary>The element's offset, in the units of its parent.</summary>
    public Vector3 offset;

    /// <summary>The offset from the target's position, in world units.</summary>
    public Vector3 offset3d;

    readonly FollowCameras cameras = new();

    /// <summary>Finds the cameras; call it after setting a target.</summary>
    public void init()
    {
        if (target == null)
            return;
        cameras.Find(GameObject, target.GameObject);
        LoggerHelper.Debug(
            $"UIFollow init curCamera:{cameras.curCamera},targetCamera:{cameras.targetCamera},trans:{Transform},target:{target},name:{Name}"
        );
    }

    protected override void OnEnabled() => init();

    protected override void OnStart() => init();

    protected override void OnLateUpdate()
    {
        if (target != null && cameras.Project(target.Position + offset3d, Transform) is { } point)
            Transform.LocalPosition = (point + offset) with { Z = 0 };
    }
}
