/*
 * Checks elements that place, scale or hide themselves by the screen's shape or by what a camera
 * sees. Each test builds the element in the 1280 by 720 interface of ElementTest, changes the
 * orientation, a target or a position, and runs frames so that the component can react. The notch
 * tests also change static settings, which Dispose puts back.
 */
using System.Numerics;
using Engine;
using uiext;
using Xunit;

/// <summary>Elements that fit themselves to the screen, or to what another camera sees.</summary>
public sealed class FittingTests : ElementTest
{
    /// <summary>
    /// The notch flag and the orientation are static and would otherwise carry over into the next
    /// test.
    /// </summary>
    public override void Dispose()
    {
        GameConfig.isLiuHai = false;
        Screen.Orientation = ScreenOrientation.LandscapeLeft;
        base.Dispose();
    }

    [Theory]
    [InlineData("Left", ScreenOrientation.LandscapeLeft, 58)]
    [InlineData("Left", ScreenOrientation.LandscapeRight, 0)]
    [InlineData("Right", ScreenOrientation.LandscapeLeft, 0)]
    [InlineData("Right", ScreenOrientation.LandscapeRight, -58)]
    public void An_element_gives_way_to_a_notch_on_its_side(string side, ScreenOrientation orientation, float shift)
    {
        GameConfig.isLiuHai = true;
        var place = Element<AdjustLiuhaiPos>($"<AdjustLiuhaiPos objdir='{side}'/>").GameObject.Rect!;
        // The orientation changes after the element is shown, so the shift has to follow it. When
        // only the flag changes, the broadcast makes the element look again.
        Screen.Orientation = orientation;
        Frames();
        Assert.Equal(shift, place.AnchoredPosition.X);
        Do("GameConfig.isLiuHai = false LuaMessenger.Broadcast('CHANGE_LIUHAI_ORIENTATION')");
        Assert.Equal(0, place.AnchoredPosition.X);
    }

    [Fact]
    public void Mock_notches_show_only_once_they_are_switched_on()
    {
        var demo = Element<LiuHaiDemo>("<LiuHaiDemo leftLiuhai='#l' rightLiuhai='#r'/><object name='l' id='l'/><object name='r' id='r'/>");
        Assert.Equal((false, false), Shown());
        Messenger.Broadcast("SHOW_LIUHAI_ORIENTATION", true);
        Screen.Orientation = ScreenOrientation.LandscapeRight;
        Frames();
        Assert.Equal((false, true), Shown());

        (bool, bool) Shown() => (demo.LeftLiuhai.ActiveInHierarchy, demo.RightLiuhai.ActiveInHierarchy);
    }

    /// <summary>
    /// The larger of the two ratios is used, so both sides cover the interface: for 1000x500 it is
    /// 720 / 500 = 1.44, not 1280 / 1000 = 1.28. A size that covers already is kept, and so is one
    /// with a zero side, which has no ratio.
    /// </summary>
    [Theory]
    [InlineData("1000x500", 1440, 720)]
    [InlineData("1000x800", 1280, 1024)]
    [InlineData("2000x800", 2000, 800)]
    [InlineData("100x0", 100, 0)]
    [InlineData("0x800", 0, 800)]
    public void A_background_grows_to_the_interface(string size, float width, float height) =>
        AssertNear(new(width, height), Element<Image>("<Image/><AdjustBack/>", size).Rect.Size);

    /// <summary>
    /// The element's own scale is 2, giving 2 * 1280 / 1000 = 2.56 and 2 * 720 / 900 = 1.6. Several
    /// frames are run, so a factor applied again each frame would show.
    /// </summary>
    [Theory]
    [InlineData("1000,720", 2.56f)]
    [InlineData("1000,900", 1.6f)]
    [InlineData("1386,640", 2)]
    public void An_animated_background_is_scaled_from_its_own_scale(string design, float scale)
    {
        var back = Show<AdjustSpineAniBack>($"<object name='back' scale='2,2,2'><AdjustSpineAniBack defaultbg='{design}'/></object>");
        Frames(3);
        Assert.Equal(scale, back.Transform.LocalScale.X, 0.001f);
    }

    /// <summary>
    /// A camera of size 10 shows 20 units over 720 pixels, 36 to the unit. The house at x = 2 is
    /// thus at 72, and an offset3d of one unit up adds 36. Without a target the label stays put.
    /// </summary>
    [Theory]
    [InlineData("<UIFollow offset='5,0,0' offset3d='0,1,0'/>", "it.target = house it:init()", 72 + 5, 36)]
    [InlineData("<MyUIFollow offset='5,0,0'/>", "it.Target = house", 72 + 5, 8)]
    [InlineData("<MyUIFollow/>", "", 0, 0)]
    public void A_label_stands_over_what_the_last_camera_of_its_targets_layer_sees(string component, string script, float x, float y)
    {
        SceneCamera().Transform.Position = new(50, 50, -10);
        var camera = SceneCamera();
        var house = new GameObject("house").Transform;
        house.Position = new(2, 0, 0);
        var label = Element<Component>(component).Transform;
        Give("house", house);
        Do(script);
        Frames();
        AssertNear(new(x, y), label.LocalPosition.AsVector2());

        // The first camera, at 50,50, is still there, but the label must not jump to its view.
        EngineObject.DestroyImmediate(camera.GameObject);
        house.Position = default;
        Frames(2);
        AssertNear(new(x, y), label.LocalPosition.AsVector2()); // the label stays where it is

        static Camera SceneCamera()
        {
            var camera = new GameObject("scene camera").AddComponent<Camera>();
            camera.Orthographic = true;
            camera.OrthographicSize = 10;
            camera.CullingMask = 1 << Layers.Default;
            camera.Transform.Position = new(0, 0, -10);
            return camera;
        }
    }

    [Fact]
    public void Content_is_hidden_while_both_its_corners_are_off_the_screen()
    {
        var holder = Element<AutoVisible>("<AutoVisible content='#content'/><object name='content' id='content' rect='c 0,0 100x100'/>");
        holder.cam = uiCamera;
        // The content reaches 50 to either side and the screen ends at 640. At -700 its right edge
        // is at -650, out of view; at -660 it is at -610, in view. The holder itself stays active,
        // so it can show the content again.
        foreach (var (x, shown) in new[] { (-700, false), (-660, true), (700, false), (0, true) })
        {
            holder.Transform.LocalPosition = new Vector3(x, 0, 0);
            Frames(3);
            Assert.Equal(shown, holder.content.GameObject.ActiveInHierarchy);
        }
    }
}
