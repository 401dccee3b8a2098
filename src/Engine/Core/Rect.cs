/*
 * An axis-aligned rectangle stored as lowest corner and size, from which its far edges and center
 * are computed.
 */
namespace Engine;

[LuaValue("x", "y", "width", "height")]
public readonly record struct Rect(float X, float Y, float Width, float Height)
{
    public float XMax => X + Width;
    public float YMax => Y + Height;
    public Vector2 Position => new(X, Y);
    public Vector2 Size => new(Width, Height);
    public Vector2 Center => new(X + Width / 2, Y + Height / 2);

    /// <summary>
    /// Half-open, so a point on the border between two adjoining rectangles belongs to just one.
    /// </summary>
    public bool Contains(Vector2 p) => p.X >= X && p.X < XMax && p.Y >= Y && p.Y < YMax;

    /// <summary>Whether the rectangles share an area; touching edges do not count.</summary>
    public bool Overlaps(Rect o) => Math.Min(XMax, o.XMax) > Math.Max(X, o.X) && Math.Min(YMax, o.YMax) > Math.Max(Y, o.Y);
}
