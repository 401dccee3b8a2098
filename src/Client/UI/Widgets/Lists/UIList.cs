using uiext;

/// <summary>
/// A list of items of one template, filled by a script. With <see cref="UpdateItems"/> all items exist at once. With <see cref="delay"/>
/// and <see cref="InitItems"/> it starts with placeholders, each of which becomes an item, for good, when it is first seen.
/// </summary>
[LuaVisible("UIList"), Authored]
public sealed class UIList : Component
{
    /// <summary>The value of <see cref="sp_type"/> for long lists that prepare their items ahead of the scrolling.</summary>
    const int LOOK_AHEAD = 1;

    /// <summary>A list that looks ahead prepares only the rows this near to the scroll position.</summary>
    const float NEAR_ROWS = 5;
    const float SMALLEST_MOVE = 0.01f;

    public string? prefab;
    public float pWide;
    public float pHigh;
    public bool delay;

    /// <summary>For a list that looks ahead, the visible area counts as this many times taller.</summary>
    public int multipleVisible = 4;

    /// <summary>The seconds that <see cref="MoveListToPosByIndex"/> takes for each page.</summary>
    public float moveTimes = 0.615f;

    /// <summary>Leading children that are no items, for <see cref="UpdateItems"/>.</summary>
    public int otherchild;
    public int sp_type;

    /// <summary>The visible area of the last pass, in the viewport's space.</summary>
    public Rect rect;

    ItemSource source => field ??= new(this);
    readonly ListNudge nudge = new();
    readonly HashSet<Transform> activeStub = [];
    readonly HashSet<Transform> activeItem = [];

    /// <summary>Items that the script was told of since the last <see cref="InitItems"/>.</summary>
    readonly HashSet<Transform> noticedItem = [];
    ScrollView? scroll;

    /// <summary>The content's position at the last pass.</summary>
    Vector3 lastPos;

    /// <summary>The frame in which the item count was last set; null once a visibility pass has run in a later frame.</summary>
    int? dirtyFrame;

    /// <summary>Called with the child's index and the item's behaviour when a deferred item is first seen.</summary>
    public LuaFunctionRef? createItemCb
    {
        get;
        set => Held.Replace(ref field, value);
    }

    /// <summary>Fills a deferred list with placeholders. Children that remain are kept, and announced anew when they are seen.</summary>
    public void InitItems(int len)
    {
        if (!delay)
        {
            LoggerHelper.Error($"InitItems on list '{Name}', which is not deferred");
            return;
        }
        if (pWide == 0 || pHigh == 0)
            LoggerHelper.Error("invalid pWide=" + pWide + " or pHeight= " + pHigh + TemplatePath.Bundle(prefab ?? ""));
        if (scroll == null)
            FindScroll();
        source.TryAgain();
        dirtyFrame = Time.FrameCount;
        noticedItem.Clear();
        DestroyFrom(len);
        for (int i = Transform.ChildCount; i < len; i++)
            AppendStub(i);
    }

    /// <summary>The immediate fill: returns the behaviours of exactly so many items, for the script to fill.</summary>
    public LuaBehaviour?[] UpdateItems(int len)
    {
        source.TryAgain();
        dirtyFrame = Time.FrameCount;
        var items = ListCells.Fill(Transform, otherchild, len, AppendItem);
        DestroyFrom(otherchild + items.Length);
        return items;
    }

    public LuaBehaviour? AddItem()
    {
        source.TryAgain();
        if (source.Create(prefab) is not { } item)
            return null;
        ListCells.Adopt(Transform, item);
        item.Transform.LocalScale = Vector3.One;
        return LuaUtil.GetLuaBehaviour(item.Transform);
    }

    public LuaBehaviour? GetItem(int index) => ListCells.At(Transform, index);

