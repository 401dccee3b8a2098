using SkiaSharp;

namespace Engine;

[Flags]
enum GlyphStyle : byte
{
    None = 0,
    Bold = 1,
    Italic = 2,
}

/// <summary>
/// A typeface with all its sizes; glyphs are drawn when they are first needed. Characters that it lacks come from other faces.
/// </summary>
public sealed class Font : EngineObject
{
    /// <summary>The font of labels that name none: the system's face, until the game sets its own.</summary>
    public static Font Default
    {
        get => chosen ??= new(SystemFace()) { Name = "default" };
        set
        {
            if (ReferenceEquals(value, chosen))
                return;
            chosen = value;
            CanvasFrame.MarkTexts(withLayout: true);
        }
    }

    /// <summary>Reads a font file. Returns null and logs one line when the bytes are no font.</summary>
    public static Font? FromBytes(byte[] file, string name)
    {
        using var data = SKData.CreateCopy(file);
        if (SKTypeface.FromData(data) is { } face)
            return new(face) { Name = name };
        Log.Error($"Font '{name}' cannot be read: it is no TrueType or OpenType file");
        return null;
    }

    /// <summary>Raised after the glyph pages were laid out anew.</summary>
    public static event Action<Font>? TextureRebuilt;

    /// <summary>Draws glyphs before they are needed, at the size that the interface shows them.</summary>
    public void RequestCharacters(string characters, int size, bool bold = false)
    {
        int px = QuantizeSize(size * Canvas.InterfacePixels);
        foreach (var rune in characters.EnumerateRunes())
            GetGlyph(rune.Value, px, bold ? GlyphStyle.Bold : 0, 0);
    }

    internal Font(SKTypeface face)
    {
        faces.Add(face);
        id = nextId++;
        using var font = new SKFont(face, 1000);
        var m = font.Metrics;
        Ascent = -m.Ascent / 1000;
        Descent = m.Descent / 1000;
        Leading = m.Leading / 1000;
    }

    /// <summary>The height above the base line. Ascent, descent and leading are fractions of the font size.</summary>
    internal float Ascent { get; }
    internal float Descent { get; }
    internal float Leading { get; }

    /// <summary>Glyph sizes are counted in quarters of a pixel.</summary>
    internal const int SizeSteps = 4;

    /// <summary>The largest glyph size in pixels; larger glyphs are drawn at this size and stretched.</summary>
    internal const int MaxPixels = 160;

    internal static int QuantizeSize(float pixels) => Math.Clamp((int)MathF.Round(pixels * SizeSteps), SizeSteps, MaxPixels * SizeSteps);

    /// <summary>A character that is drawn as the "missing" box in every font.</summary>
    internal const int MissingBox = 1;

    /// <summary>Characters from this code point on are treated as ideographs.</summary>
    internal const int FirstIdeograph = 0x2E80;

    /// <summary>
    /// Returns the code point, or <see cref="MissingBox"/> when no face has it. Searching the system's fonts is slow: once a text or a
    /// frame has used up its searches, a character that needs one counts as missing for this call.
    /// </summary>
    /// <param name="searches">The number of searches that the text has asked for so far.</param>
    internal int Resolve(int codepoint, ref int searches)
    {
        if (!TryFindAtHand(codepoint, out var place))
        {
            if (++searches > MostSearchesOfText || !GlyphBudget.TakeFontSearch())
            {
                Excess.Report("A text has too many characters that its font lacks; they are shown as boxes");
                return MissingBox;
            }
            place = SearchSystem(codepoint);
        }
        return place.Glyph == 0 ? MissingBox : codepoint;
    }

    /// <summary>Whether the character's glyphs go to the coloured pages.</summary>
    internal bool IsInColor(int codepoint) => IsColored(Find(codepoint).Face);

    /// <summary>Returns the character's advance width for a font size of 1, the same at every size and in every style.</summary>
    internal float Advance(int codepoint)
    {
        if (codepoint < advances.Length && advances[codepoint] > 0)
            return advances[codepoint];
        if (!rareAdvances.TryGetValue(codepoint, out float advance))
            rareAdvances[codepoint] = advance = MeasureAdvance(codepoint);
        if (codepoint < advances.Length)
            advances[codepoint] = advance;
        return advance;
    }

    /// <param name="shift">Quarters of a pixel that the glyph stands to the right of a whole one.</param>
    internal Glyph GetGlyph(int codepoint, int sizeSteps, GlyphStyle style, int outlineSteps, int shift = 0)
    {
        ulong key = KeyOf(codepoint, sizeSteps, style, outlineSteps, shift);
        return GlyphAtlas.TryGet(key, out var glyph) ? glyph : Draw(key, codepoint, sizeSteps, style, outlineSteps, shift);
    }

    /// <summary>Returns the key of a glyph in the <see cref="GlyphAtlas"/>.</summary>
    internal ulong KeyOf(int codepoint, int sizeSteps, GlyphStyle style, int outlineSteps, int shift) =>
        (uint)codepoint
        | (ulong)sizeSteps << 21
        | (ulong)style << 33
        | (ulong)(byte)outlineSteps << 35
        | (ulong)(byte)id << 43
        | (ulong)shift << 51;

