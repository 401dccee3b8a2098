using System.Net;
using System.Net.Sockets;

namespace Engine;

/// <summary>
/// Connects to whichever address of a server answers first. Of a server's IPv6 and IPv4 addresses one may be out of reach from here, and of
/// several servers with one name some may be off.
/// </summary>
public static class AddressRace
{
    /// <summary>The time that an address has for itself before the next one is tried beside it.</summary>
    const int HeadStartMs = 250;

    /// <summary>Connects to a server by name or address; throws the last failure when no address answers.</summary>
    /// <param name="prepare">Sets up each socket before it connects.</param>
    public static async Task<NetworkStream> Connect(string host, int port, CancellationToken stop, Action<Socket>? prepare = null)
    {
        var addresses = await HostNames.Find(host, stop).ConfigureAwait(false);
        try
        {
            return new NetworkStream(await Connect(addresses, port, stop, prepare).ConfigureAwait(false), ownsSocket: true);
        }
        catch
        {
            HostNames.Forget(host);
            throw;
        }
    }

    internal static async Task<Socket> Connect(
        IReadOnlyList<IPAddress> addresses,
        int port,
        CancellationToken stop,
        Action<Socket>? prepare = null
    )
    {
        using var over = CancellationTokenSource.CreateLinkedTokenSource(stop);
        var running = new List<Task<Socket>>();
        try
        {
            for (int next = 0; ; )
            {
                if (next < addresses.Count)
                    running.Add(Open(addresses[next++], port, prepare, over.Token));
                var headStart = Task.Delay(next < addresses.Count ? HeadStartMs : Timeout.Infinite, over.Token);
                var first = await Task.WhenAny([.. running, headStart]).ConfigureAwait(false);
                if (first is not Task<Socket> ended)
                {
                    stop.ThrowIfCancellationRequested();
                    continue;
                }
                running.Remove(ended);
                if (ended.IsCompletedSuccessfully || (running.Count == 0 && next == addresses.Count))
                    return await ended.ConfigureAwait(false);
            }
        }
        finally
        {
            over.Cancel();
            foreach (var late in running)
                _ = Discard(late);
        }
    }

    static async Task<Socket> Open(IPAddress address, int port, Action<Socket>? prepare, CancellationToken stop)
    {
        var socket = new Socket(address.AddressFamily, SocketType.Stream, ProtocolType.Tcp) { NoDelay = true };
        try
        {
            prepare?.Invoke(socket);
            await socket.ConnectAsync(address, port, stop).ConfigureAwait(false);
            return socket;
        }
        catch
        {
            socket.Dispose();
            throw;
        }
    }

    /// <summary>Closes a connection that came too late.</summary>
    static async Task Discard(Task<Socket> late)
    {
        try
        {
            (await late.ConfigureAwait(false)).Dispose();
        }
        catch (Exception e) when (e is SocketException or OperationCanceledException) { }
    }
}
