namespace Engine;

/// <summary>An answer from the web, or a file of the host's own.</summary>
public sealed class HttpAnswer
{
    Texture2D? picture;
    bool decoded;

    internal HttpAnswer(int status, byte[] bytes)
    {
        Status = status;
        Bytes = bytes;
    }

    /// <summary>0 when there was no answer.</summary>
    public int Status { get; }
    public byte[] Bytes { get; }
    public string Text => field ??= new StreamReader(new MemoryStream(Bytes)).ReadToEnd();

    /// <summary>Null when it is no picture. Decodes on the spot: for the player's own files. Others come as a <see cref="WebPicture"/>.</summary>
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

    /// <summary>The server answered with an error status.</summary>
    public bool IsHttpError => Status >= 400;

    /// <summary>There was no answer.</summary>
    public bool IsNetworkError => Status == 0;
}
