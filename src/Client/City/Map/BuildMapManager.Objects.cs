using System.Globalization;
using BUILD;
using kq.city;

// Object layers: trees and other things that scripts put on the map. A layer is known by its type, an object by its id.
public partial class BuildMapManager
{
    readonly Dictionary<int, ObjLayerComponent> objLayers = [];
    readonly Dictionary<int, BuildBuilding> allTrees = [];

    /// <param name="para">"name,layer index,sprite type,offset x,offset y,title template"; "nil" for no titles.</param>
    public void AddObjLayer(int type, string para)
    {
        if (objLayers.ContainsKey(type))
            return;
        if (para.Split(',') is not [var name, var index, var spriteType, var offsetX, var offsetY, var title, ..])
            throw new FormatException($"object layer \"{para}\" needs six fields");
        // all numbers are parsed first: a bad one must leave no layer behind
        var record = GetLayerInfoClass(name, int.Parse(index, CultureInfo.InvariantCulture));
        int kind = int.Parse(spriteType, CultureInfo.InvariantCulture);
        float x = float.Parse(offsetX, CultureInfo.InvariantCulture);
        float y = float.Parse(offsetY, CultureInfo.InvariantCulture);
        objLayers[type] = new ObjLayerComponent(record, this);
        objLayers[type].SetConfig(sCamera, uiCamera, title == "nil" ? null : title, kind, x, y);
    }

    /// <param name="pos">The object key of the object's base cell.</param>
    public void AddObj(int id, int type, int pos, float worldCenterX, float worldCenterY, string? spriteName, bool titleShow)
    {
        if (!objLayers.TryGetValue(type, out var layer))
            return;
        allTrees.TryAdd(id, new BuildBuilding { ID = id });
        var (x, y) = Cell.OfObjectKey(pos);
        layer.AddObj(id, type, x, y, worldCenterX, worldCenterY, spriteName, titleShow);
    }

    /// <param name="id">The building kind whose footprint the object has.</param>
    public void MoveObj(int gid, int id, int type, int gridX, int gridY)
    {
        if (!objLayers.TryGetValue(type, out var layer))
            return;
        var centre = GetBuildingCenterPos(gridX, gridY, Occupancy.buildingGridSearchNum(id));
        layer.MoveObj(gid, gridX, gridY, centre.X, centre.Y);
    }

    public void SetObjAlpha(int gid, int type, float alpha) => objLayers.GetValueOrDefault(type)?.SetAlpha(gid, alpha);

    public void ShowObj(int gid, int type, bool show) => objLayers.GetValueOrDefault(type)?.GetGridTileInfo(gid)?.obj?.SetActive(show);

    public void RemoveObj(int id, int type)
    {
        if (!objLayers.TryGetValue(type, out var layer))
            return;
        Titles.Forget(id);
        layer.RemoveObj(id);
    }

    /// <param name="posId">The object's id.</param>
    public Transform? getTreeByPosId(int posId) =>
        allTrees.GetValueOrDefault(posId)?.Ctrl is var ctrl && ctrl != null ? ctrl.Transform : null;

    internal void AddATile(int gid, BuildBuildingCtrl ctrl) => ctrl.SetParent(allTrees.GetValueOrDefault(gid));

    void ClearAllTrees()
    {
        foreach (var tree in allTrees.Values)
            tree.Dispose();
        allTrees.Clear();
    }

    LayerInfo GetLayerInfoClass(string name, int layerIndex) =>
        new()
        {
            parentMap = mapInfo!,
            name = name,
            layerIndex = layerIndex,
        };

    /// <summary>Returns the sorting order at a cell: nearer cells are drawn over farther ones.</summary>
    internal int OrderAt(int baseOrder, int gridX, int gridY) => baseOrder + gridY * orderYScale + gridX * orderXScale;
}
