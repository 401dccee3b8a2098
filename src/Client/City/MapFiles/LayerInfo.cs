using kq.city;

namespace BUILD;

/// <summary>A layer of a city map.</summary>
[LuaVisible]
public class LayerInfo : ByteLayerRecord
{
    public BuildMapInfo parentMap;

    [LuaHidden]
    public override MapRecord Map => parentMap;
}
