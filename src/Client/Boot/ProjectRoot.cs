using Common;
using kq.config;
using kq.res;
using kq.util;
using SQLiteWrapper;

/// <summary>
/// The application root, on the object "gameroot". Leads from the first frame to the login screen, updates effects and audio in every
/// frame, and shuts everything down in order. A restart makes a new root.
/// </summary>
public partial class ProjectRoot : Component
{
    const int ABSENCE = 600;

    CameraCtrl? cameraCtrl;
    ServerHandler? serverHandler;
    LoginHandler? loginHandler;
    AudioManager? manager;
    MyContext? context;
    GameObject? versionCheck;

    /// <summary>The Unix time at which the logged-in player left the window; 0 while the player is present.</summary>
    uint leaveTime;

    public override int UpdateOrder => FrameOrder.Root;

    protected override void OnCreated()
    {
        if (Camera.Main is { } camera)
            cameraCtrl = camera.GetComponent<CameraCtrl>();
        ReportBIToolsUtil.StartPostReportData();
    }

    protected override void OnStart()
    {
        failure = new StartFailure();
        failure.Guard("无法读取设置", StartServices);
    }

    void StartServices()
    {
        SQLiteBase.sqliteInterface ??= new SqliteInterface();
        UpwardCalls.Connect();
        LoggerHelper.StartPostError();
        LoggerHelper.StartPostReportData();
        Messenger.AddListener<string>(ClientEventType.LOAD_CUSTOM_CONFIG, LoadCustomConfig);
        LoadParam();
        DeveloperSwitch.Read();
        ReportBIToolsUtil.onReportBiStartCounter("open_app", "", "");
        GameObject.AddComponent<AssetLoader2>();
        GameObject.AddComponent<BattleSceneLoader>();
        ReplaceTimers();
        ShowVersionCheck();
    }

    protected override void OnUpdate()
    {
        WatchManifests();
        EffectManager.GetInst().Update();
        manager?.Update();
        if (Input.KeyDown(Key.F5))
            SendError();
    }

    protected override void OnAppFocus(bool focused)
    {
        LoggerHelper.Debug($"OnApplicationFocus:{focused}");
        bool ignored = IsAbsenceIgnored();
        LuaManager.Instance?.CallFunVoid("UIController.setApplicationFocus", focused);
        LuaUtil.OnApplicationFocus(focused);
        long left = leaveTime;
        leaveTime = focused || ignored ? 0 : GetUnixTime();
        // a clock that was set back meanwhile gives a negative absence
        if (focused && left != 0 && GetUnixTime() - left > ABSENCE)
            Reconnect();
    }

    /// <summary>
    /// Makes the connection anew, but only one that is wanted: after a kick-out, a refusal or a request to close, a login would throw out
    /// whoever plays the account now.
    /// </summary>
    void Reconnect()
    {
        // two requests: the first one may meet a connection that only looks alive
        for (int request = 0; request < 2 && serverHandler is { WantsConnection: true }; request++)
            Messenger.Broadcast(ServerEventType.DO_RECONNECT);
    }

    protected override void OnAppPause(bool paused) => Messenger.Broadcast(ClientEventType.APP_PAUSE_OR_OPEN, paused);

    // The engine destroys nothing at the program's end, but the scripts must write their last records and the connection must close.
    protected override void OnQuit() => DestroyImmediate(this);

    protected override void OnDestroyed()
    {
        context = null;
        failure?.Dispose();
        serverHandler?.Dispose();
        LoggerHelper.Dispose();
        if (LuaManager.Instance is { } scripts)
        {
            scripts.CallFunVoid("CustomLuaProfiler.CreateLog");
            scripts.CallFunVoid("ConfigAsset.Destory");
            if (GameConfig.isOpenAllClickRecord)
                scripts.CallFunVoid("RecordPlayerAction.WriteData");
            LoggerHelper.Debug("#close configasset lua db...");
        }
        ConfigAsset.Instance.Dispose();
        LoggerHelper.Debug("#close configasset c# db...");
        SDKFactory.getInterface.exit();
    }

    /// <summary>
    /// Returns whether a loss of focus does not count as absence: while the player picks a photo or pays, and before the login.
    /// </summary>
    bool IsAbsenceIgnored() => LuaUtil.getPhoto || SDKFactory.getInterface.IsSdkPause() == 1 || loginHandler is not { IsLogined: true };

    static uint GetUnixTime() => (uint)TimerClock.UtcNow.ToUnixTimeSeconds();

    void ReplaceTimers()
    {
        Replace<Timer1Runner>();
        Replace<Timer2Runner>();
    }

    T Replace<T>()
        where T : Component, new()
    {
        Destroy(GetComponent<T>());
        return GameObject.AddComponent<T>();
    }

    void SendError() => StartTask(nameof(GetCaptureSendError));

    /// <summary>Takes a screenshot for the next problem report.</summary>
    [Callable]
    public IEnumerator GetCaptureSendError()
    {
        yield return Wait.EndOfFrame;
        Messenger.Broadcast(UIEventType.SEND_ERRORDATA, ScreenEffects.CaptureJpeg());
        LuaManager.Instance?.CallFunction("DebugRoot.OncheckF5Send");
    }
}
