namespace Engine;

/// <summary>A standing capsule: half balls on both ends of a cylinder along y.</summary>
public sealed class CapsuleCollider : Collider
{
    [Authored]
    public Vector3 Center { get; set; }

    [Authored]
    public float Radius { get; set; } = 0.5f;

    /// <summary>The total height, both half balls included.</summary>
    [Authored]
    public float Height { get; set; } = 2;

    float Middle => MathF.Max(0, Height / 2 - Radius);

    internal override float Cast(Ray ray)
    {
        var start = ray.Origin - Center;
        if (Holds(start))
            return -1;
        float side = Nearest(start with { Y = 0 }, ray.Direction with { Y = 0 });
        if (side >= 0 && MathF.Abs(start.Y + ray.Direction.Y * side) <= Middle)
            return side;
        float top = Nearest(start - new Vector3(0, Middle, 0), ray.Direction);
        float bottom = Nearest(start + new Vector3(0, Middle, 0), ray.Direction);
        return top < 0 ? bottom
            : bottom < 0 ? top
            : MathF.Min(top, bottom);
    }

    bool Holds(Vector3 p) => Vector3.DistanceSquared(p, new(0, Math.Clamp(p.Y, -Middle, Middle), 0)) < Radius * Radius;

    /// <summary>Returns where the ray enters a sphere around the origin; negative for a miss.</summary>
    float Nearest(Vector3 start, Vector3 direction)
    {
        float a = direction.LengthSquared();
        float b = Vector3.Dot(start, direction);
        float c = start.LengthSquared() - Radius * Radius;
        float root = b * b - a * c;
        return a == 0 || root < 0 ? -1 : (-b - MathF.Sqrt(root)) / a;
    }
}
