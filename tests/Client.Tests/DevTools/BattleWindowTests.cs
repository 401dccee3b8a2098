/*
 * Feeds the battle debug window through the Lua functions of FightUtil and checks what it keeps
 * and shows. The constructor opens the window and starts a battle with a hero and a troop, and the
 * tests then send lines, changes or input. Lines land in the fight data, pass the search text and
 * the switches, and appear in shownInfos. The switches and the open state are kept in Prefs, so
 * they outlast one window.
 */
using Client.Tests.Script;
using Engine;
using kq.config;
using Xunit;

namespace Client.Tests.DevTools;

/// <summary>The battle window, fed by a script as in a battle. Hero 1 stands on the left, the soldiers 2 on the right.</summary>
public sealed class BattleWindowTests : ScriptTest
{
    const string Tables = """
        create table SkillConfig(id int, name text);
        insert into SkillConfig values (1001, 'sweep');
        create table BuffConfig(id int, buffeffect text);
        insert into BuffConfig values (1, '5'), (2, '5,6');
        create table BuffEffectConfig(id int, fightwordid int);
        insert into BuffEffectConfig values (5, 51), (6, 51);
        create table ColorTableConfig(id int, name text);
        insert into ColorTableConfig values (51, 'ice%d');
        """;

    public BattleWindowTests()
    {
        File.WriteAllBytes(Folder + "/data.db", MakeDatabase(Tables));
        ConfigAsset.Instance.Open(Folder + "/data.db");
        // The first feeds come before InitData, when there is no battle to hold them, and must
        // pass without an error. The id 9 they use does not turn up later.
        Do(
            """
            F = FightUtil
            F.OpenDebug(true)
            F.AddHero { id = 9, side = 1 } F.AddFightInfo {} F.UpdateHeroHp { id = 9 } F.ClearFightLog() -- before any battle
            F.InitData { battleId = 7, battleType = 15, dupId = 3 }
            F.AddHero { id = 1, side = 1, name = 'Lin', hp = 91, maxHp = 200, level = 12 }
            card = { id = 4, prop = { { id = 3, name = 'speed', value = 5 } } }
            F.AddSoldier { id = 2, side = 2, name = 'lancers', hp = 600, count = 6, prop = { card } }
            """
        );
    }

    static Fight1DebugMono Window => (Fight1DebugMono)BattleSceneController.fightMono!;
    static Fight1DebugMono.cFightData Battle => Window.fightData!;
    /// <summary>
    /// Names the shown lines by their time, so tests give each line its own time as a label.
    /// </summary>
    static string Shown => string.Join(' ', Battle.shownInfos.Select(line => line.timerTamp));

    /// <summary>
    /// A unit that is not known leaves its name out, and so does a skill without a table row. The
    /// name of buff 1 is found through its effect 5 and word 51, with the %d removed; buff 2 lists
    /// two effects and shows no name. Times are cut to whole seconds, ids may come as text, and
    /// damage may exceed 32 bits. Unknown kinds and levels fall back to the general ones.
    /// </summary>
    [Theory]
    [InlineData("type = 1, id = 1, skillId = 1001", "[DEFAUT]  [0][技能]  (左)Lin  [sweep][id]1001")]
    [InlineData("type = 1, id = 77, skillId = 5, time = 2.5", "[DEFAUT]  [2][技能]    [id]5")]
    [InlineData("type = 2, id = 2, tp = 1, buffId = 1", "[DEFAUT]  [0][Buff]  (右)lancers  [增加][ice][id]1")]
    [InlineData("type = 2, tp = 4, buffId = 2", "[DEFAUT]  [0][Buff]    [未知][id]2")]
    [InlineData(
        "type = 3, style = 2, targetName = 'Gu', damage = 120, param1 = 1, abDmg = 30",
        "[DEFAUT]  [0][减血]    [来自{Gu}反伤] 120(暴击)(吸收30)"
    )]
    [InlineData("type = 3, skillId = 8, damage = 5e9, param2 = 1", "[DEFAUT]  [0][减血]    [来源 8] 5000000000(格挡)")]
    [InlineData("type = 4, skillId = '8', heal = 40", "[DEFAUT]  [0][加血]    [来源 8] +40")]
    [InlineData("type = 5, id = 1, state = 2", "[DEFAUT]  [0][人物状态]  (左)Lin  击飞")]
    [InlineData("type = 6, level = 1, stage = 3, change = 1, result = 2", "[SERVER]  [0][战斗阶段]  [战斗结果  结束]  右边胜")]
    [InlineData("type = 7, curValue = 60, changeValue = -40", "[DEFAUT]  [0][怒气]    [当前]60\t[变化]-40")]
    [InlineData("type = 7, curValue = 60", "[DEFAUT]  [0][怒气]    [当前]60\t[变化]+0")]
    [InlineData("type = 8, level = 2, message = 12", "[ERROR]  [0][消息]    12")]
    [InlineData("type = 40, level = -3, id = 1, content1 = 'a', content2 = 'b'", "[DEFAUT]  [0][其他]  a  b")]
    public void Each_kind_of_line_has_its_text(string fields, string text)
    {
        Do($"F.AddFightInfo {{ {fields} }}");
        Assert.Equal(text + "\n", Assert.Single(Battle.shownInfos).text);
        Assert.Equal(text.StartsWith("[ERROR]"), Battle.hasError);
    }

