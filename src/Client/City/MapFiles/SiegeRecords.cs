using kq.city;

/// <summary>A loaded siege map.</summary>
[LuaVisible]
public class Fight2MapInfo : MapRecord
{
    /// <summary>From bottom to top.</summary>
    public Fight2LayerInfo[] layerInfo = [];
}

/// <summary>A layer of a siege map.</summary>
[LuaVisible]
public class Fight2LayerInfo : ByteLayerRecord
{
    public Fight2MapInfo parentMap;

    [LuaHidden]
    public override MapRecord Map => parentMap;
}
