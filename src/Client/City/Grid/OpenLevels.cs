namespace kq.city;

/// <summary>
/// The area of a city or siege map that each level opens. The distinct values of the mark layer, ascending, are the limits of levels 0, 1,
/// 2 and so on; a cell is open when its mark is not 0 and not above the limit.
/// </summary>
public sealed class OpenLevels(ByteLayerRecord marks)
{
    public List<uint> Limits { get; } = marks.DistinctValues();

    /// <summary>Returns a cell's state at a level. Levels beyond the last use the last limit; cells outside the map are closed.</summary>
    public OpenState StateOf(int x, int y, int level) => StateOf(marks.CellAt(x, y), LimitOf(Limits, level));

    public static uint LimitOf(List<uint> limits, int level) => limits.Count == 0 ? 0 : limits[Math.Clamp(level, 0, limits.Count - 1)];

    public static OpenState StateOf(int mark, uint limit)
    {
        if (mark == 0 || mark > limit)
            return OpenState.Closed;
        return mark == limit ? OpenState.OuterRing : OpenState.Inside;
    }
}
