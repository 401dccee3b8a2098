/*
 * Sends one hero on timed walks, speed-driven server moves, pushes and throws, and checks where it
 * ends up, which way it faces, what it plays and how often the script hears of the end. The
 * constructor supplies a movement curve and a throw motion, musters the units and defines the Lua
 * function move, whose end function counts up the Lua global ends. Tests typically give orders
 * through Do, let time run with Pass, and read the outcome through X and Ends. The own hero starts
 * at x = -3, so distances count from there, and server orders give positions in thousandths of a
 * unit.
 */
using System.Numerics;
using Engine;
using kq;
using kq.skill;
using kq.skill.SkillAnimaShow;
using Xunit;

namespace Client.Tests.Battle;

public sealed class TimedMoveTests : BattleTest
{
    public TimedMoveTests()
        : base(
            moreBundles: (res, ui) =>
            {
                // Pairs of time and value: half the way at 0.3 s, all of it at 0.6 s. A move of
                // kind 2 therefore lasts 0.6 s although the order asks for one second.
                ui.Add("curve/curves.vaskel", [], bundle => bundle.Add("UnitMove", "curve", "0 0\n0.3 0.5\n0.6 1"));
                res.Add(
                    "skillanims.vaskel",
                    [],
                    bundle => bundle.Add("knock", "SkillAnimData", """<SkillAnimData yPos="0 0; 0.5 1; 1 0"/>""")
                );
            }
        )
    {
        Muster();
        // The arguments are kind, x, depth and seconds. xUnit builds a new instance for each case,
        // so ends starts at 0 every time.
        Do(
            "ends = 0 function move(tp, x, y, tm) FightUtil.MoveRoleHasCallBack(0x101, tp, x, y, tm, true, 0, function() ends = ends + 1 end) end"
        );
    }

    static float X => Hero(Own).Position.X;
    /// <summary>
    /// Do hands script results back as text, hence the comparisons with "0" and "1".
    /// </summary>
    string Ends => Do("return ends");

    /// <summary>The hero is ordered to move ten units in a second; the authored curve takes its own time.</summary>
    [Theory]
    [InlineData(0, 3, 1f)]
    [InlineData(1, 8, 1f)]
    [InlineData(2, 5, 0.6f)]
    public void A_move_follows_its_curve_and_reports_its_end_once(int kind, float afterThreeTenths, float seconds)
    {
        Do($"move({kind}, 7, 0, 1)");
        Pass(0.3f);
        // The expected figures are distances walked: kind 2 has covered 5 of its 10 units and
        // stands at -3 + 5 = 2.
        Assert.Equal(afterThreeTenths - 3, X, 2);
        Assert.True(Plays(Own, "walk"));
        // Together with the first 0.3 s this waits 0.05 s beyond the end, so a late report fails
        // here. The half second after it would reveal a second call.
        Pass(seconds - 0.25f);
        Assert.Equal("1", Ends);
        Pass(0.5f);
        Assert.Equal(7, X, 4);
        Assert.Equal("1", Ends);
        Assert.True(Plays(Own, "fightidle"));
    }

    /// <summary>
    /// In turn: no time at all, so the hero jumps; a goal where it already stands; a walk that is
    /// stopped; a walk that another replaces.
    /// </summary>
    [Theory]
    [InlineData("move(0, 4, 0, 0)", 4)]
    [InlineData("move(0, -3, 0, 1)", -3)]
    [InlineData("move(0, 4, 0, 1) FightUtil.StopWalk(0x101)", -3)]
    [InlineData("move(0, 4, 0, 1) FightUtil.WalkRoleToPos(0x101, 2, 0, 1)", 2)]
    public void A_move_that_does_not_arrive_by_walking_calls_no_end_function(string script, float x)
    {
        Do(script);
        Pass(2);
        Assert.Equal(x, X, 4);
        Assert.Equal("0", Ends);
    }

