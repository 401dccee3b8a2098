namespace kq.res;

/// <summary>
/// A load that a <see cref="SubAssetLoader"/> advances once a frame until the callers have their answer. The operation takes one reference
/// on its bundle when it asks for the bundle, and gives that reference back however it ends.
/// </summary>
public abstract class AssetBundleLoadOperation(string assetBundleName, string referrer)
{
    public SubAssetLoader loader;

    /// <summary>The bundle and asset name by which callers find and share this load; "" for a load that is not shared.</summary>
    public string key = "";
    public object?[]? param;
    protected readonly string m_AssetBundleName = assetBundleName;
    LoadedAssetBundle? record;

    /// <summary>Advances the operation; returns true while it must be advanced again.</summary>
    public abstract bool Update();

    /// <summary>
    /// Asks for the bundle as soon as the manifest is there. Returns true once the result is final: an opened bundle with all that it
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

    /// <summary>Makes the operation ask for its bundle again, after the loader has dropped all bundles.</summary>
    public virtual void Restart() => record = null;

    protected void GiveBack()
    {
        if (record != null)
            loader.GiveBack(record, referrer, true);
        record = null;
    }
}
