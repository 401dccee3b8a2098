/// <summary>A dialog, as the window stack knows it.</summary>
[LuaVisible("IUIController")]
public interface IUIController
{
    /// <summary>Null before the first opening.</summary>
    UIBase? window { get; }

    /// <param name="updata">The dialog is in the stack already.</param>
    /// <param name="existloading">The loading panel can be seen.</param>
    void Show(ShowDialogData data, int layer, bool updata, bool existloading);
    void OnFocus();
    void OnBlur();

    /// <summary>Called when the dialog has finished closing.</summary>
    [LuaHidden]
    Action<IUIController>? OnHideCallback { set; }

    /// <summary>On its way out: a fade.</summary>
    [LuaHidden]
    bool isClosing { get; }

    /// <summary>With the fade that its kind has.</summary>
    void Hide();
    void ImmediateHide();

    /// <summary>The second step of a close with delayed destruction.</summary>
    void DestroyHide();
    string? GetDilogName();
    ShowDialogData? showData { get; }
    UICtrlConfig config { get; }
    int orderLayer { get; set; }

    /// <summary>Switches the display without closing.</summary>
    void HideNoDestry(bool isShow);

    /// <summary>Moves the shared backdrop under this dialog.</summary>
    void ShowCapTexture(int order);
}
