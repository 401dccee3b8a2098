namespace Engine;

public enum RectAxis
{
    Horizontal,
    Vertical,
}

public enum RectEdge
{
    Left,
    Right,
    Top,
    Bottom,
}

/// <summary>The transform of an interface element: a rectangle hung on anchors of its parent.</summary>
public sealed class RectTransform : Transform
{
    Vector2 anchorMin = new(0.5f);
    Vector2 anchorMax = new(0.5f);
    Vector2 pivot = new(0.5f);
    Vector2 anchored;
    Vector2 sizeDelta = new(100);
    Vector2 size = new(100);

    /// <summary>The number of resizes whose callbacks are running, each caused by the one before it.</summary>
    int resizes;

    internal RectTransform() { }

    public Vector2 AnchorMin
    {
        get => anchorMin;
        set => Set(value, anchorMax, pivot, anchored, sizeDelta);
    }
    public Vector2 AnchorMax
    {
        get => anchorMax;
        set => Set(anchorMin, value, pivot, anchored, sizeDelta);
    }

    /// <summary>The pivot, 0 to 1 across the rectangle. The content stays in place when the pivot moves.</summary>
    public Vector2 Pivot
    {
        get => pivot;
        set
        {
            if (value == pivot)
                return;
            var corner = Vector3.Transform(new Vector3((value - pivot) * size, 0) * LocalScale, LocalRotation);
            var place = LocalPosition + corner;
            if (Set(anchorMin, anchorMax, value, anchored, sizeDelta))
                LocalPosition = place;
        }
    }

    public Vector2 AnchoredPosition
    {
        get => anchored;
        set => Set(anchorMin, anchorMax, pivot, value, sizeDelta);
    }

    public Vector3 AnchoredPosition3D
    {
        get => new(anchored, LocalPosition.Z);
        set
        {
            if (IsPossible(value, "position") && Set(anchorMin, anchorMax, pivot, new(value.X, value.Y), sizeDelta))
                SetLocalPosition(new(LocalPosition.X, LocalPosition.Y, value.Z));
        }
    }

    public Vector2 SizeDelta
    {
        get => sizeDelta;
        set => Set(anchorMin, anchorMax, pivot, anchored, value);
    }

    /// <summary>Lower left corner, seen from the lower left anchor.</summary>
    public Vector2 OffsetMin
    {
        get => anchored - sizeDelta * pivot;
        set
        {
            var change = value - OffsetMin;
            Set(anchorMin, anchorMax, pivot, anchored + change * (Vector2.One - pivot), sizeDelta - change);
        }
    }

    /// <summary>Upper right corner, seen from the upper right anchor.</summary>
    public Vector2 OffsetMax
    {
        get => anchored + sizeDelta * (Vector2.One - pivot);
        set
        {
            var change = value - OffsetMax;
            Set(anchorMin, anchorMax, pivot, anchored + change * pivot, sizeDelta + change);
        }
    }

    /// <summary>The rectangle relative to the pivot, in local units.</summary>
    public Rect Rect => new(-pivot.X * size.X, -pivot.Y * size.Y, size.X, size.Y);
    public Vector2 Size => size;

    /// <summary>Sets the size along one axis and keeps the anchors.</summary>
    public void SetSize(RectAxis axis, float size)
    {
        var parent = ParentSize;
        if (axis == RectAxis.Horizontal)
            SizeDelta = new(size - parent.X * (anchorMax.X - anchorMin.X), sizeDelta.Y);
        else
            SizeDelta = new(sizeDelta.X, size - parent.Y * (anchorMax.Y - anchorMin.Y));
    }

    /// <summary>Sets the size and the distance from an edge of the parent, and moves the anchors to that edge.</summary>
    public void SetInset(RectEdge edge, float inset, float size)
    {
        bool far = edge is RectEdge.Right or RectEdge.Top;
        int axis = edge is RectEdge.Left or RectEdge.Right ? 0 : 1;
        float anchor = far ? 1 : 0;
        float position = far ? -inset - size * (1 - pivot[axis]) : inset + size * pivot[axis];
        // layout usually sets the same values again
        if ((anchorMin[axis], anchorMax[axis], anchored[axis], sizeDelta[axis]) == (anchor, anchor, position, size))
            return;
        Set(
            anchorMin.WithElement(axis, anchor),
            anchorMax.WithElement(axis, anchor),
            pivot,
            anchored.WithElement(axis, position),
            sizeDelta.WithElement(axis, size)
        );
    }

    /// <summary>Fills the parent: anchors (0,0) to (1,1), offsets 0.</summary>
    public void Stretch() => Set(Vector2.Zero, Vector2.One, pivot, default, default);

