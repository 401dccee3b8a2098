using Common;
using kq.anim;
using kq.config;
using kq.game.service;
using kq.res;
using kq.util;
using kq.view;
using SQLiteWrapper;

/// <summary>
/// The steps from the update screen to the login. The update screen hands over to one task, <see cref="Init"/>, which goes from the services
/// to the login screen and waits on its way for the manifests of both bundle roots.
/// </summary>
public partial class ProjectRoot
{
    static readonly string[] survivors = ["UIRoot", "BloodRoot", "EventSystem", "UIEffect", "CameraUI", "CameraEffect"];

    /// <summary>The bundle roots whose manifests were announced since the update.</summary>
    readonly HashSet<string> manifests = [];

    /// <summary>Reports a failed start to the player; null once the login is shown.</summary>
    StartFailure? failure;

    /// <summary>
    /// Reports a manifest that cannot be read. Before the update only the interface's manifest is needed: the update may still bring the
    /// other one.
    /// </summary>
    void WatchManifests()
    {
        if (failure == null || AssetLoader2.Instance is not { } assets)
            return;
        if (assets.uiLoader!.ManifestFailed)
            failure.Report("无法读取资源清单 " + AssetLoader2.kUIPath);
        else if (context != null && assets.resLoader!.ManifestFailed)
            failure.Report("无法读取资源清单 " + AssetLoader2.kResPath);
    }

    const string VERSION_CHECK = "prefab/denglujiemian/versioncheck.vaskel";

    /// <summary>
    /// Shows the update screen, in the game's own font: players' computers need not have one with Chinese characters.
    /// </summary>
    void ShowVersionCheck() => AssetLoader2.Instance!.LoadUIAsync("font/ttf/tsyt.vaskel", "tsyt", typeof(Font), OnFontLoaded);

    void OnFontLoaded(EngineObject? font, object?[]? param)
    {
        if (font is Font own && own != null)
            Font.Default = own;
        failure!.ForgetErrors(); // without the bundle the system's font serves
        LoadVersionCheck();
    }

    void LoadVersionCheck()
    {
        ReportBIToolsUtil.onReportBiStartCounter("load_versioncheck", "", "");
        LoggerHelper.Debug("begin to load versioncheck");
        AssetLoader2.Instance!.LoadUIAsync(VERSION_CHECK, "versioncheck", typeof(GameObject), OnLoadVersionCheck);
    }

    void OnLoadVersionCheck(EngineObject? template, object?[]? param)
    {
        LoggerHelper.Debug($"versioncheck loaded:{template}");
        var panel = template as GameObject;
        bool canUpdate = panel != null && panel.GetComponent<ResUpdate>() != null;
        // only this screen can bring a better one, so a downloaded one with any fault gives way to the packaged one
        if ((!canUpdate || failure!.SawError) && AssetLoader2.Instance!.uiLoader!.GiveUpStored(VERSION_CHECK))
        {
            LoadVersionCheck();
            return;
        }
        if (!canUpdate)
        {
            LoggerHelper.Error("versionchek file is not found");
            failure!.Report("无法读取启动界面 versioncheck");
            return;
        }
        versionCheck = GameObject.Instantiate(panel!);
        UGUIUtil.AddToCommonRoot(versionCheck);
        versionCheck.Transform.ResetLocal();
        var update = versionCheck.GetComponent<ResUpdate>()!;
        update.OnReady = () => failure!.Guard("无法初始化", OnVerReady);
        update.OnStuck = box => failure!.Report("无法显示对话框 " + box);
        failure!.HasScreen = true;
    }

    /// <summary>Continues the start once the files are up to date.</summary>
    void OnVerReady()
    {
        failure!.ForgetErrors();
        ReportBIToolsUtil.onReportBiStartCounter("check_end", "", "");
        StartInit();
        Messenger.AddListener<string>(AssetLoader2.LOAD_MANIFEST_READY, OnManifestReady);
        AssetLoader2.Instance!.Initialize();
        ReportBIToolsUtil.onReportBiStartCounter("initover", "", "");
    }

    void StartInit()
    {
        ReportBIToolsUtil.onBIExternData("game_init", "8", "");
        context = new MyContext();
        LoggerHelper.Debug("start end");
        GameObject.DontDestroyOnLoad(GameObject);
        foreach (string name in survivors)
            Keep(name);
        UIBase.UIRoot = GameObject.Find("UIRoot")?.Transform;
        StartTask(Watched(Init(context)));
        ReportBIToolsUtil.onBIExternData("game_init_result", "9", "ok");
    }

    static void Keep(string name)
    {
        if (GameObject.Find(name) is { } root)
            GameObject.DontDestroyOnLoad(root);
    }

