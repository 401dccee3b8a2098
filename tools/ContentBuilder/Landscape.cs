/*
 * Paints a landscape from an XML file in which the children of the root are layers. Render makes
 * the bitmap and a canvas over it, then passes the elements in document order to the method for
 * their name, so a later layer covers an earlier one. Sky, Sun, Mountains and Ground draw through
 * the canvas, while Model hands the bitmap itself to BlockPainter; both change the same pixels.
 * The methods here keep no state between layers.
 */
using System.Xml.Linq;
using SkiaSharp;

namespace ContentBuilder;

/// <summary>Paints a picture from a list of layers: sky, sun, mountains that fade into the haze, diamond ground, models, mist.</summary>
public sealed class Landscape(Palette palette, Func<string, BlockModel> models)
{
    public SKBitmap Render(string file)
    {
        var root = Xml.Load(file);
        int w = (int)root.Number("width", 1280);
        int h = (int)root.Number("height", 720);
        var bitmap = new SKBitmap(new SKImageInfo(w, h, SKColorType.Rgba8888, SKAlphaType.Premul));
        using var canvas = new SKCanvas(bitmap);
        canvas.Clear(SKColors.Transparent);
        // Shares the canvas with the layers below, so what it draws takes its turn in the order of
        // the file.
        var country = new Countryside(palette, canvas, w, h);
        foreach (var e in root.Elements())
            switch (e.Name.LocalName)
            {
                case "sky":
                    Sky(canvas, e, w, h);
                    break;
                case "sun":
                    Sun(canvas, e);
                    break;
                case "mountains":
                    Mountains(canvas, e, w, h);
                    break;
                case "ground":
                    Ground(canvas, e);
                    break;
                case "model":
                    Model(bitmap, e);
                    break;
                case "patches":
                    country.Patches(e);
                    break;
                case "way":
                    country.Way(e);
                    break;
                case "scatter":
                    // Scatter only yields elements; Model paints them as if they were written in
                    // the file as models.
                    foreach (var model in country.Scatter(e))
                        Model(bitmap, model);
                    break;
                case "svg":
                    // The element goes back to text, because Svg takes its drawing as a string;
                    // the file comes along with it.
                    using (var drawing = new Svg(file, e.ToString(), palette).Render(1))
                        canvas.DrawBitmap(drawing, 0, 0, SKSamplingOptions.Default, null);
                    break;
                default:
                    throw e.Fault(file, $"<{e.Name}> is no layer");
            }
        canvas.Flush();
        return bitmap;
    }

    /// <summary>
    /// The gradient runs from the top edge down to "to", a share of the height, with the colours
    /// evenly spaced. At 720 pixels and "to" 0.5 it ends at 360, and the last colour fills the
    /// rest. The rectangle covers the whole picture, so a sky belongs before the other layers.
    /// </summary>
    void Sky(SKCanvas canvas, XElement e, int w, int h)
    {
        var colors = e.Text("colors", "gold,sky,paper").Split(',').Select(palette.Parse).ToArray();
        using var paint = new SKPaint
        {
            Shader = SKShader.CreateLinearGradient(default, new(0, h * e.Number("to", 1)), colors, null, SKShaderTileMode.Clamp),
        };
        canvas.DrawRect(0, 0, w, h, paint);
    }

    void Sun(SKCanvas canvas, XElement e)
    {
        using var paint = new SKPaint { IsAntialias = true, Color = palette.Parse(e.Text("color", "paper")) };
        float x = e.Number("x", 0);
        float y = e.Number("y", 0);
        float r = e.Number("r", 60);
        canvas.DrawCircle(x, y, r, paint);
        // The halo is the same colour at an opacity of 50 out of 255 and a quarter wider: a radius
        // of 60 gives one of 75.
        paint.Color = paint.Color.WithAlpha(50);
        canvas.DrawCircle(x, y, r * 1.25f, paint);
    }

