using kq.util;

/// <summary>
/// The client's entry, on an object of the first scene. It waits for the publisher's services, makes the application root, and stays
/// for the whole run: on "restart.game" it tears the client down and starts it anew.
/// </summary>
[Authored]
public partial class Loader : Component
{
    public Text errorcode;

    bool sdkInited;
    bool restarting;

    protected override void OnStart()
    {
        try
        {
            Log.Info("strImei " + ReportBIToolsUtil.UDID.Length);
            ChannelConstant.sourcePlatform = "other";
            GameObject.DontDestroyOnLoad(GameObject);
            MessageBox.initErrorCode(errorcode);
            Listen();
            Messenger.AddListener<string>(SDKEventType.INIT_READY_BI_CHANNEL, OnSdkInitReadyBiChannel);
            Messenger.AddListener(SDKEventType.INIT_READY, OnSdkInitReady);
            SDKFactory.getInterface.Init();
        }
        catch (Exception e)
        {
            LoggerHelper.Error("error:" + e);
            GameWindow.EndWithMessage("启动失败：" + e.Message); // nothing else would ever come
        }
    }

    protected override bool OnQuitRequest() => WindowsStyle.WantsToQuit();

    // messages of the host
    [Callable]
    public void open_photo_callBack(string name) => StartTask(LoadPhoto(name, UIEventType.OPEN_PHOTO_BACK));

    [Callable]
    public void photoOk(string name) => StartTask(LoadPhoto(name, UIEventType.LOAD_HANDICON_OK));

    [Callable]
    public void locationOK(string text)
    {
        MessageBox.ShowLableTips(text);
        Messenger.Broadcast(UIEventType.SET_LOCALPOSITION, text);
    }

    void Listen() => Messenger.AddListener(UIEventType.RESTART_GAME, OnRestart);

    /// <summary>Starts the game, once: the publisher's services may report twice that they are ready.</summary>
    void OnSdkInitReady()
    {
        if (sdkInited)
            return;
        sdkInited = true;
        StartGame();
    }

    static void OnSdkInitReadyBiChannel(string json)
    {
        if (CustomConfig.Decode(json)?["biChannel"] is not { } channel)
            return;
        ChannelConstant.downloadfrom = channel.ToString();
        LoggerHelper.Debug($"download_from:{ChannelConstant.downloadfrom}");
    }

    static void StartGame()
    {
        Log.Info("start game");
        var root = new GameObject("gameroot");
        SceneUtil.AddToNoDestroy(root);
        root.AddComponent<BuildOfflineManager>();
        root.AddComponent<UIAnimateManager>();
        root.AddComponent<ProjectRoot>();
        root.AddComponent<ReceiveOCMsg>();
        root.AddComponent<ActivityTextureLoader>();
        root.AddComponent<HandIconLoader>();
    }

    void OnRestart()
    {
        if (!restarting)
            StartTask(DoRestart());
    }

    IEnumerator DoRestart()
    {
        restarting = true;
        try
        {
            yield return null;
            Clean();
            yield return null;
            yield return Scenes.LoadAsync("maindummy");
            Log.Info("load scene end");
            GC.Collect();
        }
        finally
        {
            restarting = false;
        }
        StartGame();
    }

    /// <summary>Ends the run. The reset drops every subscription, so the objects that stay subscribe again.</summary>
    void Clean()
    {
        Log.Info("begin clean");
        ClientState.Reset();
        Scenes.Clear(); // else the old scene would run on until the empty one has loaded, without the services that it calls
        Listen();
        foreach (var survivor in Scenes.Roots)
            survivor.BroadcastMessage("OnRestart");
    }

    /// <summary>Loads a photo and broadcasts it. The name comes from outside, so it may only name a file of the photo folder.</summary>
    static IEnumerator LoadPhoto(string name, string answer)
    {
        string file = Folders.Persistent + "/headIcon/" + Folders.CleanName(name);
        var photo = Http.Get(FileUtilNew.FileAddress(file), ownAddress: true);
        yield return photo;
        Texture? picture = photo.Error == null ? photo.Result!.Picture : null;
        if (picture == null)
            LoggerHelper.Error("loadTexureBack texture null");
        Messenger.Broadcast(answer, picture);
    }
}
