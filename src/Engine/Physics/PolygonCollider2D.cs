namespace Engine;

/// <summary>A flat outline in the object's own xy plane. The collider tests points only; rays pass through.</summary>
public sealed class PolygonCollider2D : Collider
{
    [Authored]
    public Vector2[] Points
    {
        get;
        set => field = value ?? [];
    } = [];

    public bool Contains(Vector2 world)
    {
        var p = Transform.InverseTransformPoint(new(world, Transform.Position.Z));
        bool inside = false;
        for (int i = 0, j = Points.Length - 1; i < Points.Length; j = i++)
        {
            var (a, b) = (Points[i], Points[j]);
            if (a.Y > p.Y != b.Y > p.Y && p.X < (b.X - a.X) * (p.Y - a.Y) / (b.Y - a.Y) + a.X)
                inside = !inside;
        }
        return inside;
    }

    internal override float Cast(Ray ray) => -1;
}
