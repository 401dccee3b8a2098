using System.Text;
using CommonLib.zlib;

/// <summary>
/// The version lists. Three lists name all files. The packaged list is applied when the package is not the one that the rows were made from,
/// and then the server's, when it is newer than what was applied last. A list counts as applied only when everything that belongs to it is
/// stored.
/// </summary>
public partial class ResUpdate
{
    /// <summary>Whether a step has failed: tasks have no results of their own.</summary>
    sealed class Outcome
    {
        public bool Failed;
    }

    /// <summary>Whether files or a list of the last update were still missing when this screen began, or at one of its tries.</summary>
    bool isUnfinished;

    /// <summary>The work that uses the version table now, or did last.</summary>
    internal Task? worker;

    /// <summary>As <see cref="FitsPackage"/>, before this screen applied any list of another package. Null until there is one.</summary>
    bool? updateFitsPackage;

    IEnumerator CheckVerFile()
    {
        var run = new Outcome();
        yield return Watched(OpenTable(run), run);
        if (!run.Failed)
        {
            yield return Watched(CheckVerFile(GameConfig.resBaseUrl, "ver_res", VerData.ResPos.REMOTE_RES, run), run);
            yield return Watched(CheckVerFile(GameConfig.dataBaseUrl, "ver_data", VerData.ResPos.REMOTE_DATA, run), run);
            yield return Watched(CheckVerFile(GameConfig.dbBaseUrl, "ver_db", VerData.ResPos.REMOTE_DB, run), run);
            yield return Watched(DownRemoteFile(run), run);
            yield return LoadServerConfig();
        }
        if (!run.Failed && HasServer)
            FileUtilNew.DropPart(VersionLists.MissingNote);
        status = run.Failed ? Status.FAILED : Status.SUCCESS;
    }

    /// <summary>
    /// Runs a step and records an exception as its failure. An exception by itself ends only the innermost step of a task, and the caller
    /// goes on.
    /// </summary>
    IEnumerator Watched(IEnumerator step, Outcome outcome)
    {
        var task = StartTask(step);
        if (task.Running)
            yield return task;
        if (task.Error != null)
            outcome.Failed = true;
    }

    IEnumerator OpenTable(Outcome run)
    {
        table.prepareDb();
        run.Failed = !table.IsOpen;
        if (run.Failed)
            yield break;
        // another game may have changed the table since this one has read it, also without keeping this one waiting
        yield return OnWorker(table.Refresh, "read version table error:", run);
        if (run.Failed)
            yield break;
        isUnfinished |= File.Exists(VersionLists.MissingNote);
        isUnfinished |= table.dbVer!.Values.Any(row => row.IsWaiting && (VerData.ResType)row.tp != VerData.ResType.MODEL_DOWN);
        if (table.dbVer.IsEmpty)
            ForgetLists();
        else
            StoredFiles.CheckTableDatabase(table);
        var scripts = table.dbVer.Values.Where(data => data is { IsStoredScript: true, fingerprint: null }).ToList();
        if (scripts.Count > 0)
            yield return AddFingerprints(scripts);
    }

    /// <summary>
    /// Gives stored scripts their fingerprints, once, in an installation that an earlier client has made. The update goes on even if this
    /// fails.
    /// </summary>
    IEnumerator AddFingerprints(List<VerData> scripts)
    {
        var step = new Outcome();
        table.beginTrans();
        yield return OnWorker(() => StoredFiles.AddFingerprints(table, scripts), "add fingerprints error:", step);
        yield return EndTransaction(step);
    }

    /// <summary>Deletes the stamps after the cache was cleaned: no list counts as applied, also when this run fails half-way.</summary>
    static void ForgetLists()
    {
        foreach (var (verName, _) in VersionLists.All)
            File.Delete(VersionLists.StampFile(verName));
    }

    /// <summary>Brings the rows of one list up to date: first with the package, if it is another one than before, and then with the server.</summary>
    IEnumerator CheckVerFile(string? baseUrl, string verName, VerData.ResPos remoteType, Outcome run)
    {
        ReportBIToolsUtil.onReportBiStartCounter(verName, "", "");
        var remote = ListStamp.None;
        if (!string.IsNullOrEmpty(baseUrl))
            yield return Watched(AskForStamp(baseUrl, verName, answer => remote = answer, run), run);
        var stamps = ListStamps.Read(verName, remote);
        LoggerHelper.Debug($"urllog {verName} remote:{remote} local:{stamps.Applied} orig:{stamps.Packaged}");

        var step = new Outcome();
        if (stamps.IsPackageNew)
            yield return Watched(ApplyPackage(stamps, remoteType, run.Failed || !HasServer, step), step);
        // the package may have changed what was applied last
        if (!step.Failed && ListStamps.Read(verName, remote).IsServerWanted(isUnfinished))
        {
            yield return Watched(DownVerFile(baseUrl!, verName, remoteType, remote, step), step);
            if (step.Failed)
                SaveText(VersionLists.MissingNote, verName);
        }
        run.Failed |= step.Failed;
    }

