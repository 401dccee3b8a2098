using uiext;

/// <summary>
/// The recycling list. A deferred list has a <see cref="VirtualLayoutGroup"/> beside it with one slot for each entry, and only slots that
/// overlap the viewport hold an item; the others give theirs back to the pool. In any other list all items exist at once.
/// </summary>
[LuaVisible("UIListExt"), Authored]
public sealed class UIListExt : Component
{
    /// <summary>The smallest change of the content's position or size, x and y together, that triggers a visibility pass.</summary>
    const float SMALLEST_CHANGE = 0.1f;

    readonly record struct VisibleItem(int idx, RectTransform trans, LuaBehaviour? lb);

    public string? prefab;

    /// <summary>The width of an item. When width and height are both 0, they are taken from the template.</summary>
    public float pWide;
    public float pHigh;

    [LuaHidden]
    public bool delay;

    ItemSource source => field ??= new(this);
    readonly List<VisibleItem> items = [];

    /// <summary>The item being hidden, kept while <see cref="onItemHide"/> runs: the script may still ask for it.</summary>
    VisibleItem? leaving;
    ScrollRectEx? scroll;
    VirtualLayoutGroup? virtualLayout;

    /// <summary>An item count that is applied once the list can bind to its layout.</summary>
    int delayShowCnt;
    Vector2 prevPos;
    Vector2 prevSize;

    /// <summary>Whether a visibility pass is due; all changes of a frame share one.</summary>
    bool layoutChange;

    public bool isDelay => delay;

    /// <summary>Called with the slot's index and the item's behaviour when a slot gets an item.</summary>
    public LuaFunctionRef? createItemCb
    {
        get;
        set => Held.Replace(ref field, value);
    }

    /// <summary>Called with the slot's index when a slot loses its item.</summary>
    public LuaFunctionRef? onItemHide
    {
        get;
        set => Held.Replace(ref field, value);
    }

    /// <summary>The list updates after the scroll view, so that no frame is drawn with a gap where the content has moved.</summary>
    public override int UpdateOrder => 1;
    protected override bool NeedsRect => true;

    /// <summary>
    /// Starts a deferred list over: all items go back without a callback, and those in view come at the end of the frame.
    /// </summary>
    public void InitItems(int len)
    {
        if (delay)
            InitVirtual(len);
    }

    /// <summary>
    /// Returns the behaviours of exactly so many items. A deferred list does <see cref="InitItems"/> and returns null; a destroyed one
    /// only returns null.
    /// </summary>
    [LuaNilWhenDestroyed]
    public LuaBehaviour?[]? UpdateItems(int len)
    {
        if (this == null)
            return null;
        if (delay)
        {
            InitVirtual(len);
            return null;
        }
        source.TryAgain();
        var behaviours = ListCells.Fill(Transform, 0, len, _ => AppendItem());
        ListCells.RecycleFrom(Transform, len);
        return behaviours;
    }

    /// <summary>Changes the count; slots that remain keep their items.</summary>
    public void Refresh(int len)
    {
        if (virtualLayout == null)
        {
            if (delayShowCnt > 0)
                delayShowCnt = len;
            ListCells.RecycleFrom(Transform, len);
            return;
        }
        virtualLayout.ChangeChildrenCount(len, pWide, pHigh);
        if (!virtualLayout.isChangingCount) // else this call came from onItemHide, and the running Refresh shows what is in view
            updateChildVisible2();
    }

    /// <summary>Returns the behaviour of the item at this index; null for a slot that shows no item.</summary>
    public LuaBehaviour? GetItem(int index)
    {
        if (virtualLayout == null)
            return ListCells.At(Transform, index);
        int at = RecordOf(index);
        if (at >= 0)
            return items[at].lb;
        return leaving?.idx == index ? leaving.Value.lb : null;
    }

    /// <summary>Appends an item as the last child, bound to no slot.</summary>
    public LuaBehaviour? AddItem()
    {
        source.TryAgain();
        if (AppendItem() is not { } item)
            return null;
        item.Transform.LocalScale = Vector3.One;
        return LuaUtil.GetLuaBehaviour(item.Transform);
    }

    public void CenterOnItem(int idx)
    {
        int count = virtualLayout != null ? virtualLayout.childCount : Transform.ChildCount;
        if (scroll == null || idx < 0 || idx >= count)
            return;
        if (virtualLayout != null)
            scroll.CenterOn(virtualLayout.Transform, virtualLayout.CornerOf(idx));
        else
            scroll.CenterOnItem(Transform.GetChild(idx));
    }

    /// <summary>Destroys all items, frees the slots and releases the callbacks; a list without items stays as it is.</summary>
    public void Clean()
    {
        if (Transform.ChildCount == 0)
            return;
        ForgetItems();
        virtualLayout?.ClearChildren();
        ListCells.DestroyFrom(Transform, 0);
        createItemCb = onItemHide = null;
    }

    /// <summary>One visibility pass over all slots.</summary>
    [LuaHidden]
    public void updateChildVisible2()
    {
        if (scroll == null || scroll.Content == null || virtualLayout == null)
            return;
        FreeSlotsOfLostItems();
        var view = ViewFromTopLeft(scroll.View);
        var slots = virtualLayout.children;
        for (int i = 0; i < slots.Count; i++)
        {
            var slot = slots[i];
            bool visible = Overlaps(slot, view);
            if (visible && slot.rect is null)
                OnItemShow(i);
            else if (!visible && slot.rect is not null)
                OnItemHide(i);
        }
    }

    protected override void OnStart()
    {
        if (virtualLayout == null)
            scroll = GetComponentInParent<ScrollRectEx>();
        if (delay && virtualLayout == null && InitDelay() && delayShowCnt > 0)
            InitVirtual(delayShowCnt);
        InitSize();
    }

