namespace uiext;

/// <summary>
/// Lays out entries that mostly have no element: each has a small record, and its driver (<see cref="UIListExt"/>) binds an element to a
/// record while the entry is on screen. The group never decides what is visible.
/// </summary>
public abstract class VirtualLayoutGroup : LayoutGroup
{
    /// <summary>The record of one entry: its box, its requested layout sizes, and its element while one is bound.</summary>
    public sealed class VirtualChild
    {
        public RectTransform? rect;

        /// <summary>Inset from the group's left edge.</summary>
        public float x;

        /// <summary>Inset from the group's top edge.</summary>
        public float y;
        public float width;
        public float height;
        public float minWidth;
        public float minHeight;
        public float preferredWidth;
        public float preferredHeight;
        public float flexibleWidth;
        public float flexibleHeight;

        /// <summary>The entry's box from the group's top left corner, y growing upwards.</summary>
        public Rect Box => new(x, -y - height, width, height);

        /// <summary>
        /// Returns the sizes that the entry asks for. A bound element is measured, and the record keeps the result for the time without an
        /// element.
        /// </summary>
        public LayoutSizes GetSizes(RectAxis axis)
        {
            bool horizontal = axis == RectAxis.Horizontal;
            if (rect != null && !IsParked(rect))
            {
                if (horizontal)
                    (minWidth, preferredWidth, flexibleWidth) = LayoutUtility.Sizes(rect, axis);
                else
                    (minHeight, preferredHeight, flexibleHeight) = LayoutUtility.Sizes(rect, axis);
            }
            return horizontal
                ? new(minWidth, Math.Max(minWidth, preferredWidth), flexibleWidth)
                : new(minHeight, Math.Max(minHeight, preferredHeight), flexibleHeight);
        }

        public void Clear()
        {
            rect = null;
            x = y = width = height = 0;
            minWidth = minHeight = preferredWidth = preferredHeight = flexibleWidth = flexibleHeight = 0;
        }

        /// <summary>
        /// Returns whether the element is back in its pool. A pooled element must not be measured: its size would be 0, and an entry of
        /// size 0 never comes into view again.
        /// </summary>
        static bool IsParked(RectTransform element) => element.GameObject.GetComponent<PoolGameObject>() is { disposed: true };
    }

    /// <summary>
    /// A pool of records for all groups, so that a list that is opened again allocates none. Idle records hold no element.
    /// </summary>
    internal static class VirtualChildPool
    {
        static readonly Stack<VirtualChild> idle = new();

        public static VirtualChild Get() => idle.TryPop(out var child) ? child : new();

        public static void Release(VirtualChild child)
        {
            child.Clear();
            idle.Push(child);
        }

        public static void Reset() => idle.Clear();
    }

    Action<int, RectTransform?>? onChildUnbind;
    Action? onLayoutEnd;

    /// <summary>The count that <see cref="ChangeChildrenCount"/> was asked for last.</summary>
    int wantedCount;

    public List<VirtualChild> children { get; } = [];
    public int childCount => children.Count;

    /// <summary>Whether a call of <see cref="ChangeChildrenCount"/> is running.</summary>
    internal bool isChangingCount { get; private set; }

    /// <param name="onUnbind">Called when an entry is dropped, or loses its element to another entry or element.</param>
    /// <param name="layoutEnd">Called when a layout pass has placed all entries.</param>
    public void SetCallback(Action<int, RectTransform?>? onUnbind, Action? layoutEnd)
    {
        onChildUnbind = onUnbind;
        onLayoutEnd = layoutEnd;
    }

    /// <summary>Starts over with so many entries, and lays them out at once.</summary>
    public void InitChildren(int count, float preferredWidth, float preferredHeight)
    {
        ClearChildren();
        while (children.Count < count)
        {
            var child = Append(preferredWidth, preferredHeight);
            child.minWidth = preferredWidth;
            child.minHeight = preferredHeight;
        }
        LayoutRebuilder.ForceRebuildImmediate(Rect);
    }

    /// <summary>
    /// Changes the count and keeps the entries that remain. New entries have no minimum size. When the callback for a dropped entry asks for
    /// another count, that one is reached before the first call returns.
    /// </summary>
    public void ChangeChildrenCount(int cnt, float preferredWidth, float preferredHeight)
    {
        bool isNested = isChangingCount;
        wantedCount = Math.Max(0, cnt);
        if (isNested || wantedCount == children.Count)
            return;
        isChangingCount = true;
        try
        {
            while (children.Count > wantedCount)
                DropFrom(wantedCount);
            while (children.Count < wantedCount)
                Append(preferredWidth, preferredHeight);
        }
        finally
        {
            isChangingCount = false;
        }
        LayoutRebuilder.ForceRebuildImmediate(Rect);
    }

