/// <summary>
/// One download run: workers fetch the listed files, check them and store them in the writable root. The main thread polls it,
/// takes the finished records, and lets it merge the downloaded table patches at the end. A file is stored whole or not at all, so the run
/// may end at any moment.
/// </summary>
public sealed partial class DownResThread
{
    /// <summary>How often a file is asked for when the server answers, but the file does not come whole or is not the listed one.</summary>
    const int TRIES = 3;
    const int BUFFER = 1 << 20;
    const int FIRST_WAIT_MS = 100;
    const int LONGEST_WAIT_MS = 2000;

    /// <param name="IsGone">Whether the server does not have the file, or not as it is listed.</param>
    readonly record struct Failure(VerData Data, string Reason, bool IsGone);

    /// <summary>Why a run ends before all files are tried.</summary>
    enum End
    {
        None,
        Stopped,
        NetworkGone,
        DiskFull,
    }

    /// <summary>
    /// The network counts as gone when no server has answered for so long. Until then files are asked for again and again: lines drop for
    /// seconds, and then many downloads fail at once. Tests have less patience.
    /// </summary>
    internal static int MostSilenceMs = 25_000;

    /// <summary>The main thread takes this lock in every frame: never hold it for long.</summary>
    readonly Lock lockobj = new();
    readonly List<VerData> datas;
    readonly DownloadProgress progress;
    readonly FetchedFiles files;
    readonly List<Failure> failed = [];
    List<VerData> loaded = [];
    readonly List<VerData> loadedDb = [];
    List<VerData>? missing;
    int threadCount;
    int curIdx;
    volatile End end;
    volatile bool _ready;
    volatile string downName = "";

    public volatile bool hideDown;
    public volatile bool pause;
    public volatile bool allspeed;
    public bool ready
    {
        get => _ready;
        set => _ready = value;
    }

    /// <summary>Whether every file is stored and, after the merge, every patch merged.</summary>
    public bool success
    {
        get
        {
            lock (lockobj)
                return ready && end == End.None && failed.Count == 0 && !mergeFailed;
        }
    }

    /// <summary>Whether a file did not fit on the disk, which ends the run.</summary>
    public bool IsDiskFull => end == End.DiskFull;

    /// <summary>
    /// Whether the run ended early, because no server answers any more or the disk is full: another run would end in the same way.
    /// </summary>
    public bool GaveUp => end is End.NetworkGone or End.DiskFull;
    public int CurIdx => Volatile.Read(ref curIdx);

    public DownResThread(List<VerData> datas, int threadCount)
    {
        this.datas = datas;
        this.threadCount = threadCount;
        progress = new DownloadProgress(datas.Sum(data => (long)data.len));
        files = new FetchedFiles(AddStored, FailToStore);
    }

    /// <summary>Downloads files until none is left. Every worker thread runs this method.</summary>
    public void Down(object? state)
    {
        LoggerHelper.Debug($"begin down {state}");
        var buffer = new byte[BUFFER];
        while (Next() is { } data)
        {
            Fetch(data, buffer);
            files.Store(all: false);
            LoggerHelper.Debug($"download cur:{CurIdx},total:{datas.Count}");
        }
        files.Store(all: true); // a worker that is storing now goes on with what this one leaves
        LoggerHelper.Debug($"download end {state}");
        lock (lockobj)
            if (--threadCount == 0)
                ready = true;
    }

    /// <summary>Takes one finished record; returns <see cref="VerData.empty"/> when none waits.</summary>
    public VerData getLoaded()
    {
        lock (lockobj)
        {
            if (loaded.Count == 0)
                return VerData.empty;
            var data = loaded[^1];
            loaded.RemoveAt(loaded.Count - 1);
            return data;
        }
    }

    /// <summary>Whether finished records wait to be taken.</summary>
    public bool HasLoaded
    {
        get
        {
            lock (lockobj)
                return loaded.Count > 0;
        }
    }

    /// <summary>Takes all finished records.</summary>
    public List<VerData> TakeLoaded()
    {
        lock (lockobj)
        {
            var taken = loaded;
            loaded = [];
            return taken;
        }
    }

