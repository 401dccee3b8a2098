/*
 * Tests the flight of shots from start to arrival, and the attacks of siege buildings. F2Util puts
 * an arrow under battle.OtherRoot, where the tests read its position and rotation; Pass moves it
 * along, and on arrival a script function or the building that was hit notes what it was told.
 * Heard returns these notes and clears them, so a second call in a test covers just the time since
 * the first. A shot that cannot arrive must give back model, trail and function without a note.
 */
using System.Numerics;
using Engine;
using Xunit;

namespace Client.Tests.Siege;

public class ShotTests : SiegeTest
{
    /// <summary>
    /// Looked up anew at each use, and valid only while a shot is under way.
    /// </summary>
    Transform Arrow => battle.OtherRoot!.GetChild(0);

    [Fact]
    public void A_shot_rises_and_falls_and_points_along_its_arc()
    {
        battle.CorrectBuildingBulletAngle = 0;
        // Length 4 at speed 2 takes 2 s, so the checks fall at 0.1 s, at the top (2, 1) after 1 s,
        // at 1.9 s and just after the end. With the correction at 0, Up is the direction of
        // flight.
        Shoot("4, 0", speed: 2, trail: "siege/trail");
        Pass(0.1f);
        Assert.True(Arrow.Up is { X: > 0.5f, Y: > 0.5f });
        Pass(0.9f);
        AssertNear(new(2, 1), Arrow.Position);
        Assert.True(Arrow.Up.X > 0.99f);
        Pass(0.9f);
        Assert.True(Arrow.Up is { X: > 0.5f, Y: < -0.5f });
        Assert.Equal(("", 2), (Heard(), CopiesInUse().Length));
        Pass(0.15f);
        Assert.Equal(("landed:7:3", 0, 0), (Heard(), CopiesInUse().Length, HeldByHost()));
    }

    [Theory]
    [InlineData("4, 0", 180)]
    [InlineData("-4, 0", 0)]
    [InlineData("0, 4", 270)]
    public void By_default_its_picture_is_taken_to_point_left(string end, float angle)
    {
        // The expected angle is the direction of flight minus 180 degrees: a shot upwards, at 90,
        // gives -90 or 270. It is read before any Pass, so the arrow must be turned as soon as it
        // is made.
        Shoot(end, speed: 2);
        Assert.True(Rotations.Angle(Rotations.Euler(0, 0, angle), Arrow.Rotation) < 0.1f);
    }

    /// <summary>
    /// A length of 0 or a speed of 0 or less gives no usable flight time, yet the arrival still has
    /// to be told.
    /// </summary>
    [Theory]
    [InlineData("0, 0", 2)]
    [InlineData("4, 1", 0)]
    [InlineData("4, 1", -2)]
    public void Without_a_length_or_a_speed_it_arrives_in_its_first_step(string end, float speed)
    {
        Shoot(end, speed);
        Pass(0.05f);
        Assert.Equal("landed:7:3", Heard());
    }

    [Fact]
    public void The_script_of_an_arrival_may_fire_the_same_object_again()
    {
        // The second shot is fired from within the arrival of the first, so the first arrow must
        // be back in the pool by then to be taken again. Both flights last 0.5 s.
        Do(
            """
            local function fire(index, landed)
              F2Util.AddArrowToTakeDamage4("siege/arrow", Vector3.New(0, 0, 0), Vector3.New(1, 0, 0), 2, 1, 7, landed, "", index)
            end
            fire(1, function(...) fire(2, listener "second") note("first", ...) end)
            """
        );
        Pass(1.2f);
        Assert.Equal("first:7:1 second:7:2", Heard());
        Assert.Single(Everything<F2Arrow>());
    }

    /// <summary>
    /// The last complete pair of numbers after "attackPos" wins. In the third text "a,b" are no
    /// numbers and the final "3" has no partner, so (1, -2) stays; "x" names no point and leaves
    /// the soldier's own position.
    /// </summary>
    [Theory]
    [InlineData("x", 3.2f, -8.96f)]
    [InlineData("attackPos,1,-2,attackPos,5.5,-6", 5.5f, -6)]
    [InlineData("attackPos,1,-2,attackPos,a,b,attackPos,3", 1, -2)]
    public void A_soldier_shoots_from_the_point_that_his_text_names_and_the_building_hears_of_the_hit(string text, float x, float y)
    {
        AddSoldier(1);
        AddBuilding(2, "hears = 'GetDamageFromObj'");
        F2Util.AddArrowToTakeDamage("siege/arrow", 1, 2, 12, 10, 1, "spark", 9, text, null);
        AssertNear(new(x, y), Arrow.Position);
        Pass(1);
        // The hit is at (0, -6.36), the building's middle (0, -7.36) plus the point "1" under
        // "hit" in House, 1 higher.
        Assert.Equal("GetDamageFromObj:12:0.00/-6.36:spark:9:" + text, Heard());
    }

