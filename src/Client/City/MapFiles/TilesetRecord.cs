using ztmap;

namespace kq.city;

/// <summary>What the tileset records of all kinds of map take over from their file.</summary>
public abstract class TilesetRecord
{
    public int id;
    public int firstGid;

    /// <summary>The size of a tile in pixels.</summary>
    public int titleWidth;
    public int titleHeight;

    /// <summary>The width of an image layer's image; 0 for other layers.</summary>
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
