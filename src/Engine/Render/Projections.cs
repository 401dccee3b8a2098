namespace Engine;

/// <summary>
/// Matrices of cameras: left-handed, z forward, row vectors; depth runs from -1 to 1 as the graphics card wants it.
/// </summary>
internal static class Projections
{
    public static Matrix4x4 Perspective(float fieldOfView, float aspect, float near, float far)
    {
        float h = 1 / MathF.Tan(fieldOfView * MathF.PI / 360);
        return new(h / aspect, 0, 0, 0, 0, h, 0, 0, 0, 0, (far + near) / (far - near), 1, 0, 0, -2 * far * near / (far - near), 0);
    }

    public static Matrix4x4 Orthographic(float halfHeight, float aspect, float near, float far) =>
        new(1 / (halfHeight * aspect), 0, 0, 0, 0, 1 / halfHeight, 0, 0, 0, 0, 2 / (far - near), 0, 0, 0, -(far + near) / (far - near), 1);

    /// <summary>Returns the projection for logical pixels from the bottom left, at any depth.</summary>
    public static Matrix4x4 Screen(float width, float height) => new(2 / width, 0, 0, 0, 0, 2 / height, 0, 0, 0, 0, 0, 0, -1, -1, 0, 1);

    public static Matrix4x4 View(Vector3 position, Quaternion rotation)
    {
        var m = Matrix4x4.CreateFromQuaternion(Quaternion.Conjugate(rotation));
        m.Translation = Vector3.Transform(-position, Quaternion.Conjugate(rotation));
        return m;
    }

    /// <summary>
    /// Squeezes the depths from <paramref name="near"/> to <paramref name="far"/> into slice <paramref name="i"/> of
    /// <paramref name="count"/>. Later slices lie nearer, so units that follow each other need no clearing in between.
    /// </summary>
    public static Matrix4x4 Slice(float near, float far, int i, int count)
    {
        float back = 1 - 2f * i / count;
        float front = 1 - 2f * (i + 1) / count;
        float a = (back - front) / Math.Max(far - near, 1e-6f);
        float b = front - a * near;
        return new(1, 0, 0, 0, 0, 1, 0, 0, 0, 0, a, 0, 0, 0, b, 1);
    }
}
