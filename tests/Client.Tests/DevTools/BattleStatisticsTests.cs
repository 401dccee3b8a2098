/*
 * Checks the statistics drawn from battle replays: which command counts for which hero and buff,
 * how several battles are requested and summed, and how a run ends. OnEnterFight starts a run for
 * a number of battles, each battle is requested through a Lua stub that records the request, and
 * Send feeds the replay commands to the processor. When the run ends, its record arrives through
 * the Messenger in the runs list. Count does all this for one battle and returns the sum.
 */
using Client.Tests.Battle;
using Engine;
using Fight1Cmd;
using kq.evt;
using ProtoCmd;
using Xunit;

namespace Client.Tests.DevTools;

/// <summary>
/// The knight's skill 1 gives buff 10 (25 %), which heals when he is hit, and buff 11, which on an attack gives one of the group 50.
/// Skill 2 has a mechanism that is too short, and the buffs of skill 3 give each other.
/// </summary>
public class BattleStatisticsTests : BattleTest
{
    const string Tables = """
        create table NPCDataConfig(id int, name text);
        insert into NPCDataConfig values (1, 'bandit');
        create table SkillConfig(id int, name text, target int, mec1 text, mec2 text);
        insert into SkillConfig values (1, 'sweep', 3, '4|10|0|0|0|0|0|1', '5|11|2'), (2, 'short', 4, '8|10', '7'), (3, 'ring', 2, '5|20|0', '');
        create table SkillValueConfig(id int, idx int, level int, tp int, constval int);
        insert into SkillValueConfig values (1, 1, 4, 2, 9900), (1, 1, 5, 2, 2500), (1, 2, 5, 1, 7000), (50, 3, 5, 2, 1250);
        create table BuffConfig(id int, mec1 text, mec2 text);
        insert into BuffConfig values (10, '1|1', '61'), (11, '60|0|2|50|3', ''), (20, '64|0|1|21|0', ''), (21, '64|0|1|20|0', '60|0');
        create table BuffZuConfig(id int, idx int, itemid int);
        insert into BuffZuConfig values (50, 1, 12), (50, 2, 13);
        """;

    /// <summary>
    /// 1005 is skill 1 at level 5, so the chance comes from the table row of level 5 (2500, or 25
    /// %) and not from that of level 4.
    /// </summary>
    const string Knight = "0 stBattle1GeneralUnitListUserCmd units.0.unitID=257 units.0.general.id=1 units.0.general.skill=0,1005";

    /// <summary>
    /// The skill names four targets and gives buff 10 once, so one battle counts 1 of 4 for the
    /// release of the skill, and one hit on the knight.
    /// </summary>
    const string Blows = $"""
        0 stBattleInfoUserCmd rightSideData.sideType=2
        {Knight} units.1.unitID=513 units.1.general.id=1 units.2.unitID=769
        0 stSkillActionUserCmd unitid=257 skillid=1 realTargets=513,514,515,516
        0 stUnitBuffChangeUserCmd tp=1 attackerID=257 skillID=1 buffID=10
        0 stUnitBeAttackUserCmd targetID=257
        """;

    readonly List<RecordData> runs = [];
    readonly BattleFightUserCmdProcessor replays = new();

    public BattleStatisticsTests()
        : base(Tables)
    {
        Messenger.AddListener<RecordData>(BattleEventType.DATA_ANALYSIS_FIGHT1, runs.Add);
        // Stands in for the scene that sends the requests; the tests read the asked list to see
        // how many went out, and with what argument.
        Do("asked = {} CombatSceneHandle = { SendGmBattle = function(what) asked[#asked + 1] = what end }");
    }

    static Fight1CmdHandler Capture => Fight1CmdHandler.Instance;

    /// <summary>
    /// An empty expectation means that the command is ignored: the unit or skill is not known, or
    /// the mechanism or state does not count. Result 12 counts twice here, because the knight is
    /// both target and attacker.
    /// </summary>
    [Theory]
    [InlineData("stUnitBeAttackUserCmd targetID=257 mecType=19", "Hit")]
    [InlineData("stUnitBeAttackUserCmd targetID=257 mecType=18", "")]
    [InlineData("stUnitBeAttackUserCmd targetID=999", "")]
    [InlineData("stBattle1TriggerOnBeDmgUserCmd targetID=257", "Hit")]
    [InlineData("stUnitStateChangeUserCmd unitd=257 state=2", "Die")]
    [InlineData("stUnitStateChangeUserCmd unitd=257 state=3", "")]
    [InlineData("stSkillResultUserCmd skillid=1 targetid=257 result=4 param1=1 param2=1", "Baoji")]
    [InlineData("stSkillResultUserCmd skillid=1 targetid=257 attackerid=257 result=12 param2=1", "Gedang Attack")]
    [InlineData("stSkillResultUserCmd skillid=1 targetid=257 result=13", "Heat")]
    [InlineData("stSkillResultUserCmd skillid=9 targetid=257 attackerid=257 result=5", "")]
    public void A_command_counts_for_its_hero(string command, string points) =>
        Assert.Equal(points, string.Join(' ', Count($"{Knight}\n0 {command}").leftSide.heros[0].countDic.Keys));

