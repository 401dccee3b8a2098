/*
 * Measures two ways that battle data takes through the client. Count builds one long battle and
 * walks its bytes repeatedly, handing the records to Fight1CmdHandler. Replay compresses a made-up
 * stream of equal records and lets BattleFightUserCmdProcessor open it for a script that counts
 * the calls. Both prepare and check their input before the timing starts, so that a battle without
 * a start or a video that does not open throws instead of looking fast.
 */
using CommonLib.zlib;
using Engine;
using Fight1Cmd;
using ProtoCmd;

namespace Bench.Quick;

/// <summary>The sample's recorded battle, lengthened, from its records to its statistics.</summary>
internal static class StatisticsFigures
{
    private const int Commands = 2000;

    public static readonly Figure[] All =
    [
        new("a battle of 2,000 commands is counted", 5, "ms", () => ModelFigures.InGame(Count)),
        new("a video of 60,000 records reaches the scripts", 200, "ms", () => Replay(BattleRecords.MostRecords)),
        new("  one of 20,000", null, "ms", () => Replay(20_000)),
    ];

    /// <summary>Replays a video to a script that only counts, so this is the client's part alone.</summary>
    private static Reading Replay(int records)
    {
        // A record is a header of 4 bytes and a body of 40, so 20,000 records make a stream of
        // 880,000 bytes.
        const int BodyBytes = 40;
        byte[] stream = new byte[records * (4 + BodyBytes)];
        // Writes the headers only: the body length goes into byte 0, byte 1 stays 0, and the
        // bodies stay all zeros.
        for (int at = 0; at < stream.Length; at += 4 + BodyBytes)
            (stream[at], stream[at + 2], stream[at + 3]) = (BodyBytes, 7, 20);
        var video = new stVideoResponsData { total = 1, data = ZlibUtil.Compress(stream) };
        var scripts = new GameObject("gameroot").AddComponent<LuaManager>().luaState!;
        scripts.Run("count = 0 CmdHandler = { OnRecvCmd = function() count = count + 1 end }");
        var processor = new BattleFightUserCmdProcessor();
        processor.process(video);
        // This replay is not timed; it proves that each record reached the script once. The check
        // has to stand here, because the timed replays go on adding to the same count.
        if (scripts.Run("return count") is not [double count] || count != records)
            throw new InvalidOperationException("the video did not open");
        return Figure.Nanoseconds(
                videos =>
                {
                    while (videos-- > 0)
                        processor.process(video);
                },
                500
            ) / 1e6;
    }

    private static Reading Count()
    {
        Log.Filter = LogFilter.ErrorsOnly; // the dump is made, but not printed
        // Built once, outside the delegate, so that reading and encoding the battle are not timed.
        byte[] stream = LongBattle();
        return Figure.Nanoseconds(
                battles =>
                {
                    for (int i = 0; i < battles; i++)
                        BattleRecords.Walk(stream, Take);
                },
                1500
            ) / 1e6;
    }

    /// <summary>
    /// The stream is a view of the record's bytes within the larger array, not a copy; offset and
    /// count keep the reader inside this record.
    /// </summary>
    private static void Take(byte category, byte number, ArraySegment<byte> body) =>
        Fight1CmdHandler.Instance.ProcessCmd(category, number, new MemoryStream(body.Array!, body.Offset, body.Count));

    /// <summary>Builds a long battle: the start and the heroes as recorded, then the recorded blows again and again.</summary>
    private static byte[] LongBattle()
    {
        ProtoMessage[] recorded = [.. SampleServer.Battle.Read("content/battles/field.battle.txt").Messages];
        ProtoMessage[] blows =
        [
            .. recorded.Where(message => message is stSkillActionUserCmd or stSkillResultUserCmd or stUnitBuffChangeUserCmd),
        ];
        // The opening is all that comes before the first blow. The recording needs at least one
        // blow, since blows[0] throws on an empty array.
        List<ProtoMessage> battle = [.. recorded.TakeWhile(message => message != blows[0])];
        // Stops one short of 2,000 to leave room for the closing message. The index goes by the
        // battle's length, so the blows need not begin with the first: after an opening of 12
        // messages and with 5 blows, blows[2] comes next.
        while (battle.Count < Commands - 1)
            battle.Add(blows[battle.Count % blows.Length]);
        battle.Add(new stBattleInstantOverUserCmd());
        if (battle[0] is not stBattleInstantStartUserCmd)
            throw new InvalidOperationException("The recorded battle has no start, so nothing would be counted.");
        return [.. SampleServer.Records.InParts(battle).SelectMany(part => part)];
    }
}
