using System.Globalization;

// Drag and wheel, and which presses belong to the interface instead of the map.
public partial class BuildCameraCtrl
{
    const float SizePerNotch = 0.5f;

    /// <summary>Notches that follow each other within this time are one zoom: the view does not spring back between them.</summary>
    const float WheelPauseSeconds = 0.3f;

    // the drag ratio is linear in the orthographic size: the next four fields give two sizes and the ratio at each
    public float dragmapratio_minsize = 3;
    public float dragmapratio_maxsize = 15;
    public float dragmapratio_minsize_dragval = 1;
    public float dragmapratio_maxsize_dragval = 1;

    /// <summary>A factor on the drag distance, which also grows with the camera's depth in units of <see cref="Max_OffsetY"/>.</summary>
    public float dragCoeff = 1;
    public float Max_OffsetY = -20;

    // seconds and easing of the tween that each frame of a drag starts
    public float dragTime = 0.3f;
    public int ease = Ease.Linear;

    readonly PointerEventData eventData = new();
    readonly List<HitResult> hits = [];
    bool canDrag = true;
    int fingerId;
    float? lasttime_handleMouseWheel;

    /// <summary>The frame whose notches were applied last.</summary>
    int? wheelFrame;

    /// <summary>Where the press that may drag the view began; null without one.</summary>
    Vector2? pressedAt;

    /// <summary>Whether the player drags the view. A press that has not left its place is a tap so far.</summary>
    public bool isDragging { get; private set; }

    /// <summary>Whether the mouse button is held; the first finger counts as the mouse.</summary>
    static bool IsPointerDown => Input.MouseHeld(0);

    public void setCameraCanDrag(bool value) => canDrag = value;

    public void ClearDrapStatus() => EndDrag();

    public void ResetStatus() => EndDrag();

    /// <summary>Whether the interface blocks the map at the mouse.</summary>
    public bool CheckGuiRaycastObjects() => IsBlocked(Input.MousePosition);

    /// <summary>Whether the interface blocks the map at a touch; false for a touch that does not exist.</summary>
    public bool CheckGuiRaycastObjects(int touchIndex) =>
        touchIndex >= 0 && touchIndex < Input.TouchCount && IsBlocked(Input.Touches[touchIndex].Position);

    public bool CheckGuiRaycastObjects(int[] touchIndexes) => touchIndexes.Any(CheckGuiRaycastObjects);

    /// <summary>Zooms by this frame's wheel notches, at most once a frame. Returns whether a wheel zoom is in progress.</summary>
    public bool HandleMouseWheel()
    {
        if (IsZoomStopped || main == null)
            return false;
        if (Input.ScrollDelta.Y == 0 || wheelFrame == Time.FrameCount)
            return IsWheelTurning;
        StopSpringBack();
        wheelFrame = Time.FrameCount;
        lasttime_handleMouseWheel = Time.UnscaledNow;
        SetSize(Limits.ClampHard(main.OrthographicSize - SizePerNotch * Input.ScrollDelta.Y));
        return true;
    }

    protected override bool IsTouchBlocked(int touchIndex) => CheckGuiRaycastObjects(touchIndex);

    protected override void OnPinched() => OnResized();

    protected override void EndDrag()
    {
        pressedAt = null;
        isDragging = false;
    }

    protected override void StepDrag()
    {
        // test the button's state, not its release: this step does not run while a building is dragged, and may miss the release
        if (IsTweeningOrMoving || !IsPointerDown)
            EndDrag();
        else if (!canDrag)
            return;
        else if (pressedAt is not { } start || Input.MouseDown(0))
            BeginDragAtPress();
        else if (Input.TouchCount > 0 && Input.Touches[0] is var first && (first.Phase == TouchPhase.Ended || first.FingerId != fingerId))
            EndDrag();
        else if (Input.TouchCount <= 1)
        {
            isDragging |= Vector2.Distance(Input.MousePosition, start) >= EventSystem.Current?.DragThreshold;
            Pan(new Vector2(Input.AxisRaw("Mouse X"), Input.AxisRaw("Mouse Y")));
        }
    }

    bool IsWheelTurning => Time.UnscaledNow - lasttime_handleMouseWheel < WheelPauseSeconds;

    bool StepWheel() => (Input.ScrollDelta.Y == 0 || !CheckGuiRaycastObjects()) && HandleMouseWheel();

    void BeginDragAtPress()
    {
        EndDrag();
        bool isPress = Input.MouseDown(0) || Input.Touches is [{ Phase: TouchPhase.Began }, ..];
        if (!isPress || CheckGuiRaycastObjects())
            return;
        pressedAt = Input.MousePosition;
        if (Input.TouchCount > 0)
            fingerId = Input.Touches[0].FingerId;
    }

    void Pan(Vector2 axes)
    {
        var move = -axes * (MathF.Abs(Transform.Position.Z / Max_OffsetY) * dragCoeff * DragRatio());
        if (move == Vector2.Zero)
            return;
        MeasureView();
        if (Background is { } bounds)
            move = view.LimitMove(move, bounds);
        Glide(move, dragTime, ease).OnStep(OnGlide);
        isUpdateLoadMap = true;
    }

    void OnGlide() => isUpdateLoadMap = true;

    float DragRatio()
    {
        float range = dragmapratio_maxsize - dragmapratio_minsize;
        float along = range == 0 ? 0 : (GetOrthSize() - dragmapratio_minsize) / range;
        return float.Lerp(dragmapratio_minsize_dragval, dragmapratio_maxsize_dragval, along);
    }

    /// <summary>
    /// Whether the interface blocks a screen point. The point is free when all objects over the map's collider let drags through.
    /// </summary>
    bool IsBlocked(Vector2 point)
    {
        if (EventSystem.Current is not { } events)
            return true;
        eventData.Position = eventData.PressPosition = point;
        events.RaycastAll(eventData, hits);
        foreach (var hit in hits)
        {
            if (hit.GameObject.Name == BuildMapManager.ContentName)
                return false;
            if (hit.GameObject.GetComponent<BuildMapCollider>() is not { dragMap: true })
                return true;
        }
        return true;
    }

    void UpdateCameraZoomingSpeed(string text)
    {
        if (float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out float speed) && float.IsFinite(speed))
            zooming_speed = speed;
    }
}
