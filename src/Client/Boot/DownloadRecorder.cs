/// <summary>
/// Enters the finished files of a download run in the version table, so that the end of the program loses none. No transaction outlasts a
/// call: a paused run must not lock the table. One thread at a time.
/// </summary>
sealed class DownloadRecorder(VerTable table, DownResThread down)
{
    bool failed;

    /// <summary>Enters all files that the run has finished since the last call. Not for the main thread: a frame would wait for the disk.</summary>
    public void TakeFinished() => Record(down.TakeLoaded());

    /// <summary>
    /// Enters the remaining files after the run. Returns whether every file is stored and entered; the others keep their waiting rows.
    /// </summary>
    public bool Finish()
    {
        TakeFinished();
        // patches are entered all or none: after a failure all are fetched again, so that no older patch is merged over a newer one
        if (down.success)
            Record(down.getLoadedDb());
        return down.success && !failed;
    }

    void Record(List<VerData> finished)
    {
        if (finished.Count == 0)
            return;
        try
        {
            table.beginTrans();
            foreach (var data in finished)
            {
                data.pos = (int)VerData.ResPos.LOCAL;
                table.updateVerDb(data);
            }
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
