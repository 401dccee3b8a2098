namespace Engine;

public sealed partial class TextLayout
{
    /// <summary>Adds the glyphs to a mesh, drawn for so many real pixels a unit: first their rims, then themselves.</summary>
    internal void AddGlyphs(UiMesh mesh, float pixels, Color color, Outline? outline = null)
    {
        if (outline is not null)
        {
            var distance = outline.EffectDistance;
            int steps = Math.Clamp(
                (int)MathF.Round(Math.Max(Math.Abs(distance.X), Math.Abs(distance.Y)) * pixels * Font.SizeSteps),
                1,
                255
            );
            AddGlyphs(mesh, pixels, color, steps, outline);
        }
        AddGlyphs(mesh, pixels, color, 0, null);
    }

    void AddGlyphs(UiMesh mesh, float pixels, Color color, int outlineSteps, Outline? outline)
    {
        for (int i = 0; i < pens.Count; i++)
        {
            if (!glyphs[i].Visible)
                continue;
            var c = characters[i];
            float size = c.Style.Size * pixels,
                unit = Math.Max(1, size / Font.MaxPixels),
                outlineSize = outlineSteps / unit;
            var (pixel, shift) = Font.Snap(pens[i].X * pixels, c.Codepoint);
            var glyph = settings.Font.GetGlyph(c.Codepoint, Font.QuantizeSize(size), c.Style.Face, (int)outlineSize, shift);
            if (glyph.IsEmpty)
                continue;
            var tint = c.Style.Over(color);
            if (glyph.IsColored)
                tint = Color.White.WithAlpha(tint.A);
            if (outline is not null)
                tint = outline.EffectColor with { A = outline.EffectColor.A * (outline.UseGraphicAlpha ? tint.A : 1) };
            float left = pixel + glyph.Left * unit,
                top = MathF.Round(pens[i].Y * pixels) - glyph.Top * unit;
            var place = new Rect(
                left / pixels,
                (top - glyph.Height * unit) / pixels,
                glyph.Width * unit / pixels,
                glyph.Height * unit / pixels
            );
            mesh.AddQuad(place, new(glyph.Uv.X, glyph.Uv.W, glyph.Uv.Z, glyph.Uv.Y), tint);
        }
    }
}
