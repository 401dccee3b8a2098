/*
 * Plays the cinematic of a super skill and checks that the stage is put back afterwards, however
 * it ends. Cast starts one the way scripts do and lets its object load, End finishes it in a named
 * way, and AssertRestored compares camera, panel, shadows, time scale, layers and paused heroes
 * with their state at rest. The tests between them vary what else is going on: objects that come
 * late or not at all, bullets in flight, a script that starts the next skill at once, and a long
 * random run. The cinematic of Rain lasts three seconds, and the waits in the tests are measured
 * against that.
 */
using System.Numerics;
using Engine;
using kq.skill;
using Xunit;
using static kq.skill.SkillActionCode;

namespace Client.Tests.Skill;

public sealed class CinematicTests : SkillTest
{
    const string Skip = "battle.super.skill.skip.result";
    const string Break = "ARENA_BATTLE_SKILL_BREAK";
    const string Release = "battle.release.supermainskill";

    bool panelShown = true;

    /// <summary>
    /// The ground is kept across scene loads so that it outlives a battle that is quit. The two
    /// listeners keep panelShown in step with the messages, which is how the tests know whether the
    /// panel is hidden.
    /// </summary>
    public CinematicTests()
    {
        var ground = new GameObject("ground");
        ground.AddComponent<RenderSetting>();
        GameObject.DontDestroyOnLoad(ground);
        Messenger.AddListener<string>("NO_DISPLAY_DIALOG", _ => panelShown = false);
        Messenger.AddListener<string>("YES_DISPLAY_DIALOG", _ => panelShown = true);
        Pass(0.05f);
    }

    /// <summary>
    /// Valid once the object has loaded, so read it after Cast or FinishLoads.
    /// </summary>
    static GameObject Playing => Stages.m_skillAnima!.animaObj!;

    static bool CameraOn => CameraCtrl.Instance!.GameObject.ActiveSelf;

    [Theory]
    [InlineData("time")]
    [InlineData("skip")]
    [InlineData("break")]
    [InlineData("interrupt")]
    [InlineData("own interrupt")]
    [InlineData("replaced")]
    [InlineData("quit")]
    public void However_it_ends_all_is_restored_before_the_events_and_each_of_those_goes_out_once(string end)
    {
        Cast(Own);
        Assert.False(CameraOn || panelShown || LightMaps.Shadows);
        Assert.Equal([0, 0, 8, 8], Layers());
        Assert.True(Hero(Own2).ctrl!.m_bPauseCtrl);
        AssertAt(new(3, 0, 0.5f), Playing.Transform.Find("pos1")!.Position);
        Assert.Equal(1, TimesHeard("BATTLE_LIANJI_SIZE"));

        ExpectError("broken listener");
        // The listener keeps the action it was given and then fails. The failure must not hold
        // back the events that follow, and the kept action must still be readable and clonable
        // when the cinematic is long over.
        Do("LuaMessenger.AddListener('battle.skill.use.end', function(action) ended = action error('broken listener') end)");
        var scripts = Messenger.luaCallback!;
        bool restoredFirst = false;
        // Looks at the stage at the very moment Release goes out, then passes the event on to the
        // scripts. It is put in after Cast, so it watches the end and not the start.
        Messenger.luaCallback = (name, args) =>
        {
            restoredFirst |= name == Release && CameraOn && LightMaps.Shadows && Time.Scale == 1 && !HoldsObject();
            return scripts(name, args);
        };
        Pass(2.8f);
        // A scale of 2 makes it visible that the end sets time back to 1. The log is cleared here
        // so that it holds the events of the end alone; the skip and break that follow it must add
        // nothing.
        Time.Scale = 2;
        Heard.Clear();
        End(end);
        Pass(4);
        End("skip");
        End("break");

        Assert.True(restoredFirst);
        Assert.False(end != "quit" && Hero(Own2).ctrl!.m_bPauseCtrl);
        Assert.Equal("4 2 4", Do("return ended.skillid .. ' ' .. ended.skilltype .. ' ' .. ended:clone().skillid"));
        string[] events = [Release, "battle.skill.use.end", "YES_DISPLAY_DIALOG", "SHOW_BATTLE_MAIN_UI_EFFECT", "battle.skill.anima.play"];
        // The cast that replaces this one adds one more of these events at the very end, which is
        // dropped before comparing.
        Assert.Equal(events, Heard.Where(events.Contains).SkipLast(end == "replaced" ? 1 : 0));
        AssertRestored();
    }

