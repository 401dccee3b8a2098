using System.Text;
using System.Text.Json.Nodes;
using kq.res;
using uiext;

/// <summary>
/// The screen between the first scene and the login: it fetches the settings of the update server, brings the files up to date and
/// hands over. Whatever fails ends in a box that tries again or goes on without the update. The window may be closed at any time: files are
/// replaced whole and rows in transactions, so the next start goes on from there.
/// </summary>
[Authored]
public partial class ResUpdate : Component
{
    internal const string DISK_FULL = "磁盘空间不足，请清理后重试";
    const int TIMEOUT = 10;
    const int TRIES = 3;

    /// <summary>The longest answer that is read as settings.</summary>
    const int LONGEST_SETTINGS = 1 << 20;

    /// <summary>The longest version list or server list, as it is served.</summary>
    const int LONGEST_LIST = 16 << 20;

    public GameObject showBox;
    public Slider foreGround;
    public Text info;
    public Text progressText;
    public GameObject EffectRoot;
    public Vector3 effectpos = new(120, -8, 0);
    public GameObject UpEffectRoot;
    public RawImage LoadingImg;
    public GameObject MiniGameObj;

    public enum Status
    {
        LOADING,
        LOAD_FAILED,
        EXTRACTING,
        EXTRACT_FAILED,
        SUCCESS,
        FAILED,
        CANCEL,
    }

    readonly VerTable table = new();
    readonly List<(string suffix, string[] channels)> channelIdByType = [];
    Status baseConfigUrlStatus;
    Status baseUrlStatus;
    Status status;

    /// <summary>Whether a file of this check did not fit on the disk.</summary>
    bool diskFull;

    /// <summary>Held during a check: of two games with the same files, the second waits for the first.</summary>
    IDisposable? updateLock;
    uint effectid;
    uint effectid2;
    uint effectid3;

    /// <summary>Called once, when the client may start.</summary>
    public Action? OnReady { get; set; }

    /// <summary>Called with the text of a box that cannot be shown: the update cannot go on without an answer.</summary>
    public Action<string>? OnStuck { get; set; }

    public void showInfo(string msg, float percent)
    {
        info.text = msg;
        foreGround.Value = percent;
    }

    public void showUpdateList(List<VerData> list) => ShowUseTipsPomelt.Open(list);

    public void showDownLoadRes() => kq.view.ResDownManager.Open();

    protected override void OnStart()
    {
        ReportBIToolsUtil.onReportBiStartCounter("bengin_checkupdata", "", "");
        GameConfig.invalidClose = false; // the scripts of the last run may have set it
        Messenger.AddListener(ClientEventType.CLEAN_DB, DelAllDb);
        if (LoadingImg != null)
            SpritePool.instance.SetRawImage("texturenew/checkversion", "kv", LoadingImg);
        ShowEffects();
        if (IsReachable(GameConfig.baseConfigUrl) && IsReachable(GameConfig.baseUrl))
            StartLoadConfig();
        else
            ShowBox("更新资源失败，是否重新连接？", OnOK, null, null);
    }

    protected override void OnQuit() => DestroyImmediate(this);

    protected override void OnDestroyed()
    {
        dThread?.Stop();
        if (worker is { IsCompleted: false })
            Task.WaitAny(worker); // wait: the worker still uses the version table
        table.Abandon();
        updateLock?.Dispose();
        foreach (uint id in new[] { effectid, effectid2, effectid3 })
            if (id != 0)
                UIEffectLayer.instance.Remove(id);
    }

    /// <summary>
    /// Empties the version table and the bundle cache. The cache cleaner may ask for this during the whole run, also when the screen is
    /// gone.
    /// </summary>
    static void DelAllDb()
    {
        new VerTable().delAllDb();
        if (Directory.Exists(BundleDownload.CacheFolder))
            Directory.Delete(BundleDownload.CacheFolder, true);
    }

    /// <summary>Returns whether the network allows a request to this address. A server on this computer needs no network.</summary>
    static bool IsReachable(string? url) =>
        Device.Network != NetworkKind.None || !Uri.TryCreate(url, UriKind.Absolute, out var address) || address.IsLoopback;

    void ShowEffects()
    {
        if (EffectRoot != null)
            effectid = UIEffectLayer.instance.Add("effect/E_UI_denglu_jiantou", EffectRoot, effectpos, Vector3.One, Quaternion.Identity);
        if (UpEffectRoot == null)
            return;
        effectid2 = UIEffectLayer.instance.Add(
            "effect/E_UI_denglu01",
            GameObject,
            UpEffectRoot,
            Vector3.Zero,
            Vector3.One,
            Quaternion.Identity
        );
        effectid3 = UIEffectLayer.instance.Add(
            "effect/E_UI_denglu02",
            UpEffectRoot,
            showBox,
            Vector3.Zero,
            Vector3.One,
            Quaternion.Identity
        );
    }

