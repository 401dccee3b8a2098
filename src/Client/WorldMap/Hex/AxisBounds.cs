namespace kq.ui.view;

/// <summary>The values that the centre of the hexagonal map's view may have along one axis, so that the screen ends at the map's rim.</summary>
readonly record struct AxisBounds(float Min, float Max)
{
    /// <param name="mapMin">With <paramref name="mapMax"/>, where the map ends.</param>
    /// <param name="screenMin">With <paramref name="screenMax"/>, where the screen ends, relative to its centre.</param>
    public static AxisBounds Of(float mapMin, float mapMax, float screenMin, float screenMax)
    {
        float min = mapMin - screenMin;
        float max = mapMax - screenMax;
        float middle = (min + max) / 2;
        return min <= max ? new(min, max) : new(middle, middle); // a map that is smaller than the screen stays in its middle
    }

    /// <summary>Brings a new centre inside. A centre that is outside already may stay there and come back, but goes no further out.</summary>
    public float Hold(float wanted, float current) => Math.Clamp(wanted, Math.Min(Min, current), Math.Max(Max, current));
}
