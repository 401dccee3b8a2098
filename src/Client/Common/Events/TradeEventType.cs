/// <summary>
/// Names the events of stalls, trades, payments and script logins. The texts do not share one
/// prefix, so a listener cannot pick out this family by how a text begins.
/// </summary>
public static class TradeEventType
{
    /// <summary>
    /// This text and the next three begin with "trace.", while the stall name event begins with
    /// "trade.".
    /// </summary>
    public const string SELF_STALL_CHANGE = "trace.self.stall.change";
    public const string STALL_RESULT = "trace.stall.result";
    public const string STALL_INFO = "trace.stall.info";
    public const string TRADE_INFO = "trace.trade.info";
    public const string SELF_STALL_NAME_CHANGE = "trade.stall.name.change";
    public const string DRELVON_OPEN_VIP = "drelvon.open.vip";
    public const string DO_PAY = "trade.do.pay";
    public const string DO_LUA_PAY = "trade.lua.pay";
    public const string DO_LUA_SDK_PAY = "trade.lua.sdk.pay";
    public const string DO_LUA_ZORV_PAY = "trade.lua.zorv.pay";
    public const string PAY_SDK_SUCCESS = "trade.pay.sdk.success";
    public const string PAY_SDK_FAILED = "trade.pay.sdk.failed";
    public const string DO_LUA_LOGIN_EVENT = "do.lua.login.event";
    public const string DO_LUA_LOGIN = "do.lua.login";
}
