public sealed partial class UILayer
{
    const string ActivityPanel = "commondialog/ActivityDescView";

    readonly record struct ADClassQueue(IUIController ui, ShowDialogData? data);

    /// <summary>Dialogs that wait until the player has read the activity's description.</summary>
    readonly Queue<ADClassQueue> waitADqueue = [];
    bool OpenAdPanel;

    static bool IsActivityPanel(IUIController ui) => !GameConfig.isGuideding && ui.GetDilogName() == ActivityPanel;

    /// <summary>True when the dialog opens later: modal ones wait while the activity's description is open.</summary>
    bool HoldsBack(IUIController ui, ShowDialogData request)
    {
        if (IsActivityPanel(ui))
        {
            OpenAdPanel = true;
            foreach (
                var other in Enumerable
                    .Reverse(uiStack)
                    .Where(other => other != ui && other.config.winType == WindowKind.Popup && IsOpen(other))
                    .ToList()
            )
            {
                if (!other.isClosing)
                    waitADqueue.Enqueue(new(other, other.showData));
                other.ImmediateHide();
            }
            return false;
        }
        if (
            !OpenAdPanel
            || ui.config.winType != WindowKind.Popup
            || GameConfig.isGuideding
            || !uiStack.Exists(other => other.window?.getPanelName() == ActivityPanel)
        )
            return false;
        waitADqueue.Enqueue(new(ui, request));
        return true;
    }

    /// <summary>Opens the next waiting dialog when a dialog has closed, unless the activity's description is still open.</summary>
    void onShowWaitQueue(string closed)
    {
        if (closed == ActivityPanel)
            OpenAdPanel = false;
        if (!OpenAdPanel && waitADqueue.TryDequeue(out var next))
            ShowDialog(next.ui, next.data);
    }

    /// <summary>Hides what lies below a full-screen dialog, or shows it again when that dialog goes.</summary>
    void AdjustFullscreen(int idx, bool add)
    {
        if (idx < 0 || !uiStack[idx].config.fullscreen)
            return;
        // a panel that is switched may end its close and change the stack
        var below = uiStack.Take(idx).Reverse().Where(IsOpen).ToList();
        if (add)
            Cover(below);
        else if (!uiStack.Skip(idx + 1).Any(IsFullscreen))
            Uncover(below, idx);
    }

    static void Cover(List<IUIController> below)
    {
        foreach (var ui in below)
        {
            if (ui.config.isMainUI)
                ui.window!.OnMainUI(false);
            else
                ui.HideNoDestry(false);
        }
    }

    /// <summary>Shows the covered dialogs again, down to the next full-screen dialog.</summary>
    void Uncover(List<IUIController> below, int idx)
    {
        bool onTop = !uiStack.Skip(idx + 1).Any(IsOpen);
        bool showsMain = onTop || !uiStack.Where((ui, i) => i > 0 && ui.config.isExistNoShowMain && (i == idx || IsOpen(ui))).Any();
        foreach (var ui in below)
        {
            if (!ui.config.isMainUI)
                ui.HideNoDestry(true);
            else if (showsMain)
            {
                ui.window!.OnMainUI(true);
                showsMain = !onTop; // when the closed dialog was on top, only the uppermost of several main panels is shown
            }
            if (ui.config.fullscreen)
                return;
        }
    }
}
