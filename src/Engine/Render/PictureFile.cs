using System.Buffers.Binary;
using System.Runtime.InteropServices;
using System.Text;
using SkiaSharp;

namespace Engine;

/// <summary>
/// A picture file of which only the header has been read. Usable on any thread; throws <see cref="InvalidDataException"/>.
/// </summary>
internal sealed unsafe class PictureFile : IDisposable
{
    readonly SKCodec codec;

    /// <summary>Whether the decoder holds the whole picture, also while it shrinks it.</summary>
    readonly bool isHeldWhole;

    public PictureFile(ReadOnlySpan<byte> file, int mostSide)
    {
        using var data = ForDecoder(file);
        codec = SKCodec.Create(data) ?? throw new InvalidDataException("no picture");
        isHeldWhole = file.StartsWith(JpegMark) && ComesInScans(file);
        (Width, Height) = IsOnItsSide ? (codec.Info.Height, codec.Info.Width) : (codec.Info.Width, codec.Info.Height);
        if (Math.Min(Width, Height) >= 1 && Math.Max(Width, Height) <= mostSide)
            return;
        codec.Dispose();
        throw new InvalidDataException($"{Width} x {Height} pixels, allowed are {mostSide} a side");
    }

    /// <summary>The size of the picture as it is meant to be seen: a camera may store it turned, with a note that says so.</summary>
    public int Width { get; }
    public int Height { get; }

    public Texture2D Decode()
    {
        var pixels = GC.AllocateUninitializedArray<byte>(Width * Height * 4); // the decoder writes every byte, or throws
        fixed (byte* start = pixels)
            Unpack(Layout(codec.Info.Width, codec.Info.Height, SKAlphaType.Unpremul), (nint)start);
        return Upright(codec.Info.Width, codec.Info.Height, pixels);
    }

