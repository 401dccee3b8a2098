/*
 * Pins down the byte order, the fixed-length strings and the bounds of ByteArray. Values are
 * written at the end and read from position, so reads must follow the order of the writes, and
 * size() counts what is still unread.
 */
using Xunit;

public class ByteArrayTests
{
    [Fact]
    public void What_is_written_is_read_back_little_endian()
    {
        var bytes = new ByteArray(false);
        bytes.write((byte)1);
        bytes.write((short)-2);
        bytes.write(0x12345678u);
        bytes.write(-4);
        bytes.write(1.5f);
        bytes.write(ulong.MaxValue - 5);
        bytes.write(-2.5);
        // The text takes 6 bytes in UTF-8, so 2 of the 8 are padding that reading must drop. The
        // next string is cut to its first 3 bytes.
        bytes.writeString("将abc", 8);
        bytes.writeString("abcdef", 3);
        // readUTF expects a two-byte length before the text, here the 3 bytes of one character.
        bytes.write((ushort)3);
        bytes.write("将"u8.ToArray());

        Assert.Equal([0x78, 0x56, 0x34, 0x12], bytes.getBuffer()[3..7]);
        Assert.Equal((1, -2, 0x12345678u, -4), (bytes.readUnsignedByte(), bytes.readShort(), bytes.readUnsignedInt(), bytes.readInt()));
        Assert.Equal((1.5f, ulong.MaxValue - 5, -2.5), (bytes.readFloat(), bytes.readUnsignedLong(), bytes.readDouble()));
        Assert.Equal(("将abc", "abc", "将"), (bytes.readUTFBytes(8), bytes.readUTFBytes(3), bytes.readUTF()));
        Assert.Equal(0, bytes.size());
    }

    [Fact]
    public void Nothing_is_taken_or_written_beyond_the_ends()
    {
        var bytes = new ByteArray([0x34, 0x12, 9]);
        bytes.write((byte)7);
        // Four bytes are asked for and three are there, so the result is 0 and nothing is
        // consumed. The byte written above found no room in the full array.
        Assert.Equal((0u, 3), (bytes.readUnsignedInt(), bytes.size()));
        Assert.Equal((0x1234, 0, 1), (bytes.readUnsignedShort(), bytes.readUnsignedShort(), bytes.size()));

        bytes.position = 100;
        Assert.Equal(3, bytes.position);
        bytes.position = -1;
        bytes.rearrange();
        Assert.Equal((0, 3), (bytes.position, bytes.end));
    }

    [Fact]
    public void Rearranging_keeps_the_unread_bytes()
    {
        // The 50 unread bytes move to the front, which leaves 100 of the 150 free.
        var bytes = new ByteArray(Enumerable.Range(0, 150).Select(i => (byte)i).ToArray()) { position = 100 };
        bytes.rearrange();
        Assert.Equal((0, 50, 100), (bytes.position, bytes.end, bytes.remains()));
        Assert.Equal(100, bytes.readUnsignedByte());
    }
}
