using ztmap;

namespace kq.city;

/// <summary>A layer of a city or siege map: one byte a cell.</summary>
public abstract class ByteLayerRecord : LayerRecord
{
    /// <summary>The cell values, row by row. Null when the file's data did not inflate: the layer is empty then.</summary>
    public byte[]? tiles;
    public BUILD.TilesetInfo tilesetInfo;

    [LuaHidden]
    public abstract MapRecord Map { get; }

    /// <summary>Returns a cell's value; outside the map 0, as for an empty cell.</summary>
    [LuaHidden]
    public int CellAt(int x, int y)
    {
        int index = x + y * Map.width;
        return Map.Contains(x, y) && index < tiles?.Length ? tiles[index] : 0;
    }

    /// <summary>Returns the distinct cell values, ascending. For a mark layer they are the limits of its levels.</summary>
    [LuaHidden]
    public List<uint> DistinctValues() => [.. (tiles ?? [0]).Distinct().Order().Select(value => (uint)value)];
}
