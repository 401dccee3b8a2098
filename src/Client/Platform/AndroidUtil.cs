/// <summary>Calls that the platform answers.</summary>
public static class AndroidUtil
{
    /// <summary>A file that ships with the program; null when there is none.</summary>
    public static byte[]? ReadAssetFile(string filename) =>
        Folders.Inside(Folders.Streaming, filename) is { } path && File.Exists(path) ? File.ReadAllBytes(path) : null;
}
