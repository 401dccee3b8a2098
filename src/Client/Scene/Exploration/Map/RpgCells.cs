using ztmap;

namespace rpg;

/// <summary>
/// The two layers of a map file that make its cells, inflated and checked: a known tile and a blocking value for every cell.
/// </summary>
sealed class RpgCells
{
    const int TileLayer = 3;
    const int BlockingLayer = 5;

    readonly RpgMapInfo map;
    readonly byte[] tileIds;
    readonly byte[] blocking;
    readonly int blockedValue;

    RpgCells(RpgMapInfo map, byte[] tileIds, byte[] blocking, int blockedValue)
    {
        this.map = map;
        this.tileIds = tileIds;
        this.blocking = blocking;
        this.blockedValue = blockedValue;
    }

    /// <summary>Reads a map's cells. Returns null and logs one error when the map has no usable cells.</summary>
    public static RpgCells? Read(RpgMapInfo map, string mapName)
    {
        try
        {
            return ReadOrThrow(map);
        }
        catch (InvalidDataException e)
        {
            LoggerHelper.Error($"exploration map {mapName}: {e.Message}");
            return null;
        }
    }

    /// <param name="index">The cell's index, counted row by row.</param>
    public Tiles? TileAt(int index) => map.TilesDic[tileIds[index]];

    public bool IsBlocked(int index) => blocking[index] == blockedValue;

    static RpgCells? ReadOrThrow(RpgMapInfo map)
    {
        if (map.layers.Count <= BlockingLayer)
            throw new InvalidDataException($"it has {map.layers.Count} layers and needs {BlockingLayer + 1}");
        if (map.tileWidth <= 0 || map.tileHeight <= 0)
            throw new InvalidDataException("its cells have no size");
        if (map.layers[BlockingLayer].tileset is not { } blockingTiles)
            throw new InvalidDataException("its blocking layer has no tileset");
        if (Inflate(map, BlockingLayer) is not { } blocking || Inflate(map, TileLayer) is not { } tileIds)
            return null;
        foreach (byte id in tileIds)
            if (!map.TilesDic.ContainsKey(id))
                throw new InvalidDataException($"no tileset has the tile {id}");
        return new RpgCells(map, tileIds, blocking, blockingTiles.firstgid);
    }

    /// <summary>Returns a layer's cells; null when the data does not inflate, which <see cref="ZlibUtil"/> logs.</summary>
    static byte[]? Inflate(RpgMapInfo map, int position)
    {
        var layer = map.layers[position];
        if (map.width != map.height && layer.width == map.height && layer.height == map.width)
            throw new InvalidDataException(
                $"it has {map.width} x {map.height} cells, but its layer {position} has {layer.width} x {layer.height}"
            );
        int count = map.width * map.height;
        byte[]? cells = ZlibUtil.DecompressAtMost(layer.data, count);
        if (cells?.Length < count)
            throw new InvalidDataException($"its layer {position} has {cells.Length} of {count} cells");
        return cells;
    }
}
