/// <summary>The writable root, and addresses of local files.</summary>
public static class FileUtilNew
{
    static string persistData = "";
    static string? persistentFolder;

    /// <summary>
    /// Returns the writable root: the folder of everything that is downloaded, cached or set; "" when the platform has none.
    /// </summary>
    public static string GetPersisitPath()
    {
        if (ReferenceEquals(persistentFolder, Folders.Persistent))
            return persistData;
        persistentFolder = Folders.Persistent;
        return persistData = persistentFolder == "" ? "" : persistentFolder + "/" + InitConfig.ResPath;
    }

    /// <summary>Returns the URL of a file; when the file does not exist, the URL of the packaged file of that name.</summary>
    public static string GetFilePath(string fn) => AdjustWWWUrl(File.Exists(fn) ? fn : Folders.Streaming + fn);

    /// <summary>Returns the URL of a file, with "%", "#" and "?" in its path escaped.</summary>
    public static string FileAddress(string path) => AdjustWWWUrl(path.Replace("%", "%25").Replace("#", "%23").Replace("?", "%3F"));

    public static string AdjustWWWUrl(string url) => url.Contains("://") ? url : (url.StartsWith('/') ? "file://" : "file:///") + url;

    /// <summary>
    /// Returns the file that a local address names: "file://…", "jar://x" and "…!assets/x" (file x of the package), or a plain path.
    /// Returns null for a web address.
    /// </summary>
    public static string? LocalPath(string address)
    {
        if (address.StartsWith("jar://"))
            return Folders.Streaming + "/" + address[6..];
        int packaged = address.IndexOf("!assets/");
        if (packaged >= 0)
            return Folders.Streaming + "/" + address[(packaged + 8)..];
        if (!address.Contains("://"))
            return address;
        return address.StartsWith("file://") ? new Uri(address).LocalPath : null;
    }

    /// <summary>Returns a file's bytes; none for a file that is missing or that the disk cannot read.</summary>
    public static byte[] ReadOrEmpty(string file)
    {
        try
        {
            return File.Exists(file) ? File.ReadAllBytes(file) : [];
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            LoggerHelper.Error($"{file} cannot be read:{e.Message}");
            return [];
        }
    }

    /// <summary>
    /// Puts a finished file in the place of another one: readers find the old file or the new one, never a half, also after a power cut.
    /// Fails with a sharing violation while somebody holds the old file open.
    /// </summary>
    public static void Replace(string part, string target, bool flush = true)
    {
        if (File.Exists(target))
            File.Open(target, FileMode.Open, FileAccess.ReadWrite, FileShare.None).Dispose();
        if (flush)
            Disk.Flush(part);
        File.Move(part, target, true);
    }

    /// <summary>Writes a file whole or not at all, and its folder if need be.</summary>
    /// <param name="flush">False for a cache that notices a damaged file by itself: no frame should wait for its flush.</param>
    public static void WriteWhole(string file, byte[] bytes, bool flush = true)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        string part = file + ".tmp";
        try
        {
            File.WriteAllBytes(part, bytes);
            Replace(part, file, flush);
        }
        catch
        {
            DropPart(part);
            throw;
        }
    }

    /// <summary>
    /// Removes a file that could not be finished: on a full disk it holds the last free bytes, which the log needs. Never fails.
    /// </summary>
    public static void DropPart(string part)
    {
        try
        {
            File.Delete(part);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { }
    }

    /// <inheritdoc cref="Disk.IsHeldOpen"/>
    public static bool IsHeldOpen(IOException e) => Disk.IsHeldOpen(e);

    /// <summary>Returns whether the writable root lacks room for a file of this size, with a little to spare for lists and logs.</summary>
    public static bool IsDiskFull(long wanted = 0)
    {
        const long Spare = 1 << 20;
        try
        {
            return new DriveInfo(Folders.Persistent).AvailableFreeSpace < wanted + Spare;
        }
        catch (Exception e) when (e is IOException or ArgumentException or UnauthorizedAccessException)
        {
            return false;
        }
    }

    /// <summary>Returns whether a file or a database could not be written because the disk is full.</summary>
    public static bool IsDiskFull(Exception e)
    {
        const int NoSpaceOnUnix = 28;
        const int NoSpaceOnWindows = 0x70;
        int noSpace = OperatingSystem.IsWindows() ? NoSpaceOnWindows : NoSpaceOnUnix;
        return (e is IOException && (e.HResult & 0xFFFF) == noSpace) || e.Message.Contains("disk is full");
    }

    public static void CopyStream(Stream input, Stream output) => input.CopyTo(output, 32768);
}
