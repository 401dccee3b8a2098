namespace Engine;

public enum TrackKind
{
    Position,
    Rotation,
    Scale,
    Alpha,
    Float,
}

/// <summary>
/// The keys of one animated value of one joint: vectors in x, y and z, rotations as quaternions. <c>Path</c> is the joint's name or its
/// path from the player's object; empty means that object. <c>Property</c> names an authored float as "Component.field".
/// </summary>
public sealed record ClipTrack(string Path, TrackKind Kind, float[] Times, Vector4[] Values, string? Property = null)
{
    internal Vector4 At(float time)
    {
        int i = Array.BinarySearch(Times, time);
        if (i >= 0)
            return Values[i];
        i = ~i;
        if (i == 0)
            return Values[0];
        if (i == Times.Length)
            return Values[^1];
        return Mix(Kind, Values[i - 1], Values[i], (time - Times[i - 1]) / (Times[i] - Times[i - 1]));
    }

    internal static Vector4 Mix(TrackKind kind, Vector4 a, Vector4 b, float part)
    {
        if (kind != TrackKind.Rotation)
            return Vector4.Lerp(a, b, part);
        if (Vector4.Dot(a, b) < 0)
            b = -b; // the shorter way round
        return Vector4.Normalize(Vector4.Lerp(a, b, part));
    }
}
