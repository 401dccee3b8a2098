/// <summary>
/// Fetched pictures on the disk, with an index of what each file holds. It is never pruned. A cache that cannot be read or written
/// costs its entries and one error line, never a picture. Main thread.
/// </summary>
sealed class PictureCache
{
    const float TIMEOUT = 10;

    readonly string pictures;
    readonly string indexFile;
    readonly Func<IconCofng, string> format;
    readonly OrderedDictionary<string, IconCofng> acFileName = [];

    /// <param name="pictures">What stands before a picture's file name in its path.</param>
    /// <param name="parse">The entries of an index text.</param>
    /// <param name="format">An entry as it stands in the index, with its separator.</param>
    public PictureCache(string pictures, string indexFile, Func<string, IEnumerable<IconCofng>> parse, Func<IconCofng, string> format)
    {
        this.pictures = pictures;
        this.indexFile = indexFile;
        this.format = format;
        Guarded(() =>
        {
            Directory.CreateDirectory(Path.GetDirectoryName(pictures + "_")!);
            if (!File.Exists(indexFile))
                WriteIndex();
            foreach (var entry in parse(File.ReadAllText(indexFile)))
                acFileName[entry.msg] = entry;
        });
    }

    /// <summary>How a load ended: with a picture or with an error.</summary>
    public sealed class Result
    {
        public Texture2D? Picture;
        public string? Error;
    }

    /// <summary>The end of an address, as a plain file name.</summary>
    public static string FileNameOf(string address) => Folders.CleanName(LastSegment(address));

    public static string LastSegment(string address) => address[(address.LastIndexOf('/') + 1)..];

    /// <summary>Why a finished fetch has brought no picture; null when it has.</summary>
    public static string? FailureOf(AsyncOp<HttpAnswer> fetch) =>
        fetch.Error ?? (fetch.Result!.Picture == null ? "the answer is no picture" : null);

    /// <summary>From the disk when the index holds exactly this entry and its file loads; else from the address, to be kept.</summary>
    public IEnumerator Load(IconCofng wanted, string address, Result result)
    {
        if (acFileName.GetValueOrDefault(wanted.msg) == wanted)
        {
            var kept = Http.Get(FileUtilNew.FileAddress(pictures + wanted.fileName), TIMEOUT, ownAddress: true);
            yield return kept;
            if (FailureOf(kept) == null)
            {
                result.Picture = kept.Result!.Picture;
                yield break;
            }
        }
        var fetch = Http.Get(address, TIMEOUT);
        yield return fetch;
        result.Error = FailureOf(fetch);
        if (result.Error != null)
            yield break;
        result.Picture = fetch.Result!.Picture;
        Guarded(() => Store(wanted, fetch.Result.Bytes));
    }

    void Store(IconCofng entry, byte[] bytes)
    {
        // two addresses may end in the same name: the file holds only the last one's picture
        var outdated = acFileName.Values.Where(other => other.fileName.Equals(entry.fileName, StringComparison.OrdinalIgnoreCase)).ToList();
        foreach (var other in outdated)
            acFileName.Remove(other.msg);
        if (outdated.Count > 0)
            WriteIndex();
        FileUtilNew.WriteWhole(pictures + entry.fileName, bytes, flush: false);
        acFileName[entry.msg] = entry;
        WriteIndex();
    }

    void WriteIndex() =>
        FileUtilNew.WriteWhole(
            indexFile,
            System.Text.Encoding.UTF8.GetBytes(string.Concat(acFileName.Values.Select(format))),
            flush: false
        );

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