    /// <summary>
    /// Draws one ridge from random peaks. The seed fixes the sequence, so a file gives the same
    /// ridge at each run; another call to random in between would change the shape of existing
    /// landscapes.
    /// </summary>
    void Mountains(SKCanvas canvas, XElement e, int w, int h)
    {
        var random = new Random((int)e.Number("seed", 7));
        float y = e.Number("y", 300);
        float height = e.Number("height", 120);
        float wide = e.Number("wide", 100);
        float x = -wide;
        var points = new List<SKPoint>();
        // Peaks are 0.6 to 1.3 times "wide" apart and start one "wide" left of the picture. The
        // last one lies at least 0.7 "wide" beyond the right edge, so no end of the ridge shows.
        // The loop ends only because x grows, which needs a "wide" above 0.
        while (x <= w + wide * 2)
        {
            points.Add(new(x, y - (float)random.NextDouble() * height));
            x += wide * (0.6f + 0.7f * (float)random.NextDouble());
        }
        using var shape = new SKPathBuilder();
        shape.MoveTo(points[0].X, h);
        shape.LineTo(points[0]);
        for (int i = 1; i < points.Count; i++)
        {
            // Both control points lie halfway across, at the heights of their own ends, so the
            // curve is level at each peak and the pieces join without a kink. From (0, 250) to
            // (100, 200) they are (50, 250) and (50, 200).
            float middle = (points[i - 1].X + points[i].X) / 2;
            shape.CubicTo(middle, points[i - 1].Y, middle, points[i].Y, points[i].X, points[i].Y);
        }
        shape.LineTo(points[^1].X, h);
        shape.Close();
        using var path = shape.Detach();
        var color = Palette.Mix(palette["sky"], palette["dusk"], e.Number("dusk", 0.5f));
        // mist makes the mountains paler towards the valley
        using var paint = new SKPaint
        {
            IsAntialias = true,
            Shader = SKShader.CreateLinearGradient(
                new(0, y - height),
                new(0, y + height * 2),
                [color, Palette.Mix(color, palette["sky"], e.Number("mist", 0.15f))],
                null,
                SKShaderTileMode.Clamp
            ),
        };
        canvas.DrawPath(path, paint);
    }

    /// <summary>
    /// Lays n by n diamonds around the centre x, y. With 5 cells, cell (2, 2) lies on the centre,
    /// and cell (0, 0) lies 4 * half / 2 above it.
    /// </summary>
    void Ground(SKCanvas canvas, XElement e)
    {
        int n = (int)e.Number("cells", 5);
        float x = e.Number("x", 0);
        float y = e.Number("y", 0);
        float half = e.Number("half", 64);
        SKColor a = palette.Parse(e.Text("color", "grass"));
        SKColor b = Palette.Mix(a, palette["grass2"], 0.5f);
        using var fill = new SKPaint { IsAntialias = true };
        using var pen = new SKPaint
        {
            IsAntialias = true,
            Color = palette["ink"],
            Style = SKPaintStyle.Stroke,
            StrokeWidth = 8,
            StrokeJoin = SKStrokeJoin.Round,
        };
        // The outline comes first: the cells then cover its inner half, and only the outer half of
        // the 8 pixels stays visible.
        using var rim = Diamond(x, y, half * n);
        canvas.DrawPath(rim, pen);
        for (int i = 0; i < n; i++)
        for (int j = 0; j < n; j++)
        {
            fill.Color = ((i + j) & 1) == 0 ? a : b;
            // The extra half pixel makes neighbours overlap, so that their smoothed edges leave no
            // thin gaps.
            using var cell = Diamond(x + (i - j) * half, y + (i + j - n + 1) * half / 2, half + 0.5f);
            canvas.DrawPath(cell, fill);
        }
    }

    /// <summary>
    /// Half is half the width; the height is half of the width. The caller disposes of the path.
    /// </summary>
    static SKPath Diamond(float x, float y, float half)
    {
        using var p = new SKPathBuilder();
        p.AddPoly([new(x - half, y), new(x, y + half / 2), new(x + half, y), new(x, y - half / 2)], true);
        return p.Detach();
    }

    /// <summary>Paints a model once at x and y, or at each of the points in "at".</summary>
    void Model(SKBitmap bitmap, XElement e)
    {
        float scale = e.Number("scale", 50);
        var model = models(e.Required("name"));
        // The pose is worked out once and serves all the points.
        var faces = model.Faces(model.PoseFor(e, e.Number("from")));
        foreach (float[] point in (e.Numbers("at") ?? [e.Number("x"), e.Number("y")]).Chunk(2))
        {
            // Chunk leaves a single number at the end when "at" has an odd count, and that is
            // refused here, after the earlier points are painted.
            if (point is not [var x, var y])
                throw e.Fault("\"at\" wants points x,y");
            // The shadow goes first so that the model stands on top of it.
            BlockPainter.Shadow(bitmap, x, y, scale * e.Number("shadow", 0.5f), palette["ink"]);
            BlockPainter.Paint(bitmap, faces, x, y, scale, e.Number("yaw", 30), e.Number("pitch", 30), palette["ink"]);
        }
    }
}
