using System.Buffers.Binary;
using Common;

/// <summary>
/// The frame codec of one connection. A frame is a header of four bytes (bits 0 to 15 the length of what follows, bit 28
/// enciphered, bit 31 set), the command's number, its category, and its body. <see cref="write"/> belongs to the send thread,
/// <see cref="read"/> to the receive thread; they share nothing that changes.
/// </summary>
public class CmdBuilder
{
    const int HeaderLength = 4;
    const int LongestFrame = 65536;
    const uint Sent = 0x80000000;
    const uint Encrypted = 1 << 28;

    /// <summary>Takes every received command; nothing is read while this callback is null.</summary>
    public OnRecvCmd? recvCallback;

    readonly ByteArray buffer = new(true);
    readonly RC4Crypto rcRead = new();
    readonly RC4Crypto rcWrite = new();
    readonly byte[] writeBuff = new byte[LongestFrame];

    /// <summary>Length of the content that a consumed header announced; 0 when none is awaited.</summary>
    uint contentLen;
    bool isEncrypt;
    int cnt;
    Dictionary<int, int>? luaExcludeDict;

    /// <summary>Sets the cipher's key. Without a key frames travel plain.</summary>
    public void SetKey(string? key)
    {
        rcRead.Init(key);
        rcWrite.Init(key);
    }

    /// <summary>Sets the commands, as category * 256 + number, of which scripts want no copy.</summary>
    public void SetLuaExcludeCmdDict(Dictionary<int, int>? dict) => luaExcludeDict = dict;

    /// <summary>Writes a command as one frame. Nothing reaches the stream when the command cannot be encoded.</summary>
    public void write(Stream stream, BaseCmd cmd)
    {
        writeBuff[HeaderLength] = (byte)cmd.paramVal;
        writeBuff[HeaderLength + 1] = (byte)cmd.cmdVal;
        int size = HeaderLength + 2 + WriteBody(cmd, writeBuff.AsSpan(HeaderLength + 2));
        uint header = Sent | (rcWrite.CanEncrypt() ? Encrypted : 0) | (uint)(size - HeaderLength);
        BinaryPrimitives.WriteUInt32LittleEndian(writeBuff, header);
        rcWrite.EncryptEx(writeBuff, HeaderLength, size - HeaderLength);
        stream.Write(writeBuff, 0, size);
    }

    /// <summary>Reads from the stream once and delivers every frame that is complete then; false when the stream has ended.</summary>
    public bool read(Stream stream)
    {
        if (recvCallback == null)
            return false;
        if (buffer.remains() < LongestFrame)
            buffer.rearrange();
        if (buffer.recv(stream) == 0)
            return false;
        while (ReadHeader() && buffer.size() >= contentLen)
            ReadContent();
        return true;
    }

    /// <summary>Logs what a frame made by <see cref="write"/> holds, and deciphers it in place.</summary>
    public void testDec(byte[] data, int len)
    {
        rcWrite.DecryptEx(data, HeaderLength, len - HeaderLength);
        byte byParam = data[HeaderLength];
        byte byCmd = data[HeaderLength + 1];
        Type type = CommandFactory.getType(byCmd, byParam) ?? throw new InvalidDataException($"There is no message {byCmd}/{byParam}.");
        Decode(type, data.AsSpan(HeaderLength + 2, len - HeaderLength - 2));
        LoggerHelper.Debug($"test dec tp1:{byCmd},tp2:{byParam}");
        LoggerHelper.Debug($"test dec :{type.FullName}");
    }

    static int WriteBody(BaseCmd cmd, Span<byte> room)
    {
        if (cmd is ProtoRecord message)
            return message.Write(room);
        byte[] data = (cmd as ByteCmd)?.data ?? throw new InvalidOperationException($"Command {cmd.cmdVal}/{cmd.paramVal} has no body.");
        if (data.Length > room.Length)
            throw new InvalidOperationException($"Command {cmd.cmdVal}/{cmd.paramVal} does not fit into a frame.");
        data.CopyTo(room);
        return data.Length;
    }

    /// <summary>
    /// Returns whether the next frame's header has been read. A header is consumed only when the command's number and category, the two
    /// bytes behind it, have arrived too.
    /// </summary>
    bool ReadHeader()
    {
        if (contentLen != 0)
            return true;
        if (buffer.size() < HeaderLength + 2)
            return false;
        uint header = buffer.readUnsignedInt();
        isEncrypt = (header & Encrypted) != 0;
        contentLen = header & 0xFFFF;
        if (contentLen < 2)
            throw new InvalidDataException("A frame is too short for its command.");
        return true;
    }

    void ReadContent()
    {
        int start = buffer.position;
        int length = (int)contentLen;
        if (isEncrypt)
            rcRead.DecryptEx(buffer.getBuffer(), start, length);
        byte byParam = buffer.readUnsignedByte();
        byte byCmd = buffer.readUnsignedByte();
        cnt++;
        ReadOnlySpan<byte> body = buffer.getBuffer().AsSpan(start + 2, length - 2);

        if (CommandFactory.getType(byCmd, byParam) is { } type && ServerHandler.IsTyped(byCmd, byParam))
            DeliverTyped(type, byCmd, byParam, body);
        if (luaExcludeDict?.ContainsKey(byCmd << 8 | byParam) != true)
            recvCallback!(
                new ByteCmd
                {
                    cmdVal = byCmd,
                    paramVal = byParam,
                    data = body.ToArray(),
                }
            );

        contentLen = 0;
        buffer.position = start + length;
    }

    /// <summary>
    /// Decodes and delivers a typed message. A body that does not decode costs only this message, since the frame's length is known.
    /// </summary>
    void DeliverTyped(Type type, byte byCmd, byte byParam, ReadOnlySpan<byte> body)
    {
        try
        {
            recvCallback!(Decode(type, body));
        }
        catch (Exception e)
        {
            LoggerHelper.Error(
                "Deserialize  cnt:"
                    + cnt
                    + ", tp1:"
                    + byCmd
                    + ",tp2:"
                    + byParam
                    + "len:"
                    + contentLen
                    + ",remain:"
                    + buffer.remains()
                    + ",size:"
                    + buffer.size()
                    + " error:"
                    + e,
                true
            );
        }
    }

    static ProtoMessage Decode(Type type, ReadOnlySpan<byte> body)
    {
        var message = (ProtoMessage)Activator.CreateInstance(type)!;
        message.Read(body);
        return message;
    }
}