    /// <summary>
    /// Snaps a pen position, given in pixels. Letters snap to quarter pixels, for even spacing; ideographs snap to whole pixels, for sharp
    /// strokes.
    /// </summary>
    internal static (int Pixel, int Shift) Snap(float pen, int codepoint)
    {
        if (codepoint >= FirstIdeograph)
            return ((int)MathF.Round(pen), 0);
        int steps = (int)MathF.Round(pen * SizeSteps);
        return (steps >> 2, steps & 3);
    }

    internal static void RaiseRebuilt()
    {
        try
        {
            TextureRebuilt?.Invoke(Default);
        }
        catch (Exception e)
        {
            Log.Exception(e, "glyph pages rebuilt");
        }
    }

    const int Scratch = 512;
    const int MostSearchesOfText = 64;
    static readonly Lazy<SKTypeface?> pictureFace = new(() => SKFontManager.Default.MatchFamily("emoji"));

    /// <summary>Asks faces for their characters and widths. Hinting changes no width, and would take most of the time.</summary>
    static readonly SKFont probe = new()
    {
        Size = 256,
        Hinting = SKFontHinting.None,
        Subpixel = true,
        LinearMetrics = true,
    };
    static int nextId;
    static Font? chosen;
    readonly int id;
    readonly List<SKTypeface> faces = [];
    readonly List<bool> colored = [];
    readonly Dictionary<int, (byte Face, ushort Glyph)> places = [];

    /// <summary>Characters that the faces found so far lack. A label is laid out several times, and asks for each again.</summary>
    readonly HashSet<int> notAtHand = [];
    readonly Dictionary<int, SKFont> fonts = [];
    readonly float[] advances = new float[0x250];
    readonly Dictionary<int, float> rareAdvances = [];

    static readonly (SKBitmap Bitmap, SKCanvas Canvas) scratch = NewScratch(SKColorType.Alpha8);
    static readonly Lazy<(SKBitmap, SKCanvas)> coloredScratch = new(() => NewScratch(SKColorType.Rgba8888));
    static readonly SKPaint fill = new() { IsAntialias = true, Color = SKColors.White };
    static readonly SKPaint rim = new()
    {
        IsAntialias = true,
        Color = SKColors.White,
        Style = SKPaintStyle.StrokeAndFill,
        StrokeJoin = SKStrokeJoin.Round,
    };

    internal const string SystemFile = "/usr/share/fonts/truetype/wqy/wqy-microhei.ttc";

    static (SKBitmap, SKCanvas) NewScratch(SKColorType type)
    {
        var bitmap = new SKBitmap(new SKImageInfo(Scratch, Scratch, type, SKAlphaType.Premul));
        return (bitmap, new SKCanvas(bitmap));
    }

    /// <summary>Whether the face has a colour table (CBDT, sbix, COLR), as emoji faces do; such glyphs keep their own colours.</summary>
    bool IsColored(int face)
    {
        while (colored.Count <= face)
            colored.Add(Array.Exists(faces[colored.Count].GetTableTags(), tag => tag is 0x43424454 or 0x73626978 or 0x434F4C52));
        return colored[face];
    }

    static SKTypeface SystemFace()
    {
        const string family = "WenQuanYi Micro Hei";
        if (File.Exists(SystemFile) && SKTypeface.FromFile(SystemFile) is { } known)
            return known;
        if (SKFontManager.Default.MatchFamily(family) is { } matched && matched.FamilyName == family)
            return matched;
        var any = SKFontManager.Default.MatchCharacter(null, SKFontStyle.Normal, ["zh-Hans"], '中') ?? SKTypeface.Default;
        Log.Warning($"font {family} is not installed: using {any.FamilyName}");
        return any;
    }

    /// <summary>The first face that has the character; the "missing" box of the own face when there is none.</summary>
    (byte Face, ushort Glyph) Find(int codepoint) => TryFindAtHand(codepoint, out var place) ? place : SearchSystem(codepoint);

    /// <summary>Looks the character up without searching the system's fonts. Returns false when only such a search can tell.</summary>
    bool TryFindAtHand(int codepoint, out (byte Face, ushort Glyph) place)
    {
        if (places.TryGetValue(codepoint, out place) || codepoint < ' ')
            return true;
        if (notAtHand.Contains(codepoint) || FaceAtHand(codepoint) is not { } face)
        {
            notAtHand.Add(codepoint);
            return false;
        }
        place = Remember(codepoint, face);
        return true;
    }

    (byte Face, ushort Glyph) SearchSystem(int codepoint) =>
        Remember(codepoint, SKFontManager.Default.MatchCharacter(null, SKFontStyle.Normal, ["zh-Hans"], codepoint));

    (byte Face, ushort Glyph) Remember(int codepoint, SKTypeface? face)
    {
        ushort glyph = face is null ? (ushort)0 : GlyphOf(face, codepoint);
        if (glyph != 0 && !faces.Contains(face!) && faces.Count < byte.MaxValue)
        {
            faces.Add(face!);
            notAtHand.Clear();
        }
        int index = glyph == 0 ? -1 : faces.IndexOf(face!);
        return places[codepoint] = index < 0 ? default : ((byte)index, glyph);
    }

