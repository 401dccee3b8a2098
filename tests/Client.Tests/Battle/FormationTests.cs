/*
 * Musters formations of soldiers from script tables and checks how they load, stand, lose men,
 * charge, shoot and pause. MusterTroops defines the script helpers and starts the battle, and
 * Troop then fetches the formation, which tests order about through scripts or directly. After
 * Pass they compare soldiers with their slots and count "to.skill.data", which is heard once for
 * each soldier's blow or arrow. Most numbers follow from the helper's defaults: six soldiers share
 * 600 hit points and 60 heads, so one falls for each 100 points.
 */
using System.Numerics;
using Engine;
using kq;
using kq.skill;
using Xunit;

namespace Client.Tests.Battle;

public sealed class FormationTests() : BattleTest(Tables, AddBundles)
{
    /// <summary>
    /// The halves serve the two sides, and each lists six slots as x,z pairs. Side 1 has its front
    /// row at x 1, and side 2 mirrors it at x -1. A soldier's number is the place of its slot in
    /// the half, counted from 1.
    /// </summary>
    const string Layout = "1&1,1:1,0:1,-1:0,1:0,0:0,-1|2&-1,1:-1,0:-1,-1:0,1:0,0:0,-1";

    /// <summary>Soldier type 2 shoots and 3 charges; 4 to 7 have faulty rows. Level 9 has a model without a bundle.</summary>
    internal const string Troops = $"""
        create table SoldierbaseConfig(id int, lvlID int, proportion real, bullet text, dle_effect text, ModelCnt text, style1 text);
        insert into SoldierbaseConfig values
          (2, 2, 0.5, 'arrow', '', '6,4', '{Layout}'), (3, 3, 0.5, '', 'spark', '6,4', '{Layout}'),
          (4, 3, 1, '', '', '3', '1&1,0:bad:2,0'), (5, 3, 1, '', '', '2', '1&1,0:x,0'),
          (6, 3, 1, '', '', 'many', '{Layout}'), (7, 3, 1, '', '', '1', 'left&1,0');
        create table SoldierlvlConfig(id int, lvl int, model text, weapon text);
        insert into SoldierlvlConfig values (2, 1, 'bowman', ''), (3, 1, 'knight', 'axe'), (3, 9, 'lost', '');
        """;
    /// <summary>
    /// Row 1 gives ShowHit(1) a sound; skill 0 has no row.
    /// </summary>
    const string Tables = Troops + "create table SkillShowConfig(id int, hitSound text); insert into SkillShowConfig values (1, 'thud');";

    /// <summary>
    /// Faulty rows lose only what cannot be read. In row 4 the second of three slots is "bad", so
    /// soldiers 1 and 3 are made; in row 7 the side is no number, so there are none. With no hit
    /// points or no bundle the formation is empty as well, and loading still has to end.
    /// </summary>
    [Theory]
    [InlineData("troop(0x101, 3)", "1 2 3 4 5 6", null)]
    [InlineData("troop(0x101, 3, { hp = 0 })", "", null)]
    [InlineData("troop(0x101, 3, { hero = { id = 3, level = 9 } })", "", null)]
    [InlineData("troop(0x101, 4)", "1 3", "SoldierbaseConfig row 4: style1 has no slot for model 2")]
    [InlineData("troop(0x101, 5)", "1", "SoldierbaseConfig row 5: style1 has")]
    [InlineData("troop(0x101, 6)", "", "SoldierbaseConfig row 6: ModelCnt")]
    [InlineData("troop(0x101, 7)", "", "SoldierbaseConfig row 7: style1 has")]
    public void Loading_ends_once_whatever_the_tables_say(string unit, string models, string? error)
    {
        if (error != null)
            ExpectError(error);
        MusterTroops(unit);
        Assert.Equal(models, string.Join(' ', Troop(Own).Soldiers.Select(soldier => soldier.Name)));
        // A reset after the load must not announce its end again, so both messages are counted
        // after it.
        Do("FightUtil.OnUnitReset(0x101)");
        FinishLoads();
        Assert.Equal((1, 1), (TimesHeard("soldier_load_end"), TimesHeard("battle.role.load.end")));
        QuitBattle();
        Assert.Empty(CopiesInUse());
    }

