/// <summary>
/// A disk cache of fetched pictures, with an index of what each file holds; never pruned. When the cache cannot be read or written, one
/// error is logged and its entries are lost, but pictures are still fetched. Main thread only.
/// </summary>
sealed class PictureCache
{
    /// <summary>The size limit of an answer that only says where a picture is: the main thread parses such answers.</summary>
    public const int MOST_LOOKUP_BYTES = 64 << 10;
    const float TIMEOUT = 10;

    readonly string pictures;
    readonly string indexFile;
    readonly Func<IconCofng, string> format;
    readonly OrderedDictionary<string, IconCofng> acFileName = [];

    /// <param name="pictures">The path prefix of the picture files: a file name is appended to it.</param>
    /// <param name="parse">Reads the entries of an index text.</param>
    /// <param name="format">Writes an entry for the index, with its separator.</param>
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
        if (acFileName.GetValueOrDefault(wanted.msg) == wanted)
        {
            var kept = WebPicture.Get(FileUtilNew.FileAddress(pictures + wanted.fileName), TIMEOUT, ownAddress: true, keptSide);
            yield return kept;
            if (kept.Error == null)
            {
                result.Picture = kept.Result!.Texture;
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
