using System.Diagnostics;
using System.Net;
using CommonLib.zlib;

/// <summary>
/// One download run: workers fetch the listed files, check them and store them in the writable root. The main thread polls it,
/// takes the finished records, and lets it merge the downloaded table patches at the end. A file is stored whole or not at all, so the run
/// may end at any moment.
/// </summary>
public sealed partial class DownResThread
{
    const int TRIES = 3;
    const int OK = 200;
    const int BUFFER = 1 << 20;

    /// <summary>
    /// The download speed of one file, in bytes a second, above which a worker pauses after each chunk so that play stays smooth.
    /// </summary>
    const double THROTTLE = 512;

    /// <summary>
    /// The tries in a row, of all workers, that may end without a whole answer: then the network is gone, and waiting for each of the other
    /// files would take hours.
    /// </summary>
    const int MOST_UNANSWERED = 4;

    /// <summary>The time in which a file must bring at least <see cref="LEAST_BYTES"/>, or it is given up.</summary>
    const int WINDOW_MS = 15_000;
    const int LEAST_BYTES = 3000;

    /// <summary>What a file may bring beyond twice its listed length, since some servers list lengths that are not exact.</summary>
    const long SPARE_BYTES = 1 << 20;

    /// <summary>
    /// Fetched files are stored as soon as so many have gathered, or when the last storing is so long ago: the disk takes nearly as long for
    /// one small file as for all, and the end of the program costs only what has gathered.
    /// </summary>
    const int BATCH = 200;
    const int BATCH_MS = 500;

    /// <summary>
    /// The end of an unfinished file's name. It holds the number of the process, since another game may fetch the same file.
    /// </summary>
    static readonly string partEnd = $".{Environment.ProcessId}.tmp";

    /// <summary>The main thread takes this lock in every frame: never hold it for long.</summary>
    readonly Lock lockobj = new();
    readonly List<VerData> datas;
    readonly List<(VerData data, string reason)> failed = [];

    /// <summary>Files that are fetched and checked, and still have to be flushed and renamed.</summary>
    List<(VerData data, string part)> fetched = [];

    /// <summary>Whether a worker is storing fetched files; the others leave theirs to it.</summary>
    bool storing;
    long lastStored = Environment.TickCount64;
    List<VerData> loaded = [];
    readonly List<VerData> loadedDb = [];
    List<VerData>? missing;
    int threadCount;
    int curIdx;
    readonly long totalContentLen;
    long downedContentLen;
    long curContLen;
    long curDownload;
    float lastDownLen;
    float lastByterateTm;
    float lastByterate;
    volatile bool stop;
    volatile bool _ready;
    volatile bool _success;
    volatile string downName = "";

    /// <summary>The tries in a row, of all workers, that ended without a whole answer.</summary>
    int unanswered;

    /// <summary>Whether any try was answered, be it with "not found".</summary>
    volatile bool answered;

    // why the run ends before all files are tried
    volatile bool cutOff;
    volatile bool diskFull;

    public volatile bool hideDown;
    public volatile bool pause;
    public volatile bool allspeed;
    public bool ready
    {
        get => _ready;
        set => _ready = value;
    }
    public bool success => _success;

    /// <summary>Whether a file did not fit on the disk, which ends the run.</summary>
    public bool IsDiskFull => diskFull;

    /// <summary>
    /// Whether the run ended early, because no server answers any more or the disk is full: another run would end in the same way.
    /// </summary>
    public bool GaveUp => cutOff || diskFull;
    public int CurIdx => Volatile.Read(ref curIdx);

    public DownResThread(List<VerData> datas, int threadCount)
    {
        this.datas = datas;
        this.threadCount = threadCount;
        totalContentLen = datas.Sum(data => (long)data.len);
    }

