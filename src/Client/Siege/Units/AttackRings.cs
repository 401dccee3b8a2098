namespace kq.siege;

/// <summary>The flattened circles around a building on which ranged soldiers stand: the outermost at <paramref name="Range"/>.</summary>
/// <param name="Spacing">The distance from ring to ring, above 0; neighbours on a ring are half as far apart.</param>
/// <param name="YScale">A ring's height divided by its width.</param>
readonly record struct AttackRings(Vector2 Centre, float Range, float Spacing, float YScale, int Count)
{
    /// <summary>Returns the spots, outermost ring first: each ring's lower half and then its upper half, both from left to right.</summary>
    /// <param name="keepOut">Rings of this radius or less are left out.</param>
    public List<Vector2> Points(float keepOut)
    {
        var points = new List<Vector2>();
        for (int ring = 0; ring < Count; ring++)
        {
            float radius = Range - (ring * Spacing);
            if (radius <= Math.Max(keepOut, 0))
                break;
            AddHalf(points, radius, side: -1);
            AddHalf(points, radius, side: 1);
        }
        return points;
    }

    void AddHalf(List<Vector2> points, float radius, int side)
    {
        float step = MathF.Atan(Spacing * 0.5f / radius);
        // scaling y also moves the ring's centre; this shift moves it back, given that the whole map lies below y = 0
        float shift = MathF.Abs(Centre.Y * (1 - YScale));
        for (int i = 1; i * step < MathF.PI; i++)
        {
            var (sin, cos) = MathF.SinCos(i * step);
            points.Add(new(Centre.X - (radius * cos), (YScale * (Centre.Y + (side * radius * sin))) - shift));
        }
    }
}
