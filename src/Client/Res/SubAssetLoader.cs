using System.Collections.Concurrent;

namespace kq.res;

/// <summary>
/// Loads the bundles of one root ("ui" or "res"): finds their files, opens them with what they depend on, counts who uses them,
/// and closes them 30 to 60 s after the last user has gone.
/// </summary>
[LuaHandle]
public sealed partial class SubAssetLoader(string key)
{
    public const float UNLOAD_DELAY = 30;
    public const int MAX_ASYNC_LOAD = 5;
    public const float MAX_ASYNC_LOAD_TIME = 30;

    /// <summary>The root's name, which also names its manifest bundle and its folders.</summary>
    public string SubName => key;

    /// <summary>
    /// Whether bundle files are named by their ids in the version table; if not, synchronous loads look for the bundle's own name.
    /// </summary>
    public bool encryptPath = true;
    public ConcurrentDictionary<string, VerData>? dbVer;

    BundleManifest? manifest;

    /// <summary>All bundles that are loading or open and in use.</summary>
    public readonly Dictionary<string, LoadedAssetBundle> m_LoadedAssetBundles = [];

    /// <summary>The unload list: bundles that nobody uses any more, until their time is up.</summary>
    public readonly Dictionary<string, LoadedAssetBundle> toDelAsset = [];
    readonly List<LoadedAssetBundle> loadingBundles = [];
    readonly List<AssetBundleLoadOperation> inProgressOperations = [];
    readonly Dictionary<string, AssetBundleLoadAssetOperation> inProgressOperationsDict = [];
    readonly HashSet<string> noUnloadAssetBundleDic =
    [
        "atlas/zhangjiefuben.vaskel",
        "texture/_burnmap.vaskel",
        "texture/dif.vaskel",
        "texture/gaoguang.vaskel",
    ];
    readonly AsyncLoading[] asyncLoadList = new AsyncLoading[MAX_ASYNC_LOAD];
    AssetBundleLoadOperation? manifestLoad;
    float lastUnloadTm;

    struct AsyncLoading
    {
        public AsyncOp<EngineObject>? req;
        public float tm;
    }

    /// <summary>Drops every bundle and reads the manifest anew. Requests that still wait ask for their bundles again.</summary>
    public void Initialize()
    {
        manifest = null;
        ManifestFailed = false;
        LoggerHelper.Debug("initialize subassetloader");
        ClearAllAssetBundle();
        SetPlainFolders();
        if (manifestLoad != null)
            inProgressOperations.Remove(manifestLoad);
        foreach (var operation in inProgressOperations)
            operation.Restart();

        var load = new AssetBundleLoadAssetOperationFull(SubName, "", typeof(BundleManifest)) { loader = this };
        load.AddCallback(OnLoadManifest, null);
        inProgressOperations.Insert(0, manifestLoad = load);
        load.TryGetBundle(out _);
    }

    public void LoadAsset(string assetBundleName, string assetName, Type type, LoadAssetCallback? callback, object?[]? param)
    {
        assetBundleName = Normal(assetBundleName);
        LoggerHelper.Debug($"begin load LoadAsset :{assetBundleName}");
        string request = LoadKey(assetBundleName, assetName, type);
        if (!inProgressOperationsDict.TryGetValue(request, out var operation))
        {
            operation = new AssetBundleLoadAssetOperationFull(assetBundleName, assetName, type) { loader = this, key = request };
            inProgressOperationsDict.Add(request, operation);
            inProgressOperations.Add(operation);
            operation.TryGetBundle(out _); // the file is opened while the frame goes on
        }
        operation.AddCallback(callback, param);
    }

    public void LoadScene(string assetBundleName, string levelName, bool isAdditive, LoadSceneCallback? callback, object?[]? param)
    {
        var operation = new AssetBundleLoadLevelOperation(Normal(assetBundleName), levelName, isAdditive, callback)
        {
            loader = this,
            param = param,
        };
        inProgressOperations.Add(operation);
        operation.TryGetBundle(out _);
    }

    public EngineObject? LoadAssetSync(string assetBundleName, string assetName, Type type)
    {
        assetBundleName = Normal(assetBundleName);
        if (Take(assetBundleName) is not { } ab)
            return null;
        var asset = ab.m_AssetBundle!.Load(assetName, type);
        if (inProgressOperationsDict.TryGetValue(LoadKey(assetBundleName, assetName, type), out var waiting))
            waiting.SyncLoaded(asset);
        GiveBack(ab, assetBundleName, true);
        return asset;
    }

    /// <summary>Returns whether the bundle has the sprite, without waiting for the sprite's picture.</summary>
    internal bool HasSprite(string assetBundleName, string spriteName)
    {
        assetBundleName = Normal(assetBundleName);
        if (Take(assetBundleName) is not { } ab)
            return false;
        bool found = ab.m_AssetBundle!.LoadSpriteSoon(spriteName) != null;
        GiveBack(ab, assetBundleName, true);
        return found;
    }