    // read the downloaded patches and the missing files only once the run is ready
    public List<VerData> getLoadedDb() => loadedDb;

    /// <summary>Returns the failed files that the server does not have (status 404); null when there were none.</summary>
    public List<VerData>? getMissing() => missing;

    /// <summary>
    /// Lets the run succeed without the files that the server does not have as they are wanted, as far as that is no fault of the server.
    /// </summary>
    public void Excuse(Predicate<VerData> isWithdrawn)
    {
        lock (lockobj)
            failed.RemoveAll(failure => failure.IsGone && isWithdrawn(failure.Data));
    }

    public string getNowName() => downName;

    public float percent => progress.Part;
    public float CurPercent => progress.FilePart;

    /// <summary>The download speed in KB a second, measured anew every three seconds. Main thread.</summary>
    public float byterate => progress.MeasureRate();
    public string progressStr => hideDown ? "努力加载中......" : progress.Text;

    /// <summary>Logs each file that failed, once: every error line is also posted to the operator.</summary>
    public void ShowFailList()
    {
        foreach (var failure in failed)
            LoggerHelper.Error($"{failure.Reason},name:{failure.Data.name}");
    }

    /// <summary>Ends the run at the next chunk; unfinished files are fetched by a later run.</summary>
    public void Stop() => EndBy(End.Stopped);

    /// <summary>Ends the run. Of several reasons the first one counts, but a stop is always heeded.</summary>
    void EndBy(End reason)
    {
        lock (lockobj)
            if (end == End.None || reason == End.Stopped)
                end = reason;
    }

    VerData? Next()
    {
        while (pause && end == End.None)
        {
            files.Store(all: true); // a pause may last until the program ends
            Thread.Sleep(50);
        }
        lock (lockobj)
            return end == End.None && curIdx < datas.Count ? datas[curIdx++] : null;
    }

    void AddStored(List<VerData> stored)
    {
        lock (lockobj)
            foreach (var data in stored)
                ((VerData.ResType)data.tp == VerData.ResType.DATA_UPDATE ? loadedDb : loaded).Add(data);
    }

    void SetFailed(VerData data, string reason, bool isGone = false)
    {
        lock (lockobj)
            failed.Add(new Failure(data, reason, isGone));
    }

    void FailToStore(VerData data, Exception e)
    {
        SetFailed(data, e.Message);
        if (FileUtilNew.IsDiskFull(e))
            EndBy(End.DiskFull);
    }

    /// <summary>
    /// Fetches a file. Answers are counted, and silence is measured: a try that nobody has answered says nothing about the file.
    /// </summary>
    void Fetch(VerData data, byte[] buffer)
    {
        if (string.IsNullOrEmpty(data.baseUrl))
        {
            SetFailed(data, "download file :no address");
            return;
        }
        data.sub = 0;
        downName = data.name;
        long heard = Environment.TickCount64;
        int wait = FIRST_WAIT_MS;
        int answers = 0;
        while (end == End.None)
        {
            var download = new FileDownload(data, files.PartOf(data), progress, goesOn: () => end == End.None, isSlowed: () => !allspeed);
            if (download.Run(buffer))
            {
                files.Add(data);
                return;
            }
            if (download.IsAnswered)
            {
                answers++;
                heard = Environment.TickCount64;
            }
            bool isSilent = Environment.TickCount64 - heard >= MostSilenceMs;
            if (answers == TRIES || isSilent || download.IsDiskFull)
            {
                Fail(data, download);
                if (isSilent && progress.LastAnswer <= heard)
                    EndBy(End.NetworkGone);
                return;
            }
            if (download.IsAnsweredInFull)
                continue;
            files.Store(all: true); // the line may stay away until the player ends the game
            Thread.Sleep(wait);
            wait = Math.Min(wait * 2, LONGEST_WAIT_MS);
        }
    }

    void Fail(VerData data, FileDownload download)
    {
        if (download.IsMissing)
            lock (lockobj)
                (missing ??= []).Add(data);
        SetFailed(data, download.Reason, isGone: download.IsMissing || download.IsOther);
        if (download.IsDiskFull)
            EndBy(End.DiskFull);
    }
}
