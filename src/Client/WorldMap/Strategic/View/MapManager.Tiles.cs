using kq.city;
using SLG;

// The ground: pieces, their tile layers, and what scripts may ask about tiles.
public partial class MapManager
{
    const int NoValue = -1;

    /// <summary>How many cells a block is larger than the screen, along each axis.</summary>
    public int mapBlockScale = 3;

    /// <summary>The gap between the sorting bases of two layers.</summary>
    public int layerCountPre = 1000;

    /// <summary>The gap between the sorting orders of two rows.</summary>
    public int preLayerRepeatSort = 10;
    public int cloudSortIndex = DefaultCloudOrder;
    public int littleCloudSortIndex = DefaultCloudOrder - 1;

    /// <summary>
    /// For each tile layer, the value above which a tile is reported to scripts. A layer without an entry reports nothing.
    /// </summary>
    public int[]? luaTileIndex;

    /// <summary>The sorting bases of the layers that lie on the ground instead of facing the camera.</summary>
    public int[]? doNotAngleLayer;

    /// <summary>The positions, in the piece's file, of the layers whose tiles have offsets.</summary>
    public int[]? doNeedOffsetLayer;

    /// <summary>For each layer in <see cref="doNeedOffsetLayer"/>, the type of its rows in the offset table.</summary>
    public int[]? doNeedOffsetLayerMap;

    /// <summary>For each piece whether scattered clouds cover it.</summary>
    public bool[]? showCloudIndexs;
    public bool isSetLittleFixedCloud;
    public bool isSetFixedCloud;

    readonly List<string> allMaps = [];
    readonly List<LayerComponent> layerComponents = [];

    /// <summary>A layer's record in each piece, by the layer's name.</summary>
    readonly Dictionary<string, LayerInfo[]> layerInfoDic = [];
    readonly Dictionary<int, Dictionary<int, IntPoint>> doNeedOffsetLayerDic = [];
    readonly Dictionary<string, IntPoint> doAddObjNeedOffsetDic = [];
    readonly HashSet<int> isLayerNotAngle = [];
    WorldPieces? pieces;
    Pool<SpriteRenderer>? tilePool;

    MapInfo mapInfo => pieces?.First ?? throw NotStarted();

    internal BlockWindow Blocks => field ??= new BlockWindow(layerComponents);

    /// <summary>Names a piece. For a map of three by three pieces, call it nine times before <see cref="Init"/>, row by row.</summary>
    public void AddMapName(string mapName) => allMaps.Add(mapName);

    /// <summary>Only loads the pieces. When the first cannot be loaded, the view keeps those that it has.</summary>
    public void SetMapInfo(string mapName) => pieces = WorldPieces.Load(allMaps, mapName, this) ?? pieces;

    /// <summary>Loads the pieces anew and shows them at the same centre. When that fails, the old map stays as it is.</summary>
    public void ChangeMap(string mapName)
    {
        if (!IsStarted)
            throw NotStarted();
        var loaded =
            WorldPieces.Load(allMaps, mapName, this)
            ?? throw new InvalidOperationException($"the world map \"{mapName}\" cannot be loaded");
        var centre = Centre;
        Blocks.ReleaseAll(mapInfo);
        pieces = loaded;
        SetMapMoreLevelAndComponent();
        if (isMaxMapState == FarFormLevel)
            layerComponents[MountainLayer].SetShowLayer(0);
        SetBianJie();

        CentreOn(grid.CentreOf(0, 0), reportsCell: false);
        CentreOn(centre, reportsCell: false);
    }

    public MapInfo? GetMapInfo() => pieces?.First;

    public int GetMapAllWidth() => mapInfo.allWidth;

    public int GetMapAllHeight() => mapInfo.allHeight;

    /// <summary>Returns the width of one piece, in cells.</summary>
    public int GetMapWidth() => mapInfo.width;

    public int GetMapHeight() => mapInfo.height;

    public int GetTileWidth() => mapInfo.tileWidth;

    public int GetTileHeight() => mapInfo.tileHeight;

    /// <summary>Returns the first tile id of a layer's tileset; -1 for an unknown layer.</summary>
    public int GetFirstGid(string layerName, int piece) =>
        layerInfoDic.GetValueOrDefault(layerName)?[piece].tilesetInfo?.firstGid ?? NoValue;

    /// <summary>Returns the value of a cell of one piece; -1 outside the piece, and for an unknown layer.</summary>
    public int GetTileValue(int x, int y, string layerName, int piece) =>
        layerInfoDic.TryGetValue(layerName, out var records) && mapInfo.Contains(x, y) ? records[piece].CellAt(x, y) : NoValue;

    /// <summary>Returns the value of a cell of the whole map; -1 outside the map, and for an unknown layer.</summary>
    public int GetTileValueForRealPos(int x, int y, string layerName) =>
        layerInfoDic.TryGetValue(layerName, out var records) && WorldPieces.Locate(records, mapInfo, x, y, out var local) is { } record
            ? record.CellAt(local.X, local.Y)
            : NoValue;

    public SpriteRenderer? GetTileSpriteRenderer(int x, int y, int tileLayer) => layerComponents[tileLayer].GetGridObj(x, y);

    public void ReleaseTile(int x, int y, int tileLayer) => layerComponents[tileLayer].ReleaseTile(x, y);

