using System.Numerics;
using SkiaSharp;

namespace ContentBuilder;

/// <summary>A drawn picture on its way into the atlas of its bundle.</summary>
public sealed record SpriteSource(string Name, SKBitmap Picture)
{
    /// <summary>The real pixels for one pixel of the source: sprites are drawn finer than they are shown, for large windows.</summary>
    public const int Fineness = 2;

    /// <summary>Transparent rims are left out of the atlas.</summary>
    public bool Trim { get; init; } = true;

    /// <summary>The pivot in fractions of the untrimmed picture, from its lower left.</summary>
    public Vector2 Pivot { get; init; } = new(0.5f);

    /// <summary>The border: left, bottom, right, top in pixels of the source; for pictures that stretch.</summary>
    public float[] Border { get; init; } = [0, 0, 0, 0];

    /// <summary>Returns a transparent picture; the size is in real pixels.</summary>
    public static SKBitmap Blank(float width, float height)
    {
        var size = new SKImageInfo((int)MathF.Ceiling(width), (int)MathF.Ceiling(height), SKColorType.Rgba8888, SKAlphaType.Premul);
        var picture = new SKBitmap(size);
        picture.Erase(SKColors.Transparent);
        return picture;
    }
}
