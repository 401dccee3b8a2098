using SkiaSharp;

namespace ContentBuilder;

/// <summary>One picture of all sprites and figures, to look at the style as a whole.</summary>
public static class Sheet
{
    public static byte[] Draw(string content, Palette palette, Func<string, SKBitmap> draw, Func<string, BlockModel> models)
    {
        var pictures = new List<(string Name, SKBitmap Picture)>();
        foreach (string file in Files.Below(content, "*.svg"))
            pictures.Add((Path.GetFileName(file).Split('.')[0], draw(file)));
        foreach (string file in Files.Below(content, "*.figure.xml"))
        {
            var picture = new SKBitmap(new SKImageInfo(200, 200, SKColorType.Rgba8888, SKAlphaType.Premul));
            picture.Erase(SKColors.Transparent);
            string name = Path.GetFileName(file).Split('.')[0];
            var model = models(name);
            float height =
                model.Joints.SelectMany(j => j.Faces).SelectMany(f => f.Corners).Max(c => c.Y) + (model.Joints.Count > 1 ? 1.3f : 0);
            BlockPainter.Paint(picture, model, 100, 175, 140 / Math.Max(1, height), model.Joints.Count > 1 ? 150 : 45, 20, palette["ink"]);
            pictures.Add((name, picture));
        }
        const int cell = 210,
            columns = 8;
        using var sheet = new SKBitmap(
            new SKImageInfo(columns * cell, (pictures.Count + columns - 1) / columns * cell, SKColorType.Rgba8888, SKAlphaType.Premul)
        );
        using var canvas = new SKCanvas(sheet);
        canvas.Clear(palette["stone"]);
        using var font = new SKFont(SKTypeface.Default, 15);
        using var ink = new SKPaint { Color = palette["ink"], IsAntialias = true };
        for (int i = 0; i < pictures.Count; i++)
        {
            var (name, picture) = pictures[i];
            float x = i % columns * cell,
                y = i / columns * cell,
                scale = Math.Min(1, 180f / Math.Max(picture.Width, picture.Height));
            canvas.DrawBitmap(
                picture,
                SKRect.Create(x + (cell - picture.Width * scale) / 2, y + 4, picture.Width * scale, picture.Height * scale),
                new SKSamplingOptions(SKFilterMode.Linear),
                null
            );
            canvas.DrawText(name, x + cell / 2f, y + cell - 8, SKTextAlign.Center, font, ink);
            picture.Dispose();
        }
        canvas.Flush();
        return Builder.Png(sheet);
    }
}