    [Fact]
    public void Feeds_change_the_unit_that_they_name_and_nothing_else()
    {
        var hero = Battle.leftSide.heroList[1];
        var troop = Battle.rightSide.soldierList[2];
        // 91 of 200 is 45.5 percent.
        Assert.Equal(45.5, hero.Percentage);
        // Ids are unique across both sides, so a hero cannot take the id of a troop, and an update
        // for the wrong kind of unit is ignored, as are unknown ids and sides.
        Do(
            """
            F.AddHero { id = 2, side = 1 } F.AddHero { id = 3, side = 3 } F.AddSoldier { id = 1, side = 2 } F.AddHero(nil)
            F.InitSideData { side = 2, hp = 5, maxHp = 50, zhanli = 8 } F.UpdateSideData { side = 2, hp = -1 } F.InitSideData { side = 0 }
            F.UpdateHeroHp { id = 1, hp = -5 } F.UpdateHeroAnger { id = 1, anger = 3.5 }
            F.UpdateHeroData { id = 1, fDef = 4, prop = { { id = 0 }, 'x', { id = 7, name = 'first', value = 1 }, { id = 7, name = 'b', value = 2 } } }
            F.UpdateHeroData { id = 1, fDef = 4, prop = print }
            for _ = 1, 2 do F.UpdateSolider { id = 2, hp = 300, count = 3, prop = { card } } end
            F.UpdateSolider { id = 1, hp = 1 } F.UpdateHeroHp { id = 2, hp = 1 } F.UpdateHeroHp { id = 99, hp = 1 }
            """
        );
        Assert.Equal([1, 2], Battle.unitDic.Keys);
        // Negative health becomes 0 without an error, and fields missing from an update keep their
        // values: the side still has 50 and 8.
        Assert.Equal((0L, 50L, 8u), (Battle.rightSide.hp, Battle.rightSide.maxHp, Battle.rightSide.zhanli));
        Assert.Equal((0L, 4u, 4u), (hero.hp, hero.anger, hero.fDef));
        // Entries without a usable id are skipped. Of two with the same id the first gives the
        // name and the last the value. A prop that is no table leaves the old ones in place.
        Assert.Equal(["7 first 2"], hero.propDic.Values.Select(p => $"{p.id} {p.name} {p.value}"));
        // Cards are appended on each feed and not replaced: one from the constructor and two from
        // the loop make three.
        Assert.Equal((300L, 3u, 3, 5u), (troop.hp, troop.count, troop.cards.Count, troop.cards[2].propDic[3].value));

        Do("F.InitData {}");
        Assert.Empty(Battle.unitDic);
    }

    [Fact]
    public void Bad_numbers_are_zero_and_open_the_log_window_which_also_hears_other_threads()
    {
        // Unlike health, a negative anger is reported as a bad number. Both bad values become 0,
        // and the line itself is kept.
        ExpectError("数值异常：soon", "数值异常：-1");
        Do("F.AddFightInfo { time = 'soon', level = 2 } F.UpdateHeroAnger { id = 1, anger = -1 }");
        Assert.Equal("0", Shown);
        Assert.True(Window.isOpenError);
        Assert.Contains(Battle.shownLogRows, row => row.Text == "[Error]  数值异常：soon");

        Do("F.ClearFightLog()");
        Assert.Equal((false, 0, 0), (Battle.hasError, Battle.infoList.Count, Battle.shownLogRows.Count));
        var worker = new Thread(() => Log.Info("from afar"));
        worker.Start();
        worker.Join();
        // A message from another thread is only queued; the window takes it over in its next
        // frame.
        Assert.Empty(Battle.errorList);
        Pass(0.05f);
        Assert.Equal("[Log]  from afar", Assert.Single(Battle.errorList).label);
        Assert.Empty(Battle.shownLogRows);
    }

