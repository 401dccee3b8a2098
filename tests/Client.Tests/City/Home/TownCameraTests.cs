/*
 * Checks how the town camera moves, drags, zooms and keeps inside the background, driven both by
 * scripts and by pushed pointer input. A case sends an order with Do or PushedInput, lets game
 * time go by with Pass, and then compares the camera's position or size and what the scripts
 * logged. Reports hands out the log and empties it, so a second call shows only what came since.
 * The town is opened in the constructor, which xUnit runs anew for each case.
 */
using System.Numerics;
using Engine;
using Xunit;

namespace Client.Tests.City;

/// <summary>The view starts at (0, -5) with size 5; the background reaches from (-30, 20) to (30, -30).</summary>
public class TownCameraTests : TownTest
{
    /// <summary>
    /// The pixel at the centre of the view, so a cover placed at (0, -5) lies right under it.
    /// </summary>
    static readonly Vector2 Middle = new(640, 360);

    public TownCameraTests() => Open();

    Vector3 Position => camera.Transform.Position;

    [Fact]
    public void A_move_stops_at_the_edge_and_only_the_last_one_reports()
    {
        // This move is cut off halfway by the next order, so its 'first' must never show up in the
        // log.
        Do("map:StartCameraMove(Vector2.New(5, 0), 1, log 'first')");
        Pass(0.5f);
        Assert.True(control.isCameraControling);
        Do("camera:MoveToMapPointWithLuaCallback(Vector2.New(3, 100), 0.5, log 'second')");
        Assert.False(control.isCameraControling);
        Pass(1);
        Assert.Equal("second", Reports());
        // The target y of 100 is cut to the upper edge at 20 minus 4.9, which is 15.1. The limit
        // uses 4.9 and not the full half height of 5, so the view may overlap the edge by 0.1.
        AssertNear(new(3, 20 - 4.9f), Position);

        // A duration of 0 ends within the call, so 'at once' is logged before any time passes. The
        // 2 seconds after it outlast the replaced move of 1 second and would bring 'third' to
        // light if it were still running.
        Do("map:StartCameraMove(Vector2.New(9, 9), 1, log 'third') map:StartCameraMove(Vector2.New(1, 2), 0, log 'at once')");
        Assert.Equal("at once", Reports());
        Pass(2);
        AssertNear(new(1, 2), Position);
        Assert.Equal(("", false), (Reports(), control.isCameraControling));

        // Corners mode 1 takes its limits from this narrower pair: the top at 10 gives 10 - 4.9 =
        // 5.1.
        control.MapBGCorners_OnlyNeiCheng = [Child(null, "a", -15, 10), Child(null, "b", 15, -10)];
        Do("camera:SetCornersMode(1) camera:MoveToMapPointWithLuaCallback(Vector2.New(3, 100), 0.5, nil)");
        Pass(1);
        AssertNear(new(3, 10 - 4.9f), Position);
    }

    [Theory]
    [InlineData("camera:MoveToMapPoint(Vector2.New(5, -8), 0)", 0.01f)]
    [InlineData("camera:InitPosition(Vector3.New(5, -8, 0))", 0.01f)]
    [InlineData("camera.Transform.Position = Vector3.New(5, -8, -20)", 0.5f)] // the slip itself still counts
    public void A_script_that_moves_the_view_on_a_tap_wins_over_the_slip_of_the_finger(string order, float off)
    {
        // The rotation is a tween of the script's own on the same transform. Its 'own' must still
        // arrive, so stopping the camera's motion must not kill other tweens on it.
        Do(
            $"map:SetClickCallback(function() {order} end) Tween.RotateLocal(camera.Transform, Vector3.New(0, 0, 5), 1):OnComplete(log 'own')"
        );
        Press(Middle, true);
        // Four pixels are still a tap, so the click function runs on release although the pointer
        // has slipped.
        PushedInput.Move(Middle + new Vector2(4, 0));
        Pass(0.05f);
        PushedInput.Button(Middle + new Vector2(4, 0), false);
        Pass(1.5f);
        Assert.InRange(Vector2.Distance(new(5, -8), Position.AsVector2()), 0, off);
        Assert.Equal("own", Reports());
    }

