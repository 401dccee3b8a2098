/*
 * Plays mouse and finger gestures against the scene's drag handling, the small map and the hero
 * model. Points count from the screen's centre, and frames are run between events because the
 * components look at input as frames pass. The scene is watched through Recorder, which logs its
 * callbacks, and the small map through the messages it broadcasts. Both logs are emptied when
 * read, so an assertion covers what happened since the last reading, sometimes over several
 * gestures.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class DraggingTests : ElementTest
{
    /// <summary>
    /// The map is larger than the 1280 by 720 screen and can move (1600 - 1280) / 2 = 160 sideways
    /// and (1000 - 720) / 2 = 140 up or down before an edge would come into view. The four corner
    /// objects sit on its edges and move with it.
    /// </summary>
    const string SmallMap = """
        <object name="area" rect="fill 0,0,0,0">
          <Empty4Raycast/>
          <DragSth parentGo="#map" qiziGo="#flag" left_corner="#l" right_corner="#r" up_corner="#t" down_corner="#b"/>
          <object name="map" id="map" rect="c 0,0 1600x1000">
            <object name="l" id="l" rect="l 0,0 0x0"/><object name="r" id="r" rect="r 0,0 0x0"/>
            <object name="t" id="t" rect="t 0,0 0x0"/><object name="b" id="b" rect="b 0,0 0x0"/>
          </object>
          <object name="flag" id="flag" rect="c 0,0 10x10"/>
        </object>
        """;
    /// <summary>
    /// A finished drag announces both of these, whether the map or the flag was moved.
    /// </summary>
    const string Ends = "SetDragingMapStatus false, SetDragingQiziStatus false";

    [Fact]
    public void A_scene_hears_of_touches_beside_the_panels()
    {
        Show<Image>("""<object name="panel" rect="c -400,0 100x100"><Image/></object>""");
        var scene = new GameObject("scene").AddComponent<Recorder>();
        Vector2 panel = new(-400, 0);

        // The limit for a click is kept per axis: 250 across with 140 up still clicks, while 260
        // across alone or 150 down alone does not, though both are shorter ways.
        Drag(default, new(250, 140));
        Assert.Equal(("begin drag click", true), (scene.Heard(), scene.Draging));
        Drag(default, new(260, 0));
        Drag(default, new(0, -150));
        Assert.Equal("begin drag begin drag", scene.Heard());
        Click(default);
        Assert.Equal(("begin click", false), (scene.Heard(), scene.Draging));

        // a drag that ended over a panel leaves nothing behind, so the next click there sounds
        Drag(default, new(9, 9), panel);
        Assert.True(scene.Draging);
        Click(panel);
        Assert.False(scene.Draging);
        Drag(panel, default, new(10, 0));
        // Three gestures are covered here. The calls come from the drag that began on the scene;
        // the click on the panel and the drag that began there add none.
        Assert.Equal("begin drag", scene.Heard());

        // A cancelled touch ends with OnEndDrag and no click, and clears Draging, which a released
        // drag leaves set.
        foreach (var phase in (TouchPhase[])[TouchPhase.Began, TouchPhase.Moved, TouchPhase.Cancelled])
            Finger(0, new(30 * (int)phase, 0), phase);
        Assert.Equal(("begin drag end", false), (scene.Heard(), scene.Draging));

        // a second finger on the scene takes the click away, one on a panel does not
        foreach (var (second, heard) in new[] { (new Vector2(50, 0), "begin"), (panel, "begin click") })
        {
            Finger(0, default, TouchPhase.Began);
            Finger(1, second, TouchPhase.Began);
            Finger(1, second, TouchPhase.Ended);
            Finger(0, default, TouchPhase.Ended);
            Assert.Equal(heard, scene.Heard());
        }

        // On the mouse path a released drag does call OnEndDrag, unlike the releases above.
        scene.ByMouse = true;
        Drag(default, new(500, 0));
        Click(default);
        Assert.Equal("begin drag end begin click", scene.Heard());

        static void Finger(int finger, Vector2 at, TouchPhase phase)
        {
            PushedInput.Finger(finger, ScreenCenter + at, phase);
            Frames();
        }
    }

    [Fact]
    public void A_small_map_keeps_covering_the_screen_and_moves_its_flag_when_zoomed_out()
    {
        var heard = Listen("SmallMap_SetDragingMapStatus", "SmallMap_SetDragingQiziStatus");
        var area = Show<DragSth>(SmallMap);
        var map = area.parentGo.Transform;
        // The map is pulled about 480 to the right but stops at 160; 100 down is within the limit
        // of 140. The next drag runs into the opposite limits, -160 and 140.
        Drag(default, new(20, 0), new(500, -100));
        AssertNear(new(160, -100), map.LocalPosition.AsVector2());
        Drag(default, new(-20, 0), new(-500, 300));
        AssertNear(new(-160, 140), map.LocalPosition.AsVector2());
        Assert.Equal($"SetDragingMapStatus true, {Ends}, SetDragingMapStatus true, {Ends}", heard());

        // At this scale the map is 544 by 340, smaller than the screen, so the drag moves the flag
        // instead.
        map.LocalScale = new(0.34f);
        Drag(default, new(20, 0), new(100, -50));
        AssertNear(new(100 - 17, -50 + 200), area.qiziGo.Transform.LocalPosition.AsVector2());
        Assert.Equal($"SetDragingQiziStatus true, {Ends}", heard());
    }

    [Fact]
    public void A_drag_that_begins_outside_the_outline_moves_nothing_when_it_comes_inside()
    {
        var heard = Listen("SmallMap_SetDragingMapStatus");
        var outline =
            "<PolygonCollider2D><field name='points'><item v='-99,-99'/><item v='99,-99'/><item v='0,99'/></field></PolygonCollider2D>";
        var area = Show<DragSth>(SmallMap.Replace("<Empty4Raycast/>", "<Empty4Raycast/>" + outline));
        // The press at 300 is outside the triangle and the last point is inside it. What counts is
        // where the drag began, so neither the map nor its offset changes. The false messages at
        // the end may still be heard.
        Drag(new(300, 0), new(280, 0), new(10, 0));
        Assert.Equal((Vector3.Zero, Vector3.Zero), (area.parentGo.Transform.LocalPosition, area.offset));
        Assert.DoesNotContain("true", heard());
    }

    [Fact]
    public void Wheel_and_pinch_ask_for_a_scale_within_the_limits()
    {
        var heard = Listen("SmallMap_ScaleChanged");
        var map = Show<DragSth>(SmallMap).parentGo.Transform;
        map.LocalScale = new(0.5f);
        map.LocalPosition = new(30, 0, 0);
        PushedInput.Move(ScreenCenter);
        PushedInput.Scroll(1);
        Frames(2);
        Assert.Equal(("ScaleChanged 0.60 0.60 0.30", 30), (heard(), map.LocalPosition.X));

        // The fingers go down on separate frames, and placing them must not ask for a scale.
        // Closing from 500 to 100 apart then asks for 0.30 and brings the map back to x = 0, where
        // the wheel had left it at 30.
        PushedInput.Finger(0, ScreenCenter, TouchPhase.Began);
        Frames();
        PushedInput.Finger(1, ScreenCenter + new Vector2(500, 0), TouchPhase.Began);
        Frames();
        Assert.Equal("", heard());
        PushedInput.Finger(1, ScreenCenter + new Vector2(100, 0), TouchPhase.Moved);
        Frames();
        Assert.Equal(("ScaleChanged 0.30 0.30 0.30", 0), (heard(), map.LocalPosition.X));
    }

    [Fact]
    public void A_hero_turns_once_for_each_new_motion_of_a_drag_that_began_on_him()
    {
        var hero = Hero();
        Drag(default, new(5, 0));
        Assert.Equal(Quaternion.Identity, hero.Transform.LocalRotation); // no camera draws the hero
        ModelCamera();
        Drag(new(300, 0), new(5, 0));
        // The motions are 5, 5 and 10. A motion equal to the one before does not turn him again,
        // so 15 counts instead of 20 and the angle is 360 - 15 * 10 * 0.02 = 357.
        Drag(default, new(5, 0), new(10, 0), new(20, 0));
        Assert.Equal(360 - (5 + 10) * 10 * Frame, hero.Transform.LocalEulerAngles.Y, 0.01f);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_double_tap_on_a_hero_plays_his_win_once(bool byFinger)
    {
        var animator = Hero().GetComponent<Animator>()!;
        ModelCamera();
        for (int tap = 0; tap < 2; tap++)
        {
            // Still idle in the second round, so one tap is not enough. The taps are 10 frames, or
            // 0.2 s, apart.
            Assert.True(animator.CurrentState().IsName("idle"));
            if (byFinger)
            {
                PushedInput.Finger(0, ScreenCenter, TouchPhase.Began);
                PushedInput.Finger(0, ScreenCenter, TouchPhase.Ended);
            }
            else
            {
                PushedInput.Button(ScreenCenter, true);
                PushedInput.Button(ScreenCenter, false);
            }
            Frames(10);
        }
        // The parameter is already false again while the state plays, so it cannot start the
        // transition a second time.
        Assert.Equal((true, false), (animator.CurrentState().IsName("win"), animator.GetBool("win")));
    }

    static GameObject Hero()
    {
        var hero = new GameObject("heroModel_101");
        var toWin = new AnimatorTransition { To = "win", Conditions = { new("win", ConditionKind.IsTrue) } };
        var layer = new AnimatorLayer { Start = "idle" };
        layer.States.Add(new() { Name = "idle", Transitions = { toWin } });
        layer.States.Add(new() { Name = "win" });
        hero.AddComponent<Animator>().Controller = new() { Parameters = { new("win", ParameterKind.Bool) }, Layers = { layer } };
        hero.AddComponent<InteractionEvent>();
        Frames();
        return hero;
    }

    /// <summary>
    /// Stands 5 in front of the hero and looks along z, so the centre of the screen falls on him,
    /// 0.5 above his origin.
    /// </summary>
    static void ModelCamera() => new GameObject("model camera").AddComponent<Camera>().Transform.Position = new(0, 0.5f, -5);

    sealed class Recorder : CustomDrager
    {
        public bool ByMouse;
        readonly List<string> calls = [];

        public string Heard()
        {
            string all = string.Join(' ', calls);
            calls.Clear();
            return all;
        }

        public override void OnBeginDrag(EventData pos) => calls.Add("begin");

        public override void OnDrag(EventData pos) => calls.Add("drag");

        public override void OnEndDrag(EventData pos) => calls.Add("end");

        public override void OnPointerClick(EventData pos) => calls.Add("click");

        /// <summary>
        /// Chooses which of the base class's two input paths runs; a test sets ByMouse to change
        /// over between gestures.
        /// </summary>
        protected override void OnUpdate()
        {
            if (ByMouse)
                UpdateMouse();
            else
                updateDrag();
        }
    }
}
