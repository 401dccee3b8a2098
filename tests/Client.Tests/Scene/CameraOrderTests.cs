/*
 * Gives the camera orders that overlap in time and checks where it comes to rest and which end
 * functions have run. Four things can be under way at once: a tween of the camera, an animator
 * clip, a close-up and a move of the camera's root, besides zooms and shakes. Most tests fix one
 * rule for a pair of orders. The last one sends random bursts and compares the camera with Model,
 * which is told of an order just before the script runs it. End functions are Lua closures from
 * heard, which count their calls by id.
 */
using System.Numerics;
using Engine;
using kq.model;
using Xunit;

namespace Client.Tests.Scene;

/// <summary>Orders of scripts and of the host's own scenes to one camera, each given while others are still on their way.</summary>
public sealed class CameraOrderTests : SceneTest
{
    /// <summary>A flight from 1, 2, 3 to 7, 8, 9 that looks down at its end, and one that also zooms in.</summary>
    const string Clips = """
        clip fly 1.6
        pos : 0 1,2,3 | 1.6 7,8,9
        rot : 0 0,0,0 | 1.6 60,0,0
        clip zoom 1.6
        pos : 0 1,2,3 | 1.6 7,8,9
        float : Camera.FieldOfView: 0 60 | 1.6 20
        """;

    /// <summary>
    /// Both clips end here; the value has to follow the last pos keys in Clips.
    /// </summary>
    static readonly Vector3 flown = new(7, 8, 9);

    readonly CameraCtrl ctrl;

    public CameraOrderTests()
    {
        StartServices(ui =>
            ui.Add(
                    "flights.vaskel",
                    [],
                    bundle => bundle.Add("fly", "animator", Graph("fly")).Add("zoom", "animator", Graph("zoom")).Add("fly", "motion", Clips)
                )
                // ends short of the goal, which the moves reach all the same
                .Add(
                    "curve/curves.vaskel",
                    [],
                    bundle => bundle.Add("CameraRootScaleUp", "curve", "0 0\n1 0.9").Add("CameraScaleUp", "curve", "0 0\n1 1")
                )
        );
        var camera = new GameObject("camera");
        camera.Transform.SetParent(new GameObject("root").Transform, false);
        camera.AddComponent<Camera>().IsMain = true;
        camera.AddComponent<Animator>();
        camera.AddComponent<CameraEffect>();
        ctrl = camera.AddComponent<CameraCtrl>();
        new GameObject("timers").AddComponent<Timer2Runner>();
        Pass(0.05f);
        // heard makes an end function that counts its runs under an id, and an id that has not run
        // has no entry, so it is read with "or 0". flight builds a tween of 1.5 seconds that
        // reports to such a function.
        Do(
            """
            calls = {}
            camera = EffectUtil.GetCtrl()
            function heard(id) return function() calls[id] = (calls[id] or 0) + 1 end end
            function flight(x, y, z, id) return Tween.MoveLocal(camera.Trans, Vector3.New(x, y, z), 1.5):OnComplete(heard(id)) end
            """
        );
    }

    [Fact]
    public void Each_skill_gets_its_close_up()
    {
        // The second round shows that the first has left nothing behind that would block or shift
        // another close-up.
        for (int skill = 0; skill < 2; skill++)
        {
            var place = ctrl.Trans.LocalPosition;
            ctrl.skillCameraBig(default);
            Pass(0.5f);
            Assert.NotEqual(place, ctrl.Trans.LocalPosition);
            Pass(2);
            Assert.Equal(place, ctrl.Trans.LocalPosition);
        }
    }

    [Theory]
    [InlineData("fly", 0.05f)]
    [InlineData("zoom", 0.05f)]
    [InlineData("zoom", 0.3f)]
    public void A_clip_leaves_the_camera_where_it_ends(string clip, float frame)
    {
        // ResetCamera sets the values that a clip without such a track must keep: fly has no view
        // track, so 50 stays, and zoom has no rotation, so the 10 degrees stay.
        Do($"EffectUtil.ResetCamera(1, 2, 3, 10, 0, 50, 1) camera:SetAnim('flights', '{clip}', heard(1))");
        // Frames of 0.3 seconds step over the end of the clip at 1.6, from 1.5 to 1.8; the camera
        // must still reach the last key.
        Pass(3, frame);
        Assert.Equal("1", Do("return calls[1]"));
        Assert.Equal(flown, ctrl.Trans.LocalPosition);
        Assert.Equal(clip == "zoom" ? 20 : 50, CameraCtrl.main!.FieldOfView, 0.01);
        Assert.Equal(clip == "zoom" ? 10 : 60, ctrl.Trans.LocalEulerAngles.X, 0.01);
    }

