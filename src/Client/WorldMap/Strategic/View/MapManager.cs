using kq.city;
using SLG;

/// <summary>
/// The strategic world map: a diamond grid of tiles that streams around the view's centre, and on it what the scripts have put
/// there. The camera only moves away and back; <see cref="root"/> scrolls under it. Nothing happens before <see cref="Init"/>.
/// </summary>
[LuaVisible, Authored]
public partial class MapManager : Component
{
    internal const int DefaultCloudOrder = 32760;

    const int KeyStep = 10000;
    const float RayLength = 100;

    /// <summary>The object that scrolls the map: its local position is the negated centre of the view.</summary>
    public Transform root;

    /// <summary>The map's camera, which looks at the plane from negative z; its local z is the zoom.</summary>
    public Camera sCamera;
    public Transform? layerParent;

    /// <summary>The parent of idle pooled objects; it should be inactive.</summary>
    public Transform? poolRoot;
    public CameraEffectBase_SG? camEffect;

    /// <summary>Pixels of the map file per map unit.</summary>
    public float spriteScale = 100;
    public int tilePoolSize = 1500;
    public int titlePoolSize = 500;
    public int marchLinePoolSize = 30;

    static MapManager? unreleased;

    Camera? uiCamera;
    Vector3 sCameraAngel;
    DiamondGrid grid;

    /// <summary>The camera's culling mask at the start.</summary>
    int maskid;

    /// <summary>The current view; set by <see cref="Init"/>, and null once the view is destroyed.</summary>
    public static MapManager? instance { get; private set; }

    bool IsStarted => tilePool != null;

    MapProjection Projection => new(sCamera, root);

    Camera UiCamera => uiCamera ?? throw NotStarted();

    /// <summary>Returns the current view; null before <see cref="Init"/> and after <see cref="Release"/>.</summary>
    public static MapManager? GetIns() => unreleased;

    /// <summary>Loads the map and builds its layers. The first centring places the tiles.</summary>
    /// <param name="mapName">The only piece, unless <see cref="AddMapName"/> has named nine.</param>
    public void Init(string mapName)
    {
        if (IsStarted)
            throw new InvalidOperationException("the world map has been started already; ChangeMap loads another");
        instance = unreleased = this;
        SetMapInfo(mapName);
        if (pieces == null)
        {
            LoggerHelper.Error("mapManager Init mapInfo==null");
            return;
        }
        uiCamera =
            GameObject.Find("CameraUI")?.GetComponent<Camera>() ?? throw new InvalidOperationException("there is no camera \"CameraUI\"");
        sCameraAngel = sCamera.Transform.LocalEulerAngles;
        grid = DiamondGrid.Of(mapInfo, spriteScale);
        ReadOffsets();
        CreatePools();
        Transform.Parent?.GameObject.GetComponent<SlgMapDragger>()?.mapManager = this;

        curMapScaleLevel = defaultMapScale;
        MeasureBlocksAt(defaultMapScale);
        PlaceCamera(defaultMapScale);
        SetMapMoreLevelAndComponent();
        StartSelectPulse();

        maskid = sCamera.CullingMask;
        SceneCameras.Enter(SceneKind.WorldMap, sCamera);
        Messenger.AddListener(UIEventType.HIDE_CUR_SCEEN, hide);
        Messenger.AddListener(UIEventType.SHOW_CUR_SCEEN, show);
        Messenger.AddListener<float>(UIEventType.HIDE_CUR_SCEEN_EFFECT, showEffect_Alpha0);
        Messenger.AddListener<float>(UIEventType.SHOW_CUR_SCEEN_EFFECT, showEffect_Alpha1);
    }

    /// <summary>Stops all motion of the view and lets go of the scripts. Tiles, objects and march lines stay.</summary>
    public void Release()
    {
        ReleaseFunctions();
        StopMarchLineMoveCenter();
        StopMoves();
        StopScriptedZoom();
        postponedCentre = null;
        Messenger.RemoveListener(UIEventType.HIDE_CUR_SCEEN, hide);
        Messenger.RemoveListener(UIEventType.SHOW_CUR_SCEEN, show);
        Messenger.RemoveListener<float>(UIEventType.HIDE_CUR_SCEEN_EFFECT, showEffect_Alpha0);
        Messenger.RemoveListener<float>(UIEventType.SHOW_CUR_SCEEN_EFFECT, showEffect_Alpha1);
        if (ReferenceEquals(unreleased, this))
            unreleased = null;
        Close();
    }

    public void hide() => sCamera.CullingMask = 0;

    public void show() => sCamera.CullingMask = maskid;

    /// <summary>Fades the scene out.</summary>
    public void showEffect_Alpha0(float seconds) => camEffect?.FadeOut(seconds);

    /// <summary>Fades the scene in.</summary>
    public void showEffect_Alpha1(float seconds) => camEffect?.FadeIn(seconds);

    public void GridToWorldPos(int gridX, int gridY, out float worldX, out float worldY)
    {
        var position = PositionOf(gridX, gridY);
        worldX = position.X;
        worldY = position.Y;
    }

    public void WorldToGridPos(float worldX, float worldY, out int gridX, out int gridY) =>
        (gridX, gridY) = grid.CellAt(new(worldX, worldY));

    /// <summary>The point of the interface camera's world that lies over a cell.</summary>
    public Vector3 GridToUiPos(int gridX, int gridY) => Projection.ToInterface(grid.CentreOf(gridX, gridY), UiCamera);

    /// <summary>Returns a cell's key: the one number by which scripts name it.</summary>
    public int PosToKey(int x, int y) => x * KeyStep + y;

    public void KeyToPos(int key, out int x, out int y) => (x, y) = Math.DivRem(key, KeyStep);

    /// <summary>Returns the camera's angles at the start; an object with these angles faces the viewer.</summary>
    public Vector3 GetSCameraAngel() => sCameraAngel;

    public Transform? GetLayerParent() => layerParent;

    public Transform? GetPoolParent() => poolRoot;

    internal static void Reset()
    {
        unreleased?.Release();
        instance = null;
    }

    /// <summary>The centre of a cell in the space of <see cref="root"/>.</summary>
    internal Vector3 PositionOf(int x, int y) => new(grid.CentreOf(x, y), 0);

    protected override void OnUpdate()
    {
        if (postponedCentre is { } centre)
            CentreOn(centre);
    }

    protected override void OnDestroyed()
    {
        Release();
        if (ReferenceEquals(instance, this))
            instance = null;
    }

    static InvalidOperationException NotStarted() => new("the world map has not been started with Init");

    void CreatePools()
    {
        tilePool = new Pool<SpriteRenderer>(tilePoolSize, poolRoot) { OnNew = TileSprites.Create };
        marchLinePool = new Pool<MarchLine>(marchLinePoolSize, poolRoot) { OnNew = OnNewMarchLine };
        titlePool = new Pool2(titlePoolSize, poolRoot);
    }

    bool Raycast(Vector3 screen, int layerMask, out RaycastHit hit) =>
        Physics.Raycast(sCamera.ScreenToRay(screen.AsVector2()), out hit, RayLength, layerMask);
}
