using kq;
using kq.skill;

/// <summary>
/// The flight of an arrow: a parabola over the straight line between two points. The component has no update of its own; whoever fires the
/// arrow advances it every frame. Three arrows in four go back to the pool when they land, the fourth stays in the ground.
/// </summary>
[LuaHandle]
public class Trajectory : Component
{
    const int ONE_STAYS_IN = 4;

    /// <summary>Called once, when the arrow lands.</summary>
    public Action<Trajectory>? endCallback;

    /// <summary>Degrees that the nose points up at the start and down at the end; 0 or less keeps the pitch.</summary>
    [Authored]
    public float rotateX = 45;

    /// <summary>The speed over the ground, in world units a second.</summary>
    [Authored]
    public float speed = 10;

    /// <summary>The height of the arc's middle above the straight line.</summary>
    [Authored]
    public float height = 10;

    /// <summary>An effect that is shown during the flight only.</summary>
    [Authored]
    public GameObject? bulletEffect;

    Vector3 startPos;
    Vector3 stopPos;
    Vector3 curRotation;
    float totalDistance;
    float curDistance;
    bool isFiring;
    float authoredSpeed;

    /// <summary>Shows a loaded arrow model below the parent and gives it the arc that all units shoot.</summary>
    public static Trajectory Prepare(GameObject model, Transform? parent)
    {
        model.Transform.SetParent(parent, false);
        model.Transform.ResetLocal();
        model.SetActive(true);
        var arrow = model.GetOrAdd<Trajectory>();
        arrow.rotateX = 70;
        arrow.height = 3;
        return arrow;
    }

    /// <summary>
    /// Advances the arrows of a list by a frame, and drops those that have landed or are gone. Callbacks may change the list.
    /// </summary>
    public static void UpdateAll(List<Trajectory> arrows)
    {
        for (int i = 0; i < arrows.Count; )
        {
            var arrow = arrows[i];
            if (arrow != null)
                arrow.TrajectoryUpdate();
            if (i >= arrows.Count || !ReferenceEquals(arrows[i], arrow))
                continue;
            if (arrow != null && arrow.isFiring)
                i++;
            else
                arrows.RemoveAt(i);
        }
    }

    public void Fire(Vector3 start, Vector3 stop)
    {
        startPos = start;
        stopPos = stop;
        curDistance = 0;
        totalDistance = Ground.Distance(start, stop);
        var angles = Transform.EulerAngles;
        curRotation = new Vector3(rotateX > 0 ? -rotateX : angles.X, GetAngleToStop(start, stop), angles.Z);
        Transform.Position = start;
        Transform.EulerAngles = curRotation;
        isFiring = true;
        ShowEffect(true);
    }

    /// <summary>
    /// Advances the arrow by a frame. Frame time and combat scale both carry the battle's speed, so arrows fly at the square of that speed.
    /// </summary>
    public void TrajectoryUpdate()
    {
        if (!isFiring)
            return;
        SetNextStep(speed * Time.Delta * CombatTime.scale);
        if (IsArrived())
            Land();
    }

    public bool IsArrived() => curDistance >= totalDistance;

    /// <summary>The heading in degrees from z towards x, above -180 and up to 180.</summary>
    public float GetAngleToStop(Vector3 startPos, Vector3 stopPos)
    {
        var way = stopPos - startPos;
        if (way.X == 0)
            return way.Z < 0 ? 180 : 0;
        return float.RadiansToDegrees(MathF.Atan2(way.X, way.Z));
    }

    /// <summary>Called when the arrow goes back to its pool: ends the flight, so that the next owner finds the arrow at rest.</summary>
    [Callable]
    public void OnDespawn()
    {
        isFiring = false;
        endCallback = null;
        speed = authoredSpeed;
    }

    protected override void OnCreated() => authoredSpeed = speed;

    /// <summary>Moves the arrow along its arc. The last step ends on the end point: a whole step would bury the arrow.</summary>
    void SetNextStep(float step)
    {
        curDistance += step;
        float part = IsArrived() ? 1 : curDistance / totalDistance;
        var position = Vector3.Lerp(startPos, stopPos, part);
        position.Y += 4 * height * part * (1 - part);
        Transform.Position = position;
        if (rotateX <= 0)
            return;
        curRotation.X = (2 * part - 1) * rotateX;
        Transform.EulerAngles = curRotation;
    }

    void Land()
    {
        isFiring = false;
        endCallback?.Invoke(this);
        if (isFiring)
            return; // the callback has fired this arrow again
        ShowEffect(false);
        if (Rng.Range(0, ONE_STAYS_IN) != 0)
            GameObjectUtil.DisposeGameObject(GameObject);
    }

    void ShowEffect(bool shown)
    {
        if (bulletEffect != null)
            bulletEffect.SetActive(shown);
    }
}
