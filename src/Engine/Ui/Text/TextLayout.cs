namespace Engine;

/// <summary>
/// The position of one character: its index without tags, its line, and its box, as wide as its advance and as high as the font at the
/// character's size.
/// </summary>
public readonly record struct GlyphBox(int CharacterIndex, int Line, Rect Box, bool Visible);

/// <summary>
/// The gap before a character, in which a caret stands. Where a line wraps, the same gap ends one line and begins the next.
/// </summary>
readonly record struct CaretPlace(int Index, bool EndsLine = false);

/// <summary>What a layout depends on besides the text.</summary>
readonly record struct TextSettings(
    Font Font,
    float Size,
    GlyphStyle Face,
    bool Tags,
    TextAlignment Alignment,
    float LineSpacing,
    bool Wrap,
    bool Truncate
);

/// <summary>Where each character of a laid out text stands, in the label's own space.</summary>
public sealed partial class TextLayout
{
    public IReadOnlyList<GlyphBox> Glyphs => glyphs;
    public int LineCount => lines.Count;
    public Vector2 Size { get; private set; }

    /// <summary>Fills the list with the boxes of a range of characters, one box for each line.</summary>
    public void GetBoxes(int start, int end, List<Rect> into)
    {
        into.Clear();
        int line = -1;
        for (int i = FirstFrom(start, static c => c.Index); i < glyphs.Count && glyphs[i].CharacterIndex < end; i++)
        {
            var g = glyphs[i];
            if (g.Line != line)
            {
                into.Add(g.Box);
                line = g.Line;
                continue;
            }
            var box = into[^1];
            float bottom = Math.Min(box.Y, g.Box.Y);
            into[^1] = new(box.X, bottom, g.Box.XMax - box.X, Math.Max(box.YMax, g.Box.YMax) - bottom);
        }
    }

    /// <summary>The character whose box holds the point; -1 when there is none.</summary>
    public int CharacterAt(Vector2 local)
    {
        foreach (var g in glyphs)
            if (g.Box.Contains(local))
                return g.CharacterIndex;
        return -1;
    }

    /// <summary>The character, counted without tags, that stands at or after an index of the text with its tags.</summary>
    public int CharacterOfSource(int sourceIndex)
    {
        int first = FirstFrom(sourceIndex, static c => c.Source);
        return first < characters.Count ? characters[first].Index : length;
    }

    /// <summary>
    /// The texture coordinates of a fully opaque point among the glyphs, for underlines. Valid only in the label's own mesh.
    /// </summary>
    public Rect UnderlineUv => GlyphAtlas.Solid;

    internal readonly record struct Line(int Start, int End, float Width, float Top, float Ascent, float Descent)
    {
        public float Bottom => Top + Ascent + Descent;
    }

    internal IReadOnlyList<Line> Lines => lines;

    /// <summary>First character of a line.</summary>
    internal int StartOf(int line) => lines[line].Start < characters.Count ? characters[lines[line].Start].Index : length;

    /// <summary>Lays a text out in a rectangle; pass an infinite width to measure the text.</summary>
    internal void Build(string text, in TextSettings s, Rect within)
    {
        if (text == built && s == settings && within == rect)
            return; // only colours changed
        built = text;
        settings = s;
        rect = within;
        Read(text);
        BreakLines();
        Place();
    }

    /// <summary>The upper edge of a line; of the first one also while there is no text.</summary>
    internal float TopOf(int line) => rect.YMax - shift - (line == 0 ? 0 : lines[line].Top);

    /// <summary>The line in which a caret stands.</summary>
    internal int LineOf(CaretPlace caret)
    {
        int line = 0;
        while (line < lines.Count - 1 && (caret.EndsLine ? StartOf(line + 1) < caret.Index : StartOf(line + 1) <= caret.Index))
            line++;
        return line;
    }

