namespace Engine;

/// <summary>Four floats, 0 to 1 in ordinary use.</summary>
[LuaValue("r", "g", "b", "a")]
public readonly record struct Color(float R, float G, float B, float A = 1)
{
    public static readonly Color White = new(1, 1, 1), Black = new(0, 0, 0), Clear = new(0, 0, 0, 0), Grey = new(0.5f, 0.5f, 0.5f), Red = new(1, 0, 0);

    public static Color FromBytes(int r, int g, int b, int a = 255) => new(r / 255f, g / 255f, b / 255f, a / 255f);
    /// <summary>"RRGGBB" or "RRGGBBAA", with or without "#".</summary>
    public static bool TryParse(ReadOnlySpan<char> hex, out Color color) => throw new NotImplementedException();
    public Color WithAlpha(float a) => this with { A = a };
    public static Color Lerp(Color a, Color b, float t) => throw new NotImplementedException();
    public static Color operator *(Color a, Color b) => new(a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A);
    public Vector4 ToVector() => new(R, G, B, A);
}

[LuaValue("x", "y", "width", "height")]
public readonly record struct Rect(float X, float Y, float Width, float Height)
{
    public float XMax => X + Width;
    public float YMax => Y + Height;
    public Vector2 Position => new(X, Y);
    public Vector2 Size => new(Width, Height);
    public Vector2 Center => new(X + Width / 2, Y + Height / 2);
    public bool Contains(Vector2 p) => p.X >= X && p.X < XMax && p.Y >= Y && p.Y < YMax;
    /// <summary>A common area; touching edges do not count.</summary>
    public bool Overlaps(Rect o) => o.XMax > X && o.X < XMax && o.YMax > Y && o.Y < YMax;
}

public readonly record struct Bounds(Vector3 Center, Vector3 Extents)
{
    public Vector3 Min => Center - Extents;
    public Vector3 Max => Center + Extents;
    public Vector3 Size => Extents * 2;
    public static Bounds FromMinMax(Vector3 min, Vector3 max) => new((min + max) / 2, (max - min) / 2);
    public Bounds Including(Bounds o) => FromMinMax(Vector3.Min(Min, o.Min), Vector3.Max(Max, o.Max));
}

public readonly record struct Ray(Vector3 Origin, Vector3 Direction)
{
    public Vector3 At(float distance) => Origin + Direction * distance;
}

/// <summary>Rotations in the engine's conventions.</summary>
public static class Rotations
{
    public static Quaternion Euler(float pitch, float yaw, float roll) => throw new NotImplementedException();
    public static Quaternion Euler(Vector3 degrees) => Euler(degrees.X, degrees.Y, degrees.Z);
    public static Vector3 ToEuler(Quaternion q) => throw new NotImplementedException();
    /// <summary>Identity for a zero vector.</summary>
    public static Quaternion Look(Vector3 forward, Vector3? up = null) => throw new NotImplementedException();
    /// <summary>Degrees between two rotations.</summary>
    public static float Angle(Quaternion a, Quaternion b) => throw new NotImplementedException();
}

/// <summary>Uniform random numbers from one source with a settable seed.</summary>
public static class Rng
{
    public static void Seed(int seed) => throw new NotImplementedException();
    /// <summary>Both ends included.</summary>
    public static float Range(float min, float max) => throw new NotImplementedException();
    /// <summary>The upper end excluded.</summary>
    public static int Range(int min, int max) => throw new NotImplementedException();
}
