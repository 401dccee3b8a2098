/*
 * Puts soldiers on a siege map with AddSoldier, orders them about through the F2Util calls and
 * checks what the scripts hear. The Lua text given to AddSoldier is the soldier's record: it sets
 * his numbers and also holds his callbacks, either named under hears or written out as functions
 * that call note. Heard() returns the log of those callbacks as one string, so one comparison
 * covers both the calls and their order. Pass moves time on and FinishLoads ends pending loads, so
 * where they stand between the orders decides what a test covers.
 */
using System.Numerics;
using Engine;
using Xunit;

namespace Client.Tests.Siege;

public class SoldierTests : SiegeTest
{
    [Fact]
    public void The_record_rounds_and_defaults_as_scripts_expect()
    {
        // Halves round to the even neighbour, so 10.5 becomes 10 while 11.5 becomes 12. A flag of
        // 2 or 0 counts as false, and quoted numbers are read as numbers. The parentIndex of 3 is
        // not taken over: the soldier keeps 0.
        var info = AddSoldier(
            1,
            "hp = 10.5, maxHp = 11.5, isSoldier = 2, isLeader = true, initActive = 0, triggerRange = '0.25', atk = '7', parentIndex = 3"
        ).unitInfo!;
        Assert.Equal((10, 12, false, true, false), (info.hp, info.maxHp, info.isSoldier, info.isLeader, info.initActive));
        Assert.Equal((0.25f, 7, 0, "", 0), (info.triggerRange, info.atk, info.parentIndex, info.weapon, info.def));

        ExpectError("Fight2: AddSoldier error:");
        Assert.Null(AddSoldier(2, "posx = 'left'"));
        Do("F2Util.AddSoldier(2, nil)");
        Assert.Null(AddSoldier(3, "id = 1002"));
        Assert.Equal(1, HeldByHost());
    }

    [Fact]
    public void A_hero_gets_the_weapons_of_his_row_and_of_his_record_and_then_his_place()
    {
        var hero = AddSoldier(7, "id = 1001, weapon = 'axe', hears = 'LoadWeaponLeft LoadWeaponRight SetSoldierTransform SetVec'");
        Assert.Matches(@"^(LoadWeaponLeft:\S+axe_l\S+ LoadWeaponRight:\S+axe_r\S+ ){2}SetSoldierTransform:Soldier7$", Heard());
        AssertNear(new(3.2f, -8.96f), hero.Position);
        Assert.All(hero.Body!.GameObject.GetComponentsInChildren<Transform>(), part => Assert.Equal(Layers.SlgMap, part.GameObject.Layer));
        Assert.Equal(
            "1001 axe nil",
            Do("local row = F2Util.battleManager:getSoldier(7).HeroCfg return row.id, row.weapon, row.noSuchColumn")
        );
    }

    [Theory]
    [InlineData("F2Util.RemoveSoldier(1)")]
    [InlineData("F2Util.ExitMap()")]
    public void A_soldier_who_is_removed_while_his_model_loads_never_appears(string removal)
    {
        // The slow model is still on its way when the soldier is removed. FinishLoads then
        // delivers it to nobody: no callback, no soldier and no copy may come of it.
        AddSoldier(1, "res = 'slow', hears = 'SetSoldierTransform'");
        Do(removal);
        Assert.Equal(0, HeldByHost());
        FinishLoads();
        Assert.Equal(("", 0, 0), (Heard(), battle.allSoldiers.Count, CopiesInUse().Length));
    }

    [Fact]
    public void A_second_soldier_under_an_id_gives_his_model_back()
    {
        var first = AddSoldier(1);
        Assert.Same(first, AddSoldier(1, "hears = 'SetSoldierTransform'"));
        Assert.Equal(("", 1, 1), (Heard(), CopiesInUse().Length, HeldByHost()));
    }

    [Fact]
    public void A_script_may_fail_or_remove_its_soldier_when_it_gets_the_model()
    {
        ExpectError("no luck");
        Assert.NotNull(AddSoldier(1, "SetSoldierTransform = function() error 'no luck' end"));
        Assert.Null(AddSoldier(2, "SetSoldierTransform = function() F2Util.RemoveSoldier(2) end"));
        Assert.Equal(["Soldier1"], CopiesInUse());
    }

