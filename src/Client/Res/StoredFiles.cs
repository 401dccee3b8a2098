using kq.res;
using SQLiteWrapper;
using ResPos = VerData.ResPos;

/// <summary>
/// Deals with downloaded or unpacked files that turn out damaged: such a file is deleted, the packaged copy serves meanwhile, and the next
/// update check fetches it anew. Main thread.
/// </summary>
static class StoredFiles
{
    /// <summary>
    /// Deletes the stored copy of a file and has it fetched again. What another window of the game has brought since this one read the table is no
    /// damage: this window then goes on with the newer files. Returns false on a failure, or when the stored copy is not the one in use.
    /// </summary>
    public static bool Discard(string id)
    {
        if (AssetLoader2.dbVer?.GetValueOrDefault(id) is not { Copy: VerData.CopyKind.Stored } data)
            return false;
        var table = new VerTable();
        try
        {
            table.prepareDb();
            table.BeginAlone();
            if (table.FollowOtherWindow(data))
                LoggerHelper.Warning($"another window has updated the game, this one goes on with the newer files:{data.name}");
            else
                GiveUp(data, table);
            table.endTrans();
            return true;
        }
        catch (Exception e)
        {
            LoggerHelper.Error($"discard {data.name} error:{e}");
            return false;
        }
        finally
        {
            table.Close();
        }
    }

    /// <summary>
    /// As <see cref="Discard"/>, for a bundle that has failed. A bundle that is exactly what the server sent stays, since another download
    /// would bring the same bytes; the packaged copy serves in its place.
    /// </summary>
    public static bool DiscardBundle(string id)
    {
        if (AssetLoader2.dbVer?.GetValueOrDefault(id) is not { Copy: VerData.CopyKind.Stored } data || !IsAsServed(data))
            return Discard(id);
        LoggerHelper.Error($"stored file is damaged as the server sent it, it will not be fetched again:{data.name}");
        data.servedFaulty = true;
        return true;
    }

    /// <summary>
    /// Discards whatever is damaged. Reads all stored files, so it is meant for a start that has failed: where one file is damaged, others
    /// may be.
    /// </summary>
    public static void DiscardDamaged()
    {
        string rows = VerTable.Path;
        if (File.Exists(rows) && SQLiteBase.HasFaults(rows))
        {
            LoggerHelper.Error("ver.ini is damaged, the next start makes it anew");
            SetAside(rows);
            return; // the lists are applied anew then, and whatever was downloaded is fetched again
        }
        // a row may change on the way, when another window of the game has updated
        foreach (string id in AssetLoader2.dbVer?.Keys ?? [])
            if (AssetLoader2.dbVer?.GetValueOrDefault(id) is { } data && HasWrongChecksum(data))
                Discard(id);
    }

    /// <summary>
    /// Returns whether a stored file differs from its checksum or fingerprint, reading the whole file. False for a file that is not stored,
    /// or of which too little is known.
    /// </summary>
    public static bool HasWrongChecksum(VerData data)
    {
        if (data is { IsStoredScript: true, fingerprint: { } print })
            return !print.Matches(FileUtilNew.ReadOrEmpty(data.StoredFile));
        // the checksum of a packed file is that of the bytes as they were served
        if ((ResPos)data.pos != ResPos.LOCAL || data.packed || data.ck == "")
            return false;
        return SumOf(data.StoredFile) != data.ck;
    }

    /// <summary>
    /// Gives a fingerprint to each script that was stored without one, taking the file as it is found. A script that looks cut short is
    /// asked for again, and serves meanwhile, since that is only a suspicion. Call it on the thread that uses the table.
    /// </summary>
    public static void AddFingerprints(VerTable table, List<VerData> scripts)
    {
        var places = new FilePlaces(table);
        foreach (var data in scripts.Select(script => script.clone()))
        {
            byte[] bytes = FileUtilNew.ReadOrEmpty(data.StoredFile);
            if (LooksCut(bytes, data.len) && places.Doubt(data))
                continue;
            data.fingerprint = Fingerprint.Of(bytes, proven: false);
            table.updateVerDb(data);
        }
    }

    /// <summary>
    /// Sets a table database aside that does not open; the running update check then unpacks it again and merges all patches anew.
    /// </summary>
    public static void CheckTableDatabase(VerTable table)
    {
        if (table.dbVer!.GetValueOrDefault(VerTable.TableDatabaseId) is not { pos: (int)ResPos.LOCAL } data)
            return;
        if (new FileInfo(data.StoredFile) is { Exists: true, Length: > 0 } && !SQLiteBase.IsDamaged(data.StoredFile))
            return;
        LoggerHelper.Error("data.db is damaged or missing, it is made anew");
        SetAside(data.StoredFile);
        // the stamps go first: an interruption between the two steps must not leave the package applied and the row gone
        foreach (var (list, _) in VersionLists.All)
            File.Delete(VersionLists.PackageStampFile(list));
        table.delVerDb(data);
    }

    /// <summary>
    /// Renames a damaged database, for whoever looks into the matter, and deletes its journal, which must not meet the new database.
    /// </summary>
    public static void SetAside(string database)
    {
        if (File.Exists(database))
            File.Move(database, database + ".damaged", true);
        if (File.Exists(database + "-journal"))
            File.Delete(database + "-journal");
    }

    static void GiveUp(VerData data, VerTable table)
    {
        LoggerHelper.Error($"stored file is damaged or missing, it will be fetched again:{data.name}");
        if (File.Exists(data.StoredFile))
            File.Delete(data.StoredFile);
        new FilePlaces(table).Lost(data);
    }

    static bool IsAsServed(VerData data) => (ResPos)data.pos == ResPos.LOCAL && SumOf(data.StoredFile) == data.ck;

    /// <summary>Returns a file's checksum; null for a file that is missing or that the disk cannot read.</summary>
    static string? SumOf(string file)
    {
        try
        {
            return CommonUtil.Md5File(file);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }

    /// <summary>
    /// Returns whether a script looks cut short. Packed anew, a whole script comes close to the length that was served; packers differ by
    /// less than a quarter.
    /// </summary>
    static bool LooksCut(byte[] script, int servedLength) => ZlibUtil.Compress(script)!.Length < servedLength * 0.75;
}
