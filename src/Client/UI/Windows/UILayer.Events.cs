/*
 * Connects the dialog stack to the rest of the client. The constructor subscribes the handlers,
 * partly through AddQueries, AddScreenEvents and AddReports, and starts two timers that look for
 * closed dialogs to destroy and for lost panels. Several handlers only pass a request on as a
 * further event, such as the SHOW_DIALOG that UIController answers. Error lines gather in a static
 * queue, which OnReportProblem sends together with login and device data.
 */
using System.Globalization;
using System.Net;
using System.Text;
using Common;
using kq.evt;
using kq.util;

public sealed partial class UILayer
{
    const int LOG_LINES = 10_000;

    /// <summary>The latest error lines, for the player's problem reports. Any thread may add a line.</summary>
    static readonly Queue<string> log = [];
    readonly Camera? mainCamera;
    readonly HeroStrolls strolls = new();
    /// <summary>
    /// Picture for the problem report, set by SEND_ERRORDATA. It is kept after a report; while it
    /// is empty, the img field is sent empty.
    /// </summary>
    byte[] imgBytes = [];

    [Inject, LuaHidden]
    public IDataRepository dataRepo { get; set; }

    /// <summary>The main camera's controller; null until the login screen is first shown.</summary>
    public CameraCtrl? cameraCtrl { get; set; }
    public static string? curSceneType { get; set; }

    [LuaHidden]
    public UILayer()
    {
        Messenger.AddListener<string>(
            ClientEventType.MASK_SETUILAYER,
            text => SetUILayer = Convert.ToInt32(text, CultureInfo.InvariantCulture)
        );
        Messenger.AddListener<string>(UIEventType.SHOW_WAIT_AD_QUEUE, OnShowWaitQueue);
        Messenger.AddListener<bool, string>(UIEventType.SHOW_NEXT_CAPTEXTURE, (_, name) => ShowOtherCapTexture(name));
        Messenger.AddListener(UIEventType.SWITCH_SCENE, OnSwitchScene);
        Messenger.AddListener(UIEventType.HIDE_OTHER_MAINUI, HideOtherDialogs);
        Messenger.AddListener<int, int>(SceneEventType.REMOVE_MOVE_HERO, strolls.Free);
        AddQueries();
        AddScreenEvents();
        AddReports();
        // With a delayDestroyTm of 5, a dialog closed at 100.3 s falls due at 105.3 and goes at
        // the first check from then on.
        TimerManager2.AddTimer(1000, 1000, CheckDelPanel);
        TimerManager2.AddTimer(1000, 1000, CloseLostDialogs);
        mainCamera = Camera.Main;
    }

    public void ResetCamera(float posX, float posY, float posZ, float rotateX, float rotateY) => cameraCtrl?.RevertMainScene();

    /// <inheritdoc cref="HeroStrolls.Start"/>
    public bool StartStroll(Transform stage, int[] heroIds, Action<GameObject>? started = null) => strolls.Start(stage, heroIds, started);

    void AddScreenEvents()
    {
        Messenger.AddListener(UILayerEvent.SHOW_LOGIN, OnShowLogin);
        Messenger.AddListener(UILayerEvent.SHOW_MAIN_UI, OnShowMainUI);
        Messenger.AddListener(UILayerEvent.SHOW_CREATEROLE, OnCreateRole);
        Messenger.AddListener<bool>(UIEventType.SWITCH_ACCOUT, OnSwitchAccount);
        Messenger.AddListener(UIEventType.SHOW_CAMERA, () => mainCamera?.GameObject.SetActive(true));
        Messenger.AddListener(UIEventType.LOAD_MAIN_SCENE_END, OnLoadMainSceneEnd);
        Messenger.AddListener<string>(SceneEventType.SCENE_CHANGE_NOTICE, type => curSceneType = type);
        Messenger.AddListener(BattleEventType.BATTLE_ROLES_LOAD_OVER, () => Messenger.Broadcast(SceneEventType.INIT_END));
        // Switching off sets the volume to 0 but leaves the saved setting alone, so switching on
        // brings the player's level back.
        Messenger.AddListener<bool>(
            UIEventType.MUSICK_OPEN,
            on => AudioManager.Instance().SetMusicVolume(on ? Prefs.GetInt("systemMusic") : 0)
        );
        Messenger.AddListener<bool>(
            UIEventType.SYSTEM_VOLUME,
            on => AudioManager.Instance().SetSoundVolume(on ? Prefs.GetInt("systemVolume") : 0)
        );
        Messenger.AddListener(UIEventType.SHOW_BATTLE_MAIN_UI_EFFECT, () => BattlePanels().ForEach(ui => ui.OnFocus()));
        // The name is ignored here: hiding any dialog blurs the battle main panels, while
        // UIController hides the named script dialog on the same event.
        Messenger.AddListener<string>(UIEventType.NO_DISPLAY_DIALOG, _ => BattlePanels().ForEach(ui => ui.OnBlur()));
    }

    /// <summary>
    /// FindAll returns a new list, so a panel may change the stack during ForEach without breaking
    /// the loop.
    /// </summary>
    List<IUIController> BattlePanels() => uiStack.FindAll(ui => ui.GetDilogName() == WindowName.BATTLE_MAIN_PANEL);