    IEnumerator Watched(IEnumerator steps)
    {
        var task = StartTask(steps);
        yield return task;
        if (task.Error != null)
            failure?.Report("无法初始化");
    }

    /// <summary>
    /// The start after the update. Creates the services, one step a frame, so that the update screen keeps moving; starts the scripts, which
    /// need the interface's bundles; and shows the login.
    /// </summary>
    IEnumerator Init(MyContext context)
    {
        yield return null;
        GameObject.AddComponent<AssetLoader>();
        yield return null;
        CreateControllers(context);
        yield return null;
        serverHandler = context.Get<ServerHandler>();
        yield return null;

        var login = context.Get<IDataRepository>().paramConfig;
        login.zone = "8";
        login.server = BuildSettings.LoginServer;
        login.password = BuildSettings.LoginPassword;
        login.port = 8000;
        login.sendpxr = false;
        var file = Http.Get(FileUtilNew.FileAddress(FileUtilNew.GetPersisitPath() + "/server.cfg"), ownAddress: true);
        yield return file;
        if (file.Error == null)
            login.ReadServerCfg(file.Result!.Text);
        ReplaceTimers();
        Replace<CmdRunner>().serverHandler = serverHandler;

        yield return Manifest(AssetLoader2.kUIPath);
        if (!InitLua() || !failure!.Guard("无法读取数据表 data.db", OpenTables))
            yield break;
        StartScript("ConfigAsset", "Open", FindTableDatabase());
        LoadTexts();
        PreloadUI();
        Messenger.Broadcast(UILayerEvent.PLAY_TOUCH_SCREEN_EVENT);

        if (!manifests.Contains(AssetLoader2.kResPath))
            LoggerHelper.Debug("login wait for ui ");
        yield return Manifest(AssetLoader2.kResPath);
        StartLogin();
        LoggerHelper.Warning("ProjectRoot awake end");
        cameraCtrl?.cameraEventLister();
        InitMusic(manager!);
    }

    void CreateControllers(MyContext context)
    {
        // a controller subscribes to its events when it is created, so the order counts
        context.Get<UIController>();
        context.Get<ChatController>();
        context.Get<PlayerShareController>();
        context.Get<PlayerController>();
        loginHandler = context.Get<LoginHandler>();
        Keep("poptexroot");
        var popTexts = GameObject.Find("poptexroot") is { } root
            ? root.GetComponent<PopTextPlayer>() ?? root.AddComponent<PopTextPlayer>()
            : null;
        Keep("uipoproot");
        context.Get<BattleController>().popTextPlayer = popTexts;
        manager = context.Get<AudioManager>();
    }

    /// <summary>Waits until the manifest of a bundle root is announced.</summary>
    IEnumerator Manifest(string root)
    {
        while (!manifests.Contains(root))
            yield return null;
    }

    void OnManifestReady(string name)
    {
        LoggerHelper.Debug($"manifest ready:{name}");
        bool again = !manifests.Add(name);
        if (again && name == AssetLoader2.kUIPath)
            LoadTexts(); // the bundles were read anew during play
    }

    static void LoadTexts()
    {
        if (Localization.language == "Chinese")
            Localization.Reload(); // a restart may have brought new texts
        else
            Localization.language = "Chinese";
    }

    /// <summary>
    /// Returns the path of the table database. A loose database in the writable root is a developer's own and comes first.
    /// </summary>
    static string FindTableDatabase()
    {
        string loose = FileUtilNew.GetPersisitPath() + "/data.db";
        return File.Exists(loose) ? loose : AssetLoader2.Instance!.getRealPath("data/data.db");
    }

    static void OpenTables()
    {
        string path = FindTableDatabase();
        LoggerHelper.Debug($"begin to open db:{path}");
        if (FileUtilNew.LocalPath(path) is not { } file || !File.Exists(file))
            throw new FileNotFoundException("there is no data.db");
        // the check also undoes a merge that the end of the last run interrupted
        if (SQLiteBase.IsDamaged(file))
            throw new InvalidDataException(file + " is no database");
        ConfigAsset.Instance.Open(file);
        ConfigAsset.Instance.SetCachableCfg(["SkillConfig", "SkillShowConfig", "EffectConfig"]);
    }

    /// <summary>Starts the script engine. Returns whether it runs.</summary>
    bool InitLua()
    {
        var scripts = LuaManager.Instance ?? GameObject.AddComponent<LuaManager>();
        if (!scripts.IsReady)
        {
            failure!.Report("无法启动脚本引擎 LuaJIT");
            return false;
        }
        kq.skill.CombatTime.Init();
        return true;
    }