    [Theory]
    [InlineData("map:StartCameraMoveAndCameraField(Vector2.New(1, 1), 0.5, 7, log 'done')", false)]
    [InlineData("map:StartCameraField(7, log 'done')", false)]
    [InlineData("map:StartEnterInCameraMove(false, log 'done')", false)]
    [InlineData("map:CameraMoveWithLuaCallback(0, 3, 3, true, -1, log 'done')", true)]
    public void A_scripted_motion_waits_for_a_building_in_the_hand_only_while_the_pointer_is_down(string motion, bool isPressed)
    {
        if (isPressed)
            Press(Middle, true);
        // The flag alone must not hold a motion back. With the pointer up the motion ends within 2
        // seconds; with it down nothing is reported until the release.
        map.stopCameraDrag = true;
        Do(motion);
        Pass(2);
        Assert.Equal(isPressed ? "" : "done", Reports());
        if (isPressed)
            Press(Middle, false);
        Pass(2);
        Assert.Equal((isPressed ? "done" : "", false), (Reports(), control.IsTweeningOrMoving));
    }

    [Fact]
    public void The_wheel_stops_at_the_hard_limit_and_the_scripts_hear_of_the_spring_back_to_its_end()
    {
        Do("map:SetCameraUIScaleCallback(function(s) scale = s end) map:SetCameraZoomSizeCallback(function(s) size = s end)");
        PushedInput.Move(Middle);
        // Six notches push the size down to 3 and no further. Once the wheel rests, the size
        // springs back to 5, and both callbacks must hear the last value of that spring.
        for (int notch = 0; notch < 6; notch++)
        {
            PushedInput.Scroll(1);
            Pass(0.2f);
        }
        Assert.Equal("3", Do("return size"));
        Pass(1);
        // Rounding to tenths makes 14 stand for a scale from 1.35 up to, but not including, 1.45.
        Assert.Equal("5 14", Do("return size, math.floor(scale * 10 + 0.5)"));
    }

    [Fact]
    public void A_notch_counts_once_when_a_script_handles_the_wheel_too()
    {
        // The script asks for the wheel on every update, beside the camera's own handling. One
        // notch takes the size from 5 to 5.5; counting it twice would go past that.
        Do("UpdateBeat:Add(function() if camera:HandleMouseWheel() then zooming = true end end)");
        PushedInput.Move(Middle);
        PushedInput.Scroll(-1);
        Pass(0.1f);
        Assert.Equal((5.5f, "true"), (camera.OrthographicSize, Do("return zooming")));
    }

    [Theory]
    [InlineData("nothing", true)]
    [InlineData("cloud", true)]
    [InlineData("wall", false)]
    [InlineData("no map", false)]
    public void A_drag_begins_only_where_the_map_lies_free(string cover, bool pans)
    {
        if (cover == "no map")
            map.GetComponent<BoxCollider>()!.Enabled = false;
        else if (cover != "nothing")
        {
            var over = Child(null, cover, 0, -5).GameObject;
            over.AddComponent<BoxCollider>().Size = new(4, 4, 4);
            // With dragMap set, the collider lets the drag through to the map; without it, it
            // blocks the drag like a wall.
            over.AddComponent<BuildMapCollider>().dragMap = cover == "cloud";
        }
        Press(Middle, true);
        PushedInput.Move(Middle + new Vector2(20, -10));
        Pass(0.5f);
        // Ten pixels pan one unit, against the pointer: 20 right and 10 down move the view by (-2,
        // 1).
        AssertNear(pans ? new(-2, -4) : new(0, -5), Position);
    }

    [Fact]
    public void A_map_that_is_smaller_than_the_view_follows_drags_and_moves_and_stays_in_sight()
    {
        control.MapBGCorners = [Child(null, "leftTop", -3, -2), Child(null, "rightBottom", 2, -6)];
        Press(Middle, true);
        PushedInput.Move(Middle + new Vector2(20, -10));
        Pass(0.5f);
        AssertNear(new(-2, -4), Position);
        PushedInput.Move(Middle + new Vector2(300, -10));
        Pass(0.5f);
        // The 300 pixels ask for x = -30, but the right edge of the view stops at the map's right
        // edge, x = 2.
        AssertNear(new(2 - (4.9f * camera.Aspect), -4), Position);
        PushedInput.Move(Middle + new Vector2(280, -10)); // the drag turns back at the rim
        Pass(0.5f);
        // Going back 20 pixels moves the view 2 units at once. The part of the drag beyond the rim
        // is not stored up, or the view would stay stuck there.
        AssertNear(new(4 - (4.9f * camera.Aspect), -4), Position);
        Press(Middle, false);
        Do("camera:MoveToMapPointWithLuaCallback(Vector2.New(1, -3), 0.2, nil)");
        Pass(0.5f);
        AssertNear(new(1, -3), Position);
    }

