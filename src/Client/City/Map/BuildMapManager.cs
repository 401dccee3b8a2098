using BUILD;
using kq.city;

/// <summary>The player's city as a diamond tile map: its layers, its open area and its objects. Scripts set it up and drive it.</summary>
[LuaVisible, Authored]
public partial class BuildMapManager : Component, ITileMap, IMapPointerReceiver
{
    /// <summary>A cell coordinate that names no cell.</summary>
    [LuaHidden]
    public const int NoCell = -1;

    /// <summary>The gid of the building that is being placed.</summary>
    [LuaHidden]
    public const int NewBuildingGid = 666666;

    /// <summary>The name by which taps and drags know the map's own collider among all that lies under the pointer.</summary>
    internal const string ContentName = "BuildMapContent(Clone)";

    /// <summary>Pixels per map unit.</summary>
    public float spriteScale = 100;
    public Transform root;
    public Transform selectTrans;
    public Transform tempTrans;
    public Camera sCamera;
    public loadmap? loadmap;
    public Transform? layerParent;
    public Transform? tilePool;
    public string markLayerName = "";
    public string gridsLayerName = "";
    public string gridsRedLayerName = "";
    public Transform? UnderTrans;
    public Material? treeMat;

    // sorting orders, and their steps from cell to cell
    public int BuildingUnderOrder = 30;
    public int BuildingShadowOrder = 50;
    public int BuildingOrder = 101;
    public int BuildingIconOrder = 420;
    public int BulletOrder = 500;
    public int TreeOrder = 101;
    public int orderYScale = 4;
    public int orderXScale = 3;

    // margins within which a point counts as out of view
    public float minXView = 3.5f;
    public float minYView = 3.5f;
    public float yViewCorrect = 0.5f;

    public Vector2 noDrag = new(3, 3);
    public SpriteRenderer?[] openSR = [];
    public SpriteRenderer?[] openflickerSR = [];
    public float openFadeTime = 1;

    /// <summary>Milliseconds that a dragged building must rest over another before they swap.</summary>
    public uint delayToPush = 500;
    public Transform BuildingRoot;
    public int baseLevel = 1;
    public int newSearchRange = 15;
    public string[] unloadLayers = [];
    public float conTime = 0.1f;
    public int buildingBottomLayerIndex = -1;
    public int buildingRedLayerIndex = -1;
    public int buildingLayerIndex;
    public int Landing_Area_Max_Count = 10;
    public CameraEffectBase_SG? camEffect;
    public float MinBrightness = 0.3f;
    public float ColorChangeTime = 0.8f;
    public bool selectroot_activeenable = true;

    [Authored]
    public ICityFight? battleManager;

    public List<LayerComponent> layerComponents = [];
    public Dictionary<string, LayerInfo> layerInfoDic = [];
    public List<uint> markNumsArr = [];
    public int markLayerIndexInComponents;

    static GameObject? buildRoot;

    BuildMapInfo? mapInfo;
    Camera? uiCamera;

    /// <summary>The controller of the map's camera; null for a map that is a root of its scene.</summary>
    BuildCameraCtrl? buildCameraCtrl;

    /// <summary>The culling mask of the camera while the scene is shown.</summary>
    int maskid;

    /// <summary>An object for scripts that survives scene loads. All visits share it.</summary>
    public GameObject? getBuildRoot => buildRoot;

    /// <summary>The cell geometry of the loaded map.</summary>
    [LuaHidden]
    public DiamondGrid Grid { get; private set; }

    float ITileMap.SpriteScale => spriteScale;

    static BuildManager Occupancy => BuildManager.Instance;

    MapProjection Projection => new(sCamera, root);

    /// <summary>Loads the map and builds its layers. Once it is loaded, further calls only set the level.</summary>
    public void Init(string mapName, int baseLv)
    {
        baseLevel = baseLv;
        if (mapInfo == null && BuildMapTool.LoadMap(mapName) is { } map)
            SetUp(map);
    }

    /// <summary>Ends selection, timers, script functions and subscriptions. The map, its layers and its open area stay.</summary>
    public void Release()
    {
        WithdrawSwap();
        if (selectBuildingGID != 0)
            BuildBuildingUtil.ResetMatProperty(selectBuildingGID);
        ClearLastValues();
        ClearTempInfo();
        ClearAllTrees();
        Disconnect();
    }

    public Transform? GetLayerParent() => layerParent;

    public Transform? GetTilePoolParent() => tilePool;

    public SpriteRenderer GetSprite() => TileSprites.Take(tilePool);

    public void ReleaseSprite(GameObject obj) => TileSprites.GiveBack(obj, tilePool);

    public float GetScaleGridWidth() => Grid.Width;

    public float GetScaleGridHeight() => Grid.Height;

    public void GridToWorldPos(int gridX, int gridY, out float worldX, out float worldY)
    {
        var centre = Grid.CentreOf(gridX, gridY);
        worldX = centre.X;
        worldY = centre.Y;
    }

    public void WorldToGridPos(float worldX, float worldY, out int gridX, out int gridY) =>
        (gridX, gridY) = Grid.CellAt(new(worldX, worldY));

    public Vector2 GetBuildingCenterPos(int x, int y, int len) => Grid.CentreOfFootprint(x, y, len);

    public void KeyToPos(int key, out int x, out int y) => (x, y) = Cell.OfObjectKey(key);

    internal int PosToKey(int x, int y) => new Cell(x, y).ObjectKey;

    /// <summary>Finds the cell under a screen point; off the map's collider, the cell at the world's origin.</summary>
    public void ScreenPosToGridPos(Vector3 screenPos, out int x, out int y) => (x, y) = CellUnder(screenPos);

