/*
 * Tests the siege map: its rings and layers, taps, colours, placed objects, occupied cells and
 * camera. The base constructor has already opened the "fort" map at level 1, and tests that need
 * another map or level call Init again, mostly followed by a short Pass. Tile finds the sprite of
 * a cell by layer and name, and ScreenOf turns a cell into the screen point for a tap. The middle
 * of cell (x, y) is the map point ((x - y) * 0.64, -(x + y + 1) * 0.32), from which the expected
 * positions follow.
 */
using System.Numerics;
using Engine;
using Xunit;

namespace Client.Tests.Siege;

public class SiegeMapTests : SiegeTest
{
    static readonly Color Red = new(1, 0, 0);

    /// <summary>Each text shows the cells (1, 11) to (7, 11), "o" for yes and "." for no. Their marks are 0, 7, 7, 3, 3, 1, 1.</summary>
    [Theory]
    [InlineData(1, 1, ".....oo", "...oo..", "...oo..")]
    [InlineData(2, 1, "...oooo", ".oo....", ".oo....")]
    [InlineData(3, 1, ".oooooo", ".oo....", ".......")]
    [InlineData(9, 1, ".oooooo", ".oo....", ".......")]
    [InlineData(1, 2, ".....oo", "...oo..", ".oo....")]
    public void A_level_opens_its_rings_and_troops_land_on_the_next(int level, int landingFrom, string open, string ground, string landing)
    {
        // The landing ring is the one after the higher of level and LandingStartAtOpenLv. Level 1
        // with 1 lands on mark 3, cells 4 and 5; level 1 with 2 lands on mark 7, cells 2 and 3.
        // From level 3 on all rings are open and none is left to land on.
        map.LandingStartAtOpenLv = landingFrom;
        map.Init("fort", level);
        Pass(0.05f);
        // Whether troops may land is the fifth value given to the click function, so a tap is the
        // way to learn it. Init comes first, and the function is set on the map it opened.
        Do("map:SetClickCallback(function(_, _, _, _, isLanding) mayLand = isLanding end)");

        Assert.Equal(open, Row(x => map.isOpen(x, 11)));
        Assert.Equal(open, Row(x => Tile("grids", x, 11) != null));
        Assert.Equal(ground, Row(x => Tile("di", x, 11) != null));
        Assert.Equal(landing, Row(MayLand));

        static string Row(Func<int, bool> test) => string.Concat(Enumerable.Range(1, 7).Select(x => test(x) ? 'o' : '.'));

        bool MayLand(int x)
        {
            map.OnPointerClick(ScreenOf(x, 11), []);
            return Do("return mayLand") == "true";
        }
    }

    [Fact]
    public void Outside_the_map_nothing_is_open_although_the_index_falls_on_an_open_cell()
    {
        // With 24 cells in a row, (35, 10) has the index 10 * 24 + 35 = 275, the same as (11, 11).
        // The column must therefore be checked before the index is used.
        Assert.False(map.isOpen(11 + Side, 10));
        Assert.Equal(
            (-1, -1, 1),
            (map.GetTileValue(11 + Side, 10, "mark"), map.GetTileValue(11, 11, "none"), map.GetTileValue(11, 11, "mark"))
        );
        map.setLayerGridsColor(11 + Side, 10, 1, 0, 0, 1, 0, 0);
        map.setLayerGridsColor(11, 11, 1, 0, 0, 1, 100, 99);
        // The call for (35, 10) must not reach this cell through the shared index, and the call
        // that names it has no effect with 100 and 99 at its end.
        Assert.Equal(Color.White, Tile("ground", 11, 11)!.Color);
    }

    [Fact]
    public void A_tap_reaches_the_cell_unless_another_object_lies_above_the_map()
    {
        Pass(0.05f);
        Do("map:SetClickCallback(listener 'cell') map:SetClickGameobjectCallback(listener 'object')");
        // The six pixels upwards raise the map point by 0.1, from -5.44 to the -5.34 in the note.
        // Cell (5, 11) is also told as half cell (10, 22).
        PushedInput.Click((ScreenOf(5, 11) + new Vector3(0, 6, 0)).AsVector2());
        Pass(0.15f);
        Assert.Equal("cell:5:11:10:22:true:-3.84:-5.34", Heard());

        HitResult Hit(GameObject target) => new(target, default, 0, null);
        // A hit on the map itself does not count as an object above it, so the button is reported
        // and the cell is not.
        map.OnPointerClick(ScreenOf(5, 11), [Hit(map.GameObject), Hit(new GameObject("button"))]);
        Assert.Equal("object:button", Heard());

        F2Util.ExitMap();
        // Leaving the map must release both click functions.
        Assert.Equal(0, HeldByHost());
    }

