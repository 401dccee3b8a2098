namespace Common;

/// <summary>
/// The connection manager. Owns the connection to the login server and then the one to the gateway, sends what others broadcast, hands
/// received commands to processors and scripts, and logs in again when a connection is lost. Main thread, except where a member says
/// otherwise.
/// </summary>
public partial class ServerHandler : IDisposable
{
    public const string SEND_CMD = ServerEventType.SEND_CMD;
    public const string SEND_CMD2 = ServerEventType.SEND_CMD2;
    public const string LOOPBACK_CMD = ServerEventType.LOOPBACK_CMD;
    public const string RECONNECTING = ServerEventType.RECONNECTING;
    public const string RECONNECT_SUCCESS = ServerEventType.RECONNECT_SUCCESS;
    public const string DO_RECONNECT = ServerEventType.DO_RECONNECT;
    public const string DISPOSE = ServerEventType.DISPOSE;
    public const int MAXRETRY = 10;
    public const float MAX_LOAD_TIME = 0.005f;

    /// <summary>
    /// The commands that are decoded into their message class on receipt; all others reach the scripts raw. Receive threads read this table
    /// without a lock, so it never changes.
    /// </summary>
    public static readonly Dictionary<uint, List<uint>> curUseCmdDic = new()
    {
        [1] = [4, 3, 6, 11],
        [3] = [5],
        [37] = [61],
        [57] = [7],
        [40] = [2, 17],
        [24] = [1],
        [49] = [2],
        [7] = [32],
    };

    static readonly int maxLoadMs = (int)MathF.Round(MAX_LOAD_TIME * 1000);

    readonly Dictionary<int, ICmdProcessor> m_cmdProcessor = [];
    GameSocket? m_loginSocket;
    GameSocket? m_gatewaySocket;
    Dictionary<int, int>? luaExcludeCmdDict;

    public ServerHandler()
    {
        Messenger.AddListener<BaseCmd>(SEND_CMD, onSendCmd);
        Messenger.AddListener<BaseCmd>(SEND_CMD2, onSendCmd2);
        Messenger.AddListener<BaseCmd>(LOOPBACK_CMD, onLoopBackCmd);
        Messenger.AddListener(DO_RECONNECT, DoReconnect);
        Messenger.AddListener(DISPOSE, Dispose);
        Messenger.AddListener(NetEventType.TP_CLOSE_SOCKET, onCloseSocket);
        Messenger.AddListener(SocketEventType.KICK_OUT, onKickOut);
        Messenger.AddListener(SocketEventType.SERVER_CONNECT_SUCCESS, onEnterSuccess);
        Messenger.AddListener(SocketEventType.SERVER_CONNECT_QUEUEING, onQueueing);
    }

    [Inject]
    public IDataRepository dataRepo { get; set; }

    /// <summary>The injection context. Setting it creates the command processors.</summary>
    [Inject]
    public Context binder
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            addProcessor(24, new SelectUserCmdProcessor());
            addProcessor(1, new LogonUserCmdProcessor());
            addProcessor(49, new TradeUserCmdProcessor());
            addProcessor(7, new BattleFightUserCmdProcessor());
            addProcessor(57, new TestProcessor());
            addProcessor(37, new BattleCopyCmdProcessor());
        }
    } = null!;

    /// <summary>Returns whether a command is decoded into its message class on receipt. Any thread.</summary>
    public static bool IsTyped(uint byCmd, uint byParam) => curUseCmdDic.TryGetValue(byCmd, out var numbers) && numbers.Contains(byParam);

    /// <summary>Stamps a command with the current time and sends it; without a connection the command is dropped.</summary>
    public void onSendCmd(BaseCmd cmd)
    {
        Stamp(cmd);
        onSendCmd2(cmd);
    }

    /// <summary>Sends a command without stamping it.</summary>
    public void onSendCmd2(BaseCmd cmd) => (m_gatewaySocket ?? m_loginSocket)?.sendCmd(cmd);

    /// <summary>Hands a command to its processor as if it had been received.</summary>
    public void onLoopBackCmd(BaseCmd cmd) => m_cmdProcessor.GetValueOrDefault((int)cmd.cmdVal)?.process(cmd);

    /// <summary>Hands out what was received, for some milliseconds; the rest waits for the next frame.</summary>
    public void dispatchCmd()
    {
        long start = TimerClock.Now;
        // the current connection may change with every command
        while (TimerClock.MillisecondsSince(start) < maxLoadMs && (m_gatewaySocket ?? m_loginSocket)?.getCmd() is { } cmd)
            Dispatch(cmd);
    }

    public void Dispose()
    {
        Enter(Stage.Disposed);
        CancelTimers();
        CloseSockets();
    }

    void Dispatch(BaseCmd cmd)
    {
        if (cmd.timestampVal != ByteCmd.ByteCmdTimestamp)
            onLoopBackCmd(cmd);
        else if (cmd is ByteCmd raw && GiveToScripts(raw) is { } failure)
            LuaManager.LogFailure(failure);
    }

    /// <summary>
    /// Hands a raw command to the scripts, which take every command that they did not exclude, received or replayed. Returns the
    /// scripts' failure, if any.
    /// </summary>
    internal static Exception? GiveToScripts(ByteCmd cmd)
    {
        LuaByteBufferRef body = cmd.ReadBuffer();
        return LuaManager.Instance?.CallCatching("CmdHandler.OnRecvCmd", cmd.cmdVal, cmd.paramVal, body, body.Length);
    }

    void addProcessor(int category, ICmdProcessor processor)
    {
        binder.InjectInto(processor);
        m_cmdProcessor[category] = processor;
    }

    static void Stamp(BaseCmd cmd) => cmd.timestampVal = (uint)TimerClock.UtcNow.ToUnixTimeSeconds();

    void CloseSockets()
    {
        m_gatewaySocket?.Dispose();
        m_loginSocket?.Dispose();
        m_gatewaySocket = m_loginSocket = null;
    }
}
