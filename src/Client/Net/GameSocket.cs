using System.Collections.Concurrent;
using System.Net.Sockets;

/// <summary>
/// One connection to a game server. The socket connects on a thread of its own, then receives on one thread and sends on another; the owner
/// queues commands from any thread and takes received ones on the main thread. To reconnect, dispose the socket and make a new one.
/// </summary>
public partial class GameSocket : IDisposable
{
    /// <summary>Guards the queues of every socket, for single queue operations only. Send threads also sleep on it.</summary>
    static readonly object lockobj = new();

    /// <summary>The servers whose outage was reported, until they answer again.</summary>
    static readonly ConcurrentDictionary<(string Ip, uint Port), bool> unreachable = new();
    const int LongestSleep = 50;
    const int JoinTime = 2000;

    /// <summary>Pause in milliseconds before each read of the gateway connection, to try out a slow line.</summary>
    public static int delaytm;

    public string GSName = "";

    /// <summary>The seconds without any sign of the server's system after which the connection counts as lost.</summary>
    public int Patience = 20;

    /// <summary>
    /// Called on the connect thread, before anything is sent or received: <see cref="sendFirst"/> still comes before what others queued.
    /// The socket passes itself, since it may no longer be its owner's current one.
    /// </summary>
    public Action<GameSocket>? OnConnected;

    /// <summary>Called once, on a thread of the socket, when the connection has failed or ended by itself.</summary>
    public Action<GameSocket>? OnClosed;

    readonly CmdBuilder builder = new();
    readonly CancellationTokenSource stopping = new();
    readonly Queue<BaseCmd> sendQueue = new();
    readonly Queue<BaseCmd> recvQueue = new();
    readonly Queue<ByteArray> sendRawQueue = new();
    volatile bool stopFlag;
    NetworkStream? connection;
    string ip = "";
    uint port;
    Thread? connectThread;
    Thread? recvThread;
    Thread? sendThread;
    int closedTold;

    public GameSocket() => builder.recvCallback = OnRecvCmd;

    /// <summary>Whether the connection was made; it may have ended since.</summary>
    public bool WasConnected => Volatile.Read(ref connection) != null;

    /// <summary>Whether received commands still wait for <see cref="getCmd"/>.</summary>
    public bool HasReceived
    {
        get
        {
            lock (lockobj)
                return recvQueue.Count > 0;
        }
    }

    public void SetLuaExcludeCmdDict(Dictionary<int, int>? dict) => builder.SetLuaExcludeCmdDict(dict);

    public void SetKey(string? key) => builder.SetKey(key);

    public void start(string ip, uint port)
    {
        LoggerHelper.Debug($"start connect:{port},{ip}");
        LuaUtil.LoginLog("开始连接 :" + port + "," + ip);
        this.ip = ip;
        this.port = port;
        connectThread = StartThread(Connect, "connect");
        Messenger.AddListener<int, int, bool>(SHOW_CMD_FILTER, OnShowCmdFilter);
        Messenger.AddListener<int, int, bool>(SHOW_SENDCMD_FILTER, OnShowSendCmdFilter);
    }

    /// <summary>
    /// Queues a command. A message belongs to the send thread from now on; a raw command is copied, since scripts fill one again and again.
    /// A disposed socket drops the command.
    /// </summary>
    public void sendCmd(BaseCmd cmd)
    {
        if (cmd is ByteCmd raw)
            cmd = raw.Copy();
        int waiting;
        lock (lockobj)
        {
            if (stopFlag)
                return;
            sendQueue.Enqueue(cmd);
            waiting = sendQueue.Count;
            Monitor.PulseAll(lockobj);
        }
        if (IsShown(showSendCmdFilter, cmd))
            Show("onSendCmd:", cmd, waiting);
    }

    /// <summary>Puts commands before all that already wait.</summary>
    public void sendFirst(params ReadOnlySpan<BaseCmd> cmds)
    {
        lock (lockobj)
        {
            BaseCmd[] others = sendQueue.ToArray();
            sendQueue.Clear();
            foreach (BaseCmd cmd in cmds)
                sendQueue.Enqueue(cmd);
            foreach (BaseCmd cmd in others)
                sendQueue.Enqueue(cmd);
        }
    }

    /// <summary>Queues bytes that go out without frame or cipher, before every waiting command.</summary>
    public void sendRaw(ByteArray bts)
    {
        lock (lockobj)
        {
            sendRawQueue.Enqueue(bts);
            Monitor.PulseAll(lockobj);
        }
    }

    /// <summary>Takes the oldest received command; returns null when none waits.</summary>
    public BaseCmd? getCmd()
    {
        BaseCmd? cmd;
        List<BaseCmd>? toShow;
        int waiting;
        lock (lockobj)
        {
            toShow = toShowCmd;
            toShowCmd = null;
            recvQueue.TryDequeue(out cmd);
            waiting = sendQueue.Count;
        }
        if (toShow != null)
            foreach (BaseCmd received in toShow)
                Show("onRecvCmd:", received, waiting);
        if (cmd != null && IsShown(showCmdFilter, cmd))
            Show("ongetcmd:", cmd, waiting);
        return cmd;
    }

    /// <summary>Ends the connection, also one that is still being made. Nothing is told to the owner any more.</summary>
    public void Dispose()
    {
        LoggerHelper.Debug("begin to dispose");
        Messenger.RemoveListener<int, int, bool>(SHOW_CMD_FILTER, OnShowCmdFilter);
        Messenger.RemoveListener<int, int, bool>(SHOW_SENDCMD_FILTER, OnShowSendCmdFilter);
        OnConnected = OnClosed = null;
        lock (lockobj)
        {
            stopFlag = true;
            recvQueue.Clear();
            Monitor.PulseAll(lockobj);
        }
        stopping.Cancel();
        Join(connectThread, "connect");
        connection?.Close();
        Join(sendThread, "send");
        LoggerHelper.Debug("end to dispose");
    }

    void OnRecvCmd(BaseCmd cmd)
    {
        lock (lockobj)
        {
            if (stopFlag)
                return;
            recvQueue.Enqueue(cmd);
            if (IsShown(showCmdFilter, cmd))
                (toShowCmd ??= []).Add(cmd);
        }
    }
}
