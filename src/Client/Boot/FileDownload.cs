using System.Net;
using CommonLib.zlib;

/// <summary>
/// One try to fetch a file: it is received, checked and unpacked beside its place. Runs on the worker that makes it.
/// </summary>
/// <param name="part">Where the file is received and unpacked.</param>
/// <param name="goesOn">Whether the run still wants the file.</param>
/// <param name="isSlowed">Whether the worker has to pause after each chunk, so that play stays smooth.</param>
sealed class FileDownload(VerData data, string part, DownloadProgress progress, Func<bool> goesOn, Func<bool> isSlowed)
{
    const int OK = 200;
    const int NOT_FOUND = 404;

    /// <summary>The speed in bytes a second above which a slowed worker pauses.</summary>
    const double THROTTLE = 512;

    /// <summary>The time in which a file must bring at least <see cref="LEAST_BYTES"/>, or the try is given up.</summary>
    const int WINDOW_MS = 15_000;
    const int LEAST_BYTES = 3000;

    /// <summary>What a file may bring beyond twice its listed length, since some servers list lengths that are not exact.</summary>
    const long SPARE_BYTES = 1 << 20;

    readonly string url = data.baseUrl + "/" + data.GetUrlName();
    int status;
    long received;

    /// <summary>Whether the body has come to its end, or was longer than wanted.</summary>
    bool isWhole;

    /// <summary>Whether the server has answered, be it with an error or with a part of the file.</summary>
    public bool IsAnswered => status != 0;

    /// <summary>Whether the server has said all that it had to say: the line holds, and another try may follow at once.</summary>
    public bool IsAnsweredInFull => isWhole || status is not (0 or OK);
    public bool IsMissing => status == NOT_FOUND;

    /// <summary>Whether the server has sent something else than the listed file.</summary>
    public bool IsOther => status == OK && isWhole;

    /// <summary>Why the try has failed, for the log.</summary>
    public string Reason { get; private set; } = "";
    public bool IsDiskFull { get; private set; }

    /// <summary>Returns whether the file lies ready to be stored.</summary>
    public bool Run(byte[] buffer)
    {
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(part)!);
            Receive(buffer);
            Check();
            Unpack();
            progress.EndFile(data.len, received);
            return true;
        }
        catch (Exception e)
        {
            Reason = status == OK ? $"download file :{url},{e.Message}" : $"download file err:{e.Message},status:{status},{url}";
            LoggerHelper.Debug($"{Reason},{e}");
            IsDiskFull = FileUtilNew.IsDiskFull(e);
            progress.EndFile(0, received);
            FileUtilNew.DropPart(part);
            FileUtilNew.DropPart(UnpackedPart);
            return false;
        }
    }

    string UnpackedPart => part + "2";

    void Receive(byte[] buffer)
    {
        LoggerHelper.Debug($"begin download  tsk name:{data.name},url:{url}");
        progress.BeginFile(data.len);
        (status, long length, var body) = Http.Open(url);
        using var _ = body;
        progress.Hear();
        if (status != OK)
            throw new IOException(((HttpStatusCode)status).ToString());
        LoggerHelper.Debug($"nama {data.name} content len:{data.len},realcontent:{length},lStartPos:0,url:{url}");
        using var file = File.Create(part);
        long started = Environment.TickCount64;
        long windowStart = started;
        long receivedBefore = 0;
        for (int n; (n = body.Read(buffer)) > 0; )
        {
            if (!goesOn())
                throw new OperationCanceledException();
            received += n;
            progress.Receive(n);
            if (data.len > 0 && received > 2L * data.len + SPARE_BYTES)
            {
                isWhole = true;
                throw new InvalidDataException($"the file is longer than the {data.len} bytes of its list");
            }
            file.Write(buffer, 0, n);
            if (Environment.TickCount64 - windowStart > WINDOW_MS)
            {
                if (received - receivedBefore < LEAST_BYTES)
                    throw new IOException("the answer is too slow");
                windowStart = Environment.TickCount64;
                receivedBefore = received;
            }
            if (isSlowed() && received * 1000.0 > THROTTLE * (Environment.TickCount64 - started))
                Thread.Sleep(10);
        }
        isWhole = true;
        LoggerHelper.Debug($"download ok tsk name:{data.name},url:{url}");
    }

    /// <summary>
    /// Refuses a download that does not match its checksum. Scripts and table patches must have one; other files may come without.
    /// </summary>
    void Check()
    {
        if (string.IsNullOrEmpty(data.ck))
        {
            if ((VerData.ResType)data.tp is VerData.ResType.LUA or VerData.ResType.DATA_UPDATE && !BuildSettings.AllowEmptyChecksum)
                throw new InvalidDataException("no checksum is listed");
            return;
        }
        string sum = CommonUtil.Md5File(part);
        if (sum != data.ck)
            throw new InvalidDataException($"name {data.name} checksum failed cur:{sum},expect:{data.ck},begin to delete file:{part}");
    }

    void Unpack()
    {
        if (data.packed)
        {
            ZlibUtil.Decompress(part, UnpackedPart, ZlibUtil.MostOf(new FileInfo(part).Length));
            File.Move(UnpackedPart, part, true);
        }
        if ((VerData.ResType)data.tp == VerData.ResType.LUA)
            data.fingerprint = Fingerprint.Of(File.ReadAllBytes(part), proven: true);
    }
}