    /// <summary>
    /// Runs a visibility pass: tells the script of items in view that it has not heard of, then replaces the placeholders in view with
    /// items.
    /// </summary>
    public void updateChildVisible()
    {
        if (scroll == null)
            return;
        var view = scroll.View;
        rect = view.Rect;
        bool looksAhead = sp_type == LOOK_AHEAD;
        if (looksAhead)
            rect = rect with { Y = rect.Y * multipleVisible, Height = rect.Height * multipleVisible };
        float position = looksAhead ? PositionFromStart(scroll) : 0;
        List<Transform>? stubs = null;
        for (int i = 0; i < Transform.ChildCount; i++)
        {
            float count = Transform.ChildCount;
            if (Transform.GetChild(i) is not RectTransform cell)
                continue;
            bool isFar = looksAhead && Math.Abs(i / count - position) > NEAR_ROWS / count;
            if (!cell.AreaIn(view).Overlaps(isFar ? view.Rect : rect))
                continue;
            if (activeStub.Contains(cell))
                (stubs ??= []).Add(cell);
            else if (activeItem.Contains(cell) && !noticedItem.Contains(cell))
                Announce(i, cell);
        }
        stubs?.ForEach(ReplaceStub);
    }

    /// <summary>Destroys all children and releases the callback; an empty list keeps it.</summary>
    public void Clean()
    {
        if (Transform.ChildCount == 0)
            return;
        DestroyFrom(0);
        createItemCb = null;
        scroll = null;
    }

    public void CenterOnItem(int idx) => ScrollFor(idx)?.CenterOnItem(Transform.GetChild(idx));

    public void CenterOnClick(int idx) => ScrollFor(idx)?.CenterOnClick(idx);

    public void CenterInit(GameObject list, string? srcName) => FindScroll()?.CenterInit(list, srcName);

    /// <summary>Does nothing; kept because scripts call it.</summary>
    public void CenterInit() { }

    /// <summary>Does nothing; kept because scripts call it.</summary>
    public void InitData() { }

    public void SetDragCallBack(LuaFunctionRef? cb) => FindScroll()?.SetDragCallBack(cb);

    public void SetDragRefreshTopCallBack(LuaFunctionRef? cb) => FindScroll()?.SetDragRefreshTopCallBack(cb);

    public void SetScrollArrow(LuaFunctionRef? cb) => FindScroll()?.SetScrollArrow(cb);

    /// <summary>Moves the scroll view out and back to show that it scrolls.</summary>
    /// <param name="type">The direction: 0 along x, 1 along y, 2 along y without the way back.</param>
    public void SetInitMove(int type, float offset, float goTime, float backTime)
    {
        bool looksAhead = sp_type == LOOK_AHEAD;
        if (looksAhead)
            nudge.LiftMaskOf(Transform.Parent);
        FindScroll();
        nudge.Start(scroll != null ? scroll.Transform : Transform, type, offset, goTime, backTime, endsAtZero: looksAhead);
    }

    /// <summary>Tweens the list's grid by the offset, without moving it back.</summary>
    /// <param name="type">The direction: 0 along x, 1 along y.</param>
    public void SetInitMoveContent(int type, float offset, float goTime, float backTime)
    {
        if (GetComponentInChildren<GridLayoutGroup>()?.Transform is not { } grid)
            return;
        if (type == ListNudge.ALONG_X)
            Tween.MoveLocalX(grid, grid.LocalPosition.X + offset, goTime);
        else if (type == ListNudge.ALONG_Y)
            Tween.MoveLocalY(grid, grid.LocalPosition.Y + offset, goTime);
    }

    /// <summary>Scrolls to an item's page. For one on the first page the content is held where it is.</summary>
    /// <param name="pageCount">The number of items on a page.</param>
    public void MoveListToPosByIndex(int itemIndex, int maxIndex, int pageCount)
    {
        if (GetComponentInParent<ScrollView>()?.Content is not { } content)
            return;
        if (itemIndex <= pageCount)
        {
            Tween.Anchored(content, content.AnchoredPosition, moveTimes);
            return;
        }
        if (pageCount <= 0 || content.GameObject.GetComponent<GridLayoutGroup>() is not { } grid)
            return;
        int pages = itemIndex / pageCount;
        float y = grid.CellSize.Y * (pageCount + pages - 1) + grid.Spacing.Y * (itemIndex - 1);
        Tween.Anchored(content, new(0, y), moveTimes * pages);
    }

