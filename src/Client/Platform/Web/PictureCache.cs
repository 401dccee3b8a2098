using System.Text;

/// <summary>
/// A disk cache of fetched pictures, with an index of what each file holds. Beyond <see cref="MOST_BYTES"/> the least recently used
/// pictures go. When the cache cannot be read or written, one error is logged and its entries are lost, but pictures are still fetched.
/// Main thread only; workers read the index, and delete what is too much.
/// </summary>
sealed class PictureCache
{
    /// <summary>The size limit of an answer that only says where a picture is: the main thread parses such answers.</summary>
    public const int MOST_LOOKUP_BYTES = 64 << 10;

    /// <summary>The size limit of all files of a cache.</summary>
    public const long MOST_BYTES = 200 << 20;
    const float TIMEOUT = 10;

    readonly string pictures;
    readonly string indexFile;
    readonly Func<string, IEnumerable<IconCofng>> parse;
    readonly Func<IconCofng, string> format;

    /// <summary>The entries by what they are asked for, and their keys by file name, which no two entries share.</summary>
    readonly Dictionary<string, IconCofng> acFileName = [];
    readonly Dictionary<string, string> keyOfFile = new(StringComparer.OrdinalIgnoreCase);

    /// <summary>The worker that reads the index, or null before the first picture is asked for.</summary>
    Task? opening;
    Task cleaning = Task.CompletedTask;
    long bytes;

    /// <param name="pictures">The path prefix of the picture files: a file name is appended to it.</param>
    /// <param name="parse">Reads the entries of an index text.</param>
    /// <param name="format">Writes an entry for the index, with its separator.</param>
    public PictureCache(string pictures, string indexFile, Func<string, IEnumerable<IconCofng>> parse, Func<IconCofng, string> format)
    {
        this.pictures = pictures;
        this.indexFile = indexFile;
        this.parse = parse;
        this.format = format;
        Guarded(() =>
        {
            Directory.CreateDirectory(Path.GetDirectoryName(pictures + "_")!);
            if (!File.Exists(indexFile))
                File.WriteAllText(indexFile, "");
        });
    }

    /// <summary>How a load ended: with a picture or with an error.</summary>
    public sealed class Result
    {
        public Texture2D? Picture;
        public string? Error;
    }

    /// <summary>Returns the last segment of an address as a plain file name.</summary>
    public static string FileNameOf(string address) => Folders.CleanName(LastSegment(address));

    public static string LastSegment(string address) => address[(address.LastIndexOf('/') + 1)..];

    /// <summary>
    /// Loads a picture from the disk when the index holds exactly this entry and its file loads; else fetches the address and caches the
    /// picture.
    /// </summary>
    /// <param name="keptSide">A picture with a longer side is shrunk to so many pixels, on the disk too.</param>
    public IEnumerator Load(IconCofng wanted, string address, Result result, int keptSide = WebPicture.MostSide)
    {
        while (!Open().IsCompleted)
            yield return null;
        if (acFileName.GetValueOrDefault(wanted.msg) == wanted)
        {
            string file = pictures + wanted.fileName;
            var kept = WebPicture.Get(FileUtilNew.FileAddress(file), TIMEOUT, ownAddress: true, keptSide);
            yield return kept;
            if (kept.Error == null)
            {
                result.Picture = kept.Result!.Texture;
                Guarded(() => File.SetLastAccessTimeUtc(file, DateTime.UtcNow)); // some systems do not note it by themselves
                yield break;
            }
        }
        var fetch = WebPicture.Get(address, TIMEOUT, ownAddress: false, keptSide);
        yield return fetch;
        result.Error = fetch.Error;
        if (result.Error != null)
            yield break;
        result.Picture = fetch.Result!.Texture;
        Guarded(() => Store(wanted, fetch.Result.File));
    }

    /// <summary>Starts to read the index, once. Nobody may touch the entries until the returned task has ended.</summary>
    internal Task Open() => opening ??= Task.Run(() => Guarded(ReadIndex));

    internal void Store(IconCofng entry, byte[] file)
    {
        if (acFileName.GetValueOrDefault(entry.msg) is { } replaced)
            File.Delete(pictures + replaced.fileName);
        Forget(entry);
        // in this order, because no entry may ever find another one's picture, wherever the program ends
        File.Delete(pictures + entry.fileName);
        File.AppendAllText(indexFile, format(entry));
        FileUtilNew.WriteWhole(pictures + entry.fileName, file, flush: false);
        Enter(entry);
        if (Interlocked.Add(ref bytes, file.Length) <= MOST_BYTES || !cleaning.IsCompleted)
            return;
        Interlocked.Exchange(ref bytes, 0);
        cleaning = Task.Run(() => Guarded(() => Interlocked.Add(ref bytes, DeleteOldest(Files()))));
    }

    /// <summary>
    /// Reads the entries, and deletes files that no entry names. New entries are only appended, so the index is written anew here, without
    /// those that were replaced or whose files have gone.
    /// </summary>
    void ReadIndex()
    {
        string index = Encoding.UTF8.GetString(FileUtilNew.ReadOrEmpty(indexFile));
        foreach (var entry in parse(index))
        {
            Forget(entry);
            Enter(entry);
        }
        var files = Files();
        foreach (var file in files.Where(file => !keyOfFile.ContainsKey(NameOf(file))))
            file.Delete();
        files.RemoveAll(file => !keyOfFile.ContainsKey(NameOf(file)));
        bytes = DeleteOldest(files);
        var there = files.Select(NameOf).ToHashSet(StringComparer.OrdinalIgnoreCase);
        foreach (var entry in acFileName.Values.Where(entry => !there.Contains(entry.fileName)).ToList())
            Forget(entry);
        string current = string.Concat(acFileName.Values.Select(format));
        if (current != index)
            FileUtilNew.WriteWhole(indexFile, Encoding.UTF8.GetBytes(current), flush: false);
    }

    void Enter(IconCofng entry)
    {
        acFileName[entry.msg] = entry;
        keyOfFile[entry.fileName] = entry.msg;
    }

    /// <summary>
    /// Removes what the index holds for an entry's key and for its file: two addresses may end in the same name, and the file holds only the
    /// last one's picture.
    /// </summary>
    void Forget(IconCofng entry)
    {
        if (keyOfFile.Remove(entry.fileName, out string? other))
            acFileName.Remove(other);
        if (acFileName.Remove(entry.msg, out var replaced))
            keyOfFile.Remove(replaced.fileName);
    }

    List<FileInfo> Files() =>
        [.. new DirectoryInfo(Path.GetDirectoryName(pictures + "_")!).EnumerateFiles(Path.GetFileName(pictures) + "*")];

    string NameOf(FileInfo file) => file.Name[Path.GetFileName(pictures).Length..];

    /// <summary>
    /// When the files are larger than allowed, deletes the least recently used ones down to three quarters of that, and removes them from the
    /// list. Returns the size of the others. An entry whose file has gone is fetched again.
    /// </summary>
    static long DeleteOldest(List<FileInfo> files)
    {
        long sum = files.Sum(file => file.Length);
        if (sum <= MOST_BYTES)
            return sum;
        files.Sort((a, b) => a.LastAccessTimeUtc.CompareTo(b.LastAccessTimeUtc));
        int gone = 0;
        for (; sum > MOST_BYTES * 3 / 4; gone++)
        {
            sum -= files[gone].Length;
            files[gone].Delete();
        }
        files.RemoveRange(0, gone);
        return sum;
    }

    void Guarded(Action work)
    {
        try
        {
            work();
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            LoggerHelper.Error($"picture cache {indexFile} error:{e.Message}");
        }
    }
}
