/// <summary>Events that give orders to the connection manager, and events that the manager announces.</summary>
public static class ServerEventType
{
    public const string SEND_CMD = "server.send.cmd";
    public const string SEND_CMD2 = "server.send.cmd2";
    public const string LOOPBACK_CMD = "server.loopback.cmd";
    public const string RECONNECTING = "server.reconnecting";
    public const string RECONNECT_SUCCESS = "server.reconnect.success";
    public const string DO_RECONNECT = "server.reconnect";
    public const string DISPOSE = "server.dispose";
}
