/// <summary>
/// The hexagonal grid: corners point along z, row y lies at z = -192 y, and odd rows are shifted half a column towards +x.
/// </summary>
public static class SLGUtil
{
    public const float gridRadius = 128;

    /// <summary>
    /// The distance between two cells of a row. The factor is not the root of 3: map files and pictures are made for 1.723.
    /// </summary>
    public const float unitX = gridRadius * 1.723f;
    public const float unitZ = gridRadius * 1.5f;
    public const float unitRatio = unitX / unitZ;
    public const float unitRatioSqr = unitRatio * unitRatio;

    /// <summary>A point within this fraction of a row's height from the row's middle always belongs to that row.</summary>
    public const float DEVIDE = 1 / 3f;
    public const int backWidthHalf = 2048;
    public const int backWidth = 4096;
    public const ushort WATER_ID = 100;
    public const ushort WATER_PREFIX = 10000;

    /// <summary>The most cells that a side of the map may have.</summary>
    public const int gridWidth = 512;
    public const int TYPE_TREE = 3;
    public const int TYPE_HILL = 2;

    /// <summary>The corners of a cell relative to its centre, clockwise from the upper left.</summary>
    public static readonly Vector3[] Corners =
    [
        new(-unitX / 2, 0, gridRadius / 2),
        new(0, 0, gridRadius),
        new(unitX / 2, 0, gridRadius / 2),
        new(unitX / 2, 0, -gridRadius / 2),
        new(0, 0, -gridRadius),
        new(-unitX / 2, 0, -gridRadius / 2),
    ];

    /// <summary>Offsets to the six neighbours, for even and for odd rows.</summary>
    static readonly (int X, int Y)[][] GRID_NEIGHBOR =
    [
        [(-1, -1), (-1, 0), (-1, 1), (0, -1), (0, 1), (1, 0)],
        [(-1, 0), (0, -1), (0, 1), (1, -1), (1, 0), (1, 1)],
    ];

    public static Vector3 gridToReal(int x, int y) => new((x + y % 2 * 0.5f) * unitX, 0, -unitZ * y);

    public static (int X, int Y) realToGrid(Vector3 point)
    {
        float row = point.Z / -unitZ;
        float column = point.X / unitX;
        int y = (int)MathF.Floor(row + 0.5f);
        int x = (int)MathF.Floor(column + (1 - y % 2) * 0.5f);
        float offRow = row - y;
        if (MathF.Abs(offRow) <= DEVIDE)
            return (x, y);

        float offColumn = column - (x + y % 2 * 0.5f);
        int rowStep = offRow >= 0 ? 1 : -1;
        float offNeighbour = (offColumn >= 0 ? 0.5f : -0.5f) - offColumn;
        if (Squared(offColumn, offRow) > Squared(offNeighbour, rowStep - offRow))
        {
            x += y % 2 - (offColumn <= 0 ? 1 : 0);
            y += rowStep;
        }
        return (Math.Min(x, gridWidth - 1), Math.Min(y, gridWidth - 1));

        static float Squared(float columns, float rows) => columns * columns * unitRatioSqr + rows * rows;
    }

    /// <summary>Returns the number of steps between two cells over open ground.</summary>
    public static int gridDist(int x1, int y1, int x2, int y2)
    {
        int across = (x1 - y1 / 2) - (x2 - y2 / 2);
        int down = y1 - y2;
        return (across >= 0) == (down >= 0) ? Math.Abs(across + down) : Math.Max(Math.Abs(across), Math.Abs(down));
    }

    public static IEnumerable<(int X, int Y)> Neighbours(int x, int y) =>
        GRID_NEIGHBOR[y & 1].Select(offset => (x + offset.X, y + offset.Y));

    /// <summary>The cells of a block that lie in the grid, column by column.</summary>
    public static IEnumerable<(int X, int Y)> CellsOfBlock(int blockX, int blockY, int blockWidth, int blockHeight, int side)
    {
        for (int x = Math.Max(0, blockX * blockWidth); x < Math.Min(side, (blockX + 1) * blockWidth); x++)
        for (int y = Math.Max(0, blockY * blockHeight); y < Math.Min(side, (blockY + 1) * blockHeight); y++)
            yield return (x, y);
    }
}