    /// <summary>Asks the server which version of a list it has. Without an answer the run fails, and goes on with what is on this device.</summary>
    static IEnumerator AskForStamp(string baseUrl, string verName, Action<ListStamp> answered, Outcome run)
    {
        var fetch = Get(baseUrl + "/" + verName + ".info");
        yield return fetch;
        var answer = fetch.Error == null ? ListStamp.Parse(fetch.Result!.Text) : ListStamp.None;
        // some servers and gateways answer with a page, and no error, where a file is missing
        string? failure = fetch.Error ?? (answer.IsStamp ? null : "the answer is no stamp");
        if (failure == null)
            answered(answer);
        else
        {
            LoggerHelper.Error("load wConfig file error:" + failure + ",file:" + verName);
            run.Failed = true;
        }
    }

    static bool HasServer => !string.IsNullOrEmpty(GameConfig.resBaseUrl + GameConfig.dataBaseUrl + GameConfig.dbBaseUrl);

    /// <summary>Applies the list of a package that has replaced another one.</summary>
    /// <param name="isServerAway">Else a list without a stamp is one that the server does not have: it comes from packages alone.</param>
    IEnumerator ApplyPackage(ListStamps stamps, VerData.ResPos remoteType, bool isServerAway, Outcome step)
    {
        updateFitsPackage ??= FitsPackage();
        bool isOffered = stamps.Remote != ListStamp.None;
        bool updateIsNewer = isOffered || !isServerAway ? stamps.IsUpdateNewer : updateFitsPackage.Value;
        if (!isOffered && updateIsNewer && table.dbVer!.ContainsKey(VerTable.TableDatabaseId))
            yield break; // the installation stays as it is
        yield return Watched(ExtractOrig(stamps.List, remoteType, updateIsNewer, step), step);
        step.Failed =
            step.Failed
            || !SaveText(VersionLists.StampFile(stamps.List), (updateIsNewer ? stamps.Applied : stamps.Packaged).ToString())
            || !SaveText(VersionLists.PackageStampFile(stamps.List), stamps.PackageNote);
        listsChanged |= !step.Failed;
    }

    /// <summary>
    /// Returns whether the last update can stay in force without the server: some list of it is newer than the package, and the package has all
    /// files that the update has left to packages. Otherwise scripts would call what their other half does not have.
    /// </summary>
    bool FitsPackage() =>
        VersionLists.All.Any(list => ListStamps.Read(list.Name, ListStamp.None).IsUpdateNewer) && new FilePlaces(table).HasAllPackaged;

    bool SaveText(string file, string text) => SaveFile(file, Encoding.UTF8.GetBytes(text));

    /// <summary>
    /// Applies the packaged list: files that must lie in the writable root are unpacked there, the others stay where they are.
    /// </summary>
    /// <param name="updateIsNewer">Whether the server's list that was applied last is newer, and stays in force.</param>
    IEnumerator ExtractOrig(string verName, VerData.ResPos remoteType, bool updateIsNewer, Outcome step)
    {
        bool tables = verName == "ver_db";
        if (tables)
            ReportBIToolsUtil.onBIExternData("uncompress", "4", "");
        table.beginTrans();
        var places = new FilePlaces(table, updateIsNewer);
        List<VerData> files = [];
        yield return OnWorker(
            () => files = places.FollowPackage(File.ReadAllBytes(VersionLists.Packaged(verName)), remoteType),
            "get extract:",
            step
        );
        for (int i = 0; i < files.Count && !step.Failed; i++)
        {
            showInfo("正在释放文件,本过程不消耗流量！", (i + 1f) / files.Count);
            progressText.text = (i + 1) + "/" + files.Count;
            var data = files[i];
            yield return OnWorker(() => Extract(data, places), "fn:" + data.name + " wfn error :", step);
        }
        // the packaged list is in force now. The other one goes first, so that after an interruption its files do not count as here
        if (!step.Failed && !updateIsNewer)
            File.Delete(VersionLists.Saved(verName));
        yield return EndTransaction(step);
        if (tables)
            ReportBIToolsUtil.onBIExternData("uncompress_result", "5", step.Failed ? "fail" : "ok");
    }

