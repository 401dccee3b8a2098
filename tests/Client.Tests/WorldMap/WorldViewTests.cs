/*
 * Tests how the world view moves and zooms and what it tells scripts: limits, drags, glides,
 * scripted moves, tilt, clicks, release and fading. Each test starts on cell 30, 24 of nine
 * pieces, and measures movement as the distance of Centre from FirstCentre. Drags mostly go
 * straight to the map's handlers, through BeginDrag, PointerAt and Flick, while World.Step and
 * Pass let time go by; a few tests push real input instead. Many tests let a callback call back
 * into the map, because the view has to keep its state in order when that happens.
 */
using System.Numerics;
using Engine;
using kq.city;
using SLG;
using Xunit;

namespace Client.Tests.WorldMap;

public class WorldViewTests : StrategicMapTest
{
    const float Frame = 1 / 30f;

    /// <summary>The centre of cell 30, 24.</summary>
    static readonly Vector2 FirstCentre = new(6, -27.5f);

    public WorldViewTests()
    {
        // A cell x, y has its centre at x - y, -(x + y + 1) / 2, so 30, 24 lies at 6, -27.5. It is
        // near the middle of the 60 x 48 cells, with room to move in each direction.
        StartNine();
        map.SetCenter(30, 24);
    }

    /// <summary>
    /// A zoom beyond a limit leaves the camera alone. The near limit is reported once, however
    /// often it is hit, and withdrawn after the next zoom that is accepted. With a crossing at -4,
    /// "near" is heard on the way from -11 to -3 and again from -2 to -6, but not for steps on one
    /// side of it.
    /// </summary>
    [Theory]
    [InlineData("-60", "", -11)]
    [InlineData("-0.5 -0.2", "range false true", -11)]
    [InlineData("-0.5 -5", "range false true, zoom -5, range false false", -5)]
    [InlineData("-20", "range true true, zoom -20, range false false", -20)]
    [InlineData("-3 -2 -6 -7", "zoom -3, near true, zoom -2, zoom -6, near false, zoom -7", -7, -4)]
    public void Scripts_hear_of_zooms_their_limits_and_crossings(string zooms, string heard, float cameraZ, int crossing = 0)
    {
        map.slgLineModelTriggerValue = crossing;
        Do(
            "map:SetMapScaleChangeFunc(note 'zoom') map:SetScaleMaxOrMinTriggerFunc(note 'range') map:SetLineModelShowTriggerFunc(note 'near')"
        );
        foreach (string z in zooms.Split(' '))
            Do($"map:SetMapScale({z})");
        Assert.Equal((heard, cameraZ), (Heard(), CameraZ));
    }

    [Fact]
    public void Trees_grow_through_level_1_and_mountains_at_level_4()
    {
        float ScaleAfter(int layer, params float[] zooms)
        {
            Array.ForEach(zooms, map.SetMapScale);
            return MathF.Round(map.layerParent!.GetChild(layer).GetChild(0).LocalScale.X, 2);
        }
        // The entries run in order and each goes on from the zoom of the one before. As a call
        // changes the level by one at most, it takes three calls with -45 to get from level 1 to
        // 4, and four with -5 to get back to 0.
        Assert.Equal(
            [1, 1.6f, 2.6f, 3, 1, 1],
            [
                ScaleAfter(1, -15),
                ScaleAfter(1, -15),
                ScaleAfter(1, -45),
                ScaleAfter(4, -45, -45),
                ScaleAfter(4, -5),
                ScaleAfter(1, -5, -5, -5),
            ]
        );
    }

    [Fact]
    public void The_far_backdrop_stays_under_the_centre()
    {
        map.scaleObjTr = Child(map.root, "backdrop");
        Do("map:SetMapScale(-15) map:SetCenter(35, 20)");
        Assert.Equal(map.PositionOf(35, 20), map.scaleObjTr.LocalPosition);
    }

