/// <summary>Pinch and wheel, and what the camera sees. A zoom ratio runs from 0, the nearest view, to 2.</summary>
public partial class BigmapScrollRect
{
    const float Max_Ratio = 2;
    const float Max_Depth = -400;
    const float Min_Depth = -1500;

    // an orthographic content's scale stays between these
    const float LeastScale = 0.58f;
    const float MostScale = 3;
    const float DepthPerNotch = 20;
    const float ScalePerNotch = 0.1f;

    [Authored, LuaHidden]
    public float _zoomSpeed = 1;

    /// <summary>Content units for a pixel of a drag, at the nearest depth.</summary>
    [Authored, LuaHidden]
    public float minRadio = 0.3f;

    /// <summary>Content units for a pixel of a drag, at the farthest depth.</summary>
    [Authored, LuaHidden]
    public float maxRadio = 0.8f;

    // the camera's nearest and farthest z
    float maxDepth = Max_Depth;
    float minDepth = -800;
    float camInitPosZ;
    float fov = 50;
    float measuredAspect;

    /// <summary>The tween of <see cref="TweenNear"/>; while it runs, the camera's field of view is not the map's own.</summary>
    TweenHandle? widening;

    float Depth => Cam!.Transform.LocalPosition.Z;

    float ScrollRadio => maxDepth > minDepth ? float.Lerp(minRadio, maxRadio, (maxDepth - Depth) / (maxDepth - minDepth)) : minRadio;

    internal void SetZoomSpeed(float speed) => _zoomSpeed = speed;

    internal void SetScrollInitRatio(float ratio)
    {
        camInitPosZ = DepthOf(ratio);
        SetDepth(camInitPosZ);
        if (IsPerspective && Content != null)
            CorrectPos(); // near the rim the new view may show what lies beyond; items and small map have to follow it
    }

    internal void SetScrollRatioRange(float least, float most)
    {
        minDepth = DepthOf(most);
        maxDepth = DepthOf(least);
    }

    /// <summary>Perspective only: the field of view jumps to this value, and comes back.</summary>
    internal void TweenNear(float fromFov, float duration, float delay)
    {
        if (!IsPerspective)
            return;
        Cam!.FieldOfView = fromFov;
        widening?.Kill();
        widening = Tween.FieldOfView(Cam, fov, duration).Delay(delay).OnStep(() => Messenger.Broadcast(BigMapEventType.UPDATE));
        OnSmallMapMove();
    }

    /// <summary>Measures the view of a perspective camera.</summary>
    internal void ReCalculatePivot()
    {
        if (Cam == null)
            _camera = GameObject.Find("CameraUI")?.GetComponent<Camera>();
        if (Content == null || !IsPerspective)
            return;
        DecelerationRate = 0;
        CalculateCorners(Depth);
    }

    internal void HandleMouseWheel()
    {
        float notches = Input.ScrollDelta.Y;
        if (notches == 0)
            return;
        velocity = default;
        if (IsPerspective)
            ScrollScale(Input.MousePosition, notches, DepthPerNotch);
        else
            SetMapScale(_zoomSpeed * notches * ScalePerNotch);
    }

    [LuaHidden]
    public override void OnScroll(PointerEventData e)
    {
        if (!IsPerspective)
            base.OnScroll(e);
        else if (enableScale && Content != null)
            HandleMouseWheel();
    }

    [LuaHidden]
    public void OnPinch(Pinch pinch)
    {
        if (!enableScale || Content == null)
            return;
        if (pinch.IsNew)
        {
            onBeginDragFunc?.Invoke();
            StopMovement();
            velocity = default;
            ReCalculatePivot();
        }
        else if (IsPerspective)
            ScrollScale(pinch.Centre, pinch.Parted, 1);
        else
        {
            Vector2 grown = pinch.Spread - pinch.SpreadBefore;
            Vector2 held = OnContent(new Vector3(pinch.Centre, 0));
            float before = Content.LocalScale.X;
            CorrectScale(before + _zoomSpeed * (grown.X + grown.Y) / (Content.Size.X * 0.9f));
            // the content grows around its pivot, the origin of all its points: move it back so that the point between the fingers stays
            ToMapPos(GetMapPos() + new Vector3(held, 0) * (before - Content.LocalScale.X));
        }
    }

    static float DepthOf(float ratio) => float.Lerp(Max_Depth, Min_Depth, ratio / Max_Ratio);

    void MeetCamera()
    {
        if (IsPerspective && widening is not { IsAlive: true })
            fov = Cam!.FieldOfView;
        ReCalculatePivot();
    }

    void SetDepth(float z)
    {
        if (OwnCamera is not { } camera)
            return;
        camera.Transform.LocalPosition = camera.Transform.LocalPosition with { Z = z };
        MeasureView(z);
    }

    void CalculateCorners(float depth)
    {
        MeasureView(depth);
        OnSmallMapMove();
    }

    void MeasureView(float depth)
    {
        if (!IsPerspective)
            return;
        measuredAspect = Cam!.Aspect;
        ViewHeight = -2 * depth * MathF.Tan(float.DegreesToRadians(widening is { IsAlive: true } ? fov : Cam.FieldOfView) / 2);
        ViewWidth = ViewHeight * measuredAspect;
    }

    /// <summary>Sets the content's scale; a scale beyond the limits changes nothing.</summary>
    void CorrectScale(float scale)
    {
        if (scale is > LeastScale and < MostScale)
            Content!.LocalScale = new Vector3(scale, scale, 1);
    }

    void SetMapScale(float delta)
    {
        if (Math.Abs(delta) < 0.01f)
            return;
        CorrectScale(Content!.LocalScale.X + delta);
        CorrectPos();
    }

    /// <summary>
    /// Zooms by moving the camera, and nudges the map by one unit, so that zooming in brings the point under the pointer towards the
    /// middle.
    /// </summary>
    void ScrollScale(Vector2 point, float delta, float speed)
    {
        float z = Math.Min(Math.Max(Depth + _zoomSpeed * delta * speed, minDepth), maxDepth);
        bool zoomsOut = z < Depth;
        if (z == Depth || (zoomsOut && !IsContain()))
            return;
        CalculateCorners(z);
        Vector2 toMiddle = OnContent(new Vector3(point, 0)) - OnContent(new Vector3(point, -Depth));
        Vector2 nudge = toMiddle == default ? default : Vector2.Normalize(toMiddle) * Math.Sign(delta);
        SetContentAnchoredPosition(GetMapPos().AsVector2() + nudge);
        SetDepth(z);
    }

    /// <param name="screen">A screen point whose z is the distance from the camera.</param>
    Vector2 OnContent(Vector3 screen) => Content!.InverseTransformPoint(Cam!.ScreenToWorld(screen)).AsVector2();
}
