/// <summary>The writable root, and addresses of local files.</summary>
public static class FileUtilNew
{
    static string? _persistData;

    /// <summary>The folder of everything that is downloaded, cached or set; "" when the platform has none.</summary>
    public static string GetPersisitPath() =>
        _persistData ??= Folders.Persistent is { Length: > 0 } folder ? folder + "/sub_full" : "";

    /// <summary>The address of a file, or of the packaged file of that name when there is none.</summary>
    public static string GetFilePath(string fn) => AdjustWWWUrl(File.Exists(fn) ? fn : Folders.Streaming + fn);

    public static string AdjustWWWUrl(string url) =>
        url.Contains("://") ? url : (url.StartsWith('/') ? "file://" : "file:///") + url;

    public static void CopyStream(Stream input, Stream output) => input.CopyTo(output, 32768);
}
