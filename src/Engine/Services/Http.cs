using System.Net;
using System.Net.Http.Headers;
using System.Net.Sockets;

namespace Engine;

public static class Http
{
    /// <summary>The content type of posted forms.</summary>
    public const string Form = "application/x-www-form-urlencoded";

    /// <summary>The longest answer in bytes, so that no server can fill the memory.</summary>
    const int MaxBytes = 64 << 20;

    const int MostRedirects = 5;

    static readonly HttpClient client = NewClient(followsRedirects: true);
    static readonly HttpClient stayingClient = NewClient(followsRedirects: false);

    /// <summary>
    /// Starts a GET request; many can run side by side. The time-out counts in whole seconds, at least one; 0 means none. "file://"
    /// addresses need <paramref name="ownAddress"/>, which must never be set for an address from outside. A failure sets
    /// <see cref="AsyncOp.Error"/>; after an HTTP error status the result still holds the answer.
    /// </summary>
    /// <param name="mostBytes">The longest answer in bytes; a longer answer of a server is a failure.</param>
    /// <param name="onlyFrom">An address whose scheme, host and port <paramref name="url"/> and every redirect must have.</param>
    public static AsyncOp<HttpAnswer> Get(
        string url,
        float timeoutSeconds = 0,
        bool ownAddress = false,
        int mostBytes = MaxBytes,
        string? onlyFrom = null
    )
    {
        var op = new AsyncOp<HttpAnswer>();
        _ = Task.Run(async () =>
        {
            var (answer, error) = await Answer(url, timeoutSeconds, ownAddress, mostBytes, onlyFrom).ConfigureAwait(false);
            op.Finish(answer, error);
        });
        return op;
    }

    /// <summary>Posts a body and returns the answer, or "" on any failure. Blocks, so call from a worker.</summary>
    public static string Post(string url, byte[] body, string contentType = Form, int timeoutMs = 600_000)
    {
        try
        {
            return Send(url, body, contentType, timeoutMs);
        }
        catch (IOException)
        {
            return "";
        }
    }

    /// <summary>
    /// Posts a body and returns the answer. Blocks, so call from a worker. Throws IOException on any failure, an error status included.
    /// </summary>
    /// <param name="mostBytes">The longest answer in bytes; a longer answer is a failure.</param>
    public static string Send(string url, byte[] body, string contentType, int timeoutMs, int mostBytes = MaxBytes)
    {
        try
        {
            using var stop = new CancellationTokenSource(timeoutMs);
            using var request = new HttpRequestMessage(HttpMethod.Post, url) { Content = new ByteArrayContent(body) };
            request.Content.Headers.ContentType = MediaTypeHeaderValue.Parse(contentType);
            using var response = client.Send(request, HttpCompletionOption.ResponseHeadersRead, stop.Token).EnsureSuccessStatusCode();
            byte[] answer = ReadBody(response.Content, mostBytes, stop.Token).GetAwaiter().GetResult();
            return Charset.Decode(answer, response.Content.Headers.ContentType?.CharSet);
        }
        catch (Exception e)
        {
            throw new IOException($"{url}: {Describe(e)}", e);
        }
    }

    /// <summary>
    /// Sends a GET request and returns the body as a stream. Blocks, so call from a worker. Throws IOException on failure, but returns a
    /// status of 400 or more like any other.
    /// </summary>
    public static (int Status, long Length, Stream Body) Open(string url, int connectMs = 15_000, int readMs = 5_000)
    {
        try
        {
            using var stop = new CancellationTokenSource(connectMs);
            using var request = new HttpRequestMessage(HttpMethod.Get, url);
            var response = client.Send(request, HttpCompletionOption.ResponseHeadersRead, stop.Token);
            return ((int)response.StatusCode, response.Content.Headers.ContentLength ?? -1, new TimedStream(response, readMs));
        }
        catch (Exception e)
        {
            throw new IOException($"{url}: {Describe(e)}", e);
        }
    }

    /// <param name="beforeBody">
    /// A callback that gets the body's length, if the server tells it, and may hold the body back. The time-out then starts anew.
    /// </param>
    internal static async Task<(HttpAnswer, string?)> Answer(
        string url,
        float timeoutSeconds,
        bool ownAddress,
        int mostBytes,
        string? onlyFrom = null,
        Func<long?, Task>? beforeBody = null
    )
    {
        try
        {
            if (!Uri.TryCreate(url, UriKind.Absolute, out var address))
                return (new(0, []), $"{url} is no address");
            if (address.IsFile && ownAddress)
                return (new(200, await File.ReadAllBytesAsync(address.LocalPath).ConfigureAwait(false)), null);
            if (address.Scheme is not ("http" or "https"))
                return (new(0, []), $"{url}: only http and https are allowed");
            var timeout =
                timeoutSeconds > 0 ? TimeSpan.FromSeconds((int)Math.Clamp(timeoutSeconds, 1, 1_000_000)) : Timeout.InfiniteTimeSpan;
            using var stop = new CancellationTokenSource(timeout);
            var asking =
                onlyFrom == null
                    ? client.GetAsync(address, HttpCompletionOption.ResponseHeadersRead, stop.Token)
                    : AskOnly(onlyFrom, address, stop.Token);
            using var response = await asking.ConfigureAwait(false);
            if (beforeBody?.Invoke(response.Content.Headers.ContentLength) is { IsCompleted: false } heldBack)
            {
                stop.CancelAfter(Timeout.InfiniteTimeSpan);
                await heldBack.ConfigureAwait(false);
                stop.CancelAfter(timeout);
            }
            byte[] bytes = await ReadBody(response.Content, mostBytes, stop.Token).ConfigureAwait(false);
            return (
                new((int)response.StatusCode, bytes, response.Content.Headers.ContentType?.CharSet),
                response.IsSuccessStatusCode ? null : $"{url}: {(int)response.StatusCode} {response.ReasonPhrase}"
            );
        }
        catch (HttpRequestException e) when (e.HttpRequestError == HttpRequestError.ConfigurationLimitExceeded)
        {
            return (new(0, []), $"{url}: the answer is too long, allowed are {mostBytes} bytes");
        }
        catch (Exception e)
        {
            return (new(0, []), $"{url}: {Describe(e)}");
        }
    }