    [Fact]
    public void A_building_turns_to_its_target_and_shoots_from_the_point_of_that_direction()
    {
        // Cell (14, 8) is the map point (3.84, -7.36), straight to the right of the building,
        // which is direction 7. House has an attack point for it at (1, 2), hence the start at (1,
        // -5.36).
        AddSoldier(1, "posx = 14, posy = 8");
        var tower = AddBuilding(2).Ctrl!;
        Do("F2Util.SetBuildingAttackTarget(2, 1) F2Util.BuildingPlayAttack(2, 0.1, 1)");
        Pass(0.2f);
        Do("F2Util.AddArrowToTakeDamage2('siege/arrow', 2, 1, 10, 1, 5, listener 'soldier', nil)");
        AssertNear(new(1, -5.36f), Arrow.Position);

        Do(
            "F2Util.BuildingPause(2, true) F2Util.AddArrowToTakeDamage3('siege/arrow', 2, Vector2.New(20.9, 20), 10, 1, 6, listener 'cell', nil)"
        );
        // The pause brings the direction back to 0, for which House has no attack point, so this
        // shot starts at the building's middle.
        AssertNear(new(0, -7.36f), battle.OtherRoot!.GetChild(1).Position);
        Pass(2);
        Assert.Equal(("soldier:5 cell:6", 0), (Heard(), tower.lookDir));
    }

    /// <summary>
    /// A later order replaces an earlier one: neither the repeat of 0.3 nor the attack waiting for
    /// 0.8 may still happen after attack(0.1, 0).
    /// </summary>
    [Theory]
    [InlineData("attack(0.1, 0)", false)]
    [InlineData("attack(0.1, -1)", false)]
    [InlineData("attack(0, 0.3) attack(0.1, 0)", false)]
    [InlineData("attack(0.8, 0) attack(0.1, 0)", false)]
    [InlineData("attack(0.1, 0.3)", true)]
    public void A_building_without_a_repeat_time_attacks_once(string orders, bool repeats)
    {
        AddSoldier(1, "posx = 14, posy = 8");
        var tower = AddBuilding(2).Ctrl!;
        Do("function attack(...) F2Util.BuildingPlayAttack(2, ...) end F2Util.SetBuildingAttackTarget(2, 1) " + orders);
        Pass(0.2f);
        Assert.Equal(7, tower.lookDir);
        // Turning the building away by hand makes a further attack visible, since that would turn
        // it back to 7.
        tower.lookDir = 0;
        Pass(1);
        Assert.Equal(repeats ? 7 : 0, tower.lookDir);
    }

    /// <summary>
    /// The shots fail in different ways: a cell outside the map, an unknown soldier, a shooter or
    /// target removed while the model loads, a model that does not exist, a target removed in
    /// flight, and a map that is left while the trail loads.
    /// </summary>
    [Theory]
    [InlineData("F2Util.AddArrowToTakeDamage3('siege/arrow', 2, Vector2.New(0, 0), 9, 1, 5, listener 'hit', 'siege/trail')")]
    [InlineData("F2Util.AddArrowToTakeDamage2('siege/arrow', 2, 77, 9, 1, 5, listener 'hit', nil)")]
    [InlineData("F2Util.AddArrowToTakeDamage2('siege/slow', 2, 1, 9, 1, 5, listener 'hit', nil) F2Util.RemoveSoldier(1)")]
    [InlineData("F2Util.AddArrowToTakeDamage2('siege/slow', 2, 1, 9, 1, 5, listener 'hit', nil) F2Util.RemoveBuilding(2)")]
    [InlineData("F2Util.AddArrowToTakeDamage2('siege/none', 2, 1, 9, 1, 5, listener 'hit', nil)")]
    [InlineData("F2Util.AddArrowToTakeDamage('siege/arrow', 1, 2, 1, 9, 1, '', 0, '', nil) F2Util.RemoveBuilding(2)")]
    [InlineData("F2Util.AddArrowToTakeDamage2('siege/arrow', 2, 1, 0.1, 1, 5, listener 'hit', 'siege/slow') F2Util.ExitMap()")]
    public void A_shot_that_cannot_arrive_is_given_back_with_its_trail_and_its_function(string script)
    {
        AllowMissingBundles();
        AddSoldier(1);
        AddBuilding(2, "hears = 'GetDamageFromObj'");
        Do(script);
        FinishLoads();
        Pass(2);
        // A unit that is still on the map accounts for one model copy and one script table;
        // anything beyond that was left by the shot.
        int units = battle.allSoldiers.Count + battle.allBuildings.Count;
        Assert.Equal(("", units, units), (Heard(), CopiesInUse().Length, HeldByHost()));
    }

    /// <summary>
    /// Fires from the origin; the flight takes the length to the end point divided by the speed.
    /// The 7 and the 3 come back in the note as "landed:7:3".
    /// </summary>
    void Shoot(string end, float speed, string trail = "") =>
        Do(
            $"F2Util.AddArrowToTakeDamage4('siege/arrow', Vector3.New(0, 0, 0), Vector3.New({end}, 5), {speed}, 1, 7, listener 'landed', '{trail}', 3)"
        );
}