    [Theory]
    [InlineData("FightUtil.DoHitAnim(0x101, 0x201, 'knock', 0.5, 1, 1)")]
    [InlineData("FightUtil.OnUnitMove(0x101, 0, 8, -5000, 0, 9000, 0, 0)")]
    [InlineData("FightUtil.OnUnitMove(0x101, 0, 6, 0, 0, 1000, 800, 0)")]
    public void A_move_that_a_hit_cuts_short_calls_its_end_function_when_the_hero_stands_again(string hit)
    {
        Do("move(0, 4, 0, 1)");
        Pass(0.4f);
        Do(hit);
        // The hit is still under way 0.2 s after it began, so the end function has to wait
        // although the walk itself is already broken off.
        Pass(0.2f);
        Assert.Equal("0", Ends);
        Pass(1);
        Assert.Equal("1", Ends);
    }

    [Theory]
    [InlineData("", "2, 0")]
    [InlineData("FightUtil.OnUnitMove(0x101, 0, 2, -5000, 0, 1000, 0, 0)", "3, 2")]
    public void A_move_that_the_server_ends_elsewhere_calls_its_end_function(string push, string end)
    {
        // After 0.4 s the hero is at -3 + 7 * 0.4 = -0.2, so it is the server's end order that
        // brings it to -5, not the walk.
        Do("move(0, 4, 0, 1)");
        Pass(0.4f);
        Do(push);
        Pass(0.2f);
        Do($"FightUtil.OnUnitMove(0x101, {end}, -5000, 0, 0, 0, 0)");
        Pass(1);
        Assert.Equal(("1", -5f), (Ends, MathF.Round(X, 3)));
    }

    /// <summary>The push is over for the server while the hero walks on already, or has arrived.</summary>
    [Theory]
    [InlineData(0.3f)]
    [InlineData(1.3f)]
    public void The_late_end_of_a_push_does_not_put_a_hero_back_whom_the_script_has_sent_on(float after)
    {
        Do("FightUtil.OnUnitMove(0x101, 0, 2, -5000, 0, 9000, 0, 0)");
        Pass(0.5f);
        // The script's move begins after the push, and so outranks the end order that follows. In
        // the test above the move came before the push, and there the same kind of end order does
        // set the hero down at -5.
        Do("move(0, 4, 0, 1)");
        Pass(after);
        Do("FightUtil.OnUnitMove(0x101, 3, 2, -5000, 0, 0, 0, 0)");
        Pass(1.3f);
        Assert.Equal(("1", 4f), (Ends, MathF.Round(X, 3)));
    }

    [Fact]
    public void A_hero_cheers_who_is_told_so_when_the_time_of_its_walk_is_over()
    {
        // Steps of 0.011 s against frames of 0.02 s let the end of the walk fall at different
        // points within a frame.
        for (float seconds = 0.3f; seconds < 0.4f; seconds += 0.011f)
        {
            // The goal changes sides each round, because a walk to the hero's own place would not
            // start at all.
            Do($"FightUtil.WalkRoleToPos(0x101, {(X > 0 ? -3 : 3)}, 0, {seconds})");
            Pass(seconds, 0.02f);
            Do($"FightUtil.GetRole(0x101):PlayAnimation({eRoleAnimaState.WIN})");
            Pass(0.2f, 0.02f);
            Assert.True(Hero(Own).GetBody()!.GameObject.GetComponent<Animator>()!.GetBool("win"), $"after {seconds} s");
        }
    }

    [Theory]
    [InlineData(1)]
    [InlineData(4)]
    public void A_move_at_a_speed_ends_at_its_goal_however_fast_the_battle_plays(int scale)
    {
        // At scale 4 a frame of 0.08 s is worth 0.32 s of battle, so the last step would overshoot
        // the goal unless it is cut to the way that is left.
        Do($"FightUtil.SetScale({scale}) FightUtil.OnUnitMove(0x101, 0, 0, 5000, 2000, 5300, 0, 0)");
        Pass(3, 0.08f);
        Assert.Equal(0, Vector3.Distance(new(5, 0, 2), Hero(Own).Position), 3);
    }

