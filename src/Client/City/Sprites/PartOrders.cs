namespace kq.city;

/// <summary>
/// Sorts the parts of buildings and machines, in the home city and in the siege. A model without a table of sorting orders gets this
/// component, which remembers how its template lays the parts over each other.
/// </summary>
sealed class PartOrders : Component
{
    /// <summary>The template's orders from this one up to those of buildings are for what lies on the ground below all buildings, as shadows do.</summary>
    const int UnderBuildings = 30;
    const int Buildings = 100;

    /// <summary>The parts, each with its number of steps above those whose order is 0. Empty when the template gives every part an order.</summary>
    (Renderer Part, int Step)[] layers = [];

    /// <summary>
    /// Sorts a model by its table of orders. Without one, the parts whose order is 0 get <paramref name="order"/>, and the others follow
    /// them step by step; a model that has no part with the order 0 keeps its template's orders, and so does a part that lies below all
    /// buildings. Call this before a title is hung on the model.
    /// </summary>
    public static void Set(GameObject model, int order)
    {
        if (model.GetComponent<F2BindPoint>() is { orderConfig: not null } points)
        {
            points.SetOrders(order);
            return;
        }
        foreach (var (part, step) in (model.GetComponent<PartOrders>() ?? Remember(model)).layers)
            if (part != null)
                part.SortingOrder = order + step;
    }

    static PartOrders Remember(GameObject model)
    {
        var orders = model.AddComponent<PartOrders>();
        Renderer[] parts =
        [
            .. model.GetComponentsInChildren<Renderer>(true).Where(part => part.SortingOrder is < UnderBuildings or >= Buildings),
        ];
        int[] levels = [.. parts.Select(part => part.SortingOrder).Distinct().Order()];
        int ownPlace = Array.IndexOf(levels, 0);
        if (ownPlace >= 0)
            orders.layers = [.. parts.Select(part => (part, Array.IndexOf(levels, part.SortingOrder) - ownPlace))];
        return orders;
    }
}