    void StartLoadConfig() => StartTask(string.IsNullOrEmpty(GameConfig.baseConfigUrl) ? StartCheck(true) : StartCheck_BaseUrl());

    void OnOK(object? obj) => StartLoadConfig();

    /// <summary>Goes on without the update.</summary>
    void Cancel(object? obj) => HandOver();

    void OnExit(object? obj) => World.Quit();

    void HandOver()
    {
        MessageBox.showErrorCode("");
        Assets.UnloadUnused();
        var ready = OnReady;
        OnReady = null;
        ready?.Invoke();
    }

    IEnumerator StartCheck_BaseUrl()
    {
        LoggerHelper.Debug("urllog start load base url config");
        baseConfigUrlStatus = Status.LOADING;
        yield return Repeat(CheckBaseConfigUrl, () => baseConfigUrlStatus == Status.SUCCESS);
        if (baseConfigUrlStatus == Status.SUCCESS)
            yield return StartCheck(false);
        else
            ShowConfigFailure();
    }

    IEnumerator CheckBaseConfigUrl()
    {
        baseConfigUrlStatus = Status.FAILED;
        var fetch = GetSettings(GameConfig.baseConfigUrl!);
        yield return fetch;
        if (ReadObject(fetch, "load urlconfig error:") is not { } settings)
            yield break;
        ReadChannelSuffixes(CustomConfig.LoadChannelIdConfig(settings) ?? "");
        LoadConfigFile(ChooseChild(settings));
        WriteFile(fetch.Result!.Text);
        baseConfigUrlStatus = Status.SUCCESS;
    }

    IEnumerator CheckResUrl()
    {
        baseUrlStatus = Status.FAILED;
        var fetch = GetSettings(GameConfig.baseUrl!);
        yield return fetch;
        if (ReadObject(fetch, "load urlCfgVer error:") is not { } settings)
            yield break;
        LoadConfigFile(settings);
        WriteFile(fetch.Result!.Text);
        baseUrlStatus = Status.SUCCESS;
    }

    IEnumerator StartCheck(bool updateBaseUrl)
    {
        if (updateBaseUrl && !string.IsNullOrEmpty(GameConfig.baseUrl))
        {
            baseUrlStatus = Status.LOADING;
            yield return Repeat(CheckResUrl, () => baseUrlStatus == Status.SUCCESS);
            if (baseUrlStatus != Status.SUCCESS)
            {
                ShowConfigFailure();
                yield break;
            }
        }
        CustomConfig.CopyValueToGameConfig();
        yield return WaitForLock();
        LoggerHelper.Debug("urllog start version check");
        status = Status.LOADING;
        dThread = null;
        diskFull = false;
        yield return Repeat(CheckVerFile, () => status == Status.SUCCESS || dThread is { GaveUp: true });
        table.Close();
        updateLock?.Dispose();
        if (status == Status.SUCCESS)
        {
            HandOver();
            yield break;
        }
        showInfo("更新资源失败!", 0);
        MessageBox.showErrorCode(diskFull || FileUtilNew.IsDiskFull() ? DISK_FULL : "");
        ShowBox("更新资源失败，是否重新更新？", OnOK, null, Cancel);
    }

    /// <summary>Takes a step up to three times, with a pause before each repetition: a line that has dropped may be back soon.</summary>
    static IEnumerator Repeat(Func<IEnumerator> step, Func<bool> isDone)
    {
        for (int i = 0; i < TRIES && !isDone(); i++)
        {
            if (i > 0)
                yield return Wait.RealSeconds(i);
            yield return step();
        }
    }

    /// <summary>Waits while another game on this computer updates the same files.</summary>
    IEnumerator WaitForLock()
    {
        while (!TryTakeLock())
        {
            showInfo("另一个游戏窗口正在更新，请稍候", 0);
            yield return null;
        }
    }

    bool TryTakeLock()
    {
        try
        {
            Directory.CreateDirectory(FileUtilNew.GetPersisitPath());
            updateLock = Disk.TryLock(FileUtilNew.GetPersisitPath() + "/update.lock");
            return updateLock != null;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return true; // the check itself tells what is wrong with the folder
        }
    }

    /// <summary>
    /// Offers to try again or to go on. Without the server's settings the packaged files still have to be unpacked before the client can
    /// start.
    /// </summary>
    void ShowConfigFailure()
    {
        showInfo("更新资源列表失败！", 0);
        ShowBox("更新资源列表失败， 是否重新连接？", OnOK, null, _ => StartTask(StartCheck(false)));
    }