    /// <summary>A frame later the script's next move would take the place of the one that it waits for.</summary>
    [Fact]
    public void The_end_of_a_throw_is_told_in_the_frame_in_which_the_hero_lands()
    {
        Do("move(0, 4, 0, 1)");
        Pass(0.4f);
        Do("FightUtil.DoHitAnim(0x101, 0x201, 'knock', 0.5, 1, 1)");
        Pass(0.2f);
        // Stepping single frames until the height is back to zero catches a report that comes one
        // frame late; a plain Pass would hide it.
        while (Hero(Own).Position.Y > 0)
            World.Step(0.02f);
        Assert.Equal("1", Ends);
    }

    /// <summary>As by a skill that throws its targets and turns them into sheep.</summary>
    [Fact]
    public void A_move_that_a_throw_cuts_short_also_calls_its_end_function_when_another_model_ends_the_throw()
    {
        Do("move(0, 4, 0, 1)");
        Pass(0.4f);
        Do("FightUtil.DoHitAnim(0x101, 0x201, 'knock', 5, 1, 1) FightUtil.OnUnitChange(unit(0x101, { hero = { id = 2 } }))");
        FinishLoads();
        Assert.Equal("1", Ends);
    }

    /// <summary>The root of the heroes is scaled, so a position does not read back exactly as it was set.</summary>
    [Theory]
    [InlineData("move(0, x / 1000, depth / 1000, 1)")]
    [InlineData("FightUtil.OnUnitMove(0x101, 1, 0, x, depth, 2000, 0, 0)")]
    public void A_move_to_where_the_hero_stands_changes_nothing_also_between_whole_numbers(string script)
    {
        for (int x = -7980; x < 90_000; x += 1237)
        {
            // The first order sets the hero down at x, and the script then sends it to the same
            // spot. Comparing positions exactly would start a move for some of these values,
            // because of the rounding.
            Do($"x, depth = {x}, -1500 FightUtil.OnUnitMove(0x101, 2, 0, x, depth, 0, 0, 0) {script}");
            Assert.False(Hero(Own).moveHelper.running || Hero(Own).ctrl!.isMoving, $"a move began at {x}");
            Pass(0.1f);
            Assert.Equal((x, "0", 1f), (x, Ends, MathF.Round(Hero(Own).GetBody()!.Forward.X, 3)));
        }
    }

    [Fact]
    public void A_paused_move_goes_on_where_it_stood()
    {
        // Ten units in one second: 0.4 s lead to x = 1, and the 0.1 s after the pause to x = 2.
        // The second OnPause(true) must not make the move forget the first second of the pause.
        Do("move(0, 7, 0, 1)");
        Pass(0.4f);
        Hero(Own).OnPause(true); // the clock runs on, as it does during the main skill of another hero
        Pass(1);
        Hero(Own).OnPause(true);
        Pass(1);
        Hero(Own).OnPause(false);
        Pass(0.1f);
        Assert.Equal(2, X, 2);

        Do("CombatTime.PauseCombat(true)");
        Pass(1);
        // At double speed 0.1 s counts as 0.2 s, which is two more units, from x = 2 to x = 4.
        Do("CombatTime.PauseCombat(false) FightUtil.SetSpeed(2)");
        Pass(0.1f);
        Assert.Equal(4, X, 2);
    }

    [Fact]
    public void A_delayed_move_idles_first_and_an_end_function_may_start_the_next()
    {
        var hero = Hero(Own);
        // Half a second of delay, one second into the depth and one second along x make 2.5 s,
        // within the 2.7 s that pass. The hero turns to its goal before the delay is over.
        hero.MoveRole(0, -3, 4, 1, true, 0, true, 0.5f, () => hero.MoveRole(0, 0, 4, 1, false, 0, false, 0, () => Do("ends = 1")));
        Pass(0.4f);
        Assert.True(Plays(Own, "fightidle"));
        Assert.Equal((0f, 1f), (hero.Position.Z, MathF.Round(hero.GetBody()!.Forward.Z, 3)));
        Pass(2.3f);
        Assert.Equal(0, Vector3.Distance(new(0, 0, 4), hero.Position), 4);
        Assert.Equal(("1", 1f), (Ends, MathF.Round(hero.GetBody()!.Forward.X, 3)));
    }

