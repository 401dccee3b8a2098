public sealed partial class UILayer
{
    const string MAIN_SCREEN = "zhujiemian/MainUi";

    readonly record struct ClosedDialog(float destroyTime, IUIController ctrl);

    /// <summary>Closed dialogs that are to be destroyed later, by name.</summary>
    readonly Dictionary<string, ClosedDialog> toDestroy = [];

    /// <summary>Called when a dialog has finished closing: uncovers what lay below, and takes the dialog off the stack.</summary>
    public void onDialogHide(IUIController ui)
    {
        KeepForDestruction(ui);
        bool wasOpen = IsOpen(ui);
        AdjustFullscreen(uiStack.LastIndexOf(ui), false);
        if (wasOpen || !IsOpen(ui))
            Remove(ui); // a dialog stays only when one that it had covered has just opened it again
        ShowHiddenMains();
        LuaUICtrl.UpdateBackdrop();
        CloseMainCamera(ui.config.fullscreen);
    }

    public void HideAllDialogs(bool force) => HideEach(ui => ui.config.layerType != LOWEST && (force || !ui.config.keepBetweenScene));

    public void HideAllDialogsNoDestroy(bool isShow)
    {
        if (isShow && uiStack.FindLast(IsFullscreen) is { } covering)
        {
            covering.HideNoDestry(true);
            return;
        }
        foreach (var ui in FromTop(ui => !ui.config.keepBetweenScene && IsOpen(ui)))
            ui.HideNoDestry(isShow);
    }

    /// <summary>
    /// Closes all dialogs but the guide's steps and the main screen's panel, and returns to the main screen. The panels of other screens, such as
    /// a map, are marked as main panels too, and close. Only in a game whose main screen has another name does the first of them stay.
    /// </summary>
    public void HideOtherDialogs()
    {
        LoggerHelper.Debug($"++++++++++++++++++++++ ShwoMainUIWithGuide");
        var main = mainPanels.Find(ui => ui.GetDilogName() == MAIN_SCREEN) ?? mainPanels.Find(uiStack.Contains);
        HideEach(ui => ui != main && (ui.window?.getPanelName() ?? ui.GetDilogName())?.Contains("GuideSteps") == false);
        Messenger.Broadcast(SceneEventType.CLOSE_SCENE, false);
        Messenger.Broadcast(UILayerEvent.SHOW_MAIN_UI);
    }

    public void ShwoMainUIWithGuide() => HideOtherDialogs();

    void OnSwitchScene() => HideEach(ui => !ui.config.keepBetweenScene);

    void HideEach(Predicate<IUIController> which)
    {
        Forget(which);
        foreach (var ui in FromTop(which))
            if (uiStack.Contains(ui))
                ui.Hide();
    }

    /// <summary>Returns the matching dialogs, topmost first, as a copy: closing changes the stack.</summary>
    List<IUIController> FromTop(Predicate<IUIController> which)
    {
        var found = uiStack.FindAll(which);
        found.Reverse();
        return found;
    }

    void KeepForDestruction(IUIController ui)
    {
        if (ui.config.delayDestroyTm < 1 || ui.GetDilogName() is not { } name)
            return;
        if (toDestroy.TryGetValue(name, out var item) && item.destroyTime < Time.Now)
            return;
        toDestroy[name] = new(Time.Now + ui.config.delayDestroyTm, ui);
    }

    void Remove(IUIController ui)
    {
        int at = uiStack.LastIndexOf(ui);
        if (at < 0)
            return;
        if (at > 0 && at == uiStack.Count - 1)
            uiStack[at - 1].OnFocus();
        uiStack.Remove(ui);
        if (ui.config.IsModal && !uiStack.Exists(other => other.config.IsModal && IsOpen(other)))
            LuaUICtrl.destorycapTexture();
    }

    /// <summary>Moves the shared backdrop under the topmost dialog that wants one, leaving out the named dialog.</summary>
    void ShowOtherCapTexture(string name)
    {
        var top = uiStack.FindLast(ui => ui.config.IsModal && ui.window is { IsOpen: true, visible: true } && !IsNamed(ui, name));
        top?.ShowCapTexture(top.window!.LayerOrder);
    }

    /// <summary>Shows the scene again when the last full-screen dialog has closed.</summary>
    void CloseMainCamera(bool fuuwin)
    {
        if (!fuuwin || mainCamera == null)
            return;
        if (uiStack.FindLast(IsFullscreen) is { } covering)
        {
            LoggerHelper.Debug($"CloseMainCamera ui:{covering.GetDilogName()}");
            return;
        }
        Messenger.Broadcast(UIEventType.SHOW_CUR_SCEEN);
        if (uiStack.TrueForAll(ui => ui.config.bgAlpha || !IsOpen(ui)))
            UICamera.showEffect_Alpha1(0.2f);
    }

    /// <summary>
    /// Closes dialogs whose panels were destroyed instead of closed: what they cover would stay hidden or dimmed. Runs once a second.
    /// </summary>
    void CloseLostDialogs()
    {
        foreach (var ui in FromTop(ui => ui.window is { HasLostPanel: true }))
        {
            LoggerHelper.Warning($"the panel of {ui.GetDilogName()} was destroyed; its dialog is closed");
            ui.ImmediateHide();
        }
    }

    /// <summary>Destroys the closed dialogs whose delay is over; runs once a second.</summary>
    void CheckDelPanel()
    {
        foreach (var (name, item) in toDestroy.Where(entry => entry.Value.destroyTime <= Time.Now).ToList())
        {
            // the entry is removed only afterwards: DestroyHide closes the dialog again, which would make a new entry
            try
            {
                item.ctrl.DestroyHide();
            }
            finally
            {
                toDestroy.Remove(name);
            }
        }
    }
}
