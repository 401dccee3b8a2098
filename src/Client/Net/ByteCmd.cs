/// <summary>A command as scripts send and receive it: category, number, and the encoded body.</summary>
[LuaVisible("ByteCmd")]
public class ByteCmd : BaseCmd
{
    /// <summary>The time stamp by which the connection manager tells raw commands from typed ones.</summary>
    public static uint ByteCmdTimestamp = uint.MaxValue;

    LuaByteBufferRef? buff;

    public uint paramVal { get; set; }
    public uint cmdVal { get; set; }
    public uint timestampVal { get; set; } = ByteCmdTimestamp;
    public byte[]? data;

    /// <summary>
    /// Returns the body for scripts, without a copy. The result is cached: a later change of <see cref="data"/> is not seen.
    /// </summary>
    public LuaByteBufferRef ReadBuffer() => buff ??= new LuaByteBufferRef(data ?? []);

    public void WriteBuffer(LuaByteBufferRef strBuffer) => data = strBuffer.Buffer.ToArray();

    /// <summary>Returns a command of its own with the same body.</summary>
    internal ByteCmd Copy() =>
        new()
        {
            cmdVal = cmdVal,
            paramVal = paramVal,
            timestampVal = timestampVal,
            data = data,
        };
}
