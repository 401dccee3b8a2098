namespace Engine;

/// <summary>A picture from the web. Anybody may have made the file, so bytes and pixels have limits, and a worker decodes.</summary>
public sealed class WebPicture
{
    public const int MostBytes = 16 << 20;
    public const int MostSide = 4096;

    // however many are asked for together, so many files are in memory, and one is being unpacked
    static readonly SemaphoreSlim downloads = new(6);
    static readonly SemaphoreSlim decoder = new(1);

    WebPicture(Texture2D texture, byte[] file)
    {
        Texture = texture;
        Texture.Name = "download";
        File = file;
    }

    public Texture2D Texture { get; }

    /// <summary>What a cache should keep: the file as it came, or a PNG of the shrunk picture.</summary>
    public byte[] File { get; }

    /// <summary>Ends with a picture or with <see cref="AsyncOp.Error"/>, and logs nothing. Addresses as for <see cref="Http.Get"/>.</summary>
    /// <param name="keptSide">A picture with a longer side is shrunk to this.</param>
    public static AsyncOp<WebPicture> Get(string url, float timeoutSeconds, bool ownAddress = false, int keptSide = MostSide)
    {
        var op = new AsyncOp<WebPicture>();
        _ = Task.Run(async () =>
        {
            await downloads.WaitAsync().ConfigureAwait(false);
            try
            {
                var (answer, error) = await Http.Answer(url, timeoutSeconds, ownAddress, MostBytes).ConfigureAwait(false);
                op.Finish(error == null ? await DecodeInTurn(answer.Bytes, keptSide).ConfigureAwait(false) : null, error);
            }
            catch (Exception e)
            {
                op.Finish(null, "the answer cannot be shown: " + e.Message);
            }
            finally
            {
                downloads.Release();
            }
        });
        return op;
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
            return new(file.Decode(), bytes);
        var shrunk = file.DecodeShrunk(keptSide);
        return new(shrunk, shrunk.EncodePng());
    }
}
