using System.Globalization;
using System.Text;

namespace Common;

/// <summary>The way from the login server to the gateway.</summary>
public partial class ServerHandler
{
    const uint EnterTime = 10000;

    /// <summary>Starts a login by connecting to the login server.</summary>
    public void start()
    {
        if (stage == Stage.Disposed)
            return;
        LoggerHelper.Debug("start to login ");
        LuaInit();
        if (stage != Stage.Queue)
            Enter(Stage.Login);
        loginSocket?.Dispose();
        loginSocket = Open("login", OnLoginConnected);
        LuaUtil.LoginLog("开始连接 login");
        loginSocket.start(dataRepo.paramConfig.server, (uint)dataRepo.paramConfig.port);
        GiveTimeToEnter();
    }

    /// <summary>Leaves the login server for the gateway that it named.</summary>
    public void connectGateway(string ip, ushort port, uint loginId, string username, string zone, string key)
    {
        if (stage == Stage.Disposed)
            return;
        CloseSockets();
        TimerManager2.DelTimer(DoReconnect);
        GiveTimeToEnter(); // finding the login server, or its queue, may have taken nearly all of the ten seconds
        var logon = new stPasswdLogonUserCmd
        {
            zone = zone,
            loginTempID = loginId,
            pstrName = username,
            pstrPassword = key,
        };
        gatewaySocket = Open("getway", socket => OnGatewayConnected(socket, logon));
        LuaUtil.LoginLog("开始连接 geteway");
        gatewaySocket.start(ip, port);
    }

    void GiveTimeToEnter() => TimerManager2.AddTimer(EnterTime, 0, OnEnterTimeout);

    GameSocket Open(string name, Action<GameSocket> connected)
    {
        var socket = new GameSocket
        {
            GSName = name,
            OnConnected = connected,
            OnClosed = OnClosed,
        };
        socket.SetLuaExcludeCmdDict(luaExcludeCmdDict);
        socket.SetKey(GameConfig.key);
        return socket;
    }

    /// <summary>Sends the version to the login server and announces the connection. Runs on the connect thread.</summary>
    void OnLoginConnected(GameSocket socket)
    {
        SendPXR(socket);
        socket.sendFirst(VersionCommand());
        Announce(() =>
        {
            if (socket != loginSocket)
                return;
            if (reconnectCnt > 0)
                Messenger.Broadcast(RECONNECT_SUCCESS);
            reconnectCnt = 0;
            LoggerHelper.Debug("onLoginConnected");
            LuaUtil.LoginLog("已连接 login");
            LogPXR();
            Messenger.Broadcast(SocketEventType.LOGIN_CONNECTED);
        });
    }

    /// <summary>Sends the version and the logon to the gateway. Runs on the connect thread.</summary>
    void OnGatewayConnected(GameSocket socket, stPasswdLogonUserCmd logon)
    {
        SendPXR(socket);
        Stamp(logon);
        socket.sendFirst(VersionCommand(), logon);
        Announce(() =>
        {
            if (socket != gatewaySocket)
                return;
            reconnectCnt = 0;
            LogPXR();
            LoggerHelper.Debug("gateway connected");
            LoggerHelper.Debug("stUserVerifyVerCmd");
            LoggerHelper.Debug("cmd");
            LoggerHelper.Debug("m_gateLogonCmd");
            LuaUtil.LoginLog("连接成功 geteway");
        });
    }

    static stUserVerifyVerCmd VersionCommand()
    {
        var cmd = new stUserVerifyVerCmd { version = 1 };
        Stamp(cmd);
        return cmd;
    }

    /// <summary>
    /// Sends the forward header, if the settings ask for it. The header names the login server, also on the gateway connection.
    /// </summary>
    void SendPXR(GameSocket socket)
    {
        ParamConfig config = dataRepo.paramConfig;
        if (config.sendpxr)
            socket.sendRaw(new ByteArray(Encoding.ASCII.GetBytes(ForwardHeader(config))));
    }

    static string ForwardHeader(ParamConfig config) =>
        string.Create(CultureInfo.InvariantCulture, $"pxr_l7_forward\r\nHost:{config.server}:{config.port}\r\n\r\n");

    void LogPXR()
    {
        ParamConfig config = dataRepo.paramConfig;
        LuaUtil.LoginLog("send pxr:" + config.sendpxr);
        if (!config.sendpxr)
            return;
        LoggerHelper.Debug($"send pxr:{ForwardHeader(config)}");
        LuaUtil.LoginLog("send pxr:" + config.sendpxr);
    }

    /// <summary>Asks the scripts which commands they do not want. Whatever they answer, the login goes on.</summary>
    void LuaInit()
    {
        try
        {
            if (LuaManager.Instance?.CallFunction("CmdHandler.GetExcludeCmd") is not [var list, ..])
                return;
            luaExcludeCmdDict = (list?.ToString() ?? "")
                .Split(',', StringSplitOptions.RemoveEmptyEntries)
                .Select(key => int.Parse(key, CultureInfo.InvariantCulture))
                .Distinct()
                .ToDictionary(key => key, _ => 1);
            LoggerHelper.Debug($"get all cmd:{list}");
        }
        catch (Exception e)
        {
            LoggerHelper.Error("CmdHandler.GetExcludeCmd:" + e.Message, true);
        }
    }

    /// <summary>
    /// Passes a call from a socket's thread to the main thread. Each call gets its own closure, because the timer service drops a repeated
    /// handler.
    /// </summary>
    static void Announce(Action call) => TimerManager2.CallNextFrame(() => call());
}
