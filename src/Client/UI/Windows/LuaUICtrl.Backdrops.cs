public sealed partial class LuaUICtrl
{
    const float BACKDROP_DEPTH = -1500;

    /// <summary>The dimmed backdrop that all pop-ups and modal dialogs share: it lies under the topmost one.</summary>
    static CapTexture? ct;

    /// <summary>The blurred scene behind a glass dialog.</summary>
    GlassTexture? gt;

    /// <summary>
    /// Moves the shared backdrop under this dialog. A click on the backdrop closes a pop-up; a modal dialog wants an answer.
    /// </summary>
    public void ShowCapTexture(int order)
    {
        if (ct != null)
            ct.BindWin(cfg.winType == WindowKind.Popup ? this : null, order - 1);
    }

    [LuaHidden]
    public static void destorycapTexture()
    {
        if (ct == null)
            return;
        ct.RemoveCtrl();
        GameObjectUtil.DisposeGameObject(ct.GameObject);
        ct = null;
    }

    static int CountModal() => Convert.ToInt32(Messenger.RequireValue(UIEventType.GET_WINTYPE_3_NUM));

    bool OthersAreModal => CountModal() > (luaWin is { visible: true } ? 1 : 0);

    /// <summary>
    /// Shows the dimmed backdrop while any dialog wants it, under the topmost such dialog, which need not be the one that changed.
    /// </summary>
    [LuaHidden]
    public static void UpdateBackdrop()
    {
        if (ct == null)
            return;
        ct.SetActive(CountModal() > 0);
        Messenger.Broadcast(UIEventType.SHOW_NEXT_CAPTEXTURE, true, "");
    }

    void ShowEffects(bool update)
    {
        if (cfg.fullscreen)
        {
            if (cfg.bgAlpha)
                UICamera.showEffect_Alpha1(0.3f);
            return;
        }
        switch (cfg.winType)
        {
            case WindowKind.Glass:
                ShowGlass(update);
                break;
            case WindowKind.Popup or WindowKind.Modal:
                ShowModal(update);
                break;
            case WindowKind.SlideIn:
                luaWin!.onPanelHorTweener();
                break;
        }
    }

    void ShowModal(bool update)
    {
        if (!update)
        {
            luaWin!.onPanelTweener();
            if (ct == null)
                ct = Spawn<CapTexture>("common/captexture");
            if (ct == null)
                return;
            UGUIUtil.AddToCommonRoot(ct.GameObject);
            ct.Transform.LocalPosition = new(0, 0, BACKDROP_DEPTH);
            if (!OthersAreModal)
                ct.DoCapTexture();
        }
        if (cfg.winType == WindowKind.Popup && ct != null)
            luaWin!.removeEventGraphics();
        UpdateBackdrop();
    }

    void ShowGlass(bool update)
    {
        if (!update && gt == null)
        {
            gt = Spawn<GlassTexture>("common/glasstexture");
            if (gt != null)
                UGUIUtil.AddToCommonRoot(gt.GameObject);
        }
        if (gt == null)
            return;
        gt.cas?.SortAt(luaWin!.LayerOrder - 1);
        if (!update)
            gt.EnableAirDistortion(cfg.winType2_bgColor);
    }

    void ReturnGlass()
    {
        if (gt == null)
            return;
        Messenger.Broadcast(UIEventType.SHOW_CUR_SCEEN);
        GameObjectUtil.DisposeGameObject(gt.GameObject);
        gt = null;
    }

    static T? Spawn<T>(string path)
        where T : Component => UIModelPool.GetInst().LoadUI(TemplatePath.Bundle(path), TemplatePath.Last(path))?.GetComponent<T>();
}
