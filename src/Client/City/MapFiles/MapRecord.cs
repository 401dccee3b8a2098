using ztmap;

namespace kq.city;

/// <summary>What the records of all kinds of map take over from their file.</summary>
public abstract class MapRecord
{
    public string name = "";
    public int version;

    /// <summary>The map's width in cells.</summary>
    public int width;
    public int height;

    /// <summary>A tile's width in pixels.</summary>
    public int tileWidth;
    public int tileHeight;

    [LuaHidden]
    public bool Contains(int x, int y) => x >= 0 && y >= 0 && x < width && y < height;

    [LuaHidden]
    public void CopyFrom(Map map)
    {
        name = map.name;
        version = map.version;
        width = map.width;
        height = map.height;
        tileWidth = map.tilewidth;
        tileHeight = map.tileheight;
    }
}
