using System.Net.Sockets;

namespace SampleServer;

/// <summary>One connection of a client, with the client's own frame codec at this end too.</summary>
public sealed class Peer : IDisposable
{
    readonly TcpClient client;
    readonly Switches switches;
    readonly CmdBuilder codec = new();
    readonly MemoryStream frame = new();

    public string Zone { get; set; } = "";
    public string Account { get; set; } = "";
    public Playback? Battle { get; set; }

    /// <summary>Commands that arrived, for tests: category, number, body.</summary>
    public event Action<Peer, ByteCmd>? Received;

    public Peer(TcpClient client, Switches switches, string? key)
    {
        (this.client, this.switches) = (client, switches);
        client.NoDelay = true;
        codec.SetKey(key);
        codec.recvCallback = cmd =>
        {
            if (cmd is ByteCmd raw)
                Received?.Invoke(this, raw);
        };
    }

    /// <summary>Reads until the connection ends.</summary>
    public void Run()
    {
        try
        {
            var stream = client.GetStream();
            while (codec.read(stream)) { }
        }
        catch (Exception e) when (e is IOException or ObjectDisposedException or InvalidOperationException or InvalidDataException) { }
        Dispose();
    }

    public void Send(BaseCmd cmd)
    {
        lock (frame)
        {
            frame.SetLength(0);
            codec.write(frame, cmd);
            byte[] bytes = frame.ToArray();
            if (switches.SlowMs > 0)
                Thread.Sleep(switches.SlowMs);
            if (switches.BadLength)
            {
                switches.BadLength = false;
                bytes[0] = 1;
                bytes[1] = 0;
            }
            try
            {
                Write(bytes);
            }
            catch (Exception e) when (e is IOException or ObjectDisposedException or InvalidOperationException) { }
        }
    }

    void Write(byte[] bytes)
    {
        var stream = client.GetStream();
        if (switches.CutAfter >= 0)
        {
            stream.Write(bytes, 0, Math.Min(bytes.Length, switches.CutAfter));
            switches.CutAfter = -1;
            Dispose();
            return;
        }
        int first = switches.Split ? bytes.Length / 2 : bytes.Length;
        stream.Write(bytes, 0, first);
        if (first == bytes.Length)
            return;
        Thread.Sleep(20);
        stream.Write(bytes, first, bytes.Length - first);
    }

    public void Dispose()
    {
        Battle?.Dispose();
        client.Close();
    }
}
