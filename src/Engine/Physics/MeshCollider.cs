/*
 * Finds the nearest place where a ray meets a triangle of the mesh, by testing them one after
 * another, so the cost grows with the triangle count. Without a mesh the ray misses.
 */
namespace Engine;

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
        float nearest = float.PositiveInfinity;
        for (int i = 0; i < mesh.Triangles.Length; i += 3)
        {
            // A triangle that the mesh does not yield is skipped, and the rest still count.
            if (!mesh.TryGetTriangle(i, out int a, out int b, out int c))
                continue;
            float at = Cast(ray, vertices[a], vertices[b], vertices[c]);
            // Triangles behind the start give negative distances, which must not win as the
            // nearest.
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
        if (size == 0)
            return -1;
        float u = Vector3.Dot(from, p) / size;
        if (u is < 0 or > 1)
            return -1;
        var q = Vector3.Cross(from, ab);
        float v = Vector3.Dot(ray.Direction, q) / size;
        // The point is inside only if u, v and 1 - u - v are all at least 0.
        return v < 0 || u + v > 1 ? -1 : Vector3.Dot(ac, q) / size;
    }
}
