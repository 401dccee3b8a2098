/*
 * Soldiers are sent at one building, and the tests compare the messages that their scripts hear,
 * and the building's `surroundSoldiersDic`, with spots worked out beforehand. Most go through
 * `Send`, which adds a soldier, gives the attack order and returns what he heard. xunit builds a
 * new instance for each case, so the building starts without bookings, but within a case an
 * earlier booking narrows the choice for the next soldier.
 */
using System.Numerics;
using Engine;
using Xunit;

namespace Client.Tests.Siege;

/// <summary>The building stands on the half cells 20 to 24, and has its middle at (0, -7.36).</summary>
public class AttackSpotTests : SiegeTest
{
    /// <summary>
    /// Ends in a comma so that more fields can follow in the Lua table; Lua also accepts the comma
    /// when nothing follows.
    /// </summary>
    const string Archer = "attackType = 2, attackRange = 2, ";

    readonly F2BuildingCtrl target;

    public AttackSpotTests() => target = AddBuilding(100).Ctrl!;

    /// <summary>
    /// Soldiers are sent one after the other; unless their fields say otherwise, from the cell (16, 11), which is the point (3.2, -8.96).
    /// </summary>
    [Theory]
    [InlineData("", "1.92:-7.52 0.96:-8 -1.28:-7.84")]
    [InlineData("attackSpacing = 4", "1.92:-7.52 0.64:-8.16")]
    [InlineData("attackSpacing = 0", "1.92:-7.52")]
    [InlineData(Archer, "3.45:-9.22 3.68:-8.81 2.63:-8.68")]
    [InlineData(Archer + "posx = 2, posy = 20", "-3.97:-7.82 -3.97:-6.9")]
    [InlineData(Archer + "posx = 2, posy = 6", "-2.18:-4.27")] // -1.75:-4.05 is nearer, but further to the side
    public void Each_soldier_gets_the_nearest_spot_that_is_left(string fields, string spots)
    {
        string[] expected = spots.Split(' ');
        // `Select` is lazy: a soldier is sent only when the comparison reaches him, after those
        // before him have booked. A case with a single expected spot therefore sends a single
        // soldier.
        Assert.Equal(expected, expected.Select((_, i) => Send(i + 1, fields).Replace("SetDestAttackPos:", "")));
        Assert.Equal(expected.Length, target.surroundSoldiersDic.Count);
    }

    [Theory]
    [InlineData("")]
    [InlineData(Archer)]
    public void Too_many_soldiers_share_usable_spots_and_the_first_bookings_stay(string fields)
    {
        Rng.Seed(1);
        for (int gid = 1; gid <= 80; gid++)
        {
            // `SetDestAttackPos:1.92:-7.52` loses its name and gives 1.92 and -7.52. An answer
            // without coordinates gives an empty array, so reading `spot[0]` throws and fails the
            // test.
            float[] spot = [.. Send(gid, fields).Split(':')[1..].Select(float.Parse)];
            Assert.True(F2BuildUtil.isWorldPosAvailable(spot[0], spot[1]));
        }
        int booked = target.surroundSoldiersDic.Count;
        // Less than 80 means that at least one soldier got a spot without a booking.
        Assert.InRange(booked, 3, 79);
        // If a late soldier took over an entry, the ids would no longer run 1, 2, 3 up to
        // `booked`.
        Assert.Equal(Enumerable.Range(1, booked), target.surroundSoldiersDic.Values.Select(soldier => soldier.ID));
    }

    [Theory]
    [InlineData(Archer + "attackSpacing = 0", 3)]
    [InlineData(Archer + "attackSpacing = -1", 3)]
    [InlineData(Archer, 0)]
    [InlineData("attackType = 2, attackRange = 0", 3)]
    [InlineData("attackType = 2, attackRange = 50", 3)]
    public void Without_a_spot_he_is_sent_straight_at_the_target(string fields, int rings)
    {
        Assert.Equal("ForceToMoveToTarget", Send(1, fields, rings));
        Assert.Empty(target.surroundSoldiersDic);
    }

    [Fact]
    public void A_melee_soldier_who_asks_again_gets_his_booking_in_whole_numbers()
    {
        Send(1, "posx = 11, posy = 16");
        F2Util.SetSoldierAtkTargetAndMoveToSurroundPos(1, 100, 3);
        // `Send` has already taken the first answer out of the log, so this is the reply to the
        // second order alone. The count of 1 shows that asking twice adds no second booking.
        Assert.Equal(("SetDestAttackPos:-1:-7", 1), (Heard(), target.surroundSoldiersDic.Count));
    }

    [Fact]
    public void A_booking_outlasts_a_new_target_but_not_its_soldier()
    {
        for (int gid = 1; gid <= 4; gid++)
            Send(gid, Archer);
        AddBuilding(101, "posx = 6");
        F2Util.SetSoldierAttackTarget(1, 101);
        F2Util.RemoveSoldier(2);
        F2Util.RemoveBuildingSurroundByGId(100, 2, 3);
        // Soldier 1 aims at 101 by now but keeps his entry at 100. Soldier 3 has lost his although
        // he is still in the battle.
        Assert.Equal([1, 4], target.surroundSoldiersDic.Values.Select(soldier => soldier.ID));
    }

    [Fact]
    public void Spots_above_and_below_the_building_may_be_shared_without_a_booking()
    {
        var archer = AddSoldier(1, Archer);
        Vector2 Search(Vector2 from, bool shares) => archer.GetSurroundHelperPos(from, new(0, -7.36f), target, 4, 1, 1, shares);

        Vector2 below = new(0, -12);
        Vector2 beside = new(6, -7);
        // Arguments are evaluated from left to right, so the search with `shares: false` runs
        // first and the other one meets what it has booked.
        Assert.Equal(Search(below, shares: false), Search(below, shares: true));
        Assert.NotEqual(Search(beside, shares: false), Search(beside, shares: true));
        Assert.Equal(2, target.surroundSoldiersDic.Count);
    }

    [Fact]
    public void A_request_for_a_troop_books_a_spot_or_names_the_building()
    {
        var lancer = AddSoldier(1, "hears = 'SetTempDestAttackPos'");
        AddSoldier(2, "attackType = 2, hears = 'SetTempDestAttackPos'");
        Do("F2Util.TryToGetAttackPosForTroop(1, 100, 3) F2Util.TryToGetAttackPosForTroop(2, 100, 3)");
        Assert.Equal("SetTempDestAttackPos:true:1.92:-7.52 SetTempDestAttackPos:false:0:-7.36", Heard());
        // The request answers with a place but leaves the soldier's target unset.
        Assert.Null(lancer.attackTarget);
    }

    string Send(int gid, string fields, int rings = 3)
    {
        AddSoldier(gid, "hears = 'SetDestAttackPos ForceToMoveToTarget', " + fields);
        F2Util.SetSoldierAtkTargetAndMoveToSurroundPos(gid, 100, rings);
        return Heard();
    }
}
