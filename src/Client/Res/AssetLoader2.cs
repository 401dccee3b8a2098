using System.Collections.Concurrent;
using System.Globalization;
using System.Runtime.CompilerServices;

namespace kq.res;

public delegate void LoadAssetCallback(EngineObject? obj, object?[]? param);
public delegate void LoadSceneCallback(bool success, object?[]? param);

/// <summary>
/// The client's one asset service. "ui" holds interface templates, atlases, fonts, curves and sounds, "res" models, skills,
/// scenes and maps; each root counts and closes its own bundles.
/// </summary>
[LuaVisible("kq.res.AssetLoader2")]
public sealed partial class AssetLoader2 : Component
{
    public const string LOAD_MANIFEST_READY = "assetloader.load.manifest.ready";

    [LuaHidden]
    public const string kUIPath = "ui";

    [LuaHidden]
    public const string kResPath = "res";
    const float CLEAR_RES_INTERVAL = 30;

    /// <summary>The running asset service; null after <see cref="Dispose"/>.</summary>
    public static AssetLoader2? Instance { get; private set; }

    /// <summary>
    /// The version table's rows by id, which say where each file is. The update check writes them from its worker thread too.
    /// </summary>
    public static ConcurrentDictionary<string, VerData>? dbVer;

    /// <summary>Whether each bundle is first looked for under its own name in the writable root.</summary>
    public static bool debugRes;

    /// <summary>Bundles of both roots that stay for the whole run.</summary>
    [LuaHidden]
    public static readonly Dictionary<string, LoadedAssetBundle> preloadAssetBundles = [];
    static readonly ConditionalWeakTable<Bundle, LoadedAssetBundle> owners = [];

    public SubAssetLoader? uiLoader;
    public SubAssetLoader? resLoader;
    public bool encryptPath = true;
    float clearResTm;

    /// <summary>Reads the version table, unless the update check has it already, drops all bundles and reads the manifests anew.</summary>
    public void Initialize()
    {
        if (uiLoader == null || resLoader == null)
            return;
        Bundle.Resolver = FindDependency;
        dbVer ??= VerTable.ReadMap();
        foreach (var loader in new[] { uiLoader, resLoader })
        {
            loader.dbVer = dbVer;
            loader.encryptPath = encryptPath;
            loader.Initialize();
        }
        Assets.UnloadUnused();
    }

    public void Dispose()
    {
        if (uiLoader == null)
            return;
        LoggerHelper.Debug("begin to destroy assetloader");
        uiLoader?.Dispose();
        resLoader?.Dispose();
        uiLoader = resLoader = null;
        if (Instance != this)
            return;
        dbVer = null;
        Instance = null;
    }

    // asynchronous: the answer comes in a later frame, or inside a synchronous load of the same asset
    public void LoadUIAsync(string assetBundleName, string assetName, Type type, LoadAssetCallback? callback, object?[]? param = null) =>
        uiLoader?.LoadAsset(assetBundleName, assetName, type, callback, param);

    public void LoadAsset(string assetBundleName, string assetName, Type type, LoadAssetCallback? callback, object?[]? param = null) =>
        resLoader?.LoadAsset(assetBundleName, assetName, type, callback, param);

    /// <summary>
    /// Loads an asset and calls back inside the call, unless <paramref name="loadType"/> is 1 or all loads are to be asynchronous.
    /// </summary>
    public void LoadAssetNew(
        string assetBundleName,
        string assetName,
        Type type,
        int loadType,
        LoadAssetCallback? callback,
        object?[]? param = null
    )
    {
        if (loadType == 1 || InitConfig.asyncload)
            LoadAsset(assetBundleName, assetName, type, callback, param);
        else
            callback?.Invoke(LoadAssetSync(assetBundleName, assetName, type), param);
    }

    public void LoadScene(string assetBundleName, string levelName, bool isAdditive, LoadSceneCallback? callback, object?[]? param = null)
    {
        LoggerHelper.Debug($"begin to load scene assetBundleName:{assetBundleName},level:{levelName}");
        resLoader?.LoadScene(assetBundleName, levelName, isAdditive, callback, param);
    }

    // synchronous loads: they find only files on this device, and download nothing
    public EngineObject? LoadAssetSync(string assetBundleName, string assetName, Type type) =>
        resLoader?.LoadAssetSync(assetBundleName, assetName, type);

    public EngineObject? loadUIObject(string assetBundleName, string assetName, Type type) =>
        uiLoader?.LoadAssetSync(assetBundleName, assetName, type);

    public Bundle? LoadUIAbSync(string assetBundleName) => uiLoader?.LoadAbSync(assetBundleName);

    public EngineObject[]? LoadAllAssetSync(string assetBundleName, Type tp) => resLoader?.LoadAllAssetSync(assetBundleName, tp);

    public EngineObject[]? LoadAllUIAssetSync(string assetBundleName, Type tp) => uiLoader?.LoadAllAssetSync(assetBundleName, tp);

    /// <summary>
    /// Returns a new copy of a template, or null when the template cannot be read. The copy holds what its bundle depends on for as long as
    /// it lives.
    /// </summary>
    public GameObject? LoadUI(string assetBundleName, string assetName, Type type)
    {
        LoggerHelper.Debug($"LoadUI:{assetBundleName},{assetName}");
        if (loadUIObject(assetBundleName, assetName, type) is not { } template || Templates.IsPlaceholder(template))
            return null;
        Log.Info("LoadUI:" + assetBundleName + "     " + assetName);
        try
        {
            var copy = GameObject.Instantiate((GameObject)template);
            UIResMonitor.Hold(copy, assetBundleName);
            return copy;
        }
        catch (Exception e)
        {
            LoggerHelper.Debug($"error:{e}");
            return null;
        }
    }

