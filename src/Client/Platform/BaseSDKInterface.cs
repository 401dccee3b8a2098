/// <summary>A bridge to the publisher's services with neutral answers. An edition's bridge overrides what its services offer.</summary>
public class BaseSDKInterface : ISDKInterface
{
    /// <summary>
    /// With no service to start, readiness is announced from within the call, so listeners must be
    /// registered before it. An override that does not call this one has to broadcast INIT_READY
    /// itself.
    /// </summary>
    public virtual void Init() => Messenger.Broadcast(SDKEventType.INIT_READY);

    /// <summary>
    /// Returns without any event or result, so a caller that waits for an answer gets none from
    /// this bridge; IsLogined is true regardless.
    /// </summary>
    public virtual void Login(int param) { }

    public virtual void GuestLogin() { }

    public virtual int Logout(int param) => 0;

    public virtual int IsSdkPause() => 0;

    /// <summary>
    /// Drops the order without an event or exception, so the caller cannot tell from the call that
    /// nothing was bought.
    /// </summary>
    public virtual void Pay(string orderId, string productId, string productName, float price, int count, string desc, object?[] param) { }

    public virtual void ShowToolBar(int point) { }

    public virtual void ShowUserCenter() { }

    public virtual void HideToolBar() { }

    public virtual void Pause() { }

    /// <summary>
    /// True even before any login; ChannelConstant.IsLogined hands this answer on.
    /// </summary>
    public virtual bool IsLogined() => true;

    public virtual void OnServerPaySuccess(string orderId) { }

    public virtual void CheckFailedPay() { }

    public virtual void OnServerLogined() { }

    public virtual void OnGetToken(int reason) { }

    /// <summary>
    /// A fixed identity, the same for each player of an edition that does not override it;
    /// ChannelConstant.loginUin passes it on.
    /// </summary>
    public virtual string loginUin => "test";
    public virtual string sessionId => "test";
    public virtual string nickName => "test";
    public virtual string extraInfo => "";
    public virtual string biUid => "";
    public virtual int subChannel => 0;
    /// <summary>
    /// Forms the middle of ChannelConstant.biPf: left empty, pf "YH" gives "YH-", and with
    /// extraChannel "a" it gives "YH-_a". It is separate from BiChannel below, so overriding one
    /// leaves the other unchanged.
    /// </summary>
    public virtual string biChannnel => "";

    public virtual void RegisterWithAccountID(string accountId) { }

    public virtual void LoginWithAccountID(string accountId) { }

    public virtual void Payment(string curTransactionId, string payment, string currency, string currencyNum) { }

    public virtual bool bAutoUpdate => true;

    public virtual void CheckUpdate() { }

    public virtual void DoUpdate(int param) { }

    /// <summary>
    /// The arguments are all strings, so the compiler does not notice two that are swapped; callers
    /// and overrides must keep this order. The variant for a created role adds createTime at the
    /// end.
    /// </summary>
    public virtual void SdkUpExternData(
        string serverId,
        string SeverName,
        string roleLevel,
        string balance,
        string vipLevel,
        string faction,
        string roleName,
        string roleid
    ) { }

    public virtual void SdkUpExternDataCreateRole(
        string serverId,
        string SeverName,
        string roleLevel,
        string balance,
        string vipLevel,
        string faction,
        string roleName,
        string roleid,
        string createTime
    ) { }

    public virtual void SdkUpExternDataLevelup(
        string serverId,
        string SeverName,
        string roleLevel,
        string balance,
        string vipLevel,
        string faction,
        string roleName,
        string roleid
    ) { }

    public virtual void doSdkUpExternDataUpdate(string action, string phylum, string classfield) { }

    public virtual void CopyLabelText(string str) { }

    public virtual void LoaderStart() { }

    public virtual void sendBIData(string metric, string jsonData) { }

    public virtual string biImei => "";
    public virtual string pfChannel => "";
    /// <summary>
    /// Null here, unlike the empty strings above, and ChannelConstant passes it on unchanged, so
    /// readers of these five must allow for null.
    /// </summary>
    public virtual string? BiChannel => null;
    public virtual string? ProductId => null;
    public virtual string? Channel => null;
    public virtual string? ChannelId => null;
    public virtual string? BiGameId => null;

    public virtual string getgtid() => "";

    public virtual int GetGTLoginStatus() => 0;

    public virtual int GetGTLoginErrorCode() => 0;

    public virtual string GetGTLoginError() => "";

    /// <summary>
    /// ChannelConstant asks for these answers anew at each read and stores none, so an override may
    /// change them while the game runs.
    /// </summary>
    public virtual int IsSupportRealName => 0;
    public virtual int IsRealName => 0;
    public virtual int IsAdult => 0;
    public virtual int Age => 0;
    public virtual string RealName => "";

    public virtual void OpenNotificationSetting(bool force, bool cancelFlag, bool noOpenBtn) { }

    public virtual bool isNotificationEnabled() => false;

    public virtual void exit() { }

    /// <summary>
    /// Throws where its neighbours quietly do nothing, so call it only in an edition whose bridge
    /// overrides it.
    /// </summary>
    public virtual void DoPlatformGameWeb(string title, int w, int h, string context) =>
        throw new NotImplementedException("DoPlatformGameWeb");

    /// <summary>
    /// The key is ignored, so a caller cannot tell an unknown key from an empty value.
    /// </summary>
    public virtual string getExtendInfo(string key) => "";

    public virtual void OpenZKVip(int tp) { }

    public virtual void SdkOpenUrl(string urlPath) { }
}
