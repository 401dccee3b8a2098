/// <summary>A dialog, as the window stack knows it.</summary>
[LuaVisible("IUIController")]
public interface IUIController
{
    /// <summary>The dialog's window; null before the first opening.</summary>
    UIBase? window { get; }

    /// <param name="updata">Whether the dialog is in the stack already.</param>
    /// <param name="existloading">Whether the loading panel can be seen.</param>
    void Show(ShowDialogData data, int layer, bool updata, bool existloading);
    void OnFocus();
    void OnBlur();

    /// <summary>Called when the dialog has finished closing.</summary>
    [LuaHidden]
    Action<IUIController>? OnHideCallback { set; }

    /// <summary>True while the dialog fades out.</summary>
    [LuaHidden]
    bool isClosing { get; }

    /// <summary>Closes the dialog, with the fade that its kind has.</summary>
    void Hide();
    void ImmediateHide();

    /// <summary>The second step of a close with delayed destruction.</summary>
    void DestroyHide();
    string? GetDilogName();
    ShowDialogData? showData { get; }
    UICtrlConfig config { get; }
    int orderLayer { get; set; }

    /// <summary>Shows or hides the dialog without closing it.</summary>
    void HideNoDestry(bool isShow);

    /// <summary>Moves the shared backdrop under this dialog.</summary>
    void ShowCapTexture(int order);
}
