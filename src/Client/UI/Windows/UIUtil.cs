/// <summary>Opening dialogs from scripts.</summary>
[LuaVisible("UIUtil")]
public static class UIUtil
{
    /// <summary>
    /// Opens nothing itself: it broadcasts the name with a new request, even when the data is null.
    /// </summary>
    public static void ShowDialog(string name, LuaTableRef? data) =>
        Messenger.Broadcast(UIEventType.SHOW_DIALOG, name, new ShowDialogData { isHideCamera = false, data = data });
}
