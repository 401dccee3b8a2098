/*
 * Runs a CameraCtrl in a small scene and checks where its camera stands, turns and zooms after
 * presets, shakes, close-ups, root moves and tweens. xUnit makes a new instance for each test, so
 * the constructor builds the scene afresh and records the scene names sent through Messenger. A
 * test gives orders directly, by message or from Lua, lets time run with Pass, and then compares
 * the transforms or the static main camera. Moves take time, so a check made without a Pass sees
 * only what an order does at once.
 */
using System.Numerics;
using Engine;
using kq.model;
using Xunit;

public sealed class CameraTests : CommonTest
{
    readonly CameraCtrl ctrl;
    readonly List<string> scenes = [];

    public CameraTests()
    {
        new GameObject("gameroot").AddComponent<Timer2Runner>();
        var camera = new GameObject("camera");
        // The restart test finds this parent by its name and sends OnRestart down from it to the
        // camera.
        camera.Transform.SetParent(new GameObject("root").Transform, false);
        camera.AddComponent<Camera>().IsMain = true;
        camera.AddComponent<CameraEffect>();
        ctrl = camera.AddComponent<CameraCtrl>();
        // Listening begins before the first step, so the exact list in the preset test also shows
        // that this step announces no scene.
        Messenger.AddListener<string>(SceneEventType.SCENE_CHANGE_NOTICE, scenes.Add);
        World.Step(0.01f);
    }

    /// <summary>The point where the middle of the view meets the ground.</summary>
    Vector3 Middle
    {
        get
        {
            var ray = CameraCtrl.main!.ViewportToRay(new(0.5f));
            // Solves origin.Y + t * direction.Y = 0 for t: from height 10 with a direction Y of
            // -0.5, t is 20. A level ray would divide by zero, so the camera has to be tilted.
            return ray.At(-ray.Origin.Y / ray.Direction.Y);
        }
    }

    [Fact]
    public void Presets_look_at_the_middle_of_their_scenes()
    {
        ctrl.RevertMainScene();
        Pass(2.1f);
        AssertNear(new(1.13f, 0, 22.58f), Middle);
        ctrl.RevertBattleScene();
        // The position is set by hand, so the check rests on the rotation that the preset left:
        // from height 9.3 the ray must run 10.53 forward and not sideways.
        ctrl.Trans.LocalPosition = new(-22.68f, 9.3f, -10.1f);
        AssertNear(new(-22.68f, 0, 0.43f), Middle);
        ctrl.RevertFortressScene();
        ctrl.Trans.LocalPosition = new(9.82f, 29.8f, -50.67f);
        var origin = CameraCtrl.main!.WorldToViewport(default);
        // X and Y alone can also lie between 0 and 1 for a point behind the camera, so Z must be
        // positive too.
        Assert.True(origin is { X: > 0 and < 1, Y: > 0 and < 1, Z: > 0 }, $"the origin is at {origin}");
        Assert.Equal(["MainScene", "BattleScene", "FortressScene"], scenes);
    }

    [Fact]
    public void The_opening_flight_keeps_the_camera_to_itself()
    {
        // From this message until CameraAnimCallback a preset must not move the camera. Both
        // requests get the same 2.1 seconds, so the first check can't pass merely because too
        // little time went by.
        Messenger.Broadcast("end.of.init.user.data");
        ctrl.RevertMainScene();
        Pass(2.1f);
        Assert.Equal(Vector3.Zero, ctrl.Trans.Position);
        ctrl.CameraAnimCallback();
        ctrl.RevertMainScene();
        Pass(2.1f);
        Assert.NotEqual(Vector3.Zero, ctrl.Trans.Position);
    }

    [Fact]
    public void Shakes_and_close_ups_leave_the_camera_where_it_stood()
    {
        var place = new Vector3(3, 9, -12);
        var turn = Rotations.Euler(41, 12, 0);
        ctrl.Trans.LocalPosition = place;
        ctrl.Trans.LocalRotation = turn;
        var random = new Random(7);
        bool moved = false;
        bool turned = false;
        for (int i = 0; i < 1000; i++)
        {
            // Two numbers in five ask for a shake, and 4 gives no order, so that only time passes.
            switch (random.Next(5))
            {
                case 0 or 1:
                    ctrl.shakeCamera();
                    break;
                case 2:
                    ctrl.removeShakeCamera(random.Next(2) == 0);
                    break;
                case 3:
                    ctrl.ScaleUpCamera(new(random.Next(-20, 20), 0, 5), random.Next(4) * 0.2f, null);
                    break;
            }
            // The time may be zero, which puts several orders into the same moment.
            Pass(random.Next(8) * 0.05f);
            moved |= ctrl.Trans.LocalPosition != place;
            turned |= ctrl.Trans.LocalRotation != turn;
        }
        // Many requests may still be open, so the shake is ended with true instead of one removal
        // for each. The second that follows lets a late close-up go back before the exact
        // comparison.
        ctrl.removeShakeCamera(true);
        Pass(1);
        // Without this the test would also pass if no order had ever moved or turned the camera.
        Assert.True(moved && turned);
        Assert.Equal((place, turn), (ctrl.Trans.LocalPosition, ctrl.Trans.LocalRotation));
    }

