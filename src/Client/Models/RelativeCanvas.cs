namespace kq.ui.ext;

/// <summary>Keeps a nested canvas a fixed number of sorting orders above (or below) the nearest canvas around it.</summary>
public sealed class RelativeCanvas : Component
{
    /// <summary>
    /// The distance in sorting orders. With 0 the canvas keeps the order of its template until the outer one first changes.
    /// </summary>
    [Authored]
    public int offset;

    Canvas? parent;
    Canvas? current;
    int prevOrder;

    protected override void OnStart()
    {
        parent = Transform.Parent?.GameObject.GetComponentInParent<Canvas>();
        current = GetComponent<Canvas>();
        if (parent == null || current == null)
            return;
        current.OverrideSorting = true;
        prevOrder = parent.SortingOrder + offset;
    }

    protected override void OnUpdate()
    {
        if (parent == null || current == null || parent.SortingOrder == prevOrder)
            return;
        prevOrder = parent.SortingOrder;
        current.SortingOrder = prevOrder + offset;
    }
}