    [Fact]
    public void A_skip_before_the_object_arrives_ends_nothing()
    {
        Act(Own, Rain, START);
        // The skip finds no cinematic on stage yet, so it is lost: the object still arrives, takes
        // over the camera and plays to its end.
        End("skip");
        FinishLoads();
        Assert.False(CameraOn);
        Pass(3);
        AssertRestored();
    }

    [Theory]
    [InlineData(Rain)]
    [InlineData(RainWithoutModel)]
    public void Without_its_object_it_ends_silently_and_a_late_object_goes_back(int skill)
    {
        Do("FightUtil.OnSuperMainSkill(true)");
        Act(Own, skill, START);
        // A cinematic that has not begun has nothing to restore, so its end must leave this 2
        // alone and send no Release. The test sets 1 itself afterwards, since AssertRestored asks
        // for it.
        Time.Scale = 2;
        End(skill == Rain ? "own interrupt" : "time");
        FinishLoads();
        Pass(3);
        Assert.Equal((2, 0, 1), (Time.Scale, TimesHeard(Release), TimesHeard("battle.skill.anima.play")));
        Time.Scale = 1;
        AssertRestored();
    }

    [Fact]
    public void A_super_skill_without_an_object_lasts_until_the_scripts_end_it()
    {
        Do("FightUtil.OnSuperMainSkill(true)");
        Act(Own, Sweep, START, "skilltype = 2");
        Pass(1);
        Assert.True(Hero(Own2).ctrl!.m_bPauseCtrl);
        Do("FightUtil.OnSuperMainSkill(false)");
        AssertRestored();
    }

    [Fact]
    public void A_script_may_answer_the_end_with_the_next_super_skill()
    {
        // The next skill is started from inside the event that reports the end of the first, so
        // the cleanup of the first must be over by then. The flag again stops the listener from
        // answering the second end too. With two dollar signs the single braces stay Lua's.
        Do(
            $$"""
            LuaMessenger.AddListener("{{Release}}", function(begins)
              if begins or again then return end
              again = true
              FightUtil.OnSuperMainSkill(true)
              act(0x101, {{Rain}}, 0, { skilltype = 2 })
            end)
            """
        );
        Cast(Own);
        Pass(3.5f);
        Assert.True(!CameraOn && Hero(Own2).ctrl!.m_bPauseCtrl);
        Pass(3);
        AssertRestored();
    }

    [Theory]
    [InlineData("")]
    [InlineData("CombatTime.OnSuperMainSkill(false) FightUtil.OnSuperMainSkill(false)")]
    public void No_bullet_jumps_or_hangs_at_its_end_whether_or_not_the_scripts_end_the_skill_too(string scriptsEnd)
    {
        Warm("superskill/rain");
        Do($"FightUtil.OnStartBullet(0, 0x101, 0x101, 0x201, 1, {Tracing}, 1, 2, Vector3.New(0, 0, 0))");
        Pass(0.5f);
        Do("CombatTime.OnSuperMainSkill(true)");
        Cast(Own);
        Pass(2);
        Do($"FightUtil.OnStartBullet(0, 0x101, 0x101, 0x201, 1, {Tracing}, 1, 4, Vector3.New(0, 0, 0))");
        Pass(1.2f);
        Do(scriptsEnd);
        Pass(0.5f);
        // The first dart flies 0.5 seconds, stands still through the three seconds of the
        // cinematic and flies 0.7 more: 1.2 of its 2 seconds, or 0.6. The second is shot during
        // the cinematic and is not held: 1.7 of its 4 seconds, or 0.425.
        var way = new[] { 0.6f, 0.425f }.Select(t => Vector3.Lerp(Hero(Own).GetBone("H_weapon_R")!.Position, Torso(Enemy), t));
        foreach (var (point, dart) in way.Zip(Live("dart")))
            AssertAt(point, dart.m_obj.Transform.Position, 0.2f);
        // Zip stops at the shorter list, so a missing dart would pass the loop unnoticed without
        // this count.
        Assert.Equal(2, Live("dart").Count);
        Pass(2.5f);
        Assert.Empty(Live("dart"));
    }

