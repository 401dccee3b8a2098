using kq.city;

/// <summary>A layer of a siege map.</summary>
[LuaVisible]
public class Fight2LayerInfo : ByteLayerRecord
{
    public Fight2MapInfo parentMap;

    [LuaHidden]
    public override MapRecord Map => parentMap;
}