    /// <summary>
    /// The numbers are triggers, then chances. A release counts a chance per target for both buffs
    /// of the skill. Gaining buff 10 counts as a trigger for both too, while gaining buff 11 alone
    /// counts for neither.
    /// </summary>
    [Theory]
    [InlineData("stSkillActionUserCmd unitid=257 skillid=1 realTargets=1,2,3", "10 SkillRelease 0/3, 11 SkillRelease 0/3")]
    [InlineData("stSkillActionUserCmd unitid=257 skillid=1 realTargets=1 action=2", "")]
    [InlineData("stSkillResultUserCmd skillid=1 targetid=257 result=5", "10 Hit 1/0")]
    [InlineData("stUnitBuffChangeUserCmd tp=2 attackerID=257 skillID=1 buffID=10", "10 SkillRelease 1/0, 11 SkillRelease 1/0")]
    [InlineData("stUnitBuffChangeUserCmd tp=1 attackerID=257 skillID=1 buffID=13 preBufMec=60", "13 Attack 1/0")]
    [InlineData("stUnitBuffChangeUserCmd tp=1 attackerID=257 skillID=1 buffID=11", "")]
    [InlineData("stUnitBuffChangeUserCmd tp=3 attackerID=257 skillID=1 buffID=10", "")]
    public void A_command_counts_for_buffs(string command, string counted)
    {
        var buffs = Count($"{Knight}\n0 {command}").leftSide.heros[0].skills.Single().buffs;
        // The buffs that a buff gives are one level deeper, so both levels are searched; counters
        // that are still zero are left out.
        var counters =
            from buff in buffs.Concat(buffs.SelectMany(buff => buff.buffs))
            from c in buff.buffCountDic.Values
            where c.totalCount + c.triggerCount > 0
            select $"{buff.buffIdOrArrayId} {c.point} {c.triggerCount}/{c.totalCount}";
        Assert.Equal(counted, string.Join(", ", counters));
    }

    [Fact]
    public void Three_battles_are_asked_for_in_turn_summed_and_reported_once()
    {
        ExpectError("Fight1DataAnalysisResult");
        DataAnalysis.GetInstance().Init();
        // A second Init must not subscribe again, or the report would be logged twice and the
        // Single below would fail.
        DataAnalysis.GetInstance().Init();
        Capture.OnEnterFight(1, 3, "dup 7");
        // The requests are spaced out: after 3.9 seconds only the first has been sent.
        Pass(3.9f);
        Assert.Equal("1", Do("return #asked"));
        Pass(10); // all three battles are asked for before the first replay arrives
        Assert.Equal("dup 7,dup 7,dup 7", Do("return table.concat(asked, ',')"));
        Replay(Blows);
        Replay(Blows);
        // Nothing is reported until the number of replays given to OnEnterFight is complete.
        Assert.Empty(runs);
        Replay(Blows);
        Assert.False(Fight1CmdHandler.isSkipBattleScene);
        // Goes far beyond the time limit of a run, to show that a finished run is not reported
        // again.
        Pass(40, 1);

        // The first battle keeps its own 4 after the summing; the total of three times 4 stands
        // only in the final data and in the report, where 3 of 12 gives 25 %.
        Assert.Equal(4u, ((IData)runs.Single().list[0].leftSide.heros[0].skills[0].buffs[0]).GetTotalCount(ETriggerPoint.SkillRelease));
        Assert.Equal("bandit", runs[0].finalData!.rightSide.heros.Single().heroName);
        string report = """
            Fight1DataAnalysisResult
            武将:knight
            >技能:sweep
            >>buff:10
            >>buff本身概率:25%
            >>触发时机:SkillRelease,触发概率:25% ,总次数:12,触发次数:3:
            >>触发时机:Hit,触发概率:0% ,总次数:3,触发次数:0:
            >>buff:11
            >>buff本身概率:0%
            >>触发时机:SkillRelease,触发概率:25% ,总次数:12,触发次数:3:
            >>>buff:12
            >>>buff本身概率:12.5%
            >>>触发时机:Attack,触发概率:0% ,总次数:0,触发次数:0:
            >>>buff:13
            """;
        Assert.Contains(Tabbed(report), Errors.Single());
    }

