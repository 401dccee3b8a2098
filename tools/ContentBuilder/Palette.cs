using System.Xml.Linq;
using SkiaSharp;

namespace ContentBuilder;

/// <summary>The sixteen colours of the sample world, by name.</summary>
public sealed class Palette
{
    readonly Dictionary<string, SKColor> colors = [];

    /// <summary>Reads a palette file with lines of "name RRGGBB".</summary>
    public static Palette Read(string file)
    {
        var p = new Palette();
        foreach (var (index, line) in Files.ReadLines(file).Index())
        {
            string[] parts = line.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
            if (parts.Length == 0 || parts[0].StartsWith("//"))
                continue;
            if (parts.Length != 2 || !SKColor.TryParse(parts[1], out var color))
                throw new SourceException($"{file}({index + 1})", $"not a colour: \"{line}\"");
            p.colors[parts[0]] = color;
        }
        return p;
    }

    public SKColor this[string name] => colors.TryGetValue(name, out var c) ? c : throw new FormatException($"no colour named \"{name}\"");

    /// <summary>Parses a colour: "palette:red", "red", "palette:red/80" (opacity in percent), "#rrggbb" or "#rrggbbaa".</summary>
    public SKColor Parse(string text)
    {
        if (text.StartsWith('#'))
        {
            if (text.Length == 9 && SKColor.TryParse("#" + text[7..] + text[1..7], out var c))
                return c;
            return SKColor.TryParse(text, out c) ? c : throw new FormatException($"not a colour: \"{text}\"");
        }
        if (text.StartsWith("palette:"))
            text = text[8..];
        int slash = text.IndexOf('/');
        return slash < 0 ? this[text] : this[text[..slash]].WithAlpha((byte)(float.Parse(text[(slash + 1)..]) * 2.55f + 0.5f));
    }

    /// <summary>Parses a colour; a fault names the line of the element that asks for the colour.</summary>
    public SKColor Parse(string text, XElement user)
    {
        try
        {
            return Parse(text);
        }
        catch (FormatException e)
        {
            throw user.Fault(e.Message);
        }
    }

    public static SKColor Mix(SKColor a, SKColor b, float t) =>
        new(
            (byte)(a.Red + (b.Red - a.Red) * t),
            (byte)(a.Green + (b.Green - a.Green) * t),
            (byte)(a.Blue + (b.Blue - a.Blue) * t),
            a.Alpha
        );
}
