/// <summary>
/// Loads whole bundles and raw files by path, five at a time: no manifest, no versions, no dependencies. The application root adds this
/// component, but nothing here loads through it; <see cref="kq.res.AssetLoader2"/> does the job.
/// </summary>
public partial class AssetLoader : Component
{
    public const int LOADING_COUNT = 5;
    public const string ASSETLOADER_AWAKE = "assetloader.awake";

    public delegate void LoadCallback(Bundle? bundle, object?[]? param);
    public delegate void LoadByteCallback(byte[] data, object?[]? param);
    public delegate void LoadTexCallback(Texture? tex, object?[]? param);

    public static AssetLoader? Instance;
    /// <summary>
    /// Keyed by adjusted address. An entry is added when its download starts, so that later
    /// requests wait for it instead of downloading again.
    /// </summary>
    readonly Dictionary<string, AssetBundleRef> assetCache = [];
    readonly Queue<LoadMsg> loadMsgQueue = [];
    readonly List<LoadMsg> loadingMsg = [];
    /// <summary>
    /// True while LoadMessages runs, so that Enqueue starts no second one beside it.
    /// </summary>
    bool loadMsgCoAlive;

    public bool IsReady { get; private set; }

    public void Init() => IsReady = true;

    /// <summary>
    /// Calls back inside the call if the address has finished loading, also with null after a
    /// failure; otherwise the request joins the queue.
    /// </summary>
    public void LoadAsset(string path, LoadCallback? callback, bool needProgress, object?[]? param)
    {
        string url = AdjustPath(path);
        if (assetCache.GetValueOrDefault(url) is { isDone: true } cached)
            callback?.Invoke(cached.bundle, param);
        else
            Enqueue(new LoadDynamicAssetMsg(url, callback, param, assetCache));
    }

    public void LoadBytes(string path, LoadByteCallback? callback, object?[]? param, bool needProgress) =>
        Enqueue(new LoadDynamicByteMsg(path, callback, param));

    public void LoadAudio(string[] names, LoadCallback? callback, object?[]? param, bool needProgress) { }

    public static string AdjustPath(string path)
    {
        LoggerHelper.Debug($"begin to adjust path:{path}");
        if (IsAddress(path))
            return path;
        path = Folders.Streaming + "/" + path;
        return IsAddress(path) ? path : "file:///" + path;

        static bool IsAddress(string text) => text.StartsWith('/') || text.Contains("file://");
    }

    protected override void OnCreated() => Instance = this;

    protected override void OnStart() => StartTask(StartSteps());

    IEnumerator StartSteps()
    {
        yield return null;
        IsReady = true;
    }

    void Enqueue(LoadMsg msg)
    {
        loadMsgQueue.Enqueue(msg);
        if (!loadMsgCoAlive)
            StartTask(LoadMessages(), TaskLife.UntilDestroyed);
    }

    /// <summary>
    /// Each pass first frees the slots of finished loads, then fills them from the queue; a load
    /// that finishes at its first check takes no slot. Callbacks may request more loads meanwhile:
    /// these only enter the queue, so loadingMsg does not change during RemoveAll.
    /// </summary>
    IEnumerator LoadMessages()
    {
        loadMsgCoAlive = true;
        while (true)
        {
            loadingMsg.RemoveAll(CheckDone);
            while (loadingMsg.Count < LOADING_COUNT && loadMsgQueue.TryDequeue(out var msg))
                if (!CheckDone(msg))
                    loadingMsg.Add(msg);
            // No load running here means that the queue is empty too, since the loop above leaves
            // requests queued only when all slots are taken. The flag can fall without leaving a
            // request behind.
            if (loadingMsg.Count == 0)
                break;
            yield return null;
        }
        loadMsgCoAlive = false;
    }

    /// <summary>Advances a load. One that fails, mostly in its callback, is over, and the others go on.</summary>
    static bool CheckDone(LoadMsg msg)
    {
        // An exception that escaped would end LoadMessages with loadMsgCoAlive still true, and
        // later requests would stay in the queue.
        try
        {
            return msg.CheckDone();
        }
        catch (Exception e)
        {
            LoggerHelper.Except(e);
            return true;
        }
    }

    public sealed class AssetBundleRef
    {
        public bool isDone;
        public Bundle? bundle;
        public int refcnt;
    }

    abstract class LoadMsg
    {
        /// <summary>Advances the load; returns true when it is finished.</summary>
        public abstract bool CheckDone();
    }

    /// <summary>
    /// The first request for an address downloads it, and only that one has w set; the others hold
    /// the same AssetBundleRef and check it until isDone.
    /// </summary>
    sealed class LoadDynamicAssetMsg(string url, LoadCallback? callback, object?[]? param, Dictionary<string, AssetBundleRef> cache)
        : LoadMsg
    {
        kq.res.BundleDownload? w;
        AssetBundleRef? bundleRef;

        public override bool CheckDone()
        {
            if (w != null)
                return CheckDownload(w);
            if (bundleRef == null && !cache.TryGetValue(url, out bundleRef))
            {
                cache[url] = bundleRef = new AssetBundleRef();
                LoggerHelper.Debug($"begin to load:{url}");
                w = new kq.res.BundleDownload(url);
                return false;
            }
            if (!bundleRef.isDone)
                return false;
            if (bundleRef.bundle == null)
                LoggerHelper.Error("failed to load asset:" + url);
            callback?.Invoke(bundleRef.bundle, param);
            return true;
        }

        bool CheckDownload(kq.res.BundleDownload w)
        {
            if (!w.isDone)
                return false;
            LoggerHelper.Debug($"asset is ready:{url}");
            // Set before the test for null, so that requests waiting for this address also end
            // when the load failed.
            bundleRef!.isDone = true;
            bundleRef.bundle = w.assetBundle;
            if (bundleRef.bundle == null)
            {
                LoggerHelper.Error("load file error:" + url + "," + w.error);
                return true;
            }
            callback?.Invoke(bundleRef.bundle, param);
            LoggerHelper.Debug($"asset load done:{url},asset:{bundleRef.bundle}");
            return true;
        }
    }

    sealed class LoadDynamicByteMsg(string path, LoadByteCallback? callback, object?[]? param) : LoadMsg
    {
        AsyncOp<HttpAnswer>? w;

        public override bool CheckDone()
        {
            // The request starts at the first check, not when it is queued, so LOADING_COUNT
            // limits these loads too.
            w ??= Http.Get(path, 0, FileUtilNew.LocalPath(path) != null);
            if (!w.Done)
                return false;
            if (w.Error != null)
                LoggerHelper.Error("load file error:" + path + "," + w.Error);
            else
                callback?.Invoke(w.Result!.Bytes, param);
            return true;
        }
    }
}