    /// <summary>A block is 9 cells high.</summary>
    [Theory]
    [InlineData(9, 100, -5, "move 60 0")]
    [InlineData(4, 0, 100, "move 20 32")]
    public void A_centring_beyond_the_bounds_lands_on_their_nearest_cell(int piece, int x, int y, string heard)
    {
        // Piece 9 stands for the whole map. The far bounds are one cell past the last: 3 * 20 = 60
        // for the whole map, and 2 * 16 = 32 for piece 4, whose near column is 20. The second
        // centring changes no cell and is not reported.
        Do($"map:SetMoveCallback(note 'move') map:SetBianJiePos({piece}) map:SetCenter({x}, {y}) map:SetCenter({x}, {y})");
        Assert.Equal(heard, Heard());
    }

    /// <summary>The outline's corners are (0, -0.5), (0, -10.5) and (±10, -5.5).</summary>
    [Theory]
    [InlineData(3, -4, 3, -4)]
    [InlineData(3, 2, 0, -0.5)]
    [InlineData(-12, -4, -10, -5.5)]
    [InlineData(6, -2.5, 3, -2)]
    [InlineData(-6, -8.5, -3, -9)]
    public void The_outline_sets_a_drag_back(float x, float y, float heldX, float heldY)
    {
        var point = new Vector2(x, y);
        // The point is passed by reference and corrected in place. Held points lie on the outline:
        // 3, -2 is on its upper right edge, where y = -0.5 - x / 2. In the cases here x changes
        // exactly when the point was outside, so the expected result is taken from that.
        bool isOut = new CentreBounds(new Cell(0, 0), new Cell(10, 10)).HoldAtOutline(
            ref point,
            new DiamondGrid(2, 1),
            slope: 2,
            setBack: 1
        );
        Assert.Equal((new Vector2(heldX, heldY), x != heldX), (point, isOut));
    }

    [Fact]
    public void The_map_follows_a_pointer_that_never_rests_and_a_drag_is_no_click()
    {
        Do("map:SetClickCallback(note 'click') map.onBeginDragCall = note 'begin' map.onEndDragCall = note 'end'");
        PushedInput.Move(Middle);
        PushedInput.Button(Middle, down: true);
        for (int frame = 0; frame <= 10; frame++)
        {
            PushedInput.Move(Middle + new Vector2(20 * frame, 0));
            World.Step(Frame);
        }
        // At z -11 with a field of view of 30 degrees, 720 pixels show 2 * 11 * tan 15° = 5.9
        // units, so 200 pixels are 1.64. The map may lag behind the pointer but not overtake it.
        Assert.InRange(FirstCentre.X - Centre.X, 1, 1.64);

        PushedInput.Button(Middle + new Vector2(200, 0), down: false);
        Pass(2);
        PushedInput.Click(Middle);
        Pass(0.2f);
        // The release itself is no click. The one that is heard comes from the later click in the
        // middle, where the glide has brought cell 29, 25.
        Assert.Equal("begin, end, click 29 25", Heard());
    }

    [Theory]
    [InlineData(3, Frame, 5)]
    [InlineData(0.5, Frame, 0.18)]
    [InlineData(3, 0, 0)]
    public void A_release_glides_by_how_far_the_pointer_was_ahead(float ahead, float frameTime, float distance)
    {
        BeginDrag();
        // The tiny drag followed by a second of rest lets the view catch up, so that only the jump
        // of the pointer at the release counts. The step before it sets the frame time; a frame of
        // no length must give no glide rather than an endless one.
        map.OnDrag(PointerAt(0.001f));
        Pass(1);
        World.Step(frameTime);
        map.OnEndDrag(PointerAt(ahead));
        Assert.True(map.mapMoveing);
        Pass(1.5f);
        Assert.Equal(distance, FirstCentre.X - Centre.X, 0.02);
        Assert.False(map.mapMoveing);
    }

    [Theory]
    [InlineData("SetCenter(35, 20)")]
    [InlineData("SetCenter(worldX, worldY, false)")]
    [InlineData("SenCenterWithWorldPos(worldX, worldY)")]
    [InlineData("MoveMapToPointWithTween(350020, nil)")]
    public void A_script_that_sends_the_view_elsewhere_ends_the_glide(string order)
    {
        Flick();
        Pass(0.05f);
        // The key 350020 is cell 35, 20, and the world position is computed from the same cell, so
        // the four orders share one target.
        Do("worldX, worldY = map:GridToWorldPos(35, 20) map:" + order);
        Pass(1.5f);
        Assert.Equal(map.PositionOf(35, 20), new Vector3(Centre, 0));
    }

