/*
 * Calls message boxes, camera effects and scene loading from Lua, as game scripts do, and checks
 * the results on the engine side. The first test moves from a scene without a CameraCtrl to one
 * with a running camera tween. The second follows garbage collection across a scene change.
 */
using Engine;
using Xunit;

namespace Client.Tests.Script;

public sealed class FacadeTests : ScriptTest
{
    [Fact]
    public void Scripts_open_boxes_and_drive_the_camera()
    {
        GameObject.NewElement("UIRoot", new GameObject("Root").Transform);
        Assert.Equal("messagebox", Do("return MessageBox.ShowOK('only a text').Name"));
        Assert.Equal("nil", Do("MessageBox.ShowOKCancel('really?', function() end, nil, function() end) return EffectUtil.GetCtrl()"));
        var camera = new GameObject("camera");
        camera.AddComponent<Camera>();
        camera.AddComponent<CameraCtrl>();
        World.Step(0.01f);
        Assert.Equal(
            "7 true 30",
            Do(
                """
                EffectUtil.SetCameraLookAt(0, 7, -5, 0, 0, 0)
                EffectUtil.SetBaseFieldOfView(30)
                local ctrl = CameraCtrl.Instance
                ctrl:skillCameraBig(Vector3.New(1, 2, 3))
                return EffectUtil.GetCameraTrans().Position.y, ctrl:isTweenMoveing(), CameraCtrl.main.FieldOfView
                """
            )
        );
        Do(
            "done = 0 CameraCtrl.Instance:StopTween() EffectUtil.ResetCamera(0, 7, -5, 30, 0, 40, 1) CameraCtrl.Instance:ScaleUpCamera(Vector3.New(0, 0, 0), 0.2, function() done = done + 1 end)"
        );
        // Four frames of 0.1 seconds outlast the 0.2 second tween. The callback must have run
        // once, not once per frame, with the camera back at height 7.
        for (int i = 0; i < 4; i++)
            World.Step(0.1f);
        Assert.Equal("1 7", Do("return done, EffectUtil.GetCameraTrans().Position.y"));
        Assert.Empty(ErrorTexts);
    }

    [Fact]
    public void A_scene_change_collects_what_scripts_have_dropped()
    {
        // The scene change would otherwise destroy the object that holds the Lua state, and the
        // last Do needs it.
        NoDestroyRoot.Add(lua.GameObject);
        // The table holds its value weakly and nothing else refers to it, so its length falls to 0
        // only after a collection has run.
        Do("dropped = setmetatable({ {} }, { __mode = 'v' }) LoadSceneUtil.LoadScene('maindummy')");
        for (int i = 0; i < 3; i++)
            World.Step(0.1f);
        Assert.Equal("maindummy 0", Scenes.Current + " " + Do("return #dropped"));
    }
}