    [Fact]
    public void An_enemy_plays_it_mirrored_and_the_next_caster_does_not()
    {
        Cast(Enemy, RainOnAll);
        Assert.Equal([8, 8, 0, 0], Layers());
        AssertAt(-Vector3.UnitX, Playing.Transform.Forward);
        var camera = Playing.GetComponentInChildren<Camera>()!;
        Pass(0.05f);
        Assert.True(camera.Projection.M11 < 0);

        // The same camera is used again for the next caster, so the mirrored projection must have
        // been undone on it.
        Cast(Own);
        Assert.Same(camera, Playing.GetComponentInChildren<Camera>());
        Pass(0.05f);
        Assert.True(camera.Projection.M11 > 0);
    }

    [Fact]
    public void A_wire_without_real_targets_starts_at_the_hero_of_the_cinematic()
    {
        Cast(Own);
        Act(Own, Cord, FLY);
        Pass(0.1f);
        Assert.Equal(5, Live("cord")[0].m_obj.GetComponentInChildren<LineRenderer>()!.Points[0].Y, 3);
    }

    [Fact]
    public void A_captain_stands_beside_the_target_while_the_heroes_wait()
    {
        var captain = Stages.m_skillAnima = new SkillAnimaCaptain(Stages);
        captain.Begin(Record($"unitid = 0x101, skillid = {Rain}, target = 0x201"));
        FinishLoads();
        AssertAt(new(-4, 1.7f, -2.34f), Playing.Transform.Position);
        Assert.True(Hero(Own).ctrl!.m_bPauseCtrl && !panelShown);
        Pass(0.2f);
        Assert.Equal(0, Playing.Layer);
        Pass(3);
        Assert.False(Hero(Own).ctrl!.m_bPauseCtrl);
        Assert.Empty(Messenger.ArgumentTypes("battle.skill.status"));
        AssertRestored();
    }

