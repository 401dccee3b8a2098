/// <summary>A list for panels written in host code: one item for each element of its data. Only changed elements are shown anew.</summary>
public sealed class ListView : Component
{
    /// <summary>Whether a click selects an item, one at a time.</summary>
    [Authored]
    public bool selectable;

    [Authored]
    public int lastSelected = -1;

    /// <summary>Called with the clicked index and its element.</summary>
    public Action<int, object?>? OnItemClick;

    /// <summary>Called when a rebuild has ended.</summary>
    public Action? OnListReady;

    /// <summary>Set when data or template are new: every element is shown anew then, whatever its mark says.</summary>
    bool dirty;

    public ListData? Data
    {
        get;
        set
        {
            field = value;
            dirty = true;
        }
    }

    /// <summary>The template of the items, which must carry an <see cref="ItemRender"/>.</summary>
    [Authored]
    public GameObject? ItemPrefab
    {
        get;
        set
        {
            field = value;
            dirty = true;
        }
    }

    public void Rebuild()
    {
        if (Data is not { } data)
            return;
        for (int i = 0; i < data.Count; i++)
        {
            if (!(dirty || data.ModifyFlag[i]) || RenderFor(i) is not { } render)
                continue;
            render.UpdateData(data[i]);
            render.index = i;
            Select(i, i == lastSelected);
        }
        ListCells.DestroyFrom(Transform, data.Count);
        data.IsDirty = dirty = false;
        OnListReady?.Invoke();
    }

    public void onItemClick(int idx)
    {
        if (!selectable || idx >= Transform.ChildCount)
            return;
        if (idx != lastSelected)
        {
            Select(lastSelected, false);
            Select(idx, true);
        }
        lastSelected = idx;
        if (idx < Data?.Count)
            OnItemClick?.Invoke(idx, Data[idx]);
    }

    protected override void OnUpdate()
    {
        if (Data is { } data && (dirty || data.IsDirty))
            Rebuild();
    }

    ItemRender? RenderFor(int idx)
    {
        if (idx < Transform.ChildCount)
            return Transform.GetChild(idx).GameObject.GetComponent<ItemRender>();
        if (idx == Transform.ChildCount)
            return AppendItem();
        Log.Error("data is invalid");
        return null;
    }

    ItemRender AppendItem()
    {
        if (ItemPrefab?.GetComponent<ItemRender>() == null)
            throw new InvalidOperationException("invalid item prefab");
        var item = GameObject.Instantiate(ItemPrefab);
        item.Layer = GameObject.Layer;
        item.Transform.SetParent(Transform, true);
        item.Transform.LocalScale = Vector3.One;
        var render = item.GetComponent<ItemRender>()!;
        if (selectable && render is SelectableItemRender clickable)
            clickable.OnItemClick = onItemClick;
        return render;
    }

    void Select(int idx, bool on)
    {
        if (selectable && idx >= 0 && idx < Transform.ChildCount)
            Transform.GetChild(idx).GameObject.GetComponent<SelectableItemRender>()?.selected = on;
    }
}
