namespace kq.res;

/// <summary>
/// What a sub-loader advances once a frame until the callers have their answer. It takes one reference on its bundle when it
/// asks for it and gives that one back at its end, whatever the end is.
/// </summary>
public abstract class AssetBundleLoadOperation(string assetBundleName, string referrer)
{
    public SubAssetLoader loader;

    /// <summary>Bundle and asset of a shared request; "" for others.</summary>
    public string key = "";
    public object?[]? param;
    protected readonly string m_AssetBundleName = assetBundleName;
    LoadedAssetBundle? record;

    /// <summary>True while the operation must be advanced again.</summary>
    public abstract bool Update();

    /// <summary>
    /// Asks for the bundle as soon as the manifest is there. True once the answer stands: an opened bundle with all that it
    /// depends on, or null.
    /// </summary>
    public bool TryGetBundle(out LoadedAssetBundle? opened)
    {
        opened = null;
        if (record == null)
        {
            if (!loader.CanLoad(m_AssetBundleName))
                return false;
            record = loader.LoadAssetBundle(m_AssetBundleName, null);
            if (record == null)
                return true;
            record.AddRef(referrer);
        }
        if (!record.IsReady())
            return false;
        if (record.m_AssetBundle != null)
            opened = record;
        return true;
    }

    /// <summary>The loader dropped all its bundles: ask again.</summary>
    public virtual void Restart() => record = null;

    protected void GiveBack()
    {
        if (record != null)
            loader.GiveBack(record, referrer, true);
        record = null;
    }
}
