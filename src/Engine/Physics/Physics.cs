namespace Engine;

public readonly record struct RaycastHit(Vector3 Point, float Distance, Collider? Collider)
{
    public GameObject? GameObject => Collider?.GameObject;
    public Transform? Transform => Collider?.Transform;
}

/// <summary>Rays against colliders, which follow their transforms within the frame.</summary>
public static class Physics
{
    /// <summary>Everything that is not on the layer "Ignore Raycast".</summary>
    public const int DefaultMask = ~(1 << Layers.IgnoreRay);

    /// <summary>The nearest hit. A miss leaves the point at zero.</summary>
    public static bool Raycast(Ray ray, out RaycastHit hit, float distance = float.PositiveInfinity, int mask = DefaultMask) => throw new NotImplementedException();
    public static RaycastHit[] RaycastAll(Ray ray, float distance = float.PositiveInfinity, int mask = DefaultMask) => throw new NotImplementedException();
}

public abstract class Collider : Component
{
    public Bounds Bounds => throw new NotImplementedException();
}

public sealed class BoxCollider : Collider
{
    [Authored] public Vector3 Center { get; set; }
    [Authored] public Vector3 Size { get; set; } = Vector3.One;
}

public sealed class CapsuleCollider : Collider
{
    [Authored] public Vector3 Center { get; set; }
    [Authored] public float Radius { get; set; } = 0.5f;
    [Authored] public float Height { get; set; } = 2;
}

/// <summary>The triangles of a mesh, by default those of the <see cref="MeshFilter"/> beside it.</summary>
public sealed class MeshCollider : Collider
{
    [Authored] public Mesh? Mesh { get; set; }
}

/// <summary>A flat outline in the object's own xy plane.</summary>
public sealed class PolygonCollider2D : Collider
{
    [Authored] public Vector2[] Points { get; set; } = [];
    public bool Contains(Vector2 world) => throw new NotImplementedException();
}
