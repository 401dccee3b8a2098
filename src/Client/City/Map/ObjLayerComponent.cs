using kq.city;

namespace BUILD;

/// <summary>A layer of objects on the city map, by id: each a sprite of the city's atlas or a model, perhaps with a title.</summary>
public class ObjLayerComponent(LayerInfo layerInfo, BuildMapManager mapManager)
{
    // values of spriteType
    const int SpriteObjects = 1;
    const int ModelObjects = 2;

    public readonly Transform root = TileLayer.CreateRoot(layerInfo.name, mapManager.GetLayerParent());
    public Camera? slgCamera;
    public Camera? uiCamera;

    /// <summary>The template of the titles, and the asset name of models; null for a layer without titles.</summary>
    public string? titleName;
    public int spriteType;
    public float spriteOffsetX;
    public float spriteOffsetY;

    readonly Dictionary<int, ObjInfo> objs = [];

    public void SetConfig(Camera? slgCamera, Camera? uiCamera, string? titleName, int spriteType, float spriteOffsetX, float spriteOffsetY)
    {
        this.slgCamera = slgCamera;
        this.uiCamera = uiCamera;
        this.titleName = titleName;
        this.spriteType = spriteType;
        this.spriteOffsetX = spriteOffsetX;
        this.spriteOffsetY = spriteOffsetY;
    }

    public ObjInfo? GetGridTileInfo(int id) => objs.GetValueOrDefault(id);

    public GameObject? GetGridTitleObj(int id) => GetGridTileInfo(id)?.titleTr?.GameObject;

    /// <summary>Returns an object's sprite name; empty for an object without a title.</summary>
    public string GetGridTileSpriteName(int id) => GetGridTitleObj(id) != null ? objs[id].spriteName ?? "" : "";

    /// <summary>Adds an object, replacing one of that id. Without a sprite name there is only the title.</summary>
    public virtual void AddObj(
        int id,
        int type,
        int gridX,
        int gridY,
        float worldCenterX,
        float worldCenterY,
        string? spriteName,
        bool titleShow
    )
    {
        RemoveObj(id);
        var info = objs[id] = new ObjInfo
        {
            type = type,
            gridX = gridX,
            gridY = gridY,
            worldCenterX = worldCenterX,
            worldCenterY = worldCenterY,
            spriteName = spriteName,
        };
        UpdateTile(id);
        if (titleName == null)
            return;
        var title = mapManager.CreateTitle(id, type, titleName, titleShow);
        if (GetGridTileInfo(id) != info)
        {
            mapManager.DisposeTitle(id, type, title); // the title's script has removed the object
            return;
        }
        info.titleTr = title;
        UpdateTitlePos(id);
    }

    public virtual void RemoveObj(int id)
    {
        ReleaseTile(id);
        if (objs.Remove(id, out var info) && info.titleTr != null)
            mapManager.DisposeTitle(id, info.type, info.titleTr);
    }

    /// <summary>Makes the object's sprite or model anew.</summary>
    public void UpdateTile(int id)
    {
        ReleaseTile(id);
        if (GetGridTileInfo(id) is not { spriteName: { Length: > 0 } name } info || Create(id, info, name) is not { } obj)
            return;
        info.obj = obj;
        obj.Transform.SetParent(root, false);
        obj.Transform.LocalScale = Vector3.One;
        if (obj.GetComponent<SpriteRenderer>() is { } sprite)
        {
            sprite.Color = Color.White;
            if (mapManager.treeMat != null)
                sprite.SharedMaterial = mapManager.treeMat;
        }
        Place(info, obj);
        UpdateTitlePos(id);
        mapManager.AddATile(id, obj.GetOrAdd<BuildBuildingCtrl>());
    }

    /// <summary>Moves an object. A moved sprite sorts from the layer's index, whereas a new one sorts from the order of trees.</summary>
    public void MoveObj(int id, int gridX, int gridY, float worldCenterX, float worldCenterY)
    {
        if (GetGridTileInfo(id) is not { obj: { } obj } info)
            return;
        info.gridX = gridX;
        info.gridY = gridY;
        info.worldCenterX = worldCenterX;
        info.worldCenterY = worldCenterY;
        obj.Name = NameOf(id, info);
        Place(info, obj);
        if (spriteType == SpriteObjects)
            obj.GetComponent<SpriteRenderer>()?.SortingOrder = mapManager.OrderAt(layerInfo.layerIndex, gridX, gridY);
    }

    /// <summary>Sets the alpha of a sprite object. Models are not changed.</summary>
    public void SetAlpha(int id, float alpha)
    {
        if (spriteType == SpriteObjects)
            GetGridTileInfo(id)?.obj?.GetComponent<SpriteRenderer>()?.Color = Color.White.WithAlpha(alpha);
    }

    /// <summary>Puts a transform on the object's base cell.</summary>
    public void UpdatePos(int id, Transform transform)
    {
        if (GetGridTileInfo(id) is { } info)
            Hang(transform, root, mapManager.Grid.CentreOf(info.gridX, info.gridY));
    }

    public void UpdateTitlePos(int id)
    {
        if (GetGridTileInfo(id) is not { titleTr: { } title } info)
            return;
        if (info.obj != null)
            Hang(title, info.obj.Transform, Vector2.Zero);
        else
            UpdatePos(id, title);
    }

    /// <summary>Gives the sprite or model back to its pool. The title stays, on the base cell.</summary>
    public void ReleaseTile(int id)
    {
        if (GetGridTileInfo(id) is not { obj: { } obj } info)
            return;
        info.obj = null;
        UpdateTitlePos(id);
        EngineObject.DestroyImmediate(obj.GetComponent<BuildBuildingCtrl>());
        if (spriteType == SpriteObjects)
            mapManager.ReleaseSprite(obj);
        else
            GameObjectUtil.DisposeGameObject(obj);
    }

    GameObject? Create(int id, ObjInfo info, string spriteName)
    {
        if (spriteType == ModelObjects)
            return UIModelPool.GetInst().LoadUI(spriteName.ToLowerInvariant() + ".vaskel", titleName ?? "");
        if (spriteType != SpriteObjects)
            return null;
        var sprite = mapManager.GetSprite();
        sprite.Name = NameOf(id, info);
        sprite.SortingOrder = mapManager.OrderAt(mapManager.TreeOrder, info.gridX, info.gridY);
        BuildMapTool.LoadCity(spriteName, sprite);
        return sprite.GameObject;
    }

    static string NameOf(int id, ObjInfo info) => $"{info.gridX}-{info.gridY}({id})";

    static void Place(ObjInfo info, GameObject obj) =>
        obj.Transform.Position = new(info.worldCenterX, info.worldCenterY, obj.Transform.Position.Z);

    static void Hang(Transform child, Transform parent, Vector2 position)
    {
        child.SetParent(parent, false);
        child.LocalScale = Vector3.One;
        child.LocalPosition = new Vector3(position, 0);
    }
}