    [Fact]
    public void A_load_end_that_nobody_awaits_is_announced_but_not_that_of_a_formation_which_is_given_up()
    {
        MusterTroops("troop(0x101, 3)");
        // No formation waits for this id, yet the message is passed on: one from the muster and
        // one from here make 2.
        Messenger.Broadcast("soldier_load_end", Own2);
        Assert.Equal(2, TimesHeard("battle.role.load.end"));

        // The second list replaces a formation that is still loading, and the quit gives up the
        // other. Loads that finish afterwards must announce nothing, so the count stays 2.
        Do("FightUtil.OnUnitList { troop(0x201, 2) } FightUtil.OnUnitList { troop(0x201, 2) }");
        QuitBattle();
        FinishLoads();
        Assert.Equal(2, TimesHeard("battle.role.load.end"));
    }

    [Fact]
    public void Soldiers_stand_on_world_points_around_a_whole_unit_and_face_the_enemy()
    {
        // Positions come in thousandths and lose their fraction: -2999 and 2999 become -2 and 2.
        // The first slot adds 1 to each, which gives x -1 and z 3.
        MusterTroops("troop(0x101, 3, { posx = -2999, posy = 2999 }), troop(0x201, 3)");
        var first = Troop(Own).Soldiers[0].Transform;
        Near(new(-1, 0, 3), first.Position);
        Near(new(0.75f), first.LossyScale);
        Near(Vector3.UnitX, first.Forward);
        Near(-Vector3.UnitX, Troop(Enemy).Soldiers[0].Transform.Forward);
        Assert.Same(first, Troop(Own).Soldiers[0].showPos("1")); // the rig has no left hand
    }

    [Fact]
    public void Soldiers_fall_with_the_hit_points_and_the_last_of_the_list_falls_last()
    {
        MusterTroops("troop(0x101, 3)");
        var troop = Troop(Own);
        // Taken now, because the list shrinks as soldiers fall.
        var last = troop.Soldiers[^1];
        Do("LuaMessenger.AddListener('SOLDIER_MODEL_CHANGE', function(id, count) lost = (lost or '') .. count end)");
        troop.ShowHbar(true);
        (uint Hp, uint Heads, int Standing, uint Lost)[] steps =
        [
            (501, 55, 6, 5),
            (500, 50, 5, 5),
            (590, 58, 5, 5),
            (400, 70, 4, 0),
            (1, 1, 1, 69),
        ];
        // Standing soldiers are the hit points divided by 100, rounded up: 501 keeps six and 500
        // keeps five. A rise to 590 brings nobody back and leaves the loss as it was. The loss is
        // the drop in heads, and 0 when heads rise while hit points fall, as at 400.
        foreach (var step in steps)
        {
            Do($"troops[0x101].unit:OnHpChange({step.Hp}, {step.Heads})");
            Assert.Equal((step.Standing, step.Lost), (troop.Soldiers.Count, troop.CurChangeCnt));
        }
        Assert.Same(last, troop.Soldiers[0]);
        Assert.Equal("1", troop.bloodTransform!.label!.Content);

        float x = last.Position.X;
        troop.OnHpChange(0, 0);
        // The listener hears how many fell at a time: one at 500, one at 400, three at 1 and the
        // last at 0.
        Assert.Equal("1131", Do("return lost"));
        Assert.False(troop.bloodTransform.GameObject.ActiveSelf);
        Pass(0.04f, 0.01f);
        Assert.Equal(x, last.Position.X); // the slide waits for the fall
        Pass(1.5f);
        // The fallen slide 1.8 back from the enemy while they dissolve, and are hidden afterwards.
        Assert.Equal(x - 1.8f, last.Position.X, 2);
        Assert.All(last.GetComponentsInChildren<MeshRenderer>(), part => Assert.Equal("Custom/dissolve", part.Material!.Shader!.Name));
        Pass(2);
        Assert.False(last.GameObject.ActiveSelf);
    }

    [Fact]
    public void Losses_during_the_loading_are_not_undone_by_late_models()
    {
        // The loss comes in the script that starts the loading. With 200 of 600 points two
        // soldiers may stand, however many models arrive later; the reset then brings all six
        // back.
        Do(Helpers + "FightUtil.OnUnitList { troop(0x101, 3) } troops[0x101].unit:OnHpChange(200, 20)");
        FinishLoads();
        Assert.Equal(2, Troop(Own).Soldiers.Count);
        Troop(Own).Reset();
        Assert.Equal(6, Troop(Own).Soldiers.Count(soldier => soldier.GameObject.ActiveSelf));
    }