    [Fact]
    public void The_next_soldier_wears_nothing_of_the_one_who_had_his_model()
    {
        var first = AddSoldier(1, "weapon = 'slow'");
        var model = first.Body;
        Do("F2Util.SoldierHPChange(1, 5, 10) F2Util.SetSoldierBuffIcon(1, 'rage', true) F2Util.RemoveSoldier(1)");
        var second = AddSoldier(2);
        Assert.Same(model, second.Body);

        // The removed soldier is cleared once more by hand, and his slow weapon arrives late.
        // Neither may touch the model, which by now belongs to soldier 2; the list of parts below
        // shows that no weapon, bar or buff icon stayed on it.
        first.SetBody(null);
        first.Dispose();
        FinishLoads();
        Pass(0.1f);
        Assert.Equal(["Soldier2"], CopiesInUse());
        Assert.Equal(
            ["Soldier2", "top", "left", "right", "shadow"],
            model!.GameObject.GetComponentsInChildren<Transform>(true).Select(part => part.Name)
        );
    }

    /// <summary>
    /// The hour is the clock direction nearest to the offset, 30 degrees an hour from straight up.
    /// (1, 2) lies 26.6 degrees round and gives 1; (1, -0.2) lies 101.3 degrees round and gives 3.
    /// (-0.2, 1) gives 12 and not 0, which here stands for an offset of no length.
    /// </summary>
    [Theory]
    [InlineData(0, 1, 12)]
    [InlineData(0.2f, 1, 12)]
    [InlineData(-0.2f, 1, 12)]
    [InlineData(1, 2, 1)]
    [InlineData(2, 1, 2)]
    [InlineData(1, -0.2f, 3)]
    [InlineData(1, -2, 5)]
    [InlineData(0.1f, -1, 6)]
    [InlineData(-0.1f, -1, 6)]
    [InlineData(-1, -2, 7)]
    [InlineData(-1, 0, 9)]
    [InlineData(-2, 1, 10)]
    [InlineData(0, 0, 0)]
    public void He_turns_to_the_hour_of_a_point(float dx, float dy, int hour)
    {
        Do("for hour = 0, 13 do F2Util.SetDirectionVector3(hour, Vector3.New(0, hour * 10, 0)) end");
        var soldier = AddSoldier(1, "hears = 'SetDir'");
        soldier.LookAt(soldier.Position + new Vector3(dx, dy, 0));
        Assert.Equal("SetDir:" + hour, Heard());
        Assert.Equal(hour * 10, soldier.Body!.EulerAngles.Y, 0.01);
    }

    /// <summary>The soldier starts at (0, -5) and is ordered to (4, -5); frames are a quarter of a second.</summary>
    [Theory]
    [InlineData(1, "", "1 2 3 4 ! ! !")]
    [InlineData(0, "", "4 ! ! ! ! ! !")]
    [InlineData(-1, "", "4 ! ! ! ! ! !")]
    [InlineData(1, "2=F2Util.StopMove(1)", "1 2")]
    [InlineData(1, "2=F2Util.MoveSoldier(1, 0, -5, 0.5, false, false)", "1 2 1 0 ! ! !")]
    [InlineData(1, "2=F2Util.SoldierPause(1, true, 0.5);4=F2Util.SoldierPause(1, false, 0)", "1 2 ! ! 3 4 !")]
    [InlineData(1, "2=F2Util.SoldierPause(1, true, 0.5);3=F2Util.SoldierPause(1, false, 0)", "1 2 ! 2.67 3.33 4 !")]
    public void A_leg_tells_each_step_and_then_asks_for_orders(float seconds, string afterFrames, string steps)
    {
        var soldier = AddSoldier(1, "SetVec = function(_, x) note('', x) end, UpdateMove = function() note '!' end");
        soldier.MoveToIgnoreTime(new(0, -5));
        // An entry such as 2=order is cut at fixed places: the first character is the frame and
        // the order starts at the third. Frames must therefore have one digit, and an order must
        // not contain a semicolon.
        var orders = afterFrames
            .Split(';', StringSplitOptions.RemoveEmptyEntries)
            .ToDictionary(order => order[0] - '0', order => order[2..]);
        // Four units in one second make one unit a frame. The arrival frame tells both its step
        // and the first !, hence seven entries from six frames. In the last row the pause
        // announces half a second but ends after a quarter; arrival stays put off by the full
        // half, so the remaining 2 units take three frames of 0.67.
        F2Util.MoveSoldier(1, 4, -5, seconds, true, false);
        for (int frame = 1; frame <= 6; frame++)
        {
            Pass(0.25f, 0.25f);
            Do(orders.GetValueOrDefault(frame, ""));
            Assert.Equal(soldier.moveHelper is { running: true, pause: false }, soldier.Ctrl!.animator!.GetBool("walk"));
        }
        Assert.Equal(steps, Heard().Replace(":", ""));
    }

