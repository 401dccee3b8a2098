/*
 * Checks single heroes: the reports of their skills, moves, effects, death and reset, knock-out,
 * and the points on their model. Skills is handed to the base class as table data, so the skill
 * numbers 1 and 2 in the scripts refer to its rows. Some tests give orders through scripts and
 * others call the hero or its ctrl directly; both then let Pass run the clock and compare
 * positions, animations and callbacks.
 */
using System.Numerics;
using Engine;
using kq;
using kq.model;
using Xunit;

namespace Client.Tests.Battle;

public sealed class HeroTests() : BattleTest(Skills)
{
    /// <summary>
    /// Skill 1 has a beforetm of 250, which comes back in the report of the hit. Skill 2 names two
    /// run effects, of which only one shows up in the test of the run.
    /// </summary>
    const string Skills = """
        create table SkillConfig(id int, beforetm int, casttype text); insert into SkillConfig values (1, 250, '1'), (2, 0, '8');
        create table SkillShowConfig(id int, skilltype int, actidx int, skillrunaction int, skillruneffect text);
        insert into SkillShowConfig values (1, 1, 1, 0, ''), (2, 2, 1, 1, 'endless|unknown');
        """;

    [Fact]
    public void A_skill_reports_its_hit_moment_and_its_end_to_the_scripts()
    {
        ExpectError("broken unit");
        Muster(
            """
            unit(0x101, { backToPos = function(self, beforetm) told = told .. ' back ' .. self.unitID .. ' ' .. beforetm end }),
            unit(0x102, { ctrl = 0 }), unit(0x201, { backToPos = function() error('broken unit') end })
            """
        );
        Do(
            """
            told = ''
            LuaMessenger.AddListener('to.skill.data', function(id, counted, index) told = told .. ' ' .. id .. tostring(counted) .. index end)
            function release(id, skill, action) FightUtil.GetRole(id):ReleaseSkill(0, skill, Vector3.New(0, 0, 0), 0, { id = skill }, action) end
            release(0x101, 1, 7) release(0x102, 2, 8) release(0x201, 1, 9)
            """
        );
        Pass(1.3f);
        // The three releases report first, with the action numbers 7, 8 and 9. Then the unit of
        // 0x101, which is 257, gets its call with the 250 of skill 1. The call to 0x201 raises the
        // expected error, and that hero must still return to its idle stance.
        Assert.Equal(" 7false0 8true2 9false0 back 257 250", Do("return told"));
        Assert.True(Plays(Enemy, "fightidle"));
    }

    [Fact]
    public void A_move_that_is_no_number_costs_one_line_and_the_next_move_works()
    {
        ExpectError("error val:");
        Muster("unit(0x101), unit(0x201)");
        var hero = Hero(Own).ctrl!;
        hero.MoveToPos(new(5, 0), float.NaN);
        Pass(1);
        // A whole second has passed, so a bad position that raised its error again on later frames
        // would give more than one line.
        Assert.Single(Errors);
        hero.MoveToPos(new(5, 0), 100);
        Pass(1);
        Assert.False(hero.isMoving);
    }

    [Theory]
    [InlineData(0.3f, true)]
    [InlineData(0.6f, false)]
    public void What_is_asked_before_the_model_is_there_is_made_up_for(float late, bool skillPlays)
    {
        Muster("unit(0x101), unit(0x201)");
        // Without a model the two heroes have nothing to move or animate, yet the orders that
        // follow must not be lost.
        Hero(Own).SetBody(null, false);
        Hero(Enemy).SetBody(null, false);
        Assert.Null(Hero(Own).GetBody());
        Do("FightUtil.WalkRoleToPos(0x101, 5, 0, 1) FightUtil.GetRole(0x201):ReleaseSkill(0, 2, Vector3.New(0, 0, 0), 0, 2, 1)");
        Pass(late);
        Muster();
        Pass(0.1f);
        Assert.Equal(skillPlays, Plays(Enemy, "skill1"));

        // The waits add up to 0.85 s here and to 1 s at the end, however late the model came. The
        // walk covers the 8 units from -3 to 5 in one second counted from the order, so the hero
        // must catch up instead of starting when the model arrives.
        Pass(0.75f - late);
        Assert.InRange(Hero(Own).Position.X, 0, 4.9f);
        Pass(0.15f);
        Assert.Equal(5, Hero(Own).Position.X, 3);
    }

