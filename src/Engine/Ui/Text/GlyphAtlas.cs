namespace Engine;

/// <summary>
/// A drawn glyph: its box in pixels from the pen (y down to the top edge) and its position on a page. The page number is the whole part of
/// u.
/// </summary>
readonly record struct Glyph(short Left, short Top, short Width, short Height, byte Page, bool IsColored, Vector4 Uv)
{
    public bool IsEmpty => Width == 0;
}

/// <summary>A page that is filled in rows from the top.</summary>
sealed class GlyphShelves(bool colored)
{
    public const int Size = 1024;
    public readonly GlyphPage Page = new(Size, Size, colored ? 4 : 1) { Name = "glyphs" };

    /// <summary>Frame of the last drawing with this page.</summary>
    public long Used;

    int x = 1;
    int y = 1;
    int rowHeight;

    public bool TryPlace(int width, int height, out int left, out int top)
    {
        if (x + width + 1 > Size)
        {
            x = 1;
            y = y + rowHeight + 1;
            rowHeight = 0;
        }
        (left, top) = (x, y);
        if (y + height + 1 > Size)
            return false;
        x += width + 1;
        rowHeight = Math.Max(rowHeight, height);
        return true;
    }

    public void Empty()
    {
        Page.Clear();
        x = 1;
        y = 1;
        rowHeight = 0;
    }
}

/// <summary>
/// Pages of glyphs for all fonts. When the usual number of pages is full, the one unused longest is emptied and
/// <see cref="Generation"/> tells labels to look their glyphs up again. Pages on the screen stay, until there are too many of them: in
/// a long session a few glyphs hold each page, so all are emptied once and filled with what is shown. If that makes no room, new glyphs
/// are left out until there is some.
/// </summary>
static class GlyphAtlas
{
    public static int UsualPages = 8;
    public static readonly List<GlyphShelves> Pages = [];
    public static int Generation { get; private set; }
    public static long Frame { get; private set; } = 2;

    /// <summary>Whether so many pages are in use that the rest is kept for short texts.</summary>
    public static bool IsCrowded => !HasRoom(colored: false, forShortText: false) || !HasRoom(colored: true, forShortText: false);

    public static bool HasRoom(bool colored, bool forShortText)
    {
        int most = colored ? MostColoredPages : MostPages;
        return CountInUse(colored) < (forShortText ? most : most * 3 / 4);
    }

    public static void NextFrame()
    {
        if (repacking == Repacking.Due)
            Repack();
        else if (repacking == Repacking.Done && !GlyphBudget.IsSpent && !IsCrowded)
            repacking = Repacking.Possible;
        Frame++;
        GlyphBudget.Renew();
    }

    /// <summary>
    /// Keeps the page of a glyph that has gone into a mesh through this frame and the next, even if the mesh is not drawn.
    /// </summary>
    public static void Keep(in Glyph glyph) => Pages[glyph.Page].Used = Frame;

    /// <summary>Returns the texture of a page, and marks the page as used in this frame.</summary>
    public static Texture? PageInUse(int index)
    {
        if (index >= Pages.Count)
            return null;
        Pages[index].Used = Frame;
        return Pages[index].Page;
    }

    /// <summary>Draws glyph quads in the space of an object, each run of quads with its page.</summary>
    public static void Draw(Painter painter, ReadOnlySpan<DrawVertex> corners, in Matrix4x4 place, Material? material, float alpha)
    {
        int start = 0;
        while (start < corners.Length)
        {
            int page = (int)corners[start].Uv.X;
            int end = start + 4;
            while (end < corners.Length && (int)corners[end].Uv.X == page)
                end += 4;
            painter.Quads(corners[start..end], place, PageInUse(page), material, alpha, page);
            start = end;
        }
    }

    public static void Reset()
    {
        Pages.Clear();
        glyphs.Clear();
        UsualPages = 8;
        repacking = Repacking.Possible;
        GlyphBudget.Renew();
        Generation++;
    }

    public static bool TryGet(ulong key, out Glyph glyph) => glyphs.TryGetValue(key, out glyph);

