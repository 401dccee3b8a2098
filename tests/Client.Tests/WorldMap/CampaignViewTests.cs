/*
 * Checks how the view of a campaign map scrolls, zooms, glides and reports its edges, and how the
 * figure on it walks, under perspective and orthographic cameras. The constructor opens the map of
 * describe(), and xUnit makes a new instance for each case, so each starts from a freshly built
 * scene. Tests push input or script calls, let frames pass, and compare positions, messages or the
 * names noted by callbacks. Inertia, glides and walks need those frames to go on.
 */
using System.Numerics;
using Engine;
using Xunit;

namespace Client.Tests.WorldMap;

public class CampaignViewTests : CampaignMapTest
{
    public CampaignViewTests() => Do("open()");

    /// <summary>
    /// This is in map units and changes with the zoom, so an expected rim such as 2000 - HalfView.Y
    /// has to be worked out after zooming.
    /// </summary>
    Vector2 HalfView => new Vector2(view.ViewWidth, view.ViewHeight) / 2;

    /// <summary>
    /// The standing and the walking figure are separate objects, so this searches anew at each read
    /// instead of keeping one.
    /// </summary>
    Transform Figure => map.RpgRoot!.GetComponentInChildren<F2Animation>()!.Transform;

    void LoadFigure()
    {
        Do("map:LoadRole('hero', 1) map:LoadRole('hero', 1) map:LoadIdleRole('hero', 1)");
        StepUntil(() => map.RpgRoot!.Transform.ChildCount > 0);
    }

    /// <summary>
    /// The pinch is centred 100 pixels right of the middle: from 100 to 200 the fingers go from 50
    /// and 150 to 0 and 200. They lift where they last were, so lifting adds no zoom.
    /// </summary>
    static void Pinch(float from, float to)
    {
        foreach (var (apart, phase) in new[] { (from, TouchPhase.Began), (to, TouchPhase.Moved), (to, TouchPhase.Ended) })
        {
            PushedInput.Finger(0, Middle + new Vector2(100 - apart / 2, 0), phase);
            PushedInput.Finger(1, Middle + new Vector2(100 + apart / 2, 0), phase);
            Pass(0.1f); // the input handles only one press or release a frame
        }
    }

    [Fact]
    public void The_small_map_moves_the_view_up_to_the_rim_and_hears_where_it_is()
    {
        (Vector2 Centre, Vector2 Size) told = default;
        Messenger.AddListener<Vector2, float, float>("SMALL_MAP_MOVE", (at, w, h) => told = (at, new(w, h)));
        Drag(new Vector2(30, 0), 4); // the inertia of this drag must not move the view after the jump
        Messenger.Broadcast("SMALL_MAP_TO_MOVE_MAP", new Vector2(50, 900));
        Pass(0.5f);
        // Small x 50 becomes 500, while y 900 would be 18000 and is held where the upper border of
        // the view meets the rim at 2000.
        Near(new Vector2(500, 2000 - HalfView.Y), Centre);
        Near(Centre * new Vector2(0.1f, 0.05f), told.Centre);
        Near(HalfView * new Vector2(0.2f, 0.1f), told.Size);
        Assert.Equal(2000, view.Content!.InverseTransformPoint(camera.ViewportToWorld(new Vector3(0.5f, 1, 950))).Y, 0.5f);
    }

    [Fact]
    public void Zooming_keeps_to_its_range_and_a_view_larger_than_the_map_can_zoom_in()
    {
        Do("map:SetScrollRatioRange(0.2, 1)");
        Pinch(100, 200);
        Assert.Equal(-850, Depth);
        // A spread of 500 pixels would bring the camera from -850 to -350, but the range ends at
        // -510.
        Pinch(100, 600);
        Assert.Equal(-510, Depth);
        PushedInput.Move(Middle);
        PushedInput.Scroll(-2);
        Pass(0.05f);
        Assert.Equal(-550, Depth);

        Do("map:SetMapSize(400, 400)");
        Pinch(200, 100);
        Assert.Equal(-550, Depth);
        Pinch(100, 120);
        Assert.Equal(-530, Depth);
    }

