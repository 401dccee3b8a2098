namespace kq.city;

/// <summary>
/// Sorts the parts of buildings and machines, in the home city and in the siege. A model without a table of sorting orders gets this
/// component, which remembers how its template lays the parts over each other.
/// </summary>
sealed class PartOrders : Component
{
    // the template's orders from the first up to the second are for what lies below all buildings, as shadows do; those from the third on are
    // for what lies above all of them, where shots and titles are
    const int UnderBuildings = 30;
    const int Buildings = 100;
    const int AboveBuildings = 400;

    /// <summary>
    /// The parts, each with its template's order and its number of steps above the parts whose order is 0. Empty when the template gives every
    /// part an order.
    /// </summary>
    (Renderer Part, int Own, int Step)[] layers = [];

    /// <summary>
    /// Sorts a model by its table of orders. Without one, the parts whose order is 0 get <paramref name="order"/>, and the others follow
    /// them step by step; a model that has no part with the order 0 keeps its template's orders. On a map so does a part that lies below or
    /// above all buildings; in a panel the lowest part gets <paramref name="order"/>, so that the panel covers none. Call this before a title
    /// is hung on the model.
    /// </summary>
    public static void Set(GameObject model, int order, bool inPanel = false)
    {
        if (model.GetComponent<F2BindPoint>() is { orderConfig: not null } points)
        {
            points.SetOrders(order);
            return;
        }
        var layers = (model.GetComponent<PartOrders>() ?? Remember(model)).layers;
        if (inPanel && layers.Length > 0)
            order -= layers.Min(layer => layer.Step);
        foreach (var (part, own, step) in layers)
            if (part != null)
                part.SortingOrder = Side(own) switch
                {
                    < 0 when !inPanel => own,
                    > 0 when !inPanel => Math.Max(own, order + step), // a building that is lifted out may get a higher order
                    _ => order + step,
                };
    }

    static PartOrders Remember(GameObject model)
    {
        var orders = model.AddComponent<PartOrders>();
        var parts = model.GetComponentsInChildren<Renderer>(true);
        int[] levels = [.. parts.Select(part => part.SortingOrder).Distinct().OrderBy(Side).ThenBy(level => level)];
        int ownPlace = Array.IndexOf(levels, 0);
        if (ownPlace >= 0)
            orders.layers = [.. parts.Select(part => (part, part.SortingOrder, Array.IndexOf(levels, part.SortingOrder) - ownPlace))];
        return orders;
    }

    /// <summary>Returns -1 for an order below all buildings, 1 for one above them, else 0.</summary>
    static int Side(int order) =>
        order switch
        {
            >= AboveBuildings => 1,
            >= UnderBuildings and < Buildings => -1,
            _ => 0,
        };
}
