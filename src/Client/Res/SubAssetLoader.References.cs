namespace kq.res;

/// <summary>Counting the references to bundles, and closing bundles that nobody uses.</summary>
public sealed partial class SubAssetLoader
{
    public void AddABRef(string assetBundleName, string refName)
    {
        if (m_LoadedAssetBundles.TryGetValue(Normal(assetBundleName), out var ab))
            ab.AddRef(refName);
    }

    /// <summary>Holds the direct dependencies of a bundle that are loaded; loads nothing.</summary>
    public void AddAssetRef(string assetBundleName)
    {
        assetBundleName = Normal(assetBundleName);
        foreach (string dep in Dependencies(assetBundleName))
            if (m_LoadedAssetBundles.ContainsKey(dep) || toDelAsset.ContainsKey(dep))
                FindRecord(dep)!.AddCopyRef(assetBundleName);
    }

    /// <summary>
    /// Gives back the references of <see cref="AddAssetRef"/>. A dependency that was loaded only later was not held, and must not lose the
    /// reference of somebody else.
    /// </summary>
    public void ReleaseAssetRef(string assetBundleName)
    {
        assetBundleName = Normal(assetBundleName);
        foreach (string dep in Dependencies(assetBundleName))
            if (m_LoadedAssetBundles.TryGetValue(dep, out var ab) && ab.ForgetCopy(assetBundleName))
                GiveBack(ab, assetBundleName, true);
    }

    /// <summary>Gives back a reference of <paramref name="refAsset"/>, or of the bundle's own name when that is empty.</summary>
    public void UnloadAssetBundle(string assetBundleName, string refAsset, bool delay)
    {
        assetBundleName = Normal(assetBundleName);
        if (m_LoadedAssetBundles.TryGetValue(assetBundleName, out var ab))
            GiveBack(ab, refAsset == "" ? assetBundleName : refAsset, delay);
    }

    internal void GiveBack(LoadedAssetBundle ab, string refName, bool delay)
    {
        if (!ab.disposed && ab.ReleaseRef(refName) == 0)
            AddToDel(ab, delay ? UNLOAD_DELAY : 0);
    }

    /// <summary>
    /// Puts a bundle that nobody uses any more on the unload list. Bundles that are kept for the whole run stay where they are.
    /// </summary>
    internal void AddToDel(LoadedAssetBundle ab, float delay = UNLOAD_DELAY)
    {
        if (m_LoadedAssetBundles.GetValueOrDefault(ab.m_assetBundleName) != ab)
            return;
        m_LoadedAssetBundles.Remove(ab.m_assetBundleName);
        ab.unloadTm = Time.Now + delay;
        toDelAsset[ab.m_assetBundleName] = ab;
    }

    void CheckUnloadAssetBundle(float tm)
    {
        if (toDelAsset.Count == 0)
            return;
        var due = toDelAsset.Values.Where(ab => ab.unloadTm <= tm).ToList();
        foreach (var ab in due)
        {
            toDelAsset.Remove(ab.m_assetBundleName);
            if (noUnloadAssetBundleDic.Contains(ab.m_assetBundleName))
                m_LoadedAssetBundles[ab.m_assetBundleName] = ab;
            else
                ab.Dispose(this);
        }
        if (due.Count > 0)
            LoggerHelper.Debug($"loaded count:{m_LoadedAssetBundles.Count},todel:{toDelAsset.Count}");
    }

    void ClearAllAssetBundle()
    {
        var preloaded = AssetLoader2.preloadAssetBundles;
        LoggerHelper.Debug(
            $"clearAllAssetBundle toDelAsset:{toDelAsset.Count},m_LoadedAssetBundles:{m_LoadedAssetBundles.Count},preloadAssetBundles:{preloaded.Count},loadingBundles:{loadingBundles.Count}"
        );
        foreach (var ab in toDelAsset.Values)
            ab.Dispose(null);
        foreach (var ab in m_LoadedAssetBundles.Values)
            ab.Dispose(null);
        foreach (var ab in preloaded.Values)
            ab.Dispose(null);
        toDelAsset.Clear();
        m_LoadedAssetBundles.Clear();
        loadingBundles.Clear();
        preloaded.Clear();
    }
}
