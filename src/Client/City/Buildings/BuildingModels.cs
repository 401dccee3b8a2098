namespace kq.city;

/// <summary>What is done to a building's model wherever it is shown: on the map, as a preview or in a panel.</summary>
static class BuildingModels
{
    /// <summary>Models without a table of orders keep their own.</summary>
    public static void Sort(GameObject model, int order) => model.GetComponent<F2BindPoint>()?.SetOrders(order);

    public static void ShowSiteMarker(Transform? model, bool show) => model?.Find("create")?.GameObject.SetActive(show);

    /// <summary>The siege draws on the same pool, and its models may come with a bar of hit points.</summary>
    public static void RemoveSiegeBar(GameObject model) =>
        GameObjectUtil.DisposeGameObject(
            (model.Transform.Find("SoldierHPTitle") ?? model.Transform.Find("top/SoldierHPTitle"))?.GameObject
        );

    public static void Attach(GameObject model, Transform? parent, string name, int layer)
    {
        model.Name = name;
        model.Transform.AttachTo(parent);
        if (model.Layer != layer)
            Layers.SetTree(model, layer);
        model.SetActive(true);
    }
}
