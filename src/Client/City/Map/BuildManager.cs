using System.Runtime.CompilerServices;
using BUILD;
using kq.city;

/// <summary>
/// What stands on which cell of the city, and how large each kind of building is. Positions are cells; those outside the loaded map cannot
/// be claimed. Scripts can replace each operation that carries a rule of play. The table outlives the city's scene. Main thread.
/// </summary>
[LuaVisible]
public class BuildManager
{
    /// <summary>The side, in cells, of a kind that the building definitions do not know.</summary>
    const int DefaultSide = 3;

    /// <summary>The greatest side that a building definition may give: no map has room for more.</summary>
    const int GreatestSide = 300;

    public static BuildManager Instance { get; private set; } = new();

    public Camera? sCamera;
    public float scaleGridWidth = 100;
    public float scaleGridHeight = 100;
    public LayerComponent? gridLayer;

    /// <summary>The city map; equals null while there is none.</summary>
    public BuildMapManager? mapManager;
    public BuildingRecallManager? buildingManager;

    BuildManager_LuaScript? luaScript;

    /// <summary>The placed buildings by occupancy key. All cells of a building share one record.</summary>
    readonly Dictionary<int, BuildingInfo> gridsToGID = [];
    readonly Dictionary<int, Vector2> GIDAndBaseGridDic = [];

    // temporary claims: of the building being placed, of the selected one's own place, and of the one that a swap would move there
    readonly OrderedDictionary<int, BuildingInfo> newBuildingTempGrids = [];
    readonly OrderedDictionary<int, BuildingInfo> selectBuildingTempGrids = [];
    readonly OrderedDictionary<int, BuildingInfo> tempBuildingTempGrids = [];

    /// <summary>The ids of trees, by their base cell.</summary>
    readonly Dictionary<int, int> treeToRemoveGrids = [];

    /// <summary>The base cells of trees, by each cell that they cover.</summary>
    readonly Dictionary<int, Vector2> treeOccupyGrids = [];

    /// <summary>Sides of footprints and of drag handles, by kind.</summary>
    readonly Dictionary<int, int> bld = [];
    readonly Dictionary<int, int> bldSearch = [];

    DiamondGrid Grid => new(scaleGridWidth, scaleGridHeight);

    public void SetLuaScript(BuildManager_LuaScript? table) => luaScript = table;

    /// <summary>The side of a kind's square footprint, in cells.</summary>
    public int buildingGridSearchNum(int id) => SideOf(id, luaScript?.buildingGridSearchNum, bld, row => row.length);

    /// <summary>The side of the square by which a building of that kind can be dragged.</summary>
    public int buildingDragSearchNum(int id) => SideOf(id, luaScript?.buildingDragSearchNum, bldSearch, row => row.draggable);

    public int vtk(int x, int y) => new Cell(x, y).OccupancyKey;

    public int vtk(Vector2 position) => vtk((int)position.X, (int)position.Y);

    public void GridToWorldPos(int gridX, int gridY, out float worldX, out float worldY)
    {
        var centre = Grid.CentreOf(gridX, gridY);
        worldX = centre.X;
        worldY = centre.Y;
    }

    public void WorldToGridPos(float worldX, float worldY, out int gridX, out int gridY) =>
        (gridX, gridY) = Grid.CellAt(new(worldX, worldY));

    public Vector2 GetBuildingCenterPos(int x, int y, int len) =>
        luaScript?.GetBuildingCenterPos is { IsSet: true } instead ? instead.Ask<Vector2>([x, y, len]) : Grid.CentreOfFootprint(x, y, len);

    /// <summary>A free place for a new building of that kind, near the middle of the screen.</summary>
    public Vector2 getInitBuilingLoc(int id)
    {
        if (luaScript?.getInitBuilingLoc is { IsSet: true } instead)
            return instead.Ask<Vector2>([id]);
        var point = Vector2.Zero;
        if (sCamera != null && Physics.Raycast(sCamera.ScreenToRay(new(Screen.Width / 2, Screen.Height / 2)), out var hit))
            point = hit.Point.AsVector2();
        var (x, y) = Grid.CellAt(point);
        return searchForAvailableGrid(x, y, buildingGridSearchNum(id));
    }

