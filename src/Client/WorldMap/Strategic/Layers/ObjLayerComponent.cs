using kq.city;

namespace SLG;

/// <summary>
/// What scripts have put on the world map under one type: towns, armies and the like, each on a cell and perhaps with a title. A
/// sprite layer shows them as pooled sprites; any other places the scripts' own objects, and never destroys them.
/// </summary>
public class ObjLayerComponent
{
    const int SpriteLayerType = 1;

    public readonly Transform root;
    public readonly MapInfo mapInfo;

    readonly LayerInfo layerInfo;
    readonly MapManager mapManager;
    readonly bool isLayerNeedAngle;
    readonly Dictionary<int, ObjInfo> objs = [];

    /// <summary>The template of the layer's titles; null when it has none of its own.</summary>
    string? titleName;
    int spriteType;
    float spriteOffsetX;
    float spriteOffsetY;

    public ObjLayerComponent(MapInfo map, LayerInfo layer, MapManager view)
    {
        mapInfo = map;
        layerInfo = layer;
        mapManager = view;
        root = TileLayer.CreateRoot(layer.name, view.GetLayerParent());
        isLayerNeedAngle = !view.isLayerNotNeedAngle(layer.layerIndex);
    }

    bool IsSpriteLayer => spriteType == SpriteLayerType;

    /// <summary>Configures the layer. The offset is in map units, and moves every object but not its title.</summary>
    public void SetConfig(string? titleName, int spriteType, float offsetX, float offsetY)
    {
        this.titleName = titleName;
        this.spriteType = spriteType;
        spriteOffsetX = offsetX;
        spriteOffsetY = offsetY;
    }

    /// <param name="ownTitle">A title that replaces the layer's, whatever <paramref name="showTitle"/> says.</param>
    public void AddObj(int id, int type, int x, int y, string? spriteName, GameObject? obj, bool showTitle, string? ownTitle)
    {
        if (objs.ContainsKey(id))
        {
            Log.Error("obj id repeat error");
            RemoveObj(id);
        }
        var info = objs[id] = new ObjInfo
        {
            type = type,
            gridX = x,
            gridY = y,
            isShowTitle = showTitle,
            spriteName = spriteName,
        };
        if (IsSpriteLayer && (spriteName != null || obj != null))
            obj = TakeSprite(info);
        if (obj != null)
            Place(info, obj);

        if ((ownTitle ?? (showTitle ? titleName : null)) is not { } name)
            return;
        var title = mapManager.CreateTitle(name);
        PlaceTitle(info, title);
        mapManager.TitleCall(id, type, title);
    }

    public void RemoveObj(int id)
    {
        if (!objs.TryGetValue(id, out var info))
            return;
        // the scripts' title function can still ask for the object, and may even remove it
        if (info.titleTr is { } title)
        {
            info.titleTr = null;
            mapManager.DisposeTitle(id, info.type, title);
        }
        if (objs.GetValueOrDefault(id) != info)
            return;
        objs.Remove(id);
        if (IsSpriteLayer && info.obj?.GetComponent<SpriteRenderer>() is { } sprite)
            mapManager.ReleaseSprite(sprite);
    }

    public GameObject? GetLayerObj(int id, int type)
    {
        if (objs.TryGetValue(id, out var info))
            return info.obj;
        Log.Error("obj id not exsit error");
        return null;
    }

    /// <summary>Gives an object a title that was made elsewhere, unless the layer has titles of its own.</summary>
    public void AddTitle(int id, int type, int x, int y, GameObject title)
    {
        if (!objs.TryGetValue(id, out var info))
            Log.Error("add title not find");
        else if (titleName == null)
            PlaceTitle(info, title.Transform);
    }

    public void SetLayerActive(bool isShown) => root.GameObject.SetActive(isShown);

    /// <summary>
    /// Takes a pooled sprite for an object. Only a picture that has a row in the offset table is aligned like a tile; all others have their
    /// pivot on the cell.
    /// </summary>
    GameObject TakeSprite(ObjInfo info)
    {
        var sprite = mapManager.GetSprite();
        sprite.SortingOrder = mapManager.SortingOrderAt(layerInfo.layerIndex, info.gridX, info.gridY);
        if (info.spriteName != null)
            SlgMapTool.LoadCity(info.spriteName, sprite);
        if (sprite.Sprite is { } picture && mapManager.GetAddObjOffsetInfo(picture.Name) is { } shift)
        {
            var offset = mapManager.OffsetInCell(picture, shift);
            info.offsetX = offset.X;
            info.offsetY = offset.Y;
        }
        return sprite.GameObject;
    }

    void Place(ObjInfo info, GameObject obj)
    {
        info.obj = obj;
        info.offsetX += spriteOffsetX;
        info.offsetY += spriteOffsetY;
        var place = obj.Transform;
        place.SetParent(root, false);
        place.LocalScale = Vector3.One;
        if (isLayerNeedAngle)
            place.LocalEulerAngles = mapManager.GetSCameraAngel();
        place.LocalPosition = mapManager.PositionOf(info.gridX, info.gridY) + new Vector3(info.offsetX, info.offsetY, 0);
    }

    /// <summary>Puts the title on the cell's centre, wherever the object itself stands.</summary>
    void PlaceTitle(ObjInfo info, Transform title)
    {
        info.titleTr = title;
        title.SetParent(info.obj != null ? info.obj.Transform : root, false);
        title.LocalScale = Vector3.One;
        if (info.obj == null)
        {
            title.LocalPosition = mapManager.PositionOf(info.gridX, info.gridY);
            title.LocalEulerAngles = mapManager.GetSCameraAngel();
            return;
        }
        title.LocalPosition = new Vector3(-info.offsetX, -info.offsetY, 0);
        if (title.LocalEulerAngles.X != 0)
            title.LocalEulerAngles = Vector3.Zero;
    }
}
