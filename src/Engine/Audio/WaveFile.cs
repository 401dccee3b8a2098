using System.Runtime.InteropServices;

namespace Engine;

public static class WaveFile
{
    /// <summary>The bytes of a WAV file with one channel of 16 bits.</summary>
    public static byte[] Write(ReadOnlySpan<short> samples, int rate)
    {
        var data = MemoryMarshal.AsBytes(samples);
        var stream = new MemoryStream();
        using var file = new BinaryWriter(stream);
        file.Write("RIFF"u8);
        file.Write(36 + data.Length);
        file.Write("WAVEfmt "u8);
        file.Write(16); // length of the format
        file.Write((short)1); // plain samples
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
}