    [Theory]
    [InlineData("SetCenter(35, 20)")]
    [InlineData("MoveMapToPointWithTween(350020, nil)")]
    public void A_view_that_is_sent_elsewhere_under_a_trembling_finger_stays_there_when_the_finger_goes(string order)
    {
        BeginDrag();
        map.OnDrag(PointerAt(3));
        Pass(0.5f);
        Do("map:" + order);
        Pass(0.25f); // a move is almost there
        // The finger moves by only a hundredth of a unit. This must not pull the view back to
        // where the drag would have it, nor may the release start a glide.
        map.OnDrag(PointerAt(3.01f));
        Pass(0.5f);
        map.OnEndDrag(PointerAt(3.01f));
        Pass(1.5f);
        Assert.Equal(0, Vector2.Distance(map.PositionOf(35, 20).AsVector2(), Centre), 0.02);
    }

    [Fact]
    public void A_view_that_the_tile_function_sends_elsewhere_during_a_drag_stays_there()
    {
        map.luaTileIndex = [0];
        // The flag asked limits the script to one centring; without it each tile that the new
        // centre brings in would ask again.
        Do(
            """
            map:ChangeMap("a") -- reads luaTileIndex
            map:SetLuaTileCallback(function() if not asked then asked = true map:SetCenter(45, 20) end end)
            """
        );
        // Dragging 15 units brings in new tiles, whose first report moves the view to 45, 20. The
        // finger's old hold must not draw it back from there.
        BeginDrag();
        map.OnDrag(PointerAt(15));
        Pass(0.5f);
        Assert.Equal(0, Vector2.Distance(map.PositionOf(45, 20).AsVector2(), Centre), 0.02);
    }

    [Theory]
    [InlineData("map:ChangeMap('b')")]
    [InlineData("map:SetCenter(worldX + 0.5, worldY, true)")]
    public void A_finger_keeps_its_hold_through_a_change_of_the_map_and_a_tilt(string order)
    {
        BeginDrag();
        map.OnDrag(PointerAt(3));
        World.Step(Frame);
        // With true as the last argument the shift of 0.5 does not end the drag, unlike a centring
        // on a cell. The finger still determines the place, so the final distance is 3 and the 0.5
        // leaves no trace.
        Do("worldX, worldY = -map.root.LocalPosition.x, -map.root.LocalPosition.y " + order);
        Pass(0.5f);
        map.OnDrag(PointerAt(3.01f));
        Pass(0.5f);
        Assert.Equal(3, FirstCentre.X - Centre.X, 0.02);
    }

    [Fact]
    public void A_drag_that_ends_at_rest_leaves_the_view_within_its_bounds_and_reports_it()
    {
        BeginDrag();
        map.OnDrag(PointerAt(1));
        Pass(0.5f);
        // The bounds are set in the middle of the drag and take hold at its end. Piece 3 ends at
        // column 20, so the view, then near column 29, is set back to cell 20, 25.
        Do("map:SetPositionMoveCallback(note 'moved') map:SetBianJiePos(3)");
        map.OnEndDrag(PointerAt(1));
        Pass(0.5f);
        Assert.Equal(("moved", map.PositionOf(20, 25)), (Heard(), new Vector3(Centre, 0)));
    }

    [Fact]
    public void A_script_that_ends_each_drag_as_it_begins_keeps_the_view_where_it_is()
    {
        // The drag is ended from within its own beginning, so the map must not go on to treat it
        // as running.
        Do("map.onBeginDragCall = function() map:OnEndDrag(Vector3.New(0, 0, 0)) end");
        BeginDrag();
        Pass(1.5f);
        Assert.Equal(FirstCentre, Centre);
    }