    /// <summary>Returns the caret's box, without width.</summary>
    internal Rect CaretBox(CaretPlace caret)
    {
        if (lines.Count == 0)
            return EmptyCaret();
        int i = FirstFrom(caret.Index, static c => c.Index);
        if (caret.EndsLine && i > 0 && i <= glyphs.Count)
            return glyphs[i - 1].Box with { X = glyphs[i - 1].Box.XMax, Width = 0 };
        if (i < glyphs.Count)
            return glyphs[i].Box with { Width = 0 };
        var line = lines[^1];
        float bottom = rect.YMax - shift - line.Bottom;
        return new(line.End > line.Start ? glyphs[^1].Box.XMax : LeftOf(line), bottom, 0, line.Ascent + line.Descent);
    }

    /// <summary>The gap between characters that is nearest to a point.</summary>
    internal CaretPlace CaretAt(Vector2 local)
    {
        if (lines.Count == 0)
            return default;
        int l = 0;
        while (l < lines.Count - 1 && local.Y < rect.YMax - shift - lines[l].Bottom)
            l++;
        var line = lines[l];
        for (int i = line.Start; i < line.End; i++)
            if (characters[i].Codepoint == '\n' || local.X < glyphs[i].Box.Center.X)
                return new(characters[i].Index);
        return l == lines.Count - 1 ? new(length) : new(StartOf(l + 1), EndsLine: true);
    }

    /// <summary>Binary search for the first character whose rising key is at least the value; the count when there is none.</summary>
    int FirstFrom(int value, Func<StyledCharacter, int> key)
    {
        int low = 0;
        int high = characters.Count;
        while (low < high)
        {
            int middle = (low + high) / 2;
            if (key(characters[middle]) < value)
                low = middle + 1;
            else
                high = middle;
        }
        return low;
    }

    Rect EmptyCaret()
    {
        float height = (settings.Font.Ascent + settings.Font.Descent) * settings.Size;
        return new(
            rect.X + rect.Width * ((int)settings.Alignment % 3) * 0.5f,
            rect.YMax - (rect.Height - height) * ((int)settings.Alignment / 3) * 0.5f - height,
            0,
            height
        );
    }

    /// <summary>The most characters that are laid out of one text, not counting tags.</summary>
    const int MostCharacters = 30_000;

    string? built;
    TextSettings settings;
    Rect rect;

    /// <summary>The distance from the top of the rectangle to the top of the text.</summary>
    float shift;
    int length;
    TextStyle lastStyle;
    readonly List<StyledCharacter> characters = [];
    readonly List<float> advances = [];

    /// <summary>What the font draws for each character: see <see cref="Font.Resolve"/>.</summary>
    readonly List<int> drawnCodepoints = [];

    /// <summary>The pen position on the base line for each character.</summary>
    readonly List<Vector2> pens = [];
    readonly List<GlyphBox> glyphs = [];
    readonly List<Line> lines = [];

    void Read(string text)
    {
        characters.Clear();
        advances.Clear();
        drawnCodepoints.Clear();
        int fontSearches = 0;
        var reader = new RichText(text, settings.Tags, new(settings.Size, settings.Face));
        while (reader.MoveNext())
        {
            if (characters.Count == MostCharacters)
            {
                Excess.Report($"A text is longer than {MostCharacters} characters; the rest is left out");
                break;
            }
            var c = reader.Current;
            int drawn = settings.Font.Resolve(c.Codepoint, ref fontSearches);
            characters.Add(c);
            drawnCodepoints.Add(drawn);
            advances.Add(
                c.Codepoint switch
                {
                    0 => c.BoxWidth,
                    '\n' => 0,
                    < ' ' and not '\t' => 0,
                    '\t' => settings.Font.Advance(' ') * c.Style.Size * 4,
                    _ => settings.Font.Advance(drawn) * c.Style.Size,
                }
            );
        }
        lastStyle = reader.Style;
        length = characters.Count == 0 ? 0 : characters[^1].Index + (characters[^1].Codepoint > 0xFFFF ? 2 : 1);
    }

