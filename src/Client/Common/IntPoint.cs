namespace kq.game.model;

/// <summary>A grid point with the distances of maps and path finding.</summary>
[LuaVisible("IntPoint")]
public class IntPoint
{
    public int x;
    public int y;

    public IntPoint() { }

    public IntPoint(int x, int y)
    {
        this.x = x;
        this.y = y;
    }

    public float distance(IntPoint to) => (float)Math.Sqrt(Squared(to));

    public float distance2(IntPoint to) => Squared(to);

    /// <summary>Returns the larger of the distances in x and in y.</summary>
    public float skillDistance(IntPoint to) => Math.Max(Math.Abs(x - to.x), Math.Abs(y - to.y));

    public override string ToString() => x + "," + y;

    public IntPoint clone() => new(x, y);

    int Squared(IntPoint to) => (x - to.x) * (x - to.x) + (y - to.y) * (y - to.y);
}