    /// <summary>The point of the interface camera's world that lies over a cell's centre.</summary>
    public Vector3 GridToUiPos(int gridX, int gridY) =>
        uiCamera != null ? Projection.ToInterface(Grid.CentreOf(gridX, gridY), uiCamera) : default;

    /// <summary>The point of the interface's root rectangle that lies over a world point.</summary>
    public Vector2 PosToUIPos(Vector3 pos)
    {
        if (UGUIUtil.uiroot == null)
            return default;
        UGUIUtil.uiroot.ScreenPointToLocal(sCamera.WorldToScreen(pos).AsVector2(), UICamera.Instance?.cam, out var local);
        return local;
    }

    public BuildMapInfo? GetMapInfo() => mapInfo;

    public int GetMapWidth() => mapInfo?.width ?? 0;

    public int GetMapHeight() => mapInfo?.height ?? 0;

    public int GetTileWidth() => mapInfo?.tileWidth ?? 0;

    public int GetTileHeight() => mapInfo?.tileHeight ?? 0;

    public BuildCameraCtrl? GetBuildCameraCtrl() => buildCameraCtrl;

    /// <summary>Returns the first tile id of a layer's tileset; -1 when there is no such layer.</summary>
    public int GetFirstGid(string layerName) => layerInfoDic.GetValueOrDefault(layerName)?.tilesetInfo.firstGid ?? -1;

    /// <summary>Returns a cell's value in a layer; -1 when there is no such layer or cell.</summary>
    public int GetTileValue(int gridX, int gridY, string layerName) =>
        IsOnMap(gridX, gridY) && layerInfoDic.TryGetValue(layerName, out var layer) ? layer.CellAt(gridX, gridY) : -1;

    /// <summary>Stops drawing the scene, as under a panel that fills the screen.</summary>
    public void hide()
    {
        sCamera.CullingMask = 0;
        camEffect?.run = false;
    }

    public void show() => sCamera.CullingMask = maskid;

    /// <summary>Fades the scene out.</summary>
    public void showEffect_Alpha0(float seconds) => camEffect?.FadeOut(seconds);

    /// <summary>Fades the scene in.</summary>
    public void showEffect_Alpha1(float seconds) => camEffect?.FadeIn(seconds);

    // scripts still call the next two methods
    public void LandingAreaChangeFlash() { }

    public void OnDestroyRoot() { }

    internal static void Reset()
    {
        Destroy(buildRoot);
        buildRoot = null;
    }

    protected override void OnCreated()
    {
        if (buildRoot != null)
            return;
        buildRoot = new GameObject("buildRoot");
        GameObject.DontDestroyOnLoad(buildRoot);
    }

    /// <summary>Only disconnects the map: the occupancy table and the building views may belong to the next city by now.</summary>
    protected override void OnDestroyed() => Disconnect();

    void SetUp(BuildMapInfo map)
    {
        mapInfo = map;
        openArray = new int[map.width, map.height];
        Grid = DiamondGrid.Of(map, spriteScale);
        LinkNeighbours();
        layerComponents = [];
        layerInfoDic = [];
        if (luaScript?.OnInit_LayComponents is { IsSet: true } instead)
            instead.Invoke();
        else
            BuildLayers(map);
        maskid = sCamera != null ? sCamera.CullingMask : 0;
        Messenger.AddListener(UIEventType.HIDE_CUR_SCEEN, hide);
        Messenger.AddListener(UIEventType.SHOW_CUR_SCEEN, show);
        Messenger.AddListener<float>(UIEventType.SHOW_CUR_SCEEN_EFFECT, showEffect_Alpha1);
        Messenger.AddListener<float>(UIEventType.HIDE_CUR_SCEEN_EFFECT, showEffect_Alpha0);
    }

    void LinkNeighbours()
    {
        battleManager?.BecomeCurrent();
        if (sCamera != null)
            Occupancy.sCamera = sCamera;
        Occupancy.scaleGridWidth = Grid.Width;
        Occupancy.scaleGridHeight = Grid.Height;
        Occupancy.mapManager = this;
        BuildBuildingUtil.mapManager = this;
        BuildBuildingUtil.SetColorChangeTime(ColorChangeTime);
        BuildBuildingUtil.SetMinBrightness(MinBrightness);
        uiCamera = GameObjectUtil.getUiCamera();
        SceneCameras.Enter(SceneKind.Town, sCamera);
        if (Transform.Parent == null)
            return;
        buildCameraCtrl = sCamera?.GetComponent<BuildCameraCtrl>();
        buildCameraCtrl?.mapManager = this;
        GetComponent<BuildMapDragger>()?.mapManager = this;
    }

    /// <summary>
    /// Ends timers and subscriptions and releases the callbacks, so that nothing calls the map and the map calls no script.
    /// </summary>
    void Disconnect()
    {
        Titles.Clear();
        TimerManager2.DelTimer(SwapTest);
        ReleaseScriptFunctions();
        Messenger.RemoveListener(UIEventType.HIDE_CUR_SCEEN, hide);
        Messenger.RemoveListener(UIEventType.SHOW_CUR_SCEEN, show);
        Messenger.RemoveListener<float>(UIEventType.SHOW_CUR_SCEEN_EFFECT, showEffect_Alpha1);
        Messenger.RemoveListener<float>(UIEventType.HIDE_CUR_SCEEN_EFFECT, showEffect_Alpha0);
    }

    bool IsOnMap(int x, int y) => mapInfo != null && mapInfo.Contains(x, y);

    Cell CellUnder(Vector3 screenPos)
    {
        Projection.TryPointUnder(screenPos.AsVector2(), out var point);
        return Grid.CellAt(point);
    }
}
