using System.Text;
using CommonLib.zlib;

/// <summary>
/// The version lists. Three lists name all files. The packaged list is applied when the package is not the one that the rows were made from,
/// and then the server's, when it is newer than what was applied last. A list counts as applied only when everything that belongs to it is
/// stored.
/// </summary>
public partial class ResUpdate
{
    /// <summary>Checksum and version of a list; versions are compared as texts.</summary>
    readonly record struct ListStamp(string Checksum, string Version)
    {
        public static readonly ListStamp None = new("", "");

        public bool IsNewerThan(ListStamp other) => string.CompareOrdinal(Version, other.Version) > 0;

        public override string ToString() => Checksum + "," + Version;

        public static ListStamp Parse(string text)
        {
            string[] fields = text.Trim().Split(',');
            return new(fields[0], fields.Length > 1 ? fields[1] : "");
        }

        public static ListStamp Read(string file) => Parse(Encoding.UTF8.GetString(FileUtilNew.ReadOrEmpty(file)));
    }

    /// <summary>Whether a step has failed: tasks have no results of their own.</summary>
    sealed class Outcome
    {
        public bool Failed;
    }

    /// <summary>The work that uses the version table now, or did last.</summary>
    internal Task? worker;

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
        if (table.dbVer!.IsEmpty)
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

    IEnumerator CheckVerFile(string? baseUrl, string verName, VerData.ResPos remoteType, Outcome run)
    {
        ReportBIToolsUtil.onReportBiStartCounter(verName, "", "");
        var remote = ListStamp.None;
        if (!string.IsNullOrEmpty(baseUrl))
        {
            var fetch = Get(baseUrl + "/" + verName + ".info");
            yield return fetch;
            if (fetch.Error == null)
                remote = ListStamp.Parse(fetch.Result!.Text);
            else
            {
                LoggerHelper.Error("load wConfig file error:" + fetch.Error + ",file:" + verName);
                run.Failed = true;
            }
        }
        string stamp = VersionLists.StampFile(verName);
        var packaged = ListStamp.Read(Folders.Streaming + "/" + verName + ".info");
        var local = ListStamp.Read(stamp);
        LoggerHelper.Debug($"urllog {verName} remote:{remote} local:{local} orig:{packaged}");

        string madeFrom = VersionLists.PackageStampFile(verName);
        if (packaged != ListStamp.None && (local == ListStamp.None || packaged != ListStamp.Read(madeFrom)))
        {
            // a server that does not answer now is as new as what it sent last
            bool serverIsNewer = !string.IsNullOrEmpty(baseUrl) && (remote == ListStamp.None ? local : remote).IsNewerThan(packaged);
            var step = new Outcome();
            yield return Watched(ExtractOrig(verName, serverIsNewer, step), step);
            if (step.Failed || !SaveStamp(stamp, packaged) || !SaveStamp(madeFrom, packaged))
            {
                run.Failed = true;
                yield break;
            }
            listsChanged = true;
            local = packaged;
        }
        if (remote.Checksum == local.Checksum || !remote.IsNewerThan(local))
            yield break;
        var download = new Outcome();
        yield return Watched(DownVerFile(baseUrl!, verName, remoteType, remote, download), download);
        if (download.Failed || !SaveStamp(stamp, remote))
            run.Failed = true;
        else
            listsChanged = true;
    }

    bool SaveStamp(string file, ListStamp stamp) => SaveFile(file, Encoding.UTF8.GetBytes(stamp.ToString()));

    /// <summary>
    /// Applies the packaged list: files that must lie in the writable root are unpacked there, the others stay where they are.
    /// </summary>
    IEnumerator ExtractOrig(string verName, bool serverIsNewer, Outcome step)
    {
        bool tables = verName == "ver_db";
        if (tables)
            ReportBIToolsUtil.onBIExternData("uncompress", "4", "");
        table.beginTrans();
        List<VerData> files = [];
        yield return OnWorker(
            () => files = GetExtractList(File.ReadAllBytes(VersionLists.Packaged(verName)), serverIsNewer),
            "get extract:",
            step
        );
        for (int i = 0; i < files.Count && !step.Failed; i++)
        {
            showInfo("正在释放文件,本过程不消耗流量！", (i + 1f) / files.Count);
            progressText.text = (i + 1) + "/" + files.Count;
            var data = files[i];
            yield return OnWorker(() => Extract(data), "fn:" + data.name + " wfn error :", step);
        }
        yield return EndTransaction(step);
        if (!step.Failed)
            File.Delete(VersionLists.Saved(verName)); // the packaged list is in force now
        if (tables)
            ReportBIToolsUtil.onBIExternData("uncompress_result", "5", step.Failed ? "fail" : "ok");
    }

