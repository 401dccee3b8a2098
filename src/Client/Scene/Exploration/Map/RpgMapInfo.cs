using ztmap;

namespace rpg;

/// <summary>What the exploration map keeps of its file.</summary>
[LuaVisible("rpg.RpgMapInfo")]
public class RpgMapInfo
{
    /// <summary>Always 0.</summary>
    public int version;

    /// <summary>In cells, like <see cref="height"/>.</summary>
    public int width;
    public int height;

    /// <summary>In world units, like <see cref="tileHeight"/>.</summary>
    public float tileWidth;
    public float tileHeight;
    public List<Layer> layers = [];

    /// <summary>The tiles of all layers by their id; of two with one id, that of the earlier layer. Id 0 is no tile.</summary>
    public Dictionary<int, Tiles?> TilesDic = [];
}