    protected override void OnStart()
    {
        FindScroll();
        if (scroll?.Content is { } content)
            lastPos = content.LocalPosition;
    }

    protected override void OnFixedUpdate()
    {
        if (!delay || scroll == null || scroll.Content == null)
            return;
        var position = scroll.Content.LocalPosition;
        bool counted = Time.FrameCount > dirtyFrame;
        if (!counted && Vector3.Distance(position, lastPos) <= SMALLEST_MOVE)
            return;
        if (counted)
            LayoutRebuilder.ForceRebuildImmediate(scroll.Content); // the count may have been set after its frame's layout
        updateChildVisible();
        lastPos = position;
        if (dirtyFrame != Time.FrameCount) // a count that was set in this very frame has not been laid out yet
            dirtyFrame = null;
    }

    protected override void OnDestroyed()
    {
        Clean();
        createItemCb = null;
    }

    /// <summary>Looks the scroll view up anew; returns it when it is an extended one.</summary>
    ScrollRectEx? FindScroll()
    {
        scroll = GetComponentInParent<ScrollView>();
        return scroll as ScrollRectEx;
    }

    ScrollRectEx? ScrollFor(int idx)
    {
        if (idx < 0 || idx >= Transform.ChildCount)
            return null;
        return idx > 0 ? FindScroll() : scroll as ScrollRectEx;
    }

    /// <summary>Returns how far the list is scrolled, from 0 at the end at which its rows begin: the top, or the bottom as in a chat.</summary>
    float PositionFromStart(ScrollView scroll)
    {
        float position = scroll.VerticalNormalizedPosition;
        bool beginsAtTop =
            Transform.ChildCount > 1
            && Transform.GetChild(0).LocalPosition.Y > Transform.GetChild(Transform.ChildCount - 1).LocalPosition.Y;
        return beginsAtTop ? 1 - position : position;
    }

    void AppendStub(int idx)
    {
        var stub = ListCells.AppendStub(Transform, "item_temp" + idx);
        stub.SizeDelta = new(pWide, pHigh);
        var element = stub.GameObject.AddComponent<LayoutElement>();
        element.PreferredWidth = pWide;
        element.PreferredHeight = pHigh;
        activeStub.Add(stub);
    }

    GameObject? AppendItem(int idx)
    {
        if (source.Create(prefab) is not { } item)
            return null;
        item.Name = "item" + idx;
        ListCells.Prefer(item.GetOrAdd<LayoutElement>(), pWide, pHigh);
        ListCells.Adopt(Transform, item);
        item.Rect!.SizeDelta = new(pWide, pHigh);
        return item;
    }

    void ReplaceStub(Transform stub)
    {
        // the callback of an earlier item may have shortened the list
        if (!activeStub.Contains(stub) || source.Create(prefab) is not { } item)
            return;
        int idx = stub.SiblingIndex;
        item.Name = "item" + idx;
        ListCells.Adopt(Transform, item);
        item.Transform.LocalPosition = stub.LocalPosition;
        item.Transform.SiblingIndex = idx;
        activeStub.Remove(stub);
        ListCells.Destroy(stub);
        activeItem.Add(item.Transform);
        Announce(idx, item.Transform);
    }

    void Announce(int idx, Transform item)
    {
        if (createItemCb == null)
            return;
        if (item.GameObject.GetComponent<LuaBehaviour>() is { } behaviour)
            createItemCb.Invoke(idx, behaviour);
        noticedItem.Add(item);
    }

    void DestroyFrom(int first)
    {
        ListCells.DestroyFrom(Transform, first);
        activeStub.RemoveWhere(cell => cell.Parent != Transform);
        activeItem.RemoveWhere(cell => cell.Parent != Transform);
    }
}
