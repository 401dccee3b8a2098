using System.Numerics;

namespace ContentBuilder;

/// <summary>The faces of each kind of block, centred on the origin and wound clockwise as seen from outside.</summary>
static class Shapes
{
    /// <param name="taper">Width and depth of the top, in parts of the bottom's.</param>
    /// <param name="bevel">How much the four upright edges are cut off, in parts of the width and depth.</param>
    public static IEnumerable<Vector3[]> Box(Vector3 size, Vector2 taper, float bevel)
    {
        float cut = 1 - 2 * bevel;
        Vector2[] outline =
            bevel > 0
                ? [new(1, cut), new(cut, 1), new(-cut, 1), new(-1, cut), new(-1, -cut), new(-cut, -1), new(cut, -1), new(1, -cut)]
                : [new(1, 1), new(-1, 1), new(-1, -1), new(1, -1)];
        return Loft(Ring(outline, size, -1, Vector2.One), Ring(outline, size, 1, taper));
    }

    public static IEnumerable<Vector3[]> Cone(Vector3 size, Vector2 taper, int sides) =>
        Loft(Ring(Circle(sides), size, -1, Vector2.One), Ring(Circle(sides), size, 1, taper));

    /// <summary>A ball with flat poles; with <paramref name="half"/> a dome that fills the size.</summary>
    public static IEnumerable<Vector3[]> Ball(Vector3 size, int sides, bool half)
    {
        Vector2[] profile = half
            ? [new(1, -1), new(0.86f, 0.25f), new(0.42f, 1)]
            : [new(0.48f, -1), new(1, -0.4f), new(1, 0.4f), new(0.48f, 1)];
        return Loft([.. profile.Select(step => Ring(Circle(sides), size, step.Y, new(step.X)))]);
    }

    /// <summary>
    /// A flat piece cut to an outline of (z, y) points, its thickness along x. Every point must be in plain view of the first one.
    /// </summary>
    public static IEnumerable<Vector3[]> Plate(Vector2[] outline, float thickness, float grow)
    {
        float area = outline.Select((point, i) => Cross(point, outline[(i + 1) % outline.Length])).Sum();
        Vector2[] points = area < 0 ? outline : [outline[0], .. Enumerable.Reverse(outline[1..])];
        var grown = points.Select((point, i) => point + Miter(points, i) * grow).ToArray();
        Vector3[] Side(float x) => Array.ConvertAll(grown, point => new Vector3(x, point.Y, point.X));
        return Loft(Side(thickness / 2 + grow), Side(-thickness / 2 - grow));
    }

    /// <summary>Returns the faces of a roof: four concave slopes with lifted eaves; the ridge runs along x.</summary>
    public static IEnumerable<Vector3[]> Roof(Vector3 size)
    {
        const int steps = 4;
        float ridge = MathF.Max(0, size.X - size.Z) / 2;
        Vector3 V(int x, int z, int step)
        {
            float t = step / (float)steps;
            float lift = MathF.Pow(t, 1.6f) * size.Y + (step == 0 ? size.Y * 0.07f : 0);
            return new(x * (ridge + (size.X / 2 - ridge) * (1 - t)), lift - size.Y / 2, z * size.Z / 2 * (1 - t));
        }
        for (int i = 0; i < steps; i++)
        {
            yield return [V(-1, -1, i), V(-1, -1, i + 1), V(1, -1, i + 1), V(1, -1, i)];
            yield return [V(1, 1, i), V(1, 1, i + 1), V(-1, 1, i + 1), V(-1, 1, i)];
            yield return [V(-1, 1, i), V(-1, 1, i + 1), V(-1, -1, i + 1), V(-1, -1, i)];
            yield return [V(1, -1, i), V(1, -1, i + 1), V(1, 1, i + 1), V(1, 1, i)];
        }
        yield return [V(-1, 1, 0), V(-1, -1, 0), V(1, -1, 0), V(1, 1, 0)];
    }

    /// <summary>Returns the faces that join rings with equal numbers of points, closed at both ends.</summary>
    static IEnumerable<Vector3[]> Loft(params Vector3[][] rings)
    {
        int count = rings[0].Length;
        var faces = new List<Vector3[]> { rings[0], rings[^1].Select((_, i) => rings[^1][(count - i) % count]).ToArray() };
        foreach (var (lower, upper) in rings.Zip(rings.Skip(1)))
            for (int i = 0; i < count; i++)
                faces.Add([upper[i], upper[(i + 1) % count], lower[(i + 1) % count], lower[i]]);
        // a ring may have shrunk to a line or a point
        return faces.Select(face => face.Distinct().ToArray()).Where(face => BlockFace.Area(face) != Vector3.Zero);
    }

    static Vector3[] Ring(Vector2[] outline, Vector3 size, float height, Vector2 scale) =>
        Array.ConvertAll(outline, point => new Vector3(point.X * scale.X, height, point.Y * scale.Y) * size / 2);

    static Vector2[] Circle(int sides) =>
        [.. Enumerable.Range(0, sides).Select(i => MathF.Tau * (i + 0.5f) / sides).Select(a => new Vector2(MathF.Cos(a), MathF.Sin(a)))];

    /// <summary>Returns how a corner of a clockwise outline moves when its edges move outwards by one; sharp tips are held back.</summary>
    static Vector2 Miter(Vector2[] points, int i)
    {
        static Vector2 Outwards(Vector2 edge) => Vector2.Normalize(new(-edge.Y, edge.X));
        var before = Outwards(points[i] - points[(i + points.Length - 1) % points.Length]);
        var after = Outwards(points[(i + 1) % points.Length] - points[i]);
        var direction = Vector2.Normalize(before + after);
        return direction / MathF.Max(0.45f, Vector2.Dot(direction, before));
    }

    static float Cross(Vector2 a, Vector2 b) => a.X * b.Y - a.Y * b.X;
}
