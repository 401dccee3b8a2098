/// <summary>
/// Base of dialogs that the host drives itself, while <see cref="InitConfig._useLuaUI"/> is off. A subclass kq.ui.ctrl.NameCtrl is found by
/// the dialog's name, if it is marked as <see cref="AuthoredAttribute"/>.
/// Nothing here uses it; <see cref="LuaUICtrl"/> drives every dialog through its script.
/// </summary>
public abstract class BaseUICtrl : IUIController
{
    Action<IUIController>? onHideCallback;
    protected ShowDialogData? _data;

    public Action<IUIController>? OnHideCallback
    {
        set => onHideCallback = value;
    }
    public int orderLayer { get; set; }
    public ShowDialogData? showData => _data;
    public abstract UICtrlConfig config { get; }
    public abstract UIBase? window { get; }
    public virtual bool isClosing => false;

    public virtual string? GetDilogName() => window?.getPanelName();

    public virtual void Show(ShowDialogData data, int layer, bool updata, bool existloading)
    {
        _data = data;
        if (window is not { } win)
            return;
        win.OnReady = onUIReady;
        win.OnHideCallback = onHide;
        win.OnFailed = onHide;
        win.Show(layer, false);
    }

    public virtual void Hide() => window?.Hide();

    public virtual void ImmediateHide() { }

    public virtual void DestroyHide() { }

    public virtual void OnFocus() { }

    public virtual void OnBlur() { }

    public virtual void HideNoDestry(bool isShow) { }

    public virtual void ShowCapTexture(int order) { }

    protected virtual void addEventHandlers()
    {
        if (window != null)
            Messenger.AddListener(UIEventType.DIALOG_CLOSED, onHide);
    }

    protected virtual void removeEventHandlers() => Messenger.RemoveListener(UIEventType.DIALOG_CLOSED, onHide);

    protected virtual void onUIReady(bool update)
    {
        addEventHandlers();
        initUI(_data);
    }

    protected virtual void initUI(ShowDialogData? data) { }

    protected virtual void onHide()
    {
        removeEventHandlers();
        window?.DestroyPanel();
        onHideCallback?.Invoke(this);
    }
}