    [Theory]
    [InlineData(false, "left")]
    [InlineData(true, "")]
    public void A_map_that_is_smaller_than_the_view_stays_in_the_middle_of_a_drag(bool isOrthographic, string edge)
    {
        camera.Orthographic = isOrthographic;
        camera.OrthographicSize = Screen.Height / 2f;
        view.View.SizeDelta = isOrthographic ? new Vector2(800, 600) : Vector2.Zero;
        Do("map:SetMapSize(400, 400) map:SetDirDargEndFunc(note 'top', note 'bottom', note 'left', note 'right')");
        Do("map:SetDirDragEndSpeed(30)");
        List<Vector2> centres = [];
        Messenger.AddListener<Vector2, float, float>("SMALL_MAP_MOVE", (_, _, _) => centres.Add(Centre));
        Drag(new Vector2(12, 0), 25);
        Assert.Equal([Vector2.Zero], centres.Distinct());
        Assert.Equal(edge, Heard());
    }

    [Fact]
    public void A_drag_carries_the_map_further_the_further_away_the_camera_is()
    {
        Do("map:SetScrollRatioRange(0.2, 1)");
        Assert.Equal(0.8f / 0.3f, DraggedAt(1) / DraggedAt(0.2f), 0.01f);

        float DraggedAt(float zoomRatio)
        {
            map.SetScrollInitDepth(zoomRatio);
            CentreOn(0, 0);
            Drag(new Vector2(30, 0), 4);
            Pass(2);
            return Centre.X;
        }
    }

    [Theory]
    [InlineData(0.008f)]
    [InlineData(0.033f)]
    [InlineData(0.2f)]
    public void A_drag_carries_the_map_equally_far_at_every_frame_rate(float frame)
    {
        view.minRadio = view.maxRadio = 0.3f;
        PushedInput.Button(Middle, true);
        Pass(frame, frame);
        PushedInput.Move(Middle + new Vector2(50, 0));
        Pass(frame, frame);
        PushedInput.Move(Middle + new Vector2(150, 0));
        // The pointer is held for 2 s so the map can settle, and no frame runs between the release
        // and the check, so the result holds no inertia from letting go.
        Pass(2, frame);
        PushedInput.Button(Middle + new Vector2(150, 0), false);
        Assert.Equal(-105, Centre.X, 2f);
    }

    [Fact]
    public void The_finger_that_is_left_of_a_pinch_drags_the_map()
    {
        PushedInput.Finger(0, Middle, TouchPhase.Began);
        PushedInput.Finger(1, Middle + new Vector2(200, 0), TouchPhase.Began);
        Pass(0.1f);
        for (int step = 1; step <= 10; step++)
        {
            if (step == 3)
                PushedInput.Finger(1, Middle + new Vector2(200, 0), TouchPhase.Ended);
            PushedInput.Finger(0, Middle + new Vector2(0, 20 * step), TouchPhase.Moved);
            Pass(0.1f);
        }
        Assert.True(Centre.Y < -30);
    }

    [Fact]
    public void A_zoom_at_the_rim_keeps_the_view_inside_and_a_point_without_numbers_moves_nothing()
    {
        map.SetScrollInitDepth(0);
        CentreOn(0, 9000);
        // Zooming out enlarges the view at the rim, so its centre has to come down to keep the
        // border at 2000.
        map.SetScrollInitDepth(1);
        Near(new Vector2(0, 2000 - HalfView.Y), Centre);
        Do("map:toPos(Vector3.New(0 / 0, 0, 0)) map:TweenToPos(Vector3.New(0, 0 / 0, 0), nil)");
        Pass(0.2f);
        Near(new Vector2(0, 2000 - HalfView.Y), Centre);
    }

