using System.Numerics;
using Engine;
using Xunit;

/// <summary>The conversions of points into a canvas. Scripts pass whichever canvas is nearest, and that is mostly a dialog's own.</summary>
public sealed class CanvasPointTests : ElementTest
{
    [Theory]
    [InlineData("UIRoot", 200, 100)]
    [InlineData("dialog", 200, 100)]
    [InlineData("page", 85, 40)]
    public void Pointer_and_world_points_arrive_in_the_units_of_any_canvas(string name, float x, float y)
    {
        uiCamera.IsMain = true;
        Show<Canvas>(
            """
            <object name="dialog" rect="fill 0,0,0,0"><Canvas overrideSorting="true"/>
              <object name="page" rect="c 30,20 100x100" scale="2,2,2"><Canvas/></object>
              <object name="mark" rect="c 200,100 10x10"/>
            </object>
            """
        ).GameObject.Name = "dialog";
        PushedInput.Move(ScreenCenter + new Vector2(200, 100));
        Frames();
        Do($"canvas = GameObject.Find('{name}'):GetComponent(Canvas) mark = GameObject.Find('mark').Transform");
        string[] calls =
        [
            "MousePosToUGUI(canvas.Transform, canvas)",
            "WorldPosToUGUIPos(mark, canvas)",
            "WorldPosToUGUIPosFromUICamera(mark, canvas)",
        ];
        Assert.All(calls, call => Assert.Equal($"{x} {y}", Do($"local p = UGUIUtil.{call} return ('%.0f %.0f'):format(p.x, p.y)")));
    }

    /// <summary>Scripts clip the effects of a list, also sprites that draw with the material of all pictures.</summary>
    [Fact]
    public void Effects_are_clipped_without_touching_those_outside()
    {
        var list = Element<Image>("<Image/>");
        var glow = new GameObject("glow").AddComponent<SpriteRenderer>();
        glow.Transform.SetParent(list.Transform, false);
        GameObjectUtil.SetUIEffectClip(list.GameObject);
        Assert.True(glow.SharedMaterial!.IsKeywordOn("_CLIP_ON"));
        Assert.False(new GameObject("other").AddComponent<SpriteRenderer>().DefaultMaterial.IsKeywordOn("_CLIP_ON"));
        glow.RestoreSharedMaterial(); // as the pool does with an effect that comes back
        Assert.Null(glow.SharedMaterial);
    }

    [Fact]
    public void A_copy_that_leaves_the_interface_does_not_take_the_camera_of_the_root_along()
    {
        var nested = Element<Canvas>("<Canvas/>");
        Assert.Same(uiCamera, nested.Camera);
        Assert.Null(GameObject.Instantiate(nested.GameObject).GetComponent<Canvas>()!.Camera);
    }
}
