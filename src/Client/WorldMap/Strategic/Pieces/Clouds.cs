namespace SLG;

/// <summary>The patterns of the two cloud layers, which no map file holds. The cloud layers are the last two of a piece.</summary>
static class Clouds
{
    const short Small = 1;
    const short Large = 8;
    const int RimStep = 5;
    const int ScatterStep = 10;

    public static LayerInfo Little(LayerInfo[] piece) => piece[^2];

    /// <summary>Puts a little cloud on every cell.</summary>
    public static void FillLittle(LayerInfo[] piece)
    {
        var layer = Little(piece);
        Array.Fill(Clear(layer), Small);
        layer.tilesetInfo = new TilesetInfo { tileInfoMap = new() { [Small] = Sprite("c95") } };
    }

    /// <summary>Puts two rows of clouds along each edge, or leaves the layer empty.</summary>
    public static void FillRim(LayerInfo[] piece, bool hasClouds)
    {
        var layer = piece[^1];
        Clear(layer);
        if (!hasClouds)
            return;
        layer.tilesetInfo = LargeClouds();
        int width = layer.parentMap.width;
        int height = layer.parentMap.height;
        foreach (int y in RimLines(height))
        foreach (int x in Steps(width, RimStep))
            layer.SetCell(x, y, Large);
        foreach (int x in RimLines(width))
        foreach (int y in Steps(height, RimStep))
            layer.SetCell(x, y, Large);
    }

    /// <summary>Returns a copy of the piece that shares its ground cells and has scattered clouds of its own.</summary>
    public static LayerInfo[] ScatteredOver(LayerInfo[] piece, MapInfo map)
    {
        var copy = Array.ConvertAll(
            piece,
            source => new LayerInfo
            {
                type = source.type,
                layerIndex = source.layerIndex,
                name = source.name,
                visible = source.visible,
                parentMap = map,
                tiles = source.tiles,
                tilesetInfo = source.tilesetInfo,
            }
        );
        var layer = copy[^1];
        Clear(layer);
        layer.tilesetInfo = LargeClouds();
        foreach (int x in Steps(map.width, ScatterStep))
        foreach (int y in Steps(map.height, ScatterStep))
            layer.SetCell(x, y, Large);
        return copy;
    }

    static short[] Clear(LayerInfo layer) => layer.tiles = new short[layer.parentMap.width * layer.parentMap.height];

    static int[] RimLines(int side) => [0, RimStep - 1, side - RimStep, side - 1];

    /// <summary>Returns the cell at which each whole step along a side begins.</summary>
    static IEnumerable<int> Steps(int side, int step) => Enumerable.Range(0, side / step).Select(i => i * step);

    static TilesetInfo LargeClouds() =>
        new()
        {
            tileInfoMap = new() { [Small] = Sprite("c91"), [Large] = Sprite("c92") },
        };

    static TilesetAssetInfo Sprite(string name) => new() { abName = "slg/cloud", assetName = name };
}
