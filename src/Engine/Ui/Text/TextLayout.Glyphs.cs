namespace Engine;

public sealed partial class TextLayout
{
    /// <summary>Pixels of glyph pages that the different glyphs of one text may take.</summary>
    const float MostArea = 8f * GlyphShelves.Size * GlyphShelves.Size;

    /// <summary>
    /// The most pixels of glyph pages for a text to count as short. A short text gets its glyphs even while the pages are crowded.
    /// </summary>
    const float ShortArea = MostArea / 32;

    /// <summary>
    /// The smallest size in pixels that a glyph is counted with, so that <see cref="MostArea"/> also limits the number of glyphs.
    /// </summary>
    const float LeastSize = 12;

    static readonly HashSet<ulong> counted = [];

    /// <summary>Whether the last mesh lacks glyphs for which the pages had no room.</summary>
    bool lackedRoom;

    /// <summary>Whether a new mesh would get glyphs that the last mesh lacks.</summary>
    internal bool HasRoomAgain => lackedRoom && !GlyphAtlas.IsCrowded;

    /// <summary>How the glyphs of a text are drawn.</summary>
    /// <param name="Pixels">The real pixels for one unit.</param>
    /// <param name="CoarseSize">Unless 0, all glyphs are drawn at this size and stretched to their own.</param>
    /// <param name="Shrink">The coarse size as a part of the largest size in the text.</param>
    readonly record struct Raster(float Pixels, bool IsShort, float CoarseSize = 0, float Shrink = 1);

    /// <summary>
    /// Adds the glyphs to a mesh, drawn for so many real pixels a unit: first the outlines, then the glyphs. Returns false when some glyphs
    /// have to wait for the next frame's <see cref="GlyphBudget"/>.
    /// </summary>
    internal bool AddGlyphs(UiMesh mesh, float pixels, Color color, Outline? outline = null)
    {
        int outlineSteps = 0;
        if (outline is not null)
        {
            var distance = Vector2.Abs(outline.EffectDistance);
            outlineSteps = Math.Clamp((int)MathF.Round(Math.Max(distance.X, distance.Y) * pixels * Font.SizeSteps), 1, 255);
        }
        lackedRoom = false;
        var raster = ChooseRaster(pixels, outlineSteps);
        bool hasRims = outline is null || AddGlyphs(mesh, raster, color, outlineSteps, outline);
        bool hasGlyphs = AddGlyphs(mesh, raster, color, 0, null);
        if (lackedRoom)
            GlyphAtlas.NoteFull();
        return hasRims && hasGlyphs;
    }

    /// <summary>
    /// Chooses the resolution. A text whose glyphs would take too many pages is drawn coarser, so that it still shows whole.
    /// </summary>
    Raster ChooseRaster(float pixels, int outlineSteps)
    {
        float largest = 0;
        for (int i = 0; i < pens.Count; i++)
            largest = Math.Max(largest, Math.Min(characters[i].Style.Size * pixels, Font.MaxPixels));
        if (pens.Count * AreaOf(largest, outlineSteps) <= ShortArea)
            return new(pixels, IsShort: true);

        var sharp = new Raster(pixels, IsShort: false);
        float area = AreaOfDifferentGlyphs(sharp, outlineSteps);
        if (area <= MostArea)
            return sharp with { IsShort = area <= ShortArea };

        float areaAtLargest = AreaOfDifferentGlyphs(sharp with { CoarseSize = largest }, outlineSteps);
        float shrink = Math.Min(1, MathF.Sqrt(MostArea / areaAtLargest));
        if (shrink < 0.25f)
            Excess.Report("A text has too many different glyphs for their size; they are drawn coarser");
        return sharp with { CoarseSize = Math.Max(LeastSize, MathF.Floor(largest * shrink)), Shrink = shrink };
    }

    float AreaOfDifferentGlyphs(in Raster raster, int outlineSteps)
    {
        counted.Clear();
        float area = 0;
        for (int i = 0; i < pens.Count; i++)
        {
            var (size, _, shift) = Rasterize(i, raster);
            if (
                glyphs[i].Visible
                && counted.Add(settings.Font.KeyOf(drawnCodepoints[i], Font.QuantizeSize(size), characters[i].Style.Face, 0, shift))
            )
                area += AreaOf(size, outlineSteps);
        }
        return area;
    }

    /// <summary>Estimates the pixels that a glyph takes of a page, with its outline if it has one.</summary>
    static float AreaOf(float size, int outlineSteps)
    {
        float side = Math.Max(size, LeastSize);
        float rimSide = outlineSteps > 0 ? side + 2f * outlineSteps / Font.SizeSteps : 0;
        return side * side + rimSide * rimSide;
    }

    /// <summary>The size at which a character's glyph is drawn, and where its pen stands: see <see cref="Font.Snap"/>.</summary>
    (float Size, int Pixel, int Shift) Rasterize(int index, in Raster raster)
    {
        float pen = pens[index].X * raster.Pixels;
        if (raster.CoarseSize > 0)
            return (raster.CoarseSize, (int)MathF.Round(pen), 0);
        var (pixel, shift) = Font.Snap(pen, characters[index].Codepoint);
        return (Math.Min(characters[index].Style.Size * raster.Pixels, Font.MaxPixels), pixel, shift);
    }

    bool AddGlyphs(UiMesh mesh, in Raster raster, Color color, int outlineSteps, Outline? outline)
    {
        float pixels = raster.Pixels;
        bool isWhole = true;
        for (int i = 0; i < pens.Count; i++)
        {
            if (!glyphs[i].Visible)
                continue;
            var c = characters[i];
            var (size, pixel, shift) = Rasterize(i, raster);
            float unit = c.Style.Size * pixels / size;
            int sizeSteps = Font.QuantizeSize(size);
            // one rim for all sizes of a coarse text, else each size would have glyphs of its own again
            int rimSteps = (int)(raster.CoarseSize > 0 ? MathF.Ceiling(outlineSteps * raster.Shrink) : outlineSteps / unit);
            if (!GlyphAtlas.TryGet(settings.Font.KeyOf(drawnCodepoints[i], sizeSteps, c.Style.Face, rimSteps, shift), out var glyph))
            {
                if (!GlyphBudget.AllowsGlyph(raster.IsShort))
                    isWhole = false;
                else if (GlyphAtlas.HasRoom(settings.Font.IsInColor(drawnCodepoints[i]), raster.IsShort))
                {
                    GlyphBudget.SpendOnGlyph((int)size);
                    glyph = settings.Font.GetGlyph(drawnCodepoints[i], sizeSteps, c.Style.Face, rimSteps, shift);
                }
                else
                    lackedRoom = true;
            }
            if (glyph.IsEmpty)
                continue;
            GlyphAtlas.Keep(glyph);
            var tint = c.Style.Over(color);
            if (glyph.IsColored)
                tint = Color.White.WithAlpha(tint.A);
            if (outline is not null)
                tint = outline.EffectColor with { A = outline.EffectColor.A * (outline.UseGraphicAlpha ? tint.A : 1) };
            float left = pixel + glyph.Left * unit;
            float top = MathF.Round(pens[i].Y * pixels) - glyph.Top * unit;
            var place = new Rect(
                left / pixels,
                (top - glyph.Height * unit) / pixels,
                glyph.Width * unit / pixels,
                glyph.Height * unit / pixels
            );
            mesh.AddQuad(place, new(glyph.Uv.X, glyph.Uv.W, glyph.Uv.Z, glyph.Uv.Y), tint);
        }
        return isWhole;
    }
}
