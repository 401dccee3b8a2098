/// <summary>
/// Receives the host's named messages on the object "sdkconnector" and passes them on as events. Account ids and tokens go into events
/// only, never into the log.
/// </summary>
public partial class Connector : Component
{
    [Callable]
    public void InitResult(string json)
    {
        Note("回调：初始化完成");
        Messenger.Broadcast(SDKEventType.INIT_READY);
        Messenger.Broadcast(SDKEventType.INIT_READY_BI_CHANNEL, json);
    }

    [Callable]
    public void LoginResultSuccess(string account)
    {
        Note("回调：账号登陆成功");
        Messenger.Broadcast(SDKEventType.LOGIN_SUCCESS, account);
    }

    [Callable]
    public void LoginResultChangeOk(string account)
    {
        Note("回调：切换账号成功");
        Messenger.Broadcast(SDKEventType.LOGIN_SUCCESS, account);
    }

    [Callable]
    public void LoginResultFail(string reason)
    {
        Note("回调：账号登陆失败:" + reason);
        Messenger.Broadcast(SDKEventType.LOGIN_FAILED, reason);
    }

    [Callable]
    public void PauseExit() => Note("回调：暂停页-从桌面回游戏");

    [Callable]
    public void PayResultUserCancel(string result) => Note("回调：用户取消支付" + result);

    [Callable]
    public void PayResultNetworkFail(string result) => Note("回调：支付时网络错误" + result);

    [Callable]
    public void PayResultServerReturnError(string result) => Note("回调：支付时服务器发生错误" + result);

    [Callable]
    public void PayResultOrderSerialSubmitted(string result) => Note("回调:订单已经提交，此时应当对游戏服务器进行轮询支付结果" + result);

    [Callable]
    public void PayResultOtherError(string result) => Note("回调：支付时其他未知错误" + result);

    [Callable]
    public void PayResultFailed(string result) => Messenger.Broadcast(TradeEventType.PAY_SDK_FAILED);

    [Callable]
    public void PayResultSuccess(string result)
    {
        Note("回调：支付成功，应做发货处理" + result);
        Messenger.Broadcast(TradeEventType.PAY_SDK_SUCCESS, result);
    }

    [Callable]
    public void SessionInvalid(string result)
    {
        Note("回调：Session会话失效");
        Messenger.Broadcast(UIEventType.SWITCH_ACCOUT, false);
    }

    [Callable]
    public void ZKPaySuccess(string result) => Messenger.Broadcast(PlayerCommonEvent.PAY_FROM_ZK_RESULT, result);

    [Callable]
    public void OnGetToken(string result) => Messenger.Broadcast(PlayerCommonEvent.GET_TOKEN_RESULT, result);

    [Callable]
    public void OnCheckNeedUpdateInfo(string result) => Messenger.Broadcast(PlayerCommonEvent.CHECK_UPDATE_INFO, result);

    [Callable]
    public void shareCallback(string code) => Messenger.Broadcast(UIEventType.tolvak_SHARE_BACK, code == "errcode_success" ? "0" : "-2");

    protected override void OnAppPause(bool paused)
    {
        if (!paused)
            return;
        Note("applicationDidEnterBackground,sdk do pause");
        SDKFactory.getInterface.Pause();
    }

    static void Note(string text) => LoggerHelper.Debug(text, false);
}
