public sealed partial class UILayer
{
    /// <summary>Main panels that nothing covers any more, and that stay hidden until the last dialog with isExistNoShowMain closes.</summary>
    readonly List<IUIController> hiddenMains = [];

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
        bool keepsMainHidden = !onTop && KeepsMainHidden(except: uiStack[idx]);
        bool mainShown = false;
        foreach (var ui in below)
        {
            if (!ui.config.isMainUI)
                ui.HideNoDestry(true);
            else if (keepsMainHidden)
                hiddenMains.Add(ui);
            else if (!onTop || !mainShown) // when the closed dialog was on top, only the uppermost of several main panels is shown
            {
                ui.window!.OnMainUI(true);
                mainShown = true;
            }
            if (ui.config.fullscreen)
                return;
        }
    }

    bool KeepsMainHidden(IUIController? except = null) =>
        uiStack.Where((ui, i) => i > 0 && ui != except && ui.config.isExistNoShowMain && IsOpen(ui)).Any();

    /// <summary>Shows the main panels that only a dialog with isExistNoShowMain kept hidden, once the last such dialog has closed.</summary>
    void ShowHiddenMains()
    {
        if (hiddenMains.Count == 0 || KeepsMainHidden())
            return;
        var mains = hiddenMains.Distinct().ToList();
        hiddenMains.Clear();
        foreach (var main in mains)
            if (uiStack.IndexOf(main) is >= 0 and var at && IsOpen(main) && !uiStack.Skip(at + 1).Any(IsFullscreen))
                main.window!.OnMainUI(true);
    }
}
