/*
 * Times the command codec in memory and a full trip over a loopback connection. FrameThereAndBack
 * writes a command into a buffer and reads it back with the same codec. RoundTrip connects a
 * GameSocket to a local listener, where a background thread running Echo returns each frame
 * unchanged.
 */
using System.Buffers.Binary;
using System.Net;
using System.Net.Sockets;

namespace Bench.Quick;

internal static class NetFigures
{
    public static readonly Figure[] Figures =
    [
        new("frame: encode, encipher, decode 60 bytes", 500, "ns", FrameThereAndBack),
        new("command to the server and back, loopback", 200, "µs", RoundTrip),
    ];

    private static Reading FrameThereAndBack()
    {
        int received = 0;
        // A stream over a fixed array never grows, so the buffer is reused by all repeats without
        // new allocations.
        var stream = new MemoryStream(new byte[65536]);
        var codec = new CmdBuilder { recvCallback = _ => received++ };
        codec.SetKey("key");
        var cmd = new ByteCmd
        {
            cmdVal = 14,
            paramVal = 1,
            data = new byte[60],
        };
        return Figure.Nanoseconds(n =>
        {
            while (n-- > 0)
            {
                stream.Position = 0;
                codec.write(stream, cmd);
                // Cuts the stream at the end of the frame just written, so after the rewind read
                // finds this frame and no leftover bytes behind it.
                stream.SetLength(stream.Position);
                stream.Position = 0;
                codec.read(stream);
            }
        });
    }

    /// <summary>Times a command's round trip without the wait for the next frame: the queue is polled all the time.</summary>
    private static Reading RoundTrip()
    {
        // Port 0 lets the system pick a free one. The real number is known only after Start, which
        // is why it is read back from LocalEndpoint.
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        using var socket = new GameSocket { GSName = "bench" };
        socket.start("127.0.0.1", (uint)((IPEndPoint)listener.LocalEndpoint).Port);
        using TcpClient peer = listener.AcceptTcpClient();
        // Sends the echo at once instead of holding small packets back, which would distort the
        // time.
        peer.NoDelay = true;
        // A background thread does not keep the process alive if the echo is still waiting.
        new Thread(() => Echo(peer.GetStream())) { IsBackground = true }.Start();
        var cmd = new ByteCmd
        {
            cmdVal = 14,
            paramVal = 1,
            data = new byte[60],
        };
        return Figure.Nanoseconds(n =>
            {
                while (n-- > 0)
                {
                    socket.sendCmd(cmd);
                    // A null means that no reply is queued yet. One command is under way at a
                    // time, so each repeat is a full round trip.
                    while (socket.getCmd() == null)
                        Thread.Yield();
                }
            }) / 1000;
    }

    private static void Echo(NetworkStream stream)
    {
        // Room for the 4-byte header and the longest body its two length bytes can give: 4 +
        // 65,535 = 65,539.
        var frame = new byte[65540];
        try
        {
            while (true)
            {
                // A closed connection makes the read throw an IOException, or its subclass for the
                // end of a stream, and that is how the loop ends.
                stream.ReadExactly(frame, 0, 4);
                int length = BinaryPrimitives.ReadUInt16LittleEndian(frame);
                stream.ReadExactly(frame, 4, length);
                stream.Write(frame, 0, 4 + length);
            }
        }
        catch (IOException) { }
    }
}
