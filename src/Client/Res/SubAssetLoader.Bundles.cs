namespace kq.res;

/// <summary>Opening bundles with what they depend on.</summary>
public sealed partial class SubAssetLoader
{
    /// <summary>Tells the load profiler of an opened bundle: root, name, bundle, and whether it was opened in the background.</summary>
    internal static Action<string, string, Bundle, bool>? BundleOpened;

    /// <summary>Whether any bundle has failed. Until then nobody needs to look for gaps in the dependencies.</summary>
    bool anyFailed;

    /// <summary>The record of a bundle that is open or on its way; null when no file or address belongs to the name.</summary>
    internal LoadedAssetBundle? LoadAssetBundle(string assetBundleName, LoadedAssetBundle? parent)
    {
        var ab = FindRecord(assetBundleName);
        if (ab != null)
        {
            if (parent == null)
                RetryDependencies(ab, LoadAssetBundle);
            else
                parent.AddDeps(ab);
            return ab;
        }
        ab = new LoadedAssetBundle(assetBundleName);
        if (!BeginOpening(ab))
        {
            anyFailed = true;
            LoggerHelper.Error("failed to get url:" + assetBundleName);
            return null;
        }
        m_LoadedAssetBundles.Add(assetBundleName, ab);
        parent?.AddDeps(ab);
        if (assetBundleName != SubName)
            foreach (string dep in Dependencies(assetBundleName))
                LoadAssetBundle(dep, ab);
        return ab;
    }

    bool BeginOpening(LoadedAssetBundle ab)
    {
        string name = ab.m_assetBundleName;
        string url = GetAssetUrl(name, out bool download);
        if (url == "")
            return false;
        LoggerHelper.Debug($"url:{url},isLoadingAssetBundleManifest:{name == SubName},assetbundle:{name}");
        ab.status = LoadedAssetBundle.Status.LOADING;
        ab.url = url;
        if (download)
            ab.w = new BundleDownload(url, manifest?.HashOf(name) ?? "");
        else
            ab.request = Bundle.OpenAsync(url);
        loadingBundles.Add(ab);
        return true;
    }

    /// <summary>Asks anew for the dependencies of a loaded bundle that could not be loaded before.</summary>
    void RetryDependencies(
        LoadedAssetBundle ab,
        Func<string, LoadedAssetBundle, LoadedAssetBundle?> load,
        HashSet<LoadedAssetBundle>? seen = null
    )
    {
        if (!anyFailed || !(seen ??= []).Add(ab))
            return;
        ab.deps.RemoveAll(dep => dep.status == LoadedAssetBundle.Status.ERROR);
        foreach (var dep in ab.deps)
            RetryDependencies(dep, load, seen);
        foreach (string name in Dependencies(ab.m_assetBundleName))
            if (!ab.deps.Exists(dep => dep.m_assetBundleName == name))
                load(name, ab);
    }

    /// <summary>
    /// Opens a bundle at once and returns its record, or null. A bundle that was still loading is finished here, and keeps its references.
    /// </summary>
    LoadedAssetBundle? LoadAssetBundleSync(string assetBundleName, LoadedAssetBundle? parent)
    {
        var ab = FindRecord(assetBundleName);
        bool known = ab != null;
        ab ??= new LoadedAssetBundle(assetBundleName);
        if (ab.m_AssetBundle == null && !OpenNow(ab))
            return null;
        parent?.AddDeps(ab);
        if (!known)
        {
            m_LoadedAssetBundles.Add(assetBundleName, ab);
            foreach (string dep in Dependencies(assetBundleName))
                LoadAssetBundleSync(dep, ab);
        }
        else
        {
            if (parent == null)
                RetryDependencies(ab, LoadAssetBundleSync);
            if (!ab.IsReady())
                FinishDependencies(ab, []);
        }
        return ab;
    }

    void FinishDependencies(LoadedAssetBundle ab, HashSet<LoadedAssetBundle> seen)
    {
        if (!seen.Add(ab))
            return;
        foreach (var dep in ab.deps)
        {
            if (dep.status == LoadedAssetBundle.Status.LOADING)
                OpenNow(dep);
            FinishDependencies(dep, seen);
        }
    }

