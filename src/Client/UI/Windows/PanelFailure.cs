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
            // the tip's own template may fail to load too; that must not keep the window from closing
            LoggerHelper.Warning($"no tip can tell that {panel} failed:{e.Message}");
        }
    }
}