    [Fact]
    public void The_effects_of_a_run_last_as_long_as_the_run()
    {
        Muster();
        Do("FightUtil.SkillMoveRole(0x101, 0, 2, 0, 1, true, 0, true, 2)");
        Pass(0.3f);
        Assert.True(Plays(Own, "run_skill"));
        // One effect is counted although the row of skill 2 lists two names.
        Assert.Equal(1, effects.Count);

        Pass(1);
        Do("FightUtil.WalkRoleToPos(0x101, -3, 0, 1)");
        Pass(0.3f);
        Assert.True(Plays(Own, "walk"));
        // The effect goes when the walk replaces the run; nothing else in the test takes it away.
        Assert.Equal(0, effects.Count);
    }

    /// <summary>The pool hands the model to the next hero within the same frame.</summary>
    [Fact]
    public void Nothing_that_a_hero_began_reaches_the_next_owner_of_its_model()
    {
        // The assertion in the script fails if the skill of the old hero still calls back after
        // left has been set.
        Muster("unit(0x101, { backToPos = function() assert(not left, 'the old unit') end })");
        var old = Hero(Own);
        var model = old.GetBody()!;
        old.WalkToPos(9, 9, 3);
        old.Fly(0, default);
        old.ctrl!.OnRoleTweenScale(2, 4, false);
        old.ctrl.dizzinessAction();
        old.showAttack();
        old.ctrl.ReleaseSkill(1, 0);
        // The short wait gets the motions, the growth and the skill under way before the burning,
        // the pause and the birth are laid on top, so that much is unfinished when the hero is
        // removed.
        Pass(0.1f);
        old.ctrl.StartBurnEffect(1);
        old.OnPause(true);
        old.StartBorn("", 0.5f);

        Scene.DestoryRole(Own);
        // No time passes between the removal and the new unit, so the pool hands over the model
        // with whatever the old hero left running.
        Do("left = true FightUtil.OnUnitAdd(unit(0x201, { bornDelay = 2 }))");
        Assert.Same(model, Hero(Enemy).GetBody());
        // One second is less than the bornDelay of 2, so the model must still be hidden. Three
        // more seconds take it past the birth, and then place, size, facing, animation and shader
        // must be those of a fresh hero.
        Pass(1);
        Assert.False(model.GameObject.ActiveSelf);
        Pass(3);
        Assert.Equal((new Vector3(3, 0, 0), Vector3.One), (model.Position, model.LocalScale));
        Assert.Equal(-1, model.Forward.X, 3);
        Assert.True(Plays(Enemy, "fightidle"));
        // A second RoleCtrl would mean that the controller of the old hero had stayed on the
        // model.
        Assert.Single(model.GameObject.GetComponents<RoleCtrl>());
        Assert.Equal("Custom/role_battle", model.GameObject.GetComponentInChildren<MeshRenderer>()!.SharedMaterial!.Shader!.Name);
    }

