using BUILD;
using kq.city;

/// <summary>What stands on which cell of the city, and how large each kind of building is. It outlives the city's scene. Main thread.</summary>
[LuaVisible]
public class BuildManager
{
    /// <summary>Of a kind that the building definitions do not know.</summary>
    const int DefaultSide = 3;

    public static BuildManager Instance { get; private set; } = new();

    public Camera? sCamera;
    public float scaleGridWidth = 100;
    public float scaleGridHeight = 100;
    public LayerComponent? gridLayer;

    /// <summary>Equals null while there is no city map.</summary>
    public BuildMapManager? mapManager;
    public BuildingRecallManager? buildingManager;

    BuildManager_LuaScript? luaScript;

    /// <summary>Sides of footprints and of drag handles, by kind.</summary>
    readonly Dictionary<int, int> bld = [];
    readonly Dictionary<int, int> bldSearch = [];

    public void SetLuaScript(BuildManager_LuaScript? table) => luaScript = table;

    /// <summary>The side of a kind's square footprint, in cells.</summary>
    public int buildingGridSearchNum(int id) => SideOf(id, luaScript?.buildingGridSearchNum, bld, row => row.length);

    /// <summary>The side of the square by which a building of that kind can be dragged.</summary>
    public int buildingDragSearchNum(int id) => SideOf(id, luaScript?.buildingDragSearchNum, bldSearch, row => row.draggable);

    public int vtk(int x, int y) => new Cell(x, y).OccupancyKey;

    public int vtk(Vector2 position) => vtk((int)position.X, (int)position.Y);

    public void GridToWorldPos(int gridX, int gridY, out float worldX, out float worldY)
    {
        NotBuilt.Log();
        worldX = worldY = 0;
    }

    public void WorldToGridPos(float worldX, float worldY, out int gridX, out int gridY)
    {
        NotBuilt.Log();
        gridX = gridY = 0;
    }

    public Vector2 GetBuildingCenterPos(int x, int y, int len) => NotBuilt.Answer<Vector2>();

    public Vector2 getInitBuilingLoc(int id) => NotBuilt.Answer<Vector2>();

    public Vector2 searchForAvailableGrid(int gridX, int gridY, int n) => NotBuilt.Answer<Vector2>();

    public bool isGridAvailable(Vector2 position, int num, bool isNew, bool isTemp) => NotBuilt.Answer<bool>();

    public int gridToBuildingGID(Vector2 position) => NotBuilt.Answer<int>();

    public int gridToBuildingGidForNew(Vector2 position) => NotBuilt.Answer<int>();

    public int gridToBuildingID(Vector2 position) => NotBuilt.Answer<int>();

    public int gridToTreeId(Vector2 position) => NotBuilt.Answer<int>();

    public Vector2 gridToTreeBaseGrid(Vector2 position) => NotBuilt.Answer<Vector2>();

    public Vector2 getBuildingBasePos(int gid) => NotBuilt.Answer<Vector2>();

    public Vector2 GetBaseGridByGid(int gid) => NotBuilt.Answer<Vector2>();

    public void AddGridAndGid(Vector2 position, int gid, int id) => NotBuilt.Log();

    public void RemoveGridAndGid(Vector2 position, int gid, int id) => NotBuilt.Log();

    public void RemoveBuilding(int gid) => NotBuilt.Log();

    public void AddTree(Vector2 position, int id, int length) => NotBuilt.Log();

    public void RemoveTree(Vector2 position) => NotBuilt.Log();

    public void AddNewGidTemp(Vector2 position, int gid, int id) => NotBuilt.Log();

    public void AddSelectGidTemp(Vector2 position, int gid, int id) => NotBuilt.Log();

    public void AddTempGidTemp(Vector2 position, int gid, int id) => NotBuilt.Log();

    public void RemoveNewGidTemp() => NotBuilt.Log();

    public void RemoveSelectGidTemp() => NotBuilt.Log();

    public void RemoveTempGidTemp() => NotBuilt.Log();

    public void Clear() => NotBuilt.Log();

    /// <summary>The next run may have other tables and has other scripts.</summary>
    internal static void Reset() => Instance = new();

    static int SideOf(int id, LuaFunctionRef? instead, Dictionary<int, int> known, Func<BuildingDefinitionConfig, int> column)
    {
        if (instead != null && instead.Begin(out var call))
        {
            call.Add(id);
            return call.Run<int>();
        }
        if (!known.TryGetValue(id, out int side))
            known[id] = side = ConfigAsset.Instance.GetById<BuildingDefinitionConfig>(id) is { } row ? column(row) : DefaultSide;
        return side;
    }
}
