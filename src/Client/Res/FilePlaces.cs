using ResPos = VerData.ResPos;
using ResType = VerData.ResType;

/// <summary>
/// Decides where each file stands: whatever changes the position in a row of the version table is an event here. Until a file that is waited
/// for has come, the copy that served so far goes on serving.
/// <code>
/// event                                                the row then
/// the server's list names another checksum             waits; is packaged when the package has that very file
/// the server's list names the same, or not the file    stays: a list may name only what has changed
/// the download is stored, or the patch merged          is stored
/// the same, after another window has updated the row   waits
/// the server lacks the file (404), a list names it     waits, and the update fails
/// the server lacks it, no list in force names it       keeps the earlier copy: stored, else packaged; without one the row goes
/// another package, as new as the last update or newer  is packaged, whatever it was; a file that the package lacks waits
/// another package, older than the last update          stays; waits when its bytes lay in the earlier package only
/// the same, with a server that is behind the update    as for a newer package: what the update brought is not to be had any more
/// the same, without the server                         stays, if the package has all that the update lacks; else as for a newer package
/// the stored copy is damaged                           waits; is packaged when the package has that very file
/// </code>
/// Files of kind DATA are unpacked from the package and stored. The tables come from each package that has other ones, and the patches of a newer
/// update are merged into them again. One thread at a time, the one that uses the table.
/// </summary>
/// <param name="updateIsNewer">Whether the last update is newer than a package that is applied. What it has brought then stays in force.</param>
sealed class FilePlaces(VerTable table, bool updateIsNewer = false)
{
    /// <summary>What the package holds, by id.</summary>
    Dictionary<string, VerData> Packaged => field ??= VersionLists.ReadPackaged();

    /// <summary>The files that the server's lists in force name, each with the position that it has while it waits.</summary>
    Dictionary<string, ResPos> Offered => field ??= VersionLists.ReadOffered();

    /// <summary>Whether the package holds every file that the rows take from a package, with these very bytes.</summary>
    public bool HasAllPackaged =>
        table.dbVer!.Values.All(row => (ResPos)row.pos != ResPos.ORIG || IsPatch(row) || IsInPackage(row) || IsWithdrawn(row));

    /// <summary>Applies a newer list of the update server.</summary>
    public void FollowServer(byte[] list, ResPos remote)
    {
        int count = 0;
        bool mergesPatch = false;
        VerTable.walkVerData(
            list,
            record =>
            {
                if (record.id == VerTable.TableDatabaseId)
                    return;
                var row = RowOf(record.id);
                bool changed = row?.ck != record.ck;
                if (IsPatch(record))
                {
                    // patches replace whole tables: those that follow a new one in the list are merged again after it
                    mergesPatch |= changed || row!.IsWaiting;
                    changed = mergesPatch;
                }
                if (!changed)
                    return;
                Want(record, remote);
                count++;
            }
        );
        LoggerHelper.Debug($"urllog changed file cnt:{count}");
    }

    /// <summary>
    /// Applies a list of a package that has replaced another one. Returns the files of kind DATA that have to be unpacked; these are entered
    /// only then.
    /// </summary>
    public List<VerData> FollowPackage(byte[] list, ResPos remote)
    {
        // tables that were patched are not those of a package any more
        bool resetsTables = !updateIsNewer && table.dbVer!.Values.Any(row => row.IsMergedPatch);
        var toUnpack = new List<VerData>();
        VerTable.walkVerData(
            list,
            record =>
            {
                var row = RowOf(record.id);
                bool isTables = record.id == VerTable.TableDatabaseId;
                if (row != null && row.ck != record.ck && updateIsNewer && !isTables)
                    KeepInForce(row, remote);
                else if ((ResType)record.tp != ResType.DATA)
                    TakeFromPackage(record, row);
                else if (row?.ck != record.ck || !IsStored(row) || (isTables && resetsTables))
                    toUnpack.Add(record.clone());
            }
        );
        foreach (var row in table.dbVer!.Values.Where(row => !Packaged.ContainsKey(row.id) && RemoteOf(row) == remote).ToList())
            if (updateIsNewer)
                KeepInForce(row, remote);
            else if ((ResPos)row.pos == ResPos.ORIG || IsPatch(row))
                table.delVerDb(row);
        return toUnpack;
    }

    /// <summary>Enters a packaged file that was unpacked into the writable root.</summary>
    public void Unpacked(VerData data)
    {
        Set(data, ResPos.LOCAL);
        if (data.id != VerTable.TableDatabaseId)
            return;
        // an older package entered only those of its own patches that are still in force
        foreach (var patch in table.dbVer!.Values.Where(row => updateIsNewer && IsPatch(row) && !IsInPackage(row)).ToList())
            Set(patch.clone(), RemoteOf(patch));
    }

    /// <summary>
    /// Enters a download that lies in its place, or a patch that was merged. The file is an older one when another window of the game has updated
    /// since the download began.
    /// </summary>
    public void Stored(VerData data)
    {
        if (table.ReadRow(data.id) is { } row && row.ck != data.ck)
            Lost(row);
        else
            Set(data, ResPos.LOCAL);
    }

