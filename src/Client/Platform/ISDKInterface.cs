/// <summary>Everything the client asks of the publisher's account, payment and analytics services.</summary>
[LuaVisible("ISDKInterface")]
public interface ISDKInterface
{
    void Init();
    void Login(int param);
    void GuestLogin();
    int Logout(int param);

    /// <summary>Returns 1 while the services show a screen of their own.</summary>
    int IsSdkPause();
    /// <summary>
    /// The price is a float and the count a separate number, so an implementation must not take the
    /// price as text.
    /// </summary>
    void Pay(string orderId, string productId, string productName, float price, int count, string desc, object?[] param);
    void ShowToolBar(int point);
    void ShowUserCenter();
    void HideToolBar();
    void Pause();
    bool IsLogined();
    void OnServerPaySuccess(string orderId);
    void CheckFailedPay();
    void OnServerLogined();
    void OnGetToken(int reason);
    /// <summary>
    /// Used as the player's account id: the role report sends it as "openid", and the report
    /// records send it as "accname" or "userId".
    /// </summary>
    string loginUin { get; }
    string sessionId { get; }
    string nickName { get; }
    string extraInfo { get; }
    string biUid { get; }
    int subChannel { get; }
    string biChannnel { get; }
    void RegisterWithAccountID(string accountId);
    void LoginWithAccountID(string accountId);
    void Payment(string curTransactionId, string payment, string currency, string currencyNum);
    bool bAutoUpdate { get; }
    void CheckUpdate();
    void DoUpdate(int param);
    /// <summary>
    /// All eight arguments are texts, so the compiler does not notice two that are swapped.
    /// PlayerController calls this when a role enters a server, and passes "" for balance, vipLevel
    /// and faction; an implementation has to accept empty texts there.
    /// </summary>
    void SdkUpExternData(
        string serverId,
        string SeverName,
        string roleLevel,
        string balance,
        string vipLevel,
        string faction,
        string roleName,
        string roleid
    );
    /// <summary>
    /// Takes the same eight texts in the same order, then the creation time, which PlayerController
    /// fills from the script's "action_nowtime" or with "" when that is missing.
    /// </summary>
    void SdkUpExternDataCreateRole(
        string serverId,
        string SeverName,
        string roleLevel,
        string balance,
        string vipLevel,
        string faction,
        string roleName,
        string roleid,
        string createTime
    );
    /// <summary>
    /// Has the same signature as SdkUpExternData, so only the method's name tells a level-up from
    /// entering a server.
    /// </summary>
    void SdkUpExternDataLevelup(
        string serverId,
        string SeverName,
        string roleLevel,
        string balance,
        string vipLevel,
        string faction,
        string roleName,
        string roleid
    );
    /// <summary>
    /// Receives the steps of the start or the update from ReportBIToolsUtil.onBIExternData,
    /// unchanged and without a queue in between.
    /// </summary>
    void doSdkUpExternDataUpdate(string action, string phylum, string classfield);
    void CopyLabelText(string str);
    void LoaderStart();
    /// <summary>
    /// The metric names the kind of record, "economy" or "counter" in the calls from the report
    /// classes; jsonData is a complete JSON object that the caller has already serialized.
    /// </summary>
    void sendBIData(string metric, string jsonData);
    /// <summary>
    /// Sent as "udid" in the economy record, to tell devices apart.
    /// </summary>
    string biImei { get; }
    string pfChannel { get; }
    string? BiChannel { get; }
    string? ProductId { get; }
    string? Channel { get; }
    string? ChannelId { get; }
    string? BiGameId { get; }

    /// <summary>Returns the push service's device token, which must never be logged.</summary>
    string getgtid();
    int GetGTLoginStatus();
    int GetGTLoginErrorCode();
    string GetGTLoginError();
    int IsSupportRealName { get; }
    int IsRealName { get; }
    int IsAdult { get; }
    int Age { get; }
    string RealName { get; }
    void OpenNotificationSetting(bool force, bool cancelFlag, bool noOpenBtn);
    bool isNotificationEnabled();
    void exit();
    void DoPlatformGameWeb(string title, int w, int h, string context);
    string getExtendInfo(string key);
}
