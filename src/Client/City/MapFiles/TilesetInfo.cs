using kq.city;

namespace BUILD;

/// <summary>The images of a layer of a city or siege map.</summary>
[LuaVisible]
public class TilesetInfo : TilesetRecord
{
    /// <summary>Image paths without their extension, by tile id. Null for an image layer.</summary>
    public Dictionary<int, string>? tileIDMap;

    /// <summary>Positions in the file's list of tiles, by tile id. Only the city's tile layers have this table.</summary>
    public Dictionary<int, int>? tileIDByIndex;
}
