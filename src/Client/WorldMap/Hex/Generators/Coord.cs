/// <summary>A cell of the hexagonal map.</summary>
public readonly record struct Coord(int x, int y)
{
    /// <summary>
    /// Returns the neighbour in a direction, clockwise from 0, the upper right, to 5, the upper left. Up is the row before.
    /// </summary>
    public Coord NeerCoord(int dir)
    {
        int right = x + (y & 1);
        return dir switch
        {
            0 => new(right, y - 1),
            1 => new(x + 1, y),
            2 => new(right, y + 1),
            3 => new(right - 1, y + 1),
            4 => new(x - 1, y),
            5 => new(right - 1, y - 1),
            _ => default,
        };
    }

    public bool IsSame(Coord other) => this == other;
}
