/// <summary>The window stack.</summary>
[LuaVisible("IUILayer")]
public interface IUILayer
{
    void ShowDialog(IUIController ui, ShowDialogData? obj);
    IUIController? getUICtrl(string name);

    /// <param name="force">Also those that survive a scene change.</param>
    void HideAllDialogs(bool force);
    void HideAllDialogsNoDestroy(bool isShow);
}
