using CommonLib.zlib;
using ProtoCmd;

namespace SampleServer;

/// <summary>Streams of recorded messages, as videos and check streams carry them.</summary>
public static class Records
{
    const int LongestPart = 30_000;

    /// <summary>
    /// Encodes a stream: each message follows its length, category and number, and the whole is deflated and cut into parts.
    /// </summary>
    public static byte[][] InParts(IEnumerable<ProtoMessage> messages)
    {
        var records = new MemoryStream();
        var body = new byte[ushort.MaxValue];
        foreach (ProtoMessage message in messages)
        {
            int length = message.Write(body);
            records.Write([(byte)length, (byte)(length >> 8), (byte)message.cmdVal, (byte)message.paramVal]);
            records.Write(body, 0, length);
        }
        return [.. ZlibUtil.Compress(records.ToArray())!.Chunk(LongestPart)];
    }

    /// <summary>Returns the check stream of a siege in which so many actions have failed, each a different check in turn.</summary>
    public static IEnumerable<stBattle2VerifyDebugInfoUserCmd> FailedChecks(uint actions)
    {
        byte[][] parts = InParts(Enumerable.Range(0, (int)actions).Select(FailedAction));
        return parts.Select(
            (data, i) =>
                new stBattle2VerifyDebugInfoUserCmd
                {
                    errCmdNum = actions,
                    part = (uint)i,
                    total = (uint)parts.Length,
                    size = (uint)data.Length,
                    data = data,
                }
        );
    }

    static stBattle2ActionUserCmd FailedAction(int number)
    {
        const int Checks = 46;
        ulong mask = 2ul << (number % Checks);
        return new() { actionTime = (uint)number * 100, @params = { 0, 0, (uint)(mask >> 32), (uint)mask } };
    }
}
