using kq.game;
using kq.res;

namespace kq.ui.view;

/// <summary>
/// The view of the hexagonal map, which scripts drive. Its camera never moves: the map layer moves under it. This file holds the start,
/// the centre and the pointer.
/// </summary>
[LuaVisible("kq.ui.view.SLGMapLoader")]
public partial class SLGMapLoader : Component
{
    const string MaterialBundle = "mat/slg.vaskel";
    const string MainTexture = "_MainTex";
    const float RayLength = 10_000;

    /// <summary>What the screen shows beyond the first row, so that the figures there are seen up to their heads.</summary>
    const float HeadRoom = 1.8f * ModelScale * Stretch;

    // Sorting orders; the backdrop has 0. With one order for all, meshes would be sorted by their middles, and a near ground block would
    // cover all else.
    const int GroundOrder = 1;
    const int PathGridOrder = 2;
    const int BuildingOrder = 3;
    const int ModelOrder = 4;

    /// <summary>The parent of the title panels, which let the pointer through.</summary>
    [Authored]
    public Transform? titleItems;

    /// <summary>The backdrop, whose texture scrolls with the map.</summary>
    [Authored]
    public GameObject? back;

    [Authored]
    public Camera mapCamera;

    /// <summary>A marker that is put on <see cref="center"/>.</summary>
    [Authored]
    public Transform? cube;

    [Authored]
    public GameObject mapLayer;

    readonly MeshLists lists = new();

    /// <summary>The map's data; null before the start, and for good when loading has failed.</summary>
    HexMapFiles? files;
    Material? backMat;
    (int X, int Y)? curCenter;
    (int X, int Y) logicCenter;

    /// <summary>The last centre cell that was reported to the move callback.</summary>
    (int X, int Y)? prevCenter;
    Vector3 mapCenterPt;
    Vector3 startCenterPt;
    Vector3 startDragPoint;
    LuaFunctionRef? moveCallback;
    LuaFunctionRef? clickCallback;

    /// <summary>The point of the map layer that lay under the middle of the screen at the start.</summary>
    public Vector3 center { get; set; }

    /// <summary>The cell in the middle of the screen.</summary>
    public IntPoint centerPos => new(logicCenter.X, logicCenter.Y);

    Transform trans => mapLayer.Transform;

    /// <summary>
    /// Centres on the cell, wherever it lies, and shows the path grid around it. Before the start the cell is only stored.
    /// </summary>
    public void Init(int x, int y)
    {
        curCenter = (x, y);
        if (files == null)
            return;
        SetCenter(SLGUtil.gridToReal(x, y));
        CreatePathGrid(x, y);
    }

    /// <summary>Centres on the cell, as far as the map's rim allows.</summary>
    public void MoveTo(int x, int y) => MoveCenter(SLGUtil.gridToReal(x, y));

    /// <summary>Sets the callback that gets x and y of each new centre cell.</summary>
    public void SetMoveCallback(LuaFunctionRef? callback) => Held.Replace(ref moveCallback, callback);

    /// <summary>Sets the callback that gets x and y of a clicked cell.</summary>
    public void SetClickCallback(LuaFunctionRef? callback) => Held.Replace(ref clickCallback, callback);

    internal void OnBeginDrag(Vector2 screen)
    {
        startCenterPt = mapCenterPt;
        startDragPoint = PointOn(mapCamera.ScreenToRay(screen), Transform) ?? startDragPoint;
    }

    /// <summary>Moves the map with the pointer. The drag is measured in the view's own space, which centring never moves.</summary>
    internal void OnDrag(Vector2 screen)
    {
        if (PointOn(mapCamera.ScreenToRay(screen), Transform) is { } point)
            MoveCenter(startCenterPt - point + startDragPoint);
    }

    internal void OnPointerClick(Vector2 screen)
    {
        if (PointOn(mapCamera.ScreenToRay(screen), trans) is not { } point)
            return;
        var (x, y) = SLGUtil.realToGrid(point);
        clickCallback.Report(x, y);
    }

    protected override void OnStart()
    {
        backMat = back?.GetComponent<MeshRenderer>()?.SharedMaterial;
        if (PointOn(mapCamera.ViewportToRay(new(0.5f, 0.5f)), trans) is { } middle)
        {
            center = middle;
            cube?.LocalPosition = middle;
        }
        if (Transform.Parent is { } parent)
        {
            var dragger = parent.GameObject.GetOrAdd<MapDragger>();
            dragger.loader = this;
            dragger.back = back;
        }
        if (titleItems != null)
        {
            var group = titleItems.GameObject.GetOrAdd<CanvasGroup>();
            group.BlocksRaycasts = false;
            group.Interactable = false;
        }
        matTemp = LoadMaterial("slg");
        if (!LoadData())
            return;
        CalcRange();
        // a move before the first Init starts from inside the map
        mapCenterPt = SLGUtil.gridToReal(files!.Width / 2, files.Width / 2);
        uiCamea = Camera.All.FirstOrDefault(camera => (camera.CullingMask & (1 << Layers.UI)) != 0);
        if (curCenter is var (x, y))
            Init(x, y);
    }

