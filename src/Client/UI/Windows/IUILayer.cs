/// <summary>The window stack.</summary>
[LuaVisible("IUILayer")]
public interface IUILayer
{
    void ShowDialog(IUIController ui, ShowDialogData? obj);
    IUIController? getUICtrl(string name);

    /// <summary>Closes a dialog. One that still waits for its turn to open loses it.</summary>
    [LuaHidden]
    void HideDialog(IUIController ui);

    /// <param name="force">Whether dialogs that survive a scene change are closed too.</param>
    void HideAllDialogs(bool force);
    void HideAllDialogsNoDestroy(bool isShow);
}
