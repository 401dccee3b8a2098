namespace kq.city;

/// <summary>What is done to a building's model wherever it is shown: on the map, as a preview or in a panel.</summary>
static class BuildingModels
{
    public static void ShowSiteMarker(Transform? model, bool show) => model?.Find("create")?.GameObject.SetActive(show);

    /// <summary>Removes a leftover bar of hit points: the siege uses the same pool of models.</summary>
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
