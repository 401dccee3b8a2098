/*
 * Turns the text of one SVG picture into a bitmap or a sprite. The constructor parses it, checks
 * its size and indexes its gradients; Render then walks the elements with Draw, which hands the
 * inherited style and the canvas transform down to the children. Shape makes the path of a single
 * element, and Paint fills and strokes it, or DrawRim draws it in plain ink when an outlined group
 * asks for its rim. Rendering changes nothing in the object, so it can be repeated at other
 * scales. What the subset does not cover mostly ends in a fault that names the file.
 */
using System.Globalization;
using System.Xml.Linq;
using SkiaSharp;

namespace ContentBuilder;

/// <summary>
/// Draws the subset of SVG that the sprites use: path, rect, circle, polygon, g, use, linearGradient, radialGradient. Colours come
/// from the palette. A group with outline="4" gets the sample world's rim: 4 pixels of ink outside all its shapes.
/// </summary>
public sealed class Svg
{
    readonly XElement root;
    readonly Palette palette;
    readonly string file;
    /// <summary>
    /// Gradients by id, which Gradient looks up for a fill such as "url(#sky)".
    /// </summary>
    readonly Dictionary<string, XElement> gradients = [];

    public float Width { get; }
    public float Height { get; }

    /// <summary>The border: left, bottom, right, top in the picture's units; for pictures that stretch.</summary>
    public float[] Border { get; }

    /// <summary>True when the picture, as a texture, repeats beyond its edges.</summary>
    public bool Repeats => root.Attribute("repeat")?.Value == "true";

    public Svg(string file, string text, Palette palette)
    {
        this.file = file;
        this.palette = palette;
        root = Xml.Parse(text, file);
        Width = root.Number("width", 0);
        Height = root.Number("height", 0);
        // A missing size reads as 0, so this catches it together with zero and negative sizes.
        if (Width <= 0 || Height <= 0)
            throw root.Fault(file, "width and height are missing");
        Border = root.Numbers("border", 4) ?? [0, 0, 0, 0];
        // Collected from the whole tree before drawing, so a gradient may stand after the shape
        // that uses it, unlike the target of a "use". Of two with the same id the later one
        // counts.
        foreach (var g in root.Descendants().Where(e => e.Name.LocalName is "linearGradient" or "radialGradient"))
            gradients[g.Attribute("id")?.Value ?? ""] = g;
    }

    /// <summary>Renders the picture as a sprite. A picture that stretches is never trimmed: its borders count from its edges.</summary>
    public SpriteSource AsSprite(string name) =>
        new(name, Render(SpriteSource.Fineness))
        {
            Border = Border,
            Trim = root.Flag("trim", true) && Border.All(side => side == 0),
            Pivot = root.Pair("pivot", new(0.5f)),
        };

    /// <summary>
    /// The scale is in real pixels for one unit: a 10 by 10 picture at scale 2 gives 20 by 20, with
    /// fractions rounded up. The caller owns the bitmap.
    /// </summary>
    public SKBitmap Render(float scale)
    {
        var bitmap = SpriteSource.Blank(Width * scale, Height * scale);
        using var canvas = new SKCanvas(bitmap);
        canvas.Scale(scale);
        // Elements are drawn in document order, later ones on top. Each starts from a fresh style,
        // so a fill or stroke on the root element itself has no effect.
        foreach (var e in root.Elements())
            Draw(canvas, e, new Style(null, null, 1, SKStrokeCap.Round));
        return bitmap;
    }

    /// <summary>
    /// Null means that neither the element nor a group around it set the value: Paint then fills
    /// with ink and draws no stroke. "none" is a value of its own and is inherited like a colour.
    /// </summary>
    readonly record struct Style(string? Fill, string? Stroke, float StrokeWidth, SKStrokeCap Cap);