    [Fact]
    public void Whoever_taps_on_in_a_cinematic_ends_it_with_all_its_functions()
    {
        // Each end function starts the next move: clip, tween, close-up, then a clip that starts
        // itself again without end.
        Do(
            """
            local function again() heard("again")() camera:SetAnim("flights", "fly", again) end
            local function third() heard(3)() again() end
            local function second() heard(2)() camera:ScaleUpCamera(Vector3.New(9, 9, 9), 1, third) end
            camera:SetAnim("flights", "fly", function() heard(1)() EffectUtil.DoCameraTween(flight(5, 5, 5, 0):OnComplete(second)) end)
            """
        );
        Pass(0.5f);
        // The first clip is still running at 0.5 seconds. One order has to finish it and whatever
        // its end functions start, and must not follow the endless last clip forever.
        Do("EffectUtil.ResetCamera(0, 2, -10, 5, 0, 40, 1)");
        Pass(4);
        Assert.Equal("1 1 1", Do("return calls[1], calls[2], calls[3]"));
        Assert.Equal(new Vector3(0, 2, -10), ctrl.Trans.LocalPosition); // although the last clip always begins anew

        ExpectError("on purpose");
        // An end function that raises an error must not keep the order that ended the clip from
        // placing the camera.
        Do("camera:SetAnim('flights', 'fly', function() error('on purpose') end) EffectUtil.SetCameraLookAt(1, 1, 1, 0, 0, 0)");
        Assert.Equal(Vector3.One, ctrl.Trans.LocalPosition);
    }

    [Theory]
    [InlineData("camera:ScaleUpCamera(Vector3.New(9, 9, 9), 1, place)")]
    [InlineData("camera:SetAnim('flights', 'fly', place)")]
    [InlineData("EffectUtil.DoCameraTween(flight(9, 9, 9):OnComplete(place))")]
    public void An_end_function_that_places_the_camera_has_the_last_word(string move)
    {
        // The first variant places the camera where it already is. Even that must count, or the
        // finished move could still write its own goal afterwards.
        foreach (string call in new[] { "SetCameraPosLocal(camera.Trans.LocalPosition", "SetCameraPosLocal(Vector3.New(4, 4, 4)" })
        {
            Do("placed = nil function place() camera:" + call + ", Vector3.New(0, 0, 0)) placed = camera.Trans.LocalPosition end");
            Do("EffectUtil.ResetCamera(0, 2, -10, 5, 0, 40, 1) " + move);
            Pass(3);
            // The place is compared as the end function left it, not with a fixed value, since the
            // first variant takes it from wherever the move has brought the camera.
            Assert.Equal(Do("return placed.x, placed.y, placed.z"), Do("local at = camera.Trans.LocalPosition return at.x, at.y, at.z"));
        }
        // The same rule for the root: without it the finished move would leave the root at 9, 9,
        // 9.
        Do("EffectUtil.SetCameraRootAnim(Vector3.New(9, 9, 9), 1, function() EffectUtil.CamRootResetOffsetZero() end)");
        Pass(2);
        Assert.Equal(Vector3.Zero, ctrl.CameraRoot!.Position);
    }

    /// <summary>While the host's own move is on its way.</summary>
    [Theory]
    [InlineData("EffectUtil.SetBaseFieldOfView(45)")]
    [InlineData("EffectUtil.SetfieldOFView(45)")]
    [InlineData("camera:RevertFortressScene()")]
    public void A_script_that_sets_the_view_may_place_the_camera_or_leave_it_to_the_host(string view)
    {
        const string Place = " camera:SetCameraPosLocal(Vector3.New(4, 5, 6), Vector3.New(0, 0, 0)) ";
        // Placing the camera ends the host's move, whether it comes before or after the order for
        // the view. An order for the view alone lets the move go on to its goal.
        foreach (string orders in new[] { view + Place, Place + view, view })
        {
            Do("EffectUtil.ResetCamera(0, 0, 0, 0, 0, 60, 1) EffectUtil.EndEnterMain()");
            Pass(0.5f);
            Do(orders);
            Pass(3);
            Assert.Equal(orders == view ? new(24.13f, 50.2f, -26.3f) : new Vector3(4, 5, 6), ctrl.Trans.LocalPosition);
        }
    }