    public Curve? getCurve(string key) => ((CurveData?)loadUIObject("curve/curves.vaskel", key, typeof(EngineObject)))?.cure;

    public void PreLoadUI(string assetBundleName) => uiLoader?.PreloadSync(assetBundleName);

    /// <summary>Preloads the bundles of the built-in list, one "name:UI" or "name:Res" a line; they stay for the whole run.</summary>
    public void PreLoadNewPlayerRes()
    {
        string list = Assets.BuiltIn<TextAsset>("proloader")?.Text ?? "";
        Log.Info("bengin PreLoadNewPlayerRes " + Now());
        PreloadList(list);
        Log.Info("end PreLoadNewPlayerRes " + Now());

        static string Now() => DateTime.Now.ToString("yyyy-MM-dd HH:mm:ss,fff", CultureInfo.InvariantCulture);
    }

    /// <summary>
    /// Preloads the bundles of a list. A line is "NAME:UI" or "NAME:Res", or as the load profiler saves it: "ui/NAME" or "res/NAME", a tab
    /// and a number.
    /// </summary>
    internal void PreloadList(string list)
    {
        foreach (string line in list.Split(['\r', '\n'], StringSplitOptions.RemoveEmptyEntries))
        {
            var (root, name) = ReadEntry(line);
            if (name == root)
                continue; // skip the root's manifest bundle
            if (root == kUIPath)
                uiLoader?.PreloadSync(name);
            else if (root == kResPath && !name.Contains("scene"))
                resLoader?.PreloadSync(name);
        }

        static (string Root, string Name) ReadEntry(string line)
        {
            if (line.Split(':') is [var bundle, var kind, ..])
                return (kind.ToLowerInvariant(), bundle);
            return line.Split('\t')[0].Split('/', 2) is [var root, var name] ? (root, name) : ("", "");
        }
    }

    // the methods named "…AssetRef" count references to a bundle's dependencies, those named "…AssetBundle…" to the bundle itself
    public void AddUIAssetRef(string assetBundleName) => uiLoader?.AddAssetRef(assetBundleName);

    public void ReleaseUIAssetRef(string assetBundleName) => uiLoader?.ReleaseAssetRef(assetBundleName);

    public void AddAssetRef(string assetBundleName) => resLoader?.AddAssetRef(assetBundleName);

    public void ReleaseAssetRef(string assetBundleName) => resLoader?.ReleaseAssetRef(assetBundleName);

    public void AddAssetBundleUIRef(string assetBundleName, string? reason) => uiLoader?.AddABRef(assetBundleName, reason ?? "");

    public void UnloadUIAssetBundle(string assetBundleName, string? reason) =>
        uiLoader?.UnloadAssetBundle(assetBundleName, reason ?? "", true);

    public void UnloadAssetBundle(string assetBundleName) => resLoader?.UnloadAssetBundle(assetBundleName, "", true);

    /// <summary>
    /// The path of a file that the version table names: "jar://" + name for a packaged one, "" when it is not on this device.
    /// </summary>
    public string getRealPath(string assetBundleName)
    {
        if (dbVer == null)
            return "";
        if (!dbVer.TryGetValue(CommonUtil.Md5Sum(assetBundleName), out var data))
        {
            LoggerHelper.Warning("assetbundle is not in ver data :" + assetBundleName);
            return "";
        }
        switch (data.Copy)
        {
            case VerData.CopyKind.Packaged:
                return "jar://" + data.GetUrlName();
            case VerData.CopyKind.Stored:
                return data.StoredFile;
        }
        LoggerHelper.Warning("assetbundle is not in local :" + assetBundleName);
        return "";
    }

    public bool CheckInUI(string assetBundleName) => !string.IsNullOrEmpty(uiLoader?.GetSyncAssetUrl(assetBundleName));

    /// <summary>Whether the bundle's file is on this device.</summary>
    internal bool HasUIFile(string assetBundleName) => File.Exists(uiLoader?.GetSyncAssetUrl(assetBundleName));

    internal static void SetOwner(Bundle bundle, LoadedAssetBundle ab) => owners.AddOrUpdate(bundle, ab);

    protected override void OnCreated()
    {
        Instance = this;
        uiLoader = new SubAssetLoader(kUIPath);
        resLoader = new SubAssetLoader(kResPath);
    }

    protected override void OnStart() => Initialize();

    protected override void OnUpdate()
    {
        uiLoader?.Update();
        resLoader?.Update();
        if (Time.Now <= clearResTm)
            return;
        clearResTm = Time.Now + CLEAR_RES_INTERVAL;
        Assets.UnloadUnused();
        LoggerHelper.Debug("do gc");
    }

    protected override void OnDestroyed() => Dispose();

    /// <summary>Resolves a template's reference to another bundle, among the dependencies that its own bundle was loaded with.</summary>
    static Bundle? FindDependency(Bundle asker, string name)
    {
        if (!owners.TryGetValue(asker, out var ab))
            return null;
        foreach (var dep in ab.deps)
            if (dep.m_assetBundleName == name)
                return dep.m_AssetBundle;
        return null;
    }
}