    bool OpenNow(LoadedAssetBundle ab)
    {
        if (OpenFile(ab.m_assetBundleName) is not { } bundle)
        {
            anyFailed = true;
            return false;
        }
        ab.CancelLoading();
        loadingBundles.Remove(ab);
        SetOpened(ab, bundle, isAsync: false);
        return true;
    }

    Bundle? OpenFile(string assetBundleName)
    {
        string url = GetSyncAssetUrl(assetBundleName);
        if (url == "")
        {
            LoggerHelper.Error("failed to get url:" + assetBundleName + ",url:" + url);
            return null;
        }
        LoggerHelper.Debug($"sync load begin create from file:{url},assetbundle:{assetBundleName}");
        var bundle = Bundle.Open(url);
        LoggerHelper.Debug($"sync load end create from file:{url},assetbundle:{assetBundleName}");
        if (bundle != null)
            return bundle;
        LoggerHelper.Error("failed to load assetbundle from file:" + url);
        return DiscardStored(assetBundleName) ? OpenFile(assetBundleName) : null;
    }

    /// <summary>
    /// Returns the record of a bundle that is in use or preloaded, or takes it back from the unload list; null when there is none.
    /// </summary>
    LoadedAssetBundle? FindRecord(string assetBundleName)
    {
        if (m_LoadedAssetBundles.TryGetValue(assetBundleName, out var ab))
            return ab;
        if (AssetLoader2.preloadAssetBundles.TryGetValue(assetBundleName, out ab))
            return ab;
        if (toDelAsset.Remove(assetBundleName, out ab))
            m_LoadedAssetBundles.Add(assetBundleName, ab);
        return ab;
    }

    IEnumerable<string> Dependencies(string assetBundleName) =>
        manifest == null ? [] : manifest.DependenciesOf(assetBundleName).Where(dep => dep != assetBundleName);

    void SetOpened(LoadedAssetBundle ab, Bundle bundle, bool isAsync)
    {
        ab.m_AssetBundle = bundle;
        ab.status = LoadedAssetBundle.Status.READY;
        AssetLoader2.SetOwner(bundle, ab);
        bundle.FindSubstitute = damagedFile => FindSubstitute(ab.m_assetBundleName, damagedFile);
        if (ab.m_assetBundleName != SubName)
            BundleOpened?.Invoke(SubName, ab.m_assetBundleName, bundle, isAsync);
    }

    void UpdateLoading()
    {
        for (int i = loadingBundles.Count - 1; i >= 0; i--)
        {
            var ab = loadingBundles[i];
            if (ab.w is { isDone: false } || ab.request is { Done: false })
                continue;
            loadingBundles.RemoveAt(i);
            if (ab.disposed)
                continue;
            if (ab.w?.error is { } error)
                Log.Error("download error:" + error + ",name:" + ab.m_assetBundleName);
            var bundle = ab.w != null ? ab.w.assetBundle : ab.request?.Result;
            bool fromDevice = ab.w == null;
            ab.w = null;
            ab.request = null;
            if (bundle != null)
                SetOpened(ab, bundle, isAsync: true);
            else if (!(fromDevice && HasOtherCopy(ab) && BeginOpening(ab)))
                Forget(ab);
        }
    }

    /// <summary>
    /// Returns whether another copy of a bundle that did not open may serve now. The rows may have named another one since the bundle was asked for.
    /// </summary>
    bool HasOtherCopy(LoadedAssetBundle ab) => GetAssetUrl(ab.m_assetBundleName, out _) != ab.url || DiscardStored(ab.m_assetBundleName);

    /// <summary>
    /// Drops a bundle that cannot be loaded: waiting requests see the failure in its record, and the next request tries again.
    /// </summary>
    void Forget(LoadedAssetBundle ab)
    {
        anyFailed = true;
        Remove(m_LoadedAssetBundles, ab);
        Remove(toDelAsset, ab);
        ab.Dispose(this);
        ab.status = LoadedAssetBundle.Status.ERROR;
    }

    static void Remove(Dictionary<string, LoadedAssetBundle> table, LoadedAssetBundle ab)
    {
        if (table.GetValueOrDefault(ab.m_assetBundleName) == ab)
            table.Remove(ab.m_assetBundleName);
    }
}
