using kq.city;

namespace BUILD;

/// <summary>The images of a layer of a city or siege map.</summary>
[LuaVisible]
public class TilesetInfo : TilesetRecord
{
    /// <summary>Of tile layers: image paths without their extension, by tile id.</summary>
    public Dictionary<int, string>? tileIDMap;

    /// <summary>Of the city's tile layers: positions in the file's list of tiles, by tile id.</summary>
    public Dictionary<int, int>? tileIDByIndex;
}
