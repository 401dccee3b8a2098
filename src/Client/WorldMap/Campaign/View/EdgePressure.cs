/// <summary>Counts how long the view of the campaign map presses against each edge.</summary>
sealed class EdgePressure
{
    public enum Edge
    {
        Top,
        Bottom,
        Left,
        Right,
    }

    /// <summary>The count at which pressure from the map's momentum, without a drag, resets the counts of all edges to 1.</summary>
    const int MomentumLimit = 11;

    readonly int[] counts = new int[4];

    /// <summary>Whether momentum has reset the counts, and they have not all fallen to 0 since.</summary>
    public bool IsDischarging { get; set; }

    int this[Edge edge] => counts[(int)edge];

    public void Press(Edge edge, bool byMomentum)
    {
        counts[(int)edge]++;
        if (!byMomentum || IsDischarging || this[edge] < MomentumLimit)
            return;
        IsDischarging = true;
        Array.Fill(counts, 1);
    }

    /// <summary>Lowers the pressure; called once in each frame without a drag.</summary>
    public void Ease()
    {
        foreach (ref int count in counts.AsSpan())
            count = Math.Max(0, count - 1);
        if (!counts.AsSpan().ContainsAnyExcept(0))
            IsDischarging = false;
    }

    public void Clear() => Array.Clear(counts);

    /// <summary>
    /// Returns an edge whose pressure is above the limit, or null. A side wins over top or bottom only with more pressure.
    /// </summary>
    public Edge? Above(int limit)
    {
        Edge? level =
            this[Edge.Top] > limit ? Edge.Top
            : this[Edge.Bottom] > limit ? Edge.Bottom
            : null;
        int toBeat = level is { } edge ? this[edge] : limit;
        return this[Edge.Left] > toBeat ? Edge.Left
            : this[Edge.Right] > toBeat ? Edge.Right
            : level;
    }
}
