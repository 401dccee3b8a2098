/*
 * Starts the tweens of TweenUtil from Lua on one small element and compares what the element shows
 * after a counted number of frames. The constructor builds the element and stores its parts in Lua
 * globals, which the scripts in the tests use. Time moves only through Frames, so a test can look
 * at a tween near its start, half way and after its end, or interrupt it with a second order.
 */
using System.Numerics;
using Engine;
using Xunit;

/// <summary>The ready-made tweens, started by scripts. Each lasts a second.</summary>
public sealed class TweenUtilTests : ElementTest
{
    /// <summary>
    /// In frames, which makes a frame 0.02 seconds long.
    /// </summary>
    const int HalfASecond = 25;

    readonly Text label;

    public TweenUtilTests()
    {
        label = Element<Text>(
            "<Text/><CanvasGroup/><MTweenAlpha enabled='false'/><object name='icon' rect='c 0,0 9x9'><Image/></object>",
            "50x50"
        );
        Do("go = it.GameObject group = go:GetComponent(CanvasGroup) fade = go:GetComponent('MTweenAlpha')");
    }

    /// <summary>
    /// The first number is the expected start and the second the end. A count drops its decimals,
    /// so 9.99 ends as 9 and not 10. The row above twenty million needs double precision, as a
    /// float cannot hold the odd 20000011. The pattern accepts digits alone, so an exponent or a
    /// fraction would fail.
    /// </summary>
    [Theory]
    [InlineData("DoText(it, 'abcdefgh', 1)", "#it.text", 0, 8)]
    [InlineData("PlayTextAnim(it, 100, 9.99, 1)", "tonumber(it.text:match('^%d+$'))", 100, 9)]
    [InlineData("PlayTextAnim(it, 20000000, 20000011, 1)", "tonumber(it.text:match('^%d+$'))", 20000000d, 20000011d)]
    [InlineData("DoTo(0.25, 1, fade)", "go:GetComponentInChildren(Image).Color.a", 1, 0.25f)]
    [InlineData("DoAlphaGroup(go, 0.25, 0.75, 1)", "group.Alpha", 0.25f, 0.75f)]
    [InlineData("DORectTo(go.Rect, Vector2.New(100, 0), Vector2.New(200, 10), 1, 1)", "go.Rect.SizeDelta.x", 100, 200)]
    public void A_value_runs_from_its_start_to_its_end(string call, string value, double start, double end)
    {
        // Scales the value to 0 at the start and 1 at the end, also for falling values: from 100
        // to 9, a reading of 54.5 gives -45.5 / -91 = 0.5.
        double Progress() => (double.Parse(Do("return " + value)) - start) / (end - start);
        Do("TweenUtil." + call);
        Frames(2);
        Assert.InRange(Progress(), 0, 0.2f);
        Frames(HalfASecond);
        // After 27 frames, 0.54 seconds, the range is wide enough to allow for easing.
        Assert.InRange(Progress(), 0.4f, 0.9f);
        Frames(HalfASecond);
        Assert.Equal(1, Progress(), 0.001f);
    }

    /// <summary>A second order comes half way through the first one, and takes less time than is left.</summary>
    [Theory]
    [InlineData("DoText(it, 'the first line', 1)", "DoText(it, 'second', 0.2)", "it.text", "second")]
    [InlineData("DoText(it, 'the first line', 1)", "PlayTextAnim(it, 0, 7, 0.2)", "it.text", "7")]
    [InlineData("PlayTextAnim(it, 0, 50, 1)", "PlayTextAnim(it, 0, 20, 0.2)", "it.text", "20")]
    [InlineData("DoTo(1, 1, fade)", "DoTo(0.5, 0.2, fade)", "go:GetComponentInChildren(Image).Color.a", "0.5")]
    [InlineData("DoAlphaGroup(go, 0, 1, 1)", "DoAlphaGroup(go, 1, 0, 0.2)", "group.Alpha", "0")]
    [InlineData(
        "DORectTo(go.Rect, Vector2.New(0, 0), Vector2.New(200, 10), 1, 1)",
        "DORectTo(go.Rect, Vector2.New(100, 10), Vector2.New(8, 8), 0.2, 1)",
        "go.Rect.SizeDelta.x",
        "8"
    )]
    [InlineData(
        "DoShakePos(it.Transform, 1, Vector3.New(9, 9, 0))",
        "DoShakePos(it.Transform, 0.2, Vector3.New(9, 9, 0))",
        "it.Transform.LocalPosition.x",
        "0"
    )]
    public void The_newer_of_two_orders_has_the_last_word(string first, string second, string value, string end)
    {
        Do("TweenUtil." + first);
        Frames(HalfASecond);
        Do("TweenUtil." + second);
        // The second order ends at 0.7 seconds, while the first would run to 1.0. Waiting until
        // 1.5 gives a first order that is still running the time to overwrite the result.
        Frames(2 * HalfASecond);
        Assert.Equal(end, Do("return " + value));
    }

    [Theory]
    [InlineData("StopTween")]
    [InlineData("PauseTween")]
    public void A_count_that_was_stopped_can_go_on(string stop)
    {
        Do("count = TweenUtil.PlayTextAnim(it, 0, 100, 1)");
        Frames(HalfASecond);
        Do($"TweenUtil.{stop}(count)");
        string frozen = label.text;
        Frames(2 * HalfASecond);
        Assert.Equal(frozen, label.text);
        Do("count:Play()");
        // Half of the count is left, so a second is more than enough, provided that Play goes on
        // from where it stopped.
        Frames(2 * HalfASecond);
        Assert.Equal("100", label.text);
    }

    [Fact]
    public void A_count_that_was_stopped_for_good_does_not_report_its_end_when_the_next_one_begins()
    {
        Do("ended = false count = TweenUtil.PlayTextAnim(it, 0, 100, 1):OnComplete(function() ended = true end)");
        Frames(HalfASecond);
        // The new count takes over the label from the stopped one, which must be dropped without
        // calling its OnComplete.
        Do("TweenUtil.StopTween(count) TweenUtil.PlayTextAnim(it, 0, 50, 0.2)");
        Frames(HalfASecond);
        Assert.Equal("false 50", Do("return ended, it.text"));
    }

    [Fact]
    public void A_shake_comes_back_a_model_fades_and_other_objects_are_left_alone()
    {
        var body = new GameObject("body").AddComponent<SkinnedMeshRenderer>();
        body.SharedMaterial = new Material(Shader.Find("Custom/role"));
        Give("model", body.GameObject);
        // None of these may have an effect or raise an error: there is no transform to shake, go
        // has no model to fade, and the model has no CanvasGroup.
        Do("TweenUtil.DoShakePos(nil, 1, Vector3.New(9, 9, 0)) TweenUtil.DoAlpha(go, 0, 1, 1) TweenUtil.DoAlphaGroup(model, 0, 1, 1)");
        Do("TweenUtil.DoShakePos(it.Transform, 1, Vector3.New(9, 9, 0)) TweenUtil.DoAlpha(model, 1, 0.5, 1)");
        // No frame has run since the order, so the fade has not yet written its starting value of
        // 1.
        Assert.Equal(0, body.Material!.GetFloat("_Alpha"));
        Frames(3);
        Assert.NotEqual(Vector3.Zero, label.Transform.LocalPosition);
        Frames(2 * HalfASecond);
        AssertNear(Vector2.Zero, label.Transform.LocalPosition.AsVector2());
        Assert.Equal(0.5f, body.Material.GetFloat("_Alpha"));
    }
}
