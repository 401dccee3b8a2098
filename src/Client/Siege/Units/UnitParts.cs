using kq.res;

namespace kq.siege;

/// <summary>Bars, icons and shadows: small templates of the "ui" root that units wear on the map.</summary>
static class UnitParts
{
    public const string SoldierBar = "SoldierHPTitle";
    public const string BuffIcons = "SoldierBuffIcon";

    /// <summary>Creates a copy of the template "prefab/" + path on the map layer. Returns null when there is no such template.</summary>
    public static Transform? Create(string path, string name)
    {
        string bundle = TemplatePath.Bundle(path);
        if (AssetLoader2.Instance is not { } loader || !loader.CheckInUI(bundle))
            return null;
        if (loader.loadUIObject(bundle, TemplatePath.Last(path), typeof(GameObject)) is not GameObject template)
            return null;
        var part = GameObject.Instantiate(template);
        UIResMonitor.Hold(part, bundle);
        part.Name = name;
        Layers.SetTree(part, Layers.SlgMap);
        return part.Transform;
    }

    public static void Dispose(Transform? part) => GameObjectUtil.DisposeGameObject(part?.GameObject);

    /// <summary>Removes a part that a pooled model still has from an earlier use.</summary>
    public static void RemoveLeftover(Transform model, string name) => Dispose(model.Find(name) ?? model.Find("top/" + name));

    /// <summary>Makes a model that has arrived a child of <paramref name="parent"/>, right on it and on the map layer.</summary>
    public static void PutOnMap(GameObject model, Transform? parent, string name)
    {
        model.Transform.SetParent(parent, false);
        model.Transform.LocalPosition = Vector3.Zero;
        model.Name = name;
        if (model.Layer != Layers.SlgMap)
            Layers.SetTree(model, Layers.SlgMap);
        model.SetActive(true);
    }

    /// <summary>Moves a unit to a point of the map, keeping its depth.</summary>
    public static void MoveOnMap(Transform unit, Vector2 point) => unit.Position = new Vector3(point, unit.Position.Z);
}
