/*
 * Accepts loopback connections on a background thread and gives each client a thread of its own,
 * on which the callback runs. Closing stops only the listening; accepted clients stay with the
 * callback.
 */
using System.Net;
using System.Net.Sockets;

namespace SampleServer;

/// <summary>A port on the loopback address that hands over connections, and can be closed and opened again.</summary>
public sealed class Port(int number, Action<TcpClient> accept) : IDisposable
{
    readonly Lock gate = new();
    TcpListener? listener;
    int number = number;

    public int Number => number;

    public void Open()
    {
        lock (gate)
        {
            if (listener != null)
                return;
            listener = new TcpListener(IPAddress.Loopback, number);
            listener.Server.SetSocketOption(SocketOptionLevel.Socket, SocketOptionName.ReuseAddress, true);
            listener.Start();
            // With number 0 the system picks a port; keeping its choice here makes a later
            // reopening listen on the same one.
            number = ((IPEndPoint)listener.LocalEndpoint).Port;
            // The thread keeps its own listener, so after a reopening the old loop cannot take
            // clients from the new one.
            var mine = listener;
            new Thread(() => Accept(mine)) { IsBackground = true, Name = "port " + number }.Start();
        }
    }

    void Accept(TcpListener from)
    {
        try
        {
            while (true)
            {
                var client = from.AcceptTcpClient();
                new Thread(() => accept(client)) { IsBackground = true, Name = "peer " + number }.Start();
            }
        }
        catch (Exception e) when (e is SocketException or ObjectDisposedException or InvalidOperationException) { }
    }

    public void Dispose()
    {
        lock (gate)
        {
            listener?.Stop();
            listener = null;
        }
    }
}