    void BreakLines()
    {
        lines.Clear();
        if (characters.Count == 0)
        {
            Size = default;
            return;
        }
        int start = 0;
        float top = 0;
        while (true)
        {
            int end = EndOfLine(start, out int next);
            var line = Measured(start, end, top);
            if (settings.Truncate && lines.Count > 0 && line.Bottom > rect.Height + 0.01f)
                break;
            lines.Add(line);
            top += (line.Ascent + line.Descent + settings.Font.Leading * settings.Size) * settings.LineSpacing;
            if (next > characters.Count || (next == characters.Count && characters[^1].Codepoint != '\n'))
                break;
            start = next;
        }
        float width = 0;
        foreach (var line in lines)
            width = Math.Max(width, line.Width);
        Size = new(width, lines[^1].Bottom);
    }

    /// <summary>
    /// Returns the end of the line that begins at <paramref name="start"/>. A line break ends the line and is its last character; otherwise
    /// the next line begins where this one ends.
    /// </summary>
    int EndOfLine(int start, out int next)
    {
        float x = 0;
        int lastBreak = -1;
        for (int i = start; i < characters.Count; i++)
        {
            int c = characters[i].Codepoint;
            if (c == '\n')
                return next = i + 1;
            if (settings.Wrap && i > start && c != ' ' && x + advances[i] > rect.Width + 0.01f)
                return next = lastBreak > start ? lastBreak : i;
            x += advances[i];
            if (i + 1 < characters.Count && CanBreak(c, characters[i + 1].Codepoint))
                lastBreak = i + 1;
        }
        next = characters.Count;
        // behind a final line break stands one more, empty line
        if (start == characters.Count)
            next++;
        return characters.Count;
    }

    Line Measured(int start, int end, float top)
    {
        float width = 0;
        float inked = 0;
        float size = 0;
        for (int i = start; i < end; i++)
        {
            width += advances[i];
            size = Math.Max(size, characters[i].Style.Size);
            if (characters[i].Codepoint is not (' ' or '\n'))
                inked = width;
        }
        if (start == end)
            size = lastStyle.Size;
        return new(start, end, inked, top, settings.Font.Ascent * size, settings.Font.Descent * size);
    }

    const string Closing = "，。、！？；：）》」』】”’…—,.!?;:)]}%";
    const string Opening = "（《「『【“‘([{";

    /// <summary>
    /// Whether a line may break between two characters: between words, and around ideographs except where punctuation sticks to its
    /// neighbour.
    /// </summary>
    static bool CanBreak(int before, int after)
    {
        if (before is ' ' or '\t' or '-')
            return after != ' ' && !(before == '-' && after is >= '0' and <= '9'); // a minus sign stays with its number
        if ((before is 0 or >= Font.FirstIdeograph) || (after is 0 or >= Font.FirstIdeograph))
            return !(after < 0x10000 && after > 0 && Closing.Contains((char)after))
                && !(before < 0x10000 && before > 0 && Opening.Contains((char)before));
        return false;
    }

    void Place()
    {
        pens.Clear();
        glyphs.Clear();
        shift = float.IsFinite(rect.Height) ? (rect.Height - Size.Y) * ((int)settings.Alignment / 3) * 0.5f : 0;
        for (int l = 0; l < lines.Count; l++)
        {
            var line = lines[l];
            float x = LeftOf(line);
            float baseline = rect.YMax - shift - line.Top - line.Ascent;
            for (int i = line.Start; i < line.End; i++)
            {
                var c = characters[i];
                pens.Add(new(x, baseline));
                float bottom = baseline - settings.Font.Descent * c.Style.Size;
                float height = c.Codepoint == 0 ? c.Style.Size : (settings.Font.Ascent + settings.Font.Descent) * c.Style.Size;
                glyphs.Add(new(c.Index, l, new(x, bottom, advances[i], height), c.Codepoint > ' ' && c.Codepoint != 0x3000));
                x += advances[i];
            }
        }
    }

    float LeftOf(Line line) => float.IsFinite(rect.Width) ? rect.X + (rect.Width - line.Width) * ((int)settings.Alignment % 3) * 0.5f : 0;
}
