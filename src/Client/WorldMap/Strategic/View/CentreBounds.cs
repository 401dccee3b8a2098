using kq.city;

namespace SLG;

/// <summary>Where the centre of the world map's view may be: a rectangle of cells, which is a diamond on the screen.</summary>
readonly record struct CentreBounds(Cell Min, Cell Max)
{
    public Cell Clamp(Cell cell) => new(Clamp(cell.X, Min.X, Max.X), Clamp(cell.Y, Min.Y, Max.Y));

    /// <summary>Brings a map point that has left the diamond back into it. Returns whether the point was outside.</summary>
    /// <param name="slope">Units across for each unit down, along the diamond's edges.</param>
    /// <param name="setBack">How far a point beyond an edge is moved along that edge, towards the top or bottom corner.</param>
    public bool HoldAtOutline(ref Vector2 point, DiamondGrid grid, float slope, float setBack)
    {
        var top = grid.CentreOf(Min.X, Min.Y);
        var right = grid.CentreOf(Max.X, Min.Y);
        var left = grid.CentreOf(Min.X, Max.Y);
        var bottom = grid.CentreOf(Max.X, Max.Y);
        Vector2? passedCorner =
            point.Y > top.Y ? top
            : point.Y < bottom.Y ? bottom
            : point.X < left.X ? left
            : point.X > right.X ? right
            : null;
        if (passedCorner is { } corner)
        {
            point = corner;
            return true;
        }

        bool isUpperHalf = point.Y > right.Y;
        float halfWidth = Math.Abs(point.Y - (isUpperHalf ? top.Y : bottom.Y)) * slope;
        if (Math.Abs(point.X - top.X) <= halfWidth)
            return false;
        float across = halfWidth - setBack;
        point.X = point.X > top.X ? top.X + across : top.X - across;
        point.Y = isUpperHalf ? top.Y - across / slope : bottom.Y + across / slope;
        return true;
    }

    /// <summary>
    /// Clamps to limits that may cross, as they do when a block is larger than the map; the result then lies between them.
    /// </summary>
    static int Clamp(int value, int low, int high) => low > high ? (low + high) / 2 : Math.Clamp(value, low, high);
}
