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

    /// <summary>The milliseconds that an address of a host name gets to answer while others are left.</summary>
    const int AddressTime = 5000;

    /// <summary>Pause in milliseconds before each read of the gateway connection, to try out a slow line.</summary>
    public static int delaytm;

    public string GSName = "";

    /// <summary>
    /// Called on the connect thread, before anything is sent or received: <see cref="sendFirst"/> still comes before what others queued.
    /// The socket passes itself, since it may no longer be its owner's current one.
    /// </summary>
    public Action<GameSocket>? OnConnected;

    /// <summary>Called once, on a thread of the socket, when the connection has failed or ended by itself.</summary>
    public Action<GameSocket>? OnClosed;

    readonly CmdBuilder m_builder = new();
    readonly CancellationTokenSource stopping = new();
    readonly Queue<BaseCmd> m_sendQueue = new();
    readonly Queue<BaseCmd> m_recvQueue = new();
    readonly Queue<ByteArray> m_sendRawQueue = new();
    volatile bool stopFlag;
    TcpClient? m_lcClient;
    string m_ip = "";
    uint m_port;
    Thread? m_connectThread;
    Thread? m_recvThread;
    Thread? m_sendThread;
    int closedTold;

    public GameSocket() => m_builder.recvCallback = onRecvCmd;

    /// <summary>Whether the connection was made; it may have ended since.</summary>
    public bool WasConnected => Volatile.Read(ref m_lcClient) != null;

    /// <summary>Whether received commands still wait for <see cref="getCmd"/>.</summary>
    public bool HasReceived
    {
        get
        {
            lock (lockobj)
                return m_recvQueue.Count > 0;
        }
    }

    public void SetLuaExcludeCmdDict(Dictionary<int, int>? dict) => m_builder.SetLuaExcludeCmdDict(dict);

    public void SetKey(string? key) => m_builder.SetKey(key);

    public void start(string ip, uint port)
    {
        LoggerHelper.Debug($"start connect:{port},{ip}");
        LuaUtil.LoginLog("开始连接 :" + port + "," + ip);
        m_ip = ip;
        m_port = port;
        m_connectThread = StartThread(Connect, "connect");
        Messenger.AddListener<int, int, bool>(SHOW_CMD_FILTER, onShowCmdFilter);
        Messenger.AddListener<int, int, bool>(SHOW_SENDCMD_FILTER, onShowSendCmdFilter);
    }

    /// <summary>Queues a command, which belongs to the send thread from now on. A disposed socket drops the command.</summary>
    public void sendCmd(BaseCmd cmd)
    {
        int waiting;
        lock (lockobj)
        {
            if (stopFlag)
                return;
            m_sendQueue.Enqueue(cmd);
            waiting = m_sendQueue.Count;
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
            BaseCmd[] others = m_sendQueue.ToArray();
            m_sendQueue.Clear();
            foreach (BaseCmd cmd in cmds)
                m_sendQueue.Enqueue(cmd);
            foreach (BaseCmd cmd in others)
                m_sendQueue.Enqueue(cmd);
        }
    }

    /// <summary>Queues bytes that go out without frame or cipher, before every waiting command.</summary>
    public void sendRaw(ByteArray bts)
    {
        lock (lockobj)
        {
            m_sendRawQueue.Enqueue(bts);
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
            m_recvQueue.TryDequeue(out cmd);
            waiting = m_sendQueue.Count;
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
        Messenger.RemoveListener<int, int, bool>(SHOW_CMD_FILTER, onShowCmdFilter);
        Messenger.RemoveListener<int, int, bool>(SHOW_SENDCMD_FILTER, onShowSendCmdFilter);
        OnConnected = OnClosed = null;
        lock (lockobj)
        {
            stopFlag = true;
            m_recvQueue.Clear();
            Monitor.PulseAll(lockobj);
        }
        stopping.Cancel();
        Join(m_connectThread, "connect");
        m_lcClient?.Close();
        Join(m_sendThread, "send");
        LoggerHelper.Debug("end to dispose");
    }

    void onRecvCmd(BaseCmd cmd)
    {
        lock (lockobj)
        {
            if (stopFlag)
                return;
            m_recvQueue.Enqueue(cmd);
            if (IsShown(showCmdFilter, cmd))
                (toShowCmd ??= []).Add(cmd);
        }
    }
}