    [Fact]
    public void A_flash_ends_once_and_leaves_a_later_colour_alone()
    {
        Do("F2Util.ShowBuildingAttackGrid(0, 3, 4, 200, 1, 0, 0, 1)");
        // The flash lasts 200 ms: still red at 150, white again at 350.
        Pass(0.15f);
        Assert.Equal(Red, Tile("ground", 3, 4)!.Color);
        Pass(0.2f);
        Assert.Equal(Color.White, Tile("ground", 3, 4)!.Color);

        // A duration of 0 leaves the colour for good. The flash that ended on this cell before
        // must not reset it again, while the one on (5, 5) ends as usual.
        Do("F2Util.ShowBuildingAttackGrid(0, 3, 4, 0, Color.New(1, 0, 0, 1)) F2Util.ShowBuildingAttackGrid(0, 5, 5, 100, 1, 0, 0, 1)");
        Pass(0.5f);
        Assert.Equal((Red, Color.White), (Tile("ground", 3, 4)!.Color, Tile("ground", 5, 5)!.Color));
    }

    [Fact]
    public void Footprints_are_painted_until_their_layer_changes_its_visibility_with_a_reset()
    {
        map.setLayerShow("grids", true, false);
        map.setBuildingBottomGrids(16, 17, 1);
        // The layer is visible already, so this call changes nothing and the paint stays despite
        // the reset. Hiding it below is a real change and clears the paint.
        map.setLayerShow("grids", true, true);
        Assert.Equal((Red, Color.White), (Tile("grids", 17, 17)!.Color, Tile("grids", 15, 17)!.Color));
        map.setLayerShow("grids", false, true);
        Assert.Equal(Color.White, Tile("grids", 17, 17)!.Color);
    }

    [Theory]
    [InlineData(2, true, false)]
    [InlineData(4, false, true)]
    [InlineData(6, false, false)]
    public void The_level_chooses_the_overlay_of_the_skill_limit(int level, bool first, bool third)
    {
        map.Init("fort", level);
        Pass(0.05f);
        // Cell (11, 11) has mark 1 and lies in "random1"; (4, 11) has mark 3 and lies in
        // "random3". Level 6 shows neither.
        map.SetSkillLimitFlash(true);
        Assert.Equal((first, third), (Tile("random1", 11, 11)!.IsActive, Tile("random3", 4, 11)!.IsActive));
    }

    [Fact]
    public void A_second_map_keeps_nothing_of_the_first()
    {
        // Occupies a cell of both kinds first, so that the checks after the second Init show that
        // these records were emptied.
        Do("map:AddObjLayer(1, 'trees,0,1,0,0,nil') F2Util.AddTree(7, 1, 1, 8, 8, 1, 'pine', 0, 0)");
        Assert.False(F2BuildUtil.isLayerGridAvailable(0, 0) || F2BuildUtil.isTreeGridAvailable(8, 8));

        map.Init("bare", 1);
        Pass(0.05f);
        Assert.Empty(map.GetComponentsInChildren<SpriteRenderer>());
        // The "bare" map has just its mark layer, so a single child is left and the first gid of
        // "grids" is -1.
        Assert.Equal((1, -1), (map.layerParent!.ChildCount, map.GetFirstGid("grids")));
        Assert.True(F2BuildUtil.isLayerGridAvailable(0, 0) && F2BuildUtil.isTreeGridAvailable(8, 8));
    }

    [Fact]
    public void Each_battle_in_a_scene_has_a_root_for_what_scripts_make()
    {
        // The second round shows that Init makes a root again after ExitMap has removed the first
        // one along with the banner.
        for (int battle = 0; battle < 2; battle++)
        {
            map.Init("fort", 1);
            Pass(0.05f);
            Do("GameObject.New('banner').Transform:SetParent(map:getBattle2Root().Transform, false)");
            F2Util.ExitMap();
            Pass(0.05f);
            Assert.True(GameObject.Find("Fight2Root") == null && GameObject.Find("banner") == null);
        }
    }

    [Fact]
    public void An_object_under_a_known_id_replaces_view_and_title()
    {
        Do("map:SetTitleConfig(nil, listener 'title') map:AddObjLayer(4, 'trees,20,1,0.5,0,build/Sign')");
        map.AddObj(305, 4, map.PosToKey(2, 2), 1, "pine", 3, -4);
        // Moves object 305 to another cell under the same id. The old view and its title have to
        // go, or the counts below would be 2.
        map.AddObj(305, 4, map.PosToKey(12, 7), 2, "pine", 0, 0);

        var layer = battle.BuildingRoot!.Find("layer_trees")!;
        var tree = Assert.Single(layer.GameObject.GetComponentsInChildren<SpriteRenderer>());
        // The order grows with the cell, by 7 * 4 = 28 and 12 * 3 = 36, here above 101.
        Assert.Equal(("12-7(305)", 101 + 28 + 36), (tree.Name, tree.SortingOrder));
        // The middle of cell (12, 7) is (3.2, -6.4). The view stands 0.5 to the right, as the
        // layer's text says, and 0.32 below.
        AssertNear(new(3.2f + 0.5f, -6.72f), tree.Transform.Position);
        Assert.Equal((1, 1, "title:305:4:false"), (CopiesInUse().Length, tree.Transform.ChildCount, Heard()));

        // without a view the title stands on the cell
        map.AddObj(305, 4, map.PosToKey(12, 7), 2, null, 0, 0);
        AssertNear(new(3.2f, -6.4f), layer.GetChild(0).Position);
        map.RemoveObj(305, 4);
        Assert.Equal((0, 0), (layer.ChildCount, CopiesInUse().Length));
    }

