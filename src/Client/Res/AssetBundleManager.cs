/// <summary>
/// Bundles by path with a count of users, cleared when the scene is switched. Nothing here uses it; <see cref="kq.res.AssetLoader2"/> loads
/// the client's bundles.
/// </summary>
public class AssetBundleManager
{
    public enum ClearOnSceneSwitch
    {
        No,
        Yes,
    }

    public enum UnloadInstances
    {
        No,
        Yes,
    }

    public delegate void ProgressFunc(string name);

    /// <summary>Bundles that were released while they were still being opened.</summary>
    static Dictionary<string, AssetBundleRef> releasedEarly = [];
    Dictionary<string, AssetBundleRef> assetBundleMaps = [];

    public AssetBundleData CreateAssetBundle(string path, ProgressFunc? func = null) =>
        createAssetBundle(path, func, ClearOnSceneSwitch.Yes);

    public AssetBundleData CreateAssetBundleThatDoNotClearOnSceneSwitch(string path, ProgressFunc? func) =>
        createAssetBundle(path, func, ClearOnSceneSwitch.No);

    public AssetBundleData createAssetBundle(string path, ProgressFunc? func, ClearOnSceneSwitch clear)
    {
        LoggerHelper.Debug($"createAssetBundle:{path}");
        if (!assetBundleMaps.TryGetValue(path, out var held))
        {
            // Takes back a bundle that was released while opening, instead of loading it twice.
            // func is not called then, and clear is ignored: the setting of the first request
            // stands.
            if (!releasedEarly.Remove(path, out held))
                held = AssetBundleRef.Create(path, func, clear);
            assetBundleMaps.Add(path, held);
        }
        held.AddRef();
        return new AssetBundleData(held);
    }

    /// <summary>
    /// Gives back one caller's reference. An unknown path is ignored, and the entry leaves the map
    /// only when Release returns true.
    /// </summary>
    public void DestoryAssetBundle(string path)
    {
        if (assetBundleMaps.TryGetValue(path, out var held) && held.Release())
            assetBundleMaps.Remove(path);
    }

    /// <summary>
    /// With UnloadInstances.No, closes the bundles that a scene switch may close; with Yes it skips
    /// those checks. Bundles that are still opening move to releasedEarly.
    /// </summary>
    public void Clear(UnloadInstances unloadInstances)
    {
        if (unloadInstances == UnloadInstances.Yes)
            LoggerHelper.Debug(
                "Unloading bundle with true flag, object instances will also be removed, very dangerous, only allowed on application quit!"
            );
        assetBundleMaps = assetBundleMaps.Where(entry => !Clear(entry.Value, unloadInstances)).ToDictionary();
        // The list is fixed here, so that exactly the bundles taken out of releasedEarly are
        // released below. Their opening has ended, so Unload closes them and does not put them
        // back.
        var finished = releasedEarly.Values.Where(held => held.CheckIsDone()).ToList();
        releasedEarly = releasedEarly.Where(entry => !finished.Contains(entry.Value)).ToDictionary();
        foreach (var held in finished)
            held.Release();
    }

    static bool Clear(AssetBundleRef held, UnloadInstances unloadInstances)
    {
        if (unloadInstances == UnloadInstances.No)
        {
            if (held.clearOnSceneSwitch_ == ClearOnSceneSwitch.No)
                return false;
            if (held.refCount_ > 1)
            {
                LoggerHelper.Error("Bundle ref not 1" + held.path_);
                return false;
            }
        }
        held.Unload(unloadInstances);
        return true;
    }

    /// <summary>The handle to a bundle that callers hold.</summary>
    public sealed class AssetBundleData(AssetBundleRef bundleRef)
    {
        /// <summary>
        /// Null while the bundle is opening, when opening failed and after unloading; IsDone is
        /// true in the last two cases.
        /// </summary>
        public Bundle? Bundle => bundleRef.Bundle;
        public bool IsDone => bundleRef.CheckIsDone();
        public bool IsValid => bundleRef.CheckIsDone();
        public string Path => bundleRef.path_;
    }

    public sealed class AssetBundleRef
    {
        public Bundle? assetBundle_;
        public ClearOnSceneSwitch clearOnSceneSwitch_ = ClearOnSceneSwitch.Yes;
        public string path_ = "";
        public int refCount_;
        /// <summary>
        /// Set until CheckIsDone sees the load end; from then on assetBundle_ has the result, which
        /// is null after a failure.
        /// </summary>
        kq.res.BundleDownload? w;

        public static AssetBundleRef Create(string path, ProgressFunc? func, ClearOnSceneSwitch clear)
        {
            LoggerHelper.Debug($"AssetBundleRef create:{path}");
            // Passes the bare file name: "ui/a.vaskel" gives "a.vaskel", and a path without a
            // slash stays whole, since LastIndexOf returns -1 and the slice starts at 0.
            func?.Invoke(path[(path.LastIndexOf('/') + 1)..]);
            return new AssetBundleRef
            {
                path_ = path,
                clearOnSceneSwitch_ = clear,
                refCount_ = 1,
                w = new(path),
            };
        }

        public Bundle? Bundle => CheckIsDone() ? assetBundle_ : null;

        public void AddRef() => refCount_++;

        /// <summary>
        /// Gives back one reference. Returns true, and closes the bundle, when at most the manager's own reference is left.
        /// </summary>
        public bool Release()
        {
            // The manager's own reference counts as 1, so two callers make 3: the first release
            // leaves 2 and keeps the bundle, the second leaves 1 and closes it.
            if (--refCount_ > 1)
                return false;
            Unload(UnloadInstances.No);
            return true;
        }

        /// <summary>
        /// Must be polled for the load to advance, because reading isDone also opens a fetched
        /// file.
        /// </summary>
        public bool CheckIsDone()
        {
            if (w == null)
                return true;
            if (!w.isDone)
                return false;
            LoggerHelper.Debug($"www load is down:{path_},bundle:{w.assetBundle},error:{w.error}");
            assetBundle_ = w.assetBundle;
            w = null;
            return true;
        }

        public void Unload(UnloadInstances flag)
        {
            if (!CheckIsDone())
            {
                // A bundle that is still opening cannot be closed yet. It waits here until Clear
                // finds it finished or createAssetBundle takes it back.
                releasedEarly.TryAdd(path_, this);
                return;
            }
            if (assetBundle_ != null)
                assetBundle_.Unload(flag == UnloadInstances.Yes);
            assetBundle_ = null;
        }
    }
}
