/*
 * Packs pictures row by row into one premultiplied texture and reports where each one went. Pack
 * trims and sorts them, picks a width, and gives out places; drawing waits until then, because the
 * rectangles count from the bottom and need the final height. Both sort orders use the name, so
 * equal input gives an equal atlas. The caller owns the texture.
 */
using SkiaSharp;

namespace ContentBuilder;

/// <summary>One sprite in the atlas: the packed rectangle (bottom row first, as textures count), and what was trimmed away.</summary>
public sealed record PackedSprite(string Name, SKRectI Rect, SKPointI Offset, SKSizeI Size);

/// <summary>Packs pictures into one texture, without their transparent rims, in rows of falling height.</summary>
public static class Atlas
{
    const int Gap = 4;

    public static (SKBitmap Texture, List<PackedSprite> Sprites) Pack(IReadOnlyList<(string Name, SKBitmap Picture, bool Trim)> pictures)
    {
        var trimmed = pictures
            .Select(p => (p.Name, p.Picture, Box: p.Trim ? Content(p.Picture) : new SKRectI(0, 0, p.Picture.Width, p.Picture.Height)))
            .OrderByDescending(p => p.Box.Height)
            .ThenBy(p => p.Name, StringComparer.Ordinal)
            .ToList();
        double area = trimmed.Sum(p => (double)(p.Box.Width + Gap) * (p.Box.Height + Gap));
        int width = 64;
        // The width is a power of two, with a tenth to spare for ragged rows. One picture of 50 by
        // 30 has area 54 * 34 = 1836, which asks for about 47, and 50 + 8 = 58 fits into 64. An
        // empty list makes Max throw.
        while (width < Math.Sqrt(area) * 1.1 || width < trimmed.Max(p => p.Box.Width) + 2 * Gap)
            width *= 2;
        int x = Gap;
        int y = Gap;
        int row = 0;
        var places = new List<(string Name, SKBitmap Picture, SKRectI Box, int X, int Y)>();
        foreach (var p in trimmed)
        {
            if (x + p.Box.Width + Gap > width)
            {
                x = Gap;
                y += row + Gap;
                row = 0;
            }
            places.Add((p.Name, p.Picture, p.Box, x, y));
            x += p.Box.Width + Gap;
            row = Math.Max(row, p.Box.Height);
        }
        // Rounded up to a multiple of 4: that picture needs 4 + 30 + 4 = 38 and gets 40, so its
        // Rect starts at 40 - 4 - 30 = 6 from the bottom.
        int height = (y + row + Gap + 3) / 4 * 4;
        var texture = new SKBitmap(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul));
        texture.Erase(SKColors.Transparent);
        using var canvas = new SKCanvas(texture);
        var sprites = new List<PackedSprite>();
        foreach (var p in places)
        {
            // the edge is repeated outwards, so that stretched pictures keep clean rims
            for (int d = 2; d >= 0; d--)
                foreach (var (dx, dy) in d == 0 ? [(0, 0)] : new[] { (-d, 0), (d, 0), (0, -d), (0, d) })
                    Copy(canvas, p.Picture, p.Box, p.X + dx, p.Y + dy, d > 0);
            sprites.Add(
                new PackedSprite(
                    p.Name,
                    SKRectI.Create(p.X, height - p.Y - p.Box.Height, p.Box.Width, p.Box.Height),
                    new SKPointI(p.Box.Left, p.Picture.Height - p.Box.Bottom),
                    new SKSizeI(p.Picture.Width, p.Picture.Height)
                )
            );
        }
        canvas.Flush();
        return (texture, sprites.OrderBy(s => s.Name, StringComparer.Ordinal).ToList());
    }

    static void Copy(SKCanvas canvas, SKBitmap picture, SKRectI box, int x, int y, bool rim)
    {
        // Rim copies go behind what is already there and reach 2 pixels out, so two neighbours
        // just fill the gap. The picture itself comes last and replaces its whole box, so no
        // shifted copy shows through its transparent parts.
        using var paint = new SKPaint { BlendMode = rim ? SKBlendMode.DstOver : SKBlendMode.Src };
        canvas.DrawBitmap(picture, box, SKRect.Create(x, y, box.Width, box.Height), SKSamplingOptions.Default, paint);
    }

    /// <summary>
    /// Finds the smallest box around all pixels that are not fully transparent; right and bottom
    /// are exclusive. An empty picture gives one pixel, so that the sprite still has a size.
    /// </summary>
    static SKRectI Content(SKBitmap p)
    {
        int left = p.Width;
        int top = p.Height;
        int right = 0;
        int bottom = 0;
        for (int y = 0; y < p.Height; y++)
        for (int x = 0; x < p.Width; x++)
        {
            if (p.GetPixel(x, y).Alpha == 0)
                continue;
            (left, right) = (Math.Min(left, x), Math.Max(right, x + 1));
            (top, bottom) = (Math.Min(top, y), Math.Max(bottom, y + 1));
        }
        return right == 0 ? new SKRectI(0, 0, 1, 1) : new SKRectI(left, top, right, bottom);
    }
}
