namespace Common;

/// <summary>What happens when a connection is lost.</summary>
public partial class ServerHandler
{
    const uint RECONNECT_TIME_MIN = 3000;
    const uint RECONNECT_TIME_MAX = 10000;

    /// <summary>The milliseconds between two checks whether everything received before the loss has been handed out.</summary>
    const uint QueueWait = 10;

    /// <summary>Attempts since the last connection was made.</summary>
    int reconnectCnt = 1;

    /// <summary>Gateway connections in a row that failed or ended before the player was in the game.</summary>
    int gatewayFailures;

    /// <summary>How far the player has come. It only changes in <see cref="Enter"/>.</summary>
    enum Stage
    {
        /// <summary>Nobody wants a connection: before the first login, after a request to close, and after giving up.</summary>
        Closed,

        /// <summary>On the way into the game, through the login server and the gateway, also when that is being tried again.</summary>
        Login,

        /// <summary>As <see cref="Login"/>, while the account waits in the server's queue: the login is repeated without a word.</summary>
        Queue,
        InGame,

        /// <summary>Only a request leads back: reconnecting by itself, the client would throw out whoever plays the account now.</summary>
        KickedOut,

        /// <summary>The end: nothing connects any more.</summary>
        Disposed,
    }

    Stage stage;

    /// <summary>Whether a lost connection is to be made again.</summary>
    public bool WantsConnection => stage is Stage.Login or Stage.Queue or Stage.InGame;

    void Enter(Stage next)
    {
        if (stage != Stage.Disposed)
            stage = next;
    }

    /// <summary>Logs in anew for the scripts, also when they offer the way back to a player who has been told of his kick-out.</summary>
    void OnReconnectRequest()
    {
        if (stage == Stage.KickedOut)
            Enter(Stage.Closed);
        DoReconnect();
    }

    /// <summary>Closes the sockets and logs in anew, or gives up and lets the window manager restart the client.</summary>
    void DoReconnect()
    {
        if (stage == Stage.Disposed)
            return;
        CancelTimers();
        if (IsKickedOut())
            return;
        if (stage != Stage.Queue)
        {
            Enter(Stage.Login);
            Messenger.Broadcast(RECONNECTING, reconnectCnt);
        }
        if (!WantsConnection)
            return; // a listener has closed the connection
        LoggerHelper.Debug("do reconnecting");
        CloseSockets();
        reconnectCnt++;
        if (reconnectCnt <= MAXRETRY && gatewayFailures < MAXRETRY)
        {
            start();
            return;
        }
        Enter(Stage.Closed);
        gatewayFailures = 0;
        Messenger.Broadcast(UIEventType.SWITCH_ACCOUT, false);
    }

    /// <summary>
    /// Returns whether the player was kicked out, also by a notice that still waits in the socket's queue; all other waiting commands are
    /// dropped.
    /// </summary>
    bool IsKickedOut()
    {
        GameSocket? socket = gatewaySocket ?? loginSocket;
        while (stage != Stage.KickedOut && socket?.getCmd() is { } cmd)
            if (cmd is stKickOutUserCmd)
                Dispatch(cmd);
        return stage == Stage.KickedOut;
    }

    /// <summary>Announces the loss of a connection. Runs on a socket's thread.</summary>
    void OnClosed(GameSocket socket) => Announce(() => OnLost(socket));

    /// <summary>
    /// Reacts to a lost connection once its last commands are handed out: one of them may be the kick-out, or the gateway's address.
    /// </summary>
    void OnLost(GameSocket socket)
    {
        if (socket != (gatewaySocket ?? loginSocket) || !WantsConnection)
            return;
        if (socket.HasReceived)
            TimerManager2.AddTimer(QueueWait, 0, OnLost, socket);
        else if (socket == loginSocket)
            OnLoginLost();
        else
            OnGatewayLost();
    }

    void OnLoginLost()
    {
        LoggerHelper.Debug("Login tcp close");
        TimerManager2.AddTimer(reconnectCnt > 2 ? RECONNECT_TIME_MAX : RECONNECT_TIME_MIN, 0, DoReconnect);
    }

    /// <summary>
    /// Reconnects: at once when the player was in the game; before that ever more slowly, or a missing gateway would make the client hammer
    /// the login server.
    /// </summary>
    void OnGatewayLost()
    {
        LoggerHelper.Debug("getway tcp close");
        bool wasInGame = stage == Stage.InGame;
        if (!wasInGame)
            gatewayFailures++;
        if (wasInGame || gatewayFailures >= MAXRETRY)
        {
            DoReconnect();
            return;
        }
        TimerManager2.DelTimer(OnEnterTimeout);
        TimerManager2.AddTimer(gatewayFailures > 2 ? RECONNECT_TIME_MAX : RECONNECT_TIME_MIN, 0, DoReconnect);
    }

    void OnEnterTimeout()
    {
        if (stage is not (Stage.Login or Stage.Queue))
            return;
        if (gatewaySocket is { WasConnected: false })
            gatewayFailures++;
        DoReconnect();
    }

    void OnKickOut() => Enter(Stage.KickedOut);

    /// <summary>
    /// Gives the login its whole time again: as long as the server tells the place in its queue, a new login could only lose that place.
    /// </summary>
    void OnQueueing()
    {
        if (stage is not (Stage.Login or Stage.Queue))
            return;
        Enter(Stage.Queue);
        GiveTimeToEnter();
    }

    void OnEnterSuccess()
    {
        if (stage is not (Stage.Login or Stage.Queue))
            return;
        Enter(Stage.InGame);
        gatewayFailures = 0;
    }

    void OnCloseSocket()
    {
        CancelTimers();
        Enter(Stage.Closed);
        gatewayFailures = 0;
        CloseSockets();
    }

    void CancelTimers()
    {
        TimerManager2.DelTimer(DoReconnect);
        TimerManager2.DelTimer(OnEnterTimeout);
    }
}
