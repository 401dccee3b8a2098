/*
 * Turns interface events into calls on the dialog layer and on single controllers. The constructor
 * subscribes the handlers. A show request first asks the layer for a dialog of that name on its
 * stack, and otherwise takes a cached controller or creates one, from a script or a host class as
 * InitConfig._useLuaUI says. Hiding finds controllers through the same name conversions as
 * creation, so both must change together. Login and guide events write shared settings instead.
 */
using Common;
using kq.game.service;

/// <summary>Opens and closes dialogs by name; every request comes as an event. Each dialog keeps one controller.</summary>
public sealed class UIController
{
    /// <summary>
    /// Keyed by the class name from HostClassOf, while allLuaCtrls uses the script path from
    /// FileOf. Entries are not removed, so a reopened dialog gets its old controller back.
    /// </summary>
    readonly Dictionary<string, IUIController> allCtrls = [];
    readonly Dictionary<string, LuaUICtrl> allLuaCtrls = [];

    [Inject]
    public IDataRepository _dataRepo { get; set; }

    [Inject]
    public Context binder { get; set; }

    [Inject]
    public LoginHandler loginHandler { get; set; }

    [Inject]
    public IUILayer uiLayer { get; set; }

    /// <summary>
    /// The handlers read the injected members only when an event fires, because injection cannot
    /// have filled them while the constructor runs.
    /// </summary>
    public UIController()
    {
        Messenger.AddListener<string, ShowDialogData?>(UIEventType.SHOW_DIALOG, OnShowDialog);
        Messenger.AddListener<string>(UIEventType.HIDE_LUA_DIALOG, name => Hide(FindLua(name)));
        Messenger.AddListener<string>(UIEventType.HIDE_DIALOG, name => Hide(allCtrls.GetValueOrDefault(HostClassOf(name))));
        Messenger.AddListener(UIEventType.HIDE_ALL_DIALOGS, () => uiLayer!.HideAllDialogs(false));
        Messenger.AddListener(UIEventType.FORCE_HIDE_ALL_DIALOGS, () => uiLayer!.HideAllDialogs(true));
        Messenger.AddListener<bool>(UIEventType.HIDE_ALL_UI_NO_DESTROY, isShow => uiLayer!.HideAllDialogsNoDestroy(isShow));
        Messenger.AddListener<string>(UIEventType.NO_DISPLAY_DIALOG, name => FindLua(name)?.onDisplay(false));
        Messenger.AddListener<string>(UIEventType.YES_DISPLAY_DIALOG, name => FindLua(name)?.onDisplay(true));
        Messenger.AddListener<LuaTableRef>(UIEventType.START_LOGIN, OnStartLogin);
        Messenger.AddListener<bool>(UIEventType.SET_XINSHOU_STATUS, OnGuide);
        Messenger.AddListener<bool>(UIEventType.SET_XINSHOUSOFT_STATUS, OnSoftGuide);
        Messenger.AddListener(UIEventType.SET_CURSOFTGUIDINGTIME, () => GameConfig.curFrameCountWhenGuidingSoftUI = Time.FrameCount);
        Messenger.AddListener(ClientEventType.RECORD_GUIDE, OnRecordGuide);
    }

    void OnShowDialog(string name, ShowDialogData? data)
    {
        LoggerHelper.Debug($"+++++++++++++++++++ onShowDialog :{name}");
        if ((uiLayer.getUICtrl(name) ?? CreateCtrl(name)) is { } ctrl)
            uiLayer.ShowDialog(ctrl, data);
    }

    void Hide(IUIController? ctrl)
    {
        if (ctrl != null)
            uiLayer.HideDialog(ctrl);
    }

    IUIController? CreateCtrl(string name) => InitConfig._useLuaUI ? CreateLua(name) : CreateHost(name);

    LuaUICtrl? CreateLua(string name)
    {
        string file = FileOf(name);
        try
        {
            // Runs before the cache lookup, so also for a controller that exists already. If the
            // script raises LuaException, the null returned below makes OnShowDialog open nothing.
            LuaManager.Instance?.PrepareFile(file);
        }
        catch (LuaException e)
        {
            LuaManager.LogFailure(e);
            PanelFailure.Tell(name);
            return null;
        }
        if (!allLuaCtrls.TryGetValue(file, out var ctrl))
            allLuaCtrls[file] = ctrl = new LuaUICtrl(name);
        return ctrl;
    }

    IUIController? CreateHost(string name)
    {
        string cls = HostClassOf(name);
        if (allCtrls.TryGetValue(cls, out var ctrl))
            return ctrl;
        if (ComponentRegistry.Find(cls)?.Create?.Invoke() is not IUIController created)
        {
            LoggerHelper.Warning("dialog name not found:" + cls);
            return null;
        }
        // The controller enters the cache only after injection, so one whose injection throws is
        // not handed out later.
        binder.InjectInto(created);
        return allCtrls[cls] = created;
    }

    /// <summary>
    /// For example, bag/Bag becomes kq.ui.ctrl.bag.BagCtrl, while a name that contains "kq." gets
    /// no prefix.
    /// </summary>
    static string HostClassOf(string name) => (name.Contains("kq.") ? name : "kq.ui.ctrl." + name).Replace('/', '.') + "Ctrl";

    LuaUICtrl? FindLua(string name) => allLuaCtrls.GetValueOrDefault(FileOf(name));

    /// <summary>
    /// Dots and slashes count as equal: shop.Main and shop/Main both give ctrl/shop/MainCtrl, hence
    /// one controller.
    /// </summary>
    static string FileOf(string name) => "ctrl/" + name.Replace('.', '/') + "Ctrl";

    void OnStartLogin(LuaTableRef login)
    {
        // The shared parameters are filled before loginHandler starts; a missing text value
        // becomes an empty string.
        var param = _dataRepo.paramConfig;
        param.uid = login.Get<string>("str") ?? "";
        param.zone = login.Get<string>("zid") ?? "";
        param.server = login.Get<string>("ip") ?? "";
        param.port = LuaUtil.Int(login.Get("port"));
        param.password = BuildSettings.LoginPassword;
        ReportBIToolsUtil.zone = param.zone;
        loginHandler.start();
    }

    void OnGuide(bool on)
    {
        _dataRepo.SetData((int)DataRepoKey.XINSHOU_STATUS, on);
        GameConfig.isGuideding = on;
        LoggerHelper.Debug($"ifXinshou {on}");
    }

    void OnSoftGuide(bool on)
    {
        _dataRepo.SetData((int)DataRepoKey.XINSHOUSOFT_STATUS, on);
        GameConfig.isGuideingSoft = on;
        // Reset on switching off as well as on; SET_CURSOFTGUIDINGTIME records the current frame
        // separately.
        GameConfig.curFrameCountWhenGuidingSoftUI = 0;
    }

    /// <summary>Enables the developers' recorder, which waits on the interface's root.</summary>
    static void OnRecordGuide()
    {
        if (GameObject.Find("Root")?.GetComponent("AutoTest") is Component recorder)
            recorder.Enabled = true;
    }
}