    void Extract(VerData data, FilePlaces places)
    {
        string file = Folders.Streaming + "/" + data.GetFileName(false);
        if (!File.Exists(file))
        {
            LoggerHelper.Error("fn:" + file + " wfn error :not in the package");
            return;
        }
        byte[]? bytes = File.ReadAllBytes(file);
        if (data.packed)
            bytes = ZlibUtil.Decompress(bytes);
        if (bytes == null || !SaveFile(FileUtilNew.GetPersisitPath() + "/" + data.GetFileName(false), bytes))
            throw new IOException("cannot be stored");
        places.Unpacked(data);
    }

    /// <summary>Applies the server's list: changed files are marked for the download.</summary>
    IEnumerator DownVerFile(string baseUrl, string verName, VerData.ResPos remoteType, ListStamp remote, Outcome step)
    {
        var fetch = Get(baseUrl + "/" + verName + ".dat");
        yield return fetch;
        if (fetch.Error != null || CommonUtil.Md5Sum(fetch.Result!.Bytes) != remote.Checksum)
        {
            LoggerHelper.Error("cfgVer:" + verName + " cfgVer error :" + (fetch.Error ?? "wrong checksum"));
            step.Failed = true;
            yield break;
        }
        byte[] list = fetch.Result.Bytes;
        table.beginTrans();
        yield return OnWorker(
            () =>
            {
                // a list that was published with damage fails here, and the one in force stays
                new FilePlaces(table).FollowServer(list, remoteType);
                // before the commit: until the stamp follows, this list is not that of the stamp, and the rows may be of either
                step.Failed = !SaveFile(VersionLists.Saved(verName), list);
            },
            "error:",
            step
        );
        yield return EndTransaction(step);
        step.Failed = step.Failed || !SaveText(VersionLists.StampFile(verName), remote.ToString());
        listsChanged |= !step.Failed;
    }

    /// <summary>
    /// Deletes the downloads that nothing reads any more: those that a packaged copy has replaced, patches, whose tables were merged, and files
    /// that neither a row nor a list names. Other files in the writable root belong to the player or the scripts.
    /// </summary>
    /// <param name="isCurrent">Whether all lists were compared with the server's; else more files may get a row.</param>
    void DeleteLeftovers(Dictionary<string, int> listed, bool isCurrent)
    {
        foreach (var (file, id) in FindDownloads())
        {
            bool isOfUse = table.dbVer!.TryGetValue(id, out var row) ? IsRead(file, row) : listed.ContainsKey(id) || !isCurrent;
            if (!isOfUse && id != VerTable.TableDatabaseId && !IsUnfinished(file))
                FileUtilNew.DropPart(file);
        }
    }

    static bool IsRead(string file, VerData row) =>
        row.pos != (int)VerData.ResPos.ORIG && !row.IsMergedPatch && Path.GetFileName(file) == Path.GetFileName(row.StoredFile);

    static bool IsUnfinished(string file) => Path.GetFileName(file).Contains('.');

    /// <summary>Deletes the unfinished downloads of games that ended without notice.</summary>
    static void DeleteUnfinished()
    {
        foreach (var (file, _) in FindDownloads())
            if (FetchedFiles.IsAbandoned(file))
                FileUtilNew.DropPart(file);
    }

    /// <summary>Returns the downloaded files in the writable root, finished or not, each with its id.</summary>
    static IEnumerable<(string File, string Id)> FindDownloads()
    {
        var readable = new EnumerationOptions { IgnoreInaccessible = true }; // a folder of somebody else's must not stop the update
        return from folder in Directory.GetDirectories(FileUtilNew.GetPersisitPath(), "?", readable)
            from file in Directory.GetFiles(folder, "*", readable)
            let name = Path.GetFileName(file)
            let id = name.Length < 32 ? "" : name[..32]
            where VerData.IsMd5(id) && id[..1] == Path.GetFileName(folder)
            select (file, id);
    }

    /// <summary>Commits what a step has written, or undoes it after a failure.</summary>
    IEnumerator EndTransaction(Outcome step)
    {
        if (!step.Failed)
            yield return OnWorker(table.endTrans, "urllog commit transaction error:", step);
        if (step.Failed)
            yield return OnWorker(table.rollback, "urllog rollback transaction error:", step);
    }

    /// <summary>Runs work on a worker thread, so that the screen keeps moving. Nothing else touches the version table meanwhile.</summary>
    IEnumerator OnWorker(Action work, string failure, Outcome step)
    {
        while (worker is { IsCompleted: false })
            yield return null;
        var task = worker = Task.Run(work);
        while (!task.IsCompleted)
            yield return null;
        if (task.Exception == null)
            yield break;
        LoggerHelper.Error(failure + task.Exception.InnerException);
        step.Failed = true;
    }
}
