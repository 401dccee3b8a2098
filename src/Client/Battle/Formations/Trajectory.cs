/// <summary>The arc of an arrow. Its owner fires it and advances it every frame.</summary>
[Authored]
public partial class Trajectory : Component
{
    /// <summary>The greatest tilt of the nose in degrees; 0 or less keeps it level.</summary>
    public float rotateX = 45;

    /// <summary>Over the ground, in world units a second.</summary>
    public float speed = 10;

    /// <summary>Of the arc's top, above the straight line.</summary>
    public float height = 10;

    /// <summary>Shown during the flight.</summary>
    public GameObject? bulletEffect;

    public Action<Trajectory>? endCallback { get; set; }

    public void Fire(Vector3 start, Vector3 stop) => NotBuilt.Log();

    public void TrajectoryUpdate() => NotBuilt.Log();

    public bool IsArrived() => NotBuilt.Answer<bool>();
}