    protected override void OnLateUpdate()
    {
        if (!layoutChange)
            return;
        layoutChange = false;
        updateChildVisible2();
    }

    protected override void OnDestroyed()
    {
        scroll?.OnValueChanged.RemoveListener(OnContentPosChange2);
        virtualLayout?.SetCallback(null, null);
        ForgetItems();
        ListCells.RecycleFrom(Transform, 0);
        createItemCb = onItemHide = null;
    }

    /// <summary>Binds the list to its layout and scroll view; false when it is hidden or lacks one of them.</summary>
    bool InitDelay()
    {
        if (!GameObject.ActiveInHierarchy)
            return false;
        if (scroll == null)
            scroll = GetComponentInParent<ScrollRectEx>();
        if (scroll == null || GetComponent<VirtualLayoutGroup>() is not { } layout)
            return false;
        virtualLayout = layout;
        layout.SetCallback((idx, _) => OnItemHide(idx), () => layoutChange = true);
        scroll.OnValueChanged.AddListener(OnContentPosChange2);
        return true;
    }

    void InitVirtual(int len)
    {
        bool bound = virtualLayout != null || InitDelay();
        delayShowCnt = bound ? 0 : len;
        if (!bound)
            return;
        source.TryAgain();
        InitSize(); // scripts fill a list before it starts, and slots without a size are never seen
        ForgetItems();
        ListCells.RecycleFrom(Transform, 0);
        virtualLayout!.InitChildren(len, pWide, pHigh);
    }

    void InitSize()
    {
        if (pWide > 0 || pHigh > 0 || string.IsNullOrEmpty(prefab) || source.Take(prefab) is not { } sample)
            return;
        if (sample.GetComponent<LayoutElement>() is { } element)
            (pWide, pHigh) = (element.PreferredWidth, element.PreferredHeight);
        else
            (pWide, pHigh) = (sample.Rect!.SizeDelta.X, sample.Rect.SizeDelta.Y);
        GameObjectUtil.DisposeGameObject(sample);
    }

    GameObject? AppendItem()
    {
        if (source.Create(prefab) is not { } item)
            return null;
        if (item.GetComponent<LayoutElement>() is { } element)
            ListCells.Prefer(element, pWide, pHigh);
        item.Rect!.SizeDelta = new(pWide, pHigh);
        item.Transform.SetParent(Transform, false);
        return item;
    }

    void OnContentPosChange2(Vector2 _)
    {
        if (scroll?.Content is not { } content)
            return;
        if (Vector2Dist(content.AnchoredPosition, prevPos) <= SMALLEST_CHANGE && Vector2Dist(content.Size, prevSize) <= SMALLEST_CHANGE)
            return;
        prevPos = content.AnchoredPosition;
        prevSize = content.Size;
        layoutChange = true;
    }

    static float Vector2Dist(Vector2 a, Vector2 b) => Math.Abs(a.X - b.X) + Math.Abs(a.Y - b.Y);

    /// <summary>Returns the viewport in the coordinates of the slots: insets from the list's left and top edge.</summary>
    Rect ViewFromTopLeft(RectTransform viewport)
    {
        var own = ((RectTransform)Transform).Rect;
        var area = viewport.AreaIn(Transform);
        return new(area.X - own.X, own.YMax - area.YMax, area.Width, area.Height);
    }

    /// <summary>
    /// Returns whether a slot is in view. Nearly all slots of a long list lie beside the view, and are rejected after one or two
    /// comparisons.
    /// </summary>
    static bool Overlaps(VirtualLayoutGroup.VirtualChild slot, in Rect view) =>
        slot.y < view.YMax
        && slot.y + slot.height > view.Y
        && slot.x < view.XMax
        && slot.x + slot.width > view.X
        && view.Overlaps(new(slot.x, slot.y, slot.width, slot.height));

    void OnItemShow(int idx)
    {
        if (AppendItem() is not { } item)
            return;
        virtualLayout!.BindChild(idx, item.Rect);
        var behaviour = item.GetComponent<LuaBehaviour>();
        items.Add(new(idx, item.Rect!, behaviour));
        if (behaviour != null)
            createItemCb?.Invoke(idx, behaviour);
    }

    void OnItemHide(int idx)
    {
        int at = RecordOf(idx);
        if (at < 0)
            return;
        var item = items[at];
        items.RemoveAt(at);
        virtualLayout!.children[idx].rect = null;
        if (StillHolds(item))
            GameObjectUtil.DisposeGameObject(item.trans.GameObject);
        leaving = item;
        try
        {
            onItemHide?.Invoke(idx);
        }
        finally
        {
            leaving = null;
        }
    }

    /// <summary>
    /// Frees the slots of items that left without the list's knowing: a script destroys one, or the list lies in a pooled row, which gives
    /// all its parts back. Such a slot would stay empty, and the pool may hand its item out for another slot.
    /// </summary>
    void FreeSlotsOfLostItems()
    {
        for (int i = items.Count - 1; i >= 0; i--)
            if (i < items.Count && !StillHolds(items[i])) // the callback may shorten the list
                OnItemHide(items[i].idx);
    }

    bool StillHolds(VisibleItem item) => item.trans != null && item.trans.Parent == Transform;

    int RecordOf(int idx)
    {
        for (int i = 0; i < items.Count; i++)
            if (items[i].idx == idx)
                return i;
        return -1;
    }

    /// <summary>Unbinds all items without telling the script; they stay children.</summary>
    void ForgetItems()
    {
        foreach (var item in items)
            virtualLayout?.UnBindChild(item.trans);
        items.Clear();
    }
}
