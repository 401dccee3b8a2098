namespace kq.city;

/// <summary>
/// The area of a city or siege map that each level opens. The distinct values of the mark layer, ascending, are the limits of levels 0, 1,
/// 2 and so on; a cell is open when its mark is not 0 and not above the limit.
/// </summary>
public sealed class OpenLevels(ByteLayerRecord marks)
{
    public List<uint> Limits { get; } = marks.DistinctValues();

    /// <summary>Levels beyond the last have its limit. Outside the map all is closed.</summary>
    public OpenState StateOf(int x, int y, int level)
    {
        int mark = marks.CellAt(x, y);
        if (mark == 0)
            return OpenState.Closed;
        uint limit = Limits[Math.Clamp(level, 0, Limits.Count - 1)];
        if (mark > limit)
            return OpenState.Closed;
        return mark == limit ? OpenState.OuterRing : OpenState.Inside;
    }
}
