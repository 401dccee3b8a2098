namespace uiext;

/// <summary>
/// A scroll view whose content comes to rest at stops, one for each item of a row, and that tells scripts of drags, pages and the nearing
/// end. Stops are x values of the content's anchored position.
/// </summary>
[Authored]
public abstract class SnappingScrollView : ScrollView, IHearsEndWhileHidden
{
    /// <summary>Where in the view the item at a stop stands.</summary>
    [LuaVisible("ScrollRectEx.DragChildPos")]
    public enum DragChildPos
    {
        None,
        Center,
        Left,
        Right,
    }

    /// <summary>The distance to a stop within which the stop's item counts as selected.</summary>
    const float SELECT_DISTANCE = 5;
    const float ARRIVAL_DISTANCE = 2;
    const float INERTIA_PAUSE = 0.1f;

    /// <summary>The source name of the list of local officials, whose row ends two stops earlier.</summary>
    const string OFFICIALS = "difangguan";

    /// <summary>Where in the view items come to rest; <see cref="DragChildPos.None"/> switches snapping off.</summary>
    public DragChildPos DragChildType;

    /// <summary>The margin of the stops from the view's edge; only x is used.</summary>
    public Vector2 DragChildOffset;

    /// <summary>Whether the content moves to the chosen stop. When off, a stop is still chosen.</summary>
    public bool needCorrect = true;

    /// <summary>The part of the remaining distance that snapping covers in a second.</summary>
    public float ElasticitySpeed = 1;

    /// <summary>The number of centre stops left out at the end of the row; also shifts the index of <see cref="CenterOnClick"/>.</summary>
    public int reduction;

    /// <summary>The centre stops: the content's x positions at which an item stands in the middle of the view.</summary>
    public List<float> _childrenPos = [];

    /// <summary>Called after every move that the scroll view gives its content.</summary>
    public Action? onContentPosChange;

    readonly List<float> childrenLPos = [];
    readonly List<float> childrenRPos = [];

    /// <summary>The row's name, which is sent with the events so that a script knows its own row.</summary>
    string? srcGridName;

    /// <summary>The stop that the content is snapping to; null when it is not.</summary>
    float? snapTarget;

    /// <summary>The wheel movement collected towards the next whole notch: a touchpad sends many small fractions.</summary>
    float wheelTurn;

    // each drag arms the load-more callback and the to-bottom callback once
    bool canCallMore;
    bool canCallToBottom;

    /// <summary>Where the template has the content.</summary>
    Vector2 authoredPosition;

    /// <summary>The page last reported.</summary>
    int shownPage = -1;
    LuaFunctionRef? moreCallback;
    LuaFunctionRef? pageCallback;
    LuaFunctionRef? scrollArrowCallback;
    LuaFunctionRef? toBottomCallback;

    public LuaFunctionRef? onBeginDrag
    {
        get;
        set => Held.Replace(ref field, value);
    }
    public LuaFunctionRef? onendDrag
    {
        get;
        set => Held.Replace(ref field, value);
    }

    /// <summary>The stop chosen last, counted from 1; -1 when there is none.</summary>
    public int curIndex { get; private set; } = -1;

    /// <summary>True while the tutorial guide runs: the guide points at things that must stay where they are.</summary>
    protected virtual bool IsLockedByGuide => GameConfig.isGuideding;
    protected virtual bool IgnoresDrags => IsLockedByGuide;

    protected List<float> Stops =>
        DragChildType switch
        {
            DragChildPos.Left => childrenLPos,
            DragChildPos.Right => childrenRPos,
            _ => _childrenPos,
        };

    protected float ContentX
    {
        get => Content?.AnchoredPosition.X ?? 0;
        set => Content?.AnchoredPosition = Content.AnchoredPosition with { X = value };
    }

    Vector2 OwnSize => ((RectTransform)Transform).Size;

    /// <summary>Sets the load-more callback, called once a drag when the lower half of the content is reached.</summary>
    public void SetDragCallBack(LuaFunctionRef? func) => Held.Replace(ref moreCallback, func);

    /// <summary>Sets the callback that gets the page's number whenever the page changes.</summary>
    public void SetDragRefreshTopCallBack(LuaFunctionRef? func) => Held.Replace(ref pageCallback, func);

    /// <summary>
    /// Sets the callback for a drag that goes on upwards at the end of the content; called once a drag. Needs a vertical scrollbar.
    /// </summary>
    public void SetDragToBottomCallback(LuaFunctionRef? func) => Held.Replace(ref toBottomCallback, func);

    /// <summary>Sets the callback that gets, every frame, the content's height and width that have not yet scrolled out.</summary>
    public void SetScrollArrow(LuaFunctionRef? func) => Held.Replace(ref scrollArrowCallback, func);

