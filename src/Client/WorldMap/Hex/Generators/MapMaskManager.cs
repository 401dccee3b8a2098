/// <summary>
/// Fog of war for the hexagonal map: counts the viewers of each cell and covers the unseen cells of the shown blocks when its owner calls
/// <see cref="UpdateDirtyBlock"/>. Nothing here uses it; the map's view has no fog, and it is kept for a component that wants some.
/// </summary>
public sealed class MapMaskManager
{
    public const int LargestRadius = 12;
    const float Height = 100;

    /// <summary>For even and odd rows: the offsets of the cells around a viewer, by their distance.</summary>
    readonly (int X, int Y)[][] blockOff = [OffsetsByDistance(100), OffsetsByDistance(101)];
    readonly Dictionary<Coord, BlockData> blocks = [];
    readonly Stack<BlockData> blockPool = [];
    readonly HashSet<BlockData> dirtyBlock = [];
    readonly MeshLists lists = new();
    ushort[,] maskData = new ushort[0, 0];
    Transform? maskRoot;
    Material? maskMat;
    int gridWidth;
    int blockWidth = 1;
    int blockHeight = 1;

    /// <summary>
    /// Called with (x, y, true) for every cell that a new viewer sees, and with (x, y, false) for each that loses its last viewer.
    /// </summary>
    public Action<int, int, bool>? maskChangeCb { get; set; }

    public void Init(Transform maskRoot, int gridWidth, int blockWidth, int blockHeight, Material? maskMat)
    {
        this.maskRoot = maskRoot;
        this.gridWidth = gridWidth;
        this.blockWidth = blockWidth;
        this.blockHeight = blockHeight;
        this.maskMat = maskMat;
        maskData = new ushort[gridWidth, gridWidth];
    }

    public void AddUnit(int x, int y, int radius)
    {
        LoggerHelper.Debug($"fog viewer:{x},{y},{radius}");
        foreach (var cell in CellsAround(x, y, radius))
        {
            maskData[cell.x, cell.y]++;
            OnChanged(cell, true);
        }
    }

    public void RemoveUnit(int x, int y, int radius)
    {
        foreach (var cell in CellsAround(x, y, radius))
            if (maskData[cell.x, cell.y] > 0 && --maskData[cell.x, cell.y] == 0)
                OnChanged(cell, false);
    }

    public bool CanShow(int x, int y) => Inside(new(x, y)) && maskData[x, y] != 0;

    public void ShowBlock(int x, int y)
    {
        if (blocks.ContainsKey(new(x, y)))
            return;
        if (!blockPool.TryPop(out var block))
            block = new BlockData(maskRoot, maskMat);
        block.place = new(x, y);
        blocks[block.place] = block;
        dirtyBlock.Add(block);
    }

    public void HideBlock(int x, int y)
    {
        if (!blocks.Remove(new(x, y), out var block))
            return;
        block.go.SetActive(false);
        blockPool.Push(block);
        dirtyBlock.Remove(block);
    }

    public void UpdateDirtyBlock()
    {
        foreach (var block in dirtyBlock)
            CreateBlock(block);
        dirtyBlock.Clear();
    }

    static (int, int)[] OffsetsByDistance(int row) =>
        [
            .. from dx in Enumerable.Range(-LargestRadius, 2 * LargestRadius + 1)
            from dy in Enumerable.Range(-LargestRadius, 2 * LargestRadius + 1)
            let distance = SLGUtil.gridDist(100, row, 100 + dx, row + dy)
            where distance <= LargestRadius
            orderby distance
            select (dx, dy),
        ];

    bool Inside(Coord cell) => (uint)cell.x < gridWidth && (uint)cell.y < gridWidth;

    IEnumerable<Coord> CellsAround(int x, int y, int radius)
    {
        ArgumentOutOfRangeException.ThrowIfGreaterThan((uint)radius, (uint)LargestRadius);
        return blockOff[y & 1].Take(3 * radius * (radius + 1) + 1).Select(offset => new Coord(x + offset.X, y + offset.Y)).Where(Inside);
    }

    void OnChanged(Coord cell, bool visible)
    {
        maskChangeCb?.Invoke(cell.x, cell.y, visible);
        if (blocks.TryGetValue(new(cell.x / blockWidth, cell.y / blockHeight), out var block))
            dirtyBlock.Add(block);
    }

    void CreateBlock(BlockData block)
    {
        foreach (var (x, y) in SLGUtil.CellsOfBlock(block.place.x, block.place.y, blockWidth, blockHeight, gridWidth))
        {
            if (maskData[x, y] != 0)
                continue;
            lists.AddTriangles([0, 1, 2, 0, 2, 3, 0, 3, 4, 0, 4, 5]);
            foreach (var corner in SLGUtil.Corners)
                lists.AddVertex(SLGUtil.gridToReal(x, y) + corner with { Y = Height }, Vector2.Zero);
        }
        if (lists.VertexCount > 0)
            block.go.SetActive(true);
        lists.MoveInto(block.mesh);
    }

    sealed class BlockData
    {
        public readonly Mesh mesh = new();
        public readonly GameObject go;
        public Coord place;

        public BlockData(Transform? root, Material? material) => go = MeshLists.Show("mask", root, mesh, material);
    }
}