    [Fact]
    public void Clearing_the_map_ends_its_momentum()
    {
        Drag(new Vector2(30, 0), 4);
        Do("map:ClearUI()");
        Pass(0.5f);
        Near(Vector2.Zero, Centre);
    }

    [Theory]
    [InlineData(0, 1, "top")]
    [InlineData(0, -1, "bottom")]
    [InlineData(-1, 0, "left")]
    [InlineData(1, 0, "right")]
    public void A_long_pull_against_an_edge_is_reported_once_and_inertia_never(int x, int y, string edge)
    {
        Do("map:SetDirDargEndFunc(note 'top', note 'bottom', note 'left', note 'right') map:SetDirDragEndSpeed(30)");
        CentreOn(x * 9000, y * 9000);
        // Pulling 45 pixels and then gliding for 3 s must report nothing; the 320 pixels below
        // must report once, as a second report would read "top, top".
        Drag(new Vector2(x, y) * -15, 3);
        Pass(3);
        Assert.Equal(("", false), (Heard(), view.isFistDragEdge));
        Drag(new Vector2(x, y) * -8, 40);
        Assert.Equal(edge, Heard());
    }

    [Fact]
    public void An_orthographic_view_scales_around_the_pinch_scrolls_by_the_wheel_and_reports_no_edges()
    {
        camera.Orthographic = true;
        camera.OrthographicSize = Screen.Height / 2f;
        Do(
            "map:SetMapSize(1000, 1000) map:SetDirDargEndFunc(note 'top', note 'bottom', note 'left', note 'right') map:SetDirDragEndSpeed(1)"
        );
        var pinched = GameObject.NewElement("point", view.Content).Transform;
        pinched.LocalPosition = new Vector3(100, 0, 0);
        // The pinched point lies at x = 100 both on the map and from the middle of the screen, and
        // must stay there while the scale goes from 1 to 1.1.
        Pinch(100, 190);
        Assert.Equal(1.1f, view.Content!.LocalScale.X, 0.001f);
        Near(new Vector2(100, 0), pinched.Position.AsVector2());

        // points of the map are still counted from its middle
        (Vector2 Tap, Vector2 View) told = default;
        Messenger.AddListener<float, float>("BIG_MAP_RPG_ROLE_MOVE", (x, y) => told.Tap = new(x, y));
        Messenger.AddListener<Vector2, float, float>("SMALL_MAP_MOVE", (at, _, _) => told.View = at);
        PushedInput.Click(Middle + new Vector2(100, 0));
        Pass(0.2f);
        Near(new Vector2(100, 0), told.Tap);
        Messenger.Broadcast("SMALL_MAP_TO_MOVE_MAP", new Vector2(30, 0));
        Near(new Vector2(30, 0), told.View);
        Assert.Equal(30 * 1000 / 600f, view.Content.InverseTransformPoint(Vector3.Zero).X, 0.1f);
        CentreOn(0, 0);
        Pinch(600, 20);
        Assert.Equal(1.1f, view.Content.LocalScale.X, 0.001f);

        PushedInput.Move(Middle);
        PushedInput.Scroll(-1);
        Pass(0.05f);
        Assert.Equal(-40, Centre.Y, 0.5f);
        // The pull of 900 pixels ends at the lower rim: half of 1000 times 1.1 is 550. No edge is
        // noted, even with the limit of 1.
        Drag(new Vector2(0, 30), 30);
        Assert.Equal(("", -550), (Heard(), (int)MathF.Round(Centre.Y)));
    }

    [Fact]
    public void A_glide_holds_drags_until_it_ends_or_is_killed_and_a_replaced_one_tells_nobody()
    {
        Do("map:SetTweenCompletCallback(note 'any') map:TweenToPos(Vector3.New(0, 900, 0), note 'first')");
        Do("map:TweenToPos(Vector3.New(500, 0, 0), note 'second')");
        // The drag takes 10 frames, or 0.5 s, so the second glide is half way at 250, and y has
        // not moved.
        Drag(new Vector2(0, 30), 8);
        Near(new Vector2(250, 0), Centre);
        Pass(0.6f);
        Near(new Vector2(500, 0), Centre);
        // The shared callback comes before the glide's own, and the replaced glide calls neither.
        Assert.Equal("any, second", Heard());

        Do("map:TweenToPos(Vector3.New(900, 0, 0), note 'third')");
        view.StopPosTweener(null);
        Drag(new Vector2(0, 30), 8);
        Assert.True(Centre.Y < -50);
        Assert.Equal("", Heard());
    }

