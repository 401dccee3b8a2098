/*
 * Plays server events on mustered units and checks what becomes of them: place and facing, bars,
 * floating texts, effects, sounds, death and removal. Events go in as Lua calls to FightUtil or as
 * messages through LuaMessenger, Pass lets them take effect, and the checks read the scene's
 * roles, the shown texts and the names collected in Heard. Unit ids carry the side in the high
 * byte and a number in the low one, as in 0x101 and 0x201. The last two tests go further: one
 * throws thousands of random events at the battle and looks for anything left behind, the other
 * runs the first battle from entry to exit.
 */
using System.Numerics;
using Engine;
using kq.BattleScene;
using Xunit;

namespace Client.Tests.Battle;

public sealed class UnitEventTests : HeroActionTest
{
    /// <summary>The hero stands at x = -3 and looks along x; the target lies behind it, at x = -5.</summary>
    [Theory]
    [InlineData(0, 0, 0, -5, -1)]
    [InlineData(0, 1, 1700004, -3, -1)]
    [InlineData(0, 1, 1700005, -5, -1)]
    [InlineData(0, 6, 0, -3, 1)]
    [InlineData(0, 7, 0, -5, 1)]
    [InlineData(0, 8, 0, -5, 1)]
    [InlineData(1, 8, 0, -5, -1)]
    [InlineData(2, 0, 0, -5, 1)]
    [InlineData(3, 5, 0, -5, 1)]
    [InlineData(3, 2, 0, -5, 1)]
    [InlineData(3, 0, 0, -3, 1)]
    [InlineData(4, 0, 0, -3, 1)]
    public void A_move_takes_the_hero_there_face_first_unless_it_is_pushed(int flag, int type, int skill, float x, float facing)
    {
        Muster();
        // Under flag 0, types 7 and 8 carry the hero backwards, so it keeps looking along x, while
        // type 8 under flag 1 walks face first. Flag 2 sets it down without turning it. Flag 3
        // does so for types 2 and 5 but not for type 0, and flag 4 leaves it where it is. For type
        // 1 the skill decides whether it moves.
        Do($"FightUtil.OnUnitMove(0x101, {flag}, {type}, -5000, 0, 2000, 0, {skill})");
        Pass(2, 0.01f);
        Assert.Equal(x, Hero(Own).Position.X, 0.03f);
        Assert.Equal(facing, Hero(Own).GetBody()!.Forward.X, 0.001f);
        // Type 6 leaves the hero at its place but marks it as flying.
        Assert.Equal(type == 6, Ctrl(Own).m_bFly);
    }

    [Fact]
    public void The_living_own_heroes_walk_out_and_the_last_one_says_so()
    {
        // Unit 0x103 falls before the order, so it must neither walk nor hold up the message.
        Muster("unit(0x101), unit(0x102, { posx = 5000 }), unit(0x103), unit(0x201)");
        Do("FightUtil.OnUnitStateChange(0x103, 1) FightUtil.MoveRolesToPos(-2000, 5)");
        Pass(2);
        Assert.Equal(0, TimesHeard("battle.move.users.end"));
        Do("CombatTime.scale = 2"); // the last three units take 0.3 s instead of 0.6
        // The longest way is 13 units at speed 5, of which 10 are done after 2 s. The last 3 would
        // need 0.6 s, so 0.45 s are enough only because of the doubled scale.
        Pass(0.45f);
        Assert.Equal(1, TimesHeard("battle.move.users.end"));
        // Those who walked out are hidden; the fallen hero and the enemy stay visible.
        Assert.Equal([false, false, true, true], Scene.allRoles.Values.Select(role => role.GetBody()!.GameObject.ActiveSelf));
    }

