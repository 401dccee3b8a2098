/*
 * An axis-aligned box kept as its centre and half its size; corners or points are only inputs,
 * which Around reduces to two corners and FromMinMax turns into the stored form.
 */
namespace Engine;

public readonly record struct Bounds(Vector3 Center, Vector3 Extents)
{
    public Vector3 Size => Extents * 2;

    public static Bounds FromMinMax(Vector3 min, Vector3 max) => new((min + max) / 2, (max - min) / 2);

    /// <param name="rim">Room around the points on every side.</param>
    public static Bounds Around(ReadOnlySpan<Vector3> points, float rim = 0)
    {
        // Without points the result is a box of zero size at the origin, and the rim is ignored.
        if (points.IsEmpty)
            return default;
        Vector3 min = points[0];
        Vector3 max = min;
        foreach (var p in points)
            (min, max) = (Vector3.Min(min, p), Vector3.Max(max, p));
        // Both corners move outwards, so the centre stays: x from 1 to 5 with rim 1 becomes 0 to
        // 6, centre 3, extent 3.
        return FromMinMax(min - new Vector3(rim), max + new Vector3(rim));
    }

    /// <summary>The box around this one after it was turned and moved.</summary>
    public Bounds Transformed(in Matrix4x4 by) =>
        new(
            Vector3.Transform(Center, by),
            new(
                MathF.Abs(by.M11) * Extents.X + MathF.Abs(by.M21) * Extents.Y + MathF.Abs(by.M31) * Extents.Z,
                MathF.Abs(by.M12) * Extents.X + MathF.Abs(by.M22) * Extents.Y + MathF.Abs(by.M32) * Extents.Z,
                MathF.Abs(by.M13) * Extents.X + MathF.Abs(by.M23) * Extents.Y + MathF.Abs(by.M33) * Extents.Z
            )
        );
}