    /// <summary>Prepares the command and dialog scripts, and the panels that are there all the time.</summary>
    void PreloadUI()
    {
        if (!StartScript("CmdHandler", "Init") || !StartScript("UIController", "Init", context!.Get<IUILayer>()))
            return;
        if (DebugShow.instance == null)
            AssetLoader2.Instance!.LoadUIAsync("prefab/debugpanel/debugroot.vaskel", "DebugRoot", typeof(GameObject), OnDebugRootLoad);
        Messenger.Broadcast(ClientEventType.START_PRELOADER);
        foreach (string panel in new[] { "duihua/GuideListener", "newplayerguide/NewPlayerGuide" })
            if (
                AssetLoader2.Instance!.LoadUI("prefab/" + panel.ToLowerInvariant() + ".vaskel", panel.Split('/')[1], typeof(GameObject)) is
                { } copy
            )
                SceneUtil.AddToNoDestroy(copy);
    }

    /// <summary>
    /// Loads a service's script and calls one of its functions. Returns whether the script could be loaded. A failure of the function is
    /// only logged: the login may still come.
    /// </summary>
    bool StartScript(string service, string function, params object?[] args)
    {
        var scripts = LuaManager.Instance!;
        if (!failure!.Guard("无法载入脚本 service/" + service, () => scripts.Require("service/" + service)))
            return false;
        scripts.CallFunVoid(service + "." + function, args);
        return true;
    }

    void StartLogin()
    {
        if (failure!.Reported)
            return;
        failure.ForgetErrors();
        Assets.UnloadUnused();
        Messenger.AddListener<string>(SDKEventType.LOGIN_SUCCESS, OnSdkLogin);
        Messenger.Broadcast(UILayerEvent.SHOW_LOGIN);
        Destroy(versionCheck);
        versionCheck = null;
        StartTask(WatchLogin());
    }

    /// <summary>
    /// Reports a login screen that does not appear. Scripts may show something else first, or take their time: only an error with no login
    /// after it is a failure.
    /// </summary>
    IEnumerator WatchLogin()
    {
        const float Patience = 2;
        var windows = context!.Get<IUILayer>();
        for (float until = Time.UnscaledNow + Patience; Time.UnscaledNow < until && !IsLoginShown(); )
            yield return null;
        while (windows.getUICtrl(WindowName.LOGIN)?.window is { loading: true })
            yield return null;
        if (!IsLoginShown() && failure!.SawError)
            failure.Report("无法显示登录界面 " + WindowName.LOGIN);
        failure!.Dispose();
        failure = null;

        // a login panel whose script could not be loaded does not work, so it does not count as shown
        bool IsLoginShown() =>
            windows.getUICtrl(WindowName.LOGIN)?.window is { visible: true } login
            && login.GetNowPanel()!.GetComponent<LuaBehaviour>() is not { tb: null };
    }

    static void OnSdkLogin(string uid) => LoggerHelper.Debug("on sdk login success....");

    void OnDebugRootLoad(EngineObject? template, object?[]? param)
    {
        var scripts = LuaManager.Instance;
        scripts?.Require("service/LuaCustomConfig");
        scripts?.CallFunVoid("LuaCustomConfig.Init");
        scripts?.Require("UpdateQueue");
        scripts?.Require("service/PlayerBIControler");
        scripts?.CallFunVoid("PlayerBIControler.Init");
        if (template is not GameObject panel || panel == null)
        {
            LoggerHelper.Error("SetDebugShow file is not found");
            return;
        }
        var copy = GameObject.Instantiate(panel);
        copy.Transform.SetParent(UGUIUtil.AddCommonRoot()?.Parent, false);
        copy.Transform.ResetLocal();
        copy.GetComponentInChildren<FirstBattleButton>(includeInactive: true)?.battles = context!.Get<BattleController>();
        if (copy.GetComponent<DebugShow>() is not { } debug)
            return;
        debug.OnClick();
        DebugShow.instance = debug;
        if (debug.btn != null)
            debug.btn.GameObject.SetActive(DeveloperSwitch.IsOn);
        if (!DeveloperSwitch.IsOn)
            return;
        GameObjectUtil.testFlag = "1";
        LuaUtil.showlog(1);
        scripts?.CallFunVoid("UIController.SetDebugShow", ReportBIToolsUtil.isDebugShow);
    }

    static void InitMusic(AudioManager manager)
    {
        manager.Init();
        manager.SetMusicVolume(GetVolume("systemMusic"));
        manager.SetSoundVolume(GetVolume("systemVolume"));

        static int GetVolume(string key)
        {
            if (!Prefs.Has(key))
                Prefs.SetInt(key, 50);
            return Prefs.GetInt(key);
        }
    }
}