    [Fact]
    public void Random_actions_on_units_that_come_and_go_leave_nothing_behind()
    {
        Warm("superskill/rain");
        // Both generators have fixed seeds. Of a hundred steps about 60 are skill actions, 12
        // bullets, 12 results, 4 switch the main skill (one on, three off), 2 skip and 10 add a
        // unit. The id 0x2ff is drawn as a unit or target but not added, so orders also name
        // somebody who is not there.
        Do(
            """
            math.randomseed(5)
            local ids = { 0x101, 0x102, 0x201, 0x202, 0x2ff }
            local function any() return ids[math.random(#ids)] end
            local function some() return math.random(0, 2) end
            function step()
              local dice = math.random(100)
              if dice <= 60 then
                act(any(), math.random(7), math.random(0, 8), { skilltype = math.random(0, 4), target = any(), flyid = any(),
                  stage = some(), flyTime = some() / 2, realTargets = dice % 3 > 0 and { any(), any() } or nil })
              elseif dice <= 72 then
                FightUtil.OnStartBullet(0, any(), any(), any(), 1, math.random(5), 1, some() / 2, Vector3.New(-3, 0, 0))
              elseif dice <= 84 then
                FightUtil.OnSkillResult(any(), any(), 1, math.random(15), some(), some(), some(), some(), some(), some(), some(), some(), some(), 7)
              elseif dice <= 88 then
                CombatTime.OnMainSkill(dice == 88) FightUtil.OnMainSkill(dice == 88, any())
              elseif dice <= 90 then
                LuaMessenger.Broadcast("battle.super.skill.skip.result", { {} })
              else
                FightUtil.OnUnitAdd(unit(ids[math.random(4)]))
              end
            end
            """
        );
        var random = new Random(5);
        uint[] ids = [Own, Own2, Enemy, Enemy2];
        for (int i = 0; i < 10_000; i++)
        {
            Do("step()");
            if (random.Next(25) == 0)
                Scene.DestoryRole(ids[random.Next(4)]);
            if (random.Next(3) > 0)
                continue;
            Pass(0.05f);
            if (i % 20 == 0)
                Assert.All(Live("dart"), dart => Assert.False(float.IsNaN(dart.m_obj.Transform.Position.Length())));
        }
        Do("CombatTime.OnMainSkill(false) FightUtil.OnMainSkill(false, 0)");
        FinishLoads();
        Pass(3.1f);
        AssertRestored();
        // Guards against an empty success: the run counts if cinematics really played and ended
        // many times.
        Assert.InRange(TimesHeard(Release), 100, int.MaxValue);
        QuitBattle();
        Assert.Equal(0, effects.Count);
        Assert.Empty(CopiesInUse());
    }

    /// <summary>Casts a super skill as scripts do that leave its end to the cinematic.</summary>
    void Cast(uint caster, int skill = Rain)
    {
        Do("FightUtil.OnSuperMainSkill(true)");
        Act(caster, skill, START, "skilltype = 2, realTargets = { 0x101, 0x201, 0x2ff, 0x202 }");
        FinishLoads();
    }

    void End(string how)
    {
        // There is no case for "time", which leaves the end to the clock. The interrupt is first
        // sent for 0x102, who is not the caster and must not stop it, and then for 0x101. Except
        // for "time", the camera must be back on as soon as this returns.
        switch (how)
        {
            case "skip":
                Do($"LuaMessenger.Broadcast('{Skip}', {{ {{}} }})");
                break;
            case "break":
                Messenger.Broadcast(Break);
                break;
            case "interrupt":
                Stages.SkillStageInterrupt(Record("unitid = 0x102, skilltype = 2"));
                Assert.False(CameraOn);
                Stages.SkillStageInterrupt(Record("unitid = 0x101, skilltype = 2"));
                break;
            case "own interrupt":
                Stages.SkillStageOwnInterruptOwn(Record("unitid = 0x102, skilltype = 3"));
                break;
            case "replaced":
                Act(Own2, RainWithoutModel, START);
                break;
            case "quit":
                QuitBattle();
                break;
        }
        Assert.True(how == "time" || CameraOn);
    }

    /// <summary>
    /// Empty when there is no current scene, so the checks of heroes also work after the battle has
    /// been quit.
    /// </summary>
    static IEnumerable<kq.Role> Heroes => kq.BattleScene.FightUtil.curScene?.allRoles.Values.AsEnumerable() ?? [];

    static IEnumerable<int> Layers() => Heroes.Select(hero => hero.GetBody()!.GameObject.Layer);

    static bool HoldsObject() => CopiesInUse().Exists(name => name.Contains("skill/rain"));

    void AssertRestored()
    {
        Assert.True(CameraOn && panelShown && LightMaps.Shadows);
        Assert.Equal(1, Time.Scale);
        Assert.DoesNotContain(8, Layers());
        Assert.False(HoldsObject());
        Assert.DoesNotContain(Heroes, hero => hero.ctrl!.m_bPauseCtrl);
        Assert.Null(Xunit.Record.Exception(() => Messenger.AddListener<int>(Break, _ => { }))); // the signature is free: nobody listens
    }
}
