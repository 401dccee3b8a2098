using System.Net.Sockets;

/// <summary>
/// Lets a connection end when nothing reaches the other side any more. A line that dies with a change of the network dies without a word,
/// and the system would go on trying for a quarter of an hour. The systems of both sides ask each other, not the programs: a server that
/// has nothing to say keeps its connection.
/// </summary>
static class LineWatch
{
    const int Tcp = 6;
    const int TcpUserTimeout = 18;

    /// <summary>Sets a socket up to fail after so many seconds without any sign of the other side. Call it before connecting.</summary>
    public static void Limit(Socket socket, int seconds)
    {
        int interval = Math.Max(1, seconds / 4);
        try
        {
            socket.SetSocketOption(SocketOptionLevel.Socket, SocketOptionName.KeepAlive, true);
            socket.SetSocketOption(SocketOptionLevel.Tcp, SocketOptionName.TcpKeepAliveTime, seconds - interval);
            socket.SetSocketOption(SocketOptionLevel.Tcp, SocketOptionName.TcpKeepAliveInterval, interval);
            socket.SetSocketOption(SocketOptionLevel.Tcp, SocketOptionName.TcpKeepAliveRetryCount, 3);
            // nobody asks while something sent waits for its confirmation: that has a limit of its own
            if (OperatingSystem.IsLinux())
                socket.SetRawSocketOption(Tcp, TcpUserTimeout, BitConverter.GetBytes(seconds * 1000));
        }
        catch (SocketException e)
        {
            LoggerHelper.Debug($"a dead connection will be noticed late:{e.Message}"); // an old system; the game can be played all the same
        }
    }
}