    [Theory]
    [InlineData(0.0f, 600, 6)]
    [InlineData(1.3f, 300, 3)] // the loss comes while all soldiers attack
    [InlineData(2.1f, 500, 3)] // the loss comes when the first soldiers have finished
    public void A_charge_runs_in_a_wave_and_the_survivors_go_home_together(float lossAt, uint hp, int leastBlows)
    {
        MusterTroops("troop(0x101, 3)");
        var troop = Troop(Own);
        Do("LuaMessenger.AddListener('to.skill.data', function(action) reported = action end) troops[0x101].unit:InSkill(1, 77, 0)");
        int made = 0;
        // Gives the first soldier an effect to start with its blow. The callback stores the
        // handle, so `made` stays 0 until then.
        troop.Soldiers[0].OnEffectCache(["spark", 7, null, Vector3.One, Vector3.Zero, 1, 1f, 0f, 0, Own], (_, handle) => made = handle);
        Do("FightUtil.Skill_MoveRole_Soldier(0x101, 0, 3, 0, 1.4, true, 0, true, 1)");
        Pass(0.1f, 0.01f);
        // Soldiers set out one after another: after 0.1 seconds four are on their way and two
        // still wait in their slots.
        Assert.Equal((4, 0), (troop.Soldiers.Count(soldier => soldier.Position != soldier.curGridPos), made));

        // Together with the 0.1 above, the losses come at 0.25, 1.55 and 2.09 seconds. The first
        // case keeps all 600 points and so loses nobody.
        Pass(lossAt + 0.15f - (lossAt > 2 ? 0.26f : 0), 0.01f);
        troop.OnHpChange(hp, hp / 10);
        Pass(3);
        Assert.All(troop.Soldiers, soldier => Near(troop.originalPos + soldier.off, soldier.Position));
        Near(troop.originalPos, troop.Position);
        Assert.Equal(0, troop.attackEndCnt); // nothing is carried into the next attack
        // Soldiers who fall may have struck before, so the count lies between the survivors' share
        // and six.
        Assert.InRange(TimesHeard("to.skill.data"), leastBlows, 6);
        Assert.Equal("77", Do("return reported"));
        // Only when nobody falls is the first soldier sure to strike, so only then must its effect
        // exist.
        Assert.True(hp < 600 || made > 0);
    }

    /// <summary>
    /// Repeats the attack after 0 to 29 frames, up to 0.96 seconds, so that it meets the hit or the
    /// walk at many different points. The last case charges to the formation's own place, where
    /// there is no way to go.
    /// </summary>
    [Theory]
    [InlineData("troops[0x101].unit:ShowHit(1)", "troops[0x101].unit:ShowAttack()")]
    [InlineData("FightUtil.WalkRoleToPos(0x101, 0, 0, 0.5)", "troops[0x101].unit:ShowAttack()")]
    [InlineData("", "FightUtil.Skill_MoveRole_Soldier(0x101, 0, troops[0x101].unit.curGridPos.x, 0, 0.5, true, 0, true, 1)")]
    public void All_strike_whenever_they_are_told_and_wherever_they_stand(string before, string attack)
    {
        const float Frame = 0.033f;
        MusterTroops("troop(0x101, 3)");
        for (int wait = 0; wait < 30; wait++)
        {
            Do("FightUtil.OnUnitReset(0x101)" + before);
            Pass(wait * Frame, Frame);
            // Messages add up over the rounds, so each round counts from here.
            int blows = TimesHeard("to.skill.data");
            Do(attack);
            Pass(2, Frame);
            Assert.Equal((wait, 6), (wait, TimesHeard("to.skill.data") - blows));
            Assert.All(Troop(Own).Soldiers, soldier => Near(soldier.curGridPos, soldier.Position));
        }
    }

