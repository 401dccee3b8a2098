using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;
using System.Text;

/// <summary>An update server on this computer that can fail in all the ways that matter.</summary>
public sealed class FileServer : IDisposable
{
    readonly TcpListener listener = new(IPAddress.Loopback, 0);

    public readonly ConcurrentDictionary<string, byte[]> Files = [];

    /// <summary>Paths that are answered with a redirect, and where it leads.</summary>
    public readonly ConcurrentDictionary<string, string> Moved = [];

    /// <summary>The paths that were requested, in order.</summary>
    public readonly ConcurrentQueue<string> Asked = [];

    /// <summary>The path and body of each POST request.</summary>
    public readonly ConcurrentQueue<(string path, byte[] body)> Posted = [];

    /// <summary>The name of a file whose download breaks off in the middle, together with the connection.</summary>
    public volatile string? Cut;

    /// <summary>The name of a file whose next download falls silent in the middle, while the connection stays open.</summary>
    public string? StallOnce;

    /// <summary>The name of a file that is answered later than all others.</summary>
    public volatile string? Late;

    /// <summary>When set, every request is refused without an answer.</summary>
    public volatile bool Away;

    /// <summary>The number of requests that are still refused without an answer, as when a line drops.</summary>
    public int Refused;

    /// <summary>How often the download of each file breaks off in the middle before the file comes whole.</summary>
    public volatile int Cuts;

    /// <summary>The name of a file that is answered once with "not found".</summary>
    public string? MissOnce;

    /// <summary>Whether a connection serves many requests, as with real servers. Without that, each failure is seen for itself.</summary>
    public bool KeepsConnections;

    public FileServer()
    {
        listener.Start();
        new Thread(Accept) { IsBackground = true }.Start();
    }

    public string Address => "http://" + listener.LocalEndpoint;

    public void Dispose() => listener.Stop();

    void Accept()
    {
        try
        {
            while (true)
            {
                var client = listener.AcceptTcpClient();
                // not on the thread pool: answers that wait to be read would take the threads that the client needs to read them
                new Thread(() => Serve(client)) { IsBackground = true }.Start();
            }
        }
        catch (SocketException) { }
        catch (InvalidOperationException) { } // stopped between two clients
    }

    void Serve(TcpClient client)
    {
        using var _ = client;
        try
        {
            client.NoDelay = true;
            var stream = client.GetStream();
            var reader = new StreamReader(stream, Encoding.Latin1); // a character a byte
            do Answer(stream, reader);
            while (KeepsConnections && reader.Peek() >= 0);
        }
        catch (IOException) { }
    }

    void Answer(NetworkStream stream, StreamReader reader)
    {
        string[] request = reader.ReadLine()!.Split(' ');
        string path = request[1].Split('?')[0].TrimStart('/');
        int length = 0;
        while (reader.ReadLine() is { Length: > 0 } header)
            if (header.StartsWith("Content-Length:", StringComparison.OrdinalIgnoreCase))
                length = int.Parse(header[15..]);
        if (request[0] == "POST")
        {
            var sent = new char[length];
            reader.ReadBlock(sent);
            Posted.Enqueue((path, Encoding.Latin1.GetBytes(sent)));
        }
        else
            Asked.Enqueue(path);
        if (Away || (Volatile.Read(ref Refused) > 0 && Interlocked.Decrement(ref Refused) >= 0))
            return;
        if (path == Late)
            Thread.Sleep(200);
        if (Moved.TryGetValue(path, out string? location))
        {
            stream.Write(
                Encoding.ASCII.GetBytes($"HTTP/1.1 302 Found\r\nLocation: {location}\r\nContent-Length: 0\r\nConnection: close\r\n\r\n")
            );
            return;
        }
        bool found = Files.TryGetValue(path, out byte[]? body);
        if (path == MissOnce && Interlocked.Exchange(ref MissOnce, null) != null)
            found = false;
        body = found ? body! : [];
        stream.Write(
            Encoding.ASCII.GetBytes(
                $"HTTP/1.1 {(found ? "200 OK" : "404 Not Found")}\r\nContent-Length: {body.Length}\r\n"
                    + (KeepsConnections ? "\r\n" : "Connection: close\r\n\r\n")
            )
        );
        bool isCut = path == Cut || (path.Contains('/') && Asked.Count(asked => asked == path) <= Cuts);
        bool isStalled = path == StallOnce && Interlocked.Exchange(ref StallOnce, null) != null;
        stream.Write(body, 0, isCut || isStalled ? body.Length / 2 : body.Length);
        if (isStalled)
            reader.Read(); // until the client gives up
    }
}
