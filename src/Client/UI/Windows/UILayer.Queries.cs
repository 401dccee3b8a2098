using System.Text;

public sealed partial class UILayer
{
    public IUIController? getUICtrl(string name) => uiStack.Find(ui => ui.GetDilogName() == name);

    /// <summary>Returns whether a dialog is visible. The name is the panel's whole path or its last part.</summary>
    public bool DialogIsOpen(string name) => uiStack.FindLast(ui => IsPanel(ui, name))?.window is { visible: true };

    public bool DialogIsExist(string name) => uiStack.Exists(ui => IsPanel(ui, name));

    /// <summary>Returns whether the stack holds a dialog that counts: not the main screen's, and not one marked as unsheltered.</summary>
    public bool ExistOpenDialog() => uiStack.Exists(IsCounted);

    /// <summary>Returns the panel names of the dialogs that <see cref="ExistOpenDialog"/> counts, each followed by a comma.</summary>
    public string ExistOpenDialogUI()
    {
        var names = new StringBuilder();
        foreach (var ui in uiStack)
            if (IsCounted(ui) && ui.window is { } window)
                names.Append(window.getPanelName()).Append(',');
        return names.ToString();
    }

    public string getCurPaneName() => uiStack.FindLast(ui => ui.window != null)?.window!.getPanelName() ?? "";

    static bool IsCounted(IUIController ui) => !ui.config.isMainUI && !ui.config.isUnShelterUI;

    static bool IsPanel(IUIController ui, string name) =>
        ui.window?.getPanelName() is { } panel && (panel == name || panel.EndsWith("/" + name));

    static bool IsNamed(IUIController ui, string name) => ui.GetDilogName() == name || ui.window?.getPanelName() == name;

    /// <summary>Returns the number of dialogs that want the dimmed backdrop now.</summary>
    int CountModal()
    {
        int count = 0;
        foreach (var ui in uiStack)
            if (ui.config.IsModal && ui.window is { IsOpen: true } window && (window.visible || window.loading))
                count++;
        return count;
    }

    void AddQueries()
    {
        Messenger.AddReturnListener(UIEventType.GET_UI_TOPLAYER, () => GetTopLayer());
        Messenger.AddReturnListener(UIEventType.GET_WINTYPE_3_NUM, () => CountModal());
        Messenger.AddReturnListener<string>(
            UIEventType.GET_HAS_WIN_FULLSCREEN,
            name => uiStack.Exists(ui => IsFullscreen(ui) && !IsNamed(ui, name))
        );
        Messenger.AddReturnListener(UIEventType.EXIST_LOADING_PANEL, () => DialogIsOpen("Loading"));
    }
}