    /// <summary>
    /// With rim 0 the element is painted in its colours; above 0 only its ink silhouette is drawn,
    /// widened by that much.
    /// </summary>
    void Draw(SKCanvas canvas, XElement e, Style style, float rim = 0)
    {
        string kind = e.Name.LocalName;
        // These draw nothing where they stand. A shape inside "defs" still appears through a
        // "use", which calls Draw on the shape directly.
        if (kind is "defs" or "linearGradient" or "radialGradient" or "title" or "desc")
            return;
        style = new Style(
            e.Attribute("fill")?.Value ?? style.Fill,
            e.Attribute("stroke")?.Value ?? style.Stroke,
            e.Number("stroke-width", style.StrokeWidth),
            e.Attribute("stroke-linecap")?.Value == "butt" ? SKStrokeCap.Butt : style.Cap
        );
        // Puts the matrix back on every way out, so that a transform reaches the element's
        // children but not its siblings.
        using var restore = new SKAutoCanvasRestore(canvas);
        canvas.Concat(Transform(e));
        // The target is drawn under the transform and style of the "use", but its own attributes
        // still win over that style.
        if (kind == "use")
            Draw(canvas, Used(e), style, rim);
        else if (kind == "g")
        {
            float outline = e.Number("outline", 0);
            // The rims of all children come before any colours, so the shapes cover the ink
            // between them and it shows only around the whole. While a rim is being drawn, an
            // outline on an inner group is ignored and the outer width holds.
            if (outline > 0 && rim == 0)
                foreach (var c in e.Elements())
                    Draw(canvas, c, style, outline);
            foreach (var c in e.Elements())
                Draw(canvas, c, style, rim);
        }
        else
        {
            using var path = Shape(e, kind);
            if (rim > 0)
                DrawRim(canvas, path, rim);
            else
                Paint(canvas, path, e, style);
        }
    }

    SKMatrix Transform(XElement e)
    {
        if (e.Attribute("transform")?.Value is not { } text)
            return SKMatrix.Identity;
        string[] words = text.Split(['(', ')', ' ', ','], StringSplitOptions.RemoveEmptyEntries);
        // A word that is no number becomes NaN, which empties the list below, so that no pattern
        // matches and the fault is thrown. A second transform in the same attribute ends that way
        // too.
        float[] numbers =
        [
            .. words.Skip(1).Select(word => float.TryParse(word, CultureInfo.InvariantCulture, out float number) ? number : float.NaN),
        ];
        // SVG lists a matrix by columns and SKMatrix takes it by rows, hence the order a, c, x, b,
        // d, y. A translate needs both numbers.
        return (words.FirstOrDefault(), numbers.Any(float.IsNaN) ? [] : numbers) switch
        {
            ("translate", [var x, var y]) => SKMatrix.CreateTranslation(x, y),
            ("matrix", [var a, var b, var c, var d, var x, var y]) => new SKMatrix(a, c, x, b, d, y, 0, 0, 1),
            _ => throw e.Fault(file, "a transform is one translate(x y) or matrix(a b c d x y)"),
        };
    }

    /// <summary>
    /// Returns the element that a "use" refers to. The element must end before the "use", so that nothing can draw itself.
    /// </summary>
    XElement Used(XElement use) =>
        root.Descendants()
            .FirstOrDefault(e =>
                "#" + e.Attribute("id")?.Value == use.Attribute("href")?.Value && e.IsBefore(use) && !use.Ancestors().Contains(e)
            )
        ?? throw use.Fault(file, "href names no element before it");

    void DrawRim(SKCanvas canvas, SKPath path, float width)
    {
        // A stroke lies half inside its path, so a rim of 4 needs a pen of 8. It is measured from
        // the path itself; the shape's own stroke width does not count.
        using var pen = Pen(palette["ink"], width * 2);
        pen.Style = SKPaintStyle.StrokeAndFill;
        canvas.DrawPath(path, pen);
    }

