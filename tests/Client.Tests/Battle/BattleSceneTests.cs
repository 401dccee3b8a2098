/*
 * Follows a battle scene through start, pause, main skill, quit and replacement, and checks that
 * nothing of one battle leaks into the next. The inherited constructor has already started battle
 * 1 and only then hooks the event callback, so Heard holds no events of that first start. Tests
 * act through scripts or directly on Scene, let loads and time run on, and then compare roles,
 * effects and the order of events. Scene reads the current battle anew at each use, so a test that
 * needs the old one after a quit must keep it in a local.
 */
using System.Numerics;
using System.Reflection;
using Engine;
using kq.BattleScene;
using kq.model;
using kq.skill;
using Xunit;

namespace Client.Tests.Battle;

public sealed class BattleSceneTests() : BattleTest(Tables, (res, _) => AddModel(res, "effect/staged", StagedEffect))
{
    /// <summary>
    /// Heroes 12 to 14 differ in tp and tpchange, which decide the lists by side. The effect
    /// "staged" is bound to the point "hit".
    /// </summary>
    const string Tables = """
        insert into HeroConfig(id, model, weapon, tp, tpchange) values (12, 'archer', '', 2, 0), (13, 'archer', '', 3, 0), (14, 'archer', '', 3, 1);
        insert into EffectConfig values ('staged', 0, 'hit', '', '', 0, 0);
        """;

    /// <summary>
    /// The delay of 0.3 s on "late" outlasts the 0.1 s that PlayOnHero waits, so a pause can fall
    /// in between. The inner Animator gives a speed to check.
    /// </summary>
    const string StagedEffect = """
        <EffectDelay> <field name="objs"><item v="#late"/></field> <field name="tm"><item v="0.3"/></field> </EffectDelay>
        <object name="late" id="late"/>
        <object name="inner"><Animator/></object>
        """;

    [Fact]
    public void A_start_leaves_the_intro_to_the_scripts_or_opens_the_panel()
    {
        ExpectError("场景配置错误:9");
        Scene.StartScene(new CampaignSceneInfo { sceneId = 1, tp = 8 }, Texts, null);
        Assert.Equal(["uilayer.enter.dup", "scene.loader.goto", "lua.ui.hide.dialog", "scene.enter.battle.scene"], Steps());
        // The angle is RotateX of map row 1.
        Assert.Equal(30, CameraCtrl.Instance!.Transform.EulerAngles.X, 2);

        Scene.StartScene(new CampaignSceneInfo { sceneId = 1, introAnimation = false }, Texts, null);
        Assert.Equal(["uilayer.enter.dup", "scene.loader.goto", "ui.show.dialog"], Steps());

        // MapConfig has no row 9, so the start stops with the logged error after its first event.
        Scene.StartScene(new CampaignSceneInfo { sceneId = 9 }, Texts, null);
        Assert.Equal(["uilayer.enter.dup"], Steps());
        Assert.Throws<ArgumentException>(() => Scene.StartScene(new PVPSceneInfo { sceneId = 1 }, Texts, null));
        // Stages run from -2 to 3. Stages -1 and 0 both give pos1 (1000 becomes 1), 1 and 2 give
        // pos2 and pos3, and stages outside that range give 0.
        Assert.Equal([0, 1, 1, 2, 3, 0], Enumerable.Range(-2, 6).Select(stage => Scene.GetMapCenterPos(stage, 1)));
    }

    [Fact]
    public void A_quit_leaves_nothing_though_every_script_listener_fails()
    {
        ExpectError("broken listener");
        Muster();
        Do(
            """
            for _, name in ipairs { 'server.send.cmd', 'uilayer.leave.dup', 'scene.quite.complete' } do
              LuaMessenger.AddListener(name, function() error('broken listener') end)
            end
            FightUtil.PlayEffect('endless', 0x101, 0x101, 0, 0, 0, 0)
            FightUtil.SetScale(2) FightUtil.OnMainSkill(true, 0x101) FightUtil.shakeCamera()
            """
        );
        FinishLoads();
        // Kept because Scene can't be asked after the quit. The later comparison with null relies
        // on the engine's equality, which treats a destroyed object as null.
        var root = Scene.battle1Model;
        Heard.Clear();

        // With false, the call raises no event and both heroes stay. Heard was emptied just
        // before, so events from the muster don't count.
        Do("FightUtil.QuitScene(false)");
        Assert.Empty(Heard);
        Assert.Equal((1f, 2), (Time.Scale, Scene.allRoles.Count));

        QuitBattle();
        Assert.Equal(["server.send.cmd", "uilayer.leave.dup", "scene.quite.complete"], Steps());
        Assert.Empty(CopiesInUse());
        Assert.Equal(0, effects.Count);
        Assert.True(root == null);
        Assert.False(CameraCtrl.Instance!.GetComponent<CameraEffect>()!.isDark);
        Assert.False(CameraCtrl.isshakeCamera);

        // the main skill did not outlast the battle: the next one pauses effects again
        StartBattle();
        int spark = effects.CreateEffect("spark", null, default);
        Scene.OnMainSkill(true, 1);
        Assert.True(effects.GetEffectItem(spark)!.paused);
    }

