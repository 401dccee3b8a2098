/// <summary>The window stack.</summary>
[LuaVisible("IUILayer")]
public interface IUILayer
{
    void ShowDialog(IUIController ui, ShowDialogData? obj);
    IUIController? getUICtrl(string name);

    /// <param name="force">Whether dialogs that survive a scene change are closed too.</param>
    void HideAllDialogs(bool force);
    void HideAllDialogsNoDestroy(bool isShow);
}
