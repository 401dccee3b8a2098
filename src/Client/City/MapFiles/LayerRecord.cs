using ztmap;

namespace kq.city;

/// <summary>What the layer records of all kinds of map take over from their file.</summary>
public abstract class LayerRecord
{
    /// <summary>
    /// The <see cref="type"/> of a layer that shows one image in every cell that is not empty. In all other layers a cell names a tile.
    /// </summary>
    [LuaHidden]
    public const int ImageType = 1;

    public string name = "";

    /// <summary>The base of the sorting orders of the layer's tiles.</summary>
    public int layerIndex;
    public int type;

    /// <summary>The layer's width according to the file. Cells are indexed with the map's width, not with this one.</summary>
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
