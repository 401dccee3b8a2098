/// <summary>
/// Tells the player of a panel whose template or script cannot be loaded. The tip names the panel; the log has the cause.
/// </summary>
static class PanelFailure
{
    public static void Tell(string panel)
    {
        try
        {
            PlayerNotices.ShowTip?.Invoke("无法打开界面 " + panel);
        }
        catch (InvalidOperationException e)
        {
            // the tip is a template too, and the window still has to close in order
            LoggerHelper.Warning($"no tip can tell that {panel} failed:{e.Message}");
        }
    }
}
