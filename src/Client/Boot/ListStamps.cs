using System.Text;

/// <summary>
/// The stamps of one version list, which decide what has to be applied: that of the server, or none while the server is away, that of the
/// package, and that of the list that was applied last.
/// </summary>
sealed record ListStamps(string List, ListStamp Remote, ListStamp Packaged, ListStamp Applied)
{
    public static ListStamps Read(string list, ListStamp remote) =>
        new(list, remote, ListStamp.Read(Folders.Streaming + "/" + list + ".info"), ListStamp.Read(VersionLists.StampFile(list)));

    /// <summary>What is noted of a package whose list was applied. Earlier clients do not read its end.</summary>
    public string PackageNote => Packaged + ",2";

    /// <summary>
    /// Whether the rows were made from another package. Those that an earlier client has made count as such: it could leave old downloads in
    /// force.
    /// </summary>
    public bool IsPackageNew =>
        Packaged != ListStamp.None
        && (
            Applied == ListStamp.None
            || Encoding.UTF8.GetString(FileUtilNew.ReadOrEmpty(VersionLists.PackageStampFile(List))) != PackageNote
        );

    /// <summary>Whether the last update is newer than the package, and may stay in force.</summary>
    public bool IsUpdateNewer
    {
        get
        {
            var update = Remote.Checksum == Applied.Checksum ? Remote : Applied; // the server may have given the same list a newer stamp
            // a server that is behind the update, as after a change of the channel, has none of the files that this package lacks
            bool isOffered = Remote == ListStamp.None || !update.IsNewerThan(Remote);
            return isOffered && update.IsNewerThan(Packaged) && IsSaved(update);
        }
    }

    /// <summary>Whether the server's list has to be applied.</summary>
    /// <param name="isUnfinished">
    /// Whether files of the last update are still missing. What a server that is behind it lacks would be missing for ever, so that all lists go
    /// back with the server.
    /// </param>
    public bool IsServerWanted(bool isUnfinished)
    {
        if (Remote == ListStamp.None)
            return false;
        bool isOther = Remote.Checksum != Applied.Checksum;
        return IsHalfApplied || (isOther && (Remote.IsNewerThan(Applied) || (isUnfinished && IsSaved(Applied))));
    }

    /// <summary>Whether a list of the server has come without its stamp: the program has ended between the two, and the rows may be of either.</summary>
    bool IsHalfApplied => File.Exists(VersionLists.Saved(List)) && !IsSaved(Applied);

    /// <summary>Returns whether the list of this stamp came from the server and is still here whole.</summary>
    bool IsSaved(ListStamp stamp) => CommonUtil.Md5Sum(FileUtilNew.ReadOrEmpty(VersionLists.Saved(List))) == stamp.Checksum;
}
