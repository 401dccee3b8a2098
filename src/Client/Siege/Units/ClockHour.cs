namespace kq.siege;

/// <summary>The directions of soldiers on the flat maps: 12 is up the screen, 3 right, 6 down.</summary>
static class ClockHour
{
    public const int None = 0;

    public static int Towards(Vector2 from, Vector2 target)
    {
        var way = target - from;
        if (way == Vector2.Zero)
            return None;
        if (way.X == 0)
            return way.Y > 0 ? 12 : 6;
        // the hour of the line through both points; the opposite hour has the same slope
        int hourOfSlope = float.RadiansToDegrees(MathF.Atan(way.Y / way.X)) switch
        {
            > 75 => 0,
            > 45 => 1,
            > 15 => 2,
            > -15 => 3,
            > -45 => 4,
            > -75 => 5,
            _ => 6,
        };
        if (way.X < 0)
            return hourOfSlope + 6;
        return hourOfSlope == 0 ? 12 : hourOfSlope;
    }
}
