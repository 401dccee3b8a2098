/*
 * Holds the engine's small geometric and colour values, with static helpers for rotations and
 * random numbers. The structs are immutable, so an operation hands back a new value. Rotations
 * takes and returns angles in degrees but computes in radians. Its Look method falls back on
 * FromTo when forward and up are parallel. Rng alone has changing state: one source that both
 * Range overloads draw from and Seed replaces.
 */
namespace Engine;

/// <summary>Four floats, 0 to 1 in ordinary use.</summary>
[LuaValue("r", "g", "b", "a")]
public readonly record struct Color(float R, float G, float B, float A = 1)
{
    public static readonly Color White = new(1, 1, 1);
    public static readonly Color Black = new(0, 0, 0);
    public static readonly Color Clear = new(0, 0, 0, 0);
    public static readonly Color Grey = new(0.5f, 0.5f, 0.5f);
    public static readonly Color Red = new(1, 0, 0);
    public static readonly Color Green = new(0, 1, 0);
    public static readonly Color Yellow = new(1, 0.92f, 0.016f);

    public static Color FromBytes(int r, int g, int b, int a = 255) => new(r / 255f, g / 255f, b / 255f, a / 255f);

    /// <summary>"RRGGBB" or "RRGGBBAA", with or without "#".</summary>
    public static bool TryParse(ReadOnlySpan<char> hex, out Color color)
    {
        // A failed parse leaves all four floats at 0, alpha included, because the default alpha of
        // 1 applies only when the constructor is called with arguments.
        color = default;
        if (hex.StartsWith("#"))
            hex = hex[1..];
        if (hex.Length is not (6 or 8) || !uint.TryParse(hex, System.Globalization.NumberStyles.AllowHexSpecifier, null, out uint v))
            return false;
        // Six digits gain an opaque alpha byte, so both lengths unpack alike: "FF8000" becomes
        // 0xFF8000FF, which gives 1, about 0.502, 0 and alpha 1.
        if (hex.Length == 6)
            v = v << 8 | 0xff;
        color = FromBytes((int)(v >> 24), (int)(v >> 16 & 255), (int)(v >> 8 & 255), (int)(v & 255));
        return true;
    }

    public Color WithAlpha(float a) => this with { A = a };

    /// <summary>t counts from 0 to 1.</summary>
    public static Color Lerp(Color a, Color b, float t)
    {
        t = Math.Clamp(t, 0, 1);
        return new(a.R + (b.R - a.R) * t, a.G + (b.G - a.G) * t, a.B + (b.B - a.B) * t, a.A + (b.A - a.A) * t);
    }

    /// <summary>
    /// Multiplies channel by channel, alpha too: White changes nothing, and two alphas of 0.5 give
    /// 0.25.
    /// </summary>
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

    /// <summary>
    /// The lower edges belong to the rectangle and the upper ones do not, so of two rectangles side
    /// by side only one contains a point on their common edge.
    /// </summary>
    public bool Contains(Vector2 p) => p.X >= X && p.X < XMax && p.Y >= Y && p.Y < YMax;

    /// <summary>A common area; touching edges do not count.</summary>
    public bool Overlaps(Rect o) => Math.Min(XMax, o.XMax) > Math.Max(X, o.X) && Math.Min(YMax, o.YMax) > Math.Max(Y, o.Y);
}

