/// <summary>
/// Empties listed folders of the writable root, an item a step, and tells the scripts about each. At the end "cleanDB" makes the
/// update check forget its files, so that the next start fetches them anew. One cleaning at a time: the next one waits for its turn.
/// </summary>
[LuaVisible("GameCacheFile")]
public static class GameCacheFile
{
    static bool isTest;
    static float waitspacetime = 0.1f;
    static LuaFunctionRef? callback_running;
    static LuaFunctionRef? callback_end;
    static int state;
    static int filesToDelete;
    static int deletedFiles;

    /// <summary>What a script asks for. A setting that is null stays as the cleaning before had it.</summary>
    sealed record Request(List<string> Paths, (LuaFunctionRef? Running, LuaFunctionRef? End)? Callbacks, bool? IsTest, float? Pause);

    public static int DeleteFileNum => deletedFiles;
    public static int DeleteFileTotal => filesToDelete;

    /// <summary>The cleaner's state: 1 while cleaning, else 0.</summary>
    public static int State => state;
    public static bool IsRun => state == 1;

    /// <summary>
    /// Starts a cleaning. The request has "callback_running" (file, current, total), "callback_end", "deletefilelist", and may have "test"
    /// (count and report only) and "waitspacetime" (seconds between two items). The cleaning lives as long as the component.
    /// </summary>
    public static void ClearCacheFile(Component? behaviour, LuaTableRef? request)
    {
        if (behaviour == null)
            return;
        var wanted = Read(request);
        if (IsRun)
            behaviour.StartTask(BeginLater(behaviour, wanted));
        else
            Begin(behaviour, wanted);
    }

    /// <summary>Does nothing: a cleaning that runs goes on to its end.</summary>
    public static void StopClearCacheFile() { }

    public static void Callback_Running(string filename, int current, int total) => callback_running.Report(filename, current, total);

    public static void Callback_End() => callback_end.Report();

    static Request Read(LuaTableRef? request)
    {
        if (request == null)
            return new([], null, null, null);
        using var list = request.Get("deletefilelist") as LuaTableRef;
        var names = new List<string>();
        for (int i = 1; list?.Get(i) is { } name; i++)
            names.Add(name.ToString()!);
        return new(
            [.. names.Select(Resolve).OfType<string>().Distinct()],
            (request.Get("callback_running") as LuaFunctionRef, request.Get("callback_end") as LuaFunctionRef),
            request.Get("test") as bool?,
            request.Get("waitspacetime") is { } seconds ? Convert.ToSingle(seconds) : null
        );
    }

    static IEnumerator BeginLater(Component behaviour, Request wanted)
    {
        while (IsRun)
            yield return null;
        Begin(behaviour, wanted);
    }

    static void Begin(Component behaviour, Request wanted)
    {
        if (wanted.Callbacks is { } callbacks)
        {
            Replace(ref callback_running, callbacks.Running);
            Replace(ref callback_end, callbacks.End);
        }
        isTest = wanted.IsTest ?? isTest;
        waitspacetime = wanted.Pause ?? waitspacetime;
        filesToDelete = wanted.Paths.Sum(path => Count(path, true));
        behaviour.StartTask(Clean(wanted.Paths));
    }

    static void Replace(ref LuaFunctionRef? held, LuaFunctionRef? next)
    {
        held?.Dispose();
        held = next;
    }

    /// <summary>
    /// Returns the full path of an item to delete, or null when it lies outside the writable root. The empty path stands for the whole
    /// root. The head icons, which lie beside the root, are named by their full path.
    /// </summary>
    static string? Resolve(string path)
    {
        string root = FileUtilNew.GetPersisitPath();
        if (root != "" && path == "")
            return root;
        string? full = root == "" ? null : Folders.Inside(root, path);
        if (
            full == null
            && Folders.Inside(Folders.Persistent, path) is { } beside
            && (beside + "/").StartsWith(HandIconLoader.Folder + "/")
        )
            full = beside;
        if (full == null)
            LoggerHelper.Error("not below the writable root: " + path);
        return full;
    }

    static int Count(string path, bool top)
    {
        if (!IsFolder(path))
            return File.Exists(path) ? 1 : 0;
        return (top ? Directory.GetFiles(path).Length : 0) + Directory.GetDirectories(path).Sum(folder => 1 + Count(folder, false));
    }

    static IEnumerator Clean(List<string> paths)
    {
        state = 1;
        deletedFiles = 0;
        try
        {
            foreach (string item in paths.SelectMany(path => Delete(path, true)))
            {
                deletedFiles++;
                Callback_Running(item, deletedFiles, filesToDelete);
                yield return waitspacetime <= 0 ? null : Wait.Seconds(waitspacetime);
            }
        }
        finally
        {
            state = 0;
        }
        Messenger.Broadcast(ClientEventType.CLEAN_DB);
        Callback_End();
    }

    /// <summary>Deletes one item for each step of the enumeration and yields its path. Files in subfolders go with their folder.</summary>
    static IEnumerable<string> Delete(string path, bool top)
    {
        if (!IsFolder(path))
        {
            if (File.Exists(path))
                yield return Delete(path, File.Delete);
            yield break;
        }
        foreach (string entry in Directory.GetFileSystemEntries(path))
        {
            if (IsFolder(entry))
            {
                foreach (string item in Delete(entry, false))
                    yield return item;
                yield return Delete(entry, folder => Directory.Delete(folder, true));
            }
            else if (top)
                yield return Delete(entry, File.Delete);
        }
    }

    /// <summary>Returns whether the path is a real folder. A link may lead anywhere: it is deleted like a file, never entered.</summary>
    static bool IsFolder(string path) => new DirectoryInfo(path) is { Exists: true, LinkTarget: null };

    static string Delete(string path, Action<string> delete)
    {
        try
        {
            if (!isTest)
                delete(path);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { } // a file in use counts as deleted all the same
        return path;
    }
}
