using static EdgePressure;

/// <summary>
/// The scroll view of the campaign map. Under an orthographic camera the base class moves the content, and a pinch scales it. Under a
/// perspective one the camera moves along its axis, and drags feed a velocity of this class. The content is anchored at the viewport's
/// centre; a perspective camera is not turned, and looks at it from a negative z.
/// </summary>
[LuaVisible]
public partial class BigmapScrollRect : ScrollView, IPinchHandler
{
    /// <summary>The tolerance at the map's edges, so that rounding does not put a view that touches an edge beyond it.</summary>
    const float Tolerance = 0.01f;

    /// <summary>The map's camera; if none is set, that of "CameraUI".</summary>
    [Authored, LuaHidden]
    public Camera? _camera;

    /// <summary>The pressure against an edge above which the edge's callback runs.</summary>
    [Authored, LuaHidden]
    public int dir_Max_Count = 100;

    internal Action? onTopEndDragFuc;
    internal Action? onBottomEndDragFuc;
    internal Action? onLeftEndDragFuc;
    internal Action? onRightEndDragFuc;
    internal Action? onBeginDragFunc;

    readonly EdgePressure pressure = new();

    /// <summary>The content's point in the middle of the view, as last reported.</summary>
    Vector2 centerPos;

    public Camera? Cam => _camera != null ? _camera : null;

    /// <summary>
    /// The camera that draws only the map; null for a map in a panel. The interface's camera has to go on drawing, and stays where it is:
    /// what lies at z = 0 must be in front of it to take taps.
    /// </summary>
    internal Camera? OwnCamera => Cam is var camera && camera != GameObjectUtil.getUiCamera() ? camera : null;

    /// <summary>The width that a perspective camera sees of the content's plane; 0 for an orthographic camera.</summary>
    public float ViewWidth { get; private set; }
    public float ViewHeight { get; private set; }

    public bool isFistDragEdge
    {
        get => pressure.IsDischarging;
        set => pressure.IsDischarging = value;
    }

    /// <summary>The size of the small map, in its own units.</summary>
    public int smallWidth
    {
        get;
        set
        {
            field = value;
            if (Content != null && Content.SizeDelta.X > 0)
                smallWidthRatio = value / Content.SizeDelta.X;
        }
    } = 1;

    public int smallHeight
    {
        get;
        set
        {
            field = value;
            if (Content != null && Content.SizeDelta.Y > 0)
                smallHeightRatio = value / Content.SizeDelta.Y;
        }
    } = 1;

    /// <summary>Units of the small map per unit of the content.</summary>
    public float smallWidthRatio { get; private set; } = 1;
    public float smallHeightRatio { get; private set; } = 1;

    bool IsPerspective => Cam is { Orthographic: false };

    internal Vector3 GetMapPos() => Content!.LocalPosition;

    /// <summary>Returns the lower left and the upper right corner of what is seen of the content, in its space; null without a camera.</summary>
    internal (Vector2 Min, Vector2 Max)? SeenPart()
    {
        if (Cam is not { } camera)
            return null;
        if (camera.Orthographic)
            return (At(0), At(1));
        Vector2 centre = -GetMapPos().AsVector2();
        Vector2 half = new Vector2(ViewWidth, ViewHeight) / 2;
        return (centre - half, centre + half);

        Vector2 At(float corner) => Content!.InverseTransformPoint(camera.ViewportToWorld(new Vector3(corner, corner, 0))).AsVector2();
    }

    /// <summary>Sets the content's position without keeping the view inside the map or reporting the move.</summary>
    internal void SetMapPos(Vector3 position) => Content!.LocalPosition = position;

    internal void ToMapPos(Vector3 position)
    {
        velocity = default; // the jump would count as speed
        SetMapPos(GetCorrectPos(position));
        ReportCentre();
    }

    /// <summary>Centres a point of the world.</summary>
    internal void ToPos(Vector3 world) => ToContentPos(Content!.InverseTransformPoint(world));

    /// <summary>Centres a point of the content.</summary>
    internal void ToContentPos(Vector3 point) => ToMapPos(Centring(point));

    internal void SetZeroPos()
    {
        velocity = default;
        SetDepth(camInitPosZ);
        SetMapPos(Vector3.Zero);
    }

    /// <summary>Brings the view back inside the map, and reports it.</summary>
    internal void CorrectPos()
    {
        SetMapPos(GetCorrectPos(GetMapPos()));
        ReportCentre();
    }

    protected override void SetContentAnchoredPosition(Vector2 position)
    {
        if (Content == null)
            return;
        base.SetContentAnchoredPosition(GetCorrectPos(new Vector3(position, 0)).AsVector2());
        ReportCentre();
    }