    /// <summary>A stage of the battle, say, begins when the end is told.</summary>
    [Theory]
    [InlineData("camera:SetfieldOFView(30) camera:cameraPosTween(10)", 3)]
    [InlineData("camera:cameraPosTween(10) camera:SetfieldOFView(30)", 1)]
    [InlineData("camera:SetfieldOFView(30) camera:SetCameraPos(4, 10)", 0)]
    [InlineData("camera:SetfieldOFView(30) camera:SetCameraLookAt(4, 5, 6, 0, 0, 0)", 0)]
    [InlineData(
        "camera:cameraPosTween(10) camera:SetfieldOFView(30) camera:SetCameraPosLocal(Vector3.New(4, 5, 6), Vector3.New(0, 0, 0))",
        1
    )]
    public void Of_a_move_and_a_zoom_the_later_one_tells_of_its_end(string orders, float seconds)
    {
        Do("camera:SetTweenEnd(heard(1)) " + orders);
        if (seconds > 0)
        {
            // Shortly before the due time nothing may have been told, which catches a report from
            // the earlier order.
            Pass(seconds - 0.2f);
            Assert.Equal("0", Do("return calls[1] or 0"));
        }
        Pass(4);
        Assert.Equal(seconds > 0 ? "1" : "0", Do("return calls[1] or 0"));
    }

    [Fact]
    public void A_move_that_another_scene_cuts_short_still_tells_of_its_end()
    {
        // The end function is set after the move has begun and must run once, although
        // RevertFortressScene stops the move early.
        Do("camera:cameraPosTween(10) camera:SetTweenEnd(heard(1)) camera:RevertFortressScene()");
        Pass(4);
        Assert.Equal("1", Do("return calls[1]"));
    }

    [Fact]
    public void A_script_may_place_the_camera_in_each_step_of_its_own_tween()
    {
        // ResetCamera completes a tween when it comes from elsewhere. Called from the tween's own
        // step it must not, or x would jump to 8 at the first step.
        Do(
            """
            local x = 0
            EffectUtil.DoCameraTween(Tween.Value(function() return 0 end, function(to)
              x = to
              EffectUtil.ResetCamera(to, 0, 0, 0, 0, 40, 1)
            end, 8, 1))
            """
        );
        // Halfway x has to lie strictly between start and goal, which shows that the tween is
        // still running.
        Pass(0.5f);
        Assert.InRange(ctrl.Trans.LocalPosition.X, 1, 7.9f);
        Pass(1);
        Assert.Equal(8, ctrl.Trans.LocalPosition.X);
    }

    /// <summary>Bursts of up to four orders, each while all before it are on their way; then everything comes to rest.</summary>
    [Fact]
    public void The_camera_ends_where_the_last_orders_say_and_their_functions_run_once()
    {
        var random = new Random(62);
        var model = new Model(random, ctrl);
        for (int burst = 0; burst < 400; burst++)
        {
            var orders = new List<string>();
            for (int left = random.Next(1, 5); left > 0; left--)
            {
                orders.Add(model.NextOrder());
                Do(orders[^1]);
                // Pauses of 0.05 to 0.3 seconds are shorter than the moves, so an order meets
                // those before it on their way.
                Pass(random.Next(1, 7) * 0.05f);
            }
            // Long enough for the moves of the burst to end, so that Check sees the camera at
            // rest.
            Pass(3.5f);
            string told = $"burst {burst}: {string.Join("; ", orders)}";
            model.Check(told, id => Do($"return calls[{id}] or 0"));
        }
        Assert.Empty(ErrorTexts);
    }

    /// <summary>Where the camera, its view and its root must end, and which end functions must have run.</summary>
    sealed class Model(Random random, CameraCtrl ctrl)
    {
        /// <summary>
        /// What the tween of the camera is, if there is one. A script's flight that is stopped
        /// stays where it is, whereas the host's move can still arrive, so the two have to be told
        /// apart.
        /// </summary>
        enum Tracked
        {
            None,
            Flight,
            HostsMove,
        }

