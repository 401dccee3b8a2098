namespace rpg;

/// <summary>Lists of points, searched by cell.</summary>
[LuaVisible("rpg.ListHelper")]
public static class ListHelper
{
    public static bool Exists(List<Point> list, Point point) => Exists(list, point.X, point.Y);

    public static bool Exists(List<Point> list, int x, int y) => list.Exists(p => p.X == x && p.Y == y);

    public static void Add(List<Point> list, int x, int y) => list.Add(new Point(x, y));

    /// <summary>Returns the first point of the list that has the same cell, or null.</summary>
    public static Point? Get(List<Point> list, Point point) => list.Find(p => p.X == point.X && p.Y == point.Y);
}
