using kq.city;

namespace SLG;

/// <summary>The images of a layer of the world map.</summary>
[LuaVisible]
public class TilesetInfo : TilesetRecord
{
    /// <summary>Of tile layers: the sprites by tile id.</summary>
    public Dictionary<int, TilesetAssetInfo>? tileInfoMap;
}
