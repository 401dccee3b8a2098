namespace Engine;

public readonly record struct RaycastHit(Vector3 Point, float Distance, Collider? Collider)
{
    public GameObject? GameObject => Collider?.GameObject;
    public Transform? Transform => Collider?.Transform;
}

/// <summary>
/// Rays against colliders, which follow their transforms within the frame. A collider that holds the ray's origin is not hit.
/// </summary>
public static class Physics
{
    /// <summary>The mask of all layers but "Ignore Raycast".</summary>
    public const int DefaultMask = ~(1 << Layers.IgnoreRay);

    static readonly List<Collider> colliders = [];

    /// <summary>Finds the nearest hit. A miss returns false and leaves the point at zero.</summary>
    public static bool Raycast(Ray ray, out RaycastHit hit, float distance = float.PositiveInfinity, int mask = DefaultMask)
    {
        hit = default;
        ray = Normal(ray);
        foreach (var collider in colliders)
        {
            if (Hit(collider, ray, distance, mask) is not { } found)
                continue;
            hit = found;
            distance = found.Distance;
        }
        return hit.Collider is not null;
    }

    /// <summary>Returns all hits, in no particular order.</summary>
    public static RaycastHit[] RaycastAll(Ray ray, float distance = float.PositiveInfinity, int mask = DefaultMask)
    {
        var hits = Scratch<RaycastHit>.Rent();
        ray = Normal(ray);
        foreach (var collider in colliders)
            if (Hit(collider, ray, distance, mask) is { } found)
                hits.Add(found);
        var result = hits.ToArray();
        Scratch<RaycastHit>.Return(hits);
        return result;
    }

    internal static void Add(Collider c) => colliders.Add(c);

    internal static void Remove(Collider c) => colliders.Remove(c);

    static Ray Normal(Ray ray) => ray.Direction == Vector3.Zero ? ray : ray with { Direction = Vector3.Normalize(ray.Direction) };

    static RaycastHit? Hit(Collider c, Ray ray, float distance, int mask)
    {
        if ((mask & 1 << c.GameObject.Layer) == 0 || c.IsDestroyPending)
            return null;
        try
        {
            // lengths along the ray are the same in both spaces: the local direction is as long as the scale makes it
            var local = new Ray(c.Transform.InverseTransformPoint(ray.Origin), c.Transform.InverseTransformVector(ray.Direction));
            float at = c.Cast(local);
            return at >= 0 && at <= distance ? new RaycastHit(ray.At(at), at, c) : null;
        }
        catch (Exception e)
        {
            Failures.Report(c, "hit test", e);
            return null;
        }
    }
}