    [Fact]
    public void Filters_apply_to_old_and_new_lines_and_the_switches_outlive_the_window()
    {
        Do(
            """
            F.AddFightInfo { time = 1, type = 8, message = 'Gate' }
            F.AddFightInfo { time = 2, type = 8, level = 2, message = 'gate' }
            F.AddFightInfo { time = 3, type = 40, content2 = 'gate' }
            F.AddFightInfo { time = 4, type = 1, level = 1 }
            """
        );
        Assert.Equal("1 2 3 4", Shown);
        Assert.Equal("2 3", After(() => Battle.searchKey = "gate"));
        Assert.Equal("2", After(() => Window.typeSwitches[EDebugInfoType.None] = false));
        Battle.searchKey = "";
        Assert.Equal("2 4", After(() => Window.typeSwitches[EDebugInfoType.Message] = false));
        Assert.Equal("4", After(() => Window.levelSwitches[EDebugInfoLevel.Error] = false));
        Do("F.AddFightInfo { time = 5, type = 8 } F.AddFightInfo { time = 6, type = 2 }");
        Assert.Equal("4 6", Shown);

        Assert.Equal((0, 1), (Prefs.GetInt("Fight1Debug.EDebugInfoLevel.Error", 9), Prefs.GetInt("Fight1Debug.EDebugInfoType.Max")));
        // A new window starts with the switches that the first one saved.
        Assert.False(new GameObject("next").AddComponent<Fight1DebugMono>().typeSwitches[EDebugInfoType.Message]);

        string folder = Battle.WriteLogFile();
        // The file must be complete before it is read back. It holds all six lines, whatever the
        // filters hide.
        LogWriter.Flush();
        string[] written = File.ReadAllLines(Assert.Single(Directory.GetFiles(folder, "FightOneLog_7_*.txt")));
        Assert.Contains("战斗ID：7\t\t战斗类型：城主任务\t\t副本ID：3", written);
        Assert.Equal(6, written.Count(line => line.StartsWith('[')));

        static string After(Action change)
        {
            change();
            Battle.FilterAgain();
            return Shown;
        }
    }

    [Fact]
    public void Three_fingers_show_the_overlay_and_two_do_not()
    {
        // The overlay may flip only every two seconds, so the first span has to pass before input
        // counts.
        Pass(2.1f);
        for (int finger = 0; finger < 3; finger++)
        {
            // Checked before each further finger, so one and two fingers are shown to have no
            // effect.
            Assert.False(Window.isOpenDebug);
            PushedInput.Finger(finger, new(300 + 100 * finger, 300), TouchPhase.Began);
            Pass(0.1f);
        }
        Assert.True(Window.isOpenDebug);
    }

    [Fact]
    public void Both_buttons_flip_the_overlay_every_two_seconds_also_over_its_own_window()
    {
        // Full size puts the window under the pointer, which must not keep it from seeing the
        // buttons.
        Window.isFull = true;
        Pass(2.1f);
        Press(true, 0);
        Assert.False(Window.isOpenDebug);
        Press(true, 1);
        Assert.Equal((true, 1), (Window.isOpenDebug, Prefs.GetInt("Fight1Debug")));
        // Both buttons stay down from here: the overlay closes about 2 seconds after it opened and
        // opens again after about 4.
        Pass(1.7f);
        Assert.True(Window.isOpenDebug);
        Pass(0.4f);
        Assert.False(Window.isOpenDebug);
        Pass(2.1f);
        Press(false, 0, 1);
        // With the buttons released nothing flips any more, however long it takes.
        Pass(3);
        Assert.True(Window.isOpenDebug);

        // A short press flips once, and the closed state is saved as 0.
        Press(true, 0, 1);
        Press(false, 0, 1);
        Pass(5);
        Assert.Equal((false, 0), (Window.isOpenDebug, Prefs.GetInt("Fight1Debug")));

        static void Press(bool down, params int[] buttons)
        {
            foreach (int button in buttons)
                PushedInput.Button(new(640, 620), down, button);
            // Input is read frame by frame, so some time must pass before the effect can be
            // checked.
            Pass(0.1f);
        }
    }
}
