/*
 * Converts between Euler angles in degrees and quaternions, and builds rotations from directions,
 * with Z as forward. Euler composes three turns and ToEuler takes them apart. Look builds a frame
 * of axes and falls back on FromTo where up yields no side axis.
 */
namespace Engine;

/// <summary>Rotations in the engine's conventions.</summary>
public static class Rotations
{
    internal const float ToRadians = 0.017453292f;
    internal const float ToDegrees = 57.29578f;

    public static Quaternion Euler(float pitch, float yaw, float roll)
    {
        var (sx, cx) = MathF.SinCos(pitch * ToRadians / 2);
        var (sy, cy) = MathF.SinCos(yaw * ToRadians / 2);
        var (sz, cz) = MathF.SinCos(roll * ToRadians / 2);
        // The product yaw * pitch * roll written out: roll acts first, yaw last. ToEuler relies on
        // this order.
        return new(cy * sx * cz + sy * cx * sz, sy * cx * cz - cy * sx * sz, cy * cx * sz - sy * sx * cz, cy * cx * cz + sy * sx * sz);
    }

    public static Quaternion Euler(Vector3 degrees) => Euler(degrees.X, degrees.Y, degrees.Z);

    /// <summary>Returns the Euler angles in degrees, each from 0 to 360.</summary>
    public static Vector3 ToEuler(Quaternion q)
    {
        // Rounding can push the sine just past 1, where Asin would give NaN.
        float sinPitch = Math.Clamp(2 * (q.W * q.X - q.Y * q.Z), -1, 1);
        float pitch;
        float yaw;
        float roll;
        if (MathF.Abs(sinPitch) > 0.999999f)
        {
            // straight up or down: yaw and roll turn about the same axis
            pitch = MathF.CopySign(MathF.PI / 2, sinPitch);
            // Only the combined turn can be recovered: Euler(90, 50, 20) comes back as (90, 30,
            // 0), the same rotation.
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
            // -30 becomes 330, while rounding noise just below zero ends as 0 instead of nearly
            // 360.
            if (degrees < -0.0001f)
                degrees += 360;
            return MathF.Abs(degrees) <= 0.0001f ? 0 : degrees;
        }
    }

    /// <summary>Returns the rotation that looks along a direction; identity for a zero vector.</summary>
    public static Quaternion Look(Vector3 forward, Vector3? up = null)
    {
        if (forward.LengthSquared() < 1e-12f)
            return Quaternion.Identity;
        var z = Vector3.Normalize(forward);
        var x = Vector3.Cross(up ?? Vector3.UnitY, z);
        // With forward parallel to up, the cross product is too short to normalize.
        if (x.LengthSquared() < 1e-10f)
            return FromTo(Vector3.UnitZ, z);
        x = Vector3.Normalize(x);
        var y = Vector3.Cross(z, x);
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
        // For opposite directions the cross product and 1 + cos both vanish, so a half turn about
        // some perpendicular axis is built instead.
        if (cos < -0.99999f)
        {
            var side = Vector3.Cross(MathF.Abs(from.X) < 0.9f ? Vector3.UnitX : Vector3.UnitY, from);
            return Quaternion.CreateFromAxisAngle(Vector3.Normalize(side), MathF.PI);
        }
        // Normalizing (sin, 1 + cos) of the angle yields sine and cosine of its half: 90 degrees
        // gives (1, 1), then 0.707 each.
        return Quaternion.Normalize(new(Vector3.Cross(from, to), 1 + cos));
    }

    /// <summary>Returns the angle between two rotations in degrees.</summary>
    public static float Angle(Quaternion a, Quaternion b) => 2 * MathF.Acos(Math.Clamp(MathF.Abs(Quaternion.Dot(a, b)), 0, 1)) * ToDegrees;
}