    public EngineObject[]? LoadAllAssetSync(string assetBundleName, Type tp)
    {
        assetBundleName = Normal(assetBundleName);
        if (Take(assetBundleName) is not { } ab)
            return null;
        var assets = ab.m_AssetBundle!.LoadAll(tp);
        GiveBack(ab, assetBundleName, true);
        return assets;
    }

    /// <summary>
    /// Opens a bundle at once without taking a reference: the bundle stays until somebody has taken one and given it back.
    /// </summary>
    public Bundle? LoadAbSync(string assetBundleName) => OpenSync(Normal(assetBundleName))?.m_AssetBundle;

    /// <summary>Keeps the bundle for the whole run.</summary>
    public Bundle? PreloadSync(string assetbundle)
    {
        assetbundle = Normal(assetbundle);
        if (OpenSync(assetbundle) is not { } ab)
            return null;
        if (!m_LoadedAssetBundles.Remove(assetbundle))
            return ab.m_AssetBundle;
        ab.AddRef(assetbundle);
        AssetLoader2.preloadAssetBundles[assetbundle] = ab;
        foreach (string asset in ab.m_AssetBundle!.AssetNames)
            ab.m_AssetBundle.LoadAsync(asset, typeof(EngineObject));
        return ab.m_AssetBundle;
    }

    /// <summary>Advances the loads and closes the bundles whose time is up. Called once a frame.</summary>
    public void Update()
    {
        UpdateLoading();
        UpdateOperations();
        if (Time.Now - lastUnloadTm < UNLOAD_DELAY)
            return;
        lastUnloadTm = Time.Now;
        CheckUnloadAssetBundle(Time.Now);
    }

    public void Dispose()
    {
        ClearAllAssetBundle();
        inProgressOperations.Clear();
        inProgressOperationsDict.Clear();
    }

    /// <summary>Whether this root's manifest could not be read, so that none of its bundles can be loaded.</summary>
    internal bool ManifestFailed { get; private set; }

    internal bool CanLoad(string assetBundleName) => manifest != null || assetBundleName == SubName;

    /// <summary>
    /// Starts to read an asset in one of five slots; returns null when all are busy. A read that has taken more than 30 s loses its slot.
    /// </summary>
    internal AsyncOp<EngineObject>? RequestAsyncLoad(LoadedAssetBundle bundle, string assetName, Type tp)
    {
        foreach (ref var slot in asyncLoadList.AsSpan())
        {
            if (slot.req != null && Time.Now - slot.tm <= MAX_ASYNC_LOAD_TIME)
                continue;
            slot.tm = Time.Now;
            return slot.req = bundle.m_AssetBundle!.LoadAsync(assetName, tp);
        }
        return null;
    }

    internal void AsyncLoadEnd(AsyncOp<EngineObject> req)
    {
        foreach (ref var slot in asyncLoadList.AsSpan())
            if (slot.req == req)
                slot.req = null;
    }

    internal void EndRequest(AssetBundleLoadAssetOperation operation)
    {
        if (operation.key != "")
            inProgressOperationsDict.Remove(operation.key);
    }

    static string Normal(string assetBundleName) => assetBundleName.ToLowerInvariant();

    /// <summary>Names a request. The type belongs to it, since a model, its clips and its animator may share a name.</summary>
    static string LoadKey(string assetBundleName, string assetName, Type type) => $"{assetBundleName}$$${assetName}$$${type}";

    void OnLoadManifest(EngineObject? obj, object?[]? param)
    {
        manifestLoad = null;
        manifest = obj as BundleManifest;
        if ((manifest == null || IsStoredManifestWrong()) && DiscardStored(SubName))
        {
            Initialize(); // start again, now with the packaged manifest
            return;
        }
        ManifestFailed = manifest == null;
        if (ManifestFailed)
            Log.Error("load manifest error");
        else
            Messenger.Broadcast(AssetLoader2.LOAD_MANIFEST_READY, SubName);
    }

    /// <summary>Opens a bundle at once and takes a reference: a synchronous load holds its bundle like any other load.</summary>
    LoadedAssetBundle? Take(string assetBundleName)
    {
        if (manifest == null)
            return null;
        var ab = OpenSync(assetBundleName);
        ab?.AddRef(assetBundleName);
        return ab;
    }

    LoadedAssetBundle? OpenSync(string assetBundleName)
    {
        if (manifest == null)
            return null;
        var ab = LoadAssetBundleSync(assetBundleName, null);
        if (ab == null)
            LoggerHelper.Error("failed to load bundle:" + assetBundleName);
        return ab;
    }

    void UpdateOperations()
    {
        for (int i = 0; i < inProgressOperations.Count; i++)
        {
            var operation = inProgressOperations[i];
            if (Advance(operation))
                continue;
            // a callback may have changed the list
            int place = inProgressOperations.IndexOf(operation);
            if (place < 0)
                continue;
            inProgressOperations.RemoveAt(place);
            i = place - 1;
        }
    }

    bool Advance(AssetBundleLoadOperation operation)
    {
        try
        {
            return operation.Update();
        }
        catch (Exception e)
        {
            LoggerHelper.Error("update loader error:" + e);
            if (operation is AssetBundleLoadAssetOperation request)
                EndRequest(request);
            return false;
        }
    }
}
