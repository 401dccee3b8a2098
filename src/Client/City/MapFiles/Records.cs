using ztmap;

namespace kq.city;

/// <summary>What the records of all kinds of map take over from their file.</summary>
public abstract class MapRecord
{
    public string name = "";
    public int version;

    /// <summary>In cells.</summary>
    public int width;
    public int height;

    /// <summary>In pixels.</summary>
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

/// <summary>What the layer records of all kinds of map take over from their file.</summary>
public abstract class LayerRecord
{
    /// <summary>The <see cref="type"/> of a layer that shows one image in every cell that is not empty. In all others a cell names a tile.</summary>
    [LuaHidden]
    public const int ImageType = 1;

    public string name = "";

    /// <summary>Where the sorting orders of its tiles begin.</summary>
    public int layerIndex;
    public int type;

    /// <summary>As the file says. Cells are counted with the map's width, not with this one.</summary>
    public int width;
    public int height;
    public bool visible;
    public bool needHide;

    [LuaHidden]
    public void CopyFrom(Layer layer)
    {
        name = layer.name;
        type = layer.type;
        width = layer.width;
        height = layer.height;
        visible = layer.visible;
        needHide = layer.needhide;
    }
}

/// <summary>What the tileset records of all kinds of map take over from their file.</summary>
public abstract class TilesetRecord
{
    public int id;
    public int firstGid;

    /// <summary>The size of a tile in pixels.</summary>
    public int titleWidth;
    public int titleHeight;

    /// <summary>Of image layers; else 0.</summary>
    public int imageWidth;
    public int imageHeight;
    public int spacing;
    public int margin;

    /// <summary>The image's name without folders and extension.</summary>
    public string sourceImage = "";

    [LuaHidden]
    public void CopyFrom(Tileset tileset, int layerType)
    {
        id = tileset.id;
        firstGid = tileset.firstgid;
        titleWidth = tileset.tilewidth;
        titleHeight = tileset.tileheight;
        spacing = tileset.spacing;
        margin = tileset.margin;
        sourceImage = MapFile.ImageName(tileset.imagepath);
        if (layerType != LayerRecord.ImageType)
            return;
        imageWidth = tileset.imagewidth;
        imageHeight = tileset.imageheight;
    }
}

/// <summary>A layer of a city or siege map: one byte a cell.</summary>
public abstract class ByteLayerRecord : LayerRecord
{
    /// <summary>Row by row. Null when the file's data did not inflate: the layer is empty then.</summary>
    public byte[]? tiles;
    public BUILD.TilesetInfo tilesetInfo;

    [LuaHidden]
    public abstract MapRecord Map { get; }

    /// <summary>0, as for an empty cell, outside the map.</summary>
    [LuaHidden]
    public int CellAt(int x, int y)
    {
        int index = x + y * Map.width;
        return Map.Contains(x, y) && index < tiles?.Length ? tiles[index] : 0;
    }

    /// <summary>Each value that a cell holds, once, ascending: of a mark layer, the limits of its levels.</summary>
    [LuaHidden]
    public List<uint> DistinctValues() => [.. (tiles ?? [0]).Distinct().Order().Select(value => (uint)value)];
}
