using System.Buffers.Binary;
using System.Runtime.InteropServices;

namespace Engine;

public static class WaveFile
{
    const int FileHeaderBytes = 12;
    const int ChunkHeaderBytes = 8;
    const int FormatBytes = 16;
    const short PlainSamples = 1;

    /// <summary>The bytes of a WAV file with one channel of 16 bits.</summary>
    public static byte[] Write(ReadOnlySpan<short> samples, int rate)
    {
        var data = MemoryMarshal.AsBytes(samples);
        var stream = new MemoryStream();
        using var file = new BinaryWriter(stream);
        file.Write("RIFF"u8);
        file.Write(36 + data.Length);
        file.Write("WAVEfmt "u8);
        file.Write(FormatBytes);
        file.Write(PlainSamples);
        file.Write((short)1); // channels
        file.Write(rate);
        file.Write(rate * sizeof(short));
        file.Write((short)sizeof(short));
        file.Write((short)16); // bits
        file.Write("data"u8);
        file.Write(data.Length);
        file.Write(data);
        return stream.ToArray();
    }

    /// <summary>The samples of a file such as <see cref="Write"/> makes. Throws <see cref="InvalidDataException"/> for any other.</summary>
    internal static ReadOnlySpan<short> Read(ReadOnlySpan<byte> file, out int rate)
    {
        var format = FormatOf(file);
        if (format is not { Encoding: PlainSamples, Channels: 1, Bits: 16 })
            throw new InvalidDataException(
                $"it has {format.Channels} channels of {format.Bits} bits in encoding {format.Encoding}, expected is one of 16 plain bits"
            );
        rate = format.Rate;
        return MemoryMarshal.Cast<byte, short>(Chunk(file, "data"u8));
    }

    /// <summary>
    /// Returns an upper bound for the samples that a decoder can get out of the file, whatever its chunks claim. Throws
    /// <see cref="InvalidDataException"/>.
    /// </summary>
    internal static long MostSamplesIn(ReadOnlySpan<byte> file) => 8L * file.Length / Math.Max(1, FormatOf(file).Bits);

    static Format FormatOf(ReadOnlySpan<byte> file)
    {
        var chunk = Chunk(file, "fmt "u8);
        if (chunk.Length < FormatBytes)
            throw new InvalidDataException("its format is cut short");
        return new(
            Encoding: BinaryPrimitives.ReadUInt16LittleEndian(chunk),
            Channels: BinaryPrimitives.ReadUInt16LittleEndian(chunk[2..]),
            Rate: BinaryPrimitives.ReadInt32LittleEndian(chunk[4..]),
            Bits: BinaryPrimitives.ReadUInt16LittleEndian(chunk[14..])
        );
    }

    /// <summary>Returns the body of the first chunk of that name, cut short if the file ends early.</summary>
    static ReadOnlySpan<byte> Chunk(ReadOnlySpan<byte> file, ReadOnlySpan<byte> name)
    {
        if (file.Length < FileHeaderBytes || !file.StartsWith("RIFF"u8) || !file[8..].StartsWith("WAVE"u8))
            throw new InvalidDataException("it is no WAV file");
        var rest = file[FileHeaderBytes..];
        while (rest.Length >= ChunkHeaderBytes)
        {
            long length = BinaryPrimitives.ReadUInt32LittleEndian(rest[name.Length..]);
            var body = rest[ChunkHeaderBytes..];
            if (rest.StartsWith(name))
                return body[..(int)Math.Min(length, body.Length)];
            long padded = length + length % 2;
            rest = body[(int)Math.Min(padded, body.Length)..];
        }
        throw new InvalidDataException($"it has no chunk '{System.Text.Encoding.ASCII.GetString(name)}'");
    }

    readonly record struct Format(int Encoding, int Channels, int Rate, int Bits);
}
