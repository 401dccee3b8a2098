/// <summary>
/// The bridge of an edition whose account and payment belong to the platform's own firm: most of the publisher's services are silent.
/// Nothing here uses it; <see cref="VesmarGame"/> is the bridge of this build.
/// </summary>
public class VesmarGameDevelopZORV : VesmarGame
{
    /// <summary>
    /// The base method does nothing on a second call, but the broadcast below is sent on every
    /// call.
    /// </summary>
    public override void Init()
    {
        base.Init();
        // Sent at once, without waiting for the host's report; base.Init comes first so that
        // listeners find the connector in place.
        Messenger.Broadcast(SDKEventType.INIT_READY);
    }

    /// <summary>
    /// Drops the order without an event or an error, so a caller such as OnDoLuaSDKPay gets no sign
    /// that nothing was charged.
    /// </summary>
    public override void Pay(string orderId, string productId, string productName, float price, int count, string desc, object?[] param) { }

    public override void SdkUpExternData(
        string serverId,
        string SeverName,
        string roleLevel,
        string balance,
        string vipLevel,
        string faction,
        string roleName,
        string roleid
    ) { }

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
    ) { }

    public override void SdkUpExternDataLevelup(
        string serverId,
        string SeverName,
        string roleLevel,
        string balance,
        string vipLevel,
        string faction,
        string roleName,
        string roleid
    ) { }

    public override void doSdkUpExternDataUpdate(string action, string phylum, string classfield) { }

    public override void sendBIData(string metric, string jsonData) { }

    public override void ShowUserCenter() { }

    /// <summary>
    /// SdkChangeServer, Login and Logout are not overridden, so unlike this one they still reach
    /// the host.
    /// </summary>
    public override void SdkSwitchAccount() { }

    /// <summary>
    /// With this fixed answer, OnDoLuaLogin would call Login on each request and never broadcast
    /// DO_LUA_LOGIN.
    /// </summary>
    public override bool IsLogined() => false;

    /// <summary>
    /// Empty text instead of null keeps comparisons with "" valid, as in the base class's
    /// IsLogined.
    /// </summary>
    public override string loginUin => "";
    public override string sessionId => "";
    public override string nickName => "";
    public override string extraInfo => "";
    public override string biUid => "";
    public override string biChannnel => "";
    public override string biImei => "";
    public override string pfChannel => "";
    public override string BiChannel => "";
    public override string ProductId => "";
    public override string Channel => "";
    public override string ChannelId => "";
    public override string BiGameId => "";
    /// <summary>
    /// Fixed zeros given without asking the host; an Age of 0 here is no player's real age.
    /// </summary>
    public override int IsSupportRealName => 0;
    public override int IsRealName => 0;
    public override int IsAdult => 0;
    public override int Age => 0;
    public override string RealName => "";
}
