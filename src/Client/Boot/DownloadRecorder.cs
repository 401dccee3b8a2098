/// <summary>Enters the finished files of a download run in the version table, a few a transaction.</summary>
sealed class DownloadRecorder
{
    const int PER_TRANSACTION = 10;

    readonly VerTable table;
    readonly DownResThread down;
    int count;

    public DownloadRecorder(VerTable table, DownResThread down)
    {
        (this.table, this.down) = (table, down);
        table.beginTrans();
    }

    /// <summary>Once a frame. True when a file had finished.</summary>
    public bool TakeOne()
    {
        var data = down.getLoaded();
        if (data.id == "")
            return false;
        SetLocal(data);
        if (++count <= PER_TRANSACTION)
            return true;
        table.endTrans();
        table.beginTrans();
        count = 0;
        return true;
    }

    /// <summary>After the run: the rest, the merged patches, and the files that the server does not have.</summary>
    public void Finish()
    {
        while (TakeOne()) { }
        foreach (var data in down.getLoadedDb())
            SetLocal(data);
        foreach (var data in down.getMissing() ?? [])
            table.delVerDb(data);
        table.endTrans();
    }

    void SetLocal(VerData data)
    {
        data.pos = (int)VerData.ResPos.LOCAL;
        table.updateVerDb(data);
    }
}
