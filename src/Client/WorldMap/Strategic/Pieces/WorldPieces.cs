using kq.city;

namespace SLG;

/// <summary>
/// The ground of the world map: one piece, or three by three of equal size, with their clouds. Pieces of the same name share their
/// records, so a change to one reaches them all.
/// </summary>
sealed class WorldPieces
{
    public const int PerSide = 3;
    public const int Most = PerSide * PerSide;

    /// <summary>The layers of each piece, row by row.</summary>
    readonly LayerInfo[][] allLayerInfo;

    WorldPieces(MapInfo first, int perSide)
    {
        First = first;
        first.allWidth = perSide * first.width;
        first.allHeight = perSide * first.height;
        allLayerInfo = new LayerInfo[perSide * perSide][];
        allLayerInfo[0] = first.layerInfo;
    }

    public MapInfo First { get; }

    public int LayerCount => First.layerInfo.Length;

    /// <summary>
    /// Loads the pieces with the view's cloud settings. Returns null when the first piece cannot be loaded; throws when any other is
    /// missing.
    /// </summary>
    /// <param name="names">Empty for a map of the one piece <paramref name="singleName"/>, else nine names.</param>
    public static WorldPieces? Load(IReadOnlyList<string> names, string singleName, MapManager settings)
    {
        if (names.Count is > 0 and < Most)
            throw new InvalidOperationException($"a world map of several pieces needs {Most} names, not {names.Count}");
        if (SlgMapTool.LoadMap(names.Count > 0 ? names[0] : singleName) is not { } first)
            return null;

        var pieces = new WorldPieces(first, names.Count > 0 ? PerSide : 1);
        if (names.Count > 0)
        {
            pieces.LoadOthers(names);
            pieces.CloudNine(settings);
        }
        else
            pieces.CloudOne(settings);
        return pieces;
    }

    /// <summary>
    /// Returns the record of the piece that holds a cell of the whole map, and the cell's position in that piece; null outside the map.
    /// </summary>
    /// <param name="records">One layer of every piece.</param>
    public static LayerInfo? Locate(LayerInfo[] records, MapInfo map, int x, int y, out Cell local)
    {
        local = default;
        if (x < 0 || y < 0 || x >= map.allWidth || y >= map.allHeight)
            return null;
        local = new Cell(x % map.width, y % map.height);
        int piece = x / map.width + PerSide * (y / map.height);
        return piece < records.Length ? records[piece] : null;
    }

    /// <summary>Returns each piece's layer at that position.</summary>
    public LayerInfo[] RecordsOf(int position) => Array.ConvertAll(allLayerInfo, layers => layers[position]);

    void LoadOthers(IReadOnlyList<string> names)
    {
        var loaded = new Dictionary<string, LayerInfo[]> { [names[0]] = First.layerInfo };
        for (int piece = 1; piece < Most; piece++)
        {
            if (!loaded.TryGetValue(names[piece], out var layers))
                loaded[names[piece]] = layers = LoadOther(names[piece]);
            allLayerInfo[piece] = layers;
        }
    }

    LayerInfo[] LoadOther(string name)
    {
        var piece =
            SlgMapTool.LoadMap(name) ?? throw new InvalidOperationException($"the piece \"{name}\" of the world map cannot be loaded");
        if (piece.layerInfo.Length < LayerCount)
            throw new InvalidOperationException($"the piece \"{name}\" of the world map has fewer layers than the first");
        piece.allWidth = First.allWidth;
        piece.allHeight = First.allHeight;
        return piece.layerInfo;
    }

    void CloudOne(MapManager settings)
    {
        if (settings.isSetLittleFixedCloud)
            Clouds.FillLittle(First.layerInfo);
        else
            Clouds.Little(First.layerInfo).visible = false;
        Clouds.FillRim(First.layerInfo, settings.isSetFixedCloud);
    }

    /// <summary>
    /// Adds the clouds of a map of nine pieces. Little clouds and the rim are filled in once, in the second piece or a later one, and reach
    /// other pieces only through shared records.
    /// </summary>
    void CloudNine(MapManager settings)
    {
        bool IsScattered(int piece) => settings.showCloudIndexs?.ElementAtOrDefault(piece) == true;
        var laterPieces = Enumerable.Range(1, Most - 1);

        if (settings.isSetLittleFixedCloud)
            Clouds.FillLittle(allLayerInfo[1]);
        else
            foreach (int piece in laterPieces)
                Clouds.Little(allLayerInfo[piece]).visible = false;

        foreach (int piece in laterPieces.Where(piece => !IsScattered(piece)).Take(1))
            Clouds.FillRim(allLayerInfo[piece], settings.isSetFixedCloud);

        foreach (var sameGround in Enumerable.Range(0, Most).Where(IsScattered).ToLookup(piece => allLayerInfo[piece]))
        {
            var clouded = Clouds.ScatteredOver(sameGround.Key, First);
            foreach (int piece in sameGround)
                allLayerInfo[piece] = clouded;
        }
    }
}
