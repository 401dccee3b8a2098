/*
 * Records a developer's clicks as a text script and serves the other function keys. F4 empties
 * both buffers and starts; each accepted click adds its path to recordText and broadcasts a
 * position query, whose answer adds a line to posText. F12 stops and opens the save panel, which
 * sends the chosen name back as SAVESCRIPT, and Save then writes both buffers to one file.
 * Everything but the keys and the mouse arrives through Messenger, so Listen and OnDestroyed must
 * name the same messages and handlers.
 */
using System.Text;

/// <summary>
/// The function keys of developers, and the recorder of test scripts: the paths of what was clicked, and where the guide's figure stood.
/// The component waits on the object "Root", disabled until "RecordGuide".
/// </summary>
public class AutoTest : Component
{
    public const string CLICKBTN = "ClickBtn";
    public const string SAVESCRIPT = "SaveScript";
    /// <summary>
    /// Despite its name, this message switches recording back on; its two texts are ignored.
    /// </summary>
    public const string GUIDESETTING = "guideSetting";

    const string FigureDialog = "newplayerGuide/NewPlayerGirlTest";

    /// <summary><see cref="FigureDialog"/> with a lower-case "p": scripts use both spellings.</summary>
    const string FigureDialogRespelled = "newplayerGuide/NewplayerGirlTest";
    const string UnrecordedButton = "fanzhanBtnTemp";
    const string PanelRoot = "Root/UIRoot/commonRoot/";
    /// <summary>
    /// Fixed rather than taken from the platform, so that scripts have the same line ends
    /// everywhere.
    /// </summary>
    const string LineEnd = "\r\n";

    /// <summary>The panel that F9 shows and hides.</summary>
    [Authored]
    public GameObject? runPanel;

    readonly StringBuilder recordText = new();
    /// <summary>
    /// One line for each answered position query. Nothing numbers the lines, so a click without an
    /// answer leaves no gap here.
    /// </summary>
    readonly StringBuilder posText = new();
    bool record;
    float recordingBegan;
    /// <summary>
    /// Keeps OnRestart from subscribing before OnStart has run, since OnStart would then add the
    /// same listeners again.
    /// </summary>
    bool started;