    [Fact]
    public void A_press_becomes_a_drag_when_the_pointer_leaves_its_place()
    {
        var dragging = new List<bool>();
        Press(Middle, true);
        // Three pixels are not yet a drag and 20 are. Returning to the start does not undo it;
        // only the release does.
        foreach (int x in (int[])[0, 3, 20, 0])
        {
            PushedInput.Move(Middle + new Vector2(x, 0));
            Pass(0.05f);
            dragging.Add(BuildBuildingUtil.GetIsCameraDragging());
        }
        Press(Middle, false);
        Assert.Equal([false, false, true, true, false], [.. dragging, BuildBuildingUtil.GetIsCameraDragging()]);
    }

    [Fact]
    public void A_release_that_the_camera_has_missed_does_not_leave_it_following_the_mouse()
    {
        Press(Middle, true);
        // While the flag is set the camera does not see the release, so it must find out by itself
        // that the button is up.
        map.stopCameraDrag = true;
        Press(Middle, false);
        map.stopCameraDrag = false;
        PushedInput.Move(Middle + new Vector2(50, 0));
        Pass(0.5f);
        AssertNear(new(0, -5), Position);
    }

    [Fact]
    public void A_point_is_scrolled_to_the_margin_and_the_scripts_hear_when_the_view_leaves_the_city()
    {
        control.MyBGCorners = [Child(null, "a", -10, 1), Child(null, "b", -5, -1)];
        Do("camera:SetOnChangeInCorners(log '')");
        map.MoveCameraIntoViewRect(1, -6);
        // The point lies 1 unit below the centre, inside the margin, so no motion starts.
        Assert.False(control.IsTweeningOrMoving);
        Pass(0.1f);

        map.MoveCameraIntoViewRect(1, -12);
        Pass(1);
        // The point ends up 1.75 above the lower edge, which is reckoned at 4.9 below the centre:
        // y = -8.85. The x stays, as 1 is well in view.
        AssertNear(new(0, -12 + 4.9f - 1.75f), Position);
        Assert.Equal("true false", Reports());
    }

    [Theory]
    [InlineData("0.08", 0.08f)]
    [InlineData("fast", 0.05f)]
    [InlineData("NaN", 0.05f)]
    [InlineData("1e99", 0.05f)]
    public void Only_a_finite_number_sets_the_zooming_speed(string text, float speed)
    {
        // Rejected text leaves the speed at 0.05. The last case is a fair number but lies beyond
        // the range of a float.
        Messenger.Broadcast(SceneEventType.CITY_ZOOMING_SPEED, text);
        Assert.Equal(speed, control.zooming_speed);
    }

    /// <summary>The bundle lacks the second of three pieces.</summary>
    [Fact]
    public void Pieces_of_the_background_load_as_they_come_near_and_again_after_a_visit()
    {
        var land = control.loadmap = new GameObject("land").AddComponent<loadmap>();
        land.ChildSprite = new GameObject("piece").AddComponent<SpriteRenderer>().GameObject;
        land.cam = camera;
        land.screenRadio = 1.5f;
        land.assetName = "land";
        land.wNum = 1;
        land.hNum = 3;
        land.mapWidth = 5.12f;
        land.mapHeight = 0;
        land.enterMap();
        // Entering creates no pieces yet; they are marked once DoCheck is set, with no frame in
        // between.
        Assert.Equal(0, land.Transform.ChildCount);

        land.DoCheck = true;
        // The second piece counts as shown although its picture is missing, so a failed load must
        // not hold up the third.
        Assert.Equal([true, true, false], land.maplist.Select(piece => piece.isshow));
        control.MoveToMapPoint(new(5, -5), 0.2f);
        Pass(0.5f);
        AssertNear(new(2 * 10.23f, -5.12f), land.Transform.Find("land_1_3")!.Position);
        Assert.All(land.loadList, Assert.Null);

        land.outmap();
        Assert.All(land.maplist, piece => Assert.Null(piece.renderer!.Sprite));
        land.enterMap();
        // After the visit the sprites are loaded afresh into the same pieces, and the missing one
        // stays empty.
        Assert.Equal(
            ["land_1_1", null, "land_1_3"],
            ChildrenOf(land.Transform).Select(piece => piece.GameObject.GetComponent<SpriteRenderer>()!.Sprite?.Name)
        );
    }

    /// <summary>
    /// Lets a moment pass after the button changes, so that the camera can see this state before
    /// the next input.
    /// </summary>
    static void Press(Vector2 at, bool down)
    {
        PushedInput.Button(at, down);
        Pass(0.05f);
    }
}
