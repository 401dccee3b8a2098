namespace kq.game;

/// <summary>
/// A* on the hexagonal map. Nodes are made when a search first meets them and are kept; the number of the search tells fresh state
/// from stale. A blocked target gives way to the nearest open cell. Main thread; searches must not overlap.
/// </summary>
public sealed class AStarPathFinder : IPathFinder
{
    public const float straightCost = 1;
    public const float diagCost = 1.4142135f;

    /// <summary>The search for an open cell near a blocked target gives up before this radius.</summary>
    public const int MAX_STEP = 50;
    const int LevelBits = 0x7F;
    const int TransparentBit = 0x80;

    readonly List<Node> open = [];
    byte[] gridData = [];
    Node?[] nodes = [];
    int colNum;
    int rowNum;
    int findVer;
    IPathFinderHelper? helper;

    /// <summary>How many neighbours the last search looked at.</summary>
    public int count { get; private set; }

    public bool fillData(ByteArray? data)
    {
        int columns = data?.readUnsignedShort() ?? 0;
        int rows = data?.readUnsignedShort() ?? 0;
        if (data != null && data.size() < (long)columns * rows)
        {
            LoggerHelper.Error($"invalid  tile data size:{data.size()},{columns},{rows}");
            return false;
        }
        colNum = columns;
        rowNum = rows;
        gridData = data?.getBuffer().AsSpan(data.position, columns * rows).ToArray() ?? [];
        nodes = new Node?[gridData.Length];
        LoggerHelper.Debug($"map size:{columns}*{rows},orig:0,0");
        return true;
    }

    public void find(
        List<WalkStep> steps,
        int sx,
        int sy,
        int ex,
        int ey,
        int walkLevel,
        bool useFloyd,
        Dictionary<string, List<WalkStep>>? midData
    )
    {
        count = 0;
        if (sx == ex && sy == ey)
            return;
        findVer++;
        var start = getNode(sx, sy);
        var target = getNode(ex, ey);
        if (start == null || target == null || !checkWalk(start, walkLevel))
            return;
        if (!checkWalk(target, walkLevel))
            target = NearestWalkable(ex, ey, walkLevel);
        if (target != null && target != start && Search(start, target, walkLevel))
            buildPath(steps, target, start);
    }

    public int mapWidth() => colNum;

    public int mapHeight() => rowNum;

    public uint version() => 0;

    public float origin_x() => 0;

    public float origin_z() => 0;

    public bool isTransparent(int x, int y) => Inside(x, y) && (gridData[IndexOf(x, y)] & TransparentBit) != 0;

    public bool canWalk(int x, int y, int walkLevel) => getWalkLevel(x, y) is >= 0 and var level && level < walkLevel;

    public int getWalkLevel(int x, int y)
    {
        if (!Inside(x, y))
            return -1;
        int own = gridData[IndexOf(x, y)] & LevelBits;
        return own != 0 ? own : helper?.getWalkLevel(x, y) ?? 0;
    }

    public void BindHelper(IPathFinderHelper helper) => this.helper = helper;

    public void UnbindHelper(IPathFinderHelper helper)
    {
        if (this.helper == helper)
            this.helper = null;
    }

    /// <summary>Returns the cell's node; null outside the grid.</summary>
    public Node? getNode(int x, int y)
    {
        if (!Inside(x, y))
            return null;
        int index = IndexOf(x, y);
        return helper?.getNode(x, y) ?? (nodes[index] ??= new Node(x, y, gridData[index] & LevelBits, isTransparent(x, y)));
    }

    public bool checkWalk(Node node, int walkLevel) =>
        node.walkLevel < walkLevel && (helper?.getWalkLevel(node.x, node.y) ?? 0) < walkLevel;

