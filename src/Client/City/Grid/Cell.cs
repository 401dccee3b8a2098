namespace kq.city;

/// <summary>A cell of a diamond grid. On the screen x runs down to the right and y down to the left.</summary>
public readonly record struct Cell(int X, int Y)
{
    const int ObjectKeyStep = 1024;
    const int OccupancyKeyStep = 1000;

    /// <summary>The key by which scripts name the place of a building or tree, and the siege its attack spots.</summary>
    public int ObjectKey => X * ObjectKeyStep + Y;

    /// <summary>The key of the occupancy tables; never mixed with <see cref="ObjectKey"/>.</summary>
    public int OccupancyKey => X * OccupancyKeyStep + Y;

    /// <summary>The cell as a vector, the form in which scripts and the occupancy table pass cells.</summary>
    public Vector2 Position => new(X, Y);

    /// <summary>Returns the cell of a position, with each coordinate truncated towards zero.</summary>
    public static Cell Of(Vector2 position) => new((int)position.X, (int)position.Y);

    public static Cell OfObjectKey(int key) => new(key / ObjectKeyStep, key % ObjectKeyStep);

    /// <summary>Whether a test holds for every cell of the square that begins here; true for a side of 0 or less.</summary>
    public bool AllOfSquare(int side, Func<int, int, bool> test)
    {
        for (int i = 0; i < side; i++)
        for (int j = 0; j < side; j++)
            if (!test(X + i, Y + j))
                return false;
        return true;
    }
}