    [Fact]
    public void A_formation_that_is_sent_on_another_charge_while_it_strikes_strikes_there_before_it_goes_home()
    {
        MusterTroops("troop(0x101, 3)");
        var troop = Troop(Own);
        troop.AttackMoveRole(0, 0, 0, 0.5f, true, 0, true, 1);
        // By now the first charge has arrived and its blows are under way; the second charge comes
        // in their midst.
        Pass(0.8f, 0.01f);
        int blows = TimesHeard("to.skill.data");
        troop.AttackMoveRole(0, 3, 2, 0.5f, true, 0, true, 1);
        Pass(0.8f, 0.01f);
        Assert.All(troop.Soldiers, soldier => Near(new Vector3(3, 0, 2) + soldier.off, soldier.Position));
        Pass(2);
        // Six blows belong to the second charge. Up to six more may come from the first, if they
        // had not hit yet when it was broken off.
        Assert.InRange(TimesHeard("to.skill.data"), blows + 6, blows + 12);
        Assert.Equal(0, troop.attackEndCnt);
        Assert.All(troop.Soldiers, soldier => Near(troop.originalPos + soldier.off, soldier.Position));
    }

    [Fact]
    public void A_formation_that_was_stopped_on_another_charge_stays_there_when_a_soldier_falls()
    {
        MusterTroops("troop(0x101, 3)");
        var troop = Troop(Own);
        troop.AttackMoveRole(0, 0, 0, 0.5f, true, 0, true, 1);
        Pass(0.8f, 0.01f);
        // This charge takes 2 seconds and is stopped after 1, so the formation stands halfway with
        // no blow of its own.
        troop.AttackMoveRole(0, 3, 2, 2, true, 0, true, 1);
        Pass(1, 0.01f);
        Assert.Equal(0, troop.attackEndCnt); // the blows before this charge do not count
        troop.StopMove();
        string stand = Places(troop);
        troop.OnHpChange(500, 50);
        // Short on purpose: one soldier has just fallen, and its slide, which begins later, would
        // change the places as well.
        Pass(0.04f, 0.01f);
        Assert.Equal(stand, Places(troop));
    }

    [Fact]
    public void A_formation_that_is_told_to_charge_before_its_models_are_there_keeps_its_place()
    {
        // The order comes while no soldier is there to carry it out, so afterwards the formation
        // must be neither away nor stuck on the way.
        Do(Helpers + "FightUtil.OnUnitList { troop(0x101, 3) } FightUtil.Skill_MoveRole_Soldier(0x101, 0, 3, 0, 0.5, true, 0, true, 1)");
        FinishLoads();
        Pass(2);
        Near(Troop(Own).originalPos, Troop(Own).Position);
    }

    [Theory]
    [InlineData(0.2f)] // on the way
    [InlineData(0.7f)] // in the midst of the blows
    [InlineData(1.6f)] // on the way home
    public void A_pause_stops_a_formation_wherever_it_is(float at)
    {
        MusterTroops("troop(0x101, 3), troop(0x201, 3)");
        var troop = Troop(Own);
        Do("FightUtil.Skill_MoveRole_Soldier(0x101, 0, 0, 0, 0.5, true, 0, true, 1)");
        Pass(at);
        // Three fall just before the pause, so their slide has to stop as well as the survivors'
        // moves.
        troop.OnHpChange(300, 30);
        Pause(true);
        // Neither an attack nor a change of speed ordered in the pause may set anything going
        // before it ends.
        Do("troops[0x201].unit:ShowAttack() FightUtil.SetScale(2)");
        Pass(0.1f);
        string stand = Places(troop);
        int blows = TimesHeard("to.skill.data");
        Pass(5);
        Assert.Equal((stand, blows), (Places(troop), TimesHeard("to.skill.data")));

        Do("FightUtil.SetScale(1)");
        Pause(false);
        Pass(4);
        Assert.All(troop.Soldiers, soldier => Near(troop.originalPos + soldier.off, soldier.Position));
        // The enemy's six blows were held back and come now. The upper limit is one blow for each
        // soldier of both sides.
        Assert.InRange(TimesHeard("to.skill.data"), blows + 6, 12); // the other side strikes now
    }

    [Fact]
    public void A_formation_whose_blows_are_over_before_its_own_move_still_goes_home()
    {
        MusterTroops("troop(0x101, 3)");
        var troop = Troop(Own);
        troop.AttackMoveRole(0, 3, 0, 0.3f, true, 0, true, 1);
        Pass(0.4f, 0.01f); // in a wave, the formation's own move lasts longer than those of its soldiers
        // Reports the end of all blows by hand while the formation's own move still runs. The way
        // home must then start when that move ends, as no further report will come.
        for (int soldier = 0; soldier < troop.ModelCnt; soldier++)
            troop.AttackEnd();
        Pass(0.5f);
        Near(troop.originalPos, troop.Position);
        Assert.All(troop.Soldiers, soldier => Near(troop.originalPos + soldier.off, soldier.Position));
    }