    public static Glyph Add(
        ulong key,
        ReadOnlySpan<byte> pixels,
        int stride,
        int left,
        int top,
        int width,
        int height,
        bool colored = false
    )
    {
        int index = Place(width, height, colored, out int x, out int y);
        if (index < 0)
        {
            NoteFull();
            return default;
        }
        var page = Pages[index];
        page.Page.Write(x, y, width, height, pixels, stride);
        page.Used = Math.Max(page.Used, Frame - 1);
        const float unit = 1f / GlyphShelves.Size;
        var uv = new Vector4(index + x * unit, y * unit, index + (x + width) * unit, (y + height) * unit);
        return glyphs[key] = new((short)left, (short)top, (short)width, (short)height, (byte)index, colored, uv);
    }

    /// <summary>The texture coordinates of a fully opaque point, for lines and bars among the glyphs.</summary>
    public static Rect Solid
    {
        get
        {
            if (!TryGet(ulong.MaxValue, out var spot))
                spot = Add(ulong.MaxValue, [255, 255, 255, 255, 255, 255, 255, 255, 255], 3, 0, 0, 3, 3);
            return new((spot.Uv.X + spot.Uv.Z) / 2, (spot.Uv.Y + spot.Uv.W) / 2, 0, 0);
        }
    }

    public static Glyph AddEmpty(ulong key) => glyphs[key] = default;

    /// <summary>Notes that a glyph has found no room: asks for repacking, or reports the excess if repacking did not help.</summary>
    public static void NoteFull()
    {
        if (repacking == Repacking.Done)
            Excess.Report("The texts on the screen need more glyph pages than there may be; characters are left out");
        else
            repacking = Repacking.Due;
    }

    enum Repacking
    {
        Possible,
        Due,

        /// <summary>
        /// The pages were repacked. The state lasts until all glyphs are drawn and there is room to spare; repacking again before that
        /// would only make texts flicker.
        /// </summary>
        Done,
    }

    // both limits together must fit the byte that holds a glyph's page number
    const int MostPages = 64;
    const int MostColoredPages = 16;

    static readonly Dictionary<ulong, Glyph> glyphs = [];
    static Repacking repacking;

    static bool IsInUse(GlyphShelves page) => page.Used >= Frame - 1;

    static int CountInUse(bool colored)
    {
        int count = 0;
        foreach (var page in Pages)
            if (page.Page.IsColored == colored && IsInUse(page))
                count++;
        return count;
    }

    /// <summary>Returns the number of the page; -1 when there is no room.</summary>
    static int Place(int width, int height, bool colored, out int x, out int y)
    {
        x = y = 0;
        // the newest page has room as a rule
        for (int i = Pages.Count - 1; i >= 0; i--)
            if (Pages[i].Page.IsColored == colored && Pages[i].TryPlace(width, height, out x, out y))
                return i;
        int index = Pages.Count < UsualPages ? -1 : LongestUnused(colored);
        if (index < 0)
        {
            if (!HasRoom(colored, forShortText: true))
                return -1;
            index = Pages.Count;
            Pages.Add(new(colored));
        }
        else
            Empty(index);
        Pages[index].TryPlace(width, height, out x, out y);
        return index;
    }

    static int LongestUnused(bool colored)
    {
        int best = -1;
        for (int i = 0; i < Pages.Count; i++)
            if (Pages[i].Page.IsColored == colored && !IsInUse(Pages[i]) && (best < 0 || Pages[i].Used < Pages[best].Used))
                best = i;
        return best;
    }

    static void Repack()
    {
        foreach (var page in Pages)
        {
            page.Empty();
            page.Used = 0;
        }
        glyphs.Clear();
        Generation++;
        repacking = Repacking.Done;
    }

    static void Empty(int index)
    {
        Pages[index].Empty();
        foreach (var (key, glyph) in glyphs)
            if (glyph.Page == index && !glyph.IsEmpty)
                glyphs.Remove(key);
        Generation++;
    }
}
