using System.Globalization;
using kq.city;

// The object layers, each known by a type number that the scripts choose, and the titles of their objects.
public partial class Fight2MapManager
{
    const string NoTitle = "nil";

    readonly Dictionary<int, Fight2ObjLayerComponent> objLayers = [];
    LuaFunctionRef? titleCallback;

    internal Transform? titleParent { get; private set; }

    /// <summary>
    /// The callback gets (id, type, true, the title's script table) for a new title, and (id, type, false) for a removed one.
    /// </summary>
    public void SetTitleConfig(Transform? parent, LuaFunctionRef? callback)
    {
        titleParent = parent;
        Held.Replace(ref titleCallback, callback);
    }

    /// <summary>Adds an object layer, unless there is one of that type.</summary>
    /// <param name="para">"name,layer index,sprite type,offset x,offset y,title path"; the path "nil" means no title.</param>
    public void AddObjLayer(int type, string para)
    {
        if (objLayers.ContainsKey(type))
            return;
        if (para.Split(',') is not [var name, var index, var kind, var x, var y, var title, ..])
            throw new FormatException($"object layer {type}: \"{para}\" does not have six fields");
        var info = new Fight2LayerInfo
        {
            name = name,
            layerIndex = int.Parse(index),
            parentMap = mapInfo!,
        };
        int spriteType = int.Parse(kind);
        var offset = new Vector2(float.Parse(x, CultureInfo.InvariantCulture), float.Parse(y, CultureInfo.InvariantCulture));
        var layer = objLayers[type] = new Fight2ObjLayerComponent(info, this);
        layer.SetConfig(sCamera, uiCamera, title == NoTitle ? null : title, spriteType, offset.X, offset.Y);
    }

    /// <summary>Adds an object to a layer. With the point (0, 0) the object stands in the middle of its footprint.</summary>
    /// <param name="key">The key of the object's base cell, from <see cref="PosToKey"/>.</param>
    public void AddObj(int id, int type, int key, int len, string? spriteName, float worldX, float worldY)
    {
        var cell = Cell.OfObjectKey(key);
        var point = worldX == 0 && worldY == 0 ? GetBuildingCenterPos(cell.X, cell.Y, len) : new Vector2(worldX, worldY);
        objLayers.GetValueOrDefault(type)?.AddObj(id, type, cell.X, cell.Y, point.X, point.Y, spriteName);
    }

    public void RemoveObj(int id, int type) => objLayers.GetValueOrDefault(type)?.RemoveObj(id);

    /// <summary>Creates an object's title. Returns null when the template cannot be loaded.</summary>
    public Transform? CreateTitle(int id, int type, string path)
    {
        if (PooledViews.Load(path) is not { } title)
            return null;
        TemplateCopies.WakeScript(title);
        if (title.GetComponent<LuaBehaviour>() is { } script)
            titleCallback.Report(id, type, true, script.tb);
        return title.Transform;
    }

    public void DisposeTitle(int id, int type, Transform? title)
    {
        GameObjectUtil.DisposeGameObject(title?.GameObject);
        titleCallback.Report(id, type, false);
    }

    /// <summary>Makes a map object the view of the building with the same id, if there is one.</summary>
    public void AddATile(int gid, F2BuildingCtrl ctrl) => battleManager?.addBuilding(gid, ctrl);

    /// <summary>Hands the object layers on to the next map, without the objects of the former one.</summary>
    void EmptyObjectLayers(Fight2MapInfo next)
    {
        foreach (var layer in objLayers.Values.ToArray())
        {
            if (mapInfo != null)
                layer.RemoveAll();
            layer.layerInfo.parentMap = next;
        }
    }
}
