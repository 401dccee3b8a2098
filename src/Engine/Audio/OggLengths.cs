using System.Buffers.Binary;

namespace Engine;

/// <summary>
/// Compares the lengths that an Ogg Vorbis file states with what it holds. The decoder believes them: it reserves gigabytes for comments
/// and code books that are not there, and never returns from a sound that claims to be much longer than it is.
/// The decoder also skips empty packets and damaged pages, and opens every further stream that it meets. A file could show harmless
/// headers here and others there, so only one unbroken stream passes.
/// </summary>
internal static class OggLengths
{
    const int FlagsAt = 5;
    const int PositionAt = 6;
    const int StreamAt = 14;
    const int PageNumberAt = 18;
    const int ChecksumAt = 22;
    const int SegmentCountAt = 26;
    const int PageHeaderBytes = 27;

    const int ContinuesPacket = 1;
    const int EndsStream = 4;

    /// <summary>The length of a full segment; a packet ends with the first segment that is shorter.</summary>
    const int FullSegment = 255;
    const int MostFramesOfPacket = 4096;

    static readonly uint[] checksumSteps = [.. Enumerable.Range(0, 256).Select(ChecksumStep)];

    /// <summary>Returns the length of the first stream: the decoder must not see more. Throws <see cref="InvalidDataException"/>.</summary>
    public static int Check(ReadOnlySpan<byte> file)
    {
        MemoryStream[] headers = [new(), new(), new()];
        long packets = 0;
        bool insidePacket = false;
        var rest = file;
        for (uint number = 0; rest.Length >= PageHeaderBytes && Samples.IsOgg(rest); number++)
        {
            var page = rest;
            var header = Take(ref rest, PageHeaderBytes);
            bool continues = (header[FlagsAt] & ContinuesPacket) != 0;
            if (!Follows(header, file, number) || (continues != insidePacket && packets < headers.Length))
                throw new InvalidDataException($"its page {number} does not follow the one before");
            foreach (byte length in Take(ref rest, header[SegmentCountAt]))
            {
                var segment = Take(ref rest, length);
                if (packets < headers.Length)
                    headers[packets].Write(segment);
                insidePacket = length == FullSegment;
                if (!insidePacket)
                    packets++;
            }
            if (Checksum(page[..^rest.Length]) != Number(header, ChecksumAt))
                throw new InvalidDataException($"its page {number} is damaged");
            long frames = BinaryPrimitives.ReadInt64LittleEndian(header[PositionAt..]);
            if (frames > packets * MostFramesOfPacket)
                throw new InvalidDataException($"it claims {frames} samples in {packets} packets");
            if ((header[FlagsAt] & EndsStream) != 0)
                break;
        }
        AfterMark(headers[0], "\u0001vorbis"u8, "format");
        CheckComments(AfterMark(headers[1], "\u0003vorbis"u8, "comments"));
        new OggCodeBooks(AfterMark(headers[2], "\u0005vorbis"u8, "code books")).Check();
        return file.Length - rest.Length;
    }

    static bool Follows(ReadOnlySpan<byte> header, ReadOnlySpan<byte> firstHeader, uint pagesBetween) =>
        Number(header, StreamAt) == Number(firstHeader, StreamAt)
        && Number(header, PageNumberAt) == Number(firstHeader, PageNumberAt) + pagesBetween;

    static byte[] AfterMark(MemoryStream header, ReadOnlySpan<byte> mark, string name)
    {
        byte[] packet = header.ToArray();
        if (!packet.AsSpan().StartsWith(mark))
            throw new InvalidDataException($"the packet of its {name} lacks the mark");
        return packet[mark.Length..];
    }

    static void CheckComments(ReadOnlySpan<byte> packet)
    {
        Take(ref packet, TakeLength(ref packet)); // the encoder's name
        for (uint left = TakeLength(ref packet); left > 0; left--)
            Take(ref packet, TakeLength(ref packet));
    }

    /// <summary>Computes a page's checksum, counting the checksum field itself as zeros.</summary>
    static uint Checksum(ReadOnlySpan<byte> page)
    {
        uint sum = 0;
        for (int i = 0; i < page.Length; i++)
        {
            uint value = i is >= ChecksumAt and < SegmentCountAt ? 0u : page[i];
            sum = (sum << 8) ^ checksumSteps[(sum >> 24) ^ value];
        }
        return sum;
    }

    static uint ChecksumStep(int value)
    {
        const uint Polynomial = 0x04C11DB7;
        uint sum = (uint)value << 24;
        for (int bit = 0; bit < 8; bit++)
            sum = (sum << 1) ^ ((sum >> 31) * Polynomial);
        return sum;
    }

    static uint Number(ReadOnlySpan<byte> header, int at) => BinaryPrimitives.ReadUInt32LittleEndian(header[at..]);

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