    /// <summary>Builds the stops for a row that a <see cref="HorizontalLayoutGroupOffset"/> lays out.</summary>
    public void CenterInit(GameObject list, string? srcName)
    {
        srcGridName = srcName;
        if (DragChildType == DragChildPos.None || list.GetComponent<HorizontalLayoutGroupOffset>() is not { } row)
            return;
        float width = list.GetComponentInChildren<LayoutElement>()?.PreferredWidth ?? 0;
        float step = width + row.Spacing;
        int count = list.Transform.ChildCount;
        int withheld = reduction + (srcName == OFFICIALS ? 2 : 0);
        BuildStops(
            count,
            step,
            firstCentre: -OwnSize.X / 2,
            centreLimit: step * (withheld - count) + 2 * DragChildOffset.X,
            firstRight: width / 2 - OwnSize.X - DragChildOffset.X
        );
    }

    /// <summary>Builds the stops for the children of a list whose parent carries a grid.</summary>
    public void CenterInitGridLayoutGroup(GameObject list)
    {
        if (DragChildType == DragChildPos.None)
            return;
        if (list.Transform.Parent?.GameObject.GetComponent<GridLayoutGroup>() is not { } grid)
        {
            LoggerHelper.Error("ScrollRectEx: No GridLayoutGroup on content");
            return;
        }
        float step = grid.CellSize.X + grid.Spacing.X;
        int count = list.Transform.ChildCount;
        BuildStops(
            count,
            step,
            firstCentre: (OwnSize.X - grid.CellSize.X) / 2 - DragChildOffset.X,
            centreLimit: step * (1 - count) + 2 * DragChildOffset.X,
            firstRight: OwnSize.X - grid.CellSize.X - DragChildOffset.X
        );
    }

    /// <summary>Jumps to a centre stop.</summary>
    public void CenterOnClick(int index)
    {
        if (_childrenPos.Count > 0)
            ContentX = _childrenPos[Math.Clamp(index + 1 - reduction, 0, _childrenPos.Count - 1)];
    }

    public void CenterOnItem(Transform target) => CenterOn(target, default);

    /// <summary>Scrolls a world point to the middle of the view, on each axis along which the content is larger than the view.</summary>
    public void CenterOnItem(Vector3 point) => CenterOn(View.InverseTransformPoint(point));

    /// <summary>Scrolls a point in the space of an object within the content to the middle of the view.</summary>
    internal void CenterOn(Transform space, Vector3 point) => CenterOn(space.PointIn(View, point));

    void CenterOn(Vector3 inView)
    {
        if (Content == null)
            return;
        var view = View.Rect;
        var content = ContentBounds;
        var passed = view.Position - (content.Position + view.Center - new Vector2(inView.X, inView.Y));
        var hidden = content.Size - view.Size;
        Velocity = default;
        NormalizedPosition = new(hidden.X > 0 ? passed.X / hidden.X : 0, hidden.Y > 0 ? passed.Y / hidden.Y : 0);
    }

    /// <summary>Moves the content back to the start; inertia rests for a moment, so that the content stays there.</summary>
    public void InitPos()
    {
        Inertia = false;
        Content?.AnchoredPosition = default;
        Invoke(nameof(ResumeInertia), INERTIA_PAUSE);
    }

    /// <summary>Goes back to the start with the row that the view lies in: the row may show another entry next.</summary>
    [Callable, LuaHidden]
    public void OnDespawn()
    {
        snapTarget = null;
        Content?.AnchoredPosition = authoredPosition;
    }

    public override void OnBeginDrag(PointerEventData e)
    {
        if (IgnoresDrags || !IsActive)
            return;
        OnGrabbed();
        base.OnBeginDrag(e);
        canCallMore = canCallToBottom = true;
        onBeginDrag?.Invoke(e);
    }

    public override void OnDrag(PointerEventData e)
    {
        if (IgnoresDrags)
            return;
        base.OnDrag(e);
        snapTarget = null;
        if (canCallToBottom && toBottomCallback != null && VerticalScrollbar is { Value: <= 0 } && e.Delta.Y > 0)
        {
            canCallToBottom = false;
            toBottomCallback.Invoke();
        }
        KeepBetweenStops();
    }

    public override void OnEndDrag(PointerEventData e)
    {
        if (IsLockedByGuide)
            return;
        try
        {
            onendDrag?.Invoke(e);
        }
        finally // a failing script must not leave the content held
        {
            base.OnEndDrag(e);
            OnReleased(e);
            RecordTargetPos();
        }
    }

    /// <summary>
    /// Moves a snapping row one stop for each notch of the wheel: a free move would only snap back to where it came from.
    /// </summary>
    public override void OnScroll(PointerEventData e)
    {
        if (IsLockedByGuide)
            return;
        if (DragChildType == DragChildPos.None || !needCorrect || Stops.Count == 0 || !Horizontal)
        {
            base.OnScroll(e);
            KeepBetweenStops();
            return;
        }
        wheelTurn -= WheelNotches(e).X;
        int notches = (int)wheelTurn;
        wheelTurn -= notches;
        SnapTo(Math.Clamp(NearestStop(snapTarget ?? ContentX) + notches, 0, Stops.Count - 1));
    }

