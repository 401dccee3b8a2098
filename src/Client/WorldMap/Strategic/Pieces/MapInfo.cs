using kq.city;

namespace SLG;

/// <summary>A loaded piece of the world map.</summary>
[LuaVisible]
public class MapInfo : MapRecord
{
    /// <summary>The width of the whole map, in cells; 0 until the piece is part of one.</summary>
    public int allWidth;
    public int allHeight;

    /// <summary>The file's layers from bottom to top, then "littleCloud", then "cloud".</summary>
    public LayerInfo[] layerInfo = [];
}
