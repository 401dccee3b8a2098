namespace kq.res;

/// <summary>From the name of a bundle to its file or address.</summary>
public sealed partial class SubAssetLoader
{
    public const string kAssetBundlesPath = "AssetBundles/";
    const string SHADERS = "shader/shaders.vaskel";

    readonly Dictionary<string, string> filePathCache = [];
    string pkgFileBase = "";
    string localFileBase = "";

    /// <summary>The file that a synchronous load opens; "" when the bundle is not on this device.</summary>
    public string GetSyncAssetUrl(string assetBundleName)
    {
        assetBundleName = Normal(assetBundleName);
        if (!StaysInside(assetBundleName))
            return "";
        if (DeveloperFile(assetBundleName) is { } file)
            return file;
        if (!encryptPath)
            return File.Exists(localFileBase + assetBundleName) ? localFileBase + assetBundleName : pkgFileBase + assetBundleName;
        if (dbVer is null or { IsEmpty: true }) // the first start, or the first one after the cache was cleaned
            return File.Exists(PackagedFile(assetBundleName)) ? PackagedFile(assetBundleName) : "";
        return FindVersion(assetBundleName)?.FileOnDevice ?? "";
    }

    string GetAssetUrl(string assetBundleName, out bool download)
    {
        download = false;
        if (!StaysInside(assetBundleName))
            return "";
        if (DeveloperFile(assetBundleName) is { } file)
            return file;
        if (FindVersion(assetBundleName) is not { } data)
            return PackagedFile(assetBundleName);
        if (data.FileOnDevice is { } copy)
            return copy;
        if ((VerData.ResPos)data.pos == VerData.ResPos.TEST)
            return FileUtilNew.GetPersisitPath() + "/" + assetBundleName;
        download = !string.IsNullOrEmpty(data.baseUrl);
        if (download)
            return data.baseUrl + "/" + data.GetUrlName();
        return data.IsWaiting ? data.PackagedFile : "";
    }

    /// <summary>
    /// Discards the stored copy of a bundle that did not open. Returns true when there was one, so that another copy may serve now.
    /// </summary>
    bool DiscardStored(string assetBundleName) =>
        DeveloperFile(assetBundleName) == null && StoredFiles.DiscardBundle(GetId(assetBundleName));

    /// <summary>
    /// Gives up the stored copy of a bundle that opens but is of no use. Returns true when there was one: the next load takes another copy.
    /// </summary>
    internal bool GiveUpStored(string assetBundleName)
    {
        assetBundleName = Normal(assetBundleName);
        if (!DiscardStored(assetBundleName))
            return false;
        if (FindRecord(assetBundleName) is { } ab)
            Forget(ab);
        return true;
    }

    /// <summary>
    /// Gives up a downloaded file after an entry of the open bundle has failed its check. Returns the copy that serves now, if any.
    /// </summary>
    string? FindSubstitute(string assetBundleName, string damagedFile)
    {
        if (damagedFile.StartsWith(BundleDownload.CacheFolder + "/", StringComparison.Ordinal))
            FileUtilNew.DropPart(damagedFile);
        // discard the stored copy only if it is the damaged file: it may have been downloaded after another copy was opened
        if (damagedFile != FindVersion(assetBundleName)?.StoredFile || !DiscardStored(assetBundleName))
            return null;
        return FindVersion(assetBundleName)?.FileOnDevice;
    }

    /// <summary>
    /// Checks the stored manifest against its checksum: a manifest has no check of its own, and may still read with a wrong name in it.
    /// </summary>
    bool IsStoredManifestWrong() =>
        FindVersion(SubName) is { } data && DeveloperFile(SubName) == null && StoredFiles.HasWrongChecksum(data);

    VerData? FindVersion(string assetBundleName) => dbVer != null && dbVer.TryGetValue(GetId(assetBundleName), out var data) ? data : null;

    string PackagedFile(string assetBundleName)
    {
        string id = GetId(assetBundleName);
        return Folders.Streaming + "/" + id[0] + "/" + id;
    }

    string GetId(string assetBundleName)
    {
        if (!filePathCache.TryGetValue(assetBundleName, out string? id))
            filePathCache[assetBundleName] = id = CommonUtil.Md5Sum(
                (assetBundleName == SHADERS ? AssetLoader2.kUIPath : key) + "/" + assetBundleName
            );
        return id;
    }

    /// <summary>
    /// Returns a developer's changed copy of a bundle, which lies in the writable root under the bundle's own name; null when there is
    /// none.
    /// </summary>
    string? DeveloperFile(string assetBundleName)
    {
        if (!AssetLoader2.debugRes)
            return null;
        string file = FileUtilNew.GetPersisitPath() + "/" + SubName + "/" + assetBundleName;
        if (!File.Exists(file))
            return null;
        LoggerHelper.Debug($"read local file:{file}");
        return file;
    }

    /// <summary>
    /// Returns whether a bundle's name stays inside its root. Names come from tables, scripts and the server: none may lead out.
    /// </summary>
    static bool StaysInside(string assetBundleName) =>
        assetBundleName != ""
        && assetBundleName[0] is not ('/' or '\\')
        && !assetBundleName.Contains(':')
        && !assetBundleName.Split('/', '\\').Contains("..");

    void SetPlainFolders()
    {
        string platform =
            OperatingSystem.IsWindows() ? "Windows"
            : OperatingSystem.IsMacOS() ? "OSX"
            : "";
        string folder = kAssetBundlesPath + platform + "/" + SubName + "/";
        pkgFileBase = Folders.Streaming + "/" + folder;
        localFileBase = FileUtilNew.GetPersisitPath() + "/res" + folder;
        LoggerHelper.Debug($"pkgResBase:file://{pkgFileBase},localResBase:file://{localFileBase},localFileBase:{localFileBase}");
    }
}
