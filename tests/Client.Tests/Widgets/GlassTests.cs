/*
 * Checks how a dialog's glass backdrop picks a camera, captures its picture and shows it tinted.
 * Open sets what the Lua function getcurScene answers and calls EnableAirDistortion, which reads
 * that answer, chooses the camera and captures, either at once or, for the main city, when that
 * camera next draws. The tests then look at the chosen camera, the render texture, the material
 * and the two messages heard.
 */
using Engine;
using Xunit;

public sealed class GlassTests : ElementTest
{
    readonly GlassTexture glass;
    readonly Func<string> heard;

    public GlassTests()
    {
        uiCamera.GameObject.AddComponent<UICamera>();
        CameraCtrl.main = new GameObject("battle").AddComponent<Camera>();
        // Each camera is named after its scene kind, so a test can tell by the name which one was
        // chosen.
        foreach (var kind in Enum.GetValues<SceneKind>())
            SceneCameras.Enter(kind, new GameObject(kind.ToString()).AddComponent<Camera>());
        glass = Element<GlassTexture>(
            """<Image/><GlassTexture texture="#root.Image" rect="#root" sTextureNameByShader="_GrabTex" iRTWidthDownSample="2"/>"""
        );
        glass.blurMat = new Material(Shader.Find("Camera/Blur"));
        glass.texture!.Material = new Material(Shader.Find("UI/Glass"));
        heard = Listen("SHOW_CUR_SCEEN", "HIDE_CUR_SCEEN");
    }

    [Theory]
    [InlineData("2, true, true, false", "battle")]
    [InlineData("2, false, false, true", "Siege")]
    [InlineData("2, false, false, false", "Town")]
    [InlineData("4, false, false, false", "Campaign")]
    [InlineData("6, false, false, false", "WorldMap")]
    [InlineData("8, false, false, false", "Exploration")]
    [InlineData("9, false, false, false", "CameraUI")]
    public void The_scene_that_scripts_name_is_captured_at_once_and_then_switched_off(string answer, string camera)
    {
        Open(answer);
        Assert.Equal((camera, "HIDE_CUR_SCEEN", true), (glass.mainCamera!.Name, heard(), glass.texture!.Enabled));
        // Only the width is reduced: 1280 / 2^2 = 320.
        Assert.Equal((320, 720), (glass.screenShotRT!.Width, glass.screenShotRT.Height));
        Assert.Same(glass.screenShotRT, glass.texture.Material!.GetTexture("_GrabTex"));
    }

    /// <summary>The window need not hold the last frame any more, and the interface's camera does not clear it.</summary>
    [Fact]
    public void The_interface_is_captured_over_a_scene_that_has_just_been_drawn()
    {
        uiCamera.Depth = 10;
        uiCamera.Clear = ClearMode.DepthOnly;
        var drawn = new List<string>();
        foreach (var camera in Camera.All.ToArray())
            camera.AfterRender(() => drawn.Add(camera.Name));
        // Open runs no frames, so what was drawn comes from the capture itself: the scene first,
        // the interface last.
        Open("9, false, false, false");
        Assert.Equal(["battle", "CameraUI"], [drawn[0], drawn[^1]]);
    }

    [Fact]
    public void The_main_city_is_captured_by_its_own_drawing_unless_the_dialog_closes_first()
    {
        SceneCameras.Of(SceneKind.MainCity)!.CullingMask = 0;
        Open("1, false, false, false");
        // Until the camera has drawn there is no picture, so the texture stays off and only the
        // request to show the scene is heard.
        Assert.Equal(("SHOW_CUR_SCEEN", false), (heard(), glass.texture!.Enabled));
        Frames();
        Assert.Equal(("HIDE_CUR_SCEEN", true, true), (heard(), glass.texture.Enabled, glass.screenShotRT != null));

        // Kept here because the component drops its own reference when destroyed, and the old
        // picture must be destroyed with it. The waiting capture then never finishes, so no
        // HIDE_CUR_SCEEN follows.
        var picture = glass.screenShotRT;
        Open("1, false, false, false");
        EngineObject.DestroyImmediate(glass.GameObject);
        Frames(2);
        Assert.Equal(("SHOW_CUR_SCEEN", true, null), (heard(), picture == null, glass.screenShotRT));
    }

    [Fact]
    public void A_scene_without_a_camera_is_captured_through_the_last_one_while_that_lives()
    {
        EngineObject.DestroyImmediate(SceneCameras.Of(SceneKind.WorldMap)!.GameObject);
        Open("2, false, false, false", tint: 1);
        var first = glass.screenShotRT;
        // With the WorldMap camera gone, answer 5 has none of its own and the Town camera is used
        // again. Once that is destroyed too, the interface's camera takes over. The first picture
        // is destroyed when the second replaces it.
        Open("5, false, false, false", tint: 0);
        Assert.Equal(("Town", glass.color2, true), (glass.mainCamera!.Name, glass.texture!.Material!.Color, first == null));
        EngineObject.DestroyImmediate(glass.mainCamera.GameObject);
        Open("5, false, false, false");
        Assert.Equal(("CameraUI", glass.color1), (glass.mainCamera.Name, glass.texture.Material.Color));
    }

    [Fact]
    public void Without_an_answer_nothing_shows_and_without_a_texture_name_only_the_tint()
    {
        ExpectError("no scene yet");
        Open("2, false, false");
        Assert.Equal(("", false), (heard(), glass.texture!.Enabled));
        Do("UIController.getcurScene = function() error('no scene yet') end");
        glass.EnableAirDistortion(2);
        Assert.Equal(("", false), (heard(), glass.texture.Enabled));
        // Open keeps an existing UIController, so the failing one must be removed before it can
        // answer again.
        Do("UIController = nil");
        glass.sTextureNameByShader = "";
        Open("2, false, false, false");
        Frames();
        Assert.Equal((true, glass.color1, null), (glass.texture.Enabled, glass.texture.Material!.Color, glass.screenShotRT));
    }

    /// <summary>
    /// The Lua function reads the global scene when called, so later calls change the answer by
    /// replacing that table alone.
    /// </summary>
    void Open(string answer, int tint = 2)
    {
        Do($"UIController = UIController or {{ getcurScene = function() return unpack(scene) end }} scene = {{ {answer} }}");
        glass.EnableAirDistortion(tint);
    }
}
