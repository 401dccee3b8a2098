namespace kq.city;

/// <summary>
/// Sorts the parts of buildings and machines, in the home city and in the siege. A model without a table of sorting orders gets this
/// component, which remembers the parts that have no order of their own: when the model moves, or comes back from its pool, those still
/// have the order of its last place.
/// </summary>
sealed class PartOrders : Component
{
    Renderer[] partsWithoutOrder = [];

    /// <summary>
    /// Sorts a model by its table of orders. Without one, the parts whose order is 0 get <paramref name="order"/>, and the others keep the
    /// template's. Call this before a title is hung on the model.
    /// </summary>
    public static void Set(GameObject model, int order)
    {
        if (model.GetComponent<F2BindPoint>() is { orderConfig: not null } points)
        {
            points.SetOrders(order);
            return;
        }
        foreach (var part in (model.GetComponent<PartOrders>() ?? Remember(model)).partsWithoutOrder)
            if (part != null)
                part.SortingOrder = order;
    }

    static PartOrders Remember(GameObject model)
    {
        var orders = model.AddComponent<PartOrders>();
        orders.partsWithoutOrder = [.. model.GetComponentsInChildren<Renderer>(true).Where(part => part.SortingOrder == 0)];
        return orders;
    }
}
