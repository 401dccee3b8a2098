/*
 * Extends a bundle load to one asset, which callers await through callbacks and which a
 * synchronous load can deliver early through SyncLoaded.
 */
namespace kq.res;

public abstract class AssetBundleLoadAssetOperation(string assetBundleName, string assetName)
    : AssetBundleLoadOperation(assetBundleName, assetName)
{
    /// <summary>Whether a synchronous load has delivered the asset.</summary>
    protected bool loaded;

    public abstract T? GetAsset<T>()
        where T : EngineObject;
    public abstract void AddCallback(LoadAssetCallback? cb, object?[]? param);
    public abstract void SyncLoaded(EngineObject? obj);
}
