public sealed partial class UILayer
{
    const string ActivityPanel = "commondialog/ActivityDescView";

    /// <summary>
    /// The pop-ups that wait until the player has read the activity's description, in the order of their turns. Each opens once, with what it was
    /// last asked to show.
    /// </summary>
    readonly OrderedDictionary<IUIController, ShowDialogData?> waiting = [];
    bool activityIsOpen;

    [LuaHidden]
    public void HideDialog(IUIController ui)
    {
        waiting.Remove(ui);
        ui.Hide(); // also when it only waited: scripts count on its "OnHide"
    }

    static bool IsActivityPanel(IUIController ui) => !GameConfig.isGuideding && ui.GetDilogName() == ActivityPanel;

    /// <summary>True when the dialog opens later: pop-ups wait while the activity's description is open.</summary>
    bool HoldsBack(IUIController ui, ShowDialogData request)
    {
        if (IsActivityPanel(ui))
        {
            activityIsOpen = true;
            ClosePopups(except: ui);
            return false;
        }
        if (
            !activityIsOpen
            || ui.config.winType != WindowKind.Popup
            || GameConfig.isGuideding
            || !uiStack.Exists(other => other.window?.getPanelName() == ActivityPanel)
        )
            return false;
        waiting[ui] = request;
        return true;
    }

    /// <summary>Closes the open pop-ups, which come back after the activity's description.</summary>
    void ClosePopups(IUIController except)
    {
        var closed = new List<IUIController>();
        foreach (var ui in FromTop(ui => ui != except && ui.config.winType == WindowKind.Popup && IsOpen(ui)))
        {
            if (!ui.isClosing)
                closed.Add(ui);
            ui.ImmediateHide();
        }
        // only now: the script of a panel that closes may close other dialogs, too
        foreach (var ui in closed)
            waiting.TryAdd(ui, ui.showData);
    }

    /// <summary>Takes back the requests of matching dialogs that wait.</summary>
    void Forget(Predicate<IUIController> which)
    {
        foreach (var ui in waiting.Keys.Where(ui => which(ui)).ToList())
            waiting.Remove(ui);
    }

    /// <summary>Opens the next waiting dialog when a dialog has closed, unless the activity's description is still open.</summary>
    void OnShowWaitQueue(string closed)
    {
        if (closed == ActivityPanel)
            activityIsOpen = false;
        if (activityIsOpen || waiting.Count == 0)
            return;
        var (next, request) = waiting.GetAt(0);
        waiting.RemoveAt(0);
        ShowDialog(next, request);
    }
}
