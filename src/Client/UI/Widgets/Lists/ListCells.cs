/// <summary>What all lists do with the children of their object.</summary>
static class ListCells
{
    /// <summary>Where a placeholder waits until layout places it.</summary>
    static readonly Vector3 OutOfSight = new(-9999, -9999, 0);

    /// <summary>Returns the behaviour of a child; null, with a warning, for an index outside the list.</summary>
    public static LuaBehaviour? At(Transform list, int index)
    {
        if (index >= 0 && index < list.ChildCount)
            return LuaUtil.GetLuaBehaviour(list.GetChild(index));
        LoggerHelper.Warning("index out of bound:" + index + ",child count:" + list.ChildCount);
        return null;
    }

    /// <summary>
    /// Returns the behaviours of <paramref name="count"/> children from <paramref name="first"/> on; missing children are appended.
    /// </summary>
    /// <param name="append">Gets the child's index; returns null when it can make none, which leaves that entry empty.</param>
    public static LuaBehaviour?[] Fill(Transform list, int first, int count, Func<int, GameObject?> append)
    {
        var behaviours = new LuaBehaviour?[Math.Max(0, count)];
        for (int i = 0; i < behaviours.Length; i++)
        {
            var cell = first + i < list.ChildCount ? list.GetChild(first + i) : append(first + i)?.Transform;
            behaviours[i] = cell is null ? null : LuaUtil.GetLuaBehaviour(cell);
        }
        return behaviours;
    }

    /// <summary>Makes an item the last child, drawn by the interface camera.</summary>
    public static void Adopt(Transform list, GameObject item)
    {
        item.Transform.SetParent(list, false);
        Layers.SetTree(item, Layers.UI);
    }

    /// <summary>Appends a bare rectangle as the last child.</summary>
    public static RectTransform AppendStub(Transform list, string name)
    {
        var stub = GameObject.NewElement(name, list).Rect!;
        stub.LocalPosition = OutOfSight;
        return stub;
    }

    /// <summary>Sets the element's preferred size. A size of 0 keeps the element's own on that axis.</summary>
    public static void Prefer(LayoutElement element, float width, float height)
    {
        if (width > 0)
            element.PreferredWidth = width;
        if (height > 0)
            element.PreferredHeight = height;
    }

    /// <summary>Destroys a cell, and detaches it at once: until the end of the frame it would still count as a child.</summary>
    public static void Destroy(Transform cell)
    {
        cell.SetParent(null, false);
        EngineObject.Destroy(cell.GameObject);
    }

    /// <summary>Destroys the children from this index on, last first.</summary>
    public static void DestroyFrom(Transform list, int first)
    {
        for (int i = list.ChildCount - 1; i >= Math.Max(0, first); i--)
            Destroy(list.GetChild(i));
    }

    /// <summary>Removes the children from this index on: pooled ones go back to their pool, others are destroyed.</summary>
    public static void RecycleFrom(Transform list, int first)
    {
        for (int i = list.ChildCount - 1; i >= Math.Max(0, first); i--)
        {
            var cell = list.GetChild(i);
            if (cell.GameObject.GetComponent<PoolGameObject>() is { rootPool: not null } pooled)
                pooled.Dispose();
            else
                Destroy(cell);
        }
    }
}
