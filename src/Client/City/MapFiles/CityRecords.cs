using kq.city;

namespace BUILD;

/// <summary>A loaded city map.</summary>
[LuaVisible]
public class BuildMapInfo : MapRecord
{
    /// <summary>From bottom to top.</summary>
    public LayerInfo[] layerInfo = [];
}

/// <summary>A layer of a city map.</summary>
[LuaVisible]
public class LayerInfo : ByteLayerRecord
{
    public BuildMapInfo parentMap;

    [LuaHidden]
    public override MapRecord Map => parentMap;
}

/// <summary>The images of a layer of a city or siege map.</summary>
[LuaVisible]
public class TilesetInfo : TilesetRecord
{
    /// <summary>Of tile layers: image paths without their extension, by tile id.</summary>
    public Dictionary<int, string>? tileIDMap;

    /// <summary>Of the city's tile layers: positions in the file's list of tiles, by tile id.</summary>
    public Dictionary<int, int>? tileIDByIndex;
}

/// <summary>An object on an object layer of the city or the siege.</summary>
public class ObjInfo
{
    /// <summary>The number of its layer.</summary>
    public int type;
    public GameObject? obj;
    public Transform? titleTr;
    public string? spriteName;

    /// <summary>Its base cell.</summary>
    public int gridX;
    public int gridY;
    public float worldCenterX;
    public float worldCenterY;
}
