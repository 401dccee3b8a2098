using System.Buffers;
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;
using SkiaSharp;

namespace Engine;

/// <summary>A picture with readable and writable pixels.</summary>
public sealed unsafe class Texture2D : Texture
{
    /// <summary>
    /// The buffers for uploads. Not the shared array pool: that frees its 30 MB on a timer, so memory measurements would report a leak.
    /// </summary>
    static readonly ArrayPool<uint> uploadBuffers = ArrayPool<uint>.Create(maxArrayLength: 2048 * 2048, maxArraysPerBucket: 1);

    static Texture2D? white;
    static Texture2D? nothing;
    static Texture2D? missing;
    readonly int width;
    readonly int height;
    byte[]? pixels; // four bytes a pixel, bottom row first
    bool stale = true;
    bool keep = true;

    /// <summary>
    /// Decodes the picture's file. Such a picture gives its pixels up after the upload, and gets them again for whoever reads them. Null for
    /// a picture without a file, or with pixels that were changed.
    /// </summary>
    Func<Texture2D?>? source;

    /// <summary>A worker's decoding, until somebody needs its result; the source then returns it. Meanwhile the picture draws as nothing.</summary>
    internal Task? Arrival { get; private set; }

    /// <summary>The last frame in which a picture was taken from a worker to be drawn.</summary>
    static int arrivedIn = -1;

    public Texture2D(int width, int height, TextureFormat format = TextureFormat.Rgba32)
        : this(width, height, format, new byte[checked(Math.Max(1, width) * Math.Max(1, height) * 4)]) { }

    Texture2D(int width, int height, TextureFormat format, byte[]? pixels)
    {
        this.width = Math.Max(1, width);
        this.height = Math.Max(1, height);
        Format = format;
        this.pixels = pixels;
    }

    public override int Width => width;
    public override int Height => height;

    public static Texture2D White => white ??= Solid(Color.White);
    internal static Texture2D Nothing => nothing ??= Solid(Color.Clear);

    /// <summary>The placeholder for a picture that is missing or cannot be read.</summary>
    internal static Texture2D Missing => missing ??= Chequered();

    public static Texture2D Solid(Color color)
    {
        var t = new Texture2D(1, 1) { Name = "solid" };
        t.SetPixel(0, 0, color);
        return t;
    }

    /// <summary>
    /// Decodes a PNG, JPEG, GIF, BMP or WebP file, recognised by content. Returns null and logs an error for anything else.
    /// </summary>
    public static Texture2D? Decode(ReadOnlySpan<byte> file, string name = "")
    {
        try
        {
            using var picture = new PictureFile(file, MaxSide);
            var texture = picture.Decode();
            texture.Name = name;
            return texture;
        }
        catch (InvalidDataException e)
        {
            Log.Error($"Picture '{name}' cannot be read: {e.Message}");
            return null;
        }
    }

    /// <summary>Creates a texture that takes over pixels in the order of a file: top row first.</summary>
    internal static Texture2D FromTopRow(int width, int height, byte[] pixels)
    {
        Flip(pixels, width * 4, height);
        return new Texture2D(width, height, TextureFormat.Rgba32, pixels);
    }

    /// <summary>
    /// Creates a picture that a worker still decodes. Until then it draws as nothing; whoever reads its pixels waits for them.
    /// </summary>
    internal static Texture2D Arriving(int width, int height, Task decoding, Func<Texture2D?> source) =>
        new(width, height, TextureFormat.Rgba32, null) { Arrival = decoding, source = source };

    /// <summary>
    /// Lets the picture give up its pixels after the upload. The main thread calls the source when somebody reads them later.
    /// </summary>
    internal void GiveUpPixels(Func<Texture2D?> source) => this.source = source;

    /// <summary>Waits until a worker has decoded the picture.</summary>
    internal void Complete()
    {
        if (Arrival != null)
            Fetch();
    }

    internal const int MaxSide = 8192;

    public TextureFormat Format { get; }

    /// <summary>False when the pixels were given up after the upload and cannot be had again.</summary>
    public bool Readable => pixels != null || source != null;

    /// <summary>Whether the pixels take main memory now.</summary>
    internal bool HoldsPixels => pixels != null;

    public Color GetPixel(int x, int y)
    {
        var p = Pixels.AsSpan(Offset(x, y), 4);
        return Color.FromBytes(p[0], p[1], p[2], p[3]);
    }

