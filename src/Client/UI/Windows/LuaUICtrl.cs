/// <summary>
/// A dialog whose rules are a script class. The class answers "CanOpen" and hears "OnCreate" and "OnHide"; this controller owns the window,
/// the backdrop and the closing. The controller lives as long as the dialog service.
/// </summary>
[LuaVisible("LuaUICtrl")]
public sealed partial class LuaUICtrl : IUIController
{
    readonly string uiName;
    readonly string uiCtrlCls;
    readonly UICtrlConfig cfg = new();
    LuaUIBase? luaWin;
    ShowDialogData? data;
    Action<IUIController>? onHideCallback;
    bool isBlur;

    /// <summary>Whether the close skips the fade.</summary>
    bool isimmediate;

    /// <summary>The fade-out that is under way; null when there is none.</summary>
    CanvasFade? fade;

    /// <summary>
    /// Whether the dialog was opened while it faded out, as by a script that refreshes it. The scripts of the fading panel have closed and would
    /// hear of nothing any more, so a new panel takes its place at once. It does not pop in again.
    /// </summary>
    bool replacesPanel;

    /// <summary>Whether the loading panel is shown until this dialog is ready.</summary>
    bool holdsLoading;

    [LuaHidden]
    public LuaUICtrl(string name)
    {
        uiName = name;
        uiCtrlCls = TemplatePath.Last(name + "Ctrl");
        using var settings = LuaManager.Instance?.CallFunR1<LuaTableRef>(uiCtrlCls + ".GetConfig");
        if (settings == null)
            return;
        try
        {
            cfg.Update(settings);
        }
        catch (InvalidCastException e)
        {
            LoggerHelper.Error($"{uiCtrlCls}.GetConfig: {e.Message}", true);
        }
    }

    public UIBase? window => luaWin;
    public ShowDialogData? showData => data;
    public UICtrlConfig config => cfg;

    public string? GetDilogName() => uiName;

    [LuaHidden]
    public Action<IUIController>? OnHideCallback
    {
        set => onHideCallback = value;
    }

    [LuaHidden]
    public bool isClosing => fade != null;

    public int orderLayer
    {
        get;
        set
        {
            field = value;
            if (gt != null)
                gt.cas?.SortAt(value - 1);
        }
    }

    public void Show(ShowDialogData data, int layer, bool updata, bool existloading)
    {
        this.data = data;
        isimmediate = false;
        holdsLoading = data.showCommonLoading;
        if (data.showCommonLoading && !existloading)
            Messenger.Broadcast(UIEventType.SHOW_DIALOG, WindowName.DUP_LOADING, new ShowDialogData { data = 1 });
        replacesPanel = isClosing;
        if (updata && !isClosing && luaWin is { IsOpen: true, loading: false })
        {
            luaWin.LayerOrder = layer;
            luaWin.OnLoaded(true);
            return;
        }
        try
        {
            if (LuaManager.Instance?.CallFunR1<bool>(uiCtrlCls + ".CanOpen") != true)
            {
                TellOfMissingClass();
                EndLoading(); // also while the dialog still fades out
                return;
            }
            if (isClosing)
            {
                StopFade();
                luaWin!.DestroyPanel();
                UIBase.CloseParts(); // now, since a part may open this dialog again
            }
            ShowWindow(layer);
        }
        finally
        {
            if (luaWin is not { IsOpen: true })
                EndLoading();
        }
    }

    public void Hide() => Close(false);

    public void ImmediateHide() => Close(true);

    public void DestroyHide()
    {
        isimmediate = true;
        luaWin?.DestroyHide();
    }

    public void OnFocus()
    {
        if (luaWin == null || !isBlur)
            return;
        isBlur = false;
        luaWin.OnFocus();
    }

    public void OnBlur()
    {
        if (luaWin == null || isBlur)
            return;
        isBlur = true;
        luaWin.OnBlur();
    }

    public void onDisplay(bool isShow) => HideNoDestry(isShow);

    public void HideNoDestry(bool isShow)
    {
        if (isClosing) // the fade of a hidden panel would never end
        {
            EndClose();
            if (!isShow)
                CallScript("DisplayPanel");
            return;
        }
        if (luaWin is { IsOpen: true })
        {
            luaWin.DisplayPanel(isShow);
            if (!isShow)
                CallScript("DisplayPanel");
        }
        UpdateBackdrop();
        gt?.GameObject.SetActive(isShow);
    }

    public void Cloaking(bool isCloaking) => luaWin?.DisplayPanel(!isCloaking);

    /// <summary>
    /// Reports a dialog whose script does not define its class: an emptied script loads without a fault. A class that refuses to open is no
    /// fault.
    /// </summary>
    void TellOfMissingClass()
    {
        if (LuaManager.Instance is not { } scripts)
            return;
        object? found = scripts.GetObject(uiCtrlCls);
        (found as IDisposable)?.Dispose();
        if (found != null)
            return;
        LoggerHelper.Error($"the script of dialog {uiName} does not define {uiCtrlCls}");
        PanelFailure.Tell(uiName);
    }

    void ShowWindow(int layer)
    {
        luaWin ??= CreateWindow();
        if (!luaWin.Show(layer, cfg.isSyncLoad || replacesPanel))
            throw new InvalidOperationException("show lua win error");
    }

    LuaUIBase CreateWindow()
    {
        string name = uiName.LastIndexOf('.') is > 0 and var dot ? uiName[(dot + 1)..] : uiName;
        string template = uiName;
        if (LuaUtil.CallMethod(uiCtrlCls, "GetPanelName") is { Length: 2 } names)
        {
            name = names[0] as string ?? "";
            template = names[1] as string ?? "";
        }
        return new LuaUIBase(name, template)
        {
            delayDestroy = cfg.delayDestroyTm > 0,
            isAddTopRoot = cfg.isAddTopRoot,
            IsCloseDel = cfg.IsCloseDel,
            OnReady = OnReady,
            OnHideCallback = OnHide,
            OnFailed = ImmediateHide,
            AgainShow = () => CallScript("AgainShow", data?.data),
            DelayHide = () => CallScript("DelayHide"),
        };
    }

    void OnReady(bool update)
    {
        CallOnCreate();
        data?.loadCallback?.Invoke();
        if (luaWin is { IsOpen: true } && !isClosing) // the script may have closed it again
        {
            if (data is { ShowCommonEffect: true })
                ShowEffects(update || replacesPanel);
            if (cfg.fullscreen)
                Messenger.Broadcast(UIEventType.HIDE_CUR_SCEEN);
        }
        EndLoading();
    }

    void EndLoading()
    {
        if (!holdsLoading)
            return;
        holdsLoading = false;
        LuaManager.Instance?.CallFunVoid("LoadingPanel.onHideLoading", uiName);
    }

    /// <summary>Calls the script's "OnCreate", timed by the scripts' own profiler when they have one.</summary>
    void CallOnCreate()
    {
        using var timeStart = LuaManager.Instance?.luaState?.Function("CustomLuaProfiler.TimeStart");
        using var timing = timeStart.Answer("custom_Type", uiCtrlCls + ".OnCreate")?[0] as LuaTableRef;
        CallScript("OnCreate", data?.data);
        if (timing != null)
            LuaManager.Instance?.CallFunVoid("CustomLuaProfiler.TimeEnd", timing);
    }

    void CallScript(string function) => LuaManager.Instance?.CallFunVoid(uiCtrlCls + "." + function);

    void CallScript(string function, object? argument) => LuaManager.Instance?.CallFunVoid(uiCtrlCls + "." + function, [argument]);
}
