using System.Globalization;
using System.Xml.Linq;
using SkiaSharp;

namespace ContentBuilder;

/// <summary>
/// The layers of a landscape that is seen from above, at the angle of the diamond grid: patches of colour, rivers and roads, and models
/// strewn around them. Each picture has its own instance, which remembers where the ways run.
/// </summary>
sealed class Countryside(Palette palette, SKCanvas canvas, int width, int height)
{
    /// <summary>The factor by which distances into the depth are shortened in the picture.</summary>
    const float Foreshortening = 0.5f;

    /// <summary>Points along the ways, on the unforeshortened ground, each with the way's half width.</summary>
    readonly List<(SKPoint At, float Radius)> taken = [];

    /// <summary>Draws <c>count</c> clumps of ovals, each about <c>size</c> wide.</summary>
    public void Patches(XElement e)
    {
        var random = new Random((int)e.Number("seed", 1));
        using var paint = new SKPaint { IsAntialias = true, Color = palette.Parse(e.Required("color")) };
        float size = e.Number("size", 100);
        for (int clump = 0; clump < e.Number("count", 20); clump++)
        {
            float x = random.NextSingle() * width;
            float y = random.NextSingle() * height;
            for (int oval = 0; oval < 4; oval++)
            {
                float radius = size * (0.15f + 0.2f * random.NextSingle());
                float across = (random.NextSingle() - 0.5f) * size * 0.6f;
                float down = (random.NextSingle() - 0.5f) * size * 0.6f;
                canvas.DrawOval(x + across, y + down * Foreshortening, radius, radius * Foreshortening, paint);
            }
        }
    }

    /// <summary>
    /// Draws a band that curves past its <c>points</c>. Several bands on the same points, the widest first, give a river its banks.
    /// </summary>
    public void Way(XElement e)
    {
        var points = Array.ConvertAll(e.Required("points").Split(' '), OnGround);
        using var line = new SKPathBuilder();
        line.MoveTo(points[0]);
        for (int i = 1; i < points.Length - 1; i++)
            line.QuadTo(points[i], new((points[i].X + points[i + 1].X) / 2, (points[i].Y + points[i + 1].Y) / 2));
        line.LineTo(points[^1]);
        using var path = line.Detach();
        using var pen = new SKPaint
        {
            IsAntialias = true,
            Color = palette.Parse(e.Required("color")),
            Style = SKPaintStyle.Stroke,
            StrokeWidth = e.Number("width", 60),
            StrokeCap = SKStrokeCap.Round,
        };
        canvas.Save();
        canvas.Scale(1, Foreshortening);
        canvas.DrawPath(path, pen);
        canvas.Restore();
        using var measure = new SKPathMeasure(path);
        for (float along = 0; along < measure.Length; along += 20)
            taken.Add((measure.GetPosition(along), pen.StrokeWidth / 2));
    }

    /// <summary>
    /// Returns a <c>model</c> layer for each of up to <c>count</c> positions, far ones first. The models keep <c>gap</c> from each other
    /// and from the ways, and stay out of the diamond of half width <c>clear</c> in the picture's middle.
    /// </summary>
    public IEnumerable<XElement> Scatter(XElement e)
    {
        var random = new Random((int)e.Number("seed", 1));
        string[] names = e.Required("names").Split(' ');
        float gap = e.Number("gap", 60);
        var models = new List<XElement>();
        for (int attempt = 0; attempt < e.Number("count", 100); attempt++)
        {
            var at = new SKPoint(random.NextSingle() * width, random.NextSingle() * height / Foreshortening);
            float fromMiddle = Math.Abs(at.X - width / 2f) + Math.Abs(at.Y - height / 2f / Foreshortening);
            if (fromMiddle < e.Number("clear") || taken.Exists(other => SKPoint.Distance(at, other.At) < other.Radius + gap / 2))
                continue;
            taken.Add((at, gap / 2));
            models.Add(
                new XElement(
                    "model",
                    new XAttribute("name", names[random.Next(names.Length)]),
                    new XAttribute("x", at.X),
                    new XAttribute("y", at.Y * Foreshortening),
                    new XAttribute("scale", e.Number("scale", 50) * (0.8f + 0.4f * random.NextSingle())),
                    new XAttribute("yaw", random.Next(360)),
                    new XAttribute("shadow", e.Number("shadow", 0.7f))
                )
            );
        }
        return models.OrderBy(model => model.Number("y"));
    }

    static SKPoint OnGround(string point)
    {
        float[] numbers = Array.ConvertAll(point.Split(','), number => float.Parse(number, CultureInfo.InvariantCulture));
        return new(numbers[0], numbers[^1] / Foreshortening);
    }
}