    /// <summary>
    /// Decodes and scales so that the longer side becomes <paramref name="side"/>. However large the picture is, no more than
    /// <see cref="MostPixels"/> of it are in memory.
    /// </summary>
    public Texture2D DecodeShrunk(int side)
    {
        // multiplied by their opacity, the colours of clear pixels do not run into their neighbours
        using var larger = DecodeNear(side); // freed at once, not left to the collector
        double scale = side / (double)Math.Max(larger.Width, larger.Height);
        int width = Math.Max(1, (int)Math.Round(larger.Width * scale));
        int height = Math.Max(1, (int)Math.Round(larger.Height * scale));
        var pixels = new byte[width * height * 4];
        fixed (byte* start = pixels)
        {
            using var from = larger.PeekPixels();
            using var to = new SKPixmap(Layout(width, height, SKAlphaType.Unpremul), (nint)start);
            if (!from.ScalePixels(to, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear)))
                throw new InvalidDataException($"{Width} x {Height} pixels cannot be shrunk");
        }
        return Upright(width, height, pixels);
    }

    /// <summary>The most pixels that are decoded at once of a picture that is shrunk.</summary>
    public const int MostPixels = 4096 * 4096;

    /// <summary>Decodes the picture at its own size, or smaller if it can shrink while it is read, but not below a side.</summary>
    SKBitmap DecodeNear(int side)
    {
        const int Steps = 8; // in which JPEG shrinks
        var size = codec.Info.Size;
        for (int step = 1; step < Steps; step++)
        {
            var smaller = codec.GetScaledDimensions(step / (float)Steps);
            if (Math.Max(smaller.Width, smaller.Height) < side)
                continue;
            size = smaller;
            break;
        }
        var held = isHeldWhole ? codec.Info.Size : size;
        if ((long)held.Width * held.Height > MostPixels)
            return DecodeInBands(Math.Max(size.Width, size.Height) / side);
        var bitmap = new SKBitmap(Layout(size.Width, size.Height, SKAlphaType.Premul));
        try
        {
            Unpack(bitmap.Info, bitmap.GetPixels());
            return bitmap;
        }
        catch
        {
            bitmap.Dispose();
            throw;
        }
    }

    /// <summary>
    /// Shrinks a PNG by a whole factor while it is read, a band of rows after the other. Other formats that cannot shrink by themselves are
    /// refused at such a size.
    /// </summary>
    SKBitmap DecodeInBands(int factor)
    {
        var (width, height) = (codec.Info.Width, codec.Info.Height);
        if (codec.EncodedFormat != SKEncodedImageFormat.Png || factor < 2)
            throw new InvalidDataException(
                $"{width} x {height} pixels, allowed are {MostPixels} when the file cannot be shrunk while it is read"
            );
        var shrunk = new SKBitmap(Layout((width + factor - 1) / factor, (height + factor - 1) / factor, SKAlphaType.Premul));
        try
        {
            int rows = MostPixels / width / factor * factor;
            using var band = new SKBitmap(Layout(width, rows, SKAlphaType.Premul));
            for (int top = 0; top < height; top += rows)
            {
                int bottom = Math.Min(top + rows, height);
                var part = new SKCodecOptions(new SKRectI(0, top, width, bottom));
                Check(
                    codec.StartIncrementalDecode(
                        codec.Info.WithColorType(SKColorType.Rgba8888).WithAlphaType(SKAlphaType.Premul),
                        band.GetPixels(),
                        band.RowBytes,
                        part
                    )
                );
                Check(codec.IncrementalDecode());
                var to = (uint*)shrunk.GetPixels() + top / factor * shrunk.Width;
                Average((uint*)band.GetPixels(), width, bottom - top, factor, to);
            }
            return shrunk;
        }
        catch
        {
            shrunk.Dispose();
            throw;
        }
    }

    /// <summary>Writes the average of each square of pixels; the squares at the right and lower edges may be cut.</summary>
    static void Average(uint* from, int width, int height, int factor, uint* to)
    {
        for (int y = 0; y < height; y += factor)
        for (int x = 0; x < width; x += factor)
        {
            uint r = 0;
            uint g = 0;
            uint b = 0;
            uint a = 0;
            int bottom = Math.Min(y + factor, height);
            int right = Math.Min(x + factor, width);
            for (int row = y; row < bottom; row++)
            for (int column = x; column < right; column++)
            {
                uint pixel = from[row * width + column];
                r += pixel & 0xFF;
                g += (pixel >> 8) & 0xFF;
                b += (pixel >> 16) & 0xFF;
                a += pixel >> 24;
            }
            uint count = (uint)((bottom - y) * (right - x));
            *to++ = r / count | (g / count) << 8 | (b / count) << 16 | (a / count) << 24;
        }
    }

    public void Dispose() => codec.Dispose();

    bool IsOnItsSide => codec.EncodedOrigin >= SKEncodedOrigin.LeftTop;

    /// <summary>Makes a texture of the stored pixels, turned and mirrored as the file notes. The size is that of the stored pixels.</summary>
    Texture2D Upright(int width, int height, byte[] stored)
    {
        var origin = codec.EncodedOrigin;
        if (origin == SKEncodedOrigin.TopLeft)
            return Texture2D.FromTopRow(width, height, stored);
        var (seenWidth, seenHeight) = IsOnItsSide ? (height, width) : (width, height);
        var seen = new byte[stored.Length];
        var from = MemoryMarshal.Cast<byte, uint>(stored);
        var to = MemoryMarshal.Cast<byte, uint>(seen.AsSpan());
        int right = width - 1;
        int bottom = height - 1;
        for (int y = 0; y < seenHeight; y++)
        for (int x = 0; x < seenWidth; x++)
        {
            // the origin names the sides at which the first stored row and the first stored column are seen
            var (column, row) = origin switch
            {
                SKEncodedOrigin.TopRight => (right - x, y),
                SKEncodedOrigin.BottomRight => (right - x, bottom - y),
                SKEncodedOrigin.BottomLeft => (x, bottom - y),
                SKEncodedOrigin.LeftTop => (y, x),
                SKEncodedOrigin.RightTop => (y, bottom - x),
                SKEncodedOrigin.RightBottom => (right - y, bottom - x),
                _ => (right - y, x),
            };
            to[y * seenWidth + x] = from[row * width + column];
        }
        return Texture2D.FromTopRow(seenWidth, seenHeight, seen);
    }

    /// <summary>The number of bytes at the start of a file that <see cref="SizeOfPng"/> needs.</summary>
    public const int SizeEnd = 24;

    /// <summary>Returns the size that the start of a PNG file claims; null for any other file.</summary>
    public static (int Width, int Height)? SizeOfPng(ReadOnlySpan<byte> start)
    {
        const int SizeAt = 16;
        if (start.Length < SizeEnd || !start.StartsWith(PngMark))
            return null;
        int width = BinaryPrimitives.ReadInt32BigEndian(start[SizeAt..]);
        int height = BinaryPrimitives.ReadInt32BigEndian(start[(SizeAt + sizeof(int))..]);
        return (width, height);
    }

    static ReadOnlySpan<byte> PngMark => [0x89, 0x50, 0x4E, 0x47, 0x0D, 0x0A, 0x1A, 0x0A];
    static ReadOnlySpan<byte> JpegMark => [0xFF, 0xD8, 0xFF];

    /// <summary>
    /// Returns the data to decode, for accepted formats only: the decoder knows more, and some of those wrap other files that no check here
    /// would see.
    /// </summary>
    static SKData ForDecoder(ReadOnlySpan<byte> file)
    {
        if (file.StartsWith(PngMark))
            return PixelChunks(file);
        if (file.StartsWith(JpegMark))
            CheckNotes(file);
        if (file.StartsWith(JpegMark) || file.StartsWith("RIFF"u8) || file.StartsWith("GIF8"u8) || file.StartsWith("BM"u8))
            return SKData.CreateCopy(file);
        throw new InvalidDataException("no picture");
    }

    /// <summary>
    /// Refuses a JPEG with too many metadata segments (camera data, profiles): the decoder keeps each one, an empty one at forty times its
    /// size. Segment markers are counted anywhere in the file; image data adds only a few thousand by chance.
    /// </summary>
    static void CheckNotes(ReadOnlySpan<byte> jpeg)
    {
        const int MostNotes = 100_000;
        int notes = 0;
        for (byte kind = 0xE0; kind <= 0xEF; kind++)
            notes += jpeg.Count([(byte)0xFF, kind]);
        if (notes > MostNotes)
            throw new InvalidDataException($"{notes} notes, allowed are {MostNotes}");
    }

    /// <summary>
    /// Returns whether a JPEG comes in several scans, as progressive ones do, each with a part of every pixel or a part of the colours. A
    /// file that cannot be followed up to its first scan counts as one.
    /// </summary>
    static bool ComesInScans(ReadOnlySpan<byte> jpeg)
    {
        const int LengthBytes = 2;
        const int ColoursAt = 5; // in a frame's segment, behind precision and size
        int colours = 0;
        for (var rest = jpeg[LengthBytes..]; ; )
        {
            int next = rest.IndexOf((byte)0xFF); // between segments, the decoder skips whatever is no marker
            if (next < 0)
                return true;
            rest = rest[next..].TrimStart((byte)0xFF);
            if (rest.Length <= LengthBytes)
                return true;
            byte marker = rest[0];
            if (marker is 0 or 1 or (>= 0xD0 and <= 0xD7)) // markers without a segment
                continue;
            int length = BinaryPrimitives.ReadUInt16BigEndian(rest[1..]);
            if (length < LengthBytes || rest.Length <= length)
                return true;
            var segment = rest[(1 + LengthBytes)..(1 + length)];
            switch (marker)
            {
                case 0xC4 or 0xC8 or 0xCC: // tables, among the frames' numbers
                    break;
                case 0xC2 or 0xC6 or 0xCA or 0xCE: // progressive frames
                    return true;
                case >= 0xC0 and <= 0xCF: // a frame, which tells the size and the colours
                    colours = segment.Length > ColoursAt ? segment[ColoursAt] : 0;
                    break;
                case 0xDA: // a scan
                    return segment.Length == 0 || segment[0] < colours;
            }
            rest = rest[(1 + length)..];
        }
    }

    /// <summary>
    /// Returns the PNG without its texts and profiles. The decoder unpacks those with the header, which can take gigabytes for a picture of
    /// any size.
    /// </summary>
    static SKData PixelChunks(ReadOnlySpan<byte> png)
    {
        var data = SKData.Create(CopyPixelChunks(png, Stream.Null));
        using var into = new UnmanagedMemoryStream((byte*)data.Data, 0, data.Size, FileAccess.Write);
        CopyPixelChunks(png, into);
        return data;
    }

    /// <summary>Copies a PNG without its texts and profiles, and returns the number of bytes written.</summary>
    static int CopyPixelChunks(ReadOnlySpan<byte> png, Stream into)
    {
        const int NameAt = 4;
        const int NameBytes = 4;
        const int BytesAroundChunk = 12;
        into.Write(PngMark);
        int written = PngMark.Length;
        var rest = png[PngMark.Length..];
        while (rest.Length >= NameAt + NameBytes)
        {
            int length = (int)Math.Min(rest.Length, (long)BytesAroundChunk + BinaryPrimitives.ReadUInt32BigEndian(rest));
            if (Encoding.ASCII.GetString(rest.Slice(NameAt, NameBytes)) is "IHDR" or "PLTE" or "tRNS" or "IDAT" or "IEND")
            {
                into.Write(rest[..length]);
                written += length;
            }
            rest = rest[length..];
        }
        return written;
    }

    static SKImageInfo Layout(int width, int height, SKAlphaType alpha) => new(width, height, SKColorType.Rgba8888, alpha);

    void Unpack(SKImageInfo layout, nint pixels)
    {
        Check(codec.GetPixels(layout, pixels));
    }

    static void Check(SKCodecResult result)
    {
        if (result != SKCodecResult.Success)
            throw new InvalidDataException(result == SKCodecResult.IncompleteInput ? "the file is cut off" : result.ToString());
    }
}
