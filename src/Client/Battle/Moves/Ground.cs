namespace kq;

/// <summary>Points and directions on the battlefield, whose ground is the plane of x and z.</summary>
public static class Ground
{
    /// <summary>
    /// The distance up to which two points count as one: a tenth of the scripts' smallest step. Heroes stand below a scaled root, so a
    /// position reads back slightly off from how it was set.
    /// </summary>
    const float TOLERANCE = 0.0001f;

    /// <summary>The world point of a ground position, whose y is the depth.</summary>
    public static Vector3 Point(Vector2 position) => new(position.X, 0, position.Y);

    public static Vector3 Below(Vector3 point) => point with { Y = 0 };

    /// <summary>Returns whether two points are equal but for rounding errors. Heights count.</summary>
    public static bool SamePoint(Vector3 a, Vector3 b) => (b - a).Length() <= TOLERANCE;

    /// <summary>Returns the distance on the ground plane; heights do not count.</summary>
    public static float Distance(Vector3 from, Vector3 to) => Below(to - from).Length();

    /// <summary>Returns the direction on the ground plane, of length 1; zero between points that lie above each other.</summary>
    public static Vector3 Direction(Vector3 from, Vector3 to) => Normalized(Below(to - from));

    /// <summary>Returns the vector with length 1; zero for a zero vector or a mere rounding error.</summary>
    public static Vector3 Normalized(Vector3 v) => v.Length() > TOLERANCE ? Vector3.Normalize(v) : default;

    /// <summary>The rotation of a unit that looks at the other side.</summary>
    /// <param name="originalDir">1 on the own side, -1 on the enemy's.</param>
    public static Quaternion HomeFacing(int originalDir) => Rotations.Euler(0, originalDir * 90, 0);
}
