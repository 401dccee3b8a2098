/// <summary>
/// Names the connection's events and builds one event name per command from its two numbers, so
/// that a listener can wait for a single command.
/// </summary>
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

    /// <summary>
    /// The numbers 3 and 7 give "recv_cmd_3_7"; the underscore keeps 1, 12 apart from 11, 2.
    /// </summary>
    public static string getCmdMsgType(byte tp, byte subtp) => $"recv_cmd_{tp}_{subtp}";
}