    /// <summary>Downloads files until none is left. Every worker thread runs this method.</summary>
    public void Down(object? state)
    {
        LoggerHelper.Debug($"begin down {state}");
        var buffer = new byte[BUFFER];
        while (Next() is { } data)
        {
            Fetch(data, buffer);
            StoreFetched(all: false);
            LoggerHelper.Debug($"download cur:{curIdx},total:{datas.Count}");
        }
        StoreFetched(all: true); // a worker that is storing now goes on with what this one leaves
        LoggerHelper.Debug($"download end {state}");
        lock (lockobj)
        {
            if (--threadCount > 0)
                return;
            _success = failed.Count == 0 && !HasEnded;
            cutOff |= !_success && !answered;
            ready = true;
        }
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

    public string getNowName() => downName;

    public float percent => totalContentLen < 1 ? 1 : Math.Min(Interlocked.Read(ref downedContentLen) / (float)totalContentLen, 1);
    public float CurPercent => curContLen < 1 ? 1 : Math.Min(Interlocked.Read(ref curDownload) / (float)curContLen, 1);

    /// <summary>The download speed in KB a second, measured anew every three seconds. Main thread.</summary>
    public float byterate
    {
        get
        {
            float now = Time.UnscaledNow;
            float down = Interlocked.Read(ref downedContentLen);
            if (lastByterateTm <= 0)
            {
                LoggerHelper.Debug($" get byterate begin:{now}");
                lastDownLen = down;
                lastByterateTm = now;
                return 0;
            }
            float elapsed = now - lastByterateTm;
            if ((elapsed <= 3 && lastByterate > 0) || elapsed <= 0)
                return lastByterate;
            lastByterate = (down - lastDownLen) / elapsed / 1024;
            if (elapsed > 3)
            {
                LoggerHelper.Debug($" get byterate change:{now}");
                lastDownLen = down;
                lastByterateTm = now;
            }
            return lastByterate;
        }
    }

    public string progressStr
    {
        get
        {
            if (hideDown)
                return "努力加载中......";
            long amount = Math.Min(Interlocked.Read(ref downedContentLen), totalContentLen);
            return totalContentLen <= 1 << 20
                ? string.Format("{0:0.##}KB/{1:0.##}KB", amount / 1024f, totalContentLen / 1024f)
                : string.Format("{0:0.##}MB/{1:0.##}MB", amount / 1048576f, totalContentLen / 1048576f);
        }
    }

    /// <summary>What came of one request. The status is 0 while the server has not answered.</summary>
    sealed class Answer
    {
        public int status;
        public long received;

        /// <summary>Whether the server has said all that it had to say, or more than was wanted: the network is there.</summary>
        public bool whole;
    }

    /// <summary>Logs each file that failed, once: every error line is also posted to the operator.</summary>
    public void ShowFailList()
    {
        foreach (var (data, reason) in failed)
            LoggerHelper.Error($"{reason},name:{data.name}");
    }

    /// <summary>Ends the run at the next chunk; unfinished files are fetched by a later run.</summary>
    public void Stop() => stop = true;

    bool HasEnded => stop || diskFull || cutOff;

    VerData? Next()
    {
        while (pause && !stop)
        {
            StoreFetched(all: true); // a pause may last until the program ends
            Thread.Sleep(50);
        }
        lock (lockobj)
            return !HasEnded && curIdx < datas.Count ? datas[curIdx++] : null;
    }

    void SetFailed(VerData data, string reason)
    {
        lock (lockobj)
            failed.Add((data, reason));
    }

    void Fetch(VerData data, byte[] buffer)
    {
        string reason = "download file :not tried";
        for (int i = 0; i < TRIES && !HasEnded; i++)
            if (DownFile(data, buffer, out reason))
                return;
        if (!stop)
            SetFailed(data, reason);
    }

    /// <summary>Makes one attempt to download and check a file. The file is then ready to be stored.</summary>
    bool DownFile(VerData data, byte[] buffer, out string reason)
    {
        reason = "download file :no address";
        if (string.IsNullOrEmpty(data.baseUrl))
            return false;
        data.sub = 0;
        downName = data.name;
        string url = data.baseUrl + "/" + data.GetUrlName();
        string part = TargetOf(data) + partEnd;
        var answer = new Answer();
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(part)!);
            Receive(url, part, data, buffer, answer);
            Check(data, part);
            Unpack(data, part);
            lock (lockobj)
            {
                missing?.Remove(data); // a later try has found the file
                fetched.Add((data, part));
            }
            // the progress counts a finished file with its listed size
            Interlocked.Add(ref downedContentLen, data.len - answer.received);
            return true;
        }
        catch (Exception e)
        {
            reason =
                answer.status == OK ? $"download file :{url},{e.Message}" : $"download file err:{e.Message},status:{answer.status},{url}";
            LoggerHelper.Debug($"{reason},{e}");
            Interlocked.Add(ref downedContentLen, -answer.received);
            FileUtilNew.DropPart(part);
            FileUtilNew.DropPart(UnpackedPart(part));
            diskFull |= FileUtilNew.IsDiskFull(e);
            return false;
        }
        finally
        {
            answered |= answer.whole;
            if (answer.whole)
                Interlocked.Exchange(ref unanswered, 0);
            else if (Interlocked.Increment(ref unanswered) >= MOST_UNANSWERED)
                cutOff = true;
        }
    }

    /// <summary>Downloads a file. Throws when that fails or the run is stopped.</summary>
    void Receive(string url, string part, VerData data, byte[] buffer, Answer answer)
    {
        LoggerHelper.Debug($"begin download  tsk name:{data.name},url:{url}");
        curContLen = data.len;
        Interlocked.Exchange(ref curDownload, 0);
        var (status, length, body) = Http.Open(url);
        using var _ = body;
        answer.status = status;
        if (status != OK)
        {
            answer.whole = true;
            if (status == 404)
                SetMissing(data);
            throw new IOException(((HttpStatusCode)status).ToString());
        }
        LoggerHelper.Debug($"nama {data.name} content len:{curContLen},realcontent:{length},lStartPos:0,url:{url}");
        using var file = File.Create(part);
        long started = Environment.TickCount64;
        long windowStart = started;
        long receivedBefore = 0;
        for (int n; (n = body.Read(buffer)) > 0; )
        {
            if (stop)
                throw new OperationCanceledException();
            answer.received += n;
            Interlocked.Add(ref curDownload, n);
            Interlocked.Add(ref downedContentLen, n);
            if (data.len > 0 && answer.received > 2L * data.len + SPARE_BYTES)
            {
                answer.whole = true;
                throw new InvalidDataException($"the file is longer than the {data.len} bytes of its list");
            }
            file.Write(buffer, 0, n);
            if (Environment.TickCount64 - windowStart > WINDOW_MS)
            {
                if (answer.received - receivedBefore < LEAST_BYTES)
                    throw new IOException("the answer is too slow");
                windowStart = Environment.TickCount64;
                receivedBefore = answer.received;
            }
            if (!allspeed && answer.received * 1000.0 > THROTTLE * (Environment.TickCount64 - started))
                Thread.Sleep(10);
        }
        answer.whole = true;
        LoggerHelper.Debug($"download ok tsk name:{data.name},url:{url}");
    }

    void SetMissing(VerData data)
    {
        lock (lockobj)
        {
            missing ??= [];
            if (!missing.Contains(data))
                missing.Add(data);
        }
    }

    /// <summary>
    /// Refuses a download that does not match its checksum. Scripts and table patches must have one; other files may come without.
    /// </summary>
    static void Check(VerData data, string fn)
    {
        if (string.IsNullOrEmpty(data.ck))
        {
            if ((VerData.ResType)data.tp is VerData.ResType.LUA or VerData.ResType.DATA_UPDATE && !BuildSettings.AllowEmptyChecksum)
                throw new InvalidDataException("no checksum is listed");
            return;
        }
        string sum = CommonUtil.Md5File(fn);
        if (sum != data.ck)
            throw new InvalidDataException($"name {data.name} checksum failed cur:{sum},expect:{data.ck},begin to delete file:{fn}");
    }

    static void Unpack(VerData data, string part)
    {
        if (data.packed)
        {
            string unpacked = UnpackedPart(part);
            ZlibUtil.Decompress(part, unpacked, ZlibUtil.MostOf(new FileInfo(part).Length));
            File.Move(unpacked, part, true);
        }
        if ((VerData.ResType)data.tp == VerData.ResType.LUA)
            data.fingerprint = Fingerprint.Of(File.ReadAllBytes(part), proven: true);
    }

    /// <summary>
    /// Stores what the workers have fetched. One worker at a time does this, while the others fetch on.
    /// </summary>
    /// <param name="all">Whether to store even a few files that have only just come.</param>
    void StoreFetched(bool all)
    {
        while (TakeBatch(all) is { } batch)
        {
            try
            {
                Store(batch);
            }
            finally
            {
                lock (lockobj)
                {
                    storing = false;
                    lastStored = Environment.TickCount64;
                }
            }
        }
    }

    /// <summary>Returns the files to store now; null when there are none, or too few, or another worker is storing.</summary>
    List<(VerData data, string part)>? TakeBatch(bool all)
    {
        lock (lockobj)
        {
            bool isDue = all || fetched.Count >= BATCH || Environment.TickCount64 - lastStored >= BATCH_MS;
            if (storing || fetched.Count == 0 || !isDue)
                return null;
            storing = true;
            var batch = fetched;
            fetched = [];
            return batch;
        }
    }

    /// <summary>
    /// Flushes the files, gives them their names and flushes these too: else a power cut could leave the old file on the disk while the
    /// version table names the new one.
    /// </summary>
    void Store(List<(VerData data, string part)> batch)
    {
        var stored = new List<VerData>();
        try
        {
            Disk.Flush(batch.Select(file => file.part));
            foreach (var (data, part) in batch)
                if (TryRename(data, part))
                    stored.Add(data);
            Disk.FlushNames(stored.Select(TargetOf));
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            diskFull |= FileUtilNew.IsDiskFull(e);
            foreach (var (data, part) in batch)
            {
                SetFailed(data, e.Message);
                FileUtilNew.DropPart(part);
            }
            return;
        }
        lock (lockobj)
            foreach (var data in stored)
                ((VerData.ResType)data.tp == VerData.ResType.DATA_UPDATE ? loadedDb : loaded).Add(data);
    }

    /// <summary>Renames a flushed file. While somebody holds the old one open, the new one takes another name.</summary>
    bool TryRename(VerData data, string part)
    {
        try
        {
            while (!TryReplace(part, TargetOf(data)))
            {
                data.sub++;
                LoggerHelper.Debug($"new file:{TargetOf(data)}");
            }
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            SetFailed(data, e.Message);
            FileUtilNew.DropPart(part);
            return false;
        }
    }

    /// <summary>
    /// Replaces the target file. Returns false while somebody holds the old file open: the new one takes another name then.
    /// </summary>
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

    /// <summary>Returns whether this is an unfinished file whose process has ended.</summary>
    public static bool IsAbandoned(string file) =>
        Path.GetFileName(file).Split('.') is [.., var process, "tmp" or "tmp2"] && !(int.TryParse(process, out int id) && IsRunning(id));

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

    static string UnpackedPart(string part) => part + "2";

    static string TargetOf(VerData data) => FileUtilNew.GetPersisitPath() + "/" + data.GetFileName(true);
}