    [Fact]
    public void A_frozen_or_flying_hero_stays_so_after_a_pause()
    {
        Muster("unit(0x101), unit(0x102), unit(0x201)");
        Hero(Own).m_mapBuffData[1] = new BuffData { m_listMecData = [new() { mecID = (int)BuffMecType.BUFFMEC_ICEBOUND }] };
        Hero(Own).triggerPauseAnim = true;
        // With the ice buff and the flag set, this call stops the animation, and that stop is what
        // the end of the battle pause must not undo.
        Hero(Own).OnTriggerAnim();
        Hero(Own2).ctrl!.Fly(1, 1);
        Do("FightUtil.OnBattlePause(true)");
        Hero(Enemy).ctrl!.ShowHit("head", default, 1);
        Do("FightUtil.OnBattlePause(false)");
        Pass(0.1f);
        // The speeds stand in the order of mustering: the frozen hero and the flying one stay at
        // 0, while the enemy that was hit during the pause runs again.
        Assert.Equal([0, 0, 1], Scene.allRoles.Values.Select(Speed));
        Assert.True(Plays(Enemy, "fightidle"));

        // a pending pause of the animation begins when the hero is back from its skill; the start of the next skill cancels it
        Do("local hero = FightUtil.GetRole(0x201) hero.triggerPauseAnim = true hero:SetSkillAction(7) hero:OnTriggerAnim()");
        Assert.Equal(0, Speed(Hero(Enemy)));
        Do("local hero = FightUtil.GetRole(0x201) hero.triggerPauseAnim = true hero:SetSkillAction(0) hero:OnTriggerAnim()");
        // The speed was 0 after the step before, so this also shows that the animation is set
        // going again.
        Assert.Equal(1, Speed(Hero(Enemy)));

        static float Speed(Role hero) => hero.ctrl!.GetComponent<Animator>()!.Speed;
    }

    [Fact]
    public void The_countdown_after_death_calls_each_action_once_and_a_reset_brings_the_hero_back()
    {
        Muster();
        var hero = Hero(Own);
        List<string> calls = [];
        hero.WalkToPos(0, 5, 1);
        Pass(0.5f);
        hero.unitInfo.hp = 0;
        hero.ctrl!.SetRoleState(RoleState.DIE);
        // With 4 s on the countdown, the first action is due at half time and the second at the
        // end. The checks at 1.9, 3.9 and 5.9 s find none, one and both, and a repeated call would
        // lengthen the list.
        hero.curDestroyTm = hero.roleDestroyTime = 4;
        hero.destroyAction1 = id => calls.Add($"half {id}");
        hero.destroyAction2 = id => calls.Add($"end {id}");
        Pass(1.9f);
        Assert.True(Plays(Own, "die"));
        Assert.Empty(calls);
        Pass(2);
        Assert.Equal(["half 257"], calls);
        Pass(2);
        Assert.Equal(["half 257", "end 257"], calls);

        Do("FightUtil.OnUnitReset(0x101)");
        Pass(0.1f);
        // The hero died halfway through a walk, so the reset has to undo the place as well as the
        // death and the lost hp.
        Assert.Equal((new Vector3(-3, 0, 0), 100u, false), (hero.Position, hero.unitInfo.hp, hero.isDead));
        Assert.Equal(1, hero.GetBody()!.Forward.X, 3);
        Assert.True(Plays(Own, "fightidle"));
    }

    [Theory]
    [InlineData(-3000, 0, 12.33f, 10.8f, -30.42f)]
    [InlineData(3000, -6000, -6.32f, -5.77f, 30.42f)]
    public void A_knock_out_throws_the_hero_off_the_screen(int posx, int posy, float x, float y, float z)
    {
        Muster($"unit(0x101, {{ posx = {posx}, posy = {posy} }})");
        Do("FightUtil.GetRole(0x101):Fly(0, Vector3.New(0, 0, 0))");
        Pass(1);
        // The distance is rounded to two places, so the hero may miss the expected point by less
        // than 0.005 over all three axes together.
        Assert.Equal(0, Vector3.Distance(new(x, y, z), Hero(Own).Position), 2);
        Assert.Equal(Vector3.One, Hero(Own).GetBody()!.LocalScale);
    }

    [Fact]
    public void Points_and_bones_fall_back_to_the_model()
    {
        Muster();
        string[] names = ["ROOT", "5", "9", "Bip001", "1", "2", "3", "QuGan"];
        // The first five names give the model itself, called role_257 after the id 0x101. The
        // names 2 and 3 lead to differently named points, and QuGan is found under its own name.
        Assert.Equal(
            ["role_257", "role_257", "role_257", "role_257", "role_257", "H_weapon_R", "top", "QuGan"],
            names.Select(name => Hero(Own).showPos(name)!.Name)
        );
    }
}