    /// <summary>
    /// Sets anchors, pivot, position and size at once, without adjusting one for another. Returns false for numbers that are not finite,
    /// which change nothing.
    /// </summary>
    internal bool Set(Vector2 anchorMin, Vector2 anchorMax, Vector2 pivot, Vector2 anchoredPosition, Vector2 sizeDelta)
    {
        if (!IsPossible(new(anchorMin + anchorMax + pivot + anchoredPosition + sizeDelta, 0), "rectangle"))
            return false;
        bool pivotMoved = pivot != this.pivot;
        this.anchorMin = anchorMin;
        this.anchorMax = anchorMax;
        this.pivot = pivot;
        anchored = anchoredPosition;
        this.sizeDelta = sizeDelta;
        Arrange(pivotMoved);
        return true;
    }

    /// <summary>Writes the corners in world space: bottom left, top left, top right, bottom right.</summary>
    public void GetWorldCorners(Span<Vector3> into)
    {
        GetLocalCorners(into);
        var m = LocalToWorld;
        for (int i = 0; i < 4; i++)
            into[i] = Vector3.Transform(into[i], m);
    }

    public void GetLocalCorners(Span<Vector3> into)
    {
        var r = Rect;
        into[0] = new(r.X, r.Y, 0);
        into[1] = new(r.X, r.YMax, 0);
        into[2] = new(r.XMax, r.YMax, 0);
        into[3] = new(r.XMax, r.Y, 0);
    }

    /// <summary>Returns the smallest box around the rectangle in the space of another object, by <see cref="Transform.PointIn"/>.</summary>
    public Rect AreaIn(Transform space)
    {
        Span<Vector3> corners = stackalloc Vector3[4];
        GetLocalCorners(corners);
        foreach (ref var corner in corners)
            corner = PointIn(space, corner);
        var box = Bounds.Around(corners);
        var min = box.Center - box.Extents;
        return new(min.X, min.Y, box.Size.X, box.Size.Y);
    }

    /// <summary>
    /// Projects a screen point onto the rectangle's plane; returns false for a miss. The camera is null for an overlay canvas.
    /// </summary>
    public bool ScreenPointToLocal(Vector2 screen, Camera? camera, out Vector2 local)
    {
        bool hit = ScreenPointToWorld(screen, camera, out var world);
        var p = hit ? InverseTransformPoint(world) : default;
        local = new(p.X, p.Y);
        return hit;
    }

    public bool ScreenPointToWorld(Vector2 screen, Camera? camera, out Vector3 world)
    {
        var ray = camera != null ? camera.ScreenToRay(screen) : new Ray(new(screen, 0), Vector3.UnitZ);
        var normal = Vector3.Transform(Vector3.UnitZ, Rotation);
        float slope = Vector3.Dot(ray.Direction, normal);
        float distance = slope == 0 ? -1 : Vector3.Dot(Position - ray.Origin, normal) / slope;
        bool hit = slope != 0 && (distance >= 0 || camera == null);
        world = hit ? ray.At(distance) : default;
        return hit;
    }

    public bool ContainsScreenPoint(Vector2 screen, Camera? camera) => ScreenPointToLocal(screen, camera, out var p) && Rect.Contains(p);

    internal override void CopyPlace(Transform from)
    {
        base.CopyPlace(from);
        var r = (RectTransform)from;
        Set(r.anchorMin, r.anchorMax, r.pivot, r.anchored, r.sizeDelta);
    }

    Vector2 ParentSize => Parent is RectTransform p ? p.size : default;

    /// <summary>The origin of the anchored position, in the parent's local space.</summary>
    Vector2 Reference => Parent is RectTransform p ? p.size * (anchorMin + (anchorMax - anchorMin) * pivot - p.pivot) : default;

    private protected override void OnMoved() => anchored = new Vector2(LocalPosition.X, LocalPosition.Y) - Reference;

    private protected override void OnParentChanged() => Arrange();

    /// <summary>Works out position and size from the anchors, then those of the children that depend on them.</summary>
    void Arrange(bool pivotMoved = false)
    {
        var place = Reference + anchored;
        SetLocalPosition(new(place, LocalPosition.Z));
        var now = ParentSize * (anchorMax - anchorMin) + sizeDelta;
        bool resized = now != size;
        if (!resized && !pivotMoved)
            return;
        size = now;
        if (Children is { } children)
            for (int i = 0; i < children.Count; i++)
                (children[i] as RectTransform)?.Arrange();
        if (resized)
            TellResized();
    }

    /// <summary>
    /// Calls OnRectChanged here and OnChildResized on the parent. A component that resizes itself there, or through a parent that it fills,
    /// is called again for that, but not for ever.
    /// </summary>
    void TellResized()
    {
        const int most = 4;
        if (resizes == most)
        {
            Excess.Report($"the size of {GameObject.Described} changes with each of its changes");
            return;
        }
        resizes++;
        GameObject.Tell(Callback.RectChanged);
        Parent?.GameObject.Tell(Callback.ChildResized);
        resizes--;
    }
}