        /// <summary>Null when a move was stopped on its way.</summary>
        Vector3? place = Vector3.Zero;
        Quaternion turn = Quaternion.Identity;
        float view = 60;
        /// <summary>
        /// The view from before the first of several zooms, to which ReverfieldOFView goes back:
        /// from 60 to 20 to 30 and back gives 60.
        /// </summary>
        float viewBefore;
        bool zooms;
        Vector3 root;
        /// <summary>
        /// Added to the goal of root moves until it is set again.
        /// </summary>
        Vector3 offset;
        Tracked tracked;
        /// <summary>
        /// Here and in closeUp and rootMove stands the id of the end function that is still to run;
        /// 0 means none, as ids start at 1.
        /// </summary>
        int flight;
        int closeUp;
        int rootMove;
        int last;
        bool clip;
        /// <summary>
        /// How often each function of this burst must have run, by its id.
        /// </summary>
        readonly Dictionary<int, int> runs = [];

        /// <summary>
        /// Draws an order, brings the expectation up to date and returns the script for it. The
        /// caller has to run the script before the next draw, because some cases read the real
        /// camera or rely on what is under way.
        /// </summary>
        public string NextOrder()
        {
            // Y is at least 1, so the vector is never zero; case 14 relies on that.
            var to = new Vector3(random.Next(-20, 20), random.Next(1, 20), random.Next(-20, 20));
            int fov = random.Next(10, 80);
            string at = $"{to.X}, {to.Y}, {to.Z}";
            switch (random.Next(16))
            {
                case 0:
                    // EndTween and not StopTween: this order completes a flight, whose function
                    // therefore still runs, before the camera is placed.
                    EndTween();
                    EndCamera();
                    (place, turn, view, zooms) = (to, Rotations.Euler(12, 34, 0), fov, false);
                    return $"EffectUtil.ResetCamera({at}, 12, 34, {fov}, 1)";
                case 1:
                    StopTween();
                    EndCamera();
                    (place, turn) = (to, Rotations.Look(-to - ctrl.CameraRoot!.Position));
                    return $"EffectUtil.SetCameraLookAt({at}, 0, 0, 0)";
                case 2:
                    StopTween();
                    EndCamera();
                    (place, turn, view, zooms) = (to, Quaternion.Identity, 55, false);
                    return $"camera:SetBossBattleCameraPos(Vector3.New({at}), Quaternion.New(0, 0, 0, 1))";
                case 3:
                    StopTween();
                    EndCamera();
                    (place, turn, tracked) = (new(24.13f, 50.2f, -26.3f), Rotations.Euler(42.9f, 334.8f, 0), Tracked.HostsMove);
                    (view, zooms) = (40, false);
                    return "EffectUtil.EndEnterMain()";
                case 4 or 5:
                    StopTween();
                    EndCamera();
                    (place, tracked, flight) = (to, Tracked.Flight, New());
                    return $"EffectUtil.DoCameraTween(flight({at}, {flight}))";
                case 6 or 7:
                    // Just the first zoom saves the view; a second would otherwise save the value
                    // of the first.
                    if (!zooms)
                        viewBefore = view;
                    (view, zooms) = (fov, true);
                    return $"EffectUtil.SetfieldOFView({fov})";
                case 8 when zooms:
                    (view, zooms) = (viewBefore, false);
                    return "EffectUtil.ReverfieldOFView(0)";
                case 8:
                    // A flight stops somewhere on its way, so the place is unknown. The host's
                    // move is still expected to arrive, and its place stays.
                    if (tracked == Tracked.Flight)
                        place = null;
                    StopTween();
                    view = fov;
                    return $"EffectUtil.SetBaseFieldOfView({fov})";
                case 9 or 10:
                    EndTween();
                    EndCamera();
                    // This has to follow EndCamera, which clears the flag for the former clip.
                    clip = true;
                    (place, turn) = (flown, Rotations.Euler(60, 0, 0));
                    return $"camera:SetAnim('flights', 'fly', heard({New()}))";
                // While a clip is under way the guard fails and the draw becomes a shake, so this
                // pair is not tested.
                case 11 when !clip:
                    if (tracked == Tracked.HostsMove)
                    {
                        place = null; // it led to another scene's place
                        EndTween();
                    }
                    (turn, view, zooms) = (Rotations.Euler(41.1f, 0, 0), 35, false);
                    return "camera:RevertFortressScene()";
                case 12:
                    // The close-up returns to where it started, so place is not touched; a
                    // close-up that it replaces does not report.
                    Drop(closeUp);
                    closeUp = New();
                    return $"camera:ScaleUpCamera(Vector3.New({at}), 1.5, heard({closeUp}))";
                case 13:
                    Drop(rootMove);
                    // The root goes to the goal plus the offset of an earlier order: 3, 4, 5 with
                    // an offset of 1, 1, 1 gives 4, 5, 6.
                    root = to + offset;
                    rootMove = New();
                    return $"EffectUtil.SetCameraRootAnim(Vector3.New({at}), 1.5, heard({rootMove}))";
                case 14:
                    // The id is forgotten without Drop: the root's move is ended here, and its
                    // function is still expected to run.
                    rootMove = 0;
                    root = offset = random.Next(2) == 0 ? Vector3.Zero : to;
                    // Since to cannot be zero, the comparison tells which of the two was drawn.
                    return root == to ? $"EffectUtil.SetCamOffsetPos(Vector3.New({at}))" : "EffectUtil.CamRootResetOffsetZero()";
                default:
                    // A shake must leave no trace, so the expectation stays as it is.
                    return random.Next(3) == 0 ? "camera:removeShakeCamera(false)" : "camera:shakeCamera()";
            }
        }