    [Fact]
    public void A_formation_that_is_sent_on_while_it_strikes_does_not_go_home_first()
    {
        MusterTroops("troop(0x101, 3)");
        var first = Troop(Own).Soldiers[0];
        Troop(Own).ShowAttack();
        Pass(0.3f);
        Troop(Own).WalkToPos(3, 0, 3);
        // Each step of 0.05 seconds must bring the soldier nearer to its new slot. A step home, or
        // a halt before the goal, ends the test.
        for (float x = first.Position.X; first.Position != first.curGridPos; x = first.Position.X)
        {
            Pass(0.05f);
            Assert.True(first.Position.X > x, $"back from {x} to {first.Position.X}");
        }
        Pass(1);
        Near(first.curGridPos, first.Position);
    }

    /// <summary>Whoever is hit away from its slot only flashes, and a march goes its own pace also when it ends an attack.</summary>
    [Theory]
    [InlineData("FightUtil.Skill_MoveRole_Soldier(0x101, 0, -1, 0, 0.5, true, 0, true, 1)", "")]
    [InlineData("FightUtil.WalkRoleToPos(0x101, 3, 0, 2)", "FightUtil.StopWalk(0x101)")]
    [InlineData("troops[0x101].unit:ShowAttack()", "FightUtil.WalkRoleToPos(0x101, 5, 0, 3)")]
    public void Nobody_jumps_whenever_a_hit_comes(string order, string next)
    {
        MusterTroops("troop(0x101, 3)");
        Do(order);
        // Hits come in each of 300 frames, and the next order at half a second. A walk of 6 units
        // in 2 seconds covers 0.03 a frame, and slots lie 1 apart, so the limit of 0.4 leaves room
        // for a push but not for a jump to another slot.
        for (int frame = 0; frame < 300; frame++)
        {
            if (frame == 50)
                Do(next);
            var before = Troop(Own).Soldiers.ToDictionary(soldier => soldier, soldier => soldier.Position);
            Troop(Own).ShowHit(1);
            Pass(0.01f, 0.01f);
            Assert.All(before, soldier => Assert.InRange(Vector3.Distance(soldier.Value, soldier.Key.Position), 0, 0.4f));
        }
    }

    [Fact]
    public void A_walk_that_is_ordered_in_a_pause_takes_the_place_of_a_push()
    {
        MusterTroops("troop(0x101, 3)");
        var first = Troop(Own).Soldiers[0];
        Troop(Own).ShowHit(0);
        Pass(0.1f);
        Pause(true);
        var from = first.Position;
        Troop(Own).WalkToPos(3, 0, 1);
        Pause(false);
        Pass(0.5f);
        // Halfway through a walk of 1 second the soldier is midway between the place where the
        // pause caught it and its goal, with nothing of the push added.
        Near((from + first.curGridPos) / 2, first.Position);
    }

    [Theory]
    [InlineData(600, "")]
    [InlineData(100, "troops[0x101].unit:PlayAnimation(1)")] // a soldier who is left alone waits for nobody else
    public void A_formation_that_is_to_strike_again_when_a_pause_begins_strikes_after_the_pause_and_then_goes_home(uint hp, string order)
    {
        MusterTroops("troop(0x101, 3)");
        var troop = Troop(Own);
        // With 100 points one soldier is left, and with 600 all six are.
        troop.OnHpChange(hp, hp / 10);
        troop.AttackMoveRole(0, 0, 0, 0.1f, true, 0, true, 0);
        Pass(0.3f);
        string stand = Living();
        // The first blows are still under way here. Their end must not send the formation home,
        // neither in the pause nor in the 0.2 seconds after it, since the new blows are still to
        // come.
        troop.ShowAttack();
        Pause(true);
        Do(order);
        Pass(1);
        Assert.Equal(stand, Living());
        Pause(false);
        Pass(0.2f);
        Assert.Equal(stand, Living());

        Pass(2);
        Assert.All(troop.Soldiers, soldier => Near(troop.originalPos + soldier.off, soldier.Position));

        // Lists only those still in Soldiers, as the fallen may slide on while the others stand.
        string Living() => string.Join(' ', troop.Soldiers.Select(soldier => soldier.Position));
    }