    IEnumerator LoadServerConfig()
    {
        if (string.IsNullOrEmpty(GameConfig.serverUrl))
            yield break;
        var fetch = Get(GameConfig.serverUrl + "_" + GameConfig.ptid + ".cfg");
        yield return fetch;
        if (fetch.Error == null)
        {
            GameConfig.serverinfos = fetch.Result!.Text;
            LuaUtil.ReadServerListText();
        }
        else
            LoggerHelper.Error("not fond ServerConfig :" + fetch.Error + " outtime, url:" + GameConfig.serverUrl);
    }

    static AsyncOp<HttpAnswer> GetSettings(string url) => Get(url, LONGEST_SETTINGS);

    static AsyncOp<HttpAnswer> Get(string url, int mostBytes = LONGEST_LIST)
    {
        url += "?tm=" + DateTime.UtcNow.ToFileTimeUtc();
        LoggerHelper.Debug($"urllog file url:{url}");
        return Http.Get(url, TIMEOUT, mostBytes: mostBytes);
    }

    static JsonObject? ReadObject(AsyncOp<HttpAnswer> fetch, string failure)
    {
        if (fetch.Error == null && CustomConfig.Decode(fetch.Result!.Text) is { } settings)
            return settings;
        LoggerHelper.Error(failure + (fetch.Error ?? "no JSON object"));
        return null;
    }

    /// <summary>Reads which channels get settings of their own, from a text of the form "suffix:id,id;suffix:id".</summary>
    void ReadChannelSuffixes(string text)
    {
        channelIdByType.Clear();
        foreach (string entry in text.Split(';'))
            if (entry.Split(':') is [var suffix, var channels])
                channelIdByType.Add((suffix, channels.Split(',')));
    }

    JsonObject ChooseChild(JsonObject settings)
    {
        string? channel = SDKFactory.getInterface.ChannelId;
        foreach (var (suffix, channels) in channelIdByType)
        {
            if (!channels.Contains(channel))
                continue;
            LoggerHelper.Debug($"urllog download urlconfig child key: => baseUrl_{suffix}");
            return settings["baseUrl_" + suffix] as JsonObject ?? settings;
        }
        return settings;
    }

    static void LoadConfigFile(JsonObject settings)
    {
        CustomConfig.LoadResConfig(settings);
        int ptid = AndroidUtil.getptid();
        if (ptid != 0)
            GameConfig.ptid = ptid.ToString();
        GameConfig.isTestin = AndroidUtil.getTestin() == 1;
    }

    void WriteFile(string text) =>
        SaveFile(
            FileUtilNew.GetPersisitPath() + "/" + Folders.CleanName(AndroidUtil.GetChannelResName()) + ".cfg",
            Encoding.UTF8.GetBytes(text)
        );

    /// <summary>
    /// Writes a file whole or not at all, and flushes it to the disk before a row or a stamp refers to it. Returns false on a failure.
    /// </summary>
    bool SaveFile(string fn, byte[] data)
    {
        try
        {
            FileUtilNew.WriteWhole(fn, data);
            Disk.FlushName(fn);
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            diskFull |= FileUtilNew.IsDiskFull(e);
            LoggerHelper.Error("save file " + fn + " error:" + e);
            return false;
        }
    }

    /// <summary>Shows a message box. With a cancel action, a second button offers to enter the game.</summary>
    void ShowBox(string text, Action<object?> okEvent, object? param, Action<object?>? cancelEvent)
    {
        AssetLoader2.Instance?.LoadUIAsync(
            "prefab/commondialog/confirmdialogbox02.vaskel",
            "ConfirmDialogBox02",
            typeof(GameObject),
            (template, _) =>
            {
                if (this == null)
                    return;
                if (template is not GameObject panel || panel == null || showBox == null || panel.GetComponent<ConfirmDialogBox>() == null)
                {
                    OnStuck?.Invoke("ConfirmDialogBox02 (" + text + ")");
                    return;
                }
                var box = GameObject.Instantiate(panel).GetComponent<ConfirmDialogBox>()!;
                if (cancelEvent == null)
                {
                    box.SetButtonLabel("确定", "");
                    box.cancelBtn.GameObject.SetActive(false);
                    box.continueBtn.Transform.LocalPosition = new Vector3(3.15f, -58, 0);
                }
                else
                    box.SetButtonLabel("确定", "进入游戏");
                box.SetContent(text);
                box.SetParameter(param);
                box.OnContinueAction = okEvent;
                box.OnCancelAction = cancelEvent;
                box.SetTitle(0);
                box.Transform.SetParent(showBox.Transform.Parent, false);
            }
        );
    }
}
