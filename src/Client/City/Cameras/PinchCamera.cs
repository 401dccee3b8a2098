namespace kq.city;

/// <summary>
/// What the orthographic cameras of city and siege share: telling a pinch from a drag, the glide that follows a drag, the pinch with its
/// soft and hard limits, and the spring-back. A subclass's frame step calls <see cref="StepPointers"/> and then <see cref="SpringBack"/>.
/// </summary>
[Authored]
public abstract class PinchCamera : Component
{
    /// <summary>Change of size for a pixel that the fingers part.</summary>
    public float zooming_speed = 0.05f;

    /// <summary>The zoom speed at the hard minimum, when zooming in.</summary>
    public float zooming_speed_maxside = 0.01f;

    /// <summary>The zoom speed at the hard maximum, when zooming out.</summary>
    public float zooming_speed_minside = 0.01f;
    public float zooming_speed_pow = 2;

    /// <summary>The distance between the fingers when the pinch began; <see cref="zooming_max_distance"/> gets the same value.</summary>
    public float zooming_min_distance = 400;
    public float zooming_max_distance = 400;

    /// <summary>The duration of the spring-back, in seconds.</summary>
    public float CameraMaxMinTime = 0.5f;
    public int CameraMaxMinEase = Ease.OutCubic;

    /// <summary>A simulated pinch: the fingers' distance is <see cref="test_touch_two_distance"/>.</summary>
    public bool test_touch_two;

    /// <summary>A simulated pinch: two fingers count as down.</summary>
    public bool test_touch_two_touchdown;
    public float test_touch_two_distance;

    ControlStatus currentControlStatus;

    /// <summary>The distance of the fingers in the previous frame of this pinch; null before the pinch's first frame.</summary>
    float? previousDistance;

    /// <summary>The fingers between which that distance was.</summary>
    (int, int) fingers;

    /// <summary>The movement that the latest frame of a drag has started. It outlives the drag.</summary>
    TweenHandle? glide;
    TweenHandle? resilience_orthoSize_tweener;

    protected bool IsSpringingBack => resilience_orthoSize_tweener is { IsAlive: true };

    protected abstract Camera? ZoomedCamera { get; }

    protected abstract ZoomLimits Limits { get; }

    /// <summary>Whether the map has forbidden zooming.</summary>
    protected abstract bool IsZoomStopped { get; }

    /// <summary>Whether that finger belongs to the interface instead of the map.</summary>
    protected abstract bool IsTouchBlocked(int touchIndex);

    /// <summary>One frame of dragging; runs whenever no pinch is under way.</summary>
    protected abstract void StepDrag();

    protected abstract void EndDrag();

    /// <summary>Called after a pinch has set the size.</summary>
    protected virtual void OnPinched() { }

    /// <summary>Hands this frame's input to the pinch or the drag. Returns whether a pinch is in progress.</summary>
    protected bool StepPointers()
    {
        if (test_touch_two_touchdown || (Input.TouchCount >= 2 && !IsTouchBlocked(0) && !IsTouchBlocked(1)))
        {
            EndDrag();
            StopSpringBack();
            currentControlStatus = ControlStatus.Zoom;
            return StepPinch();
        }
        previousDistance = null;
        if (currentControlStatus != ControlStatus.Zoom)
        {
            currentControlStatus = ControlStatus.Drag;
            StepDrag();
            return false;
        }
        if (Input.TouchCount == 0)
            currentControlStatus = ControlStatus.None;
        // a finger left over from a pinch neither drags nor lets the view spring back
        return Input.TouchCount == 1;
    }

    /// <summary>
    /// Moves the view after the finger. Each frame of a drag starts a glide, in place of the one before. It adds to wherever the view is: a
    /// script may set the camera's position meanwhile.
    /// </summary>
    protected TweenHandle Glide(Vector2 way, float seconds, int ease)
    {
        StopGlide();
        Vector2 gone = default;
        return glide = Tween.Value(() => gone, Advance, way, seconds).Ease(ease).Owner(this);

        void Advance(Vector2 part)
        {
            Transform.Position += new Vector3(part - gone, 0);
            gone = part;
        }
    }

    /// <summary>Takes the view from the finger. Whoever sends it elsewhere calls this, or the glide would pull it back.</summary>
    protected void StopGlide() => glide?.Kill();

    /// <summary>Starts the way back into the soft limits, once the fingers have let go.</summary>
    protected void SpringBack(bool isPinching)
    {
        if (isPinching || IsSpringingBack || ZoomedCamera is not { } camera)
            return;
        float size = Limits.ClampSoft(camera.OrthographicSize);
        if (size != camera.OrthographicSize)
            resilience_orthoSize_tweener = Tween.OrthographicSize(camera, size, CameraMaxMinTime).Ease(CameraMaxMinEase);
    }

    protected void StopSpringBack() => resilience_orthoSize_tweener?.Kill();

    bool StepPinch()
    {
        float? before = previousDistance;
        previousDistance = FingerDistance();
        if (IsZoomStopped || ZoomedCamera is not { } camera)
            return false;
        if (previousDistance is not { } distance)
            return true;
        if (!test_touch_two && (IsNewPair() || before == null))
            zooming_min_distance = zooming_max_distance = distance;
        else if (!IsHeldAtHardLimit(camera.OrthographicSize, distance))
            Zoom(camera, distance - (before ?? distance));
        return true;
    }

    /// <summary>Whether a finger of the pinch has been replaced by another since the last frame.</summary>
    bool IsNewPair()
    {
        var before = fingers;
        fingers = (Input.Touches[0].FingerId, Input.Touches[1].FingerId);
        return fingers != before || Input.Touches[1].Phase == TouchPhase.Began;
    }

    float? FingerDistance()
    {
        if (test_touch_two)
            return test_touch_two_distance;
        return Input.TouchCount >= 2 ? Vector2.Distance(Input.Touches[0].Position, Input.Touches[1].Position) : null;
    }

    /// <summary>Whether the view is held at a hard limit, which lasts until the fingers are back where they began.</summary>
    bool IsHeldAtHardLimit(float size, float distance) =>
        (size <= Limits.HardMin && distance > zooming_min_distance) || (size >= Limits.HardMax && distance < zooming_max_distance);

    /// <param name="spread">Pixels by which the fingers have parted: positive zooms in.</param>
    void Zoom(Camera camera, float spread)
    {
        float size = camera.OrthographicSize;
        float speed = zooming_speed;
        if (spread > 0 && Limits.DepthBelow(size) is { } below)
            speed = float.Lerp(zooming_speed, zooming_speed_maxside, MathF.Pow(below, zooming_speed_pow));
        else if (spread < 0 && Limits.DepthAbove(size) is { } above)
            speed = float.Lerp(zooming_speed, zooming_speed_minside, MathF.Pow(above, zooming_speed_pow));
        camera.OrthographicSize = Limits.ClampHard(size - spread * speed);
        OnPinched();
    }
}
