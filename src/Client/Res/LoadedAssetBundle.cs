namespace kq.res;

/// <summary>One bundle of a root: its state, who refers to it, and what it refers to.</summary>
public sealed class LoadedAssetBundle(string assetBundleName)
{
    public enum Status
    {
        DEFAULT,
        LOADING,
        READY,
        ERROR,
    }

    static int walk;
    int walked;
    readonly Dictionary<string, int> copies = [];

    public readonly string m_assetBundleName = assetBundleName;
    public Bundle? m_AssetBundle;

    /// <summary>How many references are held; <see cref="parentList"/> only tells by whom.</summary>
    public int m_ReferencedCount;

    /// <summary>When the bundle may be closed; set when it is put on the unload list.</summary>
    public float unloadTm;

    /// <summary>The fetch from the update server, or the opening of the file, while it runs.</summary>
    public BundleDownload? w;
    public AsyncOp<Bundle>? request;

    /// <summary>The file or address that is being opened.</summary>
    internal string url = "";
    public Status status;
    public readonly List<LoadedAssetBundle> deps = [];

    /// <summary>References by referrer: a dependent bundle, an asset name or a reason.</summary>
    public readonly Dictionary<string, int> parentList = [];
    public bool disposed;

    public void AddRef(string refAb)
    {
        m_ReferencedCount++;
        parentList[refAb] = parentList.GetValueOrDefault(refAb) + 1;
    }

    /// <summary>Gives one reference back, whoever took it, and returns how many are left.</summary>
    public int ReleaseRef(string refAb)
    {
        int held = parentList.GetValueOrDefault(refAb) - 1;
        if (held == 0)
            parentList.Remove(refAb);
        else
            parentList[refAb] = held;
        if (m_ReferencedCount > 0)
            m_ReferencedCount--;
        return m_ReferencedCount;
    }

    /// <summary>
    /// Takes a reference for an object that was copied from <paramref name="bundleOfCopy"/>, a bundle that depends on this one.
    /// </summary>
    internal void AddCopyRef(string bundleOfCopy)
    {
        AddRef(bundleOfCopy);
        copies[bundleOfCopy] = copies.GetValueOrDefault(bundleOfCopy) + 1;
    }

    /// <summary>
    /// Undoes the count of <see cref="AddCopyRef"/>. Returns whether there was such a copy; the caller then gives its reference back.
    /// </summary>
    internal bool ForgetCopy(string bundleOfCopy)
    {
        if (copies.GetValueOrDefault(bundleOfCopy) == 0)
            return false;
        copies[bundleOfCopy]--;
        return true;
    }

    public void AddDeps(LoadedAssetBundle ab)
    {
        deps.Add(ab);
        ab.AddRef(m_assetBundleName);
    }

    /// <summary>Returns whether neither this bundle nor any that it depends on is still loading. Failed bundles count as ready.</summary>
    public bool IsReady() => IsReady(++walk);

    bool IsReady(int mark)
    {
        if (walked == mark)
            return true; // dependencies may form circles
        walked = mark;
        if (status == Status.LOADING)
            return false;
        foreach (var ab in deps)
            if (!ab.IsReady(mark))
                return false;
        return true;
    }

    /// <summary>Ends a fetch or opening in flight; what still arrives is closed by the engine.</summary>
    public void CancelLoading()
    {
        w?.Dispose();
        w = null;
        request?.Cancel();
        request = null;
    }

    /// <summary>
    /// Closes the bundle and releases its dependencies; assets that were read from it stay usable. The loader is null when all bundles are
    /// closed together: no dependency is released then.
    /// </summary>
    public void Dispose(SubAssetLoader? loader)
    {
        LoggerHelper.Debug($"LoadedAssetBundle Dispose ab :{m_assetBundleName},w:{w},m_AssetBundle:{m_AssetBundle}");
        disposed = true;
        CancelLoading();
        if (m_AssetBundle != null)
            m_AssetBundle.Unload();
        m_AssetBundle = null;
        if (loader != null)
            foreach (var ab in deps)
                if (ab.ReleaseRef(m_assetBundleName) == 0)
                    loader.AddToDel(ab);
        deps.Clear();
    }
}