    [Fact]
    public void A_script_may_place_the_view_at_the_end_of_a_drag()
    {
        // The script runs while the drag is ending; its centring has to win over the glide that
        // the flick would start.
        Do("map.onEndDragCall = function() map:SetCenter(35, 20) end");
        Flick();
        Pass(1.5f);
        Assert.Equal(map.PositionOf(35, 20), new Vector3(Centre, 0));
    }

    [Fact]
    public void A_script_may_keep_the_glide_on_a_line()
    {
        Flick();
        // SetCenter itself reports a new position, so the flag centring is needed to keep the
        // function from calling itself without end. Called from here, the centring only corrects
        // the height, and the glide still covers its full 5 units.
        Do(
            """
            map:SetPositionMoveCallback(function()
              if not centring then
                centring = true
                map:SetCenter(-map.root.LocalPosition.x, -20, false)
                centring = false
              end
            end)
            """
        );
        Pass(1.5f);
        Assert.Equal(-20, Centre.Y);
        Assert.Equal(5, FirstCentre.X - Centre.X, 0.02);
    }

    [Fact]
    public void A_drag_moves_nothing_off_the_plane_or_once_a_pinch_has_taken_over()
    {
        Do("map.onEndDragCall = note 'end'");
        BeginDrag();
        // The plane ends 200 units from the middle, so this pointer hits nothing. The view stays,
        // yet the end of the drag is still reported.
        map.OnDrag(PointerAt(300));
        map.OnEndDrag(PointerAt(300));
        Pass(1);
        Assert.Equal((FirstCentre, "end"), (Centre, Heard()));

        BeginDrag();
        PushedInput.Finger(0, Middle, TouchPhase.Began);
        PushedInput.Finger(1, Middle + new Vector2(100, 0), TouchPhase.Began);
        World.Step(Frame);
        // The fingers move from 100 to 300 pixels apart, which brings the camera from -11 to -9.
        // The drag that began before has then lost its hold: it neither moves the view nor reports
        // its end.
        PushedInput.Finger(1, Middle + new Vector2(300, 0), TouchPhase.Moved);
        World.Step(Frame);
        map.OnDrag(PointerAt(2));
        map.OnEndDrag(PointerAt(2));
        Pass(1);
        Assert.Equal((FirstCentre, "", -9f), (Centre, Heard(), MathF.Round(CameraZ, 2)));
    }

    [Fact]
    public void A_long_scripted_move_animates_its_beginning_and_its_function_may_start_the_next()
    {
        Do("map:MoveMapToPointWithTween(450009, function() note('there')() map:MoveMapToPointWithTween(440010, note 'back') end)");
        Pass(0.15f);
        // The way to cell 45, 9 is 30 units long, but at half time only 5 are done; the animation
        // covers the beginning and the remainder is jumped at the end. The function then starts
        // the move to 44, 10, which is 28 units from the start.
        Assert.Equal(FirstCentre.X + 5, Centre.X, 0.01);
        Pass(0.15f);
        Assert.Equal((FirstCentre.X + 30, "there"), (Centre.X, Heard()));
        Pass(0.3f);
        Assert.Equal((FirstCentre.X + 28, "back"), (Centre.X, Heard()));
    }

    [Theory]
    [InlineData(33, 21)] // reached by the last animated step
    [InlineData(45, 9)] // reached by the jump
    public void A_move_that_the_move_function_starts_at_the_end_of_another_is_reported_at_its_own_end(int x, int y)
    {
        // With 0.01 seconds the first move ends within a frame. Its last step calls the move
        // function, which starts another move before the first has reported its end. The first
        // function must then stay silent, and "back" must wait for the full 0.3 seconds. Removing
        // the move callback keeps it from running again.
        Do(
            $"""
            map.mapMoveTime = 0.01
            map:SetMoveCallback(function(x)
              if x ~= {x} then return end
              map:SetMoveCallback(nil)
              map.mapMoveTime = 0.3
              map:MoveMapToPointWithTween(290025, note "back")
            end)
            map:MoveMapToPointWithTween(map:PosToKey({x}, {y}), note "there")
            """
        );
        Pass(0.15f);
        Assert.Equal("", Heard());
        Pass(0.3f);
        Assert.Equal((FirstCentre.X - 2, "back"), (Centre.X, Heard()));
    }