    /// <summary>Characters from this code point on are emoji, which are wanted in colour.</summary>
    const int FirstPicture = 0x1F000;

    SKTypeface? FaceAtHand(int codepoint)
    {
        if (GlyphOf(faces[0], codepoint) != 0)
            return faces[0];
        if (codepoint >= FirstPicture && pictureFace.Value is { } pictures && GlyphOf(pictures, codepoint) != 0)
            return pictures;
        for (int i = 1; i < faces.Count; i++)
            if (GlyphOf(faces[i], codepoint) != 0)
                return faces[i];
        return !ReferenceEquals(this, Default) && GlyphOf(Default.faces[0], codepoint) != 0 ? Default.faces[0] : null;
    }

    static ushort GlyphOf(SKTypeface face, int codepoint)
    {
        probe.Typeface = face;
        return probe.GetGlyph(codepoint);
    }

    SKFont FontOf(int face, int sizeSteps, GlyphStyle style)
    {
        int key = face << 16 | sizeSteps << 2 | (int)style;
        if (fonts.TryGetValue(key, out var font))
            return font;
        return fonts[key] = new(faces[face], sizeSteps / (float)SizeSteps)
        {
            Edging = SKFontEdging.Antialias,
            Hinting = SKFontHinting.Slight,
            Subpixel = true,
            LinearMetrics = true,
            Embolden = (style & GlyphStyle.Bold) != 0,
            SkewX = (style & GlyphStyle.Italic) != 0 ? -0.22f : 0,
        };
    }

    float MeasureAdvance(int codepoint)
    {
        var (face, glyph) = Find(codepoint);
        Span<float> width = stackalloc float[1];
        probe.Typeface = faces[face];
        probe.GetGlyphWidths([glyph], width, default, fill);
        return width[0] / probe.Size;
    }

    unsafe Glyph Draw(ulong key, int codepoint, int sizeSteps, GlyphStyle style, int outlineSteps, int shift)
    {
        var (face, id) = Find(codepoint);
        bool colored = IsColored(face);
        if (colored && outlineSteps > 0)
            return GlyphAtlas.AddEmpty(key);
        float size = sizeSteps / (float)SizeSteps;
        float rimWidth = outlineSteps / (float)SizeSteps;
        if (outlineSteps > 0)
            rim.StrokeWidth = rimWidth * 2;
        // draw with a margin of half the font size on each side, then scan for drawn pixels: quicker than asking for the bounds
        int left = (int)(size / 2 + rimWidth) + 2;
        int top = (int)(size * 1.25f + rimWidth) + 2;
        int w = Math.Min(Scratch, left * 2 + (int)(Advance(codepoint) * size));
        int h = Math.Min(Scratch, top + (int)(size * 0.6f + rimWidth) + 2);
        var (bitmap, canvas) = colored ? coloredScratch.Value : scratch;
        int bytes = bitmap.BytesPerPixel;
        int stride = Scratch * bytes;
        var pixels = new Span<byte>((void*)bitmap.GetPixels(), stride * h);
        pixels.Clear();
        using (var blob = SKTextBlob.Create((nint)(&id), sizeof(ushort), SKTextEncoding.GlyphId, FontOf(face, sizeSteps, style)))
            canvas.DrawText(blob, left + shift / (float)SizeSteps, top, outlineSteps > 0 ? rim : fill);
        if (!FindInk(pixels, stride, bytes, w, h, out var ink))
            return GlyphAtlas.AddEmpty(key);
        return GlyphAtlas.Add(
            key,
            pixels[(ink.Top * stride + ink.Left * bytes)..],
            stride,
            ink.Left - left,
            ink.Top - top,
            ink.Right - ink.Left,
            ink.Bottom - ink.Top,
            colored
        );
    }

    /// <summary>
    /// Finds the smallest box around all drawn pixels, with an empty rim for the texture filter. Returns false for a blank glyph.
    /// </summary>
    static bool FindInk(
        ReadOnlySpan<byte> pixels,
        int stride,
        int bytes,
        int width,
        int height,
        out (int Left, int Top, int Right, int Bottom) ink
    )
    {
        ink = (width, height, 0, 0);
        for (int y = 0; y < height; y++)
        {
            var row = pixels.Slice(y * stride, width * bytes);
            int first = row.IndexOfAnyExcept((byte)0);
            if (first < 0)
                continue;
            ink = (
                Math.Min(ink.Left, first / bytes),
                Math.Min(ink.Top, y),
                Math.Max(ink.Right, row.LastIndexOfAnyExcept((byte)0) / bytes + 1),
                y + 1
            );
        }
        if (ink.Right == 0)
            return false;
        ink = (Math.Max(0, ink.Left - 1), Math.Max(0, ink.Top - 1), Math.Min(width, ink.Right + 1), Math.Min(height, ink.Bottom + 1));
        return true;
    }
}