    /// <summary>Sets a pixel; the change shows after <see cref="Apply"/>.</summary>
    public void SetPixel(int x, int y, Color color)
    {
        uint c = DrawVertex.Pack(color);
        var pixels = OwnPixels;
        BitConverter.TryWriteBytes(pixels.AsSpan(Offset(x, y), 4), Format == TextureFormat.Rgb24 ? c | 0xFF000000 : c);
    }

    /// <summary>Returns the pixels of an area: four bytes each, bottom row first.</summary>
    public byte[] GetPixels(int x, int y, int width, int height)
    {
        CheckArea(x, y, width, height);
        var result = new byte[width * height * 4];
        for (int i = 0; i < height; i++)
            Pixels.AsSpan(Offset(x, y + i), width * 4).CopyTo(result.AsSpan(i * width * 4));
        return result;
    }

    public void SetPixels(int x, int y, int width, int height, ReadOnlySpan<byte> rgba)
    {
        CheckArea(x, y, width, height);
        var pixels = OwnPixels;
        for (int i = 0; i < height; i++)
            rgba.Slice(i * width * 4, width * 4).CopyTo(pixels.AsSpan(Offset(x, y + i)));
    }

    /// <summary>Copies from the active render target, or the screen.</summary>
    public void ReadScreen(Rect source, int x = 0, int y = 0)
    {
        int w = Math.Min((int)source.Width, width - x);
        int h = Math.Min((int)source.Height, height - y);
        if (w <= 0 || h <= 0)
            return;
        SetPixels(x, y, w, h, ScreenReader.Read(new Rect(source.X, source.Y, w, h), Format == TextureFormat.Rgb24));
    }

    public void Apply(bool keepReadable = true)
    {
        _ = Pixels;
        stale = true;
        keep = keepReadable;
    }

    public byte[] EncodePng() => Encode(SKEncodedImageFormat.Png, 100);

    public byte[] EncodeJpeg(int quality = 75) => Encode(SKEncodedImageFormat.Jpeg, quality);

    internal override uint Ready(GraphicsDevice device)
    {
        if (Arrival != null && !CameraFrame.WaitsForPictures && !TakeArrived())
            return Nothing.Ready(device);
        if (pixels == null && !IsOn(device))
            Fetch();
        return pixels == null && !IsOn(device) ? Missing.Ready(device) : base.Ready(device);
    }

    private protected override bool IsStale => stale && pixels != null;

    /// <summary>Two mipmap levels: more would mix the neighbours on a page of sprites.</summary>
    private protected override int SmallerCopies => 2;

    private protected override void Upload(GL gl, bool first)
    {
        var pixels = Pixels;
        var soft = uploadBuffers.Rent(width * height);
        Multiply(MemoryMarshal.Cast<byte, uint>(pixels), soft);
        int w = width;
        int h = height;
        fixed (uint* p = soft)
        {
            for (int level = 0; level <= SmallerCopies; level++)
            {
                if (first)
                    gl.TexImage2D(
                        TextureTarget.Texture2D,
                        level,
                        InternalFormat.Rgba8,
                        (uint)w,
                        (uint)h,
                        0,
                        PixelFormat.Rgba,
                        PixelType.UnsignedByte,
                        p
                    );
                else
                    gl.TexSubImage2D(TextureTarget.Texture2D, level, 0, 0, (uint)w, (uint)h, PixelFormat.Rgba, PixelType.UnsignedByte, p);
                if (w == 1 && h == 1)
                    break;
                Halve(soft, ref w, ref h);
            }
        }
        uploadBuffers.Return(soft);
        stale = false;
        if (!keep || source != null)
            this.pixels = null;
    }

    /// <summary>
    /// Takes the decoded picture from its worker. A frame takes only one: an upload costs this thread milliseconds, and many pictures can be
    /// ready at once.
    /// </summary>
    bool TakeArrived()
    {
        if (!Arrival!.IsCompleted || arrivedIn == Time.FrameCount)
            return false;
        arrivedIn = Time.FrameCount;
        Fetch();
        return true;
    }

    /// <summary>Gets the pixels from the source. When that has none, the picture is drawn as a missing one from now on.</summary>
    void Fetch()
    {
        Arrival = null;
        if (source?.Invoke() is { } decoded && (decoded.width, decoded.height) == (width, height))
            (pixels, decoded.pixels) = (decoded.pixels, null);
        else
            source = null;
    }

