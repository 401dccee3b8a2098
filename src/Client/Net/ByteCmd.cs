/// <summary>Takes every command that the codec cuts, on the receive thread.</summary>
public delegate void OnRecvCmd(BaseCmd cmd);

/// <summary>A command as scripts send and receive it: category, number, and the encoded body.</summary>
[LuaVisible("ByteCmd")]
public class ByteCmd : BaseCmd
{
    /// <summary>The time stamp by which the pump tells raw commands from typed ones.</summary>
    public static uint ByteCmdTimestamp = uint.MaxValue;

    LuaByteBufferRef? buff;

    public uint paramVal { get; set; }
    public uint cmdVal { get; set; }
    public uint timestampVal { get; set; } = ByteCmdTimestamp;
    public byte[]? data;

    /// <summary>The body for scripts, without a copy. The first view stays, whatever <see cref="data"/> becomes.</summary>
    public LuaByteBufferRef ReadBuffer() => buff ??= new LuaByteBufferRef(data ?? []);

    public void WriteBuffer(LuaByteBufferRef strBuffer) => data = strBuffer.Buffer.ToArray();
}

public class ByteArrayCmd : stNullUserCmd
{
    public ByteArray? data;
}

public class SocketEventType
{
    public const string SEND_CMD = "send_cmd";
    public const string LOGIN_CONNECTED = "login_connected";
    public const string GATEWAY_CONNECTED = "gateway_connected";
    public const string RECV_CMD = "recv_cmd";
    public const string SERVER_CONNECT_SUCCESS = "socket.server.connect.success";
    public const string SERVER_CONNECT_QUEUEING = "SERVER_CONNECT_QUEUEING";
    public const string KICK_OUT = "socket.kickout";
    public const string LOGIN_QUEUE_UPDATA = "Queue.UpDataList";

    public static string getCmdMsgType(BaseCmd cmd) => $"recv_cmd_{cmd.cmdVal}_{cmd.paramVal}";

    public static string getCmdMsgType(byte tp, byte subtp) => $"recv_cmd_{tp}_{subtp}";
}
