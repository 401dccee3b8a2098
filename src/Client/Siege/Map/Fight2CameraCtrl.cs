using kq.city;

/// <summary>
/// Controls the orthographic camera of the siege. One finger or the mouse pans it, two fingers or the wheel zoom it, the map may fly it to
/// a point, and it never looks beyond the background.
/// </summary>
[LuaVisible, Authored]
public class Fight2CameraCtrl : PinchCamera
{
    /// <summary>The amount taken off the camera's orthographic size when the view is checked against the bounds.</summary>
    const float ViewInset = 0.1f;

    // the wheel simulates a pinch: the fingers' start distance, and its change per notch, in pixels
    const float WheelStartDistance = 400;
    const float WheelNotch = 10;

    // the camera's position and size at the start
    public float posX;
    public float posY;
    public float posZ;
    public float orSize = 10;

    // the soft and the hard limits of the camera's size
    public float Max_Size = 13;
    public float Min_Size = 5;
    public float Max_Size2 = 15;
    public float Min_Size2 = 3;

    // the zoom that comes with the first flight: its seconds, and the sizes at its start and end
    public float TweenTime = 1;
    public float Start_MaxField = 13;
    public float Start_MinField = 5;

    /// <summary>Seconds of a flight.</summary>
    public float MoveTime = 1;

    // A pan is the pointer's motion times dragging_speed and dragCoeff, and times the camera's z over Max_OffsetY.
    public float dragging_speed = 0.15f;
    public float dragCoeff = 1;
    public float Max_OffsetY = -20;

    /// <summary>The duration of the camera's glide in seconds. Each frame of a pan restarts the glide.</summary>
    public float dragTime = 0.3f;
    public int ease = Ease.Linear;
    public bool canDrag = true;

    /// <summary>The names of the objects that let the pointer through to the map, including the name of the map's own object.</summary>
    public string[] clickUI2MapName = [];

    /// <summary>The corners of the background: top left, then bottom right.</summary>
    public Transform?[] MapBGCorners = [];

    internal Fight2MapManager? mapManager;

    readonly PointerEventData probe = new();
    readonly List<HitResult> hits = [];

    /// <summary>The finger that pans; null while none does.</summary>
    int? fingerId;
    (Vector3 Start, Vector3 End)? flight;
    float durTime;
    bool isTweening;

    /// <summary>The elapsed seconds of the opening zoom. The time is never reset, so only the first flight zooms.</summary>
    float viewDurTime;

    /// <summary>The camera of the running siege.</summary>
    public static Camera? main => SceneCameras.Of(SceneKind.Siege);

    protected override Camera? ZoomedCamera => field ??= GetComponent<Camera>();

    protected override ZoomLimits Limits => new(Min_Size, Max_Size, Min_Size2, Max_Size2);

    protected override bool IsZoomStopped => mapManager is { stopCameraZoom: true };

    ViewBox View => ViewBox.SeenBy(ZoomedCamera!, ViewInset);

    ViewBox? Bounds => MapBGCorners is [{ } topLeft, { } bottomRight, ..] ? ViewBox.Between(topLeft.Position, bottomRight.Position) : null;

    /// <summary>Flies to a point of the map; for (0, 0) it only zooms.</summary>
    public void StartTween(Vector2 focus)
    {
        isTweening = true;
        if (focus != Vector2.Zero)
            MoveToMapPoint(focus);
    }

    /// <summary>Brings the point as near to the middle of the view as the bounds allow.</summary>
    public void MoveToMapPoint(Vector2 point)
    {
        var way = point - View.Centre;
        if (Bounds is { } bounds)
            way += View.Moved(way).WayInto(bounds);
        StopGlide();
        flight = (Transform.Position, Transform.Position + new Vector3(way, 0));
        durTime = 0;
    }

    /// <summary>Whether the interface blocks the map at the pointer.</summary>
    public bool CheckGuiRaycastObjects() => TopHitAt(Input.MousePosition) is { } hit && !LetsThrough(hit);