    /// <summary>Multiplies the colours by their opacity (premultiplied alpha).</summary>
    static void Multiply(ReadOnlySpan<uint> from, Span<uint> to)
    {
        for (int i = 0; i < from.Length; i++)
        {
            uint c = from[i];
            uint a = c >> 24;
            if (a < 255)
            {
                // red and blue at once; x * a / 255, rounded
                uint rb = (c & 0xFF00FF) * a + 0x800080;
                uint g = (c >> 8 & 0xFF) * a + 0x80;
                c = (rb + (rb >> 8 & 0xFF00FF)) >> 8 & 0xFF00FF | (g + (g >> 8)) & 0xFF00 | a << 24;
            }
            to[i] = c;
        }
    }

    /// <summary>Halves the width and height in place: each pixel is the mean of four.</summary>
    static void Halve(Span<uint> pixels, ref int width, ref int height)
    {
        int w = Math.Max(1, width / 2);
        int h = Math.Max(1, height / 2);
        int right = width > 1 ? 1 : 0;
        int up = height > 1 ? width : 0;
        for (int y = 0, to = 0; y < h; y++)
        for (int from = y * 2 * width, end = to + w; to < end; to++, from += 2)
        {
            uint a = pixels[from];
            uint b = pixels[from + right];
            uint c = pixels[from + up];
            uint d = pixels[from + up + right];
            // two of the four bytes at once
            uint even = (a & 0xFF00FF) + (b & 0xFF00FF) + (c & 0xFF00FF) + (d & 0xFF00FF) + 0x20002;
            uint odd = (a >> 8 & 0xFF00FF) + (b >> 8 & 0xFF00FF) + (c >> 8 & 0xFF00FF) + (d >> 8 & 0xFF00FF) + 0x20002;
            pixels[to] = even >> 2 & 0xFF00FF | (odd >> 2 & 0xFF00FF) << 8;
        }
        (width, height) = (w, h);
    }

    byte[] Pixels
    {
        get
        {
            if (pixels == null)
                Fetch();
            return pixels ?? throw new InvalidOperationException($"Texture '{Name}' has no readable pixels");
        }
    }

    /// <summary>The pixels for a change, after which the file no longer stands for them.</summary>
    byte[] OwnPixels
    {
        get
        {
            var own = Pixels;
            source = null;
            return own;
        }
    }

    int Offset(int x, int y) => (Math.Clamp(y, 0, height - 1) * width + Math.Clamp(x, 0, width - 1)) * 4;

    void CheckArea(int x, int y, int w, int h)
    {
        if (x < 0 || y < 0 || w < 0 || h < 0 || x + w > width || y + h > height)
            throw new ArgumentException($"{w} x {h} pixels at {x},{y} lie outside '{Name}' of {width} x {height}");
    }

    byte[] Encode(SKEncodedImageFormat format, int quality)
    {
        var rows = (byte[])Pixels.Clone();
        Flip(rows, width * 4, height);
        bool solid = Format == TextureFormat.Rgb24 || format == SKEncodedImageFormat.Jpeg;
        fixed (byte* p = rows)
        {
            using var picture = new SKPixmap(
                new SKImageInfo(width, height, SKColorType.Rgba8888, solid ? SKAlphaType.Opaque : SKAlphaType.Unpremul),
                (nint)p
            );
            using var data =
                picture.Encode(format, quality) ?? throw new InvalidOperationException($"'{Name}' cannot be written as {format}");
            return data.ToArray();
        }
    }

    /// <summary>Reverses the rows: files begin with the top row, textures with the bottom one.</summary>
    internal static void Flip(Span<byte> rows, int stride, int height)
    {
        var spare = new byte[stride];
        for (int y = 0; y < height / 2; y++)
        {
            var a = rows.Slice(y * stride, stride);
            var b = rows.Slice((height - 1 - y) * stride, stride);
            a.CopyTo(spare);
            b.CopyTo(a);
            spare.CopyTo(b);
        }
    }

    static Texture2D Chequered()
    {
        var t = new Texture2D(16, 16) { Name = "missing", Filter = TextureFilter.Point };
        for (int i = 0; i < 256; i++)
            t.SetPixel(i % 16, i / 16, (i / 4 + i / 64) % 2 == 0 ? new(0.85f, 0.2f, 0.55f) : new(0.2f, 0.2f, 0.22f));
        return t;
    }
}