    [Fact]
    public void Those_who_fall_in_one_battle_are_not_seen_in_the_next()
    {
        MusterTroops("troop(0x101, 3)");
        Troop(Own).OnHpChange(100, 10);
        Pass(0.3f);
        Pause(true);
        // The new battle begins in the pause, when the fallen have not finished their slide and so
        // have not been hidden.
        StartBattle(2);
        Pass(0.1f);
        Assert.Empty(Scene.battle1Model.GetComponentsInChildren<SoldierCtrl>());
    }

    [Fact]
    public void In_a_charge_that_is_shorter_than_its_wave_all_strike_and_go_home()
    {
        MusterTroops("troop(0x101, 3)");
        // The charge covers 1 unit in 0.1 seconds, so it is over before the last soldiers of the
        // wave have set out. They have to strike too, or the way home would not begin.
        Do("FightUtil.Skill_MoveRole_Soldier(0x101, 0, -2, 0, 0.1, true, 0, true, 1)");
        Pass(3);
        Assert.Equal(6, TimesHeard("to.skill.data"));
        Near(Troop(Own).originalPos, Troop(Own).Position);
    }

    [Fact]
    public void Archers_stay_and_their_arrows_land_around_the_target()
    {
        MusterTroops("troop(0x101, 2), troop(0x201, 3)");
        Warm("weapon2/arrow");
        var troop = Troop(Own);
        troop.ShowAttack();
        Pass(2);
        Assert.Equal(0, TimesHeard("to.skill.data")); // no target was named

        // The third argument names the target; until it was given, the attack above brought no
        // hit.
        troop.InSkill(1, 5, (int)Enemy);
        // Twenty volleys of six arrows make the 120 hits below. The hits at the start of the
        // attack and 0.2 seconds into it both come before the arrow is loosed at 0.5, and neither
        // may cost one.
        for (int volley = 0; volley < 20; volley++)
        {
            troop.ShowAttack();
            troop.ShowHit(0); // costs no arrow
            Pass(0.2f);
            troop.ShowHit(0);
            Pass(1.3f);
        }
        Assert.Equal(120, TimesHeard("to.skill.data"));
        var stuck = troop.GetComponentsInChildren<Trajectory>();
        // Only some of the 120 arrows are still stuck at the end.
        Assert.InRange(stuck.Length, 10, 55);
        Assert.All(
            stuck,
            arrow => Assert.True(Vector3.Abs(arrow.Transform.Position - Troop(Enemy).Position) is { X: <= 0.81f, Y: 0, Z: <= 0.81f })
        );

        // neither the stuck arrows nor a volley in the air reach the next battle on the same scene
        troop.ShowAttack();
        // Arrows leave at 0.5 seconds, so at 0.6 they are in the air when the next battle starts.
        Pass(0.6f);
        StartBattle(2);
        Pass(2);
        Assert.Equal(120, TimesHeard("to.skill.data"));
        Assert.Empty(Scene.battle1Model.GetComponentsInChildren<Trajectory>());
    }

    /// <summary>
    /// The flight covers 10 units at speed 18, or 0.556 seconds, which is 56 steps of 0.01. At
    /// double speed it is four times as fast: 0.139 seconds, 14 steps. The heading is measured from
    /// z towards x, so a target along x lies at 90 degrees. An arrow without a way arrives in its
    /// first step.
    /// </summary>
    [Theory]
    [InlineData(10, 0, 1, 90, 56)]
    [InlineData(0, -10, 1, 180, 56)]
    [InlineData(-6, -8, 2, -143.13f, 14)] // an arrow's speed grows with the square of the battle's speed
    [InlineData(0, 0, 1, 0, 1)]
    public void An_arrow_flies_its_arc_nose_first(float x, float z, float battleSpeed, float heading, int frames)
    {
        Time.Scale = CombatTime.scale = battleSpeed;
        var arrow = Trajectory.Prepare(new GameObject("arrow"), null);
        arrow.speed = 18;
        Vector3 start = Vector3.UnitY;
        Vector3 stop = new(x, 1, z);
        List<(Vector3 Position, Vector3 Nose)> way = [];
        int arrivals = 0;
        arrow.endCallback = _ => arrivals++;
        arrow.Fire(start, stop);
        // One step of the world sets the length of a frame; from here on the loop moves the arrow
        // by hand.
        World.Step(0.01f);
        while (arrivals == 0)
        {
            arrow.TrajectoryUpdate();
            way.Add((arrow.Transform.Position, arrow.Transform.Forward));
        }
        // An update after the arrival must not call the callback a second time.
        arrow.TrajectoryUpdate();
        Assert.Equal((frames, 1), (way.Count, arrivals));
        Assert.Equal(heading, arrow.GetAngleToStop(start, stop), 2);
        Near(stop, way[^1].Position);
        if (frames == 1)
            return;
        Assert.Equal(4, way.Max(step => step.Position.Y), 1);
        // The nose points up at the start and down at the end. In the middle it lies along the
        // way: the way is 10 long, so a product above 9 means less than 26 degrees off.
        Assert.True(way[0].Nose.Y > 0.8f && way[^1].Nose.Y < -0.8f && Vector3.Dot(way[frames / 2].Nose, stop - start) > 9);
    }

