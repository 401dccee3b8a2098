/// <summary>
/// The message receiver of the platform firm's edition. Nothing here uses it; <see cref="Connector"/> receives this build's messages.
/// </summary>
public partial class ZORVConnector : Connector
{
    [Callable]
    public void OnDownloadAppStateChanged(string text) => Messenger.Broadcast(ClientEventType.DOWNLOAD_APP_STATE, text);

    [Callable]
    public void OnDownloadAppProgressChanged(string text) => Messenger.Broadcast(ClientEventType.DOWNLOAD_APP_PROGRESS, text);

    [Callable]
    public void OnPayLog(string text) => Messenger.Broadcast(ClientEventType.PAY_LOG, text);

    [Callable]
    public void OpenZKVipSuccess(string text) => Messenger.Broadcast(ClientEventType.VIP_OPENED);
}
