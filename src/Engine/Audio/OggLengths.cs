using System.Buffers.Binary;

namespace Engine;

/// <summary>
/// Compares the lengths that an Ogg Vorbis file states with what it holds. The decoder believes them: it reserves gigabytes for comments
/// and code books that are not there, and never returns from a sound that claims to be much longer than it is.
/// </summary>
internal static class OggLengths
{
    const int PositionAt = 6;
    const int SegmentCountAt = 26;
    const int PageHeaderBytes = 27;

    /// <summary>A packet ends with the first segment that is shorter.</summary>
    const int FullSegment = 255;
    const int MostFramesOfPacket = 4096;

    /// <summary>Throws <see cref="InvalidDataException"/>.</summary>
    public static void Check(ReadOnlySpan<byte> file)
    {
        var comments = new MemoryStream(); // the second packet
        var setup = new MemoryStream(); // the third
        long packets = 0;
        while (file.Length >= PageHeaderBytes && Samples.IsOgg(file))
        {
            var header = Take(ref file, PageHeaderBytes);
            long frames = BinaryPrimitives.ReadInt64LittleEndian(header[PositionAt..]);
            foreach (byte length in Take(ref file, header[SegmentCountAt]))
            {
                var segment = Take(ref file, length);
                if (packets == 1)
                    comments.Write(segment);
                else if (packets == 2)
                    setup.Write(segment);
                if (length < FullSegment)
                    packets++;
            }
            if (frames > packets * MostFramesOfPacket)
                throw new InvalidDataException($"it claims {frames} samples in {packets} packets");
        }
        CheckComments(comments.ToArray());
        new OggCodeBooks(setup.ToArray()).Check();
    }

    static void CheckComments(ReadOnlySpan<byte> packet)
    {
        Take(ref packet, "\u0003vorbis"u8.Length);
        Take(ref packet, TakeLength(ref packet)); // the encoder's name
        for (uint left = TakeLength(ref packet); left > 0; left--)
            Take(ref packet, TakeLength(ref packet));
    }

    static uint TakeLength(ref ReadOnlySpan<byte> rest) => BinaryPrimitives.ReadUInt32LittleEndian(Take(ref rest, sizeof(uint)));

    static ReadOnlySpan<byte> Take(scoped ref ReadOnlySpan<byte> rest, long bytes)
    {
        if (bytes > rest.Length)
            throw new InvalidDataException($"it claims {bytes} bytes where {rest.Length} are left");
        var taken = rest[..(int)bytes];
        rest = rest[(int)bytes..];
        return taken;
    }
}