/// <summary>
/// Extents are half the size, measured from the center. Transformed sums the absolute matrix terms,
/// so the result stays aligned to the axes and can grow: extents of 1, 1, 1 turned 45 degrees about
/// Y become about 1.414, 1, 1.414.
/// </summary>
public readonly record struct Bounds(Vector3 Center, Vector3 Extents)
{
    public Vector3 Size => Extents * 2;

    public static Bounds FromMinMax(Vector3 min, Vector3 max) => new((min + max) / 2, (max - min) / 2);

    /// <param name="rim">Room around the points on every side.</param>
    public static Bounds Around(ReadOnlySpan<Vector3> points, float rim = 0)
    {
        // Without points the result is a zero box at the origin, and rim is not applied.
        if (points.IsEmpty)
            return default;
        // Starting from a real point, not from zero, keeps the origin from being drawn into the
        // box.
        Vector3 min = points[0];
        Vector3 max = min;
        foreach (var p in points)
            (min, max) = (Vector3.Min(min, p), Vector3.Max(max, p));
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

public readonly record struct Ray(Vector3 Origin, Vector3 Direction)
{
    /// <summary>
    /// The distance counts in lengths of Direction, so it equals world units only when Direction
    /// has length 1.
    /// </summary>
    public Vector3 At(float distance) => Origin + Direction * distance;
}

/// <summary>Rotations in the engine's conventions.</summary>
public static class Rotations
{
    internal const float ToRadians = 0.017453292f;
    internal const float ToDegrees = 57.29578f;

    /// <summary>
    /// Composes the half-angle turns so that roll about Z applies first, then pitch about X, then
    /// yaw about Y. ToEuler depends on this order. A yaw of 90 alone gives (0, 0.7071, 0, 0.7071).
    /// </summary>
    public static Quaternion Euler(float pitch, float yaw, float roll)
    {
        var (sx, cx) = MathF.SinCos(pitch * ToRadians / 2);
        var (sy, cy) = MathF.SinCos(yaw * ToRadians / 2);
        var (sz, cz) = MathF.SinCos(roll * ToRadians / 2);
        return new(cy * sx * cz + sy * cx * sz, sy * cx * cz - cy * sx * sz, cy * cx * sz - sy * sx * cz, cy * cx * cz + sy * sx * sz);
    }

    public static Quaternion Euler(Vector3 degrees) => Euler(degrees.X, degrees.Y, degrees.Z);

    /// <summary>Each angle from 0 to 360.</summary>
    public static Vector3 ToEuler(Quaternion q)
    {
        // Rounding can push the sine just past 1, where Asin would return NaN, hence the clamp.
        float sinPitch = Math.Clamp(2 * (q.W * q.X - q.Y * q.Z), -1, 1);
        float pitch;
        float yaw;
        float roll;
        if (MathF.Abs(sinPitch) > 0.999999f)
        {
            // straight up or down: yaw and roll turn about the same axis
            pitch = MathF.CopySign(MathF.PI / 2, sinPitch);
            // Only the combined turn can be recovered here, and yaw takes all of it: Euler(90, 30,
            // 10) comes back as (90, 20, 0).
            yaw = 2 * MathF.Atan2(q.Y, q.W);
            roll = 0;
        }
        else
        {
            pitch = MathF.Asin(sinPitch);
            yaw = MathF.Atan2(2 * (q.W * q.Y + q.X * q.Z), 1 - 2 * (q.X * q.X + q.Y * q.Y));
            roll = MathF.Atan2(2 * (q.W * q.Z + q.X * q.Y), 1 - 2 * (q.X * q.X + q.Z * q.Z));
        }
        return new(Turn(pitch), Turn(yaw), Turn(roll));
        static float Turn(float radians)
        {
            float degrees = radians * ToDegrees % 360;
            // Negative angles wrap upwards, so -90 becomes 270, while tiny negative rounding
            // errors end as 0 and not as almost 360.
            if (degrees < -0.0001f)
                degrees += 360;
            return MathF.Abs(degrees) <= 0.0001f ? 0 : degrees;
        }
    }

    /// <summary>Identity for a zero vector.</summary>
    public static Quaternion Look(Vector3 forward, Vector3? up = null)
    {
        if (forward.LengthSquared() < 1e-12f)
            return Quaternion.Identity;
        var z = Vector3.Normalize(forward);
        var x = Vector3.Cross(up ?? Vector3.UnitY, z);
        // With forward along up, or a zero up, the cross product gives no usable side axis, so up
        // is ignored.
        if (x.LengthSquared() < 1e-10f)
            return FromTo(Vector3.UnitZ, z);
        x = Vector3.Normalize(x);
        var y = Vector3.Cross(z, x);
        // The rows are the images of the X, Y and Z axes, as System.Numerics multiplies row
        // vectors from the left. They must be perpendicular unit vectors for the conversion to
        // hold.
        return Quaternion.CreateFromRotationMatrix(new(x.X, x.Y, x.Z, 0, y.X, y.Y, y.Z, 0, z.X, z.Y, z.Z, 0, 0, 0, 0, 1));
    }

    /// <summary>The shortest turn from one direction to another.</summary>
    public static Quaternion FromTo(Vector3 from, Vector3 to)
    {
        if (from.LengthSquared() < 1e-12f || to.LengthSquared() < 1e-12f)
            return Quaternion.Identity;
        from = Vector3.Normalize(from);
        to = Vector3.Normalize(to);
        float cos = Vector3.Dot(from, to);
        // For nearly opposite directions both the cross product and 1 + cos approach zero, leaving
        // nothing to normalize, so a half turn about a perpendicular axis is used.
        if (cos < -0.99999f)
        {
            // UnitY replaces UnitX when from lies near the X axis, which keeps this cross product
            // well away from zero.
            var side = Vector3.Cross(MathF.Abs(from.X) < 0.9f ? Vector3.UnitX : Vector3.UnitY, from);
            return Quaternion.CreateFromAxisAngle(Vector3.Normalize(side), MathF.PI);
        }
        // The cross product and 1 + cos are in the ratio of the half angle's sine and cosine, so
        // normalizing yields the turn without trigonometry. From X to Y gives (0, 0, 1, 1), which
        // is 90 degrees about Z.
        return Quaternion.Normalize(new(Vector3.Cross(from, to), 1 + cos));
    }

    /// <summary>Degrees between two rotations.</summary>
    public static float Angle(Quaternion a, Quaternion b) => 2 * MathF.Acos(Math.Clamp(MathF.Abs(Quaternion.Dot(a, b)), 0, 1)) * ToDegrees;
}

/// <summary>Uniform random numbers from one source with a settable seed.</summary>
public static class Rng
{
    static Random source = new();

    public static void Seed(int seed) => source = new Random(seed);

    /// <summary>Both ends included.</summary>
    public static float Range(float min, float max) => min + (max - min) * (source.Next(1 << 24) / (float)((1 << 24) - 1));

    /// <summary>The upper end excluded.</summary>
    public static int Range(int min, int max) => max > min ? source.Next(min, max) : min;
}
