using System.Globalization;
using SLG;

// Object layers and titles. A type is the number that scripts have given a layer; a key names a cell.
public partial class MapManager
{
    /// <summary>A setting that only scripts use.</summary>
    public int titleLayerIndex = 5000;

    readonly Dictionary<int, ObjLayerComponent> objLayers = [];
    Pool2? titlePool;

    /// <param name="description">
    /// "name,sorting base,sprite type,offset x,offset y,title"; sprite type 1 for sprites, "nil" for no title.
    /// </param>
    public void AddObjLayer(int type, string description)
    {
        if (description.Split(',') is not [var name, var sortingBase, var spriteType, var offsetX, var offsetY, var title, ..])
            throw new FormatException($"an object layer needs six fields: \"{description}\"");
        var invariant = CultureInfo.InvariantCulture;
        var record = new LayerInfo
        {
            parentMap = mapInfo,
            name = name,
            layerIndex = int.Parse(sortingBase, invariant),
        };
        int kind = int.Parse(spriteType, invariant);
        var offset = new Vector2(float.Parse(offsetX, invariant), float.Parse(offsetY, invariant));
        if (objLayers.ContainsKey(type))
        {
            LoggerHelper.Error("已经包含相同的objLayer层-" + name);
            return;
        }
        objLayers[type] = new ObjLayerComponent(mapInfo, record, this);
        objLayers[type].SetConfig(title == "nil" ? null : title, kind, offset.X, offset.Y);
    }

    public void SetObjLayerComponentActive(int type, bool isShown) => objLayers[type].SetLayerActive(isShown);

    public void AddObj(int id, int type, int key, string? spriteName) => Add(id, type, key, null, spriteName, true, null);

    public void AddObj2(int id, int type, int key, GameObject? obj) => Add(id, type, key, obj, null, true, null);

    public void AddObj3(int id, int type, int key, GameObject? obj, string? spriteName, bool showTitle) =>
        Add(id, type, key, obj, spriteName, showTitle, null);

    public void AddObjWithTitle(int id, int type, int key, GameObject? obj, string? spriteName, string? titleName) =>
        Add(id, type, key, obj, spriteName, true, titleName);

    public GameObject? GetLayerObj(int id, int type) => ObjLayer(type)?.GetLayerObj(id, type);

    public void AddTitle(int id, int type, int key, GameObject title)
    {
        KeyToPos(key, out int x, out int y);
        ObjLayer(type)?.AddTitle(id, type, x, y, title);
    }

    public void RemoveObj(int id, int type) => ObjLayer(type, "RemoveObj type layer not exit - type:")?.RemoveObj(id);

    /// <summary>Returns a title from the pool. The name is its bundle's path, whose last part names the template.</summary>
    public Transform CreateTitle(string titleName) =>
        (titlePool ?? throw NotStarted()).Get(titleName.ToLowerInvariant(), TemplatePath.Last(titleName))?.Transform
        ?? throw new InvalidOperationException($"the title \"{titleName}\" cannot be loaded");

    /// <summary>Starts the title's script, and hands its table to the title function.</summary>
    public void TitleCall(int id, int type, Transform title)
    {
        TemplateCopies.WakeScript(title.GameObject);
        if (title.GameObject.GetComponent<LuaBehaviour>() is { } script)
            titleFunc.Report(id, type, true, script.tb);
    }

    public void DisposeTitle(int id, int type, Transform title)
    {
        titleFunc.Report(id, type, false);
        titlePool?.Release(title.GameObject);
    }

    /// <summary>Puts an interface element over a point of the world.</summary>
    public void SetTitlePos(Transform element, Vector3 position) => UGUIUtil.OverlayPosition2(element, position, sCamera, UiCamera, 0, 0);

    /// <summary>Does nothing; <see cref="StartMarchLineMoveCenter"/> is how the view follows something.</summary>
    public void SetFollowTr(Transform? followed, int gridX, int gridY) { }

    void Add(int id, int type, int key, GameObject? obj, string? spriteName, bool showTitle, string? titleName)
    {
        KeyToPos(key, out int x, out int y);
        ObjLayer(type)?.AddObj(id, type, x, y, spriteName, obj, showTitle, titleName);
    }

    ObjLayerComponent? ObjLayer(int type, string complaint = "AddObj type layer not exit - type:")
    {
        if (!objLayers.TryGetValue(type, out var layer))
            LoggerHelper.Error(complaint + type);
        return layer;
    }
}
