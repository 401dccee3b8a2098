using kq.res;

/// <summary>Script files, paths and small text files.</summary>
public static partial class LuaUtil
{
    const string ActivityList = "Activity/ImageNams.txt";

    static readonly List<string> luaPaths = [];
    static readonly HashSet<string> acFileName = [];

    /// <summary>Where a script module lies: "jar://" + name inside the package, a full path, or "" when it is not on this device.</summary>
    public static string LuaPath(string name) => GetRealPath(LogicalLuaPath(name));

    /// <summary>The name of a module's file in the version lists.</summary>
    internal static string LogicalLuaPath(string name)
    {
        if (name.EndsWith(".lua", StringComparison.OrdinalIgnoreCase))
            name = name[..name.LastIndexOf('.')];
        return "lua/" + name.Replace('.', '/') + ".lua";
    }

    /// <summary>Returns the file's path in the first search folder that has it, else the last path tried.</summary>
    public static string SearchLuaPath(string fileName)
    {
        string path = fileName;
        foreach (string folder in luaPaths)
        {
            path = folder + fileName;
            if (File.Exists(path))
                break;
        }
        return path;
    }

    public static void AddLuaPath(string path)
    {
        if (!path.EndsWith('/'))
            path += "/";
        if (!luaPaths.Contains(path))
            luaPaths.Add(path);
    }

    public static void RemoveLuaPath(string path) => luaPaths.Remove(path);

    public static string GetRealPath(string path) => AssetLoader2.Instance?.getRealPath(path) ?? "";

    /// <summary>Reads a packaged or downloaded file; returns an empty buffer and logs a line when the file is missing.</summary>
    public static LuaByteBufferRef ReadFile(string file)
    {
        if (LuaLoader.ReadListed(file) is { } bytes)
            return new(bytes);
        LoggerHelper.Error("failed to read file:" + file + ",path:" + GetRealPath(file), true);
        return new([]);
    }

    public static string GetPersisitPath() => FileUtilNew.GetPersisitPath();

    public static string GetRelativePath() => "file://" + Folders.Streaming + "/";

    public static string AppContentPath() => Folders.Streaming + "/";

    /// <summary>Returns the folder for generated script bindings, which only development tools would use.</summary>
    public static string LuaWrapPath() => Folders.Data + "/Scripting/Bindings/";

    public static bool CheckEnvironment() => true;

    public static bool isApplePlatform() => OperatingSystem.IsMacOS() || OperatingSystem.IsIOS();

    public static bool NetAvailable() => Device.Network != NetworkKind.None;

    public static bool IsWifi() => Device.Network == NetworkKind.Local;

    /// <summary>Makes a folder in the writable root and returns its path; returns "" and logs a line when that fails.</summary>
    public static string CreateDir(string dir)
    {
        string path = GetPersisitPath() + "/" + dir;
        try
        {
            Directory.CreateDirectory(Writable(path));
            return path;
        }
        catch (Exception e)
        {
            LoggerHelper.Error("create dir error:" + path + ",msg:" + e.Message, true);
            return "";
        }
    }

    /// <summary>Returns a file's size in MiB; 0 when there is no such file.</summary>
    public static float GetFileSize(string path)
    {
        try
        {
            return File.Exists(path) ? new FileInfo(path).Length / 1048576f : 0;
        }
        catch (Exception e)
        {
            Engine.Log.Error(e.Message);
            return 0;
        }
    }

    /// <summary>Writes a text file below the writable root, also when the path begins with "/".</summary>
    public static void writeTextFile(string path, string text, bool append)
    {
        string file = Writable(GetPersisitPath() + "/" + path);
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        if (append)
            File.AppendAllText(file, text);
        else
            FileUtilNew.WriteWhole(file, System.Text.Encoding.UTF8.GetBytes(text));
    }

    /// <summary>
    /// Returns the text of the file at a full path. A missing file gives "null", or is made empty if <paramref name="create"/> is set.
    /// </summary>
    public static string readTextInfo(string path, bool create)
    {
        if (File.Exists(path))
            return File.ReadAllText(path);
        if (!create)
            return "null";
        File.WriteAllText(Writable(path), "");
        return "";
    }

    public static string GetFileText(string path) => File.ReadAllText(path);

    /// <summary>Notes the name of an activity picture, once.</summary>
    public static void writeFileInfo(string name)
    {
        string file = Writable(ActivityList);
        if (File.Exists(file))
            acFileName.UnionWith(File.ReadAllText(file).Split(','));
        if (!acFileName.Contains(name))
            writeTextFile(ActivityList, name + ",", true);
    }

    /// <summary>Clears the preference "nottips_" of every noted activity picture, so that its tip may be shown again.</summary>
    public static void readFileInfo()
    {
        string file = Writable(ActivityList);
        if (!File.Exists(file))
            return;
        foreach (string name in File.ReadAllText(file).Split(',', StringSplitOptions.RemoveEmptyEntries))
            Prefs.SetInt("nottips_" + name, 0);
    }

    /// <summary>
    /// Returns the full form of a path that scripts may write; throws when it leads out of the writable root, however it is put.
    /// </summary>
    static string Writable(string path) =>
        Folders.Inside(GetPersisitPath(), path) ?? throw new UnauthorizedAccessException($"'{path}' lies outside of the writable folder");
}