    [Fact]
    public void Hit_points_and_rage_each_move_their_own_bar()
    {
        Muster();
        // The second argument picks the bar, 1 for hit points and 3 for rage. The third is the new
        // value, so 75 fills the bar to 0.75.
        Do("FightUtil.OnUnitHpMpChange(0x101, 1, 75, -25) FightUtil.OnUnitHpMpChange(0x101, 3, 50, 50)");
        Pass(0.6f);
        var bar = Ctrl(Own).bloodTransform!;
        Assert.Equal((0.75f, 0.5f), (bar.bloodValue!.FillAmount, bar.angerValue!.FillAmount));

        Do("FightUtil.OnUnitHpMpChange(0x101, 1, -5, -80)"); // more than was left
        Pass(0.6f);
        // A value below zero empties the bar and goes no further, and the rage bar does not stir.
        Assert.Equal((0, 0.5f), (bar.bloodValue.FillAmount, bar.angerValue.FillAmount));
    }

    [Fact]
    public void Depth_changes_in_small_steps()
    {
        Muster();
        // The offset of 120 means a depth of 0.12. One message moves the hero by at most 0.05, so
        // the third step is just the remaining 0.02 and the fourth changes nothing.
        foreach (float depth in new[] { 0.05f, 0.1f, 0.12f, 0.12f })
        {
            Do("LuaMessenger.Broadcast('BATTLE_MOVE_TIAOZHENG', { { unitID = 0x101, OffsetY = 120 } })");
            Assert.Equal(depth, Hero(Own).Position.Z, 4);
        }
    }

    /// <summary>
    /// The effect and the reaction are decided separately: healing or a missing attacker still
    /// shows the effect, but without the hurt animation and the sounds.
    /// </summary>
    [Theory]
    [InlineData("0x101, 0x201, 1, 0", 1, true)]
    [InlineData("0x101, 0x201, 2, 0", 1, false)] // the skill heals
    [InlineData("0x109, 0x201, 1, 0", 1, false)] // the attacker does not exist
    [InlineData("0x101, 0x201, 1, 9", 0, false)]
    [InlineData("0x101, 0x201, 7, 0", 0, false)]
    public void A_hit_shows_effect_reaction_and_sound(string hit, int effectCount, bool reacts)
    {
        Muster();
        Do($"FightUtil.OnUnitBeAttack({hit})");
        Pass(0.1f);
        Assert.Equal((effectCount, reacts), (effects.Count, Plays(Enemy, "hurt")));
        Assert.Equal((reacts, reacts), (Heard.Contains("battle.role.beattack"), Heard.Contains("audio.play.sound")));
    }

    [Fact]
    public void Only_own_heroes_beyond_their_second_breakthrough_show_the_rage_of_a_kill()
    {
        // The three units differ in one point each: 0x102 has too low a breakLevel, and 0x201 has
        // the right one but is an enemy.
        Muster(
            "unit(0x101, { hero = { id = 8, breakLevel = 3 } }), unit(0x102, { hero = { id = 8, breakLevel = 2 } }), unit(0x201, { hero = { id = 8, breakLevel = 3 } })"
        );
        Do("for _, id in ipairs { 0x101, 0x102, 0x201 } do FightUtil.OnUnitKillOne(id, 0, 0, 0) end FightUtil.Hitdown(0x201)");
        // The text from Hitdown shows that enemies can have floating texts, so the missing "+30"
        // of 0x201 is due to its side.
        Assert.Equal([("+30", 10), ("", 23)], Texts.Shown.Select(text => (text.Text, text.Row)));
    }

    [Fact]
    public void The_dead_stay_down_dissolve_and_go_unless_they_are_spared()
    {
        Muster("unit(0x101), unit(0x102), unit(0x201), unit(0x202)");
        // The attack on 0x201 comes after its removal and must not pull it out of its death
        // animation. Unit 0x202 is thrown first, so its death has to take over from a running
        // flight.
        Do(
            """
            FightUtil.OnUnitStateChange(0x101, 2)
            FightUtil.OnUnitRemove(0x201) FightUtil.OnUnitBeAttack(0x101, 0x201, 1, 0)
            FightUtil.OnUnitFly(0x202, 2, 1, 0, Vector3.New(0, 0, 0)) FightUtil.BreakDestroyHero(0x202)
            FightUtil.OnDelayUnitRemove(0x102, 3000)
            """
        );
        Pass(2.5f);
        Assert.True(Heard.Contains("battle.role.bekill") && !Hero(Own).isDead);
        Assert.True(Plays(Enemy, "die") && Plays(Enemy2, "die"));
        Assert.Equal("Custom/dissolve", Ctrl(Enemy).GetComponentInChildren<MeshRenderer>()!.Material!.Shader!.Name);
        // The delayed removal of 0x102 is due at 3 s, so at 2.5 s all four are still listed.
        Assert.Equal(4, Scene.allRoles.Count);
        Pass(2);
        // Three outcomes: 0x102 has left the list, 0x201 is listed without a body, and 0x202 keeps
        // its body.
        Assert.Equal(
            [(Own, true), (Enemy, false), (Enemy2, true)],
            Scene.allRoles.Select(hero => (hero.Key, hero.Value.GetBody() != null))
        );
    }

