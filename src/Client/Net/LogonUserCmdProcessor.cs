using Common;

/// <summary>Answers of the login server and the gateway, and the kick-out.</summary>
public class LogonUserCmdProcessor : BaseCmdProcessor
{
    public LogonUserCmdProcessor()
    {
        On<stServerReturnLoginSuccessCmd>(LoginSuccess);
        On<stServerReturnLoginFailedCmd>(LoginFailed);
        On<stGateReturnLoginFailedCmd>(GateLoginFailed);
        On<stKickOutUserCmd>(OnKickOut);
    }

    [Inject]
    public IDataRepository dataRepo { get; set; }

    [Inject]
    public ServerHandler serverHandler { get; set; }

    [Inject]
    public LoginHandler loginHandler { get; set; }

    void LoginSuccess(stServerReturnLoginSuccessCmd cmd)
    {
        LoggerHelper.Debug("loginsuccess:");
        dataRepo.setAccName(cmd.accName);
        serverHandler.connectGateway(cmd.pstrIP, checked((ushort)cmd.wdPort), cmd.loginTempID, cmd.accName, cmd.zone, cmd.key);
        LoggerHelper.userid = cmd.accName;
        Prefs.SetString("USER_ACCNAME", cmd.accName);
        Prefs.SetString("USER_ZONE", cmd.zone);
        // account, login id and key are never logged: together they open the gateway
        LoggerHelper.Debug($"stServerReturnLoginSuccessCmd ip:{cmd.pstrIP},port:{cmd.wdPort},zone:{cmd.zone}");
        ChannelConstant.zone = cmd.zone;
        loginHandler.onLoginSuccess();
    }

    // failed logins are only logged here: the scripts tell the player
    static void LoginFailed(stServerReturnLoginFailedCmd cmd) => LoggerHelper.Debug($"login failed:{cmd.byReturnCode}");

    static void GateLoginFailed(stGateReturnLoginFailedCmd cmd) => LoggerHelper.Debug($"gate login failed byReturnCode:{cmd.byReturnCode}");

    void OnKickOut(stKickOutUserCmd cmd)
    {
        LoggerHelper.Debug($"be kickout :{cmd.reason}");
        if (cmd.reason > enumKickOutReason.KICK_HACK)
            return;
        if (cmd.reason == enumKickOutReason.KICK_REPEATLOGIN)
            PlayerNotices.ShowOK?.Invoke("你的账号已在其他地方登录！", OnRelogin);
        if (cmd.reason == enumKickOutReason.KICK_BYGM)
            PlayerNotices.ShowOK?.Invoke("你的账号已被GM踢出！", OnRelogin);
        Messenger.Broadcast(SocketEventType.KICK_OUT);
    }

    /// <summary>
    /// Asks for a new login after a kick-out. On one channel the player switches accounts in the SDK; elsewhere the client restarts.
    /// </summary>
    static void OnRelogin(object? param) =>
        Messenger.Broadcast(
            UIEventType.SWITCH_ACCOUT,
            BuildSettings.AccountSwitchChannel != "" && SDKFactory.getInterface.Channel == BuildSettings.AccountSwitchChannel
        );
}
