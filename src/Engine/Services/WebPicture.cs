namespace Engine;

/// <summary>A picture from the web. Anybody may have made the file, so bytes and pixels have limits, and a worker decodes.</summary>
public sealed class WebPicture
{
    public const int MostBytes = 16 << 20;
    public const int MostSide = 8192;

    /// <summary>The most pixels of a picture that is not shrunk.</summary>
    const int MostPixels = PictureFile.MostPixels;

    /// <summary>The longest file that a cache of shrunk pictures keeps as it came: a file may hold far more than its pixels.</summary>
    const int MostBytesAsServed = 200 << 10;

    const int MostBytesWithoutTurn = 512 << 10;

    // however many pictures are requested together, only six long files are in memory, and only one file is being unpacked
    static readonly SemaphoreSlim longDownloads = new(6);
    static readonly SemaphoreSlim decoder = new(1);

    /// <summary>The length of the file before any shrinking.</summary>
    readonly int fetchedBytes;

    WebPicture(Texture2D texture, byte[] file, int fetchedBytes)
    {
        this.fetchedBytes = fetchedBytes;
        Texture = texture;
        Texture.Name = "download";
        File = file;
    }

    public Texture2D Texture { get; }

    /// <summary>What a cache should keep: the file as it came, or a PNG of the picture if that was shrunk or came in a long file.</summary>
    public byte[] File { get; }

    /// <summary>
    /// Downloads a picture. The operation ends with the picture or with <see cref="AsyncOp.Error"/>, and logs nothing. Addresses as for
    /// <see cref="Http.Get"/>.
    /// </summary>
    /// <param name="keptSide">A picture with a longer side is shrunk to this.</param>
    public static AsyncOp<WebPicture> Get(string url, float timeoutSeconds, bool ownAddress = false, int keptSide = MostSide)
    {
        var op = new AsyncOp<WebPicture>();
        op.Completed += () => op.Result?.MakeRoom();
        _ = Task.Run(() => Fetch(op, url, timeoutSeconds, ownAddress, keptSide));
        return op;
    }

    /// <summary>
    /// Downloads and decodes a picture. Only a body of large or unknown length waits for one of the <see cref="longDownloads"/>, so a
    /// silent or slow server holds up neither small pictures nor cached ones.
    /// </summary>
    static async Task Fetch(AsyncOp<WebPicture> op, string url, float timeoutSeconds, bool ownAddress, int keptSide)
    {
        bool tookTurn = false;
        Task TurnFor(long? length)
        {
            tookTurn = length is null or > MostBytesWithoutTurn;
            return tookTurn ? longDownloads.WaitAsync() : Task.CompletedTask;
        }
        try
        {
            var (answer, error) = await Http.Answer(url, timeoutSeconds, ownAddress, MostBytes, beforeBody: TurnFor).ConfigureAwait(false);
            op.Finish(error == null ? await DecodeInTurn(answer.Bytes, keptSide).ConfigureAwait(false) : null, error);
        }
        catch (Exception e)
        {
            op.Finish(null, "the answer cannot be shown: " + e.Message);
        }
        finally
        {
            if (tookTurn)
                longDownloads.Release();
        }
    }

    static async Task<WebPicture> DecodeInTurn(byte[] bytes, int keptSide)
    {
        await decoder.WaitAsync().ConfigureAwait(false);
        try
        {
            return Decode(bytes, keptSide);
        }
        finally
        {
            decoder.Release();
        }
    }

    static WebPicture Decode(byte[] bytes, int keptSide)
    {
        using var file = new PictureFile(bytes, MostSide);
        if (Math.Max(file.Width, file.Height) <= keptSide)
        {
            if (file.Width * file.Height > MostPixels)
                throw new InvalidDataException($"{file.Width} x {file.Height} pixels, allowed are {MostPixels}");
            var picture = file.Decode();
            byte[] kept = keptSide < MostSide && bytes.Length > MostBytesAsServed ? picture.EncodePng() : bytes;
            return new(picture, kept, bytes.Length);
        }
        var shrunk = file.DecodeShrunk(keptSide);
        return new(shrunk, shrunk.EncodePng(), bytes.Length);
    }

    /// <summary>
    /// Prompts garbage collections. Left to themselves, the collectors of scripts and host let a gigabyte of dropped pictures pile up.
    /// </summary>
    void MakeRoom()
    {
        int pixelBytes = 4 * Texture.Width * Texture.Height;
        LuaHost.Current?.CollectAsAfter(pixelBytes);
        Assets.NoteLetGo(pixelBytes + fetchedBytes);
    }
}