    /// <summary>
    /// Searches square rings around a cell for a base where a footprint of side n fits. Returns that cell when there is none.
    /// </summary>
    public Vector2 searchForAvailableGrid(int gridX, int gridY, int n)
    {
        if (luaScript?.searchForAvailableGrid is { IsSet: true } instead)
            return instead.Ask<Vector2>([gridX, gridY, n]);
        int rings = mapManager != null ? mapManager.newSearchRange : 0;
        for (int ring = 0; ring < rings; ring++)
        for (int dx = -ring; dx <= ring; dx++)
        {
            // in the columns between a ring's sides, only the two end cells belong to the ring
            int step = Math.Abs(dx) == ring ? 1 : 2 * ring;
            for (int dy = -ring; dy <= ring; dy += step)
                if (IsFreePlace(gridX + dx, gridY + dy, n))
                    return new(gridX + dx, gridY + dy);
        }
        return new(gridX, gridY);
    }

    /// <summary>Whether no building and no tree holds a cell of the square of side num.</summary>
    /// <param name="isNew">The selected building's own place counts as taken.</param>
    /// <param name="isTemp">
    /// The swap that is offered counts as done: the displaced building holds its new cells instead of its old ones.
    /// </param>
    public bool isGridAvailable(Vector2 position, int num, bool isNew, bool isTemp)
    {
        if (luaScript?.isGridAvailable is { IsSet: true } instead)
            return instead.Ask<bool>([position, num, isNew, isTemp]);
        int displaced =
            isTemp && tempBuildingTempGrids.Count > 0 ? tempBuildingTempGrids.GetAt(tempBuildingTempGrids.Count - 1).Value.gid : 0;
        for (int i = 0; i < num; i++)
        for (int j = 0; j < num; j++)
        {
            var cell = position + new Vector2(i, j);
            if ((isNew && gridToBuildingGidForNew(cell) != 0) || (isTemp && gridToBuildingGidForTemp(cell) != 0))
                return false;
            int gid = gridToBuildingGID(cell);
            if ((gid != 0 && gid != displaced) || treeOccupyGrids.ContainsKey(vtk(cell)))
                return false;
        }
        return true;
    }

    /// <summary>Returns the gid of the building on a cell, or 0. The building being placed comes before all others.</summary>
    public int gridToBuildingGID(Vector2 position) =>
        luaScript?.gridToBuildingGID is { IsSet: true } instead
            ? instead.Ask<int>([position])
            : (ClaimOn(newBuildingTempGrids, position) ?? PlacedOn(position))?.gid ?? 0;

    /// <summary>Returns the gid of the selected building when the cell belongs to that building's own place, else 0.</summary>
    public int gridToBuildingGidForNew(Vector2 position) =>
        luaScript?.gridToBuildingGidForNew is { IsSet: true } instead
            ? instead.Ask<int>([position])
            : ClaimOn(selectBuildingTempGrids, position)?.gid ?? 0;

    /// <summary>Returns the gid of the building that a swap would move onto the cell, or 0.</summary>
    [LuaHidden]
    public int gridToBuildingGidForTemp(Vector2 position) =>
        luaScript?.gridToBuildingGidForTemp is { IsSet: true } instead
            ? instead.Ask<int>([position])
            : ClaimOn(tempBuildingTempGrids, position)?.gid ?? 0;

    /// <summary>The kind of the placed building on a cell.</summary>
    public int gridToBuildingID(Vector2 position) =>
        luaScript?.gridToBuildingID is { IsSet: true } instead ? instead.Ask<int>([position]) : PlacedOn(position)?.id ?? 0;

    public int gridToTreeId(Vector2 position)
    {
        if (luaScript?.gridToTreeId is { IsSet: true } instead)
            return instead.Ask<int>([position]);
        return treeOccupyGrids.TryGetValue(vtk(position), out var treeBase) ? treeToRemoveGrids.GetValueOrDefault(vtk(treeBase)) : 0;
    }

    /// <summary>Returns the base cell of the tree that covers a cell; (0, 0) when there is none.</summary>
    public Vector2 gridToTreeBaseGrid(Vector2 position) =>
        luaScript?.gridToTreeBaseGrid is { IsSet: true } instead
            ? instead.Ask<Vector2>([position])
            : treeOccupyGrids.GetValueOrDefault(vtk(position));

    /// <summary>Returns a building's base cell; (0, 0) for a building that is not placed.</summary>
    public Vector2 getBuildingBasePos(int gid) => BaseOf(gid, luaScript?.getBuildingBasePos);