    void Paint(SKCanvas canvas, SKPath path, XElement e, Style style)
    {
        // The fill goes first and the stroke over it, so the inner half of the stroke covers the
        // edge of the fill.
        string fill = style.Fill ?? "palette:ink";
        if (fill != "none")
        {
            using var brush = new SKPaint { IsAntialias = true };
            // The slice drops "url(#" and the closing bracket: "url(#sky)" gives "sky". The bounds
            // are those of the path without its stroke.
            if (fill.StartsWith("url(#"))
                brush.Shader = Gradient(e, fill[5..^1], path.Bounds);
            else
                brush.Color = palette.Parse(fill, e);
            canvas.DrawPath(path, brush);
        }
        if (style.Stroke is not (null or "none"))
        {
            using var pen = Pen(palette.Parse(style.Stroke, e), style.StrokeWidth);
            // Replaces the round cap that Pen sets; rims keep the round one.
            pen.StrokeCap = style.Cap;
            canvas.DrawPath(path, pen);
        }
    }

    static SKPaint Pen(SKColor color, float width) =>
        new()
        {
            IsAntialias = true,
            Color = color,
            Style = SKPaintStyle.Stroke,
            StrokeWidth = width,
            StrokeJoin = SKStrokeJoin.Round,
            StrokeCap = SKStrokeCap.Round,
        };

    /// <summary>
    /// Returns a new path in the element's own units, which the caller disposes. Missing numbers
    /// count as 0.
    /// </summary>
    SKPath Shape(XElement e, string kind)
    {
        float N(string name) => e.Number(name, 0);
        using var path = new SKPathBuilder();
        switch (kind)
        {
            case "path":
                return SKPath.ParseSvgPathData(e.Attribute("d")?.Value ?? "") ?? throw e.Fault(file, "not a path");
            case "rect":
                // With only rx given both radii are equal; with neither the corners are square.
                path.AddRoundRect(SKRect.Create(N("x"), N("y"), N("width"), N("height")), N("rx"), e.Number("ry", N("rx")));
                break;
            case "circle":
                path.AddCircle(N("cx"), N("cy"), N("r"));
                break;
            case "polygon":
                float[] v = e.Numbers("points") ?? [];
                if (v.Length < 4)
                    throw e.Fault(file, "points are missing");
                path.MoveTo(v[0], v[1]);
                // The bound keeps v[i + 1] inside the array, so a last number without a partner is
                // not used.
                for (int i = 2; i + 1 < v.Length; i += 2)
                    path.LineTo(v[i], v[i + 1]);
                path.Close();
                break;
            default:
                throw e.Fault(file, $"<{kind}> is not known");
        }
        return path.Detach();
    }

    SKShader Gradient(XElement user, string id, SKRect box)
    {
        if (!gradients.TryGetValue(id, out var g))
            throw user.Fault(file, $"no gradient \"{id}\"");
        // Gradient points are fractions of the shape's box: x 0.5 in a box from 10 with width 40
        // lies at 30.
        SKPoint At(string x, string y, float dx, float dy) =>
            new(box.Left + g.Number(x, dx) * box.Width, box.Top + g.Number(y, dy) * box.Height);
        // Colours and offsets are read from the same children in the same order, so that each
        // colour keeps its place.
        SKColor[] colors = [.. g.Elements().Select(stop => palette.Parse(stop.Text("stop-color", "ink"), stop))];
        float[] offsets = [.. g.Elements().Select(stop => stop.Number("offset"))];
        // Without coordinates the gradient runs from the top edge to the bottom edge. Beyond its
        // ends the outermost colours go on.
        if (g.Name.LocalName == "linearGradient")
            return SKShader.CreateLinearGradient(At("x1", "y1", 0, 0), At("x2", "y2", 0, 1), colors, offsets, SKShaderTileMode.Clamp);
        // centre and radius count in parts of the shape, so a wide shape gets an oval
        var centre = new SKPoint(g.Number("cx", 0.5f), g.Number("cy", 0.5f));
        // Maps the unit square onto the box: radius 0.5 in a box of 40 by 20 reaches 20 across and
        // 10 down.
        var toBox = SKMatrix.CreateScaleTranslation(box.Width, box.Height, box.Left, box.Top);
        return SKShader.CreateRadialGradient(centre, g.Number("r", 0.5f), colors, offsets, SKShaderTileMode.Clamp, toBox);
    }
}