    /// <summary>Called when a drag begins.</summary>
    protected virtual void OnGrabbed() { }

    /// <summary>Called when a drag has ended, before its stop is chosen.</summary>
    protected virtual void OnReleased(PointerEventData e) { }

    [Callable]
    protected virtual void ResumeInertia() => Inertia = true;

    /// <summary>Starts snapping to the nearest stop, the first of two that are equally near.</summary>
    protected void RecordTargetPos() => SnapTo(NearestStop(ContentX));

    /// <summary>One frame of snapping.</summary>
    protected virtual void Approach()
    {
        if (DragChildType == DragChildPos.None || !needCorrect || snapTarget is not { } goal)
            return;
        float left = StepTowards(goal, ElasticitySpeed);
        bool arrived = left <= ARRIVAL_DISTANCE;
        if (arrived)
        {
            ContentX = goal;
            snapTarget = null;
        }
        if (left <= SELECT_DISTANCE)
            Messenger.Broadcast(ScrollEventType.ITEM_SELECT, srcGridName, curIndex);
        if (arrived)
            Messenger.Broadcast(ScrollEventType.ITEM_IN_CENTER, srcGridName, curIndex);
    }

    /// <summary>Covers this frame's part of the way, and returns the distance that is left.</summary>
    protected float StepTowards(float goal, float rate)
    {
        ContentX += (goal - ContentX) * Math.Min(1, rate * Time.Delta);
        return Math.Abs(goal - ContentX);
    }

    protected override void SetContentAnchoredPosition(Vector2 position)
    {
        base.SetContentAnchoredPosition(position);
        onContentPosChange?.Invoke();
    }

    protected override void OnCreated() => authoredPosition = Content?.AnchoredPosition ?? default;

    protected override void OnLateUpdate()
    {
        base.OnLateUpdate();
        if (Content == null)
            return;
        try
        {
            TellScripts(Content);
        }
        finally // a callback that fails in every frame must not stop the snapping
        {
            Approach();
        }
    }

    protected override void OnDestroyed()
    {
        SetDragCallBack(null);
        SetDragRefreshTopCallBack(null);
        SetDragToBottomCallback(null);
        SetScrollArrow(null);
        onBeginDrag = onendDrag = null;
    }

    /// <summary>Keeps the content between the first and the last stop: a view with stops has no other limits.</summary>
    void KeepBetweenStops()
    {
        if (_childrenPos.Count > 0)
            ContentX = Math.Max(_childrenPos[^1], Math.Min(ContentX, _childrenPos[0]));
    }

    void TellScripts(RectTransform content)
    {
        if (canCallMore && moreCallback != null && VerticalNormalizedPosition <= 0.5f)
        {
            canCallMore = false;
            moreCallback.Invoke();
        }
        if (pageCallback != null && OwnSize.Y > 0)
        {
            int page = (int)MathF.Ceiling(content.AnchoredPosition.Y / OwnSize.Y) + 1;
            if (page != shownPage)
            {
                shownPage = page;
                pageCallback.Invoke(page);
            }
        }
        scrollArrowCallback?.Invoke(content.SizeDelta.Y - content.AnchoredPosition.Y, content.SizeDelta.X + content.AnchoredPosition.X);
    }

    /// <param name="centreLimit">The x at which the centre stops end: the first stop at or below it is the last.</param>
    void BuildStops(int count, float step, float firstCentre, float centreLimit, float firstRight)
    {
        Movement = ScrollMovement.Unrestricted;
        Inertia = false;
        _childrenPos.Clear();
        childrenLPos.Clear();
        childrenRPos.Clear();
        for (int i = 0; i < Math.Max(1, count); i++)
        {
            if (i == 0 || _childrenPos[^1] > centreLimit)
                _childrenPos.Add(firstCentre - step * i);
            childrenLPos.Add(DragChildOffset.X - step * i);
            childrenRPos.Add(firstRight - step * i);
        }
    }

    /// <summary>Returns the index of the stop nearest to x; -1 when there are no stops.</summary>
    int NearestStop(float x)
    {
        var stops = Stops;
        int nearest = -1;
        for (int i = 0; i < stops.Count; i++)
            if (nearest < 0 || Math.Abs(stops[i] - x) < Math.Abs(stops[nearest] - x))
                nearest = i;
        return nearest;
    }

    /// <summary>Starts snapping to the stop of this index; to position 0 for the index -1.</summary>
    void SnapTo(int stop)
    {
        snapTarget = stop < 0 ? 0 : Stops[stop];
        curIndex = stop < 0 ? -1 : stop + 1;
    }
}