    [Fact]
    public void The_camera_flies_in_from_the_middle_and_the_map_hides_with_its_scene()
    {
        Do("map:TweenToPosFromCenter(Vector3.New(700, 300, 0), 80, 1, 0.5, note 'there')");
        Pass(0.4f);
        // After 0.4 s the flight is still waiting: the map is at its target already, and the
        // camera is set off by (-700, -300) so that it looks at the middle of the map.
        Assert.Equal((new Vector3(-700, -300, -950), 80), (camera.Transform.LocalPosition, camera.FieldOfView));
        PushedInput.Move(Middle);
        PushedInput.Scroll(-2);
        Pass(1.3f);
        Assert.Equal((new Vector3(0, 0, -990), 60, "there"), (camera.Transform.LocalPosition, camera.FieldOfView, Heard()));

        Messenger.Broadcast(UIEventType.HIDE_CUR_SCEEN);
        Assert.Equal(0, camera.CullingMask);
        Messenger.Broadcast(UIEventType.SHOW_CUR_SCEEN);
        Assert.Equal(-1, camera.CullingMask);
    }

    /// <summary>
    /// Numbers run anticlockwise from 1 for up. The four straight directions own 15 degrees to
    /// either side, the diagonals the wider rest: 90 degrees gives (1, 0) and so 7.
    /// </summary>
    [Theory]
    [InlineData(0, 15, 1)]
    [InlineData(16, 74, 8)]
    [InlineData(75, 105, 7)]
    [InlineData(106, 164, 6)]
    [InlineData(165, 195, 5)]
    [InlineData(196, 254, 4)]
    [InlineData(255, 285, 3)]
    [InlineData(286, 344, 2)]
    public void Degrees_clockwise_from_up_pick_the_direction(int first, int last, int direction) =>
        Assert.All(
            [float.DegreesToRadians(first), float.DegreesToRadians(last)],
            turn => Assert.Equal(direction, MapWalker.Direction(Vector2.Zero, new Vector2(MathF.Sin(turn), MathF.Cos(turn))))
        );

    [Fact]
    public void The_figure_appears_at_its_target_walks_at_the_maps_speed_and_enters_from_the_border()
    {
        // An order given before the figure has loaded is kept as a place: the figure appears at 50
        // without walking, and "early" is not called.
        Do("map:WalkRoleToPosByLua(50, 0, true, note 'early')");
        LoadFigure();
        Assert.Equal((2, new Vector3(50, 0, 0), 2), (map.RpgRoot!.Transform.ChildCount, Figure.LocalPosition, Figure.LocalScale.X));
        var standing = Figure;

        Do("map:WalkRoleToPosByLua(250, 0, true, note 'arrived')");
        // At the map's speed of 100 the 200 units take 2 s, so after 1 s the figure is at 150.
        Pass(1);
        Assert.NotSame(standing, Figure);
        Near(new Vector2(150, 0), Figure.LocalPosition.AsVector2());
        Assert.True(Figure.Forward.Z < 0, "the clips face left, so a walk to the right is mirrored");
        Pass(1.1f);
        Assert.Equal((standing, "arrived"), (Figure, Heard()));

        // The walk back would take 2.5 s, so waiting 3 s shows that the placing ended it for good.
        Do("map:WalkRoleToPosByLua(0, 0, true, note 'replaced') map:WalkRoleToPosByLua(0, 1900, false, note 'placed')");
        Pass(3);
        Assert.Equal((new Vector3(0, 1900, 0), "placed"), (Figure.LocalPosition, Heard()));
        Do("map:WalkRoleToPosByLua(0, 1900, true, note 'here')");
        Assert.Equal(new Vector3(0, 1900, 0), Figure.LocalPosition);
        Pass(0.1f);
        Assert.Equal("here", Heard());
        Do("map:WalkRoleToPos(2, 1901)");
        Assert.Equal(new Vector3(0, 1900, 0), Figure.LocalPosition); // the way from the border would be longer
        // The figure is far above the view, so it starts at the upper border instead of walking
        // 1900 units.
        Do("map:WalkRoleToPosByLua(0, 1900, false, nil) map:WalkRoleToPos(0, 0)");
        Near(new Vector2(0, HalfView.Y), Figure.LocalPosition.AsVector2());
    }

