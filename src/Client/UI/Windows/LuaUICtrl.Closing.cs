public sealed partial class LuaUICtrl
{
    /// <summary>The seconds of a fade from alpha 1 to 0. A closing panel fades only to half alpha.</summary>
    public static float MENU_FADE_IN_TIME = 0.3f;

    void Close(bool immediate)
    {
        isimmediate = immediate;
        luaWin?.Hide();
    }

    /// <summary>Ends the panel when the window closes: at once, or with a fade.</summary>
    void OnHide()
    {
        if (isClosing)
        {
            if (isimmediate)
                EndClose();
            return;
        }
        bool holdsParts = luaWin!.holdsParts; // this "OnHide" may run within another one of this dialog
        luaWin.holdsParts = true;
        EndLoading();
        if (cfg.IsModal && !OthersAreModal)
            ct?.SetActive(false);
        AnnounceFullscreen(except: uiName);
        ReturnGlass();
        if (isimmediate || cfg.winType is not (WindowKind.Popup or WindowKind.SlideIn or WindowKind.Modal) || !StartFade())
        {
            luaWin.DestroyPanel();
            onHideCallback?.Invoke(this);
            Messenger.Broadcast(UIEventType.SHOW_WAIT_AD_QUEUE, uiName);
        }
        CallScript("OnHide", luaWin);
        luaWin.holdsParts = holdsParts;
        UIBase.CloseParts();
        if (data is { spCloseEvent: true })
            Messenger.Broadcast(UIEventType.PANELCLOSEFINISH, uiName);
    }

    /// <summary>Starts the fade-out. Returns false when there is nothing to see of the panel.</summary>
    bool StartFade()
    {
        if (luaWin!.GetNowPanel() is not { ActiveInHierarchy: true } panel)
            return false;
        fade = panel.GetOrAdd<CanvasFade>();
        fade.FadeOff(MENU_FADE_IN_TIME, _ => EndClose(), null);
        return true;
    }

    void EndClose()
    {
        StopFade();
        luaWin!.DestroyPanel();
        UIBase.CloseParts();
        Messenger.Broadcast(UIEventType.SHOW_WAIT_AD_QUEUE, uiName);
        onHideCallback?.Invoke(this);
        // announce again: dialogs that opened or closed during the fade still counted this one as full-screen
        if (cfg.fullscreen)
            AnnounceFullscreen(except: "");
    }

    static void AnnounceFullscreen(string except) =>
        Messenger.Broadcast(
            UIEventType.SEND_HAS_WIN_FULLSCREEN,
            Messenger.RequireValue(UIEventType.GET_HAS_WIN_FULLSCREEN, except) is true
        );

    /// <summary>
    /// Ends the fade and restores the alpha: the panel may be seen again, opened while it closes or kept for the next time.
    /// </summary>
    void StopFade()
    {
        fade?.Stop();
        fade = null;
    }
}
