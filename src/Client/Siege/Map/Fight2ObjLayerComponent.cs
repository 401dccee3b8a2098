using BUILD;
using kq.city;
using ObjInfo = BUILD.ObjInfo;

/// <summary>A layer of objects that scripts put on the siege map, such as trees: each a sprite or a model, perhaps with a title.</summary>
[LuaVisible]
public class Fight2ObjLayerComponent(Fight2LayerInfo layerInfo, Fight2MapManager mapManager)
{
    // values of spriteType; with any other one objects have no view
    const int SpriteViews = 1;
    const int ModelViews = 2;

    public readonly Transform root = TileLayer.CreateRoot(layerInfo.name, mapManager.BuildingRoot);
    public readonly Fight2LayerInfo layerInfo = layerInfo;
    public readonly Fight2MapManager mapManager = mapManager;

    public Camera? slgCamera;
    public Camera? uiCamera;

    /// <summary>The path of the objects' title; null for none.</summary>
    public string? titleName;
    public int spriteType;
    public float spriteOffsetX;
    public float spriteOffsetY;

    readonly Dictionary<int, ObjInfo> objs = [];

    public void SetConfig(Camera? slgCamera, Camera? uiCamera, string? titleName, int spriteType, float offsetX, float offsetY)
    {
        this.slgCamera = slgCamera;
        this.uiCamera = uiCamera;
        this.titleName = titleName;
        this.spriteType = spriteType;
        spriteOffsetX = offsetX;
        spriteOffsetY = offsetY;
    }

    /// <summary>Adds an object, replacing one of that id.</summary>
    public virtual void AddObj(int id, int type, int gridX, int gridY, float worldCenterX, float worldCenterY, string? spriteName)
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
        if (string.IsNullOrEmpty(titleName))
            return;
        var title = mapManager.CreateTitle(id, type, titleName);
        // the title's script may have removed or replaced the object
        if (objs.GetValueOrDefault(id) != info)
        {
            mapManager.DisposeTitle(id, type, title);
            return;
        }
        info.titleTr = title;
        UpdateTitlePos(id);
    }

    public virtual void RemoveObj(int id)
    {
        if (!objs.Remove(id, out var info))
            return;
        ReleaseView(info);
        // also for a title that was destroyed with its building: the script still keeps its table
        if (info.titleTr is not null)
            mapManager.DisposeTitle(id, info.type, info.titleTr);
    }

    /// <summary>Makes the object's view, in the place of one that it has.</summary>
    public void UpdateTile(int id)
    {
        if (!objs.TryGetValue(id, out var info) || string.IsNullOrEmpty(info.spriteName))
            return;
        ReleaseTile(id);
        info.obj = spriteType switch
        {
            SpriteViews => CreateSprite(id, info),
            ModelViews => PooledViews.Load(info.spriteName),
            _ => null,
        };
        if (info.obj is not { } view)
            return;
        view.Transform.AttachTo(root);
        UpdatePos(id, view.Transform);
        UpdateTitlePos(id);
        if (mapManager.treeMat != null)
            view.GetComponent<Renderer>()?.SharedMaterial = mapManager.treeMat;
        mapManager.AddATile(id, view.GetOrAdd<F2BuildingCtrl>());
    }

    /// <summary>Puts a transform where the object stands.</summary>
    public void UpdatePos(int id, Transform transform)
    {
        if (!objs.TryGetValue(id, out var info))
            return;
        transform.LocalPosition = new Vector3(info.worldCenterX + spriteOffsetX, info.worldCenterY + spriteOffsetY, 0);
        transform.LocalRotation = Quaternion.Identity;
    }

    /// <summary>A title sits on its object's view, or on its cell when there is none.</summary>
    public void UpdateTitlePos(int id)
    {
        if (!objs.TryGetValue(id, out var info) || info.titleTr == null)
            return;
        info.titleTr.AttachTo(info.obj != null ? info.obj.Transform : root);
        if (info.obj == null)
            info.titleTr.LocalPosition = new Vector3(
                mapManager.Grid.CentreOf(info.gridX, info.gridY),
                BuildMapTool.GetRealLayerIndex(layerInfo.layerIndex)
            );
    }

    /// <summary>Gives the view back; the object and its title stay.</summary>
    public void ReleaseTile(int id)
    {
        if (objs.TryGetValue(id, out var info))
            ReleaseView(info);
    }

    internal void RemoveAll()
    {
        foreach (int id in objs.Keys.ToArray())
            RemoveObj(id);
    }

    GameObject CreateSprite(int id, ObjInfo info)
    {
        var renderer = mapManager.GetSprite();
        renderer.Name = $"{info.gridX}-{info.gridY}({id})";
        renderer.SortingOrder = mapManager.TreeOrder + (info.gridY * mapManager.orderYScale) + (info.gridX * mapManager.orderXScale);
        BuildMapTool.LoadCity(info.spriteName!, renderer);
        return renderer.GameObject;
    }

    void ReleaseView(ObjInfo info)
    {
        var view = info.obj;
        info.obj = null;
        if (view == null)
            return;
        // a title must not go into the pool as a child of the view
        if (info.titleTr != null)
            info.titleTr.SetParent(root, true);
        view.GetComponent<F2BuildingCtrl>()?.Retire();
        if (spriteType == ModelViews)
            GameObjectUtil.DisposeGameObject(view);
        else
            mapManager.ReleaseSprite(view);
    }
}
