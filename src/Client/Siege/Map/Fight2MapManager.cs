using BUILD;
using kq.city;

/// <summary>
/// The tile map on which a siege is fought, beside its <see cref="F2BattleManager"/> and a <see cref="BuildMapDragger"/>. Map points are
/// local to <see cref="root"/>. This file: its settings, loading, conversions and taps.
/// </summary>
[LuaVisible]
public partial class Fight2MapManager : Component, ITileMap, IMapPointerReceiver
{
    const int NotFound = -1;

    /// <summary>Pixels per map unit.</summary>
    [Authored]
    public float spriteScale = 100;

    [Authored]
    public Transform root;

    [Authored]
    public Transform? selectTrans;

    [Authored]
    public Camera sCamera;

    [Authored]
    public Transform? layerParent;

    /// <summary>The inactive parent of the spare tile sprites.</summary>
    [Authored]
    public Transform? tilePool;

    /// <summary>The layer whose values say which level opens a cell.</summary>
    [Authored]
    public string markLayerName = "";

    /// <summary>The layer of the walkable cells, on which footprints are painted.</summary>
    [Authored]
    public string gridsLayerName = "";

    /// <summary>Layers whose tiles are not drawn.</summary>
    [Authored]
    public string[] unloadLayers = [];

    /// <summary>The lowest level whose ring troops land on: this level is used when the city has opened fewer.</summary>
    [Authored]
    public int LandingStartAtOpenLv = 1;

    [Authored]
    public Transform? BuildingRoot;

    [Authored]
    public Transform? UnderTrans;

    [Authored]
    public Material? treeMat;

    [Authored]
    public Material? limitMat;

    [Authored]
    public Material? soldierMat;

    // sorting orders, and their steps from cell to cell
    [Authored]
    public int BuildingUnderOrder = 30;

    [Authored]
    public int BuildingShadowOrder = 50;

    [Authored]
    public int BuildingOrder = 100;

    [Authored]
    public int BuildingCreateOrder = 300;

    [Authored]
    public int BuildingIconOrder = 420;

    [Authored]
    public int BulletOrder = 400;

    [Authored]
    public int TreeOrder = 101;

    [Authored]
    public int orderXScale = 3;

    [Authored]
    public int orderYScale = 4;

    /// <summary>Stops the camera altogether, flights included.</summary>
    [Authored]
    public bool stopCameraDrag;

    [Authored]
    public bool stopCameraZoom;

    // the settings that the F2SurroundHelper of each new soldier gets
    [Authored]
    public int CircleMaxAngle = 45;

    [Authored]
    public float CircleYScale = 0.92f;

    // only scripts read the next three fields
    [Authored]
    public Vector2 noDrag = new(3, 3);

    [Authored]
    public SpriteRenderer?[] openSR = [];

    [Authored]
    public float openFadeTime = 1;

    /// <summary>The level up to which the attacked city's area is opened.</summary>
    [Authored]
    internal int baseLevel = 1;

    F2BattleManager? battleManager;
    Fight2CameraCtrl? f2CameraCtrl;
    Camera? uiCamera;
    GameObject? battle2Root;
    Fight2MapInfo? mapInfo;
    LuaFunctionRef? clickCallback;
    LuaFunctionRef? clickObjectCallback;

    /// <summary>The cell geometry of the loaded map.</summary>
    [LuaHidden]
    public DiamondGrid Grid { get; private set; }

    float ITileMap.SpriteScale => spriteScale;

    MapProjection Projection => new(sCamera, root);

    /// <summary>Loads a map in the place of the former one, and makes this the battle of <see cref="F2Util"/>.</summary>
    public void Init(string mapName, int baseLevel)
    {
        this.baseLevel = baseLevel;
        if (BuildMapTool.LoadMapForFight2(mapName) is not { } map)
            return;
        EmptyObjectLayers(map);
        // the end of a former battle in this scene has taken its root along
        if (battle2Root == null)
            CreateRoot();
        mapInfo = map;
        Grid = DiamondGrid.Of(map, spriteScale);
        F2Util.mapManager = this;
        F2Util.battleManager = battleManager;
        F2BuildUtil.mapManager = this;
        F2BuildUtil.ClearGridDic();
        uiCamera = GameObjectUtil.getUiCamera();
        if (Transform.Parent != null)
        {
            f2CameraCtrl = sCamera.GetComponent<Fight2CameraCtrl>();
            f2CameraCtrl?.mapManager = this;
            GetComponent<BuildMapDragger>()?.fight2MapManger = this;
        }
        ReplaceLayers(map);
        F2BuildUtil.passLayer = bottomLayer;
        UpdatePartOfLayer();
        setLayerShow(gridsLayerName, false, false);
    }

    /// <summary>Releases the script callbacks.</summary>
    public void Release()
    {
        SetClickCallback(null);
        SetClickGameobjectCallback(null);
        Held.Replace(ref titleCallback, null);
    }

