/// <summary>
/// Names SDK events; start-up has two texts, and login reports success and failure separately.
/// </summary>
public static class SDKEventType
{
    public const string INIT_READY = "sdk.init.ready";
    public const string INIT_READY_BI_CHANNEL = "sdk.init.ready.bi.channel";
    public const string LOGIN_SUCCESS = "sdk.login.success";
    public const string LOGIN_FAILED = "sdk.login.failed";
}
