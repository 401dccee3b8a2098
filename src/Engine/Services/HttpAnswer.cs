namespace Engine;

/// <summary>An answer from the web, or a file of the host's own.</summary>
public sealed class HttpAnswer
{
    Texture2D? picture;
    bool decoded;

    readonly string? charset;

    internal HttpAnswer(int status, byte[] bytes, string? charset = null)
    {
        Status = status;
        Bytes = bytes;
        this.charset = charset;
    }

    /// <summary>The HTTP status; 0 when there was no answer.</summary>
    public int Status { get; }
    public byte[] Bytes { get; }
    public string Text => field ??= Charset.Decode(Bytes, charset);

    /// <summary>
    /// The answer as a texture; null when it is no picture. Decodes on the spot, so use it for the player's own files only; other pictures
    /// come as a <see cref="WebPicture"/>.
    /// </summary>
    public Texture2D? Picture
    {
        get
        {
            if (!decoded)
                picture = Texture2D.Decode(Bytes, "download");
            decoded = true;
            return picture;
        }
    }

    /// <summary>Whether the server answered with an error status.</summary>
    public bool IsHttpError => Status >= 400;

    /// <summary>Whether no answer came at all.</summary>
    public bool IsNetworkError => Status == 0;
}
