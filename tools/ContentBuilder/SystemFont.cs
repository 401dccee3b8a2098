using System.Buffers.Binary;

namespace ContentBuilder;

/// <summary>Takes a face out of a font collection of the system and writes it out as a font file of its own.</summary>
public static class SystemFont
{
    /// <summary>
    /// Returns the bytes of a font. The source names the files to look for, one a line; the first face of the first file that exists is
    /// taken.
    /// </summary>
    public static byte[] Read(string source)
    {
        string? file = File.ReadLines(source)
            .Select(l => l.Trim())
            .FirstOrDefault(l => l.Length > 0 && !l.StartsWith("//") && File.Exists(l));
        if (file == null)
            throw new SourceException(source, "none of these fonts is installed (Debian: fonts-wqy-microhei)");
        byte[] bytes = File.ReadAllBytes(file);
        return bytes.AsSpan(0, 4).SequenceEqual("ttcf"u8) ? Extract(bytes, 0) : bytes;
    }

    static byte[] Extract(byte[] collection, int face)
    {
        int Int(int at) => (int)BinaryPrimitives.ReadUInt32BigEndian(collection.AsSpan(at));
        int start = Int(12 + 4 * face);
        int count = BinaryPrimitives.ReadUInt16BigEndian(collection.AsSpan(start + 4));
        int header = 12 + 16 * count;
        int size = header;
        for (int i = 0; i < count; i++)
            size += (Int(start + 12 + 16 * i + 12) + 3) & ~3;
        var font = new byte[size];
        collection.AsSpan(start, header).CopyTo(font);
        int at = header;
        for (int i = 0; i < count; i++)
        {
            int record = 12 + 16 * i;
            int length = Int(start + record + 12);
            collection.AsSpan(Int(start + record + 8), length).CopyTo(font.AsSpan(at));
            BinaryPrimitives.WriteUInt32BigEndian(font.AsSpan(record + 8), (uint)at);
            at += (length + 3) & ~3;
        }
        return font;
    }
}
