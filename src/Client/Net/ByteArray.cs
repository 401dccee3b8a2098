using System.Buffers.Binary;
using System.Text;

/// <summary>
/// A fixed little-endian byte buffer: writers append at <see cref="end"/>, readers take from <see cref="position"/>. Reading past
/// the end yields zero and takes nothing; a write that does not fit writes nothing. One thread at a time.
/// </summary>
[LuaVisible("ByteArray")]
public class ByteArray : IWeighty
{
    readonly byte[] buffer;

    /// <summary>
    /// Makes an empty buffer. A receive buffer holds twice the longest frame, so that a frame always fits behind the rest of another.
    /// </summary>
    public ByteArray(bool isRecv) => buffer = new byte[isRecv ? 131072 : 65536];

    /// <summary>Wraps the array without a copy; all its bytes count as written.</summary>
    public ByteArray(byte[] buff)
    {
        ArgumentNullException.ThrowIfNull(buff);
        buffer = buff;
        end = buff.Length;
    }

    /// <summary>The read position, clamped between 0 and <see cref="end"/>.</summary>
    public int position
    {
        get;
        set => field = Math.Clamp(value, 0, end);
    }
    public int end { get; private set; }

    int IWeighty.Bytes => buffer.Length;

    /// <summary>
    /// Reads once from the stream into the free space. Returns the byte count; 0 when the stream has ended or nothing is free.
    /// </summary>
    [LuaHidden]
    public int recv(Stream stream)
    {
        // a socket would wait for data even when asked for none
        int count = remains() == 0 ? 0 : stream.Read(buffer, end, remains());
        end += count;
        return count;
    }

    public int size() => end - position;

    public int remains() => buffer.Length - end;

    public byte[] getBuffer() => buffer;

    public void reset() => position = end = 0;

    /// <summary>Moves the unread bytes to the front.</summary>
    public void rearrange()
    {
        int unread = size();
        buffer.AsSpan(position, unread).CopyTo(buffer);
        position = 0;
        end = unread;
    }

    public static ushort ReverseBytes(ushort value) => BinaryPrimitives.ReverseEndianness(value);

    public static uint ReverseBytes(uint value) => BinaryPrimitives.ReverseEndianness(value);

    public byte readUnsignedByte() => Take(1) is [var b] ? b : (byte)0;

    public ushort readUnsignedShort() => Take(2) is { IsEmpty: false } b ? BinaryPrimitives.ReadUInt16LittleEndian(b) : (ushort)0;

    public short readShort() => (short)readUnsignedShort();

    public uint readUnsignedInt() => Take(4) is { IsEmpty: false } b ? BinaryPrimitives.ReadUInt32LittleEndian(b) : 0;

    public int readInt() => (int)readUnsignedInt();

    public float readFloat() => BitConverter.UInt32BitsToSingle(readUnsignedInt());

    public ulong readUnsignedLong() => Take(8) is { IsEmpty: false } b ? BinaryPrimitives.ReadUInt64LittleEndian(b) : 0;

    public double readDouble() => BitConverter.UInt64BitsToDouble(readUnsignedLong());

    /// <summary>Reads a text field of fixed width: the text ends at its first zero byte, but the whole field is consumed.</summary>
    public string readUTFBytes(int len)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(len);
        string text = Encoding.UTF8.GetString(Take(len));
        int zero = text.IndexOf('\0');
        return zero < 0 ? text : text[..zero];
    }

    public string readUTF() => readUTFBytes(readUnsignedShort());

    public void write(byte val)
    {
        if (Append(1) is { IsEmpty: false } b)
            b[0] = val;
    }

    public void write(short val) => write((ushort)val);

    public void write(ushort val)
    {
        if (Append(2) is { IsEmpty: false } b)
            BinaryPrimitives.WriteUInt16LittleEndian(b, val);
    }

    public void write(int val) => write((uint)val);

    public void write(uint val)
    {
        if (Append(4) is { IsEmpty: false } b)
            BinaryPrimitives.WriteUInt32LittleEndian(b, val);
    }

    public void write(float val) => write(BitConverter.SingleToUInt32Bits(val));

    public void write(ulong val)
    {
        if (Append(8) is { IsEmpty: false } b)
            BinaryPrimitives.WriteUInt64LittleEndian(b, val);
    }

    public void write(double val) => write(BitConverter.DoubleToUInt64Bits(val));

    public void write(byte[] bts)
    {
        if (Append(bts.Length) is { IsEmpty: false } b)
            bts.CopyTo(b);
    }

    /// <summary>Writes a text field of fixed width: the text is cut off or padded with zero bytes.</summary>
    public void writeString(string? str, int len)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(len);
        Span<byte> field = Append(len);
        if (field.IsEmpty)
            return;
        byte[] text = Encoding.UTF8.GetBytes(str ?? "");
        field.Clear();
        text.AsSpan(0, Math.Min(text.Length, len)).CopyTo(field);
    }

    /// <summary>Writes nothing: scripts lay out such texts themselves.</summary>
    public void writeUTF(string str) { }

    /// <summary>Consumes the next bytes; returns an empty span when there are not that many.</summary>
    ReadOnlySpan<byte> Take(int width)
    {
        if (width > size())
            return default;
        position += width;
        return buffer.AsSpan(position - width, width);
    }

    /// <summary>Reserves room for a field; returns an empty span when the field does not fit.</summary>
    Span<byte> Append(int width)
    {
        if (width > remains())
            return default;
        end += width;
        return buffer.AsSpan(end - width, width);
    }
}
