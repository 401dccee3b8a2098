namespace Engine;

/// <summary>What all texts together may spend on new characters in one frame. Ordinary frames stay far below the limits.</summary>
static class GlyphBudget
{
    const int SearchesInFrame = 256;
    const int GlyphsInFrame = 2000;

    /// <summary>Extra glyphs for short texts, so that buttons and titles do not wait behind a long text.</summary>
    const int GlyphsForShortTexts = 1000;

    /// <summary>The glyph area in pixels that counts as one more glyph of the budget: drawing it takes as long as a small glyph.</summary>
    const int PixelsOfGlyph = 2000;

    static int searches;
    static int glyphs;

    /// <summary>Whether the frame's budget is used up, so that glyphs may be waiting for the next frame.</summary>
    public static bool IsSpent => glyphs >= GlyphsInFrame;

    public static void Renew()
    {
        searches = 0;
        glyphs = 0;
    }

    public static bool TakeFontSearch() => ++searches <= SearchesInFrame;

    public static bool AllowsGlyph(bool forShortText) => glyphs < GlyphsInFrame + (forShortText ? GlyphsForShortTexts : 0);

    /// <param name="size">The glyph's size in pixels.</param>
    public static void SpendOnGlyph(int size) => glyphs += 1 + size * size / PixelsOfGlyph;
}