    /// <summary>
    /// The first two events are the same for each panel name; the rest depends on it. An empty name
    /// and "ArenaView" end in the main scene without a dialog.
    /// </summary>
    [Theory]
    [InlineData("", "scene.enter.main.scene uilayer.show.main.ui lua.ui.hide.dialog")]
    [InlineData("ArenaView", "scene.enter.main.scene uilayer.show.main.ui lua.ui.hide.dialog")]
    [InlineData("bag/BagPanel", "scene.enter.main.scene uilayer.show.main.ui lua.ui.hide.dialog ui.show.dialog")]
    [InlineData("yaosai/FortressMainUi", "lua.ui.hide.dialog ui.show.dialog")]
    [InlineData("gonghui/GuildMainUiPanel", "lua.ui.hide.dialog uilayer.show.map.laoding ui.show.dialog")]
    public void A_quit_by_name_leads_to_its_panel_and_frees_the_battle_id(string panel, string events)
    {
        Scene.QuitScene(panel);
        StepUntil(() => FightUtil.curScene == null);
        Assert.Equal("server.send.cmd uilayer.leave.dup " + events, string.Join(' ', Steps()));
        // Uses battle id 1 again. If the quit left that id marked as running, the start would be
        // ignored and the wait for the map would fail.
        StartBattle();
    }

    /// <summary>
    /// The start comes right after one quit, after two quits with another id, or from inside the
    /// listener that hears the quit complete.
    /// </summary>
    [Theory]
    [InlineData("FightUtil.QuitScene(true) start(1)")]
    [InlineData("FightUtil.QuitScene(true) FightUtil.QuitScene(true) start(2)")]
    [InlineData("LuaMessenger.AddListener('scene.quite.complete', function() start(1) end) FightUtil.QuitScene(true)")]
    public void A_start_during_a_quit_waits_for_it(string script)
    {
        var old = Scene;
        Do("function start(id) last = id FightUtil.StartScene(1, 1, 1, 1, 1, id) end " + script);
        // Both conditions are needed: until the old scene is destroyed, the "grass" found may
        // belong to its map.
        StepUntil(() => old == null && GameObject.Find("grass") != null);
        Muster();
        Assert.Equal(2, Scene.allRoles.Count);

        Do("start(last)"); // a battle that runs is not started twice
        Assert.Equal(1, TimesHeard("scene.loader.goto"));
        Assert.Equal(1, TimesHeard("battle.role.load.end"));
    }

    [Fact]
    public void A_battle_that_is_quit_before_it_could_start_does_not_start()
    {
        var old = Scene;
        Do("FightUtil.QuitScene(true) FightUtil.StartScene(1, 1, 1, 1, 1, 2) FightUtil.QuitScene(true)");
        StepUntil(() => old == null);
        // Gives a start that was wrongly kept the time to show itself. The last line then starts
        // the same id 2, which the cancelled start must not have taken.
        Pass(0.5f);
        Assert.Null(FightUtil.curScene);
        Assert.Equal(1, TimesHeard("scene.quite.complete"));
        StartBattle(2);
    }

    /// <summary>
    /// Battle 2 starts without a quit before it. A pause flag carried over would make the new
    /// OnBattlePause(true) a mere repeat, and the hero would not be paused.
    /// </summary>
    [Fact]
    public void A_battle_that_replaces_a_paused_one_starts_bright_and_can_be_paused()
    {
        Muster();
        Do("FightUtil.OnMainSkill(true, 0x101) FightUtil.OnBattlePause(true)");
        StartBattle(2);
        Muster();
        Assert.False(Scene.cameraEffect!.isDark);
        Do("FightUtil.OnBattlePause(true)");
        Assert.True(Hero(Own).ctrl!.m_bPauseCtrl);
    }

    [Fact]
    public void An_effect_that_went_back_paused_with_its_hero_plays_in_the_next_battle()
    {
        var first = PlayOnHero();
        Do("FightUtil.OnBattlePause(true)");
        QuitBattle();
        StartBattle(2);
        // The same object comes back from the pool. After 0.1 s and 0.5 s more, the 0.3 s delay
        // must be over and the animator at full speed, though the object was paused when it went
        // back.
        Assert.Same(first, PlayOnHero());
        Pass(0.5f);
        Assert.Equal((true, 1f), (first.Transform.Find("late")!.GameObject.ActiveSelf, first.GetComponentInChildren<Animator>()!.Speed));

        GameObject PlayOnHero()
        {
            Muster();
            Do("FightUtil.PlayEffect('staged', 0x101, 0, 0, 0, 0, 0)");
            FinishLoads();
            Pass(0.1f);
            return Hero(Own).ctrl!.GetComponentInChildren<EffectDelay>()!.GameObject;
        }
    }

