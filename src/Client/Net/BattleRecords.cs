using System.Buffers.Binary;
using CommonLib.zlib;

/// <summary>
/// The transfer of a recorded battle: parts that join to one zlib stream, which holds one record after the other (length of the body in two
/// bytes, category, number, body).
/// </summary>
public class BattleRecords
{
    /// <summary>
    /// The limit in bytes of the joined parts; <see cref="MostInflated"/> limits the inflated stream. No server sends more: a longer stream
    /// is refused before it fills the memory.
    /// </summary>
    public static int MostJoined = 4 << 20;
    public static int MostInflated = 4 << 20;

    /// <summary>The limit of records in a stream, since all of them are handled in one frame.</summary>
    public const int MostRecords = 60_000;

    /// <summary>The size in bytes of a record's head: length of the body, category and number.</summary>
    const int RecordHead = 4;

    /// <summary>Called when a transfer ends without its stream.</summary>
    public Action? Dropped { private get; init; }

    readonly MemoryStream joined = new();
    ulong id;

    /// <summary>The number of the part that has to come next; null after a failure, until a new transfer starts.</summary>
    uint? next = 0;

    /// <summary>
    /// Takes the next part; returns the whole stream with the last part, else null. A part out of order ends the transfer.
    /// </summary>
    public byte[]? Add(ulong id, uint part, uint total, byte[]? data)
    {
        if (part == 0)
        {
            joined.SetLength(0);
            this.id = id;
            next = 0;
        }
        if (next == null)
            return null;
        if (part != next || id != this.id || joined.Length + (data?.Length ?? 0) > MostJoined)
        {
            LoggerHelper.Error(
                $"battle record {id} dropped: part {part} of {total} came, {next} was expected, {joined.Length} bytes are there",
                true
            );
            next = null;
            joined.SetLength(0);
            Dropped?.Invoke();
            return null;
        }
        joined.Write(data);
        next++;
        return next == total ? joined.ToArray() : null;
    }

    /// <summary>
    /// Calls back with the category, number and body of each record. A damaged stream throws after the records before the damage; a stream
    /// with too many records throws before the first.
    /// </summary>
    public static void Walk(byte[] stream, Action<byte, byte, ArraySegment<byte>> take)
    {
        byte[] records =
            ZlibUtil.Decompress(stream, MostInflated) ?? throw new InvalidDataException("The battle record cannot be inflated.");
        if (CountRecords(records) is > MostRecords and var claimed)
            throw new InvalidDataException($"The battle record has {claimed} records, allowed are {MostRecords}.");
        var reader = new ByteArray(records);
        int count = 0;
        for (; reader.size() > 0; count++)
        {
            if (reader.size() < RecordHead)
                throw new InvalidDataException("The battle record ends within a record.");
            int length = reader.readUnsignedShort();
            byte byCmd = reader.readUnsignedByte();
            byte byParam = reader.readUnsignedByte();
            if (length > reader.size())
                throw new InvalidDataException($"The body of {byCmd}/{byParam} is cut short.");
            take(byCmd, byParam, new ArraySegment<byte>(records, reader.position, length));
            reader.position += length;
        }
        LoggerHelper.Debug($"cmd max {count}");
    }

    static int CountRecords(byte[] records)
    {
        int count = 0;
        for (int at = 0; at + RecordHead <= records.Length; count++)
            at += RecordHead + BinaryPrimitives.ReadUInt16LittleEndian(records.AsSpan(at));
        return count;
    }
}