    [Fact]
    public void The_tilt_opens_after_three_seconds_on_a_device_with_a_gyroscope_unless_it_is_closed_before()
    {
        bool IsOpenAfter(string script, float seconds)
        {
            Do(script);
            Pass(seconds);
            return map.open;
        }

        // No tilt has been pushed yet, so there is no gyroscope and Open has no effect. The later
        // calls build on each other: 2.8 and 0.4 seconds together pass the three seconds.
        Assert.False(IsOpenAfter("map:Open()", 4));
        var gravity = new Vector3(0.1f, 0.2f, -1);
        PushedInput.Tilt(gravity);
        Assert.False(IsOpenAfter("map:Open() map:Close()", 4));
        Assert.False(IsOpenAfter("map:Open()", 2.8f));
        Assert.True(IsOpenAfter("", 0.4f));
        // The gravity at the moment of opening becomes the zero point, so a device held at a slant
        // does not shift the view.
        Assert.Equal((gravity, FirstCentre), (map.offSet, Centre));
        Assert.False(IsOpenAfter("map:Release()", Frame));
    }

    /// <summary>
    /// Moves and zooms are replaced separately: a new move leaves the zoom running. A move or zoom
    /// to where the view already is calls its function and still cancels the earlier one. A drag
    /// stops the move only, and Release stops both.
    /// </summary>
    [Theory]
    [InlineData("map:MoveMapToPointWithTween(310024, note 'second')", "zoomed, second")]
    [InlineData("map:MoveMapToPointWithTween(300024, note 'here') map:ScaleMapWithTween(-11, note 'as it is')", "here, as it is")]
    [InlineData("map:Release()", "")]
    [InlineData("drag", "zoomed")]
    public void A_scripted_move_or_zoom_that_is_cut_short_never_calls_its_function(string interruption, string heard)
    {
        Do("map:ScaleMapWithTween(-5, note 'zoomed') map:MoveMapToPointWithTween(450009, note 'first')");
        if (interruption == "drag")
            BeginDrag();
        else
            Do(interruption);
        Pass(1);
        Assert.Equal(heard, Heard());
        // Cell 31, 24 is one unit to the right, the furthest that any of the interruptions leads.
        Assert.InRange(Centre.X, FirstCentre.X, FirstCentre.X + 1);
    }

    [Fact]
    public void A_click_goes_to_the_object_under_it_or_selects_a_cell_of_the_map()
    {
        map.select = Child(map.root, "select");
        Do(
            "map:SetClickCallback(note 'cell') map:SetTitleConfig(nil, function(_, _, _, title) title.OnGameObjectClick = function() note('object')() end end)"
        );
        Do("map:AddObjLayer(1, 'things,0,0,0,0,prefab/Title') map:AddObj(1, 1, 310023, nil)");
        // The object on cell 31, 23 lies at 8, -27.5, two units right of the centre. It needs a
        // collider and the event layer to be hit by a click.
        var thing = GameObject.Find("Title(Clone)")!;
        thing.Layer = Layers.SlgEvent;
        thing.AddComponent<BoxCollider>();
        // Creating the title has already been heard as "awake", which is discarded here.
        Heard();

        map.OnPointerClick(PointerAt(2));
        // This point is still on the plane but belongs to no cell of the map, so nothing is heard.
        map.OnPointerClick(PointerAt(60));
        map.OnPointerClick(PointerAt(-2));
        Assert.Equal(("object, cell 29 25", new Vector3(4, -27.5f, 0)), (Heard(), map.select.LocalPosition));
    }