    /// <summary>
    /// Enters the packaged files in the version table. Returns the files of kind DATA that have to be unpacked; these are entered only then.
    /// </summary>
    /// <param name="serverIsNewer">
    /// Whether the server's list follows. Downloaded files then keep their rows, or all that are still right would be fetched again.
    /// </param>
    List<VerData> GetExtractList(byte[] data, bool serverIsNewer)
    {
        DropRowsOfOtherPackages();
        // tables that were patched are not those of a package any more
        bool resetsTables = !serverIsNewer && table.dbVer!.Values.Any(row => row.IsMergedPatch);
        var files = new List<VerData>();
        VerTable.walkVerData(
            data,
            record =>
            {
                var known = table.dbVer!.GetValueOrDefault(record.id);
                // a merged patch lives on in the tables, also when its file is gone
                bool isStored = known is { pos: (int)VerData.ResPos.LOCAL } && (known.IsMergedPatch || File.Exists(known.StoredFile));
                switch ((VerData.ResType)record.tp)
                {
                    case VerData.ResType.DATA:
                        if (!isStored || known!.ck != record.ck || (resetsTables && record.id == VerTable.TableDatabaseId))
                            files.Add(record.clone());
                        break;
                    case VerData.ResType.MODEL_DOWN or VerData.ResType.MODEL_INIT:
                        MarkChanged(record, VerData.ResPos.REMOTE_RES);
                        break;
                    case VerData.ResType.UI_INIT:
                        MarkChanged(record, VerData.ResPos.REMOTE_DATA);
                        break;
                    default: // the packaged tables contain the patches
                        if (!isStored || !serverIsNewer)
                            Mark(record, VerData.ResPos.ORIG);
                        break;
                }
            }
        );
        return files;
    }

    /// <summary>Deletes rows that say "packaged" of files that came with another package and are missing in this one.</summary>
    void DropRowsOfOtherPackages()
    {
        var packaged = VersionLists.ReadPackaged();
        foreach (var row in table.dbVer!.Values.Where(row => row.pos == (int)VerData.ResPos.ORIG && !packaged.ContainsKey(row.id)).ToList())
            table.delVerDb(row);
    }

    void Extract(VerData data)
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
        Mark(data, VerData.ResPos.LOCAL);
        if (data.id == VerTable.TableDatabaseId)
            table.ForgetPatches();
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
        yield return OnWorker(() => UpdateChangeFile(list, remoteType), "error:", step);
        yield return EndTransaction(step);
        if (!step.Failed)
            yield return OnWorker(() => step.Failed = !SaveFile(VersionLists.Saved(verName), list), "save list error:", step);
    }

    void UpdateChangeFile(byte[] data, VerData.ResPos remoteType)
    {
        var packaged = VersionLists.ReadPackaged();
        int count = 0;
        bool mergesPatch = false;
        VerTable.walkVerData(
            data,
            record =>
            {
                if (record.id == VerTable.TableDatabaseId)
                    return;
                var known = table.dbVer!.GetValueOrDefault(record.id);
                bool changed = known?.ck != record.ck;
                if ((VerData.ResType)record.tp == VerData.ResType.DATA_UPDATE)
                {
                    // patches replace whole tables: those that follow a new one in the list are merged again after it
                    mergesPatch |= changed || known!.IsWaiting;
                    changed = mergesPatch;
                }
                if (!changed)
                    return;
                if (packaged.TryGetValue(record.id, out var own) && own.ck == record.ck && own.ServesFromPackage)
                    ReturnToPackage(own);
                else
                    MarkWaiting(record, remoteType);
                count++;
            }
        );
        LoggerHelper.Debug($"urllog changed file cnt:{count}");
    }

    /// <summary>
    /// Drops what no list names any more: the server may have deleted it, and then every start would ask for it in vain. Where the package
    /// has a copy, that one serves again.
    /// </summary>
    void DropWithdrawn(Dictionary<string, int> listed)
    {
        var packaged = VersionLists.ReadPackaged();
        foreach (var row in table.dbVer!.Values.Where(row => row.pos != (int)VerData.ResPos.ORIG && !listed.ContainsKey(row.id)).ToList())
        {
            if (row.id == VerTable.TableDatabaseId)
                continue;
            if (packaged.TryGetValue(row.id, out var own) && own.ServesFromPackage)
                ReturnToPackage(own);
            else
            {
                table.delVerDb(row);
                FileUtilNew.DropPart(row.StoredFile);
            }
        }
    }

    /// <summary>
    /// Deletes the downloads that nothing reads any more: patches, whose tables were merged, and files that neither a row nor a list names.
    /// Other files in the writable root belong to the player or the scripts.
    /// </summary>
    void DeleteLeftovers(Dictionary<string, int> listed)
    {
        foreach (var (file, id) in FindDownloads())
            if (id != VerTable.TableDatabaseId && (table.dbVer!.TryGetValue(id, out var row) ? row.IsMergedPatch : !listed.ContainsKey(id)))
                FileUtilNew.DropPart(file);
    }

    /// <summary>Deletes the unfinished downloads of games that ended without notice.</summary>
    static void DeleteUnfinished()
    {
        foreach (var (file, _) in FindDownloads())
            if (DownResThread.IsAbandoned(file))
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

    void MarkChanged(VerData record, VerData.ResPos pos)
    {
        if (table.dbVer!.GetValueOrDefault(record.id)?.ck != record.ck)
            MarkWaiting(record, pos);
    }

    /// <summary>
    /// Marks a file for the download. The current copy stays in use until the new one is stored; if that is the packaged copy, an older
    /// download is deleted, or it would be used instead.
    /// </summary>
    void MarkWaiting(VerData record, VerData.ResPos pos)
    {
        var known = table.dbVer!.GetValueOrDefault(record.id);
        record.sub = known?.sub ?? 0;
        if (known?.pos == (int)VerData.ResPos.ORIG && File.Exists(known.StoredFile))
            File.Delete(known.StoredFile);
        Mark(record, pos);
    }

    void ReturnToPackage(VerData packaged)
    {
        if (table.dbVer!.GetValueOrDefault(packaged.id) is { } known)
            FileUtilNew.DropPart(known.StoredFile);
        Mark(packaged, VerData.ResPos.ORIG);
    }

    void Mark(VerData record, VerData.ResPos pos)
    {
        record.pos = (int)pos;
        table.updateVerDb(record);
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