    [Theory]
    [InlineData("posx = 10, posy = 12, offsetStr = '0,1'", 25, true)]
    [InlineData("posx = 10, posy = 12, offsetStr = '01'", 0, true)]
    [InlineData("posx = 0, posy = 12", 0, false)]
    public void A_building_occupies_its_half_cells_until_it_is_removed(string fields, int halfCells, bool isKnown)
    {
        // Cell (10, 12) starts at half cell (20, 24); the offset "0,1" moves that to (20, 25), and
        // a smallLength of 5 covers 5 x 5 = 25 half cells. An offset without a comma occupies
        // nothing but keeps the building known, while posx = 0 makes it unknown.
        AddBuilding(1, fields);
        Assert.Equal((halfCells, isKnown), (Occupied().Count, F2BuildUtil.GidToInfo.ContainsKey(1)));
        Assert.All(Occupied(), cell => Assert.True(cell is { X: >= 20 and <= 24, Y: >= 25 and <= 29 }));
        F2Util.RemoveBuilding(1);
        Assert.Empty(Occupied());

        List<(int X, int Y)> Occupied() =>
            [
                .. from x in Enumerable.Range(0, 48)
                from y in Enumerable.Range(0, 48)
                where !F2BuildUtil.isSmallGridAvailable(x, y)
                select (x, y),
            ];
    }

    [Fact]
    public void Only_the_first_flight_zooms_and_none_leaves_the_background()
    {
        var camera = map.sCamera;
        Pass(0.05f);
        // Halfway through the flight the size has gone from 6 to 9, and at its end the camera
        // stands on the middle of cell (12, 10).
        map.CameraMove(0, 12, 10);
        Pass(0.5f);
        Assert.Equal(9, camera.OrthographicSize, 0.01);
        Pass(0.6f);
        AssertNear(new(1.28f, -7.36f), camera.Transform.Position);

        // The goal would be x = 90 * 0.64 = 57.6, but the background ends at 30, so the camera
        // stops half a view width before that edge. The height -9.92 is inside and stays.
        map.CameraMove(0, 60, -30);
        Pass(0.5f);
        Assert.Equal(5, camera.OrthographicSize);
        Pass(0.6f);
        AssertNear(new(30 - (4.9f * camera.Aspect), -9.92f), camera.Transform.Position);
    }

    [Fact]
    public void A_short_drag_during_a_flight_does_not_pull_the_view_back_from_the_goal()
    {
        Pass(0.05f);
        map.CameraMove(0, 12, 10);
        // The flight is still under way after 0.7 s, so button and drag fall into it; releasing
        // the button must not restore the view from before.
        Pass(0.7f);
        PushedInput.Button(new(600, 300), down: true);
        Pass(0.05f);
        PushedInput.Move(new(700, 300));
        Pass(0.1f);
        PushedInput.Button(new(700, 300), down: false);
        Pass(1);
        AssertNear(new(1.28f, -7.36f), map.sCamera.Transform.Position);
    }

    /// <summary>
    /// Renaming the map object to "panel" takes it out of clickUI2MapName, so the pointer counts as
    /// covered and neither drag nor wheel works. stopCameraZoom still lets the drag through.
    /// </summary>
    [Theory]
    [InlineData("", true, 5)]
    [InlineData("map.stopCameraZoom = true", true, 6)]
    [InlineData("map.stopCameraDrag = true", false, 6)]
    [InlineData("map.GameObject.Name = 'panel'", false, 6)]
    public void Drag_and_wheel_move_the_camera_unless_it_is_stopped_or_covered(string before, bool pans, float size)
    {
        Do(before);
        PushedInput.Button(new(600, 300), down: true);
        Pass(0.05f);
        PushedInput.Move(new(700, 300));
        Pass(0.5f);
        PushedInput.Button(new(700, 300), down: false);
        Pass(0.05f);
        AssertNear(new(pans ? -1.5f : 0, -8), view.Transform.Position);

        PushedInput.Scroll(2);
        Pass(0.1f);
        Assert.Equal(size, map.sCamera.OrthographicSize, 0.001);
    }

    /// <summary>
    /// Returns null if the layer has no sprite for the cell, which tests use to see where tiles
    /// were made.
    /// </summary>
    SpriteRenderer? Tile(string layer, int x, int y) =>
        map.layerParent!.Find($"layer_{layer}/{x}-{y}")?.GameObject.GetComponent<SpriteRenderer>();

    /// <summary>
    /// Depends on where the camera is now, so it must be asked again once the camera has moved.
    /// </summary>
    Vector3 ScreenOf(int x, int y) => map.sCamera.WorldToScreen(new(map.Grid.CentreOf(x, y), 0));
}
