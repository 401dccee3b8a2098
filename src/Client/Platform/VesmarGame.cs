/// <summary>
/// This build's bridge to the publisher's services. Each operation is one call of the host by name; answers that take time come to
/// <see cref="Connector"/>.
/// </summary>
public class VesmarGame : BaseSDKInterface
{
    /// <summary>
    /// Null until Init has run; doubles as the mark that the bridge is set up.
    /// </summary>
    GameObject? connector;

    /// <summary>Creates the <see cref="Connector"/>, through which the host then reports that the services are ready.</summary>
    public override void Init()
    {
        // A repeated call stops here, so there is one connector and the host is not started a
        // second time.
        if (connector != null)
            return;
        connector = new GameObject("sdkconnector");
        // Keeps the object across scene changes; otherwise later answers of the host would find no
        // receiver.
        GameObject.DontDestroyOnLoad(connector);
        // Must be in place before the host starts, since the host reports back through it. The
        // start itself is skipped when the activity is not a DesktopHost.
        connector.AddComponent<Connector>();
        (HostCalls.Activity as DesktopHost)?.Start();
    }

    /// <summary>
    /// Returns without a result; whether the login worked shows later in IsLogined, which
    /// TradeUserCmdProcessor checks before it calls this.
    /// </summary>
    public override void Login(int param) => CallSdkApi("SdkLogin", param);

    public override int Logout(int param)
    {
        // The param is not passed on, and the 0 returned below is fixed, so it tells nothing about
        // the outcome.
        CallSdkApi("SdkLoginOut");
        return 0;
    }

    public override int IsSdkPause() => HostCalls.Int("IsSdkPause");

    /// <summary>
    /// Starts a payment. The host takes the sum in hundredths, rounded up; decimal arithmetic keeps a float's error from adding a
    /// hundredth.
    /// </summary>
    public override void Pay(string orderId, string productId, string productName, float price, int count, string desc, object?[] param) =>
        CallSdkApi("SdkPay", productName, (int)decimal.Ceiling((decimal)price * count * 100), orderId, productId);

    public override void ShowUserCenter() => CallSdkApi("SdkShowUserCenter");

    /// <summary>
    /// No flag is kept here: the host is asked for the user id each time, and an empty one counts
    /// as logged out.
    /// </summary>
    public override bool IsLogined() => loginUin != "";

    /// <summary>
    /// This and the following texts are read from the host on each access and never stored, so a
    /// changed account shows at the next read.
    /// </summary>
    public override string loginUin => HostCalls.Text("SdkUid");
    public override string sessionId => HostCalls.Text("SdkTokenId");
    public override string nickName => HostCalls.Text("SdkNickName");
    /// <summary>
    /// TradeUserCmdProcessor starts the login again while this is empty, even if a user id is
    /// already there.
    /// </summary>
    public override string extraInfo => HostCalls.Text("SdkExtraInfo");
    public override string biUid => HostCalls.Text("SdkbiUid");
    public override string biChannnel => HostCalls.Text("SdkbiChannnel");

    /// <summary>
    /// The host receives the values by position, without names. All eight are strings, so the
    /// compiler would not notice two of them swapped.
    /// </summary>
    public override void SdkUpExternData(
        string serverId,
        string SeverName,
        string roleLevel,
        string balance,
        string vipLevel,
        string faction,
        string roleName,
        string roleid
    ) => CallSdkApi("SdkUpExternData", serverId, SeverName, roleLevel, balance, vipLevel, faction, roleName, roleid);

    /// <summary>
    /// Same order as SdkUpExternData, with createTime added as the ninth value.
    /// </summary>
    public override void SdkUpExternDataCreateRole(
        string serverId,
        string SeverName,
        string roleLevel,
        string balance,
        string vipLevel,
        string faction,
        string roleName,
        string roleid,
        string createTime
    ) => CallSdkApi("SdkUpExternDataCreateRole", serverId, SeverName, roleLevel, balance, vipLevel, faction, roleName, roleid, createTime);

    public override void SdkUpExternDataLevelup(
        string serverId,
        string SeverName,
        string roleLevel,
        string balance,
        string vipLevel,
        string faction,
        string roleName,
        string roleid
    ) => CallSdkApi("SdkUpExternDataLevelup", serverId, SeverName, roleLevel, balance, vipLevel, faction, roleName, roleid);

    public override void doSdkUpExternDataUpdate(string action, string phylum, string classfield) =>
        CallSdkApi("SdkUpExternDataUpdate", action, phylum, classfield);

    public override void CopyLabelText(string str) => CallSdkApi("CopyLabelText", str);

    public override void LoaderStart() => CallSdkApi("SdkLoaderStart");

    /// <summary>
    /// The host gets three arguments, the last one null. Beside other arguments, null becomes an
    /// element of the params array rather than the array itself.
    /// </summary>
    public override void sendBIData(string metric, string jsonData) => CallSdkApi("SdkSendBIData", metric, jsonData, null);

    public override string biImei => HostCalls.Text("SdkbiImei");
    public override string pfChannel => HostCalls.Text("SdkpfChannel");
    public override string BiChannel => HostCalls.Text("BiChannel");
    public override string ProductId => HostCalls.Text("ProductId");
    public override string Channel => HostCalls.Text("Channel");
    public override string ChannelId => HostCalls.Text("ChannelId");
    public override string BiGameId => HostCalls.Text("BiGameId");

    /// <summary>
    /// The host's name differs from the member's here and in the three GetGT methods below, so
    /// search for both when tracing a call.
    /// </summary>
    public override string getgtid() => HostCalls.Text("GetPushToken");

    public override int GetGTLoginStatus() => HostCalls.Int("GetJVXLoginStatus");

    public override int GetGTLoginErrorCode() => HostCalls.Int("GetJVXLoginErrorCode");

    public override string GetGTLoginError() => HostCalls.Text("GetJVXLoginError");

    /// <summary>
    /// These numbers are passed on as the host gives them, with no conversion to bool.
    /// </summary>
    public override int IsSupportRealName => HostCalls.Int("IsSupportRealName");
    public override int IsRealName => HostCalls.Int("IsRealName");
    public override int IsAdult => HostCalls.Int("IsAdult");
    public override int Age => HostCalls.Int("Age");
    public override string RealName => HostCalls.Text("RealName");

    public override void OpenNotificationSetting(bool force, bool cancelFlag, bool noOpenBtn) =>
        CallSdkApi("OpenNotificationSetting", force, cancelFlag, noOpenBtn);

    public override bool isNotificationEnabled() => HostCalls.Bool("isNotificationEnabled");

    /// <summary>
    /// Begins a new virtual method instead of overriding one, which lets VesmarGameDevelopZORV
    /// replace it with an empty body.
    /// </summary>
    public virtual void SdkSwitchAccount() => CallSdkApi("SdkSwitchAccount");

    public virtual void SdkChangeServer() => CallSdkApi("SdkChangeServer");

    /// <summary>
    /// Common path of the calls that return nothing; members that read a value use HostCalls
    /// directly and leave no log line here. The name is plain text, so a misspelling still
    /// compiles.
    /// </summary>
    static void CallSdkApi(string apiName, params object?[] args)
    {
        // Logged before the call, so the name is on record even if the call throws. The arguments,
        // such as order ids and role data, are left out.
        LoggerHelper.Debug($"call sdk api:{apiName}");
        HostCalls.Do(apiName, args);
    }
}