    public Vector2 GetBaseGridByGid(int gid) => BaseOf(gid, luaScript?.GetBaseGridByGid);

    /// <summary>
    /// Places a building, and clears whatever building holds its new base cell. Cells that it held elsewhere stay claimed: a move is
    /// <see cref="RemoveGridAndGid"/> first.
    /// </summary>
    public void AddGridAndGid(Vector2 position, int gid, int id)
    {
        if (luaScript?.AddGridAndGid is { IsSet: true } instead)
        {
            instead.Invoke(position, gid, id);
            return;
        }
        if (!IsOnMap((int)position.X, (int)position.Y))
            return;
        GIDAndBaseGridDic[gid] = position;
        RemoveBuilding(gid);
        var building = new BuildingInfo { gid = gid, id = id };
        foreach (int key in KeysOfSquare(position, buildingGridSearchNum(id)))
        {
            building.maps.Add(key);
            gridsToGID[key] = building;
        }
    }

    /// <summary>Frees the footprint of that kind at a base cell, and forgets the building's base.</summary>
    public void RemoveGridAndGid(Vector2 position, int gid, int id)
    {
        if (luaScript?.RemoveGridAndGid is { IsSet: true } instead)
        {
            instead.Invoke(position, gid, id);
            return;
        }
        if (PlacedOn(position) != null)
            foreach (int key in KeysOfSquare(position, buildingGridSearchNum(id)))
                gridsToGID.Remove(key);
        GIDAndBaseGridDic.Remove(gid);
    }

    /// <summary>Frees the cells of whatever stands on the building's base cell. The base stays known.</summary>
    public void RemoveBuilding(int gid)
    {
        if (luaScript?.RemoveBuilding is { IsSet: true } instead)
        {
            instead.Invoke(gid);
            return;
        }
        if (!GIDAndBaseGridDic.TryGetValue(gid, out var position) || PlacedOn(position) is not { } building)
            return;
        foreach (int key in building.maps)
            gridsToGID.Remove(key);
        building.maps.Clear();
    }

    /// <summary>Claims the cells of a tree. A base cell keeps the id of its first tree.</summary>
    public void AddTree(Vector2 position, int id, int length)
    {
        if (luaScript?.AddTree is { IsSet: true } instead)
        {
            instead.Invoke(position, id, length);
            return;
        }
        if (!IsOnMap((int)position.X, (int)position.Y))
            return;
        treeToRemoveGrids.TryAdd(vtk(position), id);
        foreach (int key in KeysOfSquare(position, length))
            treeOccupyGrids[key] = position;
    }

    public void RemoveTree(Vector2 position)
    {
        if (luaScript?.RemoveTree is { IsSet: true } instead)
        {
            instead.Invoke(position);
            return;
        }
        treeToRemoveGrids.Remove(vtk(position));
        foreach (var (key, treeBase) in treeOccupyGrids)
            if (treeBase == position)
                treeOccupyGrids.Remove(key);
    }

    public void AddNewGidTemp(Vector2 position, int gid, int id) =>
        Claim(newBuildingTempGrids, luaScript?.AddNewGidTemp, position, gid, id);

    public void AddSelectGidTemp(Vector2 position, int gid, int id) =>
        Claim(selectBuildingTempGrids, luaScript?.AddSelectGidTemp, position, gid, id);

    public void AddTempGidTemp(Vector2 position, int gid, int id) =>
        Claim(tempBuildingTempGrids, luaScript?.AddTempGidTemp, position, gid, id);

    public void RemoveNewGidTemp() => Empty(newBuildingTempGrids, luaScript?.RemoveNewGidTemp);

    public void RemoveSelectGidTemp() => Empty(selectBuildingTempGrids, luaScript?.RemoveSelectGidTemp);

    public void RemoveTempGidTemp() => Empty(tempBuildingTempGrids, luaScript?.RemoveTempGidTemp);

    /// <summary>Tears the city down: releases the map and frees every cell.</summary>
    public void Clear()
    {
        if (luaScript?.Clear is { IsSet: true } instead)
        {
            instead.Invoke();
            return;
        }
        if (mapManager != null)
            mapManager.Release();
        RemoveNewGidTemp();
        RemoveSelectGidTemp();
        RemoveTempGidTemp();
        gridsToGID.Clear();
        GIDAndBaseGridDic.Clear();
        treeToRemoveGrids.Clear();
        treeOccupyGrids.Clear();
        BuildingRecallManager.Instance?.Clear();
    }