    /// <summary>Destroys <see cref="getBattle2Root"/>.</summary>
    public void OnDestory() => Destroy(battle2Root);

    /// <summary>An object for the scripts that outlives the scene, until the battle ends.</summary>
    public GameObject? getBattle2Root() => battle2Root;

    /// <summary>The callback gets the cell, the half cell, whether troops may land there, and the map point: seven values.</summary>
    public void SetClickCallback(LuaFunctionRef? callback) => Held.Replace(ref clickCallback, callback);

    /// <summary>The callback gets an object that was tapped instead of the map.</summary>
    public void SetClickGameobjectCallback(LuaFunctionRef? callback) => Held.Replace(ref clickObjectCallback, callback);

    /// <summary>Flies the camera to a cell.</summary>
    public void CameraMove(int gid, int gridX, int gridY)
    {
        if (f2CameraCtrl != null)
            f2CameraCtrl.StartTween(Grid.CentreOf(gridX, gridY));
    }

    public void GridToWorldPos(int gridX, int gridY, out float worldX, out float worldY) =>
        Split(Grid.CentreOf(gridX, gridY), out worldX, out worldY);

    public void SmallGridToWorldPos(int gridX, int gridY, out float worldX, out float worldY) =>
        Split(Grid.Halves.CentreOf(gridX, gridY), out worldX, out worldY);

    public void WorldToGridPos(float worldX, float worldY, out int gridX, out int gridY) =>
        (gridX, gridY) = Grid.CellAt(new(worldX, worldY));

    public void WorldToSmallGridPos(float worldX, float worldY, out int gridX, out int gridY) =>
        (gridX, gridY) = Grid.Halves.CellAt(new(worldX, worldY));

    public Vector2 GetBuildingCenterPos(int x, int y, int len) => Grid.CentreOfFootprint(x, y, len);

    public Vector3 GridToUiPos(int gridX, int gridY) =>
        uiCamera != null ? Projection.ToInterface(Grid.CentreOf(gridX, gridY), uiCamera) : default;

    public int PosToKey(int x, int y) => new Cell(x, y).ObjectKey;

    public Fight2MapInfo? GetMapInfo() => mapInfo;

    public int GetMapWidth() => mapInfo?.width ?? 0;

    public int GetMapHeight() => mapInfo?.height ?? 0;

    public int GetTileWidth() => mapInfo?.tileWidth ?? 0;

    public int GetTileHeight() => mapInfo?.tileHeight ?? 0;

    public float GetScaleGridWidth() => Grid.Width;

    public float GetScaleGridHeight() => Grid.Height;

    public Transform? GetLayerParent() => layerParent;

    public Transform? GetTilePoolParent() => tilePool;

    public SpriteRenderer GetSprite() => TileSprites.Take(tilePool);

    public void ReleaseSprite(GameObject obj) => TileSprites.GiveBack(obj, tilePool);

    public void ChangeSelectSprite(string spriteName)
    {
        if (selectTrans?.GameObject.GetComponent<SpriteRenderer>() is { } marker)
            BuildMapTool.LoadCity(spriteName, marker);
    }

    // the camera reads drags by itself
    public void OnPointerDragBegin(Vector3 position) { }

    public void OnPointerDrag(Vector3 position) { }

    public void OnPointerDragEnd(Vector3 position) { }

    /// <summary>Reports a tap on an object or on a cell to the scripts. Cells outside the map are reported too.</summary>
    public void OnPointerClick(Vector3 position, List<HitResult> hits)
    {
        if (clickObjectCallback != null && hits.FindIndex(hit => f2CameraCtrl?.LetsThrough(hit) != true) is >= 0 and var tapped)
        {
            clickObjectCallback.Invoke(hits[tapped].GameObject);
            return;
        }
        Projection.TryPointUnder(position.AsVector2(), out var point);
        var cell = Grid.CellAt(point);
        var half = Grid.Halves.CellAt(point);
        clickCallback?.Call(cell.X, cell.Y, half.X, half.Y, landingCells.Contains(cell), point.X, point.Y);
    }

    protected override void OnCreated()
    {
        battleManager = GetComponent<F2BattleManager>();
        BuildingRoot = battleManager?.BuildingRoot ?? BuildingRoot;
        CreateRoot();
    }

    protected override void OnDestroyed()
    {
        Release();
        EndFlash();
        // a scene that is left before its map was loaded has no battle whose end would remove the root
        if (mapInfo == null)
            OnDestory();
    }

    void CreateRoot()
    {
        battle2Root = new GameObject("Fight2Root");
        GameObject.DontDestroyOnLoad(battle2Root);
    }

    static void Split(Vector2 point, out float x, out float y)
    {
        x = point.X;
        y = point.Y;
    }
}
