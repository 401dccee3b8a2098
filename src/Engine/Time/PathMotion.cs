/*
 * Turns the points into a line with a running distance for each entry, so that progress counts as
 * distance travelled and the speed stays even. Begin builds both arrays from the target's current
 * place and has to run before Apply, which reads the last distance. Apply looks the place up
 * through At and, if the mode asks for it, turns the target along the path.
 */
namespace Engine;

/// <summary>Moves from the start position through the points, at even speed.</summary>
internal sealed class PathMotion(Transform target, IReadOnlyList<Vector3> points, bool smooth, PathMode mode, int resolution, bool local)
    : Motion
{
    /// <summary>The fraction of the path over which its direction is measured.</summary>
    const float LookAhead = 0.001f;

    Vector3[] line = [];

    /// <summary>The distance from the start to each point of the line.</summary>
    float[] way = [];

    public override void Begin()
    {
        var through = new Vector3[points.Count + 1];
        through[0] = local ? target.LocalPosition : target.Position;
        for (int i = 0; i < points.Count; i++)
            through[i + 1] = points[i];
        line = smooth && points.Count > 1 ? Smooth(through, Math.Max(1, resolution)) : through;
        way = new float[line.Length];
        for (int i = 1; i < line.Length; i++)
            way[i] = way[i - 1] + Vector3.Distance(line[i - 1], line[i]);
    }

    public override void Apply(float k)
    {
        var place = At(k);
        if (local)
            target.LocalPosition = place;
        else
            target.Position = place;
        if (mode != PathMode.None && way[^1] > 0)
        {
            // For k = 1 the stretch from 0.999 to 1 is measured, so the object keeps a direction
            // at the end.
            float ahead = MathF.Min(1, k + LookAhead);
            Face(At(ahead) - At(ahead - LookAhead));
        }
    }

    void Face(Vector3 direction)
    {
        if (direction == Vector3.Zero)
            return;
        var turn = mode switch
        {
            PathMode.Full3D => Rotations.Look(direction),
            PathMode.TopDown2D => Rotations.Euler(0, 0, MathF.Atan2(direction.Y, direction.X) * Rotations.ToDegrees),
            _ => Rotations.Euler(0, direction.X < 0 ? 180 : 0, 0),
        };
        if (local)
            target.LocalRotation = turn;
        else
            target.Rotation = turn;
    }

    Vector3 At(float k)
    {
        float distance = Math.Clamp(k, 0, 1) * way[^1];
        int i = Array.BinarySearch(way, distance);
        if (i >= 0)
            return line[i];
        i = Math.Min(~i, line.Length - 1);
        if (i == 0)
            return line[0];
        // With distances 0, 3, 7 and k = 0.5, the search for 3.5 gives index 2, and the place is
        // (3.5 - 3) / 4 = 0.125 of the way from line[1] to line[2]. Exact hits have returned
        // above, so repeated points cannot make the divisor zero.
        return Vector3.Lerp(line[i - 1], line[i], (distance - way[i - 1]) / (way[i] - way[i - 1]));
    }

    /// <summary>Returns a curve through all points; the ends are mirrored to give it a direction there.</summary>
    static Vector3[] Smooth(Vector3[] p, int resolution)
    {
        var result = new Vector3[(p.Length - 1) * resolution + 1];
        for (int i = 0; i < p.Length - 1; i++)
        {
            var before = i > 0 ? p[i - 1] : 2 * p[0] - p[1];
            var after = i + 2 < p.Length ? p[i + 2] : 2 * p[^1] - p[^2];
            // The end of a stretch is left to the next one's step 0; three points at resolution 10
            // give 21 entries.
            for (int step = 0; step < resolution; step++)
                result[i * resolution + step] = Between(before, p[i], p[i + 1], after, step / (float)resolution);
        }
        result[^1] = p[^1];
        return result;
    }

    /// <summary>
    /// Gives b at t = 0 and c at t = 1; a and d only bend the way between.
    /// </summary>
    static Vector3 Between(Vector3 a, Vector3 b, Vector3 c, Vector3 d, float t) =>
        0.5f * (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * t * t + (3 * b - a - 3 * c + d) * t * t * t);
}
