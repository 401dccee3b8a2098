using ztmap;

namespace kq.city;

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
