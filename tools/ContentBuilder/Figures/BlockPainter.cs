using System.Numerics;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace ContentBuilder;

/// <summary>
/// Draws block models on the processor: parallel view, depth buffer, one sun from the upper left, three flat steps of light.
/// </summary>
public sealed class BlockPainter
{
    /// <summary>Samples along each side of a pixel.</summary>
    const int Fine = 4;

    readonly int width;
    readonly int height;
    readonly float[] depths;
    readonly SKColor[] colors;

    BlockPainter(SKSizeI pixels)
    {
        width = pixels.Width * Fine;
        height = pixels.Height * Fine;
        depths = new float[width * height];
        colors = new SKColor[width * height];
        Array.Fill(depths, float.PositiveInfinity);
    }

    /// <summary>
    /// Paints the faces of a model, turned by yaw and seen from above by pitch; its origin stands at (x, y) of the picture.
    /// </summary>
    public static void Paint(SKBitmap target, List<BlockFace> faces, float x, float y, float scale, float yaw, float pitch, SKColor ink)
    {
        // the sun stands still while the model turns; the camera only tilts
        var turn = Matrix4x4.CreateRotationY(float.DegreesToRadians(yaw));
        var view = turn * Matrix4x4.CreateRotationX(-float.DegreesToRadians(pitch));
        var toPicture = view * Matrix4x4.CreateScale(scale, -scale, 1) * Matrix4x4.CreateTranslation(x, y, 0);
        var seen = faces
            .Where(face => Vector3.TransformNormal(face.Normal, view).Z < 0)
            .Select(face => face.Moved(toPicture) with { Color = face.Lit(turn, ink) })
            .ToList();
        var area = SKRectI.Intersect(AreaOf(seen), target.Info.Rect);
        if (area.Width <= 0 || area.Height <= 0)
            return;

        var painter = new BlockPainter(area.Size);
        var toSamples = Matrix4x4.CreateTranslation(-area.Left, -area.Top, 0) * Matrix4x4.CreateScale(Fine, Fine, 1);
        foreach (var face in seen)
        {
            var corners = face.Moved(toSamples).Corners;
            for (int i = 2; i < corners.Length; i++)
                painter.Fill(corners[0], corners[i - 1], corners[i], face.Color);
        }
        using var layer = painter.Shrunk();
        using var canvas = new SKCanvas(target);
        canvas.DrawBitmap(layer, area.Left, area.Top, SKSamplingOptions.Default, null);
    }

    /// <summary>Paints the soft oval shadow under everything that stands; the radius is in pixels.</summary>
    public static void Shadow(SKBitmap target, float x, float y, float radius, SKColor ink)
    {
        using var canvas = new SKCanvas(target);
        using var paint = new SKPaint { IsAntialias = true, Color = ink.WithAlpha(70) };
        canvas.DrawOval(x, y, radius, radius * 0.45f, paint);
    }

    static SKRectI AreaOf(List<BlockFace> faces)
    {
        var corners = faces.SelectMany(face => face.Corners).DefaultIfEmpty().ToList();
        var low = corners.Aggregate(Vector3.Min);
        var high = corners.Aggregate(Vector3.Max);
        return SKRectI.Ceiling(new SKRect(low.X, low.Y, high.X, high.Y), outwards: true);
    }

    void Fill(Vector3 a, Vector3 b, Vector3 c, SKColor color)
    {
        float area = (b.X - a.X) * (c.Y - a.Y) - (b.Y - a.Y) * (c.X - a.X);
        if (MathF.Abs(area) < 1e-6f)
            return;
        var low = Vector3.Max(Vector3.Min(a, Vector3.Min(b, c)), Vector3.Zero);
        var high = Vector3.Min(Vector3.Max(a, Vector3.Max(b, c)), new(width - 1, height - 1, 0));
        for (int row = (int)low.Y; row <= high.Y; row++)
        for (int column = (int)low.X; column <= high.X; column++)
        {
            float x = column + 0.5f;
            float y = row + 0.5f;
            float u = ((b.X - x) * (c.Y - y) - (b.Y - y) * (c.X - x)) / area;
            float v = ((c.X - x) * (a.Y - y) - (c.Y - y) * (a.X - x)) / area;
            if (u < 0 || v < 0 || u + v > 1)
                continue;
            float depth = u * a.Z + v * b.Z + (1 - u - v) * c.Z;
            int at = row * width + column;
            if (depth >= depths[at])
                continue;
            depths[at] = depth;
            colors[at] = color;
        }
    }

    /// <summary>
    /// Returns the picture with the mean of each pixel's samples. Empty samples are transparent black, so the colours come out
    /// premultiplied by alpha.
    /// </summary>
    SKBitmap Shrunk()
    {
        var layer = SpriteSource.Blank(width / Fine, height / Fine);
        var sums = new int[width / Fine * (height / Fine) * 4];
        for (int row = 0; row < height; row++)
        for (int column = 0; column < width; column++)
        {
            var color = colors[row * width + column];
            int at = (row / Fine * (width / Fine) + column / Fine) * 4;
            sums[at] += color.Red;
            sums[at + 1] += color.Green;
            sums[at + 2] += color.Blue;
            sums[at + 3] += color.Alpha == 0 ? 0 : 255;
        }
        byte[] pixels = Array.ConvertAll(sums, sum => (byte)(sum / (Fine * Fine)));
        Marshal.Copy(pixels, 0, layer.GetPixels(), pixels.Length);
        return layer;
    }
}
