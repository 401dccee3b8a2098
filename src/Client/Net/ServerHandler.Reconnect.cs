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
    bool disableReconnect;
    bool queueing;
    bool bKickout;
    bool enterSuccess;

    bool MayReconnect => !disposed && !disableReconnect && !bKickout;

    /// <summary>Closes the sockets and logs in anew, or gives up and lets the window manager restart the client.</summary>
    void DoReconnect()
    {
        if (disposed)
            return;
        CancelTimers();
        if (IsKickedOut())
            return;
        disableReconnect = false;
        if (!queueing)
            Messenger.Broadcast(RECONNECTING, reconnectCnt);
        if (!MayReconnect)
            return; // a listener has closed the connection
        LoggerHelper.Debug("do reconnecting");
        CloseSockets();
        reconnectCnt++;
        if (reconnectCnt <= MAXRETRY && gatewayFailures < MAXRETRY)
        {
            start();
            return;
        }
        gatewayFailures = 0;
        Messenger.Broadcast(UIEventType.SWITCH_ACCOUT, false);
    }

    /// <summary>
    /// Returns whether the player was kicked out, also by a notice that still waits in the socket's queue; all other waiting commands are
    /// dropped. A kicked-out client must not reconnect by itself: that would throw out whoever plays the account now.
    /// </summary>
    bool IsKickedOut()
    {
        GameSocket? socket = m_gatewaySocket ?? m_loginSocket;
        while (!bKickout && socket?.getCmd() is { } cmd)
            if (cmd is stKickOutUserCmd)
                Dispatch(cmd);
        return bKickout;
    }

    /// <summary>Announces the loss of the login connection. Runs on a socket's thread, like <see cref="onGatewayClosed"/>.</summary>
    void onLoginClosed(GameSocket socket) => Announce(() => OnLost(socket));

    void onGatewayClosed(GameSocket socket) => Announce(() => OnLost(socket));

    /// <summary>
    /// Reacts to a lost connection once its last commands are handed out: one of them may be the kick-out, or the gateway's address.
    /// </summary>
    void OnLost(GameSocket socket)
    {
        if (socket != (m_gatewaySocket ?? m_loginSocket) || !MayReconnect)
            return;
        if (socket.HasReceived)
            TimerManager2.AddTimer(QueueWait, 0, OnLost, socket);
        else if (socket == m_loginSocket)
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
        if (!enterSuccess)
            gatewayFailures++;
        if (enterSuccess || gatewayFailures >= MAXRETRY)
        {
            DoReconnect();
            return;
        }
        TimerManager2.DelTimer(onEnterTimeout);
        TimerManager2.AddTimer(gatewayFailures > 2 ? RECONNECT_TIME_MAX : RECONNECT_TIME_MIN, 0, DoReconnect);
    }

    void onEnterTimeout()
    {
        if (enterSuccess || !MayReconnect)
            return;
        if (m_gatewaySocket is { WasConnected: false })
            gatewayFailures++;
        DoReconnect();
    }

    void onKickOut() => bKickout = true;

    void onQueueing() => queueing = true;

    void onEnterSuccess()
    {
        queueing = false;
        enterSuccess = true;
        gatewayFailures = 0;
    }

    void onCloseSocket()
    {
        CancelTimers();
        disableReconnect = true;
        bKickout = false;
        gatewayFailures = 0;
        CloseSockets();
    }

    void CancelTimers()
    {
        TimerManager2.DelTimer(DoReconnect);
        TimerManager2.DelTimer(onEnterTimeout);
    }
}
