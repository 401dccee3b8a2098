using Silk.NET.OpenGL;

namespace Engine;

/// <summary>
/// A texture that glyphs are written into piece by piece; top row first. One byte a pixel is the opacity of white, four are a colour that
/// was multiplied by its opacity. Written pixels reach the graphics card when the page is next used for drawing.
/// </summary>
internal sealed unsafe class GlyphPage : Texture
{
    readonly int width;
    readonly int height;
    readonly int bytesPerPixel;
    readonly byte[] pixels;

    // the rectangle of pixels that are not on the graphics card yet
    int left;
    int top;
    int right;
    int bottom;

    public GlyphPage(int width, int height, int bytesPerPixel = 1)
    {
        this.width = width;
        this.height = height;
        this.bytesPerPixel = bytesPerPixel;
        pixels = new byte[width * height * bytesPerPixel];
    }

    public override int Width => width;
    public override int Height => height;
    public bool IsColored => bytesPerPixel == 4;

    /// <param name="stride">Bytes from one row of the source to the next.</param>
    public void Write(int x, int y, int w, int h, ReadOnlySpan<byte> source, int stride)
    {
        int row = w * bytesPerPixel;
        for (int i = 0; i < h; i++)
            source.Slice(i * stride, row).CopyTo(pixels.AsSpan(((y + i) * width + x) * bytesPerPixel));
        (left, top, right, bottom) = (Math.Min(left, x), Math.Min(top, y), Math.Max(right, x + w), Math.Max(bottom, y + h));
    }

    public void Clear()
    {
        Array.Clear(pixels);
        (left, top, right, bottom) = (0, 0, width, height);
    }

    private protected override bool IsStale => right > left;

    private protected override void Upload(GL gl, bool first)
    {
        var format = bytesPerPixel == 1 ? PixelFormat.Red : PixelFormat.Rgba;
        if (first)
        {
            gl.TexImage2D(
                TextureTarget.Texture2D,
                0,
                bytesPerPixel == 1 ? InternalFormat.R8 : InternalFormat.Rgba8,
                (uint)width,
                (uint)height,
                0,
                format,
                PixelType.UnsignedByte,
                null
            );
            if (bytesPerPixel == 1)
            {
                int* swizzle = stackalloc int[] { (int)GLEnum.Red, (int)GLEnum.Red, (int)GLEnum.Red, (int)GLEnum.Red };
                gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureSwizzleRgba, swizzle);
            }
            (left, top, right, bottom) = (0, 0, width, height);
        }
        gl.PixelStore(PixelStoreParameter.UnpackRowLength, width);
        fixed (byte* p = pixels)
            gl.TexSubImage2D(
                TextureTarget.Texture2D,
                0,
                left,
                top,
                (uint)(right - left),
                (uint)(bottom - top),
                format,
                PixelType.UnsignedByte,
                p + (top * width + left) * bytesPerPixel
            );
        gl.PixelStore(PixelStoreParameter.UnpackRowLength, 0);
        (left, top, right, bottom) = (width, height, 0, 0);
    }
}
