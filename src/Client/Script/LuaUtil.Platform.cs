/// <summary>Commands to the server, and requests that go on to the platform and the publisher.</summary>
public static partial class LuaUtil
{
    /// <summary>
    /// Opens a link of a notice in the browser. The address comes from a server's text, so only http and https are taken.
    /// </summary>
    public static bool OpenWebPage(string url) => IsWebAddress(url) && Device.OpenUrl(url);

    internal static bool IsWebAddress(string url) =>
        Uri.TryCreate(url, UriKind.Absolute, out var address) && address.Scheme is "http" or "https";

    /// <summary>Ends the game after this frame, with everything saved; also what the scripts' os.exit does.</summary>
    public static void QuitGame() => World.Quit();

    static bool _getPhoto;

    public static void SendCmd(BaseCmd cmd)
    {
        if (IsDebug)
            LoggerHelper.Debug("send cmd:" + cmd.cmdVal);
        Messenger.Broadcast(ServerEventType.SEND_CMD, cmd);
    }

    /// <summary>Hands a command to its processor as if the server had sent it.</summary>
    public static void ReceiveLuaMsg(BaseCmd cmd) => Messenger.Broadcast(ServerEventType.LOOPBACK_CMD, cmd);

    public static void reportBIData(string data) => LoggerHelper.reportData(data);

    // the platform
    public static int ptid() => AndroidUtil.getptid();

    public static int testin() => AndroidUtil.getTestin();

    public static int getExtendInt(string key) => AndroidUtil.getExtendInt(key);

    public static string getExtendStr(string key) => AndroidUtil.getExtendStr(key);

    public static string GetDownLoadPath() => AndroidUtil.GetDownLoadPath();

    public static bool TakeCameraPermissions() => AndroidUtil.TakeCameraPermissions();

    public static bool TakeWriteExternalStoragePermissions() => AndroidUtil.TakeWriteExternalStoragePermissions();

    public static void GetLoaction() => AndroidUtil.getlocation();

    public static bool isNotchScreen() => AndroidUtil.isNotchScreen();

    public static void StartScreenRecord(string filename) => AndroidUtil.StartScreenRecord(filename);

    public static void StopScreenRecord() => AndroidUtil.StopScreenRecord();

    public static string GetScreenRecordFilePath() => AndroidUtil.GetScreenRecordFilePath();

    public static void Logcat(string tag, string log) => AndroidUtil.Logcat(tag, log);

    /// <summary>True from a photo request until the player is back: that time does not count as away.</summary>
    public static bool getPhoto => _getPhoto;

    public static void GetPhotoAndCamera()
    {
        _getPhoto = true;
        AndroidUtil.OpenCamera();
    }

    public static void GetPhotoAndFolder()
    {
        _getPhoto = true;
        AndroidUtil.TakePhoto_getPhoto();
    }

    public static void GetPhotoOpenPhoto()
    {
        _getPhoto = true;
        AndroidUtil.OpenPhoto();
    }

    /// <summary>Opens the system's file dialog for a photo, on any platform. The picture comes with "OPEN_PHOTO_BACK".</summary>
    public static void GetPhotoAndFolder_Windows()
    {
        _getPhoto = true;
        DesktopHost.ChoosePhoto();
    }

    public static void OnApplicationFocus(bool focus)
    {
        if (focus)
            _getPhoto = false;
    }

    // the publisher
    public static string getExtendInfo(string key) => SDKFactory.getInterface?.getExtendInfo(key) ?? "";

    public static string getgtid() => SDKFactory.getInterface?.getgtid() ?? "";

    public static int GetGTLoginStatus() => SDKFactory.getInterface?.GetGTLoginStatus() ?? 0;

    public static int GetGTLoginErrorCode() => SDKFactory.getInterface?.GetGTLoginErrorCode() ?? 0;

    public static string GetGTLoginError() => SDKFactory.getInterface?.GetGTLoginError() ?? "";

    public static void CopyLabelText(string text) => SDKFactory.getInterface?.CopyLabelText(text);

    public static bool isNotificationEnabled() => SDKFactory.getInterface?.isNotificationEnabled() ?? false;

    public static void OpenNotificationSetting(bool force, bool cancelFlag, bool noOpenBtn) =>
        SDKFactory.getInterface?.OpenNotificationSetting(force, cancelFlag, noOpenBtn);

    public static void DoPlatformGameWeb(string title, int width, int height, string context) =>
        SDKFactory.getInterface?.DoPlatformGameWeb(title, width, height, context);

    // developers and the device
    /// <summary>Slows the receive loop of the gateway connection.</summary>
    public static void SocketDelayDebug(int milliseconds) => GameSocket.delaytm = milliseconds;

    public static void SetDebugBtn(bool show) => ShowDebugButton?.Invoke(show);

    internal static Action<bool>? ShowDebugButton { get; set; }

    /// <summary>Turns the screen to landscape for mode 1. Other modes do nothing: a window cannot be turned upright.</summary>
    public static void SetScreenMode(int mode)
    {
        if (mode == 1)
            Screen.Orientation = ScreenOrientation.LandscapeLeft;
    }

    public static void ProfilerEnable(bool on) { }

    public static void ProfilerBengin(string name) { }

    public static void ProfilerEnd() { }

    public static void SetSiliaoInfo(string info) { }

    public static void Vibrate() { }
}