    /// <summary>Sets the cell's value; the change shows when the cell is next placed.</summary>
    public void SetTileIndex(int x, int y, int tileLayer, byte value) => layerComponents[tileLayer].SetTileIndex(x, y, value);

    public SpriteRenderer GetSprite() => tilePool?.Get() ?? throw NotStarted();

    public void ReleaseSprite(SpriteRenderer sprite)
    {
        tilePool?.Release(sprite);
        TileSprites.Restore(sprite.GameObject);
    }

    public bool isLayerNotNeedAngle(int sortingBase) => isLayerNotAngle.Contains(sortingBase);

    public bool IsLayerNeedOffset(int layerKey) => doNeedOffsetLayerDic.ContainsKey(layerKey);

    /// <summary>
    /// Returns a resource's offset in pixels to the right and down; null for a resource without a row. Throws for a layer without offsets.
    /// </summary>
    public IntPoint? GetLayerOffsetInfo(int layerKey, int resourceId) => doNeedOffsetLayerDic[layerKey].GetValueOrDefault(resourceId);

    public IntPoint? GetAddObjOffsetInfo(string resourceName) => doAddObjNeedOffsetDic.GetValueOrDefault(resourceName);

    /// <summary>
    /// Returns a cell's sorting order. Rows count within their piece, so that the orders of a layer stay below those of the next.
    /// </summary>
    internal int SortingOrderAt(int sortingBase, int x, int y) =>
        sortingBase + x % mapInfo.width + preLayerRepeatSort * (y % mapInfo.height - 1);

    /// <summary>Returns the offset from a cell's centre to that of its sprite, in map units.</summary>
    /// <param name="shift">A row of an offset table.</param>
    internal Vector2 OffsetInCell(Sprite? sprite, IntPoint? shift) =>
        TileSprites.OffsetInCell(sprite, mapInfo, spriteScale)
        + (shift == null ? Vector2.Zero : new Vector2(shift.x, -shift.y) / spriteScale);

    void ReadOffsets()
    {
        isLayerNotAngle.UnionWith(doNotAngleLayer ?? []);
        foreach (var (entry, layerKey) in (doNeedOffsetLayer ?? []).Index())
        {
            if (doNeedOffsetLayerMap == null || entry >= doNeedOffsetLayerMap.Length)
                throw new InvalidOperationException($"doNeedOffsetLayerMap has no entry for the layer {layerKey}");
            var offsets = doNeedOffsetLayerDic[layerKey] = [];
            foreach (var row in ConfigAsset.Instance.getByField<ResourceOffsetConfig>("TypeID", doNeedOffsetLayerMap[entry]))
                offsets[row.resourceID] = new IntPoint(row.offsetX, row.offsetY);
        }
        foreach (var row in ConfigAsset.Instance.GetAll<SpecialResourceOffsetConfig>())
            doAddObjNeedOffsetDic[row.resourceID] = new IntPoint(row.offsetX, row.offsetY);
    }

    /// <summary>
    /// Hands the pieces' records to the tile layers, in order. Missing layers are made; surplus ones of the former map stay without tiles.
    /// </summary>
    void SetMapMoreLevelAndComponent()
    {
        LayerInfo[][] layers = [.. Enumerable.Range(0, pieces!.LayerCount).Select(RecordsWithOffsets)];
        layerInfoDic.Clear();
        int tileLayer = 0;
        foreach (var (position, records) in layers.Index())
        {
            if (records[0].IsFarForm)
                continue;
            layerInfoDic[records[0].name] = records;
            if (!records[0].visible)
                continue;

            var next = layers.ElementAtOrDefault(position + 1);
            LayerInfo[][] zoomSlots = [next is [{ IsFarForm: true }, ..] ? next : records, records, records];
            if (tileLayer == layerComponents.Count)
                layerComponents.Add(new LayerComponent(records, zoomSlots, this));
            else
                layerComponents[tileLayer].SetComponent(records, zoomSlots);
            layerComponents[tileLayer].luaTileIndex = tileLayer < luaTileIndex?.Length ? luaTileIndex[tileLayer] : int.MaxValue;
            layerComponents[tileLayer].isFixedSortLayer = records[0].IsCloud;
            tileLayer++;
        }
        foreach (var surplus in layerComponents.Skip(tileLayer))
            surplus.SetNoComponent();
    }

    LayerInfo[] RecordsWithOffsets(int position)
    {
        var records = pieces!.RecordsOf(position);
        if (doNeedOffsetLayerDic.TryGetValue(position, out var offsets))
            foreach (var record in records)
                record.offsetDic = offsets;
        return records;
    }

    /// <summary>Sizes the blocks by what the camera sees from that distance, and leaves the camera there.</summary>
    void MeasureBlocksAt(float cameraZ)
    {
        sCamera.Transform.LocalPosition = sCamera.Transform.LocalPosition with { Z = cameraZ };
        var seen = MapPointAtViewport(Vector2.One) - MapPointAtViewport(Vector2.Zero);
        Blocks.SetBlockSize(
            (int)MathF.Ceiling(seen.X / grid.Width) + mapBlockScale,
            (int)MathF.Ceiling(seen.Y / grid.Height) + mapBlockScale
        );
        SetBianJie();
    }

    Vector3 MapPointAtViewport(Vector2 corner) =>
        Physics.Raycast(sCamera.ViewportToRay(corner), out var hit, RayLength, 1 << Layers.SlgMap)
            ? root.InverseTransformPoint(hit.Point)
            : default;
}