    [Fact]
    public void A_close_up_calls_its_function_before_it_goes_back_and_the_function_may_begin_the_next()
    {
        var lua = new GameObject().AddComponent<LuaManager>().luaState!;
        // The script assigns seen without local, which makes it a global that can be read after
        // the run.
        lua.Run(
            """
            local camera = CameraCtrl.Instance
            camera:ScaleUpCamera(Vector3.New(10, 0, 0), 0.2, function()
              seen = camera.Trans.LocalPosition.x
              camera:ScaleUpCamera(Vector3.New(10, 0, 0), 0.2, nil)
            end)
            """,
            "=test"
        );
        Pass(1);
        // The function runs at the far end of the first close-up, 3 of the 10 units towards the
        // target. If the second one took that point for its home, the camera would not end at
        // zero.
        Assert.Equal(3, (double)lua.Value("seen")!, 0.01);
        Assert.Equal(Vector3.Zero, ctrl.Trans.LocalPosition);
    }

    [Fact]
    public void A_shake_ends_with_its_last_request_or_after_three_seconds()
    {
        ctrl.shakeCamera();
        ctrl.shakeCamera();
        ctrl.removeShakeCamera(false);
        Assert.True(CameraCtrl.isshakeCamera);
        ctrl.removeShakeCamera(false);
        Assert.False(CameraCtrl.isshakeCamera);

        ctrl.removeShakeCamera(false); // one removal too many: the count of requests falls to -1
        ctrl.shakeCamera();
        // From -1 it takes two requests to bring the count to 1. The 2.8 seconds stay just below
        // the limit of three.
        ctrl.shakeCamera();
        Pass(2.8f);
        Assert.True(CameraCtrl.isshakeCamera);
        ctrl.Trans.LocalEulerAngles = new(20, 30, 0); // a rotation that is set during the shake survives its end
        ctrl.removeShakeCamera(true);
        Assert.Equal(20, ctrl.Trans.LocalEulerAngles.X, 0.01f);
        ctrl.shakeCamera();
        Pass(3.2f);
        Assert.False(CameraCtrl.isshakeCamera);
    }

    [Fact]
    public void The_root_stays_where_its_move_ends_and_offsets_go_with_it()
    {
        ctrl.SetPosOffset(new(0, 1, 0));
        ctrl.SetCameraRootAnim(new(10, 0, 0), 0.5f, null);
        Pass(0.25f);
        // The range is wide so that the check doesn't depend on the easing of the move.
        Assert.InRange(ctrl.CameraRoot!.Position.X, 1, 9.9f);
        Pass(0.5f);
        Assert.Equal(new Vector3(10, 1, 0), ctrl.CameraRoot.Position);
        // This takes back the move as well as the offset, so the root is at zero again and not at
        // (10, 0, 0).
        ctrl.ResetOffsetZero();
        Assert.Equal(Vector3.Zero, ctrl.CameraRoot.Position);
    }

    [Fact]
    public void One_tween_is_followed_and_the_field_of_view_comes_back()
    {
        int ends = 0;
        ctrl.SetTweenEnd(() => ends++);
        ctrl.SetBaseFieldOfView(50);
        ctrl.SetfieldOFView(10);
        // Paused before any time has passed, the change must still stand at its start value of 50
        // after 1.2 seconds.
        Messenger.Broadcast("battle.pause");
        Pass(1.2f);
        Assert.Equal(50, CameraCtrl.main!.FieldOfView);
        Messenger.Broadcast("battle.continue");
        Time.Scale = 0; // cameras keep real time
        Pass(1.2f);
        Assert.Equal((10f, 1), (CameraCtrl.main.FieldOfView, ends));
        ctrl.ReverfieldOFView();
        Assert.Equal(50, CameraCtrl.main.FieldOfView);
        ctrl.SetfieldOFView(10);
        Pass(0.3f);
        ctrl.ReverfieldOFView(); // while the field of view is still changing
        Pass(1);
        // The broken-off change has added exactly one call of the end function, which stays
        // registered from one tween to the next.
        Assert.Equal((50f, 2), (CameraCtrl.main.FieldOfView, ends));
        ctrl.cameraPosTween(4);
        ctrl.SetCameraLookAt(0, 10, -10, 0, 0, 0);
        Pass(1);
        // A view from (0, 10, -10) to the world origin has its middle there. The unchanged count
        // shows that neither of the last two orders calls the end function.
        AssertNear(Vector3.Zero, Middle);
        Assert.Equal(2, ends);
        ctrl.SetTween(Tween.MoveLocalX(ctrl.Trans, 9, 0.1f)); // a script's tween keeps the game's clock, which stands still
        Pass(1);
        Assert.Equal(0, ctrl.Trans.LocalPosition.X);
    }

    [Fact]
    public void A_restart_brings_back_what_a_cinematic_has_hidden()
    {
        ctrl.SetCameraEnable(false);
        // With the listeners gone, the restart has to subscribe the controller again. That is why
        // the pause message is sent below: a change begun just before counts as not moving only if
        // the message arrives.
        Messenger.Cleanup();
        GameObject.Find("root")!.BroadcastMessage("OnRestart");
        Assert.Same(CameraCtrl.main, Camera.Main);
        ctrl.SetfieldOFView(10);
        Messenger.Broadcast("battle.pause");
        Assert.False(ctrl.isTweenMoveing());
    }

    static void AssertNear(Vector3 wanted, Vector3 got) => Assert.True((wanted - got).Length() < 0.02f, $"{got} instead of {wanted}");
}
