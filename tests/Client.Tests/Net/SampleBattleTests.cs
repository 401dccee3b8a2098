/*
 * Checks that a battle written as text is parsed, played against a test clock and packed as a
 * video. Read puts the text into a file for Battle.Read, Playback sends the messages as clock
 * advances and marks are reached, and BattleRecords joins the video parts again.
 */
using ProtoCmd;
using SampleServer;
using Xunit;

public class SampleBattleTests : GameTest
{
    Battle Read(string text)
    {
        File.WriteAllText(Folder + "/a.battle.txt", text);
        return Battle.Read(Folder + "/a.battle.txt");
    }

    [Fact]
    public void A_recorded_battle_waits_at_its_marks_and_comes_as_a_video_too()
    {
        Battle battle = Read(
            """
            # heroes walk in
            0 stBattleInfoUserCmd battleId=5 clientParams=1,2
            @loaded
            100 stBattle1GeneralUnitListUserCmd size=2 units.0.hp=900 units.1.pos.x=-3
            1200 stSkillActionUserCmd unitid=257 destPos.x=3 realTargets=513
            @skill
            @auto 20
            9000 stBattleInstantOverUserCmd
            """
        );
        var sent = new List<BaseCmd>();
        using var play = new Playback(battle, sent.Add, clock);
        play.Start();
        // Reached before the playback gets there, this mark sends nothing yet, but it is
        // remembered and does not hold the playback up later.
        play.Reach("skill");
        Assert.Equal([1u, 2u], ((stBattleInfoUserCmd)sent.Single()).clientParams);
        play.Reach("loaded");
        clock.Advance(1200 + 19); // @auto 20 counts from the end of the messages sent so far, at 1200 ms
        Assert.Equal(3, sent.Count);
        clock.Advance(1);
        // The last message goes at 1200 + 20 = 1220 ms, not at its written 9000.
        Assert.Equal(4, sent.Count);
        Assert.Equal([(900u, null), (0u, -3)], ((stBattle1GeneralUnitListUserCmd)sent[1]).units.Select(unit => (unit.hp, unit.pos?.x)));
        Assert.Equal((1200u, 3), (sent[2].timestampVal, ((stSkillActionUserCmd)sent[2]).destPos!.x));

        var transfer = new BattleRecords();
        byte[]? whole = null;
        // Add is called for each part in turn, and whole keeps the last answer, which must be the
        // joined records.
        foreach (var part in battle.Video(7))
            whole = transfer.Add(part.videoID, part.part, part.total, part.data);
        var numbers = new List<uint>();
        BattleRecords.Walk(whole!, (_, number, _) => numbers.Add(number));
        Assert.Equal(sent.Select(cmd => cmd.paramVal), numbers);
    }

    [Theory]
    [InlineData("0 stNothing", "line 1: a time and a message class")]
    [InlineData("\n0 stBattleInfoUserCmd soup=1", "line 2: stBattleInfoUserCmd has no field 'soup'")]
    [InlineData("0 stBattleInfoUserCmd battleId=x", "line 1: ")]
    [InlineData("@auto 5", "line 1: ")]
    public void Faults_are_named_by_their_line(string text, string fault) =>
        Assert.Contains(fault, Assert.Throws<FormatException>(() => Read(text)).Message);
}