    /// <summary>
    /// Returns the first open cell of the square ring at that radius, or null. The search order is upper row, lower row, left column, right
    /// column.
    /// </summary>
    public Node? getWalkableNode(int x, int y, int radius, int walkLevel)
    {
        foreach (int row in (ReadOnlySpan<int>)[y - radius, y + radius])
            for (int column = x - radius; column <= x + radius; column++)
                if (getNode(column, row) is { } node && checkWalk(node, walkLevel))
                    return node;
        foreach (int column in (ReadOnlySpan<int>)[x - radius, x + radius])
            for (int row = y - radius; row <= y + radius; row++)
                if (getNode(column, row) is { } node && checkWalk(node, walkLevel))
                    return node;
        return null;
    }

    /// <summary>
    /// Opens or updates a neighbour. A node that is reached more cheaply keeps its place in the open list, so a path may be slightly longer
    /// than the best.
    /// </summary>
    public void checkNode(Node current, Node? next, Node target, List<Node> open, int walkLevel, float step)
    {
        count++;
        if (next == null)
            return;
        bool known = next.version == findVer && next.status >= Node.Open;
        float cost = current.g + step;
        if (known ? cost >= next.g : !checkWalk(next, walkLevel))
            return;
        next.g = cost;
        next.h = manhattanHeuristic(next, target);
        next.f = next.g + next.h;
        next.parent = current;
        if (known)
            return;
        next.status = Node.Open;
        next.version = findVer;
        addNode(next, open);
    }

    /// <summary>Inserts a node into the open list, which is sorted by falling f so that the best node is taken from its end.</summary>
    public static void addNode(Node node, List<Node> open)
    {
        if (open.Count == 0 || node.f < open[^1].f)
        {
            open.Add(node);
            return;
        }
        if (node.f > open[0].f)
        {
            open.Insert(0, node);
            return;
        }
        int low = 0;
        int high = open.Count - 1;
        while (high - low > 1)
        {
            int middle = (low + high) / 2;
            if (open[middle].f < node.f)
                high = middle;
            else
                low = middle;
        }
        open.Insert(open[high].f > node.f ? high + 1 : high, node);
    }

    /// <summary>The steps between two cells on an open map.</summary>
    public static float manhattanHeuristic(Node a, Node b) => SLGUtil.gridDist(a.x, a.y, b.x, b.y);

    public static void buildPath(List<WalkStep> steps, Node target, Node start)
    {
        for (var node = target; node != null; node = node == start ? null : node.parent)
            steps.Add(new WalkStep(new IntPoint(node.x, node.y), 0, node.transparent));
    }

    bool Inside(int x, int y) => (uint)x < colNum && (uint)y < rowNum;

    int IndexOf(int x, int y) => x + y * colNum;

    Node? NearestWalkable(int x, int y, int walkLevel)
    {
        for (int radius = 1; radius < MAX_STEP; radius++)
            if (getWalkableNode(x, y, radius, walkLevel) is { } node)
                return node;
        LoggerHelper.Warning("step more than :" + MAX_STEP);
        return null;
    }

    bool Search(Node start, Node target, int walkLevel)
    {
        open.Clear();
        start.g = 0;
        start.f = start.h = manhattanHeuristic(start, target);
        var current = start;
        while (current != target)
        {
            Expand(current, target, walkLevel);
            if (open.Count == 0)
                return false;
            current = open[^1];
            open.RemoveAt(open.Count - 1);
        }
        return true;
    }

    /// <summary>Checks the six neighbours and closes the node. The neighbours' order decides between paths of equal length.</summary>
    void Expand(Node node, Node target, int walkLevel)
    {
        int x = node.x;
        int y = node.y;
        int shift = y % 2 == 1 ? 1 : -1;
        ReadOnlySpan<(int X, int Y)> neighbours =
        [
            (x, y + 1),
            (x, y - 1),
            (x + shift, y + 1),
            (x + shift, y - 1),
            (x + shift, y),
            (x - shift, y),
        ];
        foreach (var next in neighbours)
            checkNode(node, getNode(next.X, next.Y), target, open, walkLevel, straightCost);
        node.status = Node.Closed;
        node.version = findVer;
    }
}