    [Theory]
    [InlineData(2, 0.45f, 0.5f)]
    [InlineData(0, 0.6f, 1)]
    public void A_hit_pushes_back_and_outward_and_the_rear_fills_a_gap(int depth, float back, float outward)
    {
        MusterTroops("troop(0x201, 3)");
        var troop = Troop(Enemy);
        Assert.Equal(troop.originalPos.Z, troop.mid);
        var outer = troop.Soldiers[0];
        // A move of no duration puts the formation at the new depth at once.
        troop.WalkToPos(troop.originalPos.X, depth, 0);
        outer.StartUnitMove = true;
        troop.ShowHit(1);
        Pass(1);
        Near(outer.curGridPos + new Vector3(back, 0, outward), outer.Position);
        // The sound is played once for the formation, not once for each soldier.
        Assert.Equal(1, TimesHeard("audio.play.sound"));

        outer.StartUnitMove = false;
        // Three soldiers are left, and three fit in the front row. The formation is at x 3 and
        // that row lies 1 nearer to the enemy, hence 2.
        troop.OnHpChange(300, 30);
        troop.ShowHit(0);
        Pass(1);
        Assert.All(troop.Soldiers, soldier => Assert.Equal(2, soldier.Position.X, 3)); // the front row
    }

    /// <summary>
    /// Gives 1500 random orders to two formations from a fixed seed, pauses included. After each,
    /// all six soldiers are accounted for, standing or fallen, and the occupied slots are exactly
    /// those of the soldiers who stand.
    /// </summary>
    [Fact]
    public void Random_losses_hits_moves_and_resets_keep_soldiers_and_slots_in_step()
    {
        MusterTroops("troop(0x101, 3), troop(0x201, 2)");
        var random = new Random(5);
        bool paused = false;
        for (int step = 0; step < 1500; step++)
        {
            var troop = Troop(random.Next(2) == 0 ? Own : Enemy);
            // Built anew in each step so that the orders go to the troop just drawn; their own
            // random numbers are drawn only when one is run.
            Action[] events =
            [
                () => troop.OnHpChange((uint)random.Next(700), (uint)random.Next(70)),
                () => troop.ShowHit(1),
                () => troop.WalkToPos(random.Next(-5, 5), random.Next(-5, 5), random.NextSingle()),
                () => troop.AttackMoveRole(1, random.Next(-5, 5), 0, random.NextSingle(), true, 0, true, 1),
                troop.ShowAttack,
                troop.StopMove,
                () => ResetAndCheck(troop),
                () => Pause(paused = !paused),
            ];
            events[random.Next(events.Length)]();
            // Taken after the order, since a reset may move soldiers at once even in a pause; only
            // the time that follows must not.
            string stand = Places(troop);
            Pass(random.Next(4) * 0.1f, 0.1f);
            Assert.True(!paused || stand == Places(troop), $"step {step} moved a soldier in a pause");

            Assert.Equal(6, troop.Soldiers.Count + troop._RemoveSoldiers.Count);
            Assert.Equal(
                troop.Soldiers.Select(soldier => soldier.offid).Order(),
                troop.OwnSlots.list.Where(slot => slot.Value.id != 0).Select(slot => slot.Key)
            );
        }
        Troop(Own).Dispose();
        Assert.False(Troop(Own).bloodTransform!.GameObject.ActiveSelf);
        // After the quit nothing may be left over: no copies of models, no effects and no bars.
        QuitBattle();
        Assert.Empty(CopiesInUse());
        Assert.Equal((0, 0), (effects.Count, GameObject.Find("BloodRoot")!.Transform.ChildCount));
    }