    /// <summary>Settles for what is on this device, when neither the server nor a list has the wanted file any more.</summary>
    public void GiveUp(VerData data)
    {
        var row = RowOf(data.id)?.clone();
        if (row == null)
            return;
        // no list has this checksum, so that whichever names the file again brings it anew
        row.ck = "";
        if (IsPatch(row) || File.Exists(row.StoredFile))
            Set(row, ResPos.LOCAL);
        else if (Packaged.TryGetValue(row.id, out var own) && own.ServesFromPackage)
            Set(own.clone(), ResPos.ORIG);
        else
            table.delVerDb(row);
    }

    /// <summary>Has a file fetched again whose stored copy was damaged and is deleted.</summary>
    public void Lost(VerData data)
    {
        if (data.IsWaiting)
            return;
        if ((ResType)data.tp == ResType.DATA && IsInPackage(data))
            File.Delete(VersionLists.PackageStampFile(VersionLists.NameOf(Packaged[data.id]))); // the next check unpacks it
        if (data is { ck: "", packed: true })
            GiveUp(data); // without a checksum no script is accepted
        else
            Want(data.clone(), RemoteOf(data));
    }

    /// <summary>
    /// Has a stored file fetched again that may be damaged, if the server has it. Returns whether it has. The file serves meanwhile.
    /// </summary>
    public bool Doubt(VerData data)
    {
        if (!Offered.TryGetValue(data.id, out var remote))
            return false;
        Set(data.clone(), remote);
        return true;
    }

    VerData? RowOf(string id) => table.dbVer!.GetValueOrDefault(id);

    /// <summary>Takes the packaged copy if it is the wanted file, and otherwise waits for the download.</summary>
    void Want(VerData record, ResPos remote)
    {
        if (IsInPackage(record) && record.ServesFromPackage)
        {
            Set(Packaged[record.id].clone(), ResPos.ORIG);
            return;
        }
        var row = RowOf(record.id);
        record.sub = row?.sub ?? 0;
        // an old download beside a packaged copy in use would serve in its place from now on
        if (row?.pos == (int)ResPos.ORIG && File.Exists(row.StoredFile))
            File.Delete(row.StoredFile);
        Set(record, remote);
    }

    /// <summary>Keeps what the last update has brought or left as it was, though the package that held it is gone.</summary>
    void KeepInForce(VerData row, ResPos remote)
    {
        // the stored tables contain the patches of the earlier package
        if (!row.IsWaiting && !IsStored(row) && !IsPatch(row))
            Want(row.clone(), remote);
    }

    void TakeFromPackage(VerData record, VerData? row)
    {
        bool comesLater = (ResType)record.tp is ResType.MODEL_DOWN or ResType.MODEL_INIT or ResType.UI_INIT;
        if (IsPatch(record) || File.Exists(record.PackagedFile))
            Set(record, ResPos.ORIG); // the packaged tables contain the patches
        else if (row?.ck == record.ck && (row.IsWaiting || IsStored(row)))
            return;
        else if (comesLater)
            Want(record, RemoteOfKind(record));
        else
            Set(record, ResPos.ORIG);
    }

    static bool IsPatch(VerData record) => (ResType)record.tp == ResType.DATA_UPDATE;

    /// <summary>Whether the package was made with this very file.</summary>
    bool IsInPackage(VerData record) => Packaged.TryGetValue(record.id, out var own) && own.ck == record.ck;

    /// <summary>
    /// Whether neither the package nor the update names a file any more. A list that the update had in common with the earlier package is gone with
    /// that: then nobody knows.
    /// </summary>
    bool IsWithdrawn(VerData row) =>
        !Packaged.ContainsKey(row.id)
        && !Offered.ContainsKey(row.id)
        && File.Exists(VersionLists.Saved(VersionLists.All.First(list => list.Remote == RemoteOfKind(row)).Name));

    /// <summary>Whether a file lies in the writable root. A merged patch lives on in the tables, also when its own file is gone.</summary>
    static bool IsStored(VerData row) => (ResPos)row.pos == ResPos.LOCAL && (row.IsMergedPatch || File.Exists(row.StoredFile));

    /// <summary>Returns the position that a file has while it waits: that of the list that names it.</summary>
    ResPos RemoteOf(VerData row)
    {
        if (row.IsWaiting)
            return (ResPos)row.pos;
        if (Offered.TryGetValue(row.id, out var remote))
            return remote;
        return Packaged.TryGetValue(row.id, out var own) ? (ResPos)own.pos : RemoteOfKind(row);
    }

    static ResPos RemoteOfKind(VerData record) =>
        (ResType)record.tp switch
        {
            ResType.MODEL or ResType.MODEL_DOWN or ResType.MODEL_INIT => ResPos.REMOTE_RES,
            ResType.DATA or ResType.DATA_UPDATE => ResPos.REMOTE_DB,
            _ => ResPos.REMOTE_DATA,
        };

    void Set(VerData record, ResPos pos)
    {
        record.pos = (int)pos;
        table.updateVerDb(record);
    }
}
