/// <summary>
/// Enters the finished files of a download run in the version table, so that the end of the program loses none. No transaction outlasts a
/// call: a paused run must not lock the table. One thread at a time.
/// </summary>
sealed class DownloadRecorder(VerTable table, DownResThread down)
{
    readonly FilePlaces places = new(table);
    bool failed;

    /// <summary>Enters all files that the run has finished since the last call. Not for the main thread: a frame would wait for the disk.</summary>
    public void TakeFinished() => Enter(down.TakeLoaded(), places.Stored);

    /// <summary>
    /// Enters the remaining files after the run. Returns whether every file is stored and entered; the others keep their waiting rows.
    /// </summary>
    public bool Finish()
    {
        TakeFinished();
        if (!down.success)
            GiveUpWithdrawn();
        // patches are entered all or none: after a failure all are fetched again, so that no older patch is merged over a newer one
        if (down.success)
            Enter(down.getLoadedDb(), places.Stored);
        return down.success && !failed;
    }

    /// <summary>
    /// Lets the run succeed without the files that neither the server nor a list has any more: they would fail every run. Only "not found"
    /// settles the matter; other bytes than the wanted ones may come from a gateway on the way.
    /// </summary>
    void GiveUpWithdrawn()
    {
        var listed = VersionLists.ReadPlaces();
        bool IsWithdrawn(VerData data) => !listed.ContainsKey(data.id);
        if (down.getMissing() is { } missing)
            Enter(missing.FindAll(IsWithdrawn), places.GiveUp);
        down.Excuse(IsWithdrawn);
    }

    void Enter(List<VerData> files, Action<VerData> enter)
    {
        if (files.Count == 0)
            return;
        try
        {
            table.BeginAlone();
            files.ForEach(enter);
            table.endTrans();
        }
        catch (Exception e)
        {
            failed = true;
            LoggerHelper.Error("record downloads error:" + e);
            table.rollback();
        }
    }
}
