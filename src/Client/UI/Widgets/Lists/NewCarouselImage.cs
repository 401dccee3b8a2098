/// <summary>
/// An endless strip of equal cells behind the window of its own rectangle. The strip glides to a cell after a drag, or by itself at
/// intervals; when a gap opens at one end, the cell of the other end moves across. A strip that fits its window stands still.
/// </summary>
[LuaVisible("NewCarouselImage"), Authored]
public class NewCarouselImage : Component, IPotentialDragHandler, IBeginDragHandler, IDragHandler, IEndDragHandler
{
    [LuaVisible("NewCarouselImage.AxisType")]
    public enum AxisType
    {
        Horizontal = 0,
        Vertical = 1,
    }

    /// <summary>The direction of automatic advances; the value is added to the current index.</summary>
    [LuaVisible("NewCarouselImage.LoopDirType")]
    public enum LoopDirType
    {
        RightOrUp = -1,
        LeftOrDown = 1,
    }

    public Vector2 mCellSize;
    public Vector2 mSpacing;
    public AxisType MMoveAxisType;
    public LoopDirType mLoopDirType = LoopDirType.LeftOrDown;

    /// <summary>Frames that every glide takes.</summary>
    public int mTweenStepNum = 150;
    public bool mAutoLoop;
    public bool mDrag;

    /// <summary>Seconds of rest between automatic advances.</summary>
    public float mLoopSpaceTime = 1;
    public Action<int>? mOnIndexChange;
    public string? prefab;

    /// <summary>Leading children that are no items, for <see cref="UpdateItems"/>.</summary>
    public int otherchild;

    ItemSource source => field ??= new(this);

    /// <summary>The cell of index 0, whose position tells the current index.</summary>
    Transform? header;

    /// <summary>The pointer's last position in the window, during a drag.</summary>
    Vector2 prePos;
    bool dragging;

    /// <summary>The offset that the running glide removes: in all, the strip moves by its negative. Null at rest.</summary>
    Vector2? glide;
    int currentStep;
    bool contentCheckCache = true;

    /// <summary>Seconds since the last automatic advance.</summary>
    float currTimeDelta;

    public int CurrentIndex { get; private set; }
    public int CellCount => Transform.ChildCount;

    [LuaHidden]
    public float viewRectXMin => WorldBox.X;

    [LuaHidden]
    public float viewRectXMax => WorldBox.XMax;

    [LuaHidden]
    public float viewRectYMin => WorldBox.Y;

    [LuaHidden]
    public float viewRectYMax => WorldBox.YMax;

    RectTransform viewRectTran => (RectTransform)Transform;
    protected override bool NeedsRect => true;
    int Axis => (int)MMoveAxisType;

    /// <summary>The offset from one cell to the next; a vertical strip grows upwards.</summary>
    Vector3 Step => new(CalculateOffset(mCellSize + mSpacing), 0);
    bool TakesDrags => mDrag && contentCheckCache;

    /// <summary>Returns the behaviours of exactly so many items, laid out afresh, for the script to fill.</summary>
    public LuaBehaviour?[] UpdateItems(int len)
    {
        source.TryAgain();
        var items = ListCells.Fill(Transform, otherchild, len, AppendItem);
        ListCells.DestroyFrom(Transform, otherchild + items.Length);
        header = FirstCell();
        resizeChildren();
        return items;
    }

    /// <summary>Sets the number of cells; cells that are added stay empty.</summary>
    public void InitItems(int len)
    {
        ListCells.DestroyFrom(Transform, len);
        for (int i = CellCount; i < len; i++)
            ListCells.AppendStub(Transform, "item" + i);
    }

    public virtual void AddChild(RectTransform? t)
    {
        if (t == null)
            return;
        t.SetParent(Transform, false);
        t.SetAsLastSibling();
        if (CellCount == 1)
            header = t;
        t.LocalPosition = CellCount == 1 ? Vector3.Zero : Transform.GetChild(CellCount - 2).LocalPosition + Step;
    }

    /// <summary>Lays the strip out afresh, the first child in the window.</summary>
    public void resizeChildren()
    {
        for (int i = 0; i < CellCount; i++)
        {
            var cell = Transform.GetChild(i);
            (cell as RectTransform)?.SizeDelta = mCellSize;
            cell.LocalPosition = Step * i;
        }
        glide = null;
    }

    /// <summary>Glides to the cell of this index. The call is ignored while a glide runs.</summary>
    public virtual void MoveToIndex(int ind)
    {
        if (glide == null && ind != CurrentIndex)
            StartGlide(CalcCorrectDeltaPos() + CalculateOffset(mCellSize + mSpacing) * (ind - CurrentIndex));
    }

    public virtual bool ContentIsLongerThanRect() =>
        contentCheckCache = (mCellSize + mSpacing)[Axis] * CellCount - mSpacing[Axis] > viewRectTran.Size[Axis];

    public virtual bool EnsureListCanAdjust() => !dragging && ContentIsLongerThanRect();

    /// <summary>
    /// Returns -1 when a gap opens before the first cell, 1 when one opens after the last, and 0 when the window is covered.
    /// </summary>
    public virtual int GetBoundaryState()
    {
        if (CellCount == 0)
            return 0;
        var window = viewRectTran.Rect;
        if (BoxOf(Transform.GetChild(0)).Position[Axis] >= window.Position[Axis])
            return -1;
        var last = BoxOf(Transform.GetChild(CellCount - 1));
        return (last.Position + last.Size)[Axis] < (window.Position + window.Size)[Axis] ? 1 : 0;
    }

