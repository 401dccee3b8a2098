using System.Net.Sockets;

namespace SampleServer;

/// <summary>One connection of a client, with the client's own frame codec at this end too.</summary>
public sealed class Peer : IDisposable
{
    const int SplitDelayMs = 20;

    readonly TcpClient client;
    readonly Switches switches;
    readonly TimeProvider clock;
    readonly CmdBuilder codec = new();
    readonly MemoryStream frame = new();

    /// <summary>
    /// The pending writes and the closing of the connection, in order, each after its delay. The queue's lock guards all sending.
    /// </summary>
    readonly Queue<(int DelayMs, Action Step)> outbox = [];
    ITimer? delay;

    public string Zone { get; set; } = "";
    public string Account { get; set; } = "";
    public Playback? Battle { get; set; }

    /// <summary>Raised for each command that arrives, with its category, number and body.</summary>
    public event Action<Peer, ByteCmd>? Received;

    public Peer(TcpClient client, Switches switches, string? key, TimeProvider clock)
    {
        this.client = client;
        this.switches = switches;
        this.clock = clock;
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
        lock (outbox)
        {
            frame.SetLength(0);
            codec.write(frame, cmd);
            byte[] bytes = frame.ToArray();
            if (switches.BadLength)
            {
                switches.BadLength = false;
                bytes[0] = 1;
                bytes[1] = 0;
            }
            if (switches.CutAfter >= 0)
            {
                byte[] start = bytes[..Math.Min(bytes.Length, switches.CutAfter)];
                switches.CutAfter = -1;
                Enqueue(switches.SlowMs, () => Write(start));
                Enqueue(0, client.Close);
                return;
            }
            int first = switches.Split ? bytes.Length / 2 : bytes.Length;
            Enqueue(switches.SlowMs, () => Write(bytes.AsSpan(..first)));
            if (first < bytes.Length)
                Enqueue(SplitDelayMs, () => Write(bytes.AsSpan(first..)));
        }
    }

    /// <summary>Closes the connection after everything that was sent before has gone out.</summary>
    public void Dispose()
    {
        Battle?.Dispose();
        lock (outbox)
            Enqueue(0, client.Close);
    }

    void Enqueue(int delayMs, Action step)
    {
        outbox.Enqueue((delayMs, step));
        SendWhatIsDue();
    }

    void SendWhatIsDue()
    {
        while (delay == null && outbox.TryDequeue(out var next))
        {
            if (next.DelayMs == 0)
                next.Step();
            else
                delay = clock.After(next.DelayMs, () => EndDelay(next.Step));
        }
    }

    void EndDelay(Action step)
    {
        lock (outbox)
        {
            delay = null;
            step();
            SendWhatIsDue();
        }
    }

    void Write(ReadOnlySpan<byte> bytes)
    {
        try
        {
            client.GetStream().Write(bytes);
        }
        catch (Exception e) when (e is IOException or ObjectDisposedException or InvalidOperationException) { }
    }
}
