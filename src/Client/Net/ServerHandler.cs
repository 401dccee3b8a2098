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
    /// The numbers, by category, of the commands that are decoded into their message class on receipt: those that a processor handles, and
    /// a few that nothing handles. All others reach the scripts raw. Receive threads read this table without a lock, so every connection
    /// manager makes a new one, which then never changes.
    /// </summary>
    public static Dictionary<uint, List<uint>> curUseCmdDic { get; private set; } = [];

    static readonly int maxLoadMs = (int)MathF.Round(MAX_LOAD_TIME * 1000);

    /// <summary>The processors by category.</summary>
    readonly Dictionary<int, ICmdProcessor> cmdProcessor = [];
    GameSocket? loginSocket;
    GameSocket? gatewaySocket;
    Dictionary<int, int>? luaExcludeCmdDict;

    public ServerHandler()
    {
        AddProcessors(
            new LogonUserCmdProcessor(),
            new SelectUserCmdProcessor(),
            new TradeUserCmdProcessor(),
            new BattleFightUserCmdProcessor(),
            new TestProcessor(),
            new BattleCopyCmdProcessor()
        );
        Messenger.AddListener<BaseCmd>(SEND_CMD, onSendCmd);
        Messenger.AddListener<BaseCmd>(SEND_CMD2, onSendCmd2);
        Messenger.AddListener<BaseCmd>(LOOPBACK_CMD, onLoopBackCmd);
        Messenger.AddListener(DO_RECONNECT, OnReconnectRequest);
        Messenger.AddListener(DISPOSE, Dispose);
        Messenger.AddListener(NetEventType.TP_CLOSE_SOCKET, OnCloseSocket);
        Messenger.AddListener(SocketEventType.KICK_OUT, OnKickOut);
        Messenger.AddListener(SocketEventType.SERVER_CONNECT_SUCCESS, OnEnterSuccess);
        Messenger.AddListener(SocketEventType.SERVER_CONNECT_QUEUEING, OnQueueing);
    }

    [Inject]
    public IDataRepository dataRepo { get; set; }

    /// <summary>The injection context. Setting it fills the command processors.</summary>
    [Inject]
    public Context binder
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            foreach (var processor in cmdProcessor.Values)
                value.InjectInto(processor);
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
    public void onSendCmd2(BaseCmd cmd) => (gatewaySocket ?? loginSocket)?.sendCmd(cmd);

    /// <summary>Hands a command to its processor as if it had been received.</summary>
    public void onLoopBackCmd(BaseCmd cmd) => cmdProcessor.GetValueOrDefault((int)cmd.cmdVal)?.process(cmd);

    /// <summary>Hands out what was received, for some milliseconds; the rest waits for the next frame.</summary>
    public void dispatchCmd()
    {
        long start = TimerClock.Now;
        // the current connection may change with every command
        while (TimerClock.MillisecondsSince(start) < maxLoadMs && (gatewaySocket ?? loginSocket)?.getCmd() is { } cmd)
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

    /// <summary>Gives each processor the category of its messages, and lists these messages as decoded on receipt.</summary>
    void AddProcessors(params BaseCmdProcessor[] processors)
    {
        // these are decoded although nothing handles them
        var decoded = new Dictionary<uint, List<uint>> { [3] = [5], [40] = [2, 17] };
        foreach (var processor in processors)
        {
            foreach (var (category, number) in processor.Messages)
            {
                if (!cmdProcessor.TryAdd((int)category, processor) && cmdProcessor[(int)category] != processor)
                    throw new InvalidOperationException(
                        $"Two processors handle category {category}; {processor.GetType().Name} is the second."
                    );
                if (!decoded.TryGetValue(category, out var numbers))
                    decoded[category] = numbers = [];
                numbers.Add(number);
            }
        }
        curUseCmdDic = decoded;
    }

    static void Stamp(BaseCmd cmd) => cmd.timestampVal = (uint)TimerClock.UtcNow.ToUnixTimeSeconds();

    void CloseSockets()
    {
        gatewaySocket?.Dispose();
        loginSocket?.Dispose();
        gatewaySocket = loginSocket = null;
    }
}
