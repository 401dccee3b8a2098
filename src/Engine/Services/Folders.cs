namespace Engine;

/// <summary>Where files lie. Tests and walks set folders of their own before the first use.</summary>
public static class Folders
{
    static string? persistent;
    static string? streaming;

    /// <summary>
    /// The writable folder: one for each user of the computer, or the folder that the environment variable GAME_HOME names.
    /// </summary>
    public static string Persistent
    {
        get =>
            persistent ??= Directory
                .CreateDirectory(
                    Environment.GetEnvironmentVariable("GAME_HOME") is { Length: > 0 } home
                        ? home
                        : Path.Combine(
                            Environment.GetFolderPath(
                                Environment.SpecialFolder.LocalApplicationData,
                                Environment.SpecialFolderOption.Create
                            ),
                            "GameClient"
                        )
                )
                .FullName;
        set => persistent = Directory.CreateDirectory(value).FullName.TrimEnd('/', '\\');
    }

    /// <summary>
    /// Returns why <see cref="Persistent"/> cannot be made or written to, or null. Without that folder nothing else works, the log included.
    /// Write protection that the player can take off is taken off.
    /// </summary>
    /// <param name="own">What the program keeps there, as patterns: the folder may hold other files of the player's too.</param>
    public static string? FindFault(params string[] own)
    {
        try
        {
            MakeWritable(new DirectoryInfo(Persistent), own);
            string probe = Persistent + "/write.test";
            File.WriteAllText(probe, "");
            File.Delete(probe);
            return null;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or ArgumentException or NotSupportedException)
        {
            return e.Message;
        }
    }

    /// <summary>
    /// Takes the write protection off a folder and the program's own files in it: a copy from a disc or a backup has it, and nothing could
    /// be saved or updated. Such a copy shows it at the top already, and only then are all files looked at: there may be tens of thousands.
    /// Links stay as they are, since they may lead elsewhere.
    /// </summary>
    static void MakeWritable(DirectoryInfo folder, string[] own)
    {
        if (!FindProtected(folder, own, deep: false).Any())
            return;
        // from the bottom up, so that the next start goes on after an interruption
        foreach (var entry in FindProtected(folder, own, deep: true).Reverse())
            try
            {
                entry.Attributes &= ~FileAttributes.ReadOnly;
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException) { } // it is somebody else's
    }

    /// <summary>Returns what is write-protected, each folder before what lies in it.</summary>
    static IEnumerable<FileSystemInfo> FindProtected(DirectoryInfo folder, string[] own, bool deep)
    {
        var here = new EnumerationOptions { AttributesToSkip = FileAttributes.ReparsePoint };
        var below = new EnumerationOptions { AttributesToSkip = FileAttributes.ReparsePoint, RecurseSubdirectories = deep };
        return own.SelectMany(name => folder.EnumerateFileSystemInfos(name, here))
            .SelectMany(entry => entry is DirectoryInfo inner ? inner.EnumerateFileSystemInfos("*", below).Prepend(entry) : [entry])
            .Prepend(folder)
            .Where(entry => entry.Attributes.HasFlag(FileAttributes.ReadOnly));
    }

    /// <summary>The folder of the program itself.</summary>
    public static string Data { get; set; } = AppContext.BaseDirectory.TrimEnd('/', '\\');

    /// <summary>The read-only folder of the files that ship with the program.</summary>
    public static string Streaming
    {
        get => streaming ?? Data + "/StreamingAssets";
        set => streaming = value;
    }

    /// <summary>A plain file name made of outside text: separators and forbidden characters replaced.</summary>
    public static string CleanName(string text)
    {
        // the same rules on every system, so that files can be carried over
        string name = string.Create(
                text.Length,
                text,
                static (to, from) =>
                {
                    for (int i = 0; i < from.Length; i++)
                        to[i] = from[i] < ' ' || "\"*/:<>?\\|\x7f".Contains(from[i]) ? '_' : from[i];
                }
            )
            .TrimEnd('.', ' ');
        return name.Length == 0 ? "_"
            : name.Length > 200 ? name[..200]
            : name;
    }

    /// <summary>The full path when it lies in the folder, else null; ".." is resolved first.</summary>
    public static string? Inside(string folder, string relative)
    {
        if (relative.Contains('\0'))
            return null;
        string root = Path.GetFullPath(folder).TrimEnd(Path.DirectorySeparatorChar) + Path.DirectorySeparatorChar;
        string full = Path.GetFullPath(Path.Combine(root, relative.Replace('\\', '/')));
        return full.StartsWith(root, StringComparison.Ordinal) && full.Length > root.Length ? full : null;
    }
}
