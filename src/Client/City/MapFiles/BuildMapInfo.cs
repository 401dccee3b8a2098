using kq.city;

namespace BUILD;

/// <summary>A loaded city map.</summary>
[LuaVisible]
public class BuildMapInfo : MapRecord
{
    /// <summary>The layers, from bottom to top.</summary>
    public LayerInfo[] layerInfo = [];
}