    /// <summary>Whether the interface blocks the map at a touch. A touch that hits nothing at all counts as blocked.</summary>
    public bool CheckGuiRaycastObjects(int touchIndex)
    {
        if (touchIndex < 0 || touchIndex >= Input.TouchCount)
            return false;
        return TopHitAt(Input.Touches[touchIndex].Position) is not { } hit || !LetsThrough(hit);
    }

    public bool CheckGuiRaycastObjects(int[] touchIndices) => touchIndices.Any(CheckGuiRaycastObjects);

    internal bool LetsThrough(HitResult hit) => clickUI2MapName.Contains(hit.GameObject.Name);

    protected override void OnStart()
    {
        SceneCameras.Enter(SceneKind.Siege, ZoomedCamera);
        Transform.Position = new Vector3(posX, posY, posZ);
        ZoomedCamera!.OrthographicSize = orSize;
    }

    protected override void OnLateUpdate()
    {
        if (mapManager is { stopCameraDrag: true })
            return;
        if (Input.ScrollDelta.Y != 0 && !test_touch_two && !CheckGuiRaycastObjects())
            PinchByWheel(Input.ScrollDelta.Y);
        bool isPinching = StepPointers();
        if (isTweening)
            StepOpeningZoom();
        else
            SpringBack(isPinching);
        StepFlight();
        if (Bounds is { } bounds && View.WayInto(bounds) is var way && way != Vector2.Zero)
            Transform.Position += new Vector3(way, 0);
    }

    protected override bool IsTouchBlocked(int touchIndex) => CheckGuiRaycastObjects(touchIndex);

    protected override void EndDrag() => fingerId = null;

    protected override void StepDrag()
    {
        if (!canDrag)
            return;
        Touch? touch = Input.TouchCount > 0 ? Input.Touches[0] : null;
        if (fingerId == null)
        {
            if ((Input.MouseDown(0) || touch?.Phase == TouchPhase.Began) && !CheckGuiRaycastObjects())
                fingerId = touch?.FingerId ?? EventSystem.MousePointer;
        }
        else if (
            Input.MouseUp(0)
            || touch is not { Phase: not (TouchPhase.Ended or TouchPhase.Cancelled) } held
            || held.FingerId != fingerId
        )
            EndDrag();
        else if (Input.TouchCount == 1)
            Pan(new Vector2(Input.Axis("Mouse X"), Input.Axis("Mouse Y")));
    }

    void Pan(Vector2 motion)
    {
        if (motion == Vector2.Zero)
            return;
        var move = -motion * (MathF.Abs(Transform.Position.Z / Max_OffsetY) * dragCoeff * dragging_speed);
        if (Bounds is { } bounds)
            move = View.LimitMove(move, bounds);
        Glide(move, dragTime, ease);
    }

    /// <summary>Zooms by the wheel, as a whole simulated pinch within this frame.</summary>
    void PinchByWheel(float notches)
    {
        test_touch_two = test_touch_two_touchdown = true;
        test_touch_two_distance = zooming_min_distance = zooming_max_distance = WheelStartDistance;
        StepPointers();
        test_touch_two_distance += notches * WheelNotch;
        StepPointers();
        test_touch_two = test_touch_two_touchdown = false;
    }

    void StepOpeningZoom()
    {
        if (viewDurTime < TweenTime)
        {
            viewDurTime = Math.Min(TweenTime, viewDurTime + Time.Delta);
            ZoomedCamera!.OrthographicSize = float.Lerp(Start_MaxField, Start_MinField, viewDurTime / TweenTime);
        }
        isTweening = viewDurTime < TweenTime;
    }

    void StepFlight()
    {
        if (flight is not var (start, end))
            return;
        StopGlide();
        durTime += Time.Delta;
        if (durTime < MoveTime)
        {
            Transform.Position = Vector3.Lerp(start, end, durTime / MoveTime);
            return;
        }
        Transform.Position = end;
        flight = null;
    }

    HitResult? TopHitAt(Vector2 screen)
    {
        hits.Clear();
        probe.Position = screen;
        EventSystem.Current?.RaycastAll(probe, hits);
        return hits.Count > 0 ? hits[0] : null;
    }
}