    /// <summary>Replaces the instance for a restart: the next run has other scripts, and may have other tables.</summary>
    internal static void Reset() => Instance = new();

    /// <summary>
    /// Whether a footprint fits. Script overrides are asked only about buildable ground, and first about the footprint with a margin.
    /// </summary>
    bool IsFreePlace(int x, int y, int n)
    {
        // without overrides, test the claims first, since most places of a crowded city are taken; the margin cannot change the result
        if (luaScript == null)
            return IsUnclaimed(x, y, n) && IsBuildable(x, y, n);
        return IsBuildable(x, y, n) && (IsUnclaimed(x - 1, y - 1, n + 2) || IsUnclaimed(x, y, n));
    }

    bool IsUnclaimed(int x, int y, int n) => isGridAvailable(new(x, y), n, isNew: true, isTemp: false);

    bool IsBuildable(int x, int y, int n) => IsOpenGrid(x, y, n) && IsLayerGridAvailable(x, y, n);

    bool IsOpenGrid(int gridX, int gridY, int n) => new Cell(gridX, gridY).AllOfSquare(n, mapManager!.isOpen);

    /// <summary>Whether a square is buildable. A map without a layer of buildable cells may be built on anywhere.</summary>
    bool IsLayerGridAvailable(int gridX, int gridY, int n) =>
        gridLayer == null || new Cell(gridX, gridY).AllOfSquare(n, gridLayer.getGridIsAvailable);

    /// <summary>
    /// Whether a cell lies on the map. Before a map is loaded every cell does, because scripts may fill the table that early.
    /// </summary>
    bool IsOnMap(int x, int y) => mapManager == null || mapManager.GetMapInfo() is not { } map || map.Contains(x, y);

    IEnumerable<int> KeysOfSquare(Vector2 position, int side)
    {
        for (int x = (int)position.X; x < (int)position.X + side; x++)
        for (int y = (int)position.Y; y < (int)position.Y + side; y++)
            if (IsOnMap(x, y))
                yield return vtk(x, y);
    }

    BuildingInfo? PlacedOn(Vector2 position) => gridsToGID.TryGetValue(vtk(position), out var building) ? building : null;

    BuildingInfo? ClaimOn(OrderedDictionary<int, BuildingInfo> claims, Vector2 position) =>
        claims.Count > 0 && claims.TryGetValue(vtk(position), out var building) ? building : null;

    Vector2 BaseOf(int gid, LuaFunctionRef? instead, [CallerMemberName] string name = "") =>
        instead is { IsSet: true } ? instead.Ask<Vector2>([gid], name) : GIDAndBaseGridDic.GetValueOrDefault(gid);

    void Claim(OrderedDictionary<int, BuildingInfo> claims, LuaFunctionRef? instead, Vector2 position, int gid, int id)
    {
        if (instead is { IsSet: true })
            instead.Invoke(position, gid, id);
        else
            foreach (int key in KeysOfSquare(position, buildingGridSearchNum(id)))
                claims[key] = new BuildingInfo { gid = gid, id = id };
    }

    static void Empty(OrderedDictionary<int, BuildingInfo> claims, LuaFunctionRef? instead)
    {
        if (instead is { IsSet: true })
            instead.Invoke();
        else
            claims.Clear();
    }

    static int SideOf(
        int id,
        LuaFunctionRef? instead,
        Dictionary<int, int> known,
        Func<BuildingDefinitionConfig, int> column,
        [CallerMemberName] string name = ""
    )
    {
        if (instead is { IsSet: true })
            return instead.Ask<int>([id], name);
        if (!known.TryGetValue(id, out int side))
            known[id] = side = ConfigAsset.Instance.GetById<BuildingDefinitionConfig>(id) is { } row
                ? Bounded(id, column(row))
                : DefaultSide;
        return side;
    }

    static int Bounded(int id, int side)
    {
        if (side is >= 0 and <= GreatestSide)
            return side;
        LoggerHelper.Error($"BuildingDefinitionConfig {id}: no building has {side} cells a side; it gets {DefaultSide}");
        return DefaultSide;
    }
}
