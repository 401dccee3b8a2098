using kq.res;
using uiext;

namespace kq.view;

/// <summary>
/// The panel that fetches the deferred packs during play: at once on a local network, after a question on a mobile one. One worker
/// at a time keeps the game smooth.
/// </summary>
[Authored, LuaVisible("kq.view.ResDownManager")]
public partial class ResDownManager : Component
{
    const int sideMinX = -660;
    const int sideMaxX = 660;
    const int sideMinY = -290;
    const int sideMaxY = 290;

    [LuaHidden]
    public Transform DragRoot;
    public Text desc;
    public Text TotalText;
    public Text TotalText2;
    public Text ItemText;
    public Image Total;
    public Slider Total2;
    public Image Item;
    public Button btn;
    public Button OpenTipsBtn;
    public Button CloseBtn;

    [LuaHidden]
    public Button SureBtn;
    public GameObject tipsRoot;
    public Image startBtnImg;
    public Button pauseBtn;
    public Button StartBtn;
    public Text internetType;

    readonly VerTable table = new();
    DownResThread? dThread;

    /// <summary>The worker that enters finished files in the version table, or did last.</summary>
    Task recording = Task.CompletedTask;
    NetworkKind curnetwork;
    Canvas? myCanvas;

    /// <summary>The player agreed to download on this network.</summary>
    bool handstart;
    bool inited;
    bool? shownPaused;

    /// <summary>The open panel, or null.</summary>
    public static ResDownManager? instance { get; set; }

    /// <summary>Opens the download panel, unless it is open already.</summary>
    [LuaHidden]
    public static void Open()
    {
        if (instance != null)
            return;
        AssetLoader2.Instance?.LoadUIAsync(
            "prefab/resdown.vaskel",
            "ResDown",
            typeof(GameObject),
            (template, _) =>
            {
                if (template is not GameObject panel || panel == null || instance != null)
                    return;
                var copy = GameObject.Instantiate(panel);
                copy.GetComponent<ResDownManager>()!.Init();
                copy.Transform.SetParent(UGUIUtil.AddCommonRoot()?.Parent, false);
            }
        );
    }

    /// <summary>
    /// Destroys the panel, which lies outside the common root. A download left over from a run would get in the way of the next update.
    /// </summary>
    internal static void Reset()
    {
        if (instance != null)
            DestroyImmediate(instance.GameObject);
        instance = null;
    }

    public void Init()
    {
        if (instance == null)
            instance = this;
        desc.text = TotalText.text = TotalText2.text = ItemText.text = "";
        tipsRoot.SetActive(false);
        OpenTipsBtn.OnClick.AddListener(() => tipsRoot.SetActive(true));
        CloseBtn.OnClick.AddListener(() => tipsRoot.SetActive(false));
        SureBtn.OnClick.AddListener(() => tipsRoot.SetActive(false));
        pauseBtn.OnClick.AddListener(TogglePause);
        StartBtn.OnClick.AddListener(() => SetPause(false));
        myCanvas = GetComponentInParent<Canvas>();
        DragRoot.GameObject.AddComponent<DragListener>().dragcb = OnDrag;
        inited = true;
    }

    /// <summary>Pauses the download, or resumes it where the network allows that without a question.</summary>
    public void SetLoadStatus(bool pause)
    {
        if (dThread == null || (!pause && curnetwork == NetworkKind.Carrier && !handstart))
            return;
        SetPause(pause);
        ShowPauseState();
    }

    /// <summary>Starts a download run unless one is going on.</summary>
    public void checkStartDown()
    {
        if (dThread != null)
            return;
        if (!table.IsOpen)
            table.prepareDb();
        StartTask(DoDownLoad(table.FindRemote(deferred: true)));
    }

    /// <summary>Sorts the packs in place: those without an order number first, then from the highest number down.</summary>
    public List<VerData> SortData(List<VerData> list)
    {
        list.Sort((a, b) => a.dlnum == 0 || b.dlnum == 0 ? (a.dlnum != 0).CompareTo(b.dlnum != 0) : b.dlnum.CompareTo(a.dlnum));
        return list;
    }

    public void ExitLoadRes() => Destroy(GameObject);

