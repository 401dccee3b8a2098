using kq.ui.ext;

/// <summary>Finds the sorting orders that put models and effects above a panel.</summary>
static class PanelSorting
{
    /// <summary>Orders above this one belong to tips and guides, which stay above all effects.</summary>
    public const int HIGHEST_PANEL_ORDER = 999;

    /// <summary>The canvas whose order an element is drawn at: the nearest one at or above it that has an order of its own.</summary>
    public static Canvas? CanvasOf(Transform? element)
    {
        var canvas = element?.GameObject.GetComponentInParent<Canvas>();
        return canvas is { OverrideSorting: false } ? CanvasOf(canvas.Transform.Parent) ?? canvas : canvas;
    }

    /// <summary>Returns the highest sorting order of a canvas and of the nested canvases that count as the panel's.</summary>
    public static int HighestOrder(Canvas panel)
    {
        int highest = panel.SortingOrder;
        foreach (var canvas in panel.GetComponentsInChildren<Canvas>(includeInactive: true))
            if (canvas.SortingOrder <= HIGHEST_PANEL_ORDER && canvas.GetComponent<UICanvas>() is not { ignore: true })
                highest = Math.Max(highest, canvas.SortingOrder);
        return highest;
    }

    /// <summary>Draws all renderers of an object <paramref name="orders"/> sorting orders above the canvas of an element.</summary>
    public static void SortAbove(GameObject drawn, Transform? element, int orders)
    {
        if (CanvasOf(element) is { } canvas)
            GameObjectUtil.ChangeObjSorting(drawn, canvas.SortingOrder + orders, canvas.SortingLayer);
    }
}
