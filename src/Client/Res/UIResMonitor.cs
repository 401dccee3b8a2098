/// <summary>Holds what the bundle of an interface copy depends on, until the copy is destroyed.</summary>
public partial class UIResMonitor : Component
{
    public string assetBundleName = "";

    /// <summary>Takes the references and ties them to the copy.</summary>
    public static void Hold(GameObject copy, string assetBundleName)
    {
        copy.AddComponent<UIResMonitor>().assetBundleName = assetBundleName;
        kq.res.AssetLoader2.Instance?.AddUIAssetRef(assetBundleName);
    }

    protected override void OnDestroyed() => kq.res.AssetLoader2.Instance?.ReleaseUIAssetRef(assetBundleName);
}