    protected override void OnUpdate()
    {
        if (!inited)
            return;
        if (Device.Network != curnetwork)
            OnNetwork(Device.Network);
        if (dThread != null)
            ShowPauseState();
    }

    protected override void OnDestroyed()
    {
        if (instance == this)
            instance = null;
        Abort();
    }

    void OnNetwork(NetworkKind network)
    {
        curnetwork = network;
        switch (network)
        {
            case NetworkKind.None:
                Abort();
                ShowNetwork("不可用", "网络不可用");
                break;
            case NetworkKind.Carrier:
                SetPause(true);
                ShowNetwork("移动网络", "移动网络");
                MessageBox.ShowOKCancel("是否要开始下载后续资源包，提高游戏体验！", _ => LoadResDown(), null, _ => { });
                break;
            default:
                ShowNetwork("WIFI", "无线网络");
                LoadResDown();
                break;
        }
    }

    void ShowNetwork(string name, string line)
    {
        Log.Info(line);
        internetType.text = "当前网络环境：" + name;
    }

    void LoadResDown()
    {
        handstart = true;
        SetPause(false);
        checkStartDown();
    }

    void TogglePause()
    {
        if (dThread == null)
            checkStartDown();
        else
        {
            handstart = dThread.pause;
            SetPause(!dThread.pause);
            ShowPauseState();
        }
    }

    void SetPause(bool pause)
    {
        if (dThread != null)
            dThread.pause = pause;
    }

    void ShowPauseState()
    {
        bool paused = dThread is { pause: true };
        if (shownPaused == paused)
            return;
        shownPaused = paused;
        SpritePool.instance.SetSprite("loadres", paused ? "loadreskaishi" : "loadreszanting", startBtnImg);
    }

    void OnDrag(PointerEventData e)
    {
        if (myCanvas == null || !((RectTransform)myCanvas.Transform).ScreenPointToLocal(e.Position, myCanvas.Camera, out var point))
            return;
        DragRoot.LocalPosition = new Vector3(Math.Clamp(point.X, sideMinX, sideMaxX), Math.Clamp(point.Y, sideMinY, sideMaxY), 0);
    }

    /// <summary>Stops the download without telling the player; files that were not entered yet are fetched again by the next run.</summary>
    void Abort()
    {
        dThread?.Stop();
        dThread = null;
        Task.WaitAny(recording); // the worker still uses the version table
        table.Abandon();
    }

    IEnumerator DoDownLoad(List<VerData> toLoad)
    {
        var down = dThread = new DownResThread(toLoad, 1);
        // a thread of its own: a pause may last for hours, which is too long to block a thread of the thread pool
        new Thread(down.Down) { IsBackground = true, Name = "deferred packs" }.Start(0);
        var recorder = new DownloadRecorder(table, down);
        while (!down.ready)
        {
            desc.text = down.progressStr;
            if (down.HasLoaded && recording.IsCompleted)
            {
                ShowProgress($"{down.CurIdx * 100f / toLoad.Count:0.00}%", down.percent);
                recording = Task.Run(recorder.TakeFinished);
            }
            yield return null;
            if (dThread != down)
                yield break; // aborted
        }
        bool complete = false;
        // a pack that no list names may still wait after a run that is complete for the recorder: a page has come in its place
        recording = recording.ContinueWith(
            _ => complete = recorder.Finish() && table.FindRemote(deferred: true).Count == 0,
            TaskScheduler.Default
        );
        while (!recording.IsCompleted)
            yield return null;
        if (dThread != down)
            yield break;
        table.Close();
        dThread = null;
        down.ShowFailList();
        if (complete)
        {
            ShowProgress("100%", 1);
            MessageBox.ShowOK("全部资源已下载完成！", _ => ExitLoadRes(), null, null);
        }
        else
            MessageBox.ShowOKCancel(
                down.IsDiskFull ? ResUpdate.DISK_FULL : "部分资源下载失败，是否重新下载？",
                _ => LoadResDown(),
                null,
                _ => ExitLoadRes()
            );
    }

    void ShowProgress(string text, float part)
    {
        TotalText.text = TotalText2.text = text;
        Total.FillAmount = part;
        Total2.Value = part;
    }
}
