using System.Xml.Linq;
using SkiaSharp;

namespace ContentBuilder;

/// <summary>Digits and words as sprites: heavy letters of a font, lighter towards their top, with the ink rim.</summary>
public static class Glyphs
{
    /// <summary>
    /// Reads a glyphs file. A <c>row</c> gives a sprite for each character, named by the row and the character's position; a <c>word</c>
    /// gives one.
    /// </summary>
    public static List<SpriteSource> Read(string file, string content, Palette palette)
    {
        var root = Xml.Load(file);
        root.Allow("font", "size", "rim", "slant");
        string font = root.Required("font");
        string fontSource = Files.Below(content, font + ".font.txt").FirstOrDefault() ?? throw root.Fault($"there is no font \"{font}\"");
        using var face = SKTypeface.FromData(SKData.CreateCopy(SystemFont.Read(fontSource)));
        var sprites = new List<SpriteSource>();
        foreach (var e in root.Elements())
        {
            e.Allow("name", "text", "color", "size");
            string name = e.Required("name");
            string text = e.Required("text");
            var glyphs = e.Name.LocalName switch
            {
                "word" => [(Name: name, Text: text)],
                "row" => text.EnumerateRunes().Select((letter, i) => (Name: name + i, Text: letter.ToString())),
                _ => throw e.Fault($"<{e.Name}> is neither a row nor a word"),
            };
            // glyphs are not trimmed, so that those of a row keep a common baseline
            sprites.AddRange(glyphs.Select(glyph => new SpriteSource(glyph.Name, Draw(glyph.Text, e, face, palette)) { Trim = false }));
        }
        return sprites;
    }

    static SKBitmap Draw(string text, XElement e, SKTypeface face, Palette palette)
    {
        var root = e.Parent!;
        float size = e.Number("size", root.Number("size", 36)) * SpriteSource.Fineness;
        float weight = size * (text.All(char.IsAscii) ? 0.03f : 0.012f); // heavier Chinese strokes would run together
        float margin = root.Number("rim", 3) * SpriteSource.Fineness + weight;
        using var font = new SKFont(face, size) { SkewX = -root.Number("slant") };
        if (!font.ContainsGlyphs(text))
            throw e.Fault($"the font lacks a letter of \"{text}\"");
        using var letters = font.GetTextPath(text, new SKPoint(0, size * 0.88f));
        var bounds = letters.TightBounds;
        var picture = SpriteSource.Blank(bounds.Width + 2 * margin + 2, size * 1.08f + 2 * margin);
        using var canvas = new SKCanvas(picture);
        canvas.Translate(margin + 1 - bounds.Left, margin);
        using var paint = new SKPaint
        {
            IsAntialias = true,
            Style = SKPaintStyle.StrokeAndFill,
            StrokeJoin = SKStrokeJoin.Round,
            StrokeWidth = 2 * margin,
            Color = palette["ink"],
        };
        canvas.DrawPath(letters, paint);

        var color = palette.Parse(e.Text("color", "paper"), e);
        SKColor[] shades = [Palette.Mix(color, palette["paper"], 0.55f), color];
        paint.Shader = SKShader.CreateLinearGradient(new(0, size * 0.1f), new(0, size * 0.65f), shades, SKShaderTileMode.Clamp);
        paint.StrokeWidth = 2 * weight;
        canvas.DrawPath(letters, paint);
        return picture;
    }
}
