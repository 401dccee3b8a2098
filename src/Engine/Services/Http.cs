namespace Engine;

/// <summary>An answer from the web, or a file of the host's own.</summary>
public sealed class HttpAnswer
{
    internal HttpAnswer() { }
    public int Status => throw new NotImplementedException();
    public byte[] Bytes => throw new NotImplementedException();
    public string Text => throw new NotImplementedException();
    /// <summary>Null when it is no picture.</summary>
    public Texture2D? Picture => throw new NotImplementedException();
    /// <summary>The server answered with an error status.</summary>
    public bool IsHttpError => throw new NotImplementedException();
    /// <summary>There was no answer.</summary>
    public bool IsNetworkError => throw new NotImplementedException();
}

public static class Http
{
    /// <summary>
    /// Many run side by side. 0 seconds: no time-out. "file://" addresses only with <paramref name="ownAddress"/>: never for
    /// addresses that came from outside. <see cref="AsyncOp.Error"/> tells a failure; the answer is there with an error status too.
    /// </summary>
    public static AsyncOp<HttpAnswer> Get(string url, int timeoutSeconds = 0, bool ownAddress = false) => throw new NotImplementedException();

    /// <summary>For workers: blocks. "" on any failure.</summary>
    public static string Post(string url, byte[] body, string contentType = "application/x-www-form-urlencoded", int timeoutMs = 600_000) => throw new NotImplementedException();
    /// <summary>For workers: blocks, then hands over the body as a stream. Throws IOException; a status of 400 or more is an answer.</summary>
    public static (int Status, long Length, Stream Body) Open(string url, int connectMs = 15_000, int readMs = 5_000) => throw new NotImplementedException();
}
