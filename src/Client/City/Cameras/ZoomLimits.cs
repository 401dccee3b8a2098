namespace kq.city;

/// <summary>
/// Orthographic sizes of a map camera. A pinch may go beyond the soft limits <paramref name="Min"/> and <paramref name="Max"/>, and springs
/// back to them; it never passes the hard ones.
/// </summary>
public readonly record struct ZoomLimits(float Min, float Max, float HardMin, float HardMax)
{
    public float ClampHard(float size) => Math.Max(HardMin, Math.Min(HardMax, size));

    public float ClampSoft(float size) => size > Max ? Max : Math.Max(Min, size);

    /// <summary>How far a size lies in the band below the soft minimum: 0 at its near edge, 1 at the hard limit; null outside it.</summary>
    public float? DepthBelow(float size) => size < Min && size >= HardMin ? (Min - size) / (Min - HardMin) : null;

    /// <summary>How far a size lies in the band above the soft maximum: 0 at its near edge, 1 at the hard limit; null outside it.</summary>
    public float? DepthAbove(float size) => size > Max && size <= HardMax ? (size - Max) / (HardMax - Max) : null;
}
