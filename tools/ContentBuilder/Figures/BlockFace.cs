using System.Numerics;
using SkiaSharp;

namespace ContentBuilder;

/// <summary>
/// A flat face of a block, wound clockwise as seen from outside. <c>Hull</c> marks a face of the enlarged copy that draws the block's ink
/// outline.
/// </summary>
public readonly record struct BlockFace(Vector3[] Corners, Vector3 Normal, SKColor Color, bool Hull)
{
    static readonly Vector3 sun = Vector3.Normalize(new(-0.72f, 0.55f, -0.42f));

    public static BlockFace Of(Vector3[] corners, SKColor color, bool hull) => new(corners, Vector3.Normalize(Area(corners)), color, hull);

    /// <summary>Returns a vector along the face's normal whose length is twice the face's area.</summary>
    public static Vector3 Area(Vector3[] corners)
    {
        var sum = Vector3.Zero;
        for (int i = 2; i < corners.Length; i++)
            sum += Vector3.Cross(corners[i - 1] - corners[0], corners[i] - corners[0]);
        return sum;
    }

    public BlockFace Moved(Matrix4x4 by) =>
        this with
        {
            Corners = Array.ConvertAll(Corners, corner => Vector3.Transform(corner, by)),
            Normal = Vector3.Normalize(Vector3.TransformNormal(Normal, by)),
        };

    /// <summary>
    /// Returns the face's colour in one of three flat steps of light, after the rotation <paramref name="turn"/>; the sun stands at the
    /// upper left.
    /// </summary>
    public SKColor Lit(Matrix4x4 turn, SKColor ink)
    {
        float light = Vector3.Dot(Vector3.Normalize(Vector3.TransformNormal(Normal, turn)), sun);
        return Hull || light > 0.45f ? Color : Palette.Mix(Color, ink, light > 0 ? 0.2f : 0.4f);
    }
}
