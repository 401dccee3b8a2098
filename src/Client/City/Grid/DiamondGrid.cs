namespace kq.city;

/// <summary>
/// The geometry of city, siege and world map: cells are diamonds of <paramref name="Width"/> by <paramref name="Height"/> map units.
/// The map's top corner is the origin of its own space, and cell (0, 0) lies just below it.
/// </summary>
public readonly record struct DiamondGrid(float Width, float Height)
{
    /// <summary>
    /// The tolerance at edges, in cells: a point that was computed to lie on an edge may have been rounded to either side.
    /// </summary>
    const double EdgeTolerance = 1e-4;

    /// <param name="spriteScale">Pixels per map unit.</param>
    public static DiamondGrid Of(MapRecord map, float spriteScale) => new(map.tileWidth / spriteScale, map.tileHeight / spriteScale);

    /// <summary>The grid of half cells: cell (x, y) consists of those from (2x, 2y) to (2x + 1, 2y + 1).</summary>
    public DiamondGrid Halves => new(Width / 2, Height / 2);

    public Vector2 CentreOf(int x, int y) => CentreOfFootprint(x, y, 1);

    /// <summary>The centre of a square of cells whose base cell, the one with the lowest x and y, is given.</summary>
    public Vector2 CentreOfFootprint(int x, int y, int side) => new(Width * (x - y) * 0.5f, Height * (x + y + side) * -0.5f);

    /// <summary>Returns the cell that contains a point. A point on an edge belongs to the cell with the larger index.</summary>
    public Cell CellAt(Vector2 point)
    {
        double right = point.X / (double)Width;
        double down = -point.Y / (double)Height;
        return new((int)Math.Floor(down + right + EdgeTolerance), (int)Math.Floor(down - right + EdgeTolerance));
    }
}