    /// <summary>The folder of the recorded test scripts: on drive D, or in the writable root where there is no such drive.</summary>
    internal static string ScriptFolder =>
        OperatingSystem.IsWindows() && Directory.Exists(@"d:\") ? @"d:\testScripts" : FileUtilNew.GetPersisitPath() + "/testScripts";

    [Callable]
    public void ShowGuideSetting() => ShowDialog("UITest/GuideSettingPanel");

    /// <summary>Subscribes again after a restart, which drops all listeners while this object stays.</summary>
    [Callable]
    public void OnRestart()
    {
        record = false;
        if (started)
            Listen();
    }

    internal static void ShowDialog(string name) => Messenger.Broadcast(UIEventType.SHOW_DIALOG, name, new ShowDialogData());

    protected override void OnStart()
    {
        started = true;
        Listen();
    }

    protected override void OnUpdate()
    {
        if (DeveloperSwitch.IsOn && Input.AnyKeyDown)
            ReadKeys();
        // Depends on record alone, not on the developer switch, because ResumeRecording can also
        // set it.
        if (record && Input.MouseDown(0) && EventSystem.Current is { } events && events.IsPointerOver())
            RecordClick(events.Selected);
    }

    protected override void OnDestroyed()
    {
        Messenger.RemoveListener<string>(SAVESCRIPT, Save);
        Messenger.RemoveListener<GameObject>(CLICKBTN, RecordClick);
        Messenger.RemoveListener<string, string>(GUIDESETTING, ResumeRecording);
        Messenger.RemoveListener(ClientEventType.CAPTURE_FOR_REPORT, CaptureForReport);
        Messenger.RemoveListener<Transform>(ClientEventType.GUIDE_POSITION_ANSWER, RecordPosition);
    }

    void Listen()
    {
        DataAnalysis.GetInstance().Init();
        Messenger.AddListener<string>(SAVESCRIPT, Save);
        Messenger.AddListener<GameObject>(CLICKBTN, RecordClick);
        Messenger.AddListener<string, string>(GUIDESETTING, ResumeRecording);
        Messenger.AddListener(ClientEventType.CAPTURE_FOR_REPORT, CaptureForReport);
        Messenger.AddListener<Transform>(ClientEventType.GUIDE_POSITION_ANSWER, RecordPosition);
    }

    void ReadKeys()
    {
        // Of the keys in this chain only the first match acts in a frame: F4 together with F12
        // starts a recording and does not stop it. F8 and F6 are tested separately and can act
        // alongside.
        if (Input.KeyDown(Key.F4))
            StartRecording();
        else if (Input.KeyDown(Key.F12))
            StopRecording();
        else if (Input.KeyDown(Key.F3))
            OpenChat();
        else if (Input.KeyDown(Key.F9))
            runPanel?.SetActive(!runPanel.ActiveSelf);
        else if (Input.KeyDown(Key.F7))
            ShowDialog("UITest/LogView");
        else if (Input.KeyDown(Key.F10))
            TurnScreen();

        if (Input.KeyDown(Key.F8))
            ShowDialog("functions/QianCengTa");
        if (Input.KeyDown(Key.F6))
            Messenger.Broadcast(ClientEventType.HIDE_MAIN_UI_GM);
    }

    void StartRecording()
    {
        record = true;
        recordText.Clear();
        posText.Clear();
        recordingBegan = Time.RealNow;
        LoggerHelper.Debug("开始录制~");
        ShowDialog(FigureDialog);
    }

    /// <summary>
    /// Keeps the buffers and the start time, so new clicks continue the recording that F12 ended.
    /// Only F4 begins an empty one.
    /// </summary>
    void ResumeRecording(string _, string __) => record = true;

    void StopRecording()
    {
        // Comes before the save panel opens, so that clicks in that panel are not recorded. The
        // buffers stay filled for Save.
        record = false;
        LoggerHelper.Debug(recordText.ToString());
        LoggerHelper.Debug("停止录制");
        ShowDialog("UITest/SaveGuidePanel");
        HideDialog(FigureDialogRespelled);
        HideDialog(FigureDialog);
    }

    static void OpenChat()
    {
        ShowDialog("liaotianNew/ChatMain");
        HideDialog("newplayerGuide/IndicatorView");
    }

    static void TurnScreen()
    {
        // Any value other than LandscapeLeft turns into LandscapeLeft. The new value is set before
        // the broadcast, so listeners can already read it.
        GameConfig.screenOrientationKind =
            GameConfig.screenOrientationKind == ScreenOrientation.LandscapeLeft
                ? ScreenOrientation.LandscapeRight
                : ScreenOrientation.LandscapeLeft;
        Messenger.Broadcast(UIEventType.CHANGE_LIUHAI_ORIENTATION);
    }

    static void HideDialog(string name) => Messenger.Broadcast(UIEventType.HIDE_LUA_DIALOG, name);

    void RecordClick(GameObject? clicked)
    {
        if (!record || clicked == null || clicked.Name == UnrecordedButton)
            return;
        // Shortens the path to start below the common panel root:
        // "Root/UIRoot/commonRoot/Bag/close" becomes "ui.Bag/close".
        string path = "ui." + GameObjectUtil.GetObjALLPath(clicked.Transform).Replace(PanelRoot, "");
        // Counted from the last F4 and only logged; the saved script holds no times.
        long milliseconds = (long)((Time.RealNow - recordingBegan) * 1000);
        LoggerHelper.Debug($"onclick obj:{clicked},path:{path},go:{GameObject.Find(path)},tm:{milliseconds}");
        recordText.Append(path + LineEnd);
        Messenger.Broadcast(ClientEventType.GUIDE_POSITION_QUERY);
    }

    void RecordPosition(Transform figure)
    {
        var at = figure.Position;
        // A negative horizontal scale means that the figure is flipped. A flipped figure at (1.5,
        // 2, 0) gives the line "1.5,2,0,1".
        int mirrored = figure.LocalScale.X < 0 ? 1 : 0;
        posText.Append($"{at.X:G7},{at.Y:G7},{at.Z:G7},{mirrored}{LineEnd}");
    }

    /// <summary>Saves the recording. Fails when the name is taken: an earlier recording is never overwritten.</summary>
    void Save(string name)
    {
        string folder = Directory.CreateDirectory(ScriptFolder).FullName;
        using var file = new FileStream(Path.Combine(folder, Folders.CleanName(name) + ".txt"), FileMode.CreateNew);
        // The click paths come first, then a heading line, then the positions. The buffers are not
        // emptied, so the same recording can be saved again under another name.
        file.Write(Encoding.UTF8.GetBytes($"{recordText}位置：{LineEnd}{posText}"));
    }

    void CaptureForReport() => StartTask(SendScreen());

    static IEnumerator SendScreen()
    {
        // Waits until the frame is drawn, so that the picture shows it complete.
        yield return Wait.EndOfFrame;
        Messenger.Broadcast(UIEventType.SEND_ERRORDATA, ScreenEffects.CaptureJpeg());
    }
}