    [Fact]
    public void Under_an_orthographic_camera_too_only_a_figure_out_of_sight_enters_from_the_border()
    {
        camera.Orthographic = true;
        camera.OrthographicSize = Screen.Height / 2f;
        // At scale 2 the screen shows a quarter of its width in map units to each side, and a
        // position of 400 puts map x = 200 in the middle.
        view.Content!.LocalScale = new Vector3(2, 2, 1);
        CentreOn(400, 0);
        LoadFigure();
        Do("map:WalkRoleToPosByLua(350, 100, false, nil) map:WalkRoleToPos(200, 100)");
        Near(new Vector2(350, 100), Figure.LocalPosition.AsVector2());
        Do("map:WalkRoleToPosByLua(-2000, 0, false, nil) map:WalkRoleToPos(200, 0)");
        Near(new Vector2(200 - Screen.Width / 4, 0), Figure.LocalPosition.AsVector2());
    }

    [Fact]
    public void A_map_in_a_panel_leaves_the_interface_visible_and_its_camera_in_place()
    {
        GameObjectUtil.uiCamera = camera;
        Messenger.Broadcast(UIEventType.HIDE_CUR_SCEEN);
        // The map's camera is also the interface's here, so neither hiding, zooming nor clearing
        // may change it.
        Do("map:SetScrollInitDepth(0) map:ClearUI()");
        Assert.Equal((true, -950f), (camera.CullingMask != 0, Depth));
    }

    [Fact]
    public void A_model_that_arrives_after_the_map_has_closed_is_not_left_in_the_scene()
    {
        Do("map:LoadIdleRole('hero', 1) GameObject.Destroy(map.GameObject)");
        GameObject? next = null;
        // Loading the same model again tells when the first request should have been answered. The
        // new copy is switched off so that Find can only meet one left behind.
        ModelManager.GetInst().LoadModel("slg/hero", 0, (model, _) => next = (GameObject)model!);
        StepUntil(() => next != null);
        string name = next!.Name;
        next.SetActive(false);
        Assert.Null(GameObject.Find(name));
    }

    /// <summary>
    /// A press counts as a tap by time and by way: 0.25 s and 40 pixels pass, 0.35 s or 80 pixels
    /// do not.
    /// </summary>
    [Theory]
    [InlineData(0, 4, true)]
    [InlineData(0, 6, false)]
    [InlineData(20, 2, true)]
    [InlineData(20, 4, false)]
    public void Short_presses_and_shorter_swipes_send_the_figure_to_the_point_under_the_pointer(int pixels, int frames, bool walks)
    {
        CentreOn(300, 200);
        // Without sideways scrolling the map stays at 300 during the swipe, so the expected point
        // is just the pixels converted to map units.
        view.Horizontal = false;
        Vector2? order = null;
        Messenger.AddListener<float, float>("BIG_MAP_RPG_ROLE_MOVE", (x, y) => order = new(x, y));
        Drag(new Vector2(pixels, 0), frames);
        Assert.Equal(walks, order != null);
        if (order is { } point)
            Near(new Vector2(300 + pixels * frames * view.ViewWidth / Screen.Width, 200), point);
    }
}
