using ztmap;

namespace rpg;

/// <summary>What the exploration map keeps of its file.</summary>
[LuaVisible("rpg.RpgMapInfo")]
public class RpgMapInfo
{
    /// <summary>The map's version, which is always 0.</summary>
    public int version;

    /// <summary>The map's width in cells.</summary>
    public int width;
    public int height;

    /// <summary>A cell's width in world units.</summary>
    public float tileWidth;
    public float tileHeight;
    public List<Layer> layers = [];

    /// <summary>The tiles of all layers by their id; where two share an id, the earlier layer wins. Id 0 is no tile.</summary>
    public Dictionary<int, Tiles?> TilesDic = [];
}
