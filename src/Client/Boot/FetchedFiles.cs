using System.Diagnostics;

/// <summary>
/// Puts the files that the workers of a download run have fetched in their places. The disk takes nearly as long for one small file as for
/// many, so they are stored in batches, by one worker at a time, while the others fetch on. Any thread.
/// </summary>
/// <param name="stored">Called with the files of a batch that lie in their places, also after a power cut.</param>
/// <param name="failed">Called for each file that could not be stored.</param>
sealed class FetchedFiles(Action<List<VerData>> stored, Action<VerData, Exception> failed)
{
    /// <summary>
    /// Files are stored as soon as so many have gathered, or when the last storing is so long ago: the end of the program costs only what has
    /// gathered.
    /// </summary>
    const int BATCH = 200;
    const int BATCH_MS = 500;

    static int runs;

    /// <summary>The number of the last run of this process; a run begins when its object is made.</summary>
    public static int LastRun => Volatile.Read(ref runs);

    /// <summary>
    /// The end of an unfinished file's name. It holds the numbers of the run and of the process: another game may fetch the same file, and so
    /// may a run that was stopped and still waits for a silent line.
    /// </summary>
    readonly string partEnd = $".{Interlocked.Increment(ref runs)}.{Environment.ProcessId}.tmp";

    readonly Lock gate = new();
    List<VerData> waiting = [];

    /// <summary>Whether a worker is storing files; the others leave theirs to it.</summary>
    bool storing;
    long lastStored = Environment.TickCount64;

    /// <summary>Returns where a file is received and unpacked before it takes its place.</summary>
    public string PartOf(VerData data) => FileUtilNew.GetPersisitPath() + "/" + data.GetUrlName() + partEnd;

    /// <summary>Returns whether this is an unfinished file whose process has ended.</summary>
    public static bool IsAbandoned(string file) =>
        Path.GetFileName(file).Split('.') is [.., var process, "tmp" or "tmp2"] && !(int.TryParse(process, out int id) && IsRunning(id));

    /// <summary>Takes a file that is fetched and checked; it lies at <see cref="PartOf"/>.</summary>
    public void Add(VerData data)
    {
        lock (gate)
            waiting.Add(data);
    }

    /// <summary>Stores what is due. A worker that is storing already goes on with it.</summary>
    /// <param name="all">Whether to store even a few files that have only just come.</param>
    public void Store(bool all)
    {
        while (TakeBatch(all) is { } batch)
        {
            try
            {
                Store(batch);
            }
            finally
            {
                lock (gate)
                {
                    storing = false;
                    lastStored = Environment.TickCount64;
                }
            }
        }
    }

    /// <summary>Returns the files to store now; null when there are none, or too few, or another worker is storing.</summary>
    List<VerData>? TakeBatch(bool all)
    {
        lock (gate)
        {
            bool isDue = all || waiting.Count >= BATCH || Environment.TickCount64 - lastStored >= BATCH_MS;
            if (storing || waiting.Count == 0 || !isDue)
                return null;
            storing = true;
            var batch = waiting;
            waiting = [];
            return batch;
        }
    }

    /// <summary>
    /// Flushes the files, gives them their names and flushes these too: else a power cut could leave the old file on the disk while the
    /// version table names the new one.
    /// </summary>
    void Store(List<VerData> batch)
    {
        try
        {
            Disk.Flush(batch.Select(PartOf));
            var placed = batch.FindAll(TryPlace);
            Disk.FlushNames(placed.Select(data => data.StoredFile));
            stored(placed);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            foreach (var data in batch)
                Drop(data, e);
        }
    }

    /// <summary>Gives a flushed file its name. While somebody holds the old file open, the new one takes another name.</summary>
    bool TryPlace(VerData data)
    {
        try
        {
            while (!TryReplace(PartOf(data), data.StoredFile))
            {
                data.sub++;
                LoggerHelper.Debug($"new file:{data.StoredFile}");
            }
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Drop(data, e);
            return false;
        }
    }

    static bool TryReplace(string part, string target)
    {
        try
        {
            FileUtilNew.Replace(part, target, flush: false);
            return true;
        }
        catch (IOException e) when (FileUtilNew.IsHeldOpen(e))
        {
            return false;
        }
    }

    void Drop(VerData data, Exception reason)
    {
        FileUtilNew.DropPart(PartOf(data));
        failed(data, reason);
    }

    static bool IsRunning(int process)
    {
        try
        {
            Process.GetProcessById(process).Dispose();
            return true;
        }
        catch (ArgumentException)
        {
            return false;
        }
    }
}