    [Theory]
    [InlineData("overdue", 1)]
    [InlineData("overdue", 0)]
    [InlineData("scene gone", 1)]
    [InlineData("scene gone", 0)]
    public void A_run_that_lacks_replays_still_ends(string how, int arrived)
    {
        Capture.OnEnterFight(1, 2, 5);
        if (arrived > 0)
            Replay(Blows);
        else
            ExpectError("without any replay");
        // Just short of the time limit the run is still waiting; one more second ends it.
        // Destroying the runner object ends it at once.
        Pass(33.5f, 0.25f);
        Assert.True(Fight1CmdHandler.isSkipBattleScene);

        if (how == "scene gone")
            EngineObject.DestroyImmediate(GameObject.Find(nameof(BattleRunner))!);
        else
            Pass(1);
        Assert.False(Fight1CmdHandler.isSkipBattleScene);
        // With one replay of two the run still reports what it has. With none it logs an error and
        // sends no record.
        Assert.Equal(arrived, runs.Count);
        Assert.Equal("2", Do("return #asked"));
    }

    [Fact]
    public void What_stands_outside_a_battle_is_neither_counted_nor_shown()
    {
        Do("shown = 0 CmdHandler = { OnRecvCmd = function() shown = shown + 1 end }");
        Capture.OnEnterFight(1, 0);
        // The knight appears before the start and after the end of the battle in one reply, and
        // neither place counts. A requested number of 0 still ends after one battle.
        Send($"0 stBattleInstantOverUserCmd\n{Knight}\n0 stBattleInstantStartUserCmd\n0 stBattleInstantOverUserCmd\n{Knight}");
        Assert.Empty(runs.Single().finalData!.leftSide.heros);
        Assert.Equal("0", Do("return shown"));

        // A reply that comes after the run goes to the script again as usual.
        Send(Knight);
        Assert.Equal("1", Do("return shown"));
    }

    [Fact]
    public void Short_mechanisms_are_named_and_buffs_in_a_circle_are_followed_once()
    {
        ExpectError("SkillConfig 2: mec1 has 2 numbers", "BuffConfig 21: mec2 has 2 numbers");
        // Skill 2 at level 1 loses its mechanism because that has too few numbers, but the skill
        // itself stays, with no buffs.
        var hero = FightCmdStaticUtil.AddHero(new ExportData(), Own, 9, [2001, 3001])!;
        Assert.Equal((7u, 0), (hero.skills[0].target, hero.skills[0].buffs.Count));
        // The path is 20, 21, 20: the second 20 is listed but not opened, which ends the circle.
        var again = hero.skills[1].buffs.Single().buffs.Single().buffs.Single();
        Assert.Equal((20u, 0), (again.buffIdOrArrayId, again.buffs.Count));
    }

    [Fact]
    public void A_sum_keeps_what_the_second_lacks_and_is_empty_for_other_sides()
    {
        ExportData first = Count(Blows);
        string alone = first.ToString();
        // The second battle has the same sides but no hero, so the sum prints exactly as the first
        // alone.
        Assert.Equal(alone, (first + Count("0 stBattleInfoUserCmd rightSideData.sideType=2")).ToString());
        // This battle does not state side 2 for the right, so the sides differ and the sum stays
        // empty.
        Assert.Empty((first + Count(Knight)).leftSide.heros);
        string head = """
            ExportData:
            left:>side:1
            >>unitId:257
            >>heroId:1
            >>side:1
            >>name:knight
            >>>skillId:1
            >>>name:sweep
            >>>side:1
            >>>target:1
            >>>>buffIdOrArrayId:10
            >>>>isBuffArray:False
            >>>>level:5
            >>>>probability:25%
            >>>>>point:SkillRelease
            >>>>>type:None
            >>>>>total:4
            >>>>>trigger:1
            """;
        Assert.StartsWith(Tabbed(head), alone);
        Assert.Contains(Tabbed("\n>>>>>>buffIdOrArrayId:12\n"), alone);
    }

    /// <summary>
    /// The expected texts write a tab as an angle bracket to keep the indentation visible, and take
    /// the platform's line ends.
    /// </summary>
    static string Tabbed(string text) => text.Replace('>', '\t').ReplaceLineEndings();

    ExportData Count(string commands)
    {
        // A run of one battle ends with its first replay, so the newest record is the one for
        // these commands.
        Capture.OnEnterFight(1, 1);
        Replay(commands);
        return runs[^1].finalData!;
    }

    void Replay(string commands) => Send($"0 stBattleInstantStartUserCmd\n{commands}\n0 stBattleInstantOverUserCmd");

    void Send(string commands)
    {
        // The commands go through a file because the sample server reads its battles from one; it
        // then splits the video into the parts that a client receives.
        File.WriteAllText(Folder + "/a.battle.txt", commands);
        foreach (stVideoResponsData part in SampleServer.Battle.Read(Folder + "/a.battle.txt").Video(1))
            replays.process(part);
    }
}
