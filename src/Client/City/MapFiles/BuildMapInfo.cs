using kq.city;

namespace BUILD;

/// <summary>A loaded city map.</summary>
[LuaVisible]
public class BuildMapInfo : MapRecord
{
    /// <summary>From bottom to top.</summary>
    public LayerInfo[] layerInfo = [];
}
