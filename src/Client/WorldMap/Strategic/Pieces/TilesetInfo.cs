using kq.city;

namespace SLG;

/// <summary>The images of a layer of the world map.</summary>
[LuaVisible]
public class TilesetInfo : TilesetRecord
{
    /// <summary>The sprites by tile id; null for an image layer.</summary>
    public Dictionary<int, TilesetAssetInfo>? tileInfoMap;
}
