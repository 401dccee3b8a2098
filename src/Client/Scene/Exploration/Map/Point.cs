namespace rpg;

/// <summary>A cell of the path finder's search, and a step of the path that it finds.</summary>
[LuaVisible("rpg.Point")]
public class Point(int x, int y) : IComparable<Point>
{
    public int X = x;
    public int Y = y;

    /// <summary>The cost from the walker's cell.</summary>
    public int G;

    /// <summary>The estimated cost to the target.</summary>
    public int H;
    public int F;

    /// <summary>During the search, the point that this one was reached from. In a path, the next step; null at the target.</summary>
    public Point? ParentPoint;

    public void CalcF() => F = G + H;

    public int CompareTo(Point? other) => other == null ? 1 : F.CompareTo(other.F);
}