    protected override void OnCreated()
    {
        if (Cam != null)
            camInitPosZ = Depth;
        MeetCamera();
    }

    protected override void OnStart() => MeetCamera();

    protected override void OnLateUpdate()
    {
        base.OnLateUpdate();
        if (!IsPerspective || Content == null)
            return;
        if (Cam!.Aspect != measuredAspect)
        {
            CalculateCorners(Depth);
            CorrectPos();
        }
        Coast();
        if (!drag)
            pressure.Ease();
        if (pressure.Above(dir_Max_Count) is { } edge)
            ReportEdge(edge);
    }

    /// <summary>Returns the content's position that brings this point of it to the middle, as far as the edges allow.</summary>
    Vector3 Centring(Vector3 point) => GetCorrectPos(-(point with { Z = 0 }) * Content!.LocalScale.X);

    /// <summary>
    /// Returns the nearest position at which the view is inside the map; along an axis on which the view is the larger, the map is centred.
    /// Being outside counts as pressure on that edge. A position that is not a number is the present one.
    /// </summary>
    Vector3 GetCorrectPos(Vector3 position)
    {
        if (float.IsNaN(position.X + position.Y))
            position = GetMapPos();
        var (min, max) = CalculateMaxMinValue();
        if (!IsPerspective)
            return new(Limit(position.X, min.X, max.X), Limit(position.Y, min.Y, max.Y), position.Z);
        // where the view is larger than the limits, widen them equally on both sides
        Vector2 excess = Vector2.Max(new Vector2(ViewWidth, ViewHeight) - (max - min), Vector2.Zero);
        min -= excess / 2;
        max += excess / 2;
        return new(
            KeepViewInside(position.X, ViewWidth / 2, (min.X, Edge.Left), (max.X, Edge.Right)),
            KeepViewInside(position.Y, ViewHeight / 2, (min.Y, Edge.Bottom), (max.Y, Edge.Top)),
            position.Z
        );

        // a content that is smaller than its viewport has its limits the wrong way round
        static float Limit(float value, float least, float most) => least > most ? (least + most) / 2 : Math.Clamp(value, least, most);
    }

    /// <summary>
    /// Returns the corrected position along one axis. Each corner of the view that lies beyond an edge adds pressure to that edge.
    /// </summary>
    float KeepViewInside(float position, float half, (float At, Edge Edge) low, (float At, Edge Edge) high)
    {
        float corrected = position;
        foreach (float corner in (ReadOnlySpan<float>)[half, half, -half, -half])
        {
            if (corner - position < low.At - Tolerance)
            {
                pressure.Press(low.Edge, byMomentum: !drag);
                corrected = -(low.At + half);
            }
            else if (corner - position > high.At + Tolerance)
            {
                pressure.Press(high.Edge, byMomentum: !drag);
                corrected = -(high.At - half);
            }
        }
        return corrected;
    }

    /// <summary>
    /// Returns the limits of the content's position (orthographic), or of the view's corners relative to the content (perspective).
    /// </summary>
    (Vector2 Min, Vector2 Max) CalculateMaxMinValue()
    {
        Vector2 size = Content!.Size * (IsPerspective ? Vector2.One : Content.LocalScale.AsVector2());
        Vector2 halfView = View.Size / 2;
        return (halfView - size * (Vector2.One - Content.Pivot), size * Content.Pivot - halfView);
    }

    bool IsContain()
    {
        var (min, max) = CalculateMaxMinValue();
        Vector2 centre = -GetMapPos().AsVector2();
        Vector2 half = new Vector2(ViewWidth, ViewHeight) / 2 - new Vector2(Tolerance);
        return Vector2.GreaterThanOrEqualAll(centre - half, min) && Vector2.LessThanOrEqualAll(centre + half, max);
    }

    void ReportCentre()
    {
        centerPos = -GetMapPos().AsVector2() / Content!.LocalScale.X;
        OnSmallMapMove();
    }

    void OnSmallMapMove()
    {
        Vector2 smallPos = centerPos * new Vector2(smallWidthRatio, smallHeightRatio);
        Messenger.Broadcast(BigMapEventType.VIEW_MOVED, smallPos, ViewWidth * smallWidthRatio, ViewHeight * smallHeightRatio);
    }

    void ReportEdge(Edge edge)
    {
        Action? hook = edge switch
        {
            Edge.Top => onTopEndDragFuc,
            Edge.Bottom => onBottomEndDragFuc,
            Edge.Left => onLeftEndDragFuc,
            _ => onRightEndDragFuc,
        };
        hook?.Invoke();
        pressure.Clear();
        StopMovement();
        velocity = default;
        drag = false;
    }
}
