/// <summary>The window stack.</summary>
[LuaVisible("IUILayer")]
public interface IUILayer
{
    void ShowDialog(IUIController ui, ShowDialogData? obj);
    IUIController? getUICtrl(string name);

    /// <param name="force">Whether dialogs that survive a scene change are closed too.</param>
    void HideAllDialogs(bool force);
    void HideAllDialogsNoDestroy(bool isShow);

    /// <summary>Takes back the request of a dialog that waits for the activity's description to close.</summary>
    [LuaHidden]
    void Forget(IUIController ui);
}