    /// <summary>
    /// Each case has a move, a flight or a throw running when the hero is called back. If any of
    /// them went on, it would carry the hero off or leave it scaled during the 2 s that follow.
    /// </summary>
    [Theory]
    [InlineData("FightUtil.OnUnitMove(0x101, 0, 0, 5000, 0, 2000, 0, 0)", "FightUtil.OnUnitReset(0x101)")]
    [InlineData("FightUtil.OnUnitFly(0x101, 2, 0, 1, Vector3.New(0, 0, 0))", "FightUtil.OnUnitReset(0x101)")]
    [InlineData(
        "FightUtil.OnUnitFly(0x101, 2, 0, 1, Vector3.New(0, 0, 0))",
        "FightUtil.OnUnitStateChange(0x101, 1) FightUtil.OnUnitStateChange(0x101, 0)"
    )]
    [InlineData(
        "FightUtil.OnUnitFly(0x101, 2, 0, 1, Vector3.New(0, 0, 0)) FightUtil.DoHitAnim(0x101, 0x201, 'knock', 1, 1, 1)",
        "FightUtil.OnUnitStateChange(0x101, 0)"
    )]
    public void Nothing_carries_off_a_hero_that_was_reset_or_revived(string underWay, string back)
    {
        Muster();
        Do(underWay);
        Pass(0.6f);
        Do(back);
        Pass(2);
        Assert.Equal((new Vector3(-3, 0, 0), Vector3.One), (Hero(Own).Position, Hero(Own).GetBody()!.LocalScale));
    }

    [Fact]
    public void Random_events_on_any_unit_fail_only_for_unknown_heroes_and_leave_nothing()
    {
        // These messages are expected from the random choices, for example when buff draws row 6
        // or an event meets a unit that was not added.
        AllowError("no hero with the unit id", "BuffConfig has no row 6", "load role error", "has no MyAStar");
        // The seed makes the choices repeatable. The function any draws from ids 0x101 to 0x105
        // and 0x201 to 0x205, so events often hit units that are missing, dead or just being
        // replaced. The table held has weak keys: it lists each table given to the host without
        // keeping it alive.
        Do(
            """
            math.randomseed(3)
            held = setmetatable({}, { __mode = 'k' })
            local F, roll = FightUtil, math.random
            local function any() return roll(2) * 256 + roll(5) end
            local function given(t) held[t] = true return t end
            local function hero(id) return given(unit(id, { hero = { id = roll(3) }, isBoss = roll(0, 1), hasSuperSkill = 1, bornDelay = roll(0, 1) })) end
            local events = {
              function(id) F.OnUnitAdd(hero(id)) end, function(id) F.OnUnitChange(hero(id)) end,
              function(id) F.OnUnitMove(id, roll(0, 3), roll(0, 8), roll(-9000, 9000), roll(-3000, 3000), 4000, 500, 1700005) end,
              function(id) F.OnUnitStateChange(id, roll(0, 2)) end, function(id) F.OnUnitFly(id, 2, roll(0, 1), 1, Vector3.New(0, 0, 0)) end,
              function(id) F.OnUnitHpMpChange(id, roll(4), roll(0, 300), 0) end, function(id) F.OnUnitBeAttack(any(), id, roll(3), 0) end,
              function(id) buff(id, 1, roll(6)) end, function(id) buff(id, roll(3), roll(5), roll(0, 3)) end,
              function(id) F.OnDelayUnitRemove(id, roll(9000)) end, function(id) F.OnUnitSetActive(id, roll(3) > 1) end,
              function(id) F.ShowSuperSkillBar(id, roll(0, 2), roll(0, 2)) end, function(id) F.ShowChatText(id, 'hey') end,
              function(id) F.OnUnitKillOne(id, any(), 0, 0) end, function() F.OnBattlePause(roll(4) == 1) end,
              function(id) if F.GetRole(id) then F.GetRole(id):ReleaseSkill(0, 1, Vector3.New(0, 0, 0), 0, 1, 0) end end,
              function(id) LuaMessenger.Broadcast('BATTLE_MOVE_TIAOZHENG', { given { unitID = id, OffsetY = roll(900) } }) end,
              function() if roll(20) == 1 then F.MoveRolesToPos(0, 9) end end,
              F.OnUnitRemove, F.BreakDestroyHero, F.OnUnitReset, F.OnShowAttack, F.Hitdown, F.OnUnitReliveEffect,
            }
            function happen(count) for _ = 1, count do events[roll(#events)](any()) end end
            """
        );
        // Ten events share each frame of 0.1 s, which makes 10,000 events in 100 s of battle.
        for (int round = 0; round < 1000; round++)
        {
            Do("happen(10)");
            Pass(0.1f, 0.1f);
        }
        // Its birth is a minute away, so quitting must also cancel a timer that is still waiting.
        Do("FightUtil.OnUnitAdd(unit(0x109, { bornDelay = 60 }))"); // one that is still to be born
        QuitBattle();
        FinishLoads();
        Pass(0.1f);
        Assert.Empty(CopiesInUse());
        Assert.Equal((0, 0, 0), (effects.Count, BloodRoot.ChildCount, TimerManager.Count));
        // An empty table means that the host has let go of every unit table. The second collection
        // frees what the first could only finalize.
        Assert.Equal("true", Do("collectgarbage() collectgarbage() return next(held) == nil").ToLowerInvariant());
    }

