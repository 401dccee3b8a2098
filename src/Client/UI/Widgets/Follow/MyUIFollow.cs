/// <summary>Keeps a label over a building of the town, at a height that follows the zoom.</summary>
[LuaVisible("MyUIFollow"), Authored]
public class MyUIFollow : Component
{
    public Transform? target;

    /// <summary>The label's offset, in the units of its parent.</summary>
    public Vector3 offset;

    /// <summary>The label rises by this much for each unit that the target's camera moves back.</summary>
    public float scale = 0.8f;

    /// <summary>A camera of this name counts as the target's, whatever it draws.</summary>
    public string targetCameraName = "BuildCamera";

    readonly FollowCameras cameras = new();

    /// <summary>The followed object. Setting the target looks the cameras up anew.</summary>
    public Transform? Target
    {
        get => target;
        set
        {
            target = value;
            FindCameras();
        }
    }

    protected override void OnStart() => FindCameras();

    protected override void OnLateUpdate()
    {
        if (target == null || cameras.Project(target.Position, Transform) is not { } point)
            return;
        point += offset;
        Transform.LocalPosition = new Vector3(point.X, point.Y - cameras.targetCamera!.Transform.Position.Z * scale, 0);
    }

    void FindCameras()
    {
        if (target != null)
            cameras.Find(GameObject, target.GameObject, targetCameraName);
    }
}