    void OnShowLogin()
    {
        // Kept once found; if the camera or the component is missing, the next request for the
        // login screen tries again.
        if (cameraCtrl == null)
            cameraCtrl = mainCamera?.GetComponent<CameraCtrl>();
        Messenger.Broadcast(UIEventType.SHOW_DIALOG, WindowName.LOGIN, new ShowDialogData());
    }

    static void OnShowMainUI()
    {
        LoggerHelper.Debug($"showtest show mainui");
        Messenger.Broadcast(UIEventType.HIDE_LUA_DIALOG, "denglujiemian/HealthyBulletin");
    }

    /// <summary>Asks the server to create a character with a random name.</summary>
    static void OnCreateRole()
    {
        string name =
            Part(ConfigAsset.Instance.GetAll<Name1Config>(), row => row.name)
            + Part(ConfigAsset.Instance.GetAll<Name2Config>(), row => row.name);
        Messenger.Broadcast<BaseCmd>(
            ServerEventType.SEND_CMD,
            new stCreateSelectUserCmd
            {
                charType = 1,
                sex = 1,
                strUserName = name,
                face = (uint)ConstantsConfigUtil.GetIntVal(176),
            }
        );

        // Takes a random row's text without its white space, so "Li Wei" gives "LiWei"; an empty
        // table adds nothing. With 3 rows the index must be 0 to 2, so Range has to leave out its
        // upper bound.
        static string Part<T>(List<T> rows, Func<T, string> text) =>
            rows.Count == 0 ? "" : string.Concat(text(rows[Rng.Range(0, rows.Count)]).Where(c => !char.IsWhiteSpace(c)));
    }

    /// <summary>
    /// With logout set and an SDK login present, this only starts the SDK logout and returns.
    /// Otherwise it asks for the restart itself, after the camera is switched on and the socket is
    /// told to close.
    /// </summary>
    static void OnSwitchAccount(bool logout)
    {
        var sdk = SDKFactory.getInterface;
        if (logout && sdk.IsLogined())
        {
            sdk.Logout(0);
            LoggerHelper.Debug($"sdk logout...");
            return;
        }
        LoggerHelper.Debug($"restart game...");
        Messenger.Broadcast(UIEventType.SHOW_CAMERA);
        Messenger.Broadcast(NetEventType.TP_CLOSE_SOCKET);
        Messenger.Broadcast(UIEventType.RESTART_GAME);
    }

    /// <summary>Completes the camera's flight into the main city, once the scene has loaded.</summary>
    void OnLoadMainSceneEnd()
    {
        if (mainCamera == null || mainCamera.GetComponent<CameraEffect>() is not { initEnd: true })
            return;
        mainCamera.Background = Color.Black;
        mainCamera.Enabled = true;
        if (cameraCtrl != null)
            cameraCtrl.dragable = false;
        // Taken from the camera itself, because cameraCtrl is still null if the login screen was
        // never shown.
        mainCamera.GetComponent<CameraCtrl>()?.CameraAnimCallback();
    }

    void AddReports()
    {
        lock (log)
            log.Clear();
        // The handler is static and can outlast this object, so removing it first keeps a second
        // layer from recording each error twice.
        LoggerHelper.OnLog -= KeepError;
        LoggerHelper.OnLog += KeepError;
        Messenger.AddListener<string>(UIEventType.SUGGEST_QUERIES, OnSuggest);
        Messenger.AddListener<byte[]>(UIEventType.SEND_ERRORDATA, bytes => imgBytes = bytes);
        Messenger.AddListener<string>(UIEventType.SEND_ERRORBTNCLICK, OnReportProblem);
    }

    static void KeepError(string line, LogLevel level)
    {
        if (level is not (LogLevel.ERROR or LogLevel.EXCEPT))
            return;
        lock (log)
        {
            // Each call adds one line under the lock, so the count cannot pass LOG_LINES and a
            // test for equality is enough.
            if (log.Count == LOG_LINES)
                log.Dequeue();
            log.Enqueue(line);
        }
    }

    static void OnSuggest(string data)
    {
        string url = GameConfig.srvListUrl + "/suggest.php?+" + data;
        // The request runs on a pool thread, so the caller does not wait for the web server.
        Task.Run(() => LoggerHelper.PostWebRequest(url, data, Encoding.UTF8));
    }

    void OnReportProblem(string content)
    {
        var text = new StringBuilder(content)
            .Append(",phone_type:")
            .Append(Device.Model)
            .Append(",phone_version:")
            .Append(Device.OperatingSystem)
            .Append("@@@@@");
        // The lock keeps KeepError on another thread from changing the queue during the loop,
        // which would throw. Reversing puts the newest error first.
        lock (log)
            foreach (string line in log.Reverse())
                text.Append(line).Append('\n');
        var login = dataRepo.paramConfig;
        LoggerHelper.reportErrorAndImgData(
            "openid="
                + Encode(SDKFactory.getInterface.biUid + "-" + login.uid)
                + "&serverId="
                + Encode(login.zone)
                + "&content="
                + Encode(text.ToString())
                + "&pn="
                + Encode(Device.PackageId)
                + "&img="
                + Encode(Convert.ToBase64String(imgBytes))
        );
        MessageBox.ShowLableTips("已提交");

        // Escapes characters that would split or alter the form: Base64 text such as "a+b="
        // becomes "a%2Bb%3D". A null becomes an empty value.
        static string Encode(string? value) => WebUtility.UrlEncode(value) ?? "";
    }
}
