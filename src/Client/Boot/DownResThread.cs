using CommonLib.zlib;

/// <summary>
/// One download run: workers fetch the listed files, check them and store them in the writable root. The main thread polls it,
/// takes the finished records, and lets it merge the downloaded table patches at the end.
/// </summary>
public sealed partial class DownResThread
{
    const int TRIES = 3;
    const int BUFFER = 1 << 20;

    /// <summary>
    /// The download speed of one file, in bytes a second, above which a worker pauses after each chunk so that play stays smooth.
    /// </summary>
    const double THROTTLE = 512;

    /// <summary>The main thread takes this lock in every frame: never hold it for long.</summary>
    readonly Lock lockobj = new();
    readonly List<VerData> datas;
    readonly List<VerData> failed = [];
    readonly List<VerData> loaded = [];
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

    public volatile bool hideDown;
    public volatile bool pause;
    public volatile bool allspeed;
    public bool ready
    {
        get => _ready;
        set => _ready = value;
    }
    public bool success => _success;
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
            bool stored = Fetch(data, buffer);
            if (stop && !stored)
            {
                ready = true;
                return;
            }
            SetFinished(data, stored);
            LoggerHelper.Debug($"download cur:{curIdx},total:{datas.Count}");
        }
        LoggerHelper.Debug($"download end {state}");
        lock (lockobj)
        {
            if (--threadCount > 0)
                return;
            _success = failed.Count == 0;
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

    public void ShowFailList()
    {
        foreach (var data in failed)
            LoggerHelper.Error(data.name);
    }

    /// <summary>Ends the run at the next chunk; unfinished files are fetched by a later run.</summary>
    public void Stop() => stop = true;

    VerData? Next()
    {
        while (pause && !stop)
            Thread.Sleep(50);
        lock (lockobj)
            return !stop && curIdx < datas.Count ? datas[curIdx++] : null;
    }

    void SetFinished(VerData data, bool stored)
    {
        lock (lockobj)
        {
            if (!stored)
            {
                failed.Add(data);
                return;
            }
            missing?.Remove(data); // a later try has found the file
            bool isPatch = (VerData.ResType)data.tp == VerData.ResType.DATA_UPDATE;
            (isPatch ? loadedDb : loaded).Add(data);
        }
    }

    bool Fetch(VerData data, byte[] buffer)
    {
        for (int i = 0; i < TRIES && !stop; i++)
            if (downFile(data, buffer))
                return true;
        return false;
    }

    /// <summary>Makes one attempt to download, check and store a file.</summary>
    bool downFile(VerData data, byte[] buffer)
    {
        if (string.IsNullOrEmpty(data.baseUrl))
            return false;
        data.sub = 0;
        downName = data.name;
        string url = data.baseUrl + "/" + data.GetUrlName();
        string part = TargetOf(data) + ".tmp";
        long received = 0;
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(part)!);
            if (!Receive(url, part, data, buffer, ref received) || !Checksum(data, part))
                return false;
            Store(data, part);
            Interlocked.Add(ref downedContentLen, data.len - received); // the progress counts a finished file with its listed size
            return true;
        }
        catch (Exception e)
        {
            Interlocked.Add(ref downedContentLen, -received);
            FileUtilNew.DropPart(part);
            FileUtilNew.DropPart(UnpackedPart(part));
            LoggerHelper.Error("download file :" + url + "," + e);
            return false;
        }
    }

    bool Receive(string url, string part, VerData data, byte[] buffer, ref long received)
    {
        LoggerHelper.Debug($"begin download  tsk name:{data.name},url:{url}");
        curContLen = data.len;
        Interlocked.Exchange(ref curDownload, 0);
        var (status, length, body) = Http.Open(url);
        using var _ = body;
        if (status != 200)
        {
            if (status == 404)
                SetMissing(data);
            LoggerHelper.Error("download file err:,status:" + status + "," + url);
            return false;
        }
        LoggerHelper.Debug($"nama {data.name} content len:{curContLen},realcontent:{length},lStartPos:0,url:{url}");
        using var file = File.Create(part);
        long started = Environment.TickCount64;
        for (int n; (n = body.Read(buffer)) > 0; )
        {
            if (stop)
                return false;
            received += n;
            Interlocked.Add(ref curDownload, n);
            Interlocked.Add(ref downedContentLen, n);
            file.Write(buffer, 0, n);
            if (!allspeed && received * 1000.0 > THROTTLE * (Environment.TickCount64 - started))
                Thread.Sleep(10);
        }
        LoggerHelper.Debug($"download ok tsk name:{data.name},url:{url}");
        return !stop;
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
    /// Returns whether a download matches its checksum. Scripts and table patches must have one; other files may come without.
    /// </summary>
    static bool Checksum(VerData data, string fn)
    {
        if (string.IsNullOrEmpty(data.ck))
            return (VerData.ResType)data.tp is not (VerData.ResType.LUA or VerData.ResType.DATA_UPDATE) || BuildSettings.AllowEmptyChecksum;
        string sum = CommonUtil.Md5File(fn);
        if (sum == data.ck)
            return true;
        LoggerHelper.Debug($"name {data.name} checksum failed cur:{sum},expect:{data.ck},begin to delete file:{fn}");
        File.Delete(fn);
        return false;
    }

    void Store(VerData data, string part)
    {
        if (data.packed)
        {
            string unpacked = UnpackedPart(part);
            ZlibUtil.Decompress(part, unpacked);
            File.Move(unpacked, part, true);
        }
        if ((VerData.ResType)data.tp == VerData.ResType.LUA)
            data.fingerprint = Fingerprint.Of(File.ReadAllBytes(part), proven: true);
        string target = TargetOf(data);
        while (!TryReplace(part, target))
        {
            data.sub++;
            target = TargetOf(data);
            LoggerHelper.Debug($"new file:{target}");
        }
        Disk.FlushName(target); // else a power cut could leave the old file on the disk while the version table names the new one
        if ((VerData.ResType)data.tp != VerData.ResType.DATA_UPDATE)
            return;
        lock (lockobj)
        {
            updateDbs ??= [];
            updateDbs.Add((target, data));
        }
    }

    /// <summary>
    /// Replaces the target file. Returns false while somebody holds the old file open: the new one takes another name then.
    /// </summary>
    static bool TryReplace(string part, string target)
    {
        try
        {
            FileUtilNew.Replace(part, target);
            return true;
        }
        catch (IOException e) when (FileUtilNew.IsHeldOpen(e))
        {
            return false;
        }
    }

    static string UnpackedPart(string part) => part + "2";

    static string TargetOf(VerData data) => FileUtilNew.GetPersisitPath() + "/" + data.GetFileName(true);
}
