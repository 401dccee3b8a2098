using kq.city;

namespace SLG;

/// <summary>A layer of a piece of the world map: two bytes a cell.</summary>
[LuaVisible]
public class LayerInfo : LayerRecord
{
    internal const string Cloud = "cloud";
    internal const string LittleCloud = "littleCloud";

    /// <summary>
    /// The cell values, row by row. Null in a cloud layer that nobody has filled, and when the file's data did not inflate.
    /// </summary>
    public short[]? tiles;
    public TilesetInfo? tilesetInfo;
    public MapInfo parentMap;

    /// <summary>Tile offsets in pixels to the right and down, by resource number: a cell's value less the tileset's first id.</summary>
    public Dictionary<int, IntPoint>? offsetDic;

    internal bool IsCloud => name is Cloud or LittleCloud;

    /// <summary>Whether the layer is never drawn by itself, but replaces the one before it when the map is seen from afar.</summary>
    internal bool IsFarForm => name is "mountain2" or "random3";

    /// <summary>Returns the cell's value; 0, as for an empty cell, where the layer has no such cell.</summary>
    internal int CellAt(int x, int y) => IndexOf(x, y) is { } index ? tiles![index] : 0;

    internal void SetCell(int x, int y, short value)
    {
        if (IndexOf(x, y) is { } index)
            tiles![index] = value;
    }

    int? IndexOf(int x, int y)
    {
        int index = x + y * parentMap.width;
        return parentMap.Contains(x, y) && index < tiles?.Length ? index : null;
    }
}
