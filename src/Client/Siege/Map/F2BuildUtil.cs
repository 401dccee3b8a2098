using FIGHT2;
using kq.city;

/// <summary>Where buildings and trees stand on the siege map, and so where soldiers may stand. Emptied for each map. Main thread.</summary>
[LuaVisible]
public static class F2BuildUtil
{
    const int Free = 0;

    public static Fight2MapManager? mapManager;

    /// <summary>The layer of the walkable cells; without one, all cells are walkable.</summary>
    public static Fight2LayerComponent? passLayer;

    // the buildings (their gid) and trees (their id) that occupy the map, by the occupancy key of a cell or half cell
    public static readonly Dictionary<int, int> GridToGidDic = [];
    public static readonly Dictionary<int, int> SmallGridToGidDic = [];
    public static readonly Dictionary<int, int> GridToTreeDic = [];

    public static readonly Dictionary<int, F2UnitInfo> GidToInfo = [];

    public static void ClearGridDic()
    {
        GridToGidDic.Clear();
        SmallGridToGidDic.Clear();
        GridToTreeDic.Clear();
        GidToInfo.Clear();
    }

    public static void AddBuilding(int gid, F2UnitInfo? info)
    {
        if (info != null)
            AddGridDic(gid, info);
    }

    /// <summary>
    /// Occupies a building's cells. A record with a 0 for its kind, its sides or either coordinate counts as unfilled and is ignored, so
    /// row 0 and column 0 hold no buildings.
    /// </summary>
    public static void AddGridDic(int gid, F2UnitInfo info)
    {
        var first = new Cell(info.Pos_X, info.Pos_Y);
        if (
            info.isBuilding == 0
            || info.smallLength == 0
            || info.id == 0
            || first.X == 0
            || first.Y == 0
            || string.IsNullOrEmpty(info.offsetStr)
        )
            return;
        Occupy(GridToGidDic, first, info.isBuilding, gid);
        if (info.offsetStr.Split(',') is [var dx, var dy])
            Occupy(SmallGridToGidDic, new Cell((2 * first.X) + int.Parse(dx), (2 * first.Y) + int.Parse(dy)), info.smallLength, gid);
        GidToInfo[gid] = info;
    }

    public static void RemoveBuilding(int gid)
    {
        Vacate(GridToGidDic, gid);
        Vacate(SmallGridToGidDic, gid);
        GidToInfo.Remove(gid);
    }

    public static void AddTree(int gid, int id, int x, int y) => GridToTreeDic[new Cell(x, y).OccupancyKey] = id;

    /// <summary>Whether a soldier may stand on that point of the map; nowhere without a map.</summary>
    public static bool isWorldPosAvailable(float x, float y)
    {
        if (mapManager == null)
            return false;
        var half = mapManager.Grid.Halves.CellAt(new(x, y));
        return isSmallGridAvailable(half.X, half.Y)
            && isLayerGridAvailable(half.X / 2, half.Y / 2)
            && isTreeGridAvailable(half.X / 2, half.Y / 2);
    }

    public static bool isSmallGridAvailable(int x, int y) =>
        !SmallGridToGidDic.TryGetValue(new Cell(x, y).OccupancyKey, out int gid) || gid == Free;

    public static bool isLayerGridAvailable(int x, int y) => passLayer?.getGridIsAvailable(x, y) ?? true;

    public static bool isTreeGridAvailable(int x, int y) => !GridToTreeDic.ContainsKey(new Cell(x, y).OccupancyKey);

    internal static void Reset()
    {
        ClearGridDic();
        mapManager = null;
        passLayer = null;
    }

    static void Occupy(Dictionary<int, int> table, Cell first, int side, int gid)
    {
        for (int i = 0; i < side; i++)
        for (int j = 0; j < side; j++)
            table[new Cell(first.X + i, first.Y + j).OccupancyKey] = gid;
    }

    static void Vacate(Dictionary<int, int> table, int gid)
    {
        foreach (var (key, holder) in table)
            if (holder == gid)
                table[key] = Free;
    }
}