    /// <summary>
    /// Reads a response's body. A body of known length is read straight into its array, because the HTTP library's own buffering copies the
    /// bytes and keeps the buffers in a pool.
    /// </summary>
    static async Task<byte[]> ReadBody(HttpContent content, int mostBytes, CancellationToken stop)
    {
        if (content.Headers.ContentLength is { } length && length <= mostBytes)
        {
            var bytes = new byte[length];
            var body = await content.ReadAsStreamAsync(stop).ConfigureAwait(false);
            await body.ReadExactlyAsync(bytes, stop).ConfigureAwait(false);
            return bytes;
        }
        await content.LoadIntoBufferAsync(mostBytes, stop).ConfigureAwait(false);
        return await content.ReadAsByteArrayAsync(stop).ConfigureAwait(false);
    }

    /// <summary>Follows redirects by hand, so that no request goes to another server.</summary>
    static async Task<HttpResponseMessage> AskOnly(string server, Uri address, CancellationToken stop)
    {
        for (int redirects = 0; redirects <= MostRedirects; redirects++)
        {
            if (!IsOnServer(address, server))
                throw new IOException($"{address.Scheme}://{address.Authority} is not the server of '{server}'");
            var response = await stayingClient.GetAsync(address, HttpCompletionOption.ResponseHeadersRead, stop).ConfigureAwait(false);
            if ((int)response.StatusCode is < 300 or >= 400 || response.Headers.Location is not { } next)
                return response;
            response.Dispose();
            address = new Uri(address, next);
        }
        throw new IOException($"more than {MostRedirects} redirects");
    }

    static bool IsOnServer(Uri address, string server) =>
        Uri.TryCreate(server, UriKind.Absolute, out var own)
        && address.Scheme == own.Scheme
        && address.IdnHost == own.IdnHost
        && address.Port == own.Port;

    static HttpClient NewClient(bool followsRedirects) =>
        new(
            new SocketsHttpHandler
            {
                PooledConnectionLifetime = TimeSpan.FromMinutes(2),
                AllowAutoRedirect = followsRedirects,
                Proxy = new ProxyForOthers(),
                ConnectCallback = Connect,
            }
        )
        {
            Timeout = Timeout.InfiniteTimeSpan,
            MaxResponseContentBufferSize = MaxBytes,
        };

    static async ValueTask<Stream> Connect(SocketsHttpConnectionContext context, CancellationToken stop) =>
        await AddressRace.Connect(context.DnsEndPoint.Host, context.DnsEndPoint.Port, stop).ConfigureAwait(false);

    static string Describe(Exception e) => e is OperationCanceledException ? "no answer in time" : e.InnerException?.Message ?? e.Message;

    /// <summary>The computer's proxy, which is never used for servers on this computer itself.</summary>
    sealed class ProxyForOthers : IWebProxy
    {
        readonly IWebProxy system = HttpClient.DefaultProxy;

        public ICredentials? Credentials
        {
            get => system.Credentials;
            set => system.Credentials = value;
        }

        public Uri? GetProxy(Uri destination) => IsBypassed(destination) ? null : system.GetProxy(destination);

        public bool IsBypassed(Uri host) => host.IsLoopback || system.IsBypassed(host);
    }

    /// <summary>A body that fails when nothing comes for a while.</summary>
    sealed class TimedStream(HttpResponseMessage response, int readMs) : Stream
    {
        readonly Stream body = response.Content.ReadAsStream();

        public override int Read(byte[] buffer, int offset, int count)
        {
            using var stop = new CancellationTokenSource(readMs);
            try
            {
                return body.ReadAsync(buffer.AsMemory(offset, count), stop.Token).AsTask().GetAwaiter().GetResult();
            }
            catch (OperationCanceledException)
            {
                throw new IOException($"nothing came for {readMs} ms");
            }
            catch (HttpRequestException e)
            {
                throw new IOException(e.Message, e);
            }
        }

        protected override void Dispose(bool disposing)
        {
            if (disposing)
                response.Dispose();
            base.Dispose(disposing);
        }

        public override bool CanRead => true;
        public override bool CanSeek => false;
        public override bool CanWrite => false;
        public override long Length => throw new NotSupportedException();
        public override long Position
        {
            get => throw new NotSupportedException();
            set => throw new NotSupportedException();
        }

        public override void Flush() { }

        public override long Seek(long offset, SeekOrigin origin) => throw new NotSupportedException();

        public override void SetLength(long value) => throw new NotSupportedException();

        public override void Write(byte[] buffer, int offset, int count) => throw new NotSupportedException();
    }
}
