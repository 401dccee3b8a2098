using System.Buffers.Binary;
using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;
using System.Text;

/// <summary>
/// Sends texts to a test agent on this computer and logs its answers. A thread of its own sends and waits, so a silent agent holds up
/// nobody else. <see cref="TestSocket"/> is for any thread, the rest for the main one.
/// </summary>
public sealed class DebugAgentLink
{
    const int Port = 27019;
    const int HeaderSize = 4;
    const int LongestAnswer = 1024;

    static readonly BlockingCollection<byte[]> sendQueue = [];

    Socket? clientSocket;
    Thread? sendThread;
    CancellationTokenSource? stop;

    DebugAgentLink() { }

    public static DebugAgentLink Instance { get; } = new();

    /// <summary>Connects to the agent, unless the link is up. A failure reaches the caller, who may try again.</summary>
    public void init() => Connect(Port);

    /// <summary>Queues the text, prefixed with its length; the message waits until the link is up. The key is not sent.</summary>
    public void TestSocket(string key, string text)
    {
        if (!DeveloperSwitch.IsOn)
            return;
        byte[] message = [.. new byte[HeaderSize], .. Encoding.UTF8.GetBytes(text)];
        BinaryPrimitives.WriteInt32LittleEndian(message, message.Length - HeaderSize);
        sendQueue.Add(message);
    }

    public void Clean()
    {
        stop?.Cancel();
        clientSocket?.Dispose();
        stop = null;
        clientSocket = null;
        sendThread = null;
    }

    internal void Connect(int port)
    {
        if (!DeveloperSwitch.IsOn || sendThread is { IsAlive: true })
            return;
        Clean();
        var socket = clientSocket = new Socket(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp);
        socket.Connect(IPAddress.Loopback, port);
        stop = new CancellationTokenSource();
        var stopped = stop.Token;
        sendThread = new Thread(() => SendAll(socket, stopped)) { IsBackground = true, Name = "agent link" };
        sendThread.Start();
    }

    static void SendAll(Socket socket, CancellationToken stopped)
    {
        var answer = new byte[LongestAnswer];
        try
        {
            foreach (byte[] message in sendQueue.GetConsumingEnumerable(stopped))
            {
                socket.Send(message);
                int length = socket.Receive(answer);
                if (length == 0)
                    throw new SocketException((int)SocketError.ConnectionReset);
                LoggerHelper.Debug($"recStr  bytes {length}");
                LoggerHelper.Debug($"recStr {Encoding.UTF8.GetString(answer, HeaderSize, Math.Max(0, length - HeaderSize))}");
            }
        }
        catch (Exception e) when (e is SocketException or ObjectDisposedException or OperationCanceledException)
        {
            if (!stopped.IsCancellationRequested)
                LoggerHelper.Warning("The link to the test agent is lost: " + e.Message);
        }
    }
}