    /// <summary>Gives scripts <c>troop(id, kind, fields)</c> for a formation's table, and <c>troops</c>, which holds them by id.</summary>
    internal const string Helpers = """
        troops = {}
        function troop(id, kind, fields)
          local made = unit(id, { isSoldier = 1, soliderNum = 60, hp = 600, hero = { id = kind, level = 1 } })
          for key, value in pairs(fields or {}) do made[key] = value end
          troops[id] = made
          return made
        end

        """;

    /// <summary>Resets the troop and checks that nothing that was under way moves or hides a soldier afterwards.</summary>
    static void ResetAndCheck(SoldierUnit troop)
    {
        troop.Reset();
        // Three seconds give a leftover move, fall or blow the time to show itself. This also runs
        // in a pause, so a reset must not depend on time passing.
        Pass(3, 0.25f);
        Near(troop.originalPos, troop.Position);
        Assert.Equal(6, troop.Soldiers.Count(soldier => soldier.GameObject.ActiveSelf && !soldier.isdie));
        // Slots count from 0 and names from 1, so soldier "1" belongs in slot 0, whichever slot it
        // had moved to before.
        Assert.All(
            troop.Soldiers,
            soldier => Near(troop.originalPos + troop.OwnSlots.list[int.Parse(soldier.Name) - 1].pos, soldier.Position)
        );
    }

    /// <summary>
    /// A unit that is no formation fails at the cast.
    /// </summary>
    static SoldierUnit Troop(uint id) => (SoldierUnit)Scene.GetUnitById(id)!;

    /// <summary>
    /// Collects soldiers from the objects below the formation rather than from Soldiers, so one who
    /// has fallen but is still there counts too. Equal texts mean that nobody has moved.
    /// </summary>
    static string Places(SoldierUnit troop) =>
        string.Join(' ', troop.GetComponentsInChildren<SoldierCtrl>().Select(soldier => soldier.Position));

    static void Near(Vector3 expected, Vector3 actual) =>
        Assert.True(Vector3.Distance(expected, actual) < 0.002f, $"{actual} is not {expected}");

    internal static void AddBundles(BundleFolder res, BundleFolder ui)
    {
        // Attack and hit start from any state, so a hit can cut off an archer's shot. "hurt" is
        // left at half its clip, after 0.15 seconds.
        const string Graph = """
            <animator>
              <parameter name="attack" kind="int"/> <parameter name="tattack" kind="trigger"/> <parameter name="thurt" kind="trigger"/>
              <layer start="fightidle">
                <any to="attack1" when="tattack, attack > 0" blend="0"/> <any to="hurt" when="thurt" blend="0"/> <state name="fightidle"/>
                <state name="hurt"> <way to="fightidle" exit="0.5" blend="0"/> </state>
                <state name="attack1" behaviours="SkillBehaviour1"> <way to="fightidle" exit="1" blend="0"/> </state>
              </layer>
            </animator>
            """;
        // The arrow is loosed at 0.5 seconds by "onBillet", where a fighter's clip has its hit.
        Add(res, "role/bowman", Figure, Graph, "clip fightidle 1 loop\nclip hurt 0.3\nclip attack1 1\nevent 0.5 onBillet 2");
        AddModel(res, "weapon2/arrow", "<Trajectory/>");
        AddModel(res, "effect/E_b_qibing_skill02", "");
        foreach (string bar in new[] { "SoliderBloodItem", "SoliderBloodItem2" })
            AddTemplate(
                ui,
                "prefab/Blood/" + bar,
                """<BloodItem label="#count"/><object name="count" id="count" rect="c 0,0 9x9"><Text/></object>"""
            );
    }

    /// <summary>
    /// Stops the battle's clock and tells the units, in one script, so no frame runs between the
    /// two.
    /// </summary>
    void Pause(bool on) => Do($"CombatTime.PauseCombat({(on ? "true" : "false")}) FightUtil.OnBattlePause({(on ? "true" : "false")})");

    /// <summary>
    /// The helpers come first because the text of the units calls troop. They also empty `troops`,
    /// so formations of an earlier muster are no longer found there.
    /// </summary>
    void MusterTroops(string units)
    {
        Do(Helpers);
        Muster(units);
    }
}
