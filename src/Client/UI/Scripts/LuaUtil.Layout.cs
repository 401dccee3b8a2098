/// <summary>Positions and sizes of elements.</summary>
public static partial class LuaUtil
{
    /// <summary>
    /// Side of the square that an element gets over a scene object, where no rect size is taken.
    /// </summary>
    const float MARK_SIZE = 200;

    /// <summary>Places an element over another element, whose size it takes, or over an object of the scene.</summary>
    public static void SetPosition(GameObject go, GameObject target, int is3dObj)
    {
        var size = new Vector2(MARK_SIZE);
        if (is3dObj != 0)
        {
            var screen = Camera.Main!.WorldToScreen(target.Transform.Position);
            // The main camera turns the scene position into a screen point, and the interface
            // camera turns that into its own world. The depth belongs to the first camera, so it
            // is dropped in between.
            var world = GameObjectUtil.getUiCamera()!.ScreenToWorld(screen with { Z = 0 });
            go.Transform.Position = world with { Z = 0 };
        }
        else
        {
            go.Transform.Position = target.Transform.Position;
            // A target without a rect gives only its position; the element keeps its own size.
            if (target.Rect is not { } rect)
                return;
            size = rect.Size;
        }
        if (go.Rect is { } own)
            own.SizeDelta = size;
    }

    public static Vector2 GetGridCellSize(GameObject go) => go.GetComponent<GridLayoutGroup>()?.CellSize ?? default;

    public static Vector2 GetGridSpacing(GameObject go) => go.GetComponent<GridLayoutGroup>()?.Spacing ?? default;

    public static TweenHandle DoSetGridCellSize(GridLayoutGroup grid, Vector2 start, Vector2 end, float time)
    {
        grid.CellSize = start;
        // The tween gets no start value but a getter, so the cell size must be set to the start
        // before.
        return Tween.Value(() => grid.CellSize, size => grid.CellSize = size, end, time).Owner(grid);
    }

    public static void ForceRebuildLayoutImmediate(RectTransform? rect)
    {
        if (rect != null)
            LayoutRebuilder.ForceRebuildImmediate(rect);
    }

    /// <summary>Returns the height that the content of a vertical list asks for now, nested lists and grids included.</summary>
    public static float GetLayoutGroupSize(GameObject go)
    {
        if (go.GetComponent<VerticalLayoutGroup>() is not { } list)
            return 0;
        float sum = list.Padding.Z + list.Padding.W;
        foreach (var child in ActiveChildren(go.Transform))
        {
            // Nested lists and grids add no spacing of this list, plain items add one each.
            // Padding of 5 and 5, spacing 10 and two items of 40 give 110.
            if (child.GetComponent<VerticalLayoutGroup>() != null)
                sum += GetLayoutGroupSize(child);
            else if (child.GetComponent<GridLayoutGroup>() is { } grid)
                sum += GetRowsSize(grid);
            else
                sum += GetItemSize(child) + list.Spacing;
        }
        return sum;
    }

    /// <summary>Returns the height of a grid's rows. A row counts when its first cell is shown.</summary>
    static float GetRowsSize(GridLayoutGroup grid)
    {
        float sum = 0;
        // Steps from row to row: 7 cells with a constraint count of 3 are checked at 0, 3 and 6.
        // Cells 80 high with spacing 5 then give 255 if all three are active. The count must be
        // above zero, or the loop would not advance.
        for (int i = 0; i < grid.Transform.ChildCount; i += grid.ConstraintCount)
            if (grid.Transform.GetChild(i).GameObject.ActiveSelf)
                sum += grid.CellSize.Y + grid.Spacing.Y;
        return sum;
    }

    static float GetItemSize(GameObject item)
    {
        // A LayoutElement decides before any other layout source on the item; its negative heights
        // count as 0.
        if (item.GetComponent<LayoutElement>() is { } element)
            return element.IgnoreLayout ? 0 : Math.Max(0, element.PreferredHeight);
        return item.GetComponent<ILayoutElement>()?.PreferredHeight ?? 0;
    }

    static IEnumerable<GameObject> ActiveChildren(Transform parent)
    {
        for (int i = 0; i < parent.ChildCount; i++)
            if (parent.GetChild(i).GameObject is { ActiveSelf: true } child)
                yield return child;
    }
}
