namespace Engine;

/// <summary>What all texts together may spend on new characters in one frame. Ordinary frames stay far below it.</summary>
static class GlyphBudget
{
    const int SearchesInFrame = 256;
    const int GlyphsInFrame = 3000;

    /// <summary>Drawing so many pixels takes as long as a small glyph does.</summary>
    const int PixelsOfGlyph = 2000;

    static int searches;
    static int glyphs;

    public static void Renew()
    {
        searches = 0;
        glyphs = 0;
    }

    public static bool TakeFontSearch() => ++searches <= SearchesInFrame;

    /// <param name="size">In pixels.</param>
    public static bool TakeGlyph(int size)
    {
        if (glyphs >= GlyphsInFrame)
            return false;
        glyphs += 1 + size * size / PixelsOfGlyph;
        return true;
    }
}
