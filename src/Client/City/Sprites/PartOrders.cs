namespace kq.city;

/// <summary>
/// Sorts the parts of buildings and machines, in the home city and in the siege. A template may have a table for this
/// (<see cref="F2BindPoint.orderConfig"/>). A model without one gets this component, which remembers the sorting orders that the template
/// gives the parts.
/// </summary>
sealed class PartOrders : Component
{
    // What a part's order in the template says, and what the part gets on a map:
    //   0            the building itself                                  the order of the building's place
    //   30 to 99     below all buildings, as shadows are                  its own order
    //   from 400 on  above all buildings, as shots and titles are         its own order, or a higher one if the building is lifted out
    //   any other    behind (if negative) or before the building itself   the order of the place, less or more some steps
    // A template without a part of order 0 keeps all its orders. In a panel, all parts lie over each other step by step.
    const int UnderBuildings = 30;
    const int Buildings = 100;
    const int AboveBuildings = 400;

    /// <summary>
    /// The parts, each with its template's order and its number of steps above the parts whose order is 0. Empty when the template gives every
    /// part an order.
    /// </summary>
    (Renderer Part, int Own, int Step)[] layers = [];

    /// <summary>
    /// Sorts a model that stands at a place with this order. In a panel its lowest part gets <paramref name="order"/>, so that the panel
    /// covers none. Call this before a title is hung on the model.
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
                    > 0 when !inPanel => Math.Max(own, order + step),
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
