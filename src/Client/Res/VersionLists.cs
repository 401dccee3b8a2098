using ResPos = VerData.ResPos;

/// <summary>
/// The version lists that lie on this device: those of the package, and those in force, which the update server may have replaced since. Any
/// thread.
/// </summary>
static class VersionLists
{
    /// <summary>The names of the lists, each with the position that its files have while they wait for their download.</summary>
    public static readonly (string Name, ResPos Remote)[] All =
    [
        ("ver_res", ResPos.REMOTE_RES),
        ("ver_data", ResPos.REMOTE_DATA),
        ("ver_db", ResPos.REMOTE_DB),
    ];

    public static string Packaged(string list) => Folders.Streaming + "/" + list + ".dat";

    /// <summary>Returns the path of the list that was last taken from the update server; without this file the packaged list is in force.</summary>
    public static string Saved(string list) => FileUtilNew.GetPersisitPath() + "/" + list + ".dat";

    /// <summary>
    /// Returns the path of the file that says which version of a list was applied last. Without that file the list is applied anew.
    /// </summary>
    public static string StampFile(string list) => FileUtilNew.GetPersisitPath() + "/" + list + ".info";

    /// <summary>
    /// Returns the path of the file that says from which package the rows of a list were made. "Packaged" means other bytes in another one.
    /// </summary>
    public static string PackageStampFile(string list) => FileUtilNew.GetPersisitPath() + "/" + list + ".package";

    /// <summary>
    /// The file that lies here while a list of the last update is missing, though the others may be applied. If the server takes the update back,
    /// these have to go back too.
    /// </summary>
    public static string MissingNote => FileUtilNew.GetPersisitPath() + "/ver.missing";

    /// <summary>Calls back with each record of a list; does nothing when there is no such file.</summary>
    public static void Walk(string file, Action<VerData> visit)
    {
        if (File.Exists(file))
            VerTable.walkVerData(File.ReadAllBytes(file), visit);
    }

    /// <summary>Returns the name of the list that a record of <see cref="ReadPackaged"/> is from.</summary>
    public static string NameOf(VerData packaged) => All.First(list => list.Remote == (ResPos)packaged.pos).Name;

    /// <summary>Returns the records of all packaged lists by id, each with the position that its list gives to files that wait.</summary>
    public static Dictionary<string, VerData> ReadPackaged()
    {
        var records = new Dictionary<string, VerData>();
        foreach (var (list, remote) in All)
            Walk(
                Packaged(list),
                record =>
                {
                    record.pos = (int)remote;
                    records.TryAdd(record.id, record.clone());
                }
            );
        return records;
    }

    /// <summary>Returns the ids that the server's lists name, as far as these are in force, each with the position that its list gives.</summary>
    public static Dictionary<string, ResPos> ReadOffered()
    {
        var offered = new Dictionary<string, ResPos>();
        foreach (var (list, remote) in All)
            WalkInForce(list, Saved(list), record => offered.TryAdd(record.id, remote));
        return offered;
    }

    /// <summary>Returns the ids that the lists in force name, each with its place in their order.</summary>
    public static Dictionary<string, int> ReadPlaces()
    {
        var places = new Dictionary<string, int>();
        foreach (var (list, _) in All)
            WalkInForce(list, File.Exists(Saved(list)) ? Saved(list) : Packaged(list), record => places.TryAdd(record.id, places.Count));
        return places;
    }

    /// <summary>As <see cref="Walk"/>. A damaged list is deleted and the call fails; the next check of the lists fetches it again.</summary>
    static void WalkInForce(string list, string file, Action<VerData> visit)
    {
        try
        {
            Walk(file, visit);
        }
        catch
        {
            File.Delete(StampFile(list));
            File.Delete(Saved(list));
            throw;
        }
    }
}
