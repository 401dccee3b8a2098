using System.Globalization;

namespace Engine;

/// <summary>How a tag's colour combines with the label's colour.</summary>
enum TagColor : byte
{
    None,
    KeepsAlpha,
    Full,
}

readonly record struct TextStyle(float Size, GlyphStyle Face = 0, TagColor Tag = 0, Color Color = default)
{
    public Color Over(Color label) =>
        Tag switch
        {
            TagColor.None => label,
            TagColor.KeepsAlpha => Color with { A = label.A },
            _ => Color,
        };
}

/// <summary>One character as it is shown, or a placeholder box (codepoint 0).</summary>
readonly record struct StyledCharacter(int Codepoint, int Source, int Index, TextStyle Style, float BoxWidth = 0);

/// <summary>
/// Reads a text with its tags: color, size, b, i, quad, and font with a color. Names and chat come from other players: what is no
/// proper tag prints as text, sizes and depth are bounded, nothing throws. For labels that have links, the tags of these can be skipped
/// too.
/// </summary>
ref struct RichText(string text, bool tags, TextStyle style, bool links = false)
{
    public const int MinSize = 1;
    public const int MaxSize = 300;
    public const int MaxDepth = 32;

    public StyledCharacter Current { get; private set; }

    /// <summary>The style that the next character would get.</summary>
    public readonly TextStyle Style => style;

    /// <summary>The index in the text behind what was read so far.</summary>
    public readonly int Position => position;

    /// <summary>The closing tags for all tags that are open at <see cref="Position"/>.</summary>
    public readonly string ClosingTags
    {
        get
        {
            string all = isInLink ? LinkEnd : "";
            for (int i = depth - 1; i >= 0; i--)
                all += $"</{names[(int)open[i].Tag]}>";
            return all;
        }
    }

    public bool MoveNext()
    {
        while (position < text.Length)
        {
            int start = position;
            if (tags && text[start] == '<' && ReadTag(out var box))
            {
                if (box is null)
                    continue;
                Current = box.Value;
                return true;
            }
            char c = text[position++];
            if (c == '\r' || (c is '\uFE0F' or '\u200D'))
            {
                index++;
                continue;
            }
            int codepoint = c;
            if (char.IsHighSurrogate(c) && position < text.Length && char.IsLowSurrogate(text[position]))
                codepoint = char.ConvertToUtf32(c, text[position++]);
            else if (char.IsSurrogate(c))
                codepoint = 0xFFFD;
            Current = new(codepoint, start, index, style);
            index += position - start;
            return true;
        }
        return false;
    }

    /// <summary>The longest tag in characters. The search for a tag's end stops there, which keeps the reading time linear.</summary>
    const int LongestTag = 512;

    enum Tag : byte
    {
        Color,
        Size,
        Bold,
        Italic,
        Font,
    }

    static readonly string[] names = ["color", "size", "b", "i", "font"];

    [System.Runtime.CompilerServices.InlineArray(MaxDepth)]
    struct Open
    {
        (Tag Tag, TextStyle Before) first;
    }

    const string LinkStart = "a href=";
    const string LinkEnd = "</a>";

    /// <summary>Where the last link can end; a link without an end prints as text.</summary>
    readonly int lastLinkEnd = links ? text.LastIndexOf(LinkEnd, StringComparison.Ordinal) : -1;

    /// <summary>Links stand outside the order of the other tags: labels take them out first.</summary>
    bool isInLink;
    int position;
    int index;
    int depth;
    Open open;

    /// <summary>Moves behind the tag at the position; false when there is none.</summary>
    bool ReadTag(out StyledCharacter? box)
    {
        box = null;
        var rest = text.AsSpan(position, Math.Min(LongestTag, text.Length - position));
        int end = rest.IndexOf('>');
        if (end < 0)
            return false;
        var inner = rest[1..end];
        bool done =
            PassLinkTag(inner) ? true
            : inner.StartsWith("/") ? Close(inner[1..])
            : inner.StartsWith("quad") ? ReadBox(inner[4..], out box)
            : Begin(inner);
        if (done)
            position += end + 1;
        return done;
    }

    bool PassLinkTag(ReadOnlySpan<char> inner)
    {
        bool isOne = isInLink
            ? inner.SequenceEqual("/a")
            : position < lastLinkEnd
                && inner.StartsWith(LinkStart)
                && inner.Length > LinkStart.Length
                && !inner[LinkStart.Length..].ContainsAny(" \t\r\n");
        isInLink ^= isOne;
        return isOne;
    }

    bool Close(ReadOnlySpan<char> name)
    {
        if (depth == 0 || !name.Equals(names[(int)open[depth - 1].Tag], StringComparison.OrdinalIgnoreCase))
            return false;
        style = open[--depth].Before;
        return true;
    }

    bool Begin(ReadOnlySpan<char> inner)
    {
        if (depth == MaxDepth)
            return false;
        int cut = inner.IndexOfAny('=', ' ');
        var name = cut < 0 ? inner : inner[..cut];
        var value = cut < 0 ? default : inner[(cut + 1)..].Trim();
        int which = -1;
        for (int i = 0; i < names.Length && which < 0; i++)
            if (name.Equals(names[i], StringComparison.OrdinalIgnoreCase))
                which = i;
        if (which < 0 || Styled((Tag)which, value) is not { } changed)
            return false;
        open[depth++] = ((Tag)which, style);
        style = changed;
        return true;
    }

    readonly TextStyle? Styled(Tag tag, ReadOnlySpan<char> value) =>
        tag switch
        {
            Tag.Bold => value.IsEmpty ? style with { Face = style.Face | GlyphStyle.Bold } : null,
            Tag.Italic => value.IsEmpty ? style with { Face = style.Face | GlyphStyle.Italic } : null,
            Tag.Size => float.TryParse(Unquoted(value), NumberStyles.Float, CultureInfo.InvariantCulture, out float size) && size > 0
                ? style with
                {
                    Size = Math.Clamp(size, MinSize, MaxSize),
                }
                : null,
            Tag.Font => value.StartsWith("color=", StringComparison.OrdinalIgnoreCase) ? Coloured(value[6..]) : null,
            _ => Coloured(value),
        };

    readonly TextStyle? Coloured(ReadOnlySpan<char> value)
    {
        value = Unquoted(value);
        if (value.StartsWith("#"))
            return Color.TryParse(value, out var c)
                ? style with
                {
                    Color = c,
                    Tag = value.Length > 7 ? TagColor.Full : TagColor.KeepsAlpha,
                }
                : null;
        foreach (var (name, color) in colors)
            if (value.Equals(name, StringComparison.OrdinalIgnoreCase))
                return style with { Color = color, Tag = TagColor.KeepsAlpha };
        return null;
    }

    static ReadOnlySpan<char> Unquoted(ReadOnlySpan<char> value) => value.Trim().Trim('"').Trim('\'');

    /// <summary>Reads a quad tag: a box as high as "size" says and "width" times as wide, which counts as one character.</summary>
    bool ReadBox(ReadOnlySpan<char> inner, out StyledCharacter? box)
    {
        box = null;
        if (!inner.EndsWith("/") || inner[0] != ' ')
            return false;
        float size = style.Size;
        float width = 1;
        foreach (var range in inner[..^1].Split(' '))
        {
            var part = inner[..^1][range];
            int cut = part.IndexOf('=');
            if (
                cut < 0
                || !float.TryParse(Unquoted(part[(cut + 1)..]), NumberStyles.Float, CultureInfo.InvariantCulture, out float value)
                || !(value > 0)
            )
                continue;
            if (part[..cut].SequenceEqual("size"))
                size = Math.Clamp(value, MinSize, MaxSize);
            if (part[..cut].SequenceEqual("width"))
                width = Math.Min(value, 20);
        }
        box = new(0, position, index++, style with { Size = size }, size * width);
        return true;
    }

    static readonly (string, Color)[] colors =
    [
        ("white", Color.White),
        ("black", Color.Black),
        ("red", Color.Red),
        ("green", Color.FromBytes(0, 128, 0)),
        ("blue", new(0, 0, 1)),
        ("yellow", new(1, 1, 0)),
        ("orange", Color.FromBytes(255, 165, 0)),
        ("cyan", new(0, 1, 1)),
        ("aqua", new(0, 1, 1)),
        ("magenta", new(1, 0, 1)),
        ("fuchsia", new(1, 0, 1)),
        ("purple", Color.FromBytes(128, 0, 128)),
        ("lime", new(0, 1, 0)),
        ("grey", Color.Grey),
        ("gray", Color.Grey),
        ("silver", Color.FromBytes(192, 192, 192)),
        ("brown", Color.FromBytes(165, 42, 42)),
        ("maroon", Color.FromBytes(128, 0, 0)),
        ("navy", Color.FromBytes(0, 0, 128)),
        ("olive", Color.FromBytes(128, 128, 0)),
        ("teal", Color.FromBytes(0, 128, 128)),
        ("darkblue", Color.FromBytes(0, 0, 160)),
        ("lightblue", Color.FromBytes(173, 216, 230)),
    ];
}
