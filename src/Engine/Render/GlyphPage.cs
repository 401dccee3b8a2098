namespace Engine;

/// <summary>
/// A texture that glyphs are written into piece by piece; top row first. One byte a pixel is the opacity of white, four are a colour.
/// What was written reaches the graphics card when the page is next drawn with.
/// </summary>
internal sealed class GlyphPage(int width, int height, int bytesPerPixel = 1) : Texture
{
    readonly byte[] pixels = new byte[width * height * bytesPerPixel];

    public override int Width => width;
    public override int Height => height;

    /// <param name="stride">Bytes from one row of the source to the next.</param>
    public void Write(int x, int y, int w, int h, ReadOnlySpan<byte> source, int stride)
    {
        int row = w * bytesPerPixel;
        for (int i = 0; i < h; i++)
            source.Slice(i * stride, row).CopyTo(pixels.AsSpan(((y + i) * width + x) * bytesPerPixel));
    }

    public void Clear() => Array.Clear(pixels);
}
