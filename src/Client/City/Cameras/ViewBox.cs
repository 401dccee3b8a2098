namespace kq.city;

/// <summary>An upright rectangle of the world: what a map camera sees, or the background that it must not look beyond.</summary>
public readonly record struct ViewBox(float Left, float Top, float Right, float Bottom)
{
    public Vector2 Centre => new((Left + Right) / 2, (Top + Bottom) / 2);

    /// <param name="inset">The amount taken off the orthographic size.</param>
    public static ViewBox SeenBy(Camera camera, float inset)
    {
        float height = camera.OrthographicSize - inset;
        var place = camera.Transform;
        var half = (place.Right * (camera.Aspect * height)) - (place.Up * height);
        return Between(place.Position - half, place.Position + half);
    }

    public static ViewBox Between(Vector3 topLeft, Vector3 bottomRight) => new(topLeft.X, topLeft.Y, bottomRight.X, bottomRight.Y);

    public ViewBox Moved(Vector2 by) => new(Left + by.X, Top + by.Y, Right + by.X, Bottom + by.Y);

    /// <summary>Shortens a move so that this box stops at the side of the bounds that it heads for.</summary>
    public Vector2 LimitMove(Vector2 move, ViewBox bounds) =>
        new(
            move.X < 0 ? Math.Max(move.X, bounds.Left - Left) : Math.Min(move.X, bounds.Right - Right),
            move.Y < 0 ? Math.Max(move.Y, bounds.Bottom - Bottom) : Math.Min(move.Y, bounds.Top - Top)
        );

    /// <summary>The move that brings this box back into the bounds; zero when it is inside.</summary>
    public Vector2 WayInto(ViewBox bounds) =>
        new(WayInto(Left, Right, bounds.Left, bounds.Right), WayInto(Bottom, Top, bounds.Bottom, bounds.Top));

    /// <summary>Returns the sum of the pushes by which each side of the bounds would move this box back inside.</summary>
    public Vector2 PushFrom(ViewBox bounds) =>
        new(Push(Left, Right, bounds.Left, bounds.Right), Push(Bottom, Top, bounds.Bottom, bounds.Top));

    /// <summary>
    /// Returns the move into the bounds along one axis. A box larger than the bounds is centred, or it would swing between both sides.
    /// </summary>
    static float WayInto(float low, float high, float lowest, float highest) =>
        high - low > highest - lowest ? (lowest + highest - low - high) / 2 : Push(low, high, lowest, highest);

    static float Push(float low, float high, float lowest, float highest) => Math.Max(0, lowest - low) - Math.Max(0, high - highest);
}
