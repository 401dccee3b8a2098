/// <summary>Receives the share result that a host sends by name to the application root, which carries this component.</summary>
public partial class ReceiveOCMsg : Component
{
    [Callable]
    public void tolvakShareBackByiOS(string text)
    {
        LoggerHelper.Debug($"分享{text}");
        Messenger.Broadcast(UIEventType.tolvak_SHARE_BACK, text);
    }

    protected override void OnStart() => LoggerHelper.Debug("OC init receiveMessage...");
}