    /// <summary>Moves one cell across to the end that <see cref="GetBoundaryState"/> names.</summary>
    [LuaHidden]
    public virtual void LoopCell(int dir)
    {
        if (dir == 0 || CellCount == 0)
            return;
        var first = Transform.GetChild(0);
        var last = Transform.GetChild(CellCount - 1);
        if (dir > 0)
        {
            first.LocalPosition = last.LocalPosition + Step;
            first.SetAsLastSibling();
        }
        else
        {
            last.LocalPosition = first.LocalPosition - Step;
            last.SetAsFirstSibling();
        }
    }

    /// <summary>The position of the cell nearest to the window's origin; the later one of two that are equally near.</summary>
    public virtual Vector2 CalcCorrectDeltaPos()
    {
        Vector2 nearest = default;
        float smallest = float.MaxValue;
        for (int i = 0; i < CellCount; i++)
        {
            var position = Transform.GetChild(i).LocalPosition;
            float distance = Math.Abs(position.X) + Math.Abs(position.Y);
            if (distance > smallest)
                break;
            smallest = distance;
            nearest = new(position.X, position.Y);
        }
        return nearest;
    }

    [LuaHidden]
    public virtual void TweenToCorrect(Vector2 delta) => SetContentPosition(delta);

    /// <summary>Moves every cell by so much.</summary>
    [LuaHidden]
    public void SetContentPosition(Vector2 delta)
    {
        for (int i = 0; i < CellCount; i++)
            Transform.GetChild(i).LocalPosition += new Vector3(delta, 0);
    }

    /// <summary>Returns the part of a vector that lies along the strip.</summary>
    [LuaHidden]
    public Vector2 CalculateOffset(Vector2 delta) => MMoveAxisType == AxisType.Horizontal ? new(delta.X, 0) : new(0, delta.Y);

    public virtual void OnBeginDrag(PointerEventData e)
    {
        if (!TryPointer(e, out var point))
            return;
        dragging = true;
        prePos = point;
    }

    public virtual void OnDrag(PointerEventData e)
    {
        if (!TryPointer(e, out var point))
            return;
        glide = null;
        SetContentPosition(CalculateOffset(point - prePos));
        prePos = point;
    }

    public virtual void OnEndDrag(PointerEventData e)
    {
        dragging = false;
        if (TakesDrags)
            StartGlide(CalcCorrectDeltaPos());
    }

    void IPotentialDragHandler.OnPotentialDrag(PointerEventData e) => OnInitializePotentialDrag(e);

    // the following methods do nothing; scripts still call them
    public virtual void OnInitializePotentialDrag(PointerEventData e) { }

    public void OnChangeIndex(int index) { }

    public void Show(object?[]? datas) { }

    public virtual void Rebuild(int executing) { }

    public void LayoutComplete() { }

    public void GraphicUpdateComplete() { }

    protected override void OnCreated() => header = FirstCell();

    protected override void OnEnabled() => resizeChildren();

    /// <summary>Ends a drag: a hidden strip never hears of the drag's end.</summary>
    protected override void OnDisabled() => dragging = false;

    protected override void OnUpdate()
    {
        if (!ContentIsLongerThanRect())
            return;
        if (header == null || header.Parent != Transform)
            header = FirstCell();
        LoopCell(GetBoundaryState());
        if (glide is { } distance && EnsureListCanAdjust())
        {
            if (currentStep >= mTweenStepNum)
            {
                glide = null;
                return;
            }
            currentStep++;
            TweenToCorrect(-distance / mTweenStepNum);
        }
        if (mAutoLoop && glide == null && EnsureListCanAdjust())
            AdvanceWhenDue();
        ReportIndex();
    }

    void AdvanceWhenDue()
    {
        currTimeDelta += Time.Delta;
        if (currTimeDelta <= mLoopSpaceTime)
            return;
        currTimeDelta = 0;
        MoveToIndex(CurrentIndex + (int)mLoopDirType);
    }

    void ReportIndex()
    {
        if (header == null)
            return;
        // one unit short of the step, so that a glide's rounding errors cannot leave the index one behind
        int steps = (int)(header.LocalPosition[Axis] / (Step[Axis] - 1));
        int index = steps <= 0 ? -steps : CellCount - steps;
        if (index == CurrentIndex)
            return;
        try
        {
            mOnIndexChange?.Invoke(index);
        }
        finally
        {
            CurrentIndex = index;
        }
    }

    void StartGlide(Vector2 distance)
    {
        glide = distance;
        currentStep = 0;
    }

    bool TryPointer(PointerEventData e, out Vector2 point)
    {
        point = default;
        return TakesDrags && e.Button == 0 && IsActive && viewRectTran.ScreenPointToLocal(e.Position, e.PressCamera, out point);
    }

    Transform? FirstCell() => CellCount > 0 ? Transform.GetChild(0) : null;

    GameObject? AppendItem(int idx)
    {
        if (source.Create(prefab) is not { } item)
            return null;
        item.Name = "item" + idx;
        ListCells.Adopt(Transform, item);
        return item;
    }

    /// <summary>The cell's box in the carousel's space.</summary>
    Rect BoxOf(Transform cell) => (cell as RectTransform)?.AreaIn(Transform) ?? new(cell.LocalPosition.X, cell.LocalPosition.Y, 0, 0);

    Rect WorldBox
    {
        get
        {
            var own = viewRectTran.Rect;
            var min = Transform.TransformPoint(new(own.X, own.Y, 0));
            var max = Transform.TransformPoint(new(own.XMax, own.YMax, 0));
            return new(min.X, min.Y, max.X - min.X, max.Y - min.Y);
        }
    }
}
