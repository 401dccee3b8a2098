using Common;

namespace kq.bigmap;

/// <summary>The description of the campaign map that the scripts have handed over last. It outlives the scene.</summary>
[LuaVisible]
public class BigMapData
{
    static BigMapData? instance;

    public static BigMapData Instance => instance ??= new();

    public int MapId { get; private set; }

    /// <summary>The variant of the map, which picks the positions of the cities.</summary>
    public int MapIndex { get; private set; }
    public CopyMapConfig MapConfig { get; private set; }
    public MapSortConfig MapSortConfig { get; private set; }

    /// <summary>The cities by id, in the order of their rows.</summary>
    public Dictionary<int, CityConfig> CityConfigDic { get; } = [];
    public Dictionary<int, MapEffectConfig> MapEffectConfigDic { get; } = [];

    /// <summary>A table that only scripts use.</summary>
    public Dictionary<int, Dictionary<int, List<Vector3>>> CellPointDic { get; } = [];

    /// <summary>
    /// Reads the map's description. When rows share an id, the first counts. A faulty row throws, except an effect's, which is logged and
    /// left out.
    /// </summary>
    public void InitMapData(LuaTableRef table)
    {
        BigMapPrefabPool.Instance.Init();
        MapId = table.ReadInt("mapId");
        MapIndex = table.ReadInt("mapIndex");
        MapConfig = Read<CopyMapConfig>(table, "mapCfg");
        MapSortConfig = Read<MapSortConfig>(table, "mapSortCfg");
        ReadCities(table);
        ReadEffects(table);
    }

    internal static void Reset() => instance = null;

    void ReadCities(LuaTableRef table)
    {
        using LuaTableRef rows = Require(table, "cityCfg");
        CityConfigDic.Clear();
        for (int k = 1; k <= rows.Length; k++)
        {
            var city = Read<CityConfig>(rows, k);
            city.SetPos(MapIndex);
            CityConfigDic.TryAdd(city.id, city);
        }
    }

    void ReadEffects(LuaTableRef table)
    {
        MapEffectConfigDic.Clear();
        using LuaTableRef? rows = table.ReadTable("effectCfg");
        for (int k = 1; k <= rows?.Length; k++)
        {
            try
            {
                var effect = Read<MapEffectConfig>(rows, k);
                MapEffectConfigDic.TryAdd(effect.id, effect);
            }
            catch (Exception e)
            {
                LoggerHelper.Error($"Row {k} of effectCfg is left out: {e.Message}");
            }
        }
    }

    /// <summary>
    /// Reads a record, which keeps its table. Items copy records, so the table is released only when the last copy is collected.
    /// </summary>
    static T Read<T>(LuaTableRef table, object key)
        where T : struct, IMapConfig
    {
        T record = default;
        record.SetConfig(Require(table, key));
        return record;
    }

    static LuaTableRef Require(LuaTableRef table, object key) =>
        table.ReadTable(key) ?? throw new ArgumentException($"the entry {key} of the map's data is no table");
}
