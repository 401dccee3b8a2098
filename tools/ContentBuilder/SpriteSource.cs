using System.Numerics;
using SkiaSharp;

namespace ContentBuilder;

/// <summary>A drawn picture on its way into the atlas of its bundle.</summary>
public sealed record SpriteSource(string Name, SKBitmap Picture)
{
    /// <summary>Sprites are drawn finer than they are shown, for large windows: this many pixels for one of the source.</summary>
    public const int Fineness = 2;

    /// <summary>Transparent rims are left out of the atlas.</summary>
    public bool Trim { get; init; } = true;

    /// <summary>In parts of the untrimmed picture, from its lower left.</summary>
    public Vector2 Pivot { get; init; } = new(0.5f);

    /// <summary>Left, bottom, right, top in pixels of the source; for pictures that stretch.</summary>
    public float[] Border { get; init; } = [0, 0, 0, 0];

    /// <summary>A transparent picture, its size in real pixels.</summary>
    public static SKBitmap Blank(float width, float height)
    {
        var size = new SKImageInfo((int)MathF.Ceiling(width), (int)MathF.Ceiling(height), SKColorType.Rgba8888, SKAlphaType.Premul);
        var picture = new SKBitmap(size);
        picture.Erase(SKColors.Transparent);
        return picture;
    }
}
