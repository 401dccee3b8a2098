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

    /// <summary>
    /// Shortens a move so that this box stops at the side of the bounds that it heads for. A box that is larger than the bounds, as on a
    /// small map, stops where it would no longer show all of them.
    /// </summary>
    public Vector2 LimitMove(Vector2 move, ViewBox bounds)
    {
        var (x, y) = (RoomX(bounds), RoomY(bounds));
        return new(
            move.X < 0 ? Math.Max(move.X, x.Least) : Math.Min(move.X, x.Most),
            move.Y < 0 ? Math.Max(move.Y, y.Least) : Math.Min(move.Y, y.Most)
        );
    }

    /// <summary>The move that brings this box back into the bounds; zero when it is inside.</summary>
    public Vector2 WayInto(ViewBox bounds) =>
        new(WayInto(Left, Right, bounds.Left, bounds.Right), WayInto(Bottom, Top, bounds.Bottom, bounds.Top));

    /// <summary>
    /// The shortest move after which this box lies in the bounds, or, when it is larger, shows all of them; zero when it does already.
    /// </summary>
    public Vector2 PushFrom(ViewBox bounds)
    {
        var (x, y) = (RoomX(bounds), RoomY(bounds));
        return new(Math.Clamp(0, x.Least, x.Most), Math.Clamp(0, y.Least, y.Most));
    }

    (float Least, float Most) RoomX(ViewBox bounds) => Room(Left, Right, bounds.Left, bounds.Right);

    (float Least, float Most) RoomY(ViewBox bounds) => Room(Bottom, Top, bounds.Bottom, bounds.Top);

    /// <summary>Returns the moves along one axis between which this box and the bounds lie one within the other.</summary>
    static (float Least, float Most) Room(float low, float high, float lowest, float highest)
    {
        float toLowest = lowest - low;
        float toHighest = highest - high;
        return toLowest <= toHighest ? (toLowest, toHighest) : (toHighest, toLowest);
    }

    /// <summary>
    /// Returns the move into the bounds along one axis. A box larger than the bounds is centred, or it would swing between both sides.
    /// </summary>
    static float WayInto(float low, float high, float lowest, float highest)
    {
        var (least, most) = Room(low, high, lowest, highest);
        return high - low > highest - lowest ? (least + most) / 2 : Math.Clamp(0, least, most);
    }
}