    [Fact]
    public void The_first_battle_lets_heroes_enter_and_ends_late_without_the_server()
    {
        // The fixture has already opened an ordinary battle, which has to be closed before the
        // first battle can be entered.
        QuitBattle();
        Controller.OnEnterFirstBattleScene();
        Controller.OnEnterFirstBattleScene(); // a second tap starts no second scene
        // This plays the script's part: when the entrance of a hero is over it adds the unit. Side
        // 2 and index 1 give 2 * 256 + 1 = 0x201, the enemy awaited below.
        Do(
            """
            LuaMessenger.AddListener('battle.firstbattle.newhero.add.prepare.end', function(npc, side, index)
              LuaMessenger.Broadcast('battle.firstbattle.newhero.add', { unit(side * 256 + index) })
            end)
            """
        );
        StepUntil(() => GameObject.Find("grass") != null);
        Do(
            "LuaMessenger.Broadcast('battle.firstbattle.newhero.add.prepare.begin', { { npcID = 7, side = 2, index = 1, pos = { x = 2500, y = -1200 } } })"
        );
        // Single also proves that the entrance was made just once, at the announced place in
        // thousandths.
        Assert.Equal(new Vector3(2.5f, 0, -1.2f), Scenes.Roots.Single(root => root.Name == "kq_baihu_tiaoyue").Transform.Position);
        StepUntil(() => Scene.GetRoleById(Enemy)?.GetBody() != null);

        Heard.Clear();
        // Heard is cleared first so that the order of messages below starts with the end. The
        // second broadcast must not start a second exit.
        Do("LuaMessenger.Broadcast('battle.firstbattle.end', {}) LuaMessenger.Broadcast('battle.firstbattle.end', {})");
        Pass(3.4f);
        // After 3.4 s a hero is still there, so the scene does not close at once.
        Assert.Single(Scene.allRoles);
        StepUntil(() => FightUtil.curScene == null);
        Assert.Equal(
            [
                "scene.first.battle.quit.begin",
                "uilayer.leave.dup",
                "scene.first.battle.quit.end",
                "First.Battle.End",
                "scene.enter.main.scene",
            ],
            Heard.Where(name => name != "battle.effect.remove").Take(5)
        );
        Assert.DoesNotContain("server.send.cmd", Heard);
    }
}
