using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;
using System.Runtime.InteropServices;
using System.Text;
using ProtoCmd;

/// <summary>The other end of game connections: accepts on a free loopback port and speaks the client's own frames.</summary>
internal sealed class GamePeer : IDisposable
{
    readonly TcpListener listener = new(IPAddress.Loopback, 0);
    readonly string? key;

    public GamePeer(string? key = null)
    {
        this.key = key;
        listener.Start();
        Port = ((IPEndPoint)listener.LocalEndpoint).Port;
        new Thread(Accept) { IsBackground = true }.Start();
    }

    public int Port { get; }
    public BlockingCollection<Line> Lines { get; } = [];

    /// <summary>Waits for the next connection and returns it.</summary>
    public Line Next() => Lines.TryTake(out Line? line, 60_000) ? line : throw new TimeoutException("Nobody connected.");

    public void Dispose() => listener.Dispose();

    void Accept()
    {
        try
        {
            while (true)
                Lines.Add(new Line(listener.AcceptTcpClient(), key));
        }
        catch (Exception e) when (e is SocketException or InvalidOperationException) { }
    }

    internal sealed class Line
    {
        readonly TcpClient client;
        readonly CmdBuilder codec = new();
        readonly BlockingCollection<ByteCmd> received = [];

        public Line(TcpClient client, string? key)
        {
            this.client = client;
            client.NoDelay = true;
            codec.SetKey(key);
            codec.recvCallback = cmd =>
            {
                if (cmd is ByteCmd raw)
                    received.Add(raw);
            };
            new Thread(Receive) { IsBackground = true }.Start();
        }

        /// <summary>The text header that came before the first frame.</summary>
        public string Header { get; private set; } = "";
        public bool IsClosed => received.IsAddingCompleted;

        public T Expect<T>()
            where T : ProtoMessage, new()
        {
            if (!received.TryTake(out ByteCmd? cmd, 60_000))
                throw new TimeoutException($"No {typeof(T).Name} came.");
            var message = new T();
            if ((message.cmdVal, message.paramVal) != (cmd.cmdVal, cmd.paramVal))
                throw new InvalidDataException($"{cmd.cmdVal}/{cmd.paramVal} came in place of {typeof(T).Name}.");
            message.Read(cmd.data);
            return message;
        }

        public void Send(BaseCmd cmd) => codec.write(client.GetStream(), cmd);

        public void Send(byte[] bytes) => client.GetStream().Write(bytes);

        public void Close() => client.Close();

        /// <summary>
        /// Cuts the line without a word: whatever the client's system sends from now on is dropped before this side's system sees it.
        /// </summary>
        public unsafe void Cut()
        {
            const int SocketLevel = 1;
            const int AttachFilter = 26;
            ulong acceptNothing = 6; // a filter program of one instruction: return 0
            ReadOnlySpan<ulong> program = [1, (ulong)&acceptNothing];
            client.Client.SetRawSocketOption(SocketLevel, AttachFilter, MemoryMarshal.AsBytes(program));
        }

        /// <summary>
        /// Reads the text header, if any, then frames. A frame's fourth byte has its highest bit set; no letter of a header has.
        /// </summary>
        void Receive()
        {
            try
            {
                NetworkStream stream = client.GetStream();
                var start = new byte[4];
                stream.ReadExactly(start);
                if (start[3] < 128)
                {
                    var text = new StringBuilder(Encoding.ASCII.GetString(start));
                    while (!text.ToString().EndsWith("\r\n\r\n"))
                        text.Append((char)stream.ReadByte());
                    Header = text.ToString();
                    start = [];
                }
                var rest = new Prefixed(start, stream);
                while (codec.read(rest)) { }
            }
            catch (Exception e) when (e is IOException or ObjectDisposedException) { }
            received.CompleteAdding();
        }
    }

    /// <summary>A stream that gives the bytes already taken, then the rest of the stream that they came from.</summary>
    sealed class Prefixed(byte[] start, Stream rest) : MemoryStream(start)
    {
        public override int Read(byte[] buffer, int offset, int count) =>
            Position < Length ? base.Read(buffer, offset, count) : rest.Read(buffer, offset, count);
    }
}
