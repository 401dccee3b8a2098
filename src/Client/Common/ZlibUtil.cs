using System.IO.Compression;

namespace CommonLib.zlib;

/// <summary>Compresses and inflates arrays and files in the zlib format. Any thread.</summary>
[LuaVisible("ZlibUtil")]
public static class ZlibUtil
{
    /// <summary>Compresses the data; returns null for null.</summary>
    public static byte[]? Compress(byte[] data)
    {
        if (data == null)
            return null;
        // for empty data ZLibStream writes nothing at all, so return a valid empty zlib stream by hand
        if (data.Length == 0)
            return [0x78, 0x9C, 3, 0, 0, 0, 0, 1];
        var output = new MemoryStream();
        using (var zlib = new ZLibStream(output, CompressionLevel.Optimal))
            zlib.Write(data);
        return output.ToArray();
    }

    /// <summary>
    /// Inflates the data. Returns null and logs a line when the data is damaged or cut short; bytes after the stream are ignored.
    /// </summary>
    public static byte[]? Decompress(byte[] data) => Decompress(data, int.MaxValue);

    /// <summary>
    /// Inflates the data. Returns null and logs a line when the data is damaged or inflates to more than the given number of bytes.
    /// </summary>
    [LuaHidden]
    public static byte[]? Decompress(byte[] data, int most)
    {
        try
        {
            var output = new MemoryStream();
            Inflate(new MemoryStream(data), output, most);
            return output.ToArray();
        }
        catch (Exception e)
        {
            return Failed(e);
        }
    }

    /// <summary>Inflates at most the given number of bytes; what follows them is neither inflated nor checked.</summary>
    [LuaHidden]
    public static byte[]? DecompressAtMost(byte[]? data, int most)
    {
        try
        {
            using var zlib = Open(new MemoryStream(data ?? []));
            byte[] output = new byte[most];
            Array.Resize(ref output, zlib.ReadAtLeast(output, most, throwOnEndOfStream: false));
            return output;
        }
        catch (Exception e)
        {
            return Failed(e);
        }
    }

    /// <summary>Inflates one file into another. Failures reach the caller; the target may then be incomplete.</summary>
    public static bool Decompress(string src, string dest) => Decompress(src, dest, long.MaxValue);

    /// <summary>As above, but refuses to write more than the given number of bytes.</summary>
    [LuaHidden]
    public static bool Decompress(string src, string dest, long most)
    {
        using var input = File.OpenRead(src);
        using var output = File.Create(dest);
        Inflate(input, output, most);
        return true;
    }

    /// <summary>
    /// Returns how long data from a server may become when it is inflated. Scripts and tables shrink to a tenth or so, while a file made to
    /// fill the disk or the memory shrinks to a thousandth.
    /// </summary>
    [LuaHidden]
    public static int MostOf(long packed) => (int)Math.Min((16 << 20) + 100 * packed, int.MaxValue);

    static byte[]? Failed(Exception e)
    {
        LoggerHelper.Error("zlib uncompress error:" + e.Message, true);
        return null;
    }

    /// <summary>Opens an inflating stream. Empty input is refused, since the stream itself would take it for valid empty data.</summary>
    static ZLibStream Open(Stream input) =>
        input.Length == 0 ? throw new InvalidDataException("no data") : new ZLibStream(input, CompressionMode.Decompress);

    static void Inflate(Stream input, Stream output, long most = long.MaxValue)
    {
        using var zlib = Open(input);
        byte[] buffer = new byte[16384];
        for (int count; (count = zlib.Read(buffer)) > 0; output.Write(buffer, 0, count))
            if (output.Length + count > most)
                throw new InvalidDataException("more than " + most + " bytes");
    }
}
