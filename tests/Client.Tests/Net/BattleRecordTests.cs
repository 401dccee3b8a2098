/*
 * Checks how BattleRecords walks through the records of a compressed block and how it joins a
 * block that arrives in parts. Walk compresses plain bytes and lists the records that come back,
 * while the join tests call Add part by part on one instance. Bad record data throws, whereas
 * parts that don't fit are dropped with a logged error and a null result.
 */
using CommonLib.zlib;
using Xunit;

public class BattleRecordTests : GameTest
{
    /// <summary>
    /// A record is a two-byte body length with the low byte first, then command, parameter and
    /// body. The second one reads 3, 0 as length 3, then 7/21 with the body 1, 2, 3.
    /// </summary>
    static readonly byte[] TwoRecords = [0, 0, 7, 20, 3, 0, 7, 21, 1, 2, 3];

    static List<string> Walk(byte[] inflated)
    {
        var found = new List<string>();
        // The two bytes after the compressed data must not disturb the walk.
        BattleRecords.Walk(
            [.. ZlibUtil.Compress(inflated)!, 9, 9],
            (byCmd, byParam, body) => found.Add($"{byCmd}/{byParam}:{Convert.ToHexString(body)}")
        );
        return found;
    }

    [Fact]
    public void Records_are_handed_out_one_after_the_other()
    {
        ExpectError("zlib uncompress error:");
        Assert.Equal(["7/20:", "7/21:010203"], Walk(TwoRecords));
        // Without its last byte the second record announces 3 bytes and has 2. The next case ends
        // in a length with no command behind it, and the last one is no zlib data at all.
        Assert.Throws<InvalidDataException>(() => Walk(TwoRecords[..^1]));
        Assert.Throws<InvalidDataException>(() => Walk([.. TwoRecords, 0, 0]));
        Assert.Throws<InvalidDataException>(() => BattleRecords.Walk([1, 2, 3], (_, _, _) => { }));
    }

    /// <summary>Each part is written as "video.part", and a video has three. The second argument lists the parts that get joined.</summary>
    [Theory]
    [InlineData("1.0 1.1 1.2", "012")]
    [InlineData("1.0 1.1 1.0 1.1 1.2", "012")] // the video is sent again from its start
    [InlineData("1.0 1.2", "")]
    [InlineData("1.0 1.1 1.1 1.2", "")]
    [InlineData("1.0 2.1 1.2", "")] // a part of another video
    [InlineData("1.1 1.2", "")]
    [InlineData("1.0 1.2 2.0 2.1 2.2", "012")]
    public void Parts_join_in_order_or_not_at_all(string parts, string joined)
    {
        // A video sent again from part 0 is taken silently, so that case expects no error. The
        // case with 2.0 joins its second video but still reports the first.
        if (joined == "" || parts.Contains("2.0"))
            ExpectError("dropped: part");
        var transfer = new BattleRecords();
        byte[]? whole = null;
        foreach (string part in parts.Split(' '))
            whole = transfer.Add((ulong)part[0], (uint)part[2] - '0', 3, [(byte)part[2]]) ?? whole;
        Assert.Equal(joined, string.Concat((whole ?? []).Select(b => (char)b)));
    }

    [Fact]
    public void Sizes_are_bounded()
    {
        ExpectError("battle record 1 dropped", "more than 10 bytes");
        int joined = BattleRecords.MostJoined;
        int inflated = BattleRecords.MostInflated;
        try
        {
            // Two parts of 6 bytes make 12, over the limit of 10, and TwoRecords inflates to 11
            // bytes, one over its limit. Both limits are static, so the finally block has to
            // restore them for other tests.
            BattleRecords.MostJoined = 10;
            BattleRecords.MostInflated = TwoRecords.Length - 1;
            var transfer = new BattleRecords();
            transfer.Add(1, 0, 2, new byte[6]);
            Assert.Null(transfer.Add(1, 1, 2, new byte[6]));
            Assert.Throws<InvalidDataException>(() => Walk(TwoRecords));
        }
        finally
        {
            BattleRecords.MostJoined = joined;
            BattleRecords.MostInflated = inflated;
        }
    }
}
