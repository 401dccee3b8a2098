using kq.res;

/// <summary>
/// Turns connected water cells into one object each when a block that holds one of them is first shown, and shows a body for as long as any
/// shown block touches it. The bodies' ids are written into the ground table. Hidden bodies stay. Nothing here uses it; the map's view
/// draws water as ground sprites, and it is kept for a component that wants lakes as meshes.
/// </summary>
public sealed class WaterManager
{
    const float REMOVE_DELAY = 60;
    const int LongestShore = 10_000;
    const int Right = 1;
    const int Left = 4;

    readonly Dictionary<ushort, WaterItem> waters = [];
    ushort[] data = [];
    ushort waterId;
    ushort waterPrefix;
    ushort curWaterId;
    int gridWidth;
    int blockWidth;
    int blockHeight;
    Transform root;
    WaterGenerator generator;

    /// <param name="waterId">The ground value of water that is not built yet.</param>
    /// <param name="waterPrefix">From this value on, a cell holds the id of its body.</param>
    public void Init(
        Transform waterRoot,
        ushort[] data,
        int gridWidth,
        int blockWidth,
        int blockHeight,
        ushort waterId,
        ushort waterPrefix,
        Material? waterMat,
        Material? edgeMat
    )
    {
        root = waterRoot;
        this.data = data;
        this.gridWidth = gridWidth;
        this.blockWidth = blockWidth;
        this.blockHeight = blockHeight;
        this.waterId = waterId;
        this.waterPrefix = curWaterId = waterPrefix;
        generator = new WaterGenerator(waterMat, edgeMat);
    }

    public void ShowBlock(int x, int y)
    {
        foreach (var (cellX, cellY) in SLGUtil.CellsOfBlock(x, y, blockWidth, blockHeight, gridWidth))
        {
            var cell = new Coord(cellX, cellY);
            if (IsWater(cell))
                CreateWater(cell);
            if (BodyAt(cell) is not { } body || !body.blocks.Add(new(x, y)))
                continue;
            body.removeTm = 0;
            body.t.SetParent(root, false);
            body.t.GameObject.SetActive(true);
        }
    }

    public void HideBlock(int x, int y)
    {
        foreach (var (cellX, cellY) in SLGUtil.CellsOfBlock(x, y, blockWidth, blockHeight, gridWidth))
        {
            if (BodyAt(new(cellX, cellY)) is not { } body || !body.blocks.Remove(new(x, y)) || body.blocks.Count > 0)
                continue;
            body.removeTm = Time.Now + REMOVE_DELAY;
            body.t.GameObject.SetActive(false);
        }
    }

    ref ushort Ground(Coord cell) => ref data[cell.x + cell.y * gridWidth];

    /// <summary>Whether the cell is water that belongs to no body yet.</summary>
    bool IsWater(Coord cell) => (uint)cell.x < gridWidth && (uint)cell.y < gridWidth && Ground(cell) == waterId;

    WaterItem? BodyAt(Coord cell) => waters.GetValueOrDefault(Ground(cell));

    void CreateWater(Coord cell)
    {
        if (FindShore(cell) is not var (start, direction))
            return;
        long began = Environment.TickCount64;
        var cells = CellsOfBody(cell);
        // the search may have met an island: the body's last cell to the right lies on its outer shore
        if (!WalkShore(start, direction))
            WalkShore(cells.MaxBy(each => each.x), Right);
        var surface = generator.Generate();
        AssetLoader2.Instance?.ReplaceShader(surface);
        curWaterId = Math.Max(unchecked((ushort)(curWaterId + 1)), waterPrefix);
        waters[curWaterId] = new WaterItem(surface.Transform);
        foreach (var each in cells)
            Ground(each) = curWaterId;
        Log.Info($"water {curWaterId} built in {Environment.TickCount64 - began} ms");
    }

    HashSet<Coord> CellsOfBody(Coord first)
    {
        HashSet<Coord> cells = [first];
        for (var open = new Stack<Coord>(cells); open.TryPop(out var cell); )
        for (int direction = 0; direction < 6; direction++)
            if (cell.NeerCoord(direction) is var next && IsWater(next) && cells.Add(next))
                open.Push(next);
        return cells;
    }

    /// <summary>
    /// Returns a water cell and the direction in which land lies beside it; null when the water reaches from rim to rim both ways.
    /// </summary>
    (Coord Cell, int Direction)? FindShore(Coord from)
    {
        if (RunEnd(from, 1, 0) is var right && right.x < gridWidth - 1)
            return (right, Right);
        if (RunEnd(from, -1, 0) is var left && left.x > 0)
            return (left, Left);
        if (RunEnd(left, 0, 1) is var lowest && lowest.y < gridWidth - 1)
            return (lowest, lowest.y % 2 == 1 ? 3 : 2);
        if (RunEnd(lowest, 0, -1) is var highest && highest.y > 0)
            return (highest, highest.y % 2 == 1 ? 5 : 0);
        return null;
    }

    Coord RunEnd(Coord cell, int dx, int dy)
    {
        while (IsWater(new(cell.x + dx, cell.y + dy)))
            cell = new(cell.x + dx, cell.y + dy);
        return cell;
    }

    /// <summary>
    /// Hands the shore to the generator, one side of a cell at a time. Returns false when the walk went around an island.
    /// </summary>
    bool WalkShore(Coord start, int startDirection)
    {
        generator.Init();
        var cell = start;
        int direction = startDirection;
        int turned = 0;
        for (int side = 0; side < LongestShore; side++)
        {
            var next = cell.NeerCoord((direction + 1) % 6);
            int turn = IsWater(next) ? -1 : 1;
            generator.AddBow(cell, 2 * direction, IsWater(cell.NeerCoord((direction + 5) % 6)) ? -1 : 1);
            generator.AddBow(cell, 2 * direction + 1, turn);
            if (turn < 0)
                cell = next;
            direction = (direction + turn + 6) % 6;
            turned += turn;
            if (cell == start && direction == startDirection)
                return turned > 0;
        }
        return true;
    }

    sealed class WaterItem(Transform t)
    {
        public readonly Transform t = t;

        /// <summary>The shown blocks that touch this body of water.</summary>
        public readonly HashSet<Coord> blocks = [];

        /// <summary>The time from which a hidden body may be removed; 0 while it is shown.</summary>
        public float removeTm;
    }
}