    [Fact]
    public void A_failing_script_does_not_stop_a_centring_and_a_released_view_hears_and_tells_nothing()
    {
        ExpectError("broken");
        Do("map:SetMoveCallback(function() error('broken') end) map:SetPositionMoveCallback(note 'moved') map:SetCenter(31, 24)");
        Messenger.Broadcast(UIEventType.HIDE_CUR_SCEEN);
        // The position callback comes after the failing move callback and is still reached. Hiding
        // the scene sets the camera's mask to 0, and showing it again brings back -1.
        Assert.Equal(("moved", 0), (Heard(), map.sCamera.CullingMask));
        Messenger.Broadcast(UIEventType.SHOW_CUR_SCEEN);

        // After Release the mask stays at -1 although the scene is hidden, which shows that the
        // view no longer listens. The field instance still holds the map, while GetIns returns
        // nil.
        Do("map:Release() map:SetCenter(32, 24)");
        Messenger.Broadcast(UIEventType.HIDE_CUR_SCEEN);
        Assert.Equal(
            ("", -1, "true nil"),
            (Heard(), map.sCamera.CullingMask, Do("return MapManager.instance == map, MapManager.GetIns()"))
        );
    }

    [Fact]
    public void A_fade_in_ends_the_effect_unless_the_scene_fades_out_again()
    {
        map.camEffect = map.sCamera.GameObject.AddComponent<CameraEffectBase_SG>();
        Messenger.Broadcast(UIEventType.SHOW_CUR_SCEEN_EFFECT, 0.5f);
        Pass(1);
        Assert.False(map.camEffect.run);
        // The second fade-in is overtaken by a fade-out before its half second is over, so its end
        // must not switch the effect off.
        Messenger.Broadcast(UIEventType.SHOW_CUR_SCEEN_EFFECT, 0.5f);
        Messenger.Broadcast(UIEventType.HIDE_CUR_SCEEN_EFFECT, 0.5f);
        Pass(1);
        Assert.True(map.camEffect.run);
    }

    [Fact]
    public void A_map_picture_finds_the_pointer_under_what_covers_it_and_knows_its_outline()
    {
        var camera = GameObject.Find("CameraUI")!.GetComponent<Camera>()!;
        camera.Orthographic = true;
        // Half the screen height as orthographic size makes one unit one pixel. The pointer at 30,
        // 5 from the middle is thus at 20, 5 within the picture, which stands at x 10 and, at z
        // 20, behind the map's plane.
        camera.OrthographicSize = Middle.Y;
        camera.Transform.Position = new Vector3(0, 0, -50);
        var picture = new GameObject("picture");
        picture.Transform.Position = new Vector3(10, 0, 20);
        picture.AddComponent<BoxCollider>().Size = new Vector3(100, 100, 1);
        picture.AddComponent<SlgMapPos>();
        PushedInput.Move(Middle + new Vector2(30, 5));
        World.Step(Frame);

        Do("pos = GameObject.Find('picture'):GetComponent(SlgMapPos)");
        Assert.Equal(
            "20 5 true",
            Do("local p = pos:GetPosInMap() return math.floor(p.x + 0.5), math.floor(p.y + 0.5), pos:IsLocationValid(0, 0)")
        );
        // Without an outline any location was valid. The screen point 660, 370 is 10, 10 within
        // the picture and inside the triangle, as 10 + 10 is below 50; 690, 400 is 40, 40 and
        // outside.
        picture.AddComponent<PolygonCollider2D>().Points = [new(0, 0), new(50, 0), new(0, 50)];
        Assert.Equal("true false", Do("return pos:IsLocationValid(Vector2.New(660, 370)), pos:IsLocationValid(Vector2.New(690, 400))"));
    }

    /// <summary>Returns the screen position that lies so many map units right of the screen's middle.</summary>
    Vector3 PointerAt(float right) => map.sCamera.WorldToScreen(new Vector3(right, 0, 0));

    /// <summary>Lets the map go on its way; it glides on for 5 units to the left.</summary>
    void Flick()
    {
        // The small drag and the frame after it set the drag going, and the release 3 units ahead
        // of the view then gives the speed for the glide.
        BeginDrag();
        map.OnDrag(PointerAt(0.001f));
        World.Step(Frame);
        map.OnEndDrag(PointerAt(3));
    }

    /// <summary>The mouse is elsewhere, as for a second finger.</summary>
    void BeginDrag() => map.OnBeginDrag(PointerAt(0));
}