    [Fact]
    public void A_troop_goes_on_after_a_pause_from_where_its_parent_stands()
    {
        var leader = AddSoldier(1, "isLeader = 1, hears = 'UpdateTroopMove UpdateTroopUnitsLookAt'");
        var follower = AddSoldier(2, "SetVec = function(_, x) note('x', x) end");
        var troop = Child(map.GameObject, "troop");
        leader.Body!.SetParent(troop, true);
        follower.Body!.AttachTo(troop);

        // The leader gets the order, yet the steps are heard from the follower under the same
        // parent. One UpdateTroopMove comes from the paused frame and the other from the arrival
        // after x:4.
        F2Util.MoveSoldier(1, 4, 0, 1, true, true);
        Pass(0.5f, 0.25f);
        F2Util.SoldierPause(1, true, 0.25f);
        Pass(0.25f, 0.25f);
        F2Util.SoldierPause(1, false, 0);
        Pass(0.5f, 0.25f);
        leader.LookAt(Vector2.Zero);
        Assert.Equal("x:1 x:2 UpdateTroopMove x:3 x:4 UpdateTroopMove UpdateTroopUnitsLookAt", Heard());
    }

    [Fact]
    public void Held_beyond_his_time_of_arrival_he_walks_the_rest_instead_of_jumping()
    {
        AddSoldier(1, "posx = 11, SetVec = function(_, x) note('x', x) end");
        F2Util.MoveSoldier(1, 4, 0, 1, false, false);
        Pass(0.5f, 0.25f);
        F2Util.SoldierPause(1, true, 0.25f);
        // The pause was announced for 0.25 seconds but lasts 2, so the arrival, put off to 1.25
        // seconds, is long past on resuming. The half second of walking that was left still
        // counts: two frames, x:3 and x:4.
        Pass(2, 0.25f);
        F2Util.SoldierPause(1, false, 0);
        Pass(1, 0.25f);
        Assert.Equal("x:1 x:2 x:3 x:4", Heard());
    }

    [Fact]
    public void A_leg_that_is_ordered_in_the_last_step_of_another_one_is_walked()
    {
        // The first leg lasts a single frame, so its first step is also its last. The new order is
        // given inside that step, and the end of the old leg must not wipe it out.
        var soldier = AddSoldier(1, "SetVec = function(_, x) if x == 4 then F2Util.MoveSoldier(1, 8, -5, 0.5, false, false) end end");
        F2Util.MoveSoldier(1, 4, -5, 0.25f, false, false);
        Pass(1, 0.25f);
        AssertNear(new(8, -5), soldier.Position);
    }

