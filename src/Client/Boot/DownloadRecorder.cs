/// <summary>
/// Enters the finished files of a download run in the version table, a few at once. No transaction outlasts a call: a paused run must
/// not lock the table.
/// </summary>
sealed class DownloadRecorder(VerTable table, DownResThread down)
{
    const int PER_TRANSACTION = 10;

    readonly List<VerData> finished = [];
    bool failed;

    /// <summary>Takes one finished file from the run; returns true when there was one. Called once a frame.</summary>
    public bool TakeOne()
    {
        var data = down.getLoaded();
        if (data != VerData.empty)
            finished.Add(data);
        if (finished.Count >= PER_TRANSACTION || down.pause)
            Record();
        return data != VerData.empty;
    }

    /// <summary>
    /// Enters the remaining files after the run. Returns whether every file is stored and entered; the others keep their waiting rows.
    /// </summary>
    public bool Finish()
    {
        while (TakeOne()) { }
        // patches are entered all or none: after a failure all are fetched again, so that no older patch is merged over a newer one
        if (down.success)
            finished.AddRange(down.getLoadedDb());
        Record();
        return down.success && !failed;
    }

    void Record()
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
            LoggerHelper.Error("record downloads error:" + e);
            table.rollback();
            failed = true;
        }
        finished.Clear();
    }
}