    protected override void OnUpdate()
    {
        if (buildDirty && files != null)
            GenerateBuilds();
        UpdateTeamMove();
    }

    protected override void OnLateUpdate()
    {
        if (posDirty && files != null)
            PlaceTitles();
    }

    protected override void OnDestroyed()
    {
        TimerManager2.DelTimer(WalkTimer);
        Held.Replace(ref moveCallback, null);
        Held.Replace(ref clickCallback, null);
        Held.Replace(ref sendMoveCallback, null);
        Held.Replace(ref titleCb, null);
        foreach (var thing in AllObjects)
            Dispose(thing);
        foreach (var block in staticObjs.Values)
            block?.Destroy();
        foreach (var own in new EngineObject?[] { matObj, matBuild, buildingMesh, pathMesh, titleRoot?.GameObject })
            Destroy(own);
    }

    static Material? LoadMaterial(string name) => AssetLoader2.Instance?.loadUIObject(MaterialBundle, name, typeof(Material)) as Material;

    /// <summary>Returns the point, in <paramref name="space"/>, where the ray meets the map's plane; null when it misses.</summary>
    static Vector3? PointOn(Ray ray, Transform space) =>
        Physics.Raycast(ray, out var hit, RayLength, 1 << Layers.SlgMap) ? space.InverseTransformPoint(hit.Point) : null;

    bool LoadData()
    {
        files = HexMapFiles.Load();
        if (files?.PathGrid is { } grid)
        {
            finder = new AStarPathFinder();
            finder.fillData(new ByteArray(grid));
            finder.BindHelper(this);
        }
        return files != null;
    }

    /// <summary>Centres on the point, or where the screen ends at the map's rim. Measures anew, since a window may change its shape.</summary>
    void MoveCenter(Vector3 point)
    {
        if (files == null)
            return;
        var middle = OnScreen(0.5f) ?? default;
        var lowerLeft = (OnScreen(0) ?? middle) - middle;
        var upperRight = (OnScreen(1) ?? middle) - middle;
        // a perspective camera shows less of the width below, where the rim must be in sight as well
        float halfWidth = Math.Min(upperRight.X, -lowerLeft.X);
        float lastRow = SLGUtil.gridToReal(0, files.Width - 1).Z;
        // odd rows are shifted to the right
        var columns = AxisBounds.Of(-SLGUtil.unitX / 2, files.Width * SLGUtil.unitX, -halfWidth, halfWidth);
        var rows = AxisBounds.Of(lastRow - SLGUtil.gridRadius, SLGUtil.gridRadius + HeadRoom, lowerLeft.Z, upperRight.Z);
        SetCenter(new(columns.Hold(point.X, mapCenterPt.X), point.Y, rows.Hold(point.Z, mapCenterPt.Z)));

        Vector3? OnScreen(float share) => PointOn(mapCamera.ViewportToRay(new(share)), trans);
    }

    /// <summary>Centres on the point, wherever it lies.</summary>
    void SetCenter(Vector3 pt)
    {
        var cell = logicCenter = SLGUtil.realToGrid(pt);
        mapCenterPt = pt;
        if (moveCallback != null && prevCenter != cell)
        {
            prevCenter = cell;
            moveCallback.Report(cell.X, cell.Y);
        }

        // the callback may have centred anew, so the code below reads the fields and not the parameters
        prevCenter ??= logicCenter;
        UpdateBlocks();
        trans.LocalPosition = new Vector3(center.X - mapCenterPt.X, 0.1f, center.Z - mapCenterPt.Z);
        ScrollBackdrop();
        posDirty = true;
    }

    void ScrollBackdrop()
    {
        if (backMat == null)
            return;
        var turns =
            backMat.GetTextureScale(MainTexture) * (new Vector2(mapCenterPt.X, mapCenterPt.Z) / SLGUtil.backWidth - new Vector2(0.5f));
        backMat.SetTextureOffset(MainTexture, new(turns.X - MathF.Floor(turns.X), turns.Y - MathF.Floor(turns.Y)));
    }
}