    /// <summary>The hero is on its way to the left, and would turn back to the right at the end.</summary>
    [Theory]
    [InlineData("0, 0, -9000, 0, 3000")]
    [InlineData("1, 0, -9000, 0, 3000")]
    [InlineData("3, 2, 5000, 0, 0")]
    public void A_move_at_a_speed_turns_a_hero_whose_former_move_would_have_turned_it_back(string order)
    {
        // This walk lasts one second and is cut off after 0.2 s, so its closing turn must be
        // dropped. The third order even sets the hero down on the right while it keeps looking
        // left.
        Do("FightUtil.MoveRole4(0x101, 0, -8, 0, 1, true, 0, true)");
        Pass(0.2f);
        Do($"FightUtil.OnUnitMove(0x101, {order}, 0, 0)");
        Pass(0.2f);
        Assert.Equal(-1, Hero(Own).GetBody()!.Forward.X, 3);
    }

    [Theory]
    [InlineData("MoveRole2", 4)]
    [InlineData("MoveRole3", 8)]
    public void Only_one_of_the_two_pushes_moves_in_depth(string entry, float depth)
    {
        Hero(Own).Position = new(6, 0, 4);
        Do($"FightUtil.{entry}(0x101, 0x201, 0, 5, 0, false, 0)");
        // The step from (6, 4) to (9, 8) is 3 in x and 4 in depth, which is the length 5 that was
        // asked for. MoveRole2 keeps the 3 and drops the depth. With a time of 0 no Pass is
        // needed.
        Assert.Equal(0, Vector3.Distance(new(9, 0, depth), Hero(Own).Position), 3);
    }

    [Fact]
    public void An_authored_motion_is_relative_to_its_start_and_plays_one_state_an_update()
    {
        var hero = Hero(Own);
        hero.Scale = new(2);
        var motion = new SkillAnimData
        {
            zPos = Curve.Linear(),
            yScale = Curve.Linear(0, 1, 1, 3),
            opts = [new() { tm = 0.2f, status = eRoleAnimaState.HURT }, new() { tm = 0.2f, status = eRoleAnimaState.WIN }],
        };
        // The quarter turn makes the motion's z axis point along x, and zMult stretches its path
        // to 4 units.
        var move = new RoleMove { zMult = 4, rot = Rotations.Euler(0, 90, 0) };
        move.StartAnim(2, hero, motion, 10);

        // The motion runs from 10 to 12, so this is half way: x = -3 + 0.5 * 4 = -1, and the
        // height is the starting scale 2 times 2. Both states are due by now, but one update plays
        // just the first.
        Assert.True(move.Update(11));
        Assert.Equal((eRoleAnimaState.HURT, new Vector3(2, 4, 2)), (hero.curAnimStatus, hero.Scale));
        Assert.Equal(-1, X, 3);
        Assert.False(move.Update(13));
        Assert.Equal(eRoleAnimaState.WIN, hero.curAnimStatus);
        Assert.Equal(1, X, 3);
    }

    [Fact]
    public void Only_the_self_clock_and_the_animation_clock_run_during_a_main_skill()
    {
        Do("CombatTime.Start()");
        Pass(1);
        Assert.Equal((1, 0, 0), Clocks());
        // Until OnBattling(true) the animation clock runs alone. After SyncTime both the battle
        // clock and the self clock go on from 20.
        Do("CombatTime.OnBattling(true) FightUtil.SyncTime(30, 20, 10)");
        Pass(1);
        Assert.Equal((31, 21, 21), Clocks());
        Do("CombatTime.OnMainSkill(true) FightUtil.SetScale(2)");
        Pass(1);
        Assert.Equal((33, 21, 23), Clocks());
        // The self clock ran ahead to 23 while the battle clock stood at 21. It falls back to 21
        // here, and backTime keeps the difference of 2.
        Do("CombatTime.OnMainSkill(false)");
        Pass(0.5f);
        Assert.Equal((34, 22, 22), Clocks());
        Assert.Equal(2, CombatTime.backTime, 2);

        // The order is animation clock, battle clock, self clock. Rounding absorbs the error of
        // adding up frames.
        static (double, double, double) Clocks() =>
            (Math.Round(CombatTime.animTime, 2), Math.Round(CombatTime.time, 2), Math.Round(CombatTime.selfTime, 2));
    }
}