    /// <summary>
    /// Each state pairs the pause flag with the body's layer. Two casters stay unpaused on layer 9,
    /// and ending the skill for one of them releases all units. A battle pause outlasts the end of
    /// a super skill, and its repeat is not passed on to the texts, so Pauses holds a single entry.
    /// </summary>
    [Fact]
    public void A_main_skill_pauses_all_but_its_casters()
    {
        Muster("unit(0x101), unit(0x102), unit(0x201)");
        Do("FightUtil.OnMainSkill(true, 0x101) FightUtil.OnMainSkill(true, 0x102)");
        Assert.Equal([(false, 9), (false, 9), (true, 0)], States());

        Do("FightUtil.OnMainSkill(false, 0x101)");
        Assert.Equal([(false, 0), (false, 0), (false, 0)], States());

        Do("FightUtil.OnBattlePause(true) FightUtil.OnBattlePause(true) FightUtil.OnSuperMainSkill(false)");
        Assert.Equal([(true, 0), (true, 0), (true, 0)], States());
        Assert.Equal([true], Texts.Pauses);

        static IEnumerable<(bool, int)> States() =>
            Scene.allRoles.Values.Select(role => (role.ctrl!.m_bPauseCtrl, role.GetBody()!.GameObject.Layer));
    }

    [Fact]
    public void The_stage_handler_lives_as_long_as_the_scene()
    {
        var stages = DispatchProxy.Create<ISkillStageHandler, CallRecorder>();
        Scene.UseSkillHandlers(stages, DispatchProxy.Create<ISkillResultHandler, CallRecorder>());
        Pass(0.05f);
        Do("FightUtil.OnSuperMainSkill(true) FightUtil.OnSuperMainSkill(true)");
        QuitBattle();
        // The number of updates depends on the frames that run, so only an Update among the first
        // four calls is kept. The second OnSuperMainSkill(true) must not reach the handler.
        Assert.Equal(
            ["set_Scene", "Awake", "set_EffectBehave", "Update", "OnSuperMainSkill", "Destroy"],
            ((CallRecorder)stages).Calls.Where((call, i) => call != "Update" || i < 4)
        );
    }

    /// <summary>
    /// Heroes 12 and 13 (tpchange 0) are in neither list, while hero 14 (tp 3, tpchange 1) is in
    /// both, although its unit stands on the enemy side.
    /// </summary>
    [Fact]
    public void Changing_heroes_count_for_both_sides()
    {
        Muster(
            """
            unit(0x101), unit(0x102, { hero = { id = 12 } }), unit(0x103, { hero = { id = 13 } }),
            unit(0x201), unit(0x202, { hero = { id = 14 } })
            """
        );
        Assert.Equal([Own, Enemy2], Scene.GetRoleListByType(battleSide.SELF).Select(role => role.unitInfo.unitID));
        Assert.Equal([Enemy, Enemy2], Scene.GetRoleListByType(battleSide.ENEMY).Select(role => role.unitInfo.unitID));
    }

    /// <summary>The scale of the heroes' root enlarges a model, but does not change its position.</summary>
    [Fact]
    public void Heroes_and_their_effects_share_the_points_of_the_world()
    {
        // Positions come in thousandths and are cut towards zero to whole units: -3170 gives x -3,
        // and -1500 gives z -1. The rig's top at height 2 and hit at height 1 appear at 3 and 1.5,
        // a scale of 1.5.
        Muster("unit(0x101, { posx = -3170, posy = -1500 })");
        var hero = Hero(Own);
        Assert.Equal(new Vector3(-3, 0, -1), hero.Position);
        Assert.Equal(hero.Position, hero.GetBody()!.Position);
        Assert.Equal(0, Vector3.Distance(new(-3, 3, -1), hero.showPos("3")!.Position), 3);

        Do("FightUtil.PlayEffect('spark', 0x101, 0x101, 0, 0, 0, 0)");
        Assert.Equal(0, Vector3.Distance(new(-3, 1.5f, -1), hero.GetBone("hit")!.Find("spark")!.Position), 3);
        // hero and bones are globals so that the next Do can still read them. FindBone fills the
        // table it is given.
        Do("hero, bones = FightUtil.GetRole(0x101), {} hero.bp:FindBone(bones, hero:GetBody())");
        Assert.Equal("true", Do("return bones.hit == hero:GetBone('hit')"));
    }

    /// <summary>Returns the events since the last call, without those of camera and effects.</summary>
    List<string> Steps()
    {
        // Emptying Heard also resets what TimesHeard counts.
        var steps = Heard.FindAll(name => name is not ("scene.change.evnet" or "battle.effect.remove"));
        Heard.Clear();
        return steps;
    }

    /// <summary>
    /// DispatchProxy derives a class from this one at run time, so it can't be sealed and needs a
    /// parameterless constructor. That is also why a test can cast the proxy back to read Calls.
    /// </summary>
    public class CallRecorder : DispatchProxy
    {
        public List<string> Calls { get; } = [];

        protected override object? Invoke(MethodInfo? targetMethod, object?[]? args)
        {
            // Property setters arrive here as methods too, hence names such as "set_Scene".
            Calls.Add(targetMethod!.Name);
            return null;
        }
    }
}
