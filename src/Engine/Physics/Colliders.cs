/*
 * Finds where a ray in a collider's local space enters a box, a capsule or a triangle mesh; a flat
 * polygon answers point queries instead. OnEnabled adds a collider to Physics and OnDisabled
 * removes it. Results count in lengths of the ray's direction, so 2 means Origin + 2 * Direction.
 * Callers must test the sign rather than compare with -1, since boxes and capsules can return
 * other negative numbers.
 */
namespace Engine;

public abstract class Collider : Component
{
    /// <summary>Where a local ray enters, in lengths of its direction; negative for a miss.</summary>
    internal abstract float Cast(Ray ray);

    protected override void OnEnabled() => Physics.Add(this);

    protected override void OnDisabled() => Physics.Remove(this);
}

public sealed class BoxCollider : Collider
{
    [Authored]
    public Vector3 Center { get; set; }

    [Authored]
    public Vector3 Size { get; set; } = Vector3.One;

    internal override float Cast(Ray ray)
    {
        var half = Vector3.Abs(Size) / 2;
        var from = ray.Origin - Center;
        float enter = float.NegativeInfinity;
        float leave = float.PositiveInfinity;
        for (int axis = 0; axis < 3; axis++)
        {
            // A ray parallel to these two faces never crosses them; dividing by zero would give
            // NaN for a start exactly on a face.
            if (ray.Direction[axis] == 0)
            {
                if (MathF.Abs(from[axis]) > half[axis])
                    return -1;
                continue;
            }
            float a = (-half[axis] - from[axis]) / ray.Direction[axis];
            float b = (half[axis] - from[axis]) / ray.Direction[axis];
            enter = MathF.Max(enter, MathF.Min(a, b));
            leave = MathF.Min(leave, MathF.Max(a, b));
        }
        return enter <= leave ? enter : -1;
    }
}

/// <summary>A standing capsule: half balls on both ends of a cylinder along y.</summary>
public sealed class CapsuleCollider : Collider
{
    [Authored]
    public Vector3 Center { get; set; }

    [Authored]
    public float Radius { get; set; } = 0.5f;

    /// <summary>Both half balls included.</summary>
    [Authored]
    public float Height { get; set; } = 2;

    /// <summary>
    /// Distance from the center to the center of each half ball: 2 / 2 - 0.5 = 0.5 by default. A
    /// Height below twice the Radius gives 0, so the shape becomes a ball.
    /// </summary>
    float Middle => MathF.Max(0, Height / 2 - Radius);

    internal override float Cast(Ray ray)
    {
        var start = ray.Origin - Center;
        // Without this test, a ray starting inside a long capsule could report the entry into an
        // end ball as a hit.
        if (Holds(start))
            return -1;
        // Dropping Y turns the ball test into one for an endless upright cylinder, with distances
        // still in lengths of the full direction. A vertical ray gets -1 here and is left to the
        // end balls.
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

    /// <summary>Where the ray enters a ball about zero.</summary>
    float Nearest(Vector3 start, Vector3 direction)
    {
        float a = direction.LengthSquared();
        float b = Vector3.Dot(start, direction);
        float c = start.LengthSquared() - Radius * Radius;
        float root = b * b - a * c;
        return a == 0 || root < 0 ? -1 : (-b - MathF.Sqrt(root)) / a;
    }
}

/// <summary>The triangles of a mesh, by default those of the <see cref="MeshFilter"/> beside it; both sides count.</summary>
public sealed class MeshCollider : Collider
{
    [Authored]
    public Mesh? Mesh { get; set; }

    Mesh? Shape => Mesh != null ? Mesh : GetComponent<MeshFilter>()?.Mesh;

    internal override float Cast(Ray ray)
    {
        if (Shape is not { } mesh)
            return -1;
        var vertices = mesh.Vertices;
        var triangles = mesh.Triangles;
        float nearest = float.PositiveInfinity;
        for (int i = 0; i + 2 < triangles.Length; i += 3)
        {
            float at = Cast(ray, vertices[triangles[i]], vertices[triangles[i + 1]], vertices[triangles[i + 2]]);
            if (at >= 0 && at < nearest)
                nearest = at;
        }
        return float.IsPositiveInfinity(nearest) ? -1 : nearest;
    }

    static float Cast(Ray ray, Vector3 a, Vector3 b, Vector3 c)
    {
        var ab = b - a;
        var ac = c - a;
        var from = ray.Origin - a;
        var p = Vector3.Cross(ray.Direction, ac);
        float size = Vector3.Dot(ab, p);
        // Zero means that the ray runs parallel to the triangle or that the triangle has no area.
        // Either sign goes on, so both sides can be hit.
        if (size == 0)
            return -1;
        float u = Vector3.Dot(from, p) / size;
        if (u is < 0 or > 1)
            return -1;
        var q = Vector3.Cross(from, ab);
        float v = Vector3.Dot(ray.Direction, q) / size;
        // u and v are the shares of ab and ac at the hit point; a sum above 1 lies beyond the edge
        // from b to c.
        return v < 0 || u + v > 1 ? -1 : Vector3.Dot(ac, q) / size;
    }
}

/// <summary>A flat outline in the object's own xy plane. It answers for points; rays pass through it.</summary>
public sealed class PolygonCollider2D : Collider
{
    [Authored]
    public Vector2[] Points { get; set; } = [];

    public bool Contains(Vector2 world)
    {
        var p = Transform.InverseTransformPoint(new(world, Transform.Position.Z));
        bool inside = false;
        for (int i = 0, j = Points.Length - 1; i < Points.Length; j = i++)
        {
            var (a, b) = (Points[i], Points[j]);
            // Each edge crossed to the right of the point flips the answer. Comparing both ends
            // with the same > counts a shared corner once and skips level edges, which would
            // divide by zero.
            if (a.Y > p.Y != b.Y > p.Y && p.X < (b.X - a.X) * (p.Y - a.Y) / (b.Y - a.Y) + a.X)
                inside = !inside;
        }
        return inside;
    }

    internal override float Cast(Ray ray) => -1;
}