    /// <summary>Disposes the bound elements and drops all entries, without a callback.</summary>
    public void ClearChildren()
    {
        foreach (var child in children)
        {
            DisposeElement(child);
            VirtualChildPool.Release(child);
        }
        children.Clear();
    }

    /// <summary>Binds an element to an entry, and places it on the entry's box at once.</summary>
    public void BindChild(int idx, RectTransform? element)
    {
        if (!HasIndex(idx, "bindchild"))
            return;
        var child = children[idx];
        if (element is not null && IndexOf(element) is >= 0 and var former && former != idx)
        {
            children[former].rect = null;
            onChildUnbind?.Invoke(former, element);
        }
        if (child.rect != null && child.rect != element)
            onChildUnbind?.Invoke(idx, child.rect);
        child.rect = element;
        SetChildAlongAxis(child, RectAxis.Horizontal, child.x, child.width);
        SetChildAlongAxis(child, RectAxis.Vertical, child.y, child.height);
    }

    /// <summary>Unbinds an element without a callback. Returns the index of the entry that held the element, or -1.</summary>
    public int UnBindChild(RectTransform element)
    {
        int idx = IndexOf(element);
        if (idx >= 0)
            children[idx].rect = null;
        return idx;
    }

    /// <summary>The entry's box from the group's top left corner, y growing upwards.</summary>
    public Rect GetChildRect(int idx) => HasIndex(idx, "bindchild") ? children[idx].Box : default;

    /// <summary>The world position of the top left corner of the entry's box, not of its middle.</summary>
    public Vector3 GetChildCenter(int idx)
    {
        if (!HasIndex(idx, "GetChildCenter"))
            return default;
        return Rect.TransformPoint(CornerOf(idx));
    }

    /// <summary>The top left corner of the entry's box, in the group's space.</summary>
    internal Vector3 CornerOf(int idx) => new(Rect.Rect.X + children[idx].x, Rect.Rect.YMax - children[idx].y, 0);

    public sealed override void CalculateInputHorizontal() => Measure(RectAxis.Horizontal);

    public sealed override void CalculateInputVertical() => Measure(RectAxis.Vertical);

    public sealed override void SetLayoutHorizontal() => Arrange(RectAxis.Horizontal);

    public sealed override void SetLayoutVertical()
    {
        Arrange(RectAxis.Vertical);
        onLayoutEnd?.Invoke();
    }

    protected abstract void Measure(RectAxis axis);

    protected abstract void Arrange(RectAxis axis);

    protected void SetChildAlongAxis(VirtualChild child, RectAxis axis, float pos, float size)
    {
        if (axis == RectAxis.Horizontal)
            (child.x, child.width) = (pos, size);
        else
            (child.y, child.height) = (pos, size);
        if (child.rect is not null)
            SetChildAlongAxis(child.rect, axis, pos, size);
    }

    /// <summary>Does nothing: the group sizes its elements, and their records keep what the elements ask for.</summary>
    protected override void OnChildResized() { }

    protected override void OnDestroyed() => ClearChildren();

    VirtualChild Append(float preferredWidth, float preferredHeight)
    {
        var child = VirtualChildPool.Get();
        child.preferredWidth = preferredWidth;
        child.preferredHeight = preferredHeight;
        children.Add(child);
        return child;
    }

    /// <summary>
    /// Drops the entries from this index on. The callback may change the count itself, so the count is read anew after each call.
    /// </summary>
    void DropFrom(int first)
    {
        for (int i = first; i < children.Count; i++)
        {
            onChildUnbind?.Invoke(i, children[i].rect);
            if (i < children.Count)
                DisposeElement(children[i]);
        }
        if (first < children.Count)
            children.RemoveRange(first, children.Count - first);
    }

    /// <summary>
    /// Disposes the entry's element, unless it has another parent by now: then it has gone back to its pool, and may serve another list.
    /// </summary>
    void DisposeElement(VirtualChild child)
    {
        var element = child.rect;
        child.rect = null;
        if (element != null && (element.Parent is null || element.Parent == Transform))
            GameObjectUtil.DisposeGameObject(element.GameObject);
    }

    int IndexOf(RectTransform element)
    {
        for (int i = 0; i < children.Count; i++)
            if (ReferenceEquals(children[i].rect, element))
                return i;
        return -1;
    }

    bool HasIndex(int idx, string operation)
    {
        if (idx >= 0 && idx < children.Count)
            return true;
        LoggerHelper.Error(operation + " out of bound idx:" + idx + ",len:" + children.Count);
        return false;
    }
}
