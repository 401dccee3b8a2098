namespace rpg;

/// <summary>
/// The path finder of the exploration map: A* over the eight neighbours of each cell. A diagonal step costs a tenth of a straight one, so
/// paths prefer diagonals and are not always the shortest. Among equal costs, the cell that was reached first goes first.
/// </summary>
public class RpgAStarTools
{
    public const int STEP = 10;
    public const int OBLIQUE = 1;

    public int w;
    public int h;

    /// <summary>The callback for every cell that a search closes.</summary>
    public Action<int, int, Color>? setNodeColor;

    /// <summary>The points that the last search reached, in that order.</summary>
    readonly List<Point> reached = [];

    /// <summary>
    /// For each cell: 0 while it is not reached, else its position in <see cref="reached"/> plus 1; negative once it is closed.
    /// </summary>
    readonly int[,] marks;

    /// <summary>
    /// The open list: positions in <see cref="reached"/> by cost. A point whose cost fell is queued again; its outdated entry is
    /// skipped, because the point is closed by then.
    /// </summary>
    readonly PriorityQueue<int, long> open = new();

    /// <param name="grid">The cells by column and row; anything but 0 is blocked.</param>
    public RpgAStarTools(int[,] grid)
    {
        RpgAStarToolsArray = grid;
        w = grid.GetLength(0);
        h = grid.GetLength(1);
        marks = new int[w, h];
    }

    public int[,] RpgAStarToolsArray { get; }

    /// <summary>
    /// Returns the point of the walker's cell, whose <see cref="Point.ParentPoint"/> leads step by step to the target; null when there is
    /// no path or nowhere to go. A blocked target gives way to the nearest free cell towards the walker.
    /// </summary>
    /// <param name="start">The target.</param>
    /// <param name="end">The walker's cell.</param>
    public Point? FindPath(Point start, Point end, bool IsIgnoreCorner)
    {
        ForgetLastSearch();
        var target = CanReach(start.X, start.Y) ? start : GetCanReachPoint(start, end);
        if ((target.X == end.X && target.Y == end.Y) || !CanReach(end.X, end.Y) || !CanReach(target.X, target.Y))
            return null;
        Add(end);
        while (CloseCheapest() is { } current)
        {
            for (int x = current.X - 1; x <= current.X + 1; x++)
            for (int y = current.Y - 1; y <= current.Y + 1; y++)
                if (CanReach(current, x, y, IsIgnoreCorner))
                    Reach(current, x, y, target);
            if (marks[target.X, target.Y] > 0)
                return PathTo(target, current);
        }
        return null;
    }

    /// <summary>Whether the cell lies in the grid and is free.</summary>
    public bool CanReach(int x, int y) => x >= 0 && x < w && y >= 0 && y < h && RpgAStarToolsArray[x, y] == 0;

    /// <summary>
    /// Whether a neighbour is free and not closed. A diagonal step also needs both cells beside it free, unless it may cut corners.
    /// </summary>
    public bool CanReach(Point from, int x, int y, bool IsIgnoreCorner)
    {
        if (!CanReach(x, y) || marks[x, y] < 0)
            return false;
        return IsIgnoreCorner || !IsDiagonal(from, x, y) || (CanReach(from.X, y) && CanReach(x, from.Y));
    }

    /// <summary>The neighbours that a search would step to, column by column.</summary>
    public List<Point> SurrroundPoints(Point point, bool IsIgnoreCorner)
    {
        var neighbours = new List<Point>();
        for (int x = point.X - 1; x <= point.X + 1; x++)
        for (int y = point.Y - 1; y <= point.Y + 1; y++)
            if ((x != point.X || y != point.Y) && CanReach(point, x, y, IsIgnoreCorner))
                ListHelper.Add(neighbours, x, y);
        return neighbours;
    }

    /// <summary>
    /// Returns the free cell nearest to the click within the rectangle that the two cells span; the click when none is free. Among equally
    /// near cells, the first one found wins.
    /// </summary>
    public Point GetCanReachPoint(Point click, Point curPoint)
    {
        var best = click;
        int bestDistance = int.MaxValue;
        for (int x = Math.Min(click.X, curPoint.X); x <= Math.Max(click.X, curPoint.X); x++)
        for (int y = Math.Min(click.Y, curPoint.Y); y <= Math.Max(click.Y, curPoint.Y); y++)
        {
            int distance = (x - click.X) * (x - click.X) + (y - click.Y) * (y - click.Y);
            if (distance >= bestDistance || !CanReach(x, y))
                continue;
            best = new Point(x, y);
            bestDistance = distance;
        }
        return best;
    }

    static bool IsDiagonal(Point from, int x, int y) => x != from.X && y != from.Y;

    static int CalcH(Point target, int x, int y) => (Math.Abs(x - target.X) + Math.Abs(y - target.Y)) * STEP;

    /// <summary>Reverses the links that lead from the target to the walker, and returns the walker's point.</summary>
    static Point PathTo(Point target, Point last)
    {
        target.ParentPoint = null;
        var next = target;
        for (Point? step = last; step != null; )
        {
            var before = step.ParentPoint;
            step.ParentPoint = next;
            next = step;
            step = before;
        }
        return next;
    }

    void ForgetLastSearch()
    {
        Array.Clear(marks);
        reached.Clear();
        open.Clear();
    }

    void Reach(Point from, int x, int y, Point target)
    {
        int cost = from.G + (IsDiagonal(from, x, y) ? OBLIQUE : STEP);
        int position = marks[x, y] - 1;
        if (position < 0)
        {
            var point = new Point(x, y) { H = CalcH(target, x, y) };
            Link(point);
            Add(point);
        }
        else if (cost < reached[position].G)
        {
            Link(reached[position]);
            Enqueue(position);
        }

        void Link(Point point)
        {
            point.ParentPoint = from;
            point.G = cost;
            point.CalcF();
        }
    }

    void Add(Point point)
    {
        reached.Add(point);
        marks[point.X, point.Y] = reached.Count;
        Enqueue(reached.Count - 1);
    }

    void Enqueue(int position) => open.Enqueue(position, ((long)reached[position].F << 32) + position);

    Point? CloseCheapest()
    {
        while (open.TryDequeue(out int position, out _))
        {
            var point = reached[position];
            if (marks[point.X, point.Y] < 0)
                continue;
            marks[point.X, point.Y] = -1;
            setNodeColor?.Invoke(point.X, point.Y, Color.Black);
            return point;
        }
        return null;
    }
}
