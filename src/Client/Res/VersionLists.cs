/// <summary>
/// What the version lists say that lie on this device: those of the package, and those in force, which the update server may have replaced
/// since. Any thread.
/// </summary>
static class VersionLists
{
    /// <summary>Returns the records of all packaged lists by id.</summary>
    public static Dictionary<string, VerData> ReadPackaged()
    {
        var records = new Dictionary<string, VerData>();
        foreach (var (list, _) in StoredFiles.Lists)
            if (Packaged(list) is var file && File.Exists(file))
                VerTable.walkVerData(File.ReadAllBytes(file), record => records.TryAdd(record.id, record.clone()));
        return records;
    }

    /// <summary>
    /// Returns the ids that the lists in force name, each with its place in their order. A damaged list is deleted and the call fails; the
    /// next check of the lists fetches it again.
    /// </summary>
    public static Dictionary<string, int> ReadPlaces()
    {
        var places = new Dictionary<string, int>();
        foreach (var (list, _) in StoredFiles.Lists)
        {
            string file = File.Exists(Saved(list)) ? Saved(list) : Packaged(list);
            if (!File.Exists(file))
                continue;
            try
            {
                VerTable.walkVerData(File.ReadAllBytes(file), record => places.TryAdd(record.id, places.Count));
            }
            catch
            {
                File.Delete(StoredFiles.StampFile(list));
                File.Delete(Saved(list));
                throw;
            }
        }
        return places;
    }

    /// <summary>Returns the path of the list that was last taken from the update server; without this file the packaged list is in force.</summary>
    public static string Saved(string list) => FileUtilNew.GetPersisitPath() + "/" + list + ".dat";

    static string Packaged(string list) => Folders.Streaming + "/" + list + ".dat";
}