    [Theory]
    [InlineData(0.5f, 1, 2)]
    [InlineData(-3, 1, 3)]
    [InlineData(0, -1, 1)]
    public void The_attack_cycle_runs_until_it_is_stopped(float delay, float period, int attacks)
    {
        AddSoldier(1, "hears = 'AttackAniStart AttackDone'");
        AddBuilding(2);
        Pass(0.05f);
        F2Util.SoldierPlayAttack(1, 0, 1);
        Pass(1);
        Assert.Equal(("", 0), (Heard(), TimerManager.Count));

        F2Util.SetSoldierAttackTarget(1, 2);
        // Attacks fall at the delay and then once a period: at 0.5 and 1.5 within the 2.4 seconds,
        // or at 0, 1 and 2 since a negative delay counts as none. A negative period gives a single
        // attack.
        F2Util.SoldierPlayAttack(1, delay, period);
        Pass(2.4f);
        F2Util.SoldierStopInvoke(1);
        Pass(2);
        Assert.Equal(string.Join(' ', Enumerable.Repeat("AttackAniStart AttackDone", attacks)), Heard());
    }

    [Fact]
    public void A_missile_starts_at_its_point_of_the_rig_or_else_at_his_feet()
    {
        var soldier = AddSoldier(1, "hears = 'AttackDone'");
        // This shot comes before he attacks and must not be heard. Of the later ones, index 1
        // starts one unit above his feet, while 3 and 0 fall back to the feet.
        soldier.Ctrl!.onBillet(1);
        soldier.SetSoldierAttack(true);
        foreach (int index in new[] { 1, 3, 0 })
            soldier.Ctrl.onBillet(index);
        Assert.Equal("AttackDone:3.20/-7.96 AttackDone:3.20/-8.96 AttackDone:3.20/-8.96", Heard());
    }

    /// <summary>
    /// The base is 100 plus 3 for each cell in x and 4 for each in y, so cell (10, 20) gives 210.
    /// At rest he gets 1 more; attacking shifts him by 5, up or down.
    /// </summary>
    [Theory]
    [InlineData(10, 20, false, 100 + 30 + 80 + 1)]
    [InlineData(10, 20, true, 100 + 30 + 80 + 5)]
    [InlineData(8, 9, true, 100 + 24 + 36 - 5)]
    public void He_is_sorted_by_his_cell_and_before_or_behind_his_target(int x, int y, bool attacks, int order)
    {
        // a city that has been left counts as no city
        BuildManager.Instance.mapManager = new GameObject().AddComponent<BuildMapManager>();
        EngineObject.DestroyImmediate(BuildManager.Instance.mapManager.GameObject);

        var soldier = AddSoldier(1, $"posx = {x}, posy = {y}, weapon = 'axe'");
        soldier.setAttackTarget(AddBuilding(2));
        soldier.SetSoldierAttack(attacks);
        soldier.SetRoleOrder();
        Assert.Equal([order, order, order], soldier.Ctrl!.GetComponentsInChildren<Renderer>().Select(part => part.SortingOrder));
    }

    /// <summary>
    /// The bar shows hp divided by the maximum, held between 0 and 1. A maximum of 0 or less gives
    /// an empty bar: the plain quotient would be infinite for 5 / 0 and half full for -5 / -10.
    /// </summary>
    [Theory]
    [InlineData(25, 100, 0.25f)]
    [InlineData(-5, 100, 0)]
    [InlineData(150, 100, 1)]
    [InlineData(5, 0, 0)]
    [InlineData(-5, -10, 0)]
    public void Bars_stay_between_empty_and_full_and_upright_above_their_unit(float hp, float most, float fill)
    {
        var soldier = AddSoldier(1).Ctrl!;
        var building = AddBuilding(1).Ctrl!;
        Pass(0.05f);
        Do(
            $"F2Util.SoldierHPChange(1, {hp}, {most}) F2Util.BuildingHPChange(1, {hp}, {most}) F2Util.MoveSoldier(1, 9, -3, 0.1, true, false)"
        );
        Pass(0.2f);
        Assert.Equal(
            (fill, fill, Math.Max(hp, 0)),
            (FillOf(soldier.hpTransform), FillOf(building.hpTransform), building.parent!.unitInfo!.hp)
        );
        AssertNear(new(9, -1), soldier.hpTransform!.Position);
        AssertNear(new(0, -4.36f), building.hpTransform!.Position);
        Assert.True(Rotations.Angle(Quaternion.Identity, soldier.hpTransform.Rotation) < 0.1f);
    }
}
