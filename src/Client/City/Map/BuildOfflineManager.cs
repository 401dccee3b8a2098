using BUILD;
using kq.city;

/// <summary>
/// Tells scripts which cells of the home city are open and buildable while the city is not shown, from its map file alone. The component
/// lives on the application root, and its rule for open cells differs from the city scene's.
/// </summary>
[LuaVisible]
public class BuildOfflineManager : Component
{
    const int WidthWithoutMap = 51;
    const int HeightWithoutMap = 47;

    public static BuildOfflineManager? Instance { get; private set; }

    public int baseLv { get; set; }

    BuildMapInfo? mapInfo;

    /// <summary>The layer whose cells say at which level they open.</summary>
    LayerInfo? markLayerInfo;

    /// <summary>The layer whose non-empty cells may be built on.</summary>
    LayerInfo? gridsLayerInfo;

    /// <summary>The values of the mark layer, ascending.</summary>
    List<uint> markNumsArr = [];

    /// <summary>Loads the map. Returns null when that fails; every cell is closed then.</summary>
    public BuildMapInfo? InitMapInfo(string mapName, string markLayerName, string gridsLayerName, int baseLv)
    {
        mapInfo = BuildMapTool.LoadMap(mapName);
        this.baseLv = baseLv;
        markLayerInfo = mapInfo?.layerInfo.LastOrDefault(layer => layer.name == markLayerName);
        gridsLayerInfo = mapInfo?.layerInfo.LastOrDefault(layer => layer.name == gridsLayerName && layer.name != markLayerName);
        markNumsArr = markLayerInfo?.DistinctValues() ?? [];
        return mapInfo;
    }

    public int MapWidth() => mapInfo?.width ?? WidthWithoutMap;

    public int MapHeight() => mapInfo?.height ?? HeightWithoutMap;

    // the next three methods return comma-separated lists of numbers
    public string getMarkLayerTiles() => string.Join(',', markLayerInfo?.tiles ?? []);

    public string getGridsLayerTiles() => string.Join(',', gridsLayerInfo?.tiles ?? []);

    public string getMarkNumArr() => string.Join(',', markNumsArr);

    /// <summary>Whether the square of that side from that cell is open and buildable.</summary>
    public bool isGridAva(int gridX, int gridY, int searchNum) =>
        isOpen(gridX, gridY, searchNum) && isLayerGridAvailable(gridX, gridY, searchNum);

    public bool isOpen(int gridX, int gridY, int searchNum)
    {
        uint limit = LimitOf(baseLv);
        return new Cell(gridX, gridY).AllOfSquare(searchNum, (x, y) => IsOpenGrid(x, y, limit, markLayerInfo));
    }

    public bool isLayerGridAvailable(int gridX, int gridY, int searchNum) =>
        new Cell(gridX, gridY).AllOfSquare(searchNum, getGridIsAvailable);

    public bool getGridIsAvailable(int gridX, int gridY) => gridsLayerInfo?.CellAt(gridX, gridY) > 0;

    /// <summary>Forgets the map. The list of marks can still be read.</summary>
    public void Clean()
    {
        mapInfo = null;
        markLayerInfo = null;
        gridsLayerInfo = null;
        baseLv = 0;
    }

    internal static void Reset()
    {
        Instance?.Clean();
        Instance = null;
    }

    protected override void OnCreated() => Instance = this;

    /// <summary>The smallest mark that is still closed at a level. The largest mark never opens.</summary>
    uint LimitOf(int level) => OpenLevels.LimitOf(markNumsArr, level);

    static bool IsOpenGrid(int gridX, int gridY, uint limit, LayerInfo? layer) =>
        layer != null && layer.Map.Contains(gridX, gridY) && layer.CellAt(gridX, gridY) < limit;
}
