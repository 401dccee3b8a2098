using kq.city;

/// <summary>A loaded siege map.</summary>
[LuaVisible]
public class Fight2MapInfo : MapRecord
{
    /// <summary>The layers, from bottom to top.</summary>
    public Fight2LayerInfo[] layerInfo = [];
}
