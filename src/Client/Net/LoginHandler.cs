using System.Text;

namespace Common;

/// <summary>Starts the login once, and answers every new login connection with who the player is.</summary>
public class LoginHandler
{
    [Inject]
    public ServerHandler serverHandler { get; set; }

    [Inject]
    public IDataRepository dataRepo { get; set; }

    /// <summary>Whether the login server has accepted a login; stays true when a connection is lost.</summary>
    public bool IsLogined { get; private set; }

    public void start()
    {
        if (IsLogined)
            return;
        Messenger.AddListener(SocketEventType.LOGIN_CONNECTED, OnLoginConnected);
        serverHandler.start();
    }

    public void onLoginSuccess() => IsLogined = true;

    void OnLoginConnected()
    {
        Log.Info("onLoginConnected");
        CheckPushToken();
        ISDKInterface sdk = SDKFactory.getInterface;
        if (!string.IsNullOrEmpty(sdk.loginUin))
        {
            dataRepo.paramConfig.uid = sdk.loginUin;
            dataRepo.paramConfig.biUid = sdk.biUid;
        }

        (string Key, string? Value)[] query = LoginQuery(dataRepo.paramConfig, sdk);
        string described = Describe(query, sdk.extraInfo);
        LoggerHelper.Debug($"send mobile login:{described}");
        byte[] text = Encoding.UTF8.GetBytes(
            string.Join('&', query.Select(p => p.Key + "=" + Uri.EscapeDataString(p.Value ?? ""))) + sdk.extraInfo
        );
        serverHandler.onSendCmd(new stMobileLoginUserCmd { str = text, size = (ushort)text.Length });
        LuaUtil.LoginLog("Sdk stMobileLoginUserCmd msg= " + described);
    }

    /// <summary>Logs an error when the push token is missing. The login goes on without a token.</summary>
    static void CheckPushToken()
    {
        if (!string.IsNullOrEmpty(LuaUtil.getgtid()))
            return;
        LoggerHelper.Error(
            "JVX Device Token is null! status:"
                + LuaUtil.GetGTLoginStatus()
                + ", errorcode:"
                + LuaUtil.GetGTLoginErrorCode()
                + ", errormsg:"
                + LuaUtil.GetGTLoginError(),
            true
        );
    }

    /// <summary>
    /// Returns the login's values in the order that the login server expects; the SDK's extra text follows them without a key.
    /// </summary>
    static (string Key, string? Value)[] LoginQuery(ParamConfig config, ISDKInterface sdk) =>
        [
            ("Zone", config.zone),
            ("channelid", ChannelConstant.ChannelId),
            ("Pf", ChannelConstant.pf),
            ("Bipf", ChannelConstant.biPf),
            ("Uin", sdk.loginUin),
            ("SessionId", sdk.sessionId),
            ("phone_version", Device.OperatingSystem),
            ("affiliate", ReportUtil.affiliate),
            ("udid", ChannelConstant.biImei),
            ("biChannel", ChannelConstant.BiChannel),
            ("gtid", LuaUtil.getgtid()),
            ("issupportrealname", ChannelConstant.IsSupportRealName.ToString()),
            ("realname", ChannelConstant.IsRealName.ToString()),
            ("adult", ChannelConstant.IsAdult.ToString()),
            ("age", ChannelConstant.Age.ToString()),
            ("realnamename", ChannelConstant.RealName),
            ("currency", sdk.getExtendInfo("Currency")),
            ("language", sdk.getExtendInfo("Language")),
        ];

    /// <summary>
    /// Describes the login's values for logs: their keys and lengths, never their contents, which identify the player and let others log
    /// in.
    /// </summary>
    static string Describe((string Key, string? Value)[] query, string? extra) =>
        string.Join('&', query.Select(p => p.Key + "=*" + (p.Value ?? "").Length)) + " extra=*" + (extra ?? "").Length;
}
