using uiext;

/// <summary>
/// The touch area of a small map. A drag pans the map, or moves its flag while the map is zoomed out. Pinch and wheel only ask for a
/// scale: the panel's script applies it.
/// </summary>
[Authored]
public class DragSth : Component, IScrollHandler, IPinchHandler
{
    /// <summary>While the map's scale is within this margin of the smallest scale, drags move the flag instead of the map.</summary>
    const float FlagScaleMargin = 0.05f;

    /// <summary>
    /// The zoom speed, in scale per second, for each pixel of a pinch; <see cref="WheelSpeed"/> is the same for a notch of the wheel.
    /// </summary>
    const float PinchSpeed = 0.05f;
    const float WheelSpeed = 5;

    /// <summary>The flag's offset from the pointer, so that the flag shows above the finger.</summary>
    static readonly Vector2 FlagLift = new(-17, 200);

    /// <summary>What the current or last drag moves.</summary>
    public GameObject? dragGo;

    public GameObject qiziGo;

    /// <summary>The map; its scale is the zoom.</summary>
    public GameObject parentGo;

    /// <summary>Markers on the map's edges, which never come inside the screen.</summary>
    public Transform left_corner;
    public Transform right_corner;
    public Transform up_corner;
    public Transform down_corner;

    /// <summary>The world offset from the pointer to the dragged object.</summary>
    public Vector3 offset;
    public Vector3 minimumVec = new(0.3f, 0.3f, 1);
    public Vector3 maximumVec = Vector3.One;

    /// <summary>The area that the dragged object must stay in; null for no limit.</summary>
    PolygonCollider2D? polygon;
    Vector3 startPos;
    Vector3 leftDownBorderPos;
    Vector3 rightUpBorderPos;
    bool dragging;

    public void OnBeginDrag(PointerEventData pointer)
    {
        var at = ToWorld(pointer.Position);
        dragging = IsInside(at + offset);
        if (!dragging)
            return;
        leftDownBorderPos = ToWorld(Vector2.Zero);
        rightUpBorderPos = ToWorld(new Vector2(Screen.Width, Screen.Height));
        bool movesFlag = minimumVec.X + FlagScaleMargin >= parentGo.Transform.LocalScale.X;
        dragGo = movesFlag ? qiziGo : parentGo;
        Messenger.Broadcast(movesFlag ? SmallMapEventType.DRAGGING_FLAG : SmallMapEventType.DRAGGING_MAP, true);
        if (movesFlag)
            qiziGo.Transform.LocalPosition = new Vector3(Transform.InverseTransformPoint(at).AsVector2() + FlagLift, 0);
        offset = dragGo.Transform.Position - at;
    }

    public void OnDrag(PointerEventData pointer)
    {
        var target = ToWorld(pointer.Position) + offset;
        if (dragging && IsInside(target))
            dragGo!.Transform.Position = dragGo.Name == qiziGo.Name ? target : isDragMapValid(target);
    }

    public void OnEndDrag(PointerEventData pointer)
    {
        dragging = false;
        Messenger.Broadcast(SmallMapEventType.DRAGGING_MAP, false);
        Messenger.Broadcast(SmallMapEventType.DRAGGING_FLAG, false);
    }

    public void OnScroll(PointerEventData pointer) => HandleMouseWheel();

    public void HandleMouseWheel()
    {
        if (Input.ScrollDelta.Y != 0)
            AskForScale(Input.ScrollDelta.Y * WheelSpeed);
    }

    public void OnPinch(Pinch pinch)
    {
        if (!pinch.IsNew)
            handleZoom(pinch.Parted);
    }

    /// <param name="parted">Pixels by which two fingers have parted; negative when they close.</param>
    public void handleZoom(float parted) => AskForScale(parted * PinchSpeed);

    public bool IsLocationValid(Vector2 screenPoint) => IsInside(ToWorld(screenPoint));

    /// <summary>Returns the position nearest to the target at which the map still covers the screen.</summary>
    public Vector3 isDragMapValid(Vector3 target)
    {
        var now = parentGo.Transform.Position;
        var way = target - now;
        float x =
            way.X > 0
                ? Math.Min(way.X, leftDownBorderPos.X - left_corner.Position.X)
                : Math.Max(way.X, rightUpBorderPos.X - right_corner.Position.X);
        float y =
            way.Y > 0
                ? Math.Min(way.Y, leftDownBorderPos.Y - down_corner.Position.Y)
                : Math.Max(way.Y, rightUpBorderPos.Y - up_corner.Position.Y);
        return new Vector3(now.X + x, now.Y + y, target.Z);
    }

    /// <summary>Does nothing, and is kept because templates may call it; the listeners are set at the start.</summary>
    [Callable]
    public void AddListener() { }

    protected override void OnStart()
    {
        startPos = parentGo.Transform.LocalPosition;
        polygon = GetComponentInChildren<PolygonCollider2D>();
        var listener = GameObject.GetOrAdd<DragListener>();
        listener.begincb = OnBeginDrag;
        listener.dragcb = OnDrag;
        listener.endcb = OnEndDrag;
    }

    /// <summary>
    /// Asks the script for a new scale. Zooming out puts the map back where it started, so that it does not shrink away from the screen.
    /// </summary>
    void AskForScale(float speed)
    {
        if (speed < 0)
            parentGo.Transform.LocalPosition = startPos;
        var wanted = parentGo.Transform.LocalScale + new Vector3(speed * Time.Delta);
        wanted = Vector3.Min(Vector3.Max(wanted, minimumVec), maximumVec);
        Messenger.Broadcast(SmallMapEventType.SCALE_CHANGED, wanted.X, wanted.Y, minimumVec.X);
    }

    bool IsInside(Vector3 world) => polygon == null || polygon.Contains(world.AsVector2());

    static Vector3 ToWorld(Vector2 screen) => GameObjectUtil.getUiCamera()!.ScreenToWorld(new Vector3(screen, 0));
}