        public void Check(string told, Func<int, string> runsOf)
        {
            // A place that is not known is not checked.
            if (place is { } p)
                Assert.True(
                    Vector3.Distance(p, ctrl.Trans.LocalPosition) < 0.001f,
                    $"{ctrl.Trans.LocalPosition} instead of {p} after {told}"
                );
            // A quaternion and its negative are the same rotation, hence the absolute value.
            Assert.True(MathF.Abs(Quaternion.Dot(turn, ctrl.Trans.LocalRotation)) > 0.9999f, $"{ctrl.Trans.LocalEulerAngles} after {told}");
            Assert.True(
                MathF.Abs(view - CameraCtrl.main!.FieldOfView) < 0.01f,
                $"view {CameraCtrl.main.FieldOfView}, not {view} after {told}"
            );
            Assert.True(
                Vector3.Distance(root, ctrl.CameraRoot!.Position) < 0.001f,
                $"root {ctrl.CameraRoot.Position}, not {root} after {told}"
            );
            foreach (var (id, wanted) in runs)
                Assert.True(runsOf(id) == wanted.ToString(), $"function {id} ran {runsOf(id)} times instead of {wanted} after {told}");
            // The counts start afresh for the next burst, but last goes on, so an id is not used
            // twice and old counts in Lua do no harm.
            runs.Clear();
            // After a flight that was stopped, the real place is taken as known from here on.
            place ??= ctrl.Trans.LocalPosition;
            (tracked, flight, closeUp, rootMove, clip, zooms) = (Tracked.None, 0, 0, 0, false, false);
        }

        int New()
        {
            // One run is expected unless Drop takes it back.
            runs[++last] = 1;
            return last;
        }

        /// <summary>A move that is replaced by another of its kind is not reported.</summary>
        void Drop(int function)
        {
            if (function != 0)
                runs[function] = 0;
        }

        /// <summary>All but the tween have ended, with their functions.</summary>
        void EndCamera()
        {
            // The ids are forgotten but their counts stay at 1, so the functions still have to
            // run.
            clip = false;
            closeUp = 0;
        }

        /// <summary>
        /// The function of a flight stays expected, in contrast to StopTween.
        /// </summary>
        void EndTween() => (tracked, flight) = (Tracked.None, 0);

        /// <summary>The flight stops where it is, and does not report an end.</summary>
        void StopTween()
        {
            // Drop needs the id, so it has to come before EndTween clears it.
            Drop(flight);
            EndTween();
        }
    }

    /// <summary>
    /// The animator waits in an empty state until start is set, plays the clip once with
    /// CameraBehaviour attached and leaves for another empty state. Both graphs name the motion
    /// asset fly, which holds the two clips.
    /// </summary>
    static string Graph(string clip) =>
        $"""
            <animator motions="@:fly">
              <parameter name="start" kind="bool"/>
              <layer start="still">
                <state name="still" clip=""><way to="{clip}" when="start"/></state>
                <state name="{clip}" behaviours="CameraBehaviour"><way to="over" exit="1"/></state>
                <state name="over" clip=""/>
              </layer>
            </animator>
            """;
}
