/*
 * Steps small animated components through time and checks their values at chosen moments. Where an
 * exact time matters a test calls World.Step with a fixed length; elsewhere it runs a number of
 * frames, so those expectations depend on the length of a frame. Components are set up by markup
 * and driven from Lua through the global "it" or from C#. Several tests start a second run while
 * the first is still going, because the older one must neither finish nor undo the newer.
 */
using System.Numerics;
using Engine;
using Scripting;
using uiext;
using Xunit;

public sealed class SmallMotionTests : ElementTest
{
    [Fact]
    public void A_slider_counts_in_steps_and_a_new_count_replaces_the_running_one()
    {
        var slider = Element<SliderAnimation>("<Slider/><SliderAnimation/>").GetComponent<Slider>()!;
        Give("slider", slider);
        Do("ends = '' it.OnAnimationEnd = function(value) ends = ends .. value end it:StartAnimation(slider, 0, 5, 0.1)");
        Frames(3);
        // Replaces the count to 5 after three frames. Only "1" may be reported in the end; a "5"
        // would mean that the first count went on.
        Do("it:StartAnimation(slider, 0, 1, 0.25)");
        var shown = new List<float>();
        for (int i = 0; i < 6; i++)
        {
            World.Step(0.25f);
            shown.Add(slider.Value);
        }
        // Each step of 0.25 seconds adds 0.25. The slider stays at 0.75, as the last step reports
        // the end value of 1 without showing it.
        Assert.Equal([0.25f, 0.5f, 0.75f, 0.75f, 0.75f, 0.75f], shown);
        Assert.Equal("1", Do("return ends"));
    }

    /// <summary>
    /// The fades continue from the alpha they find: 1 to 0.5, then 0.5 to 0.01, then 0.01 to 1.
    /// Each changes by 0.25 in the first quarter of a second.
    /// </summary>
    [Fact]
    public void A_piece_fades_to_half_to_almost_nothing_and_back()
    {
        var piece = GameObject.NewElement("piece");
        int ended = 0;
        piece.AddComponent<CanvasFade>().FadeOff(1, _ => ended++, null);
        Assert.Equal((0.75f, 0.5f), Fade());
        LuaUtil.FadeOfftoZeroGameObject(piece, 1);
        Assert.Equal((0.25f, 0.01f), Fade());
        // The fade to almost nothing does not call the callback given to FadeOff, but the later
        // fade back on does, which makes the count 2.
        Assert.Equal(1, ended);
        LuaUtil.FadeOnGameObject(piece, 1);
        Assert.Equal((0.26f, 1), Fade());
        Assert.Equal(2, ended);

        (float Soon, float AtLast) Fade()
        {
            World.Step(0.25f);
            float soon = piece.GetComponent<CanvasGroup>()!.Alpha;
            for (int i = 0; i < 5; i++)
                World.Step(0.25f);
            return (soon, piece.GetComponent<CanvasGroup>()!.Alpha);
        }
    }

    [Fact]
    public void A_single_tip_rises_and_fades_while_the_next_one_waits()
    {
        var tips = Show<LableTips>(
            """
            <object name="tips" rect="c 0,0 10x10"><LableTips txt="#label.Text" mTween="#label" labelGo="#label"/>
              <object name="label" id="label" rect="c 0,-418 100x30"><Text/><MTweenAlpha enabled="false"/></object>
            </object>
            """
        );
        (string, float) Shown() => (tips.txt.text, MathF.Round(tips.labelGo.Transform.LocalPosition.Y / 10) * 10);
        Give("labels", new List<GameObject>());
        Give("texts", new List<string>());
        Do("it:Show('one', labels, texts) it:Show('two', labels, texts)");
        // The first tip is on its way at once, and the second call does not replace its text.
        Assert.Equal(("one", 90), Shown());
        Frames(50);
        Assert.Equal((("one", 180), 1), (Shown(), tips.mTween.alpha));
        Frames(48);
        Assert.Equal(0.5f, tips.mTween.alpha, 0.1f);
        Frames(75);
        // The waiting tip appears only after the first has faded, and at full alpha again.
        Assert.Equal((("two", 180), 1), (Shown(), tips.mTween.alpha));
        Frames(100);
        // With no tip left the label is back at its resting place, still holding the last text.
        Assert.Equal(("two", -420), Shown());
    }

    /// <summary>
    /// The numbers are the lowest and highest offset in y and the widest in x, measured from the
    /// start. RoundAction moves 30 sideways and 20 up and down. With both directions set,
    /// TransLateBackground goes up.
    /// </summary>
    [Theory]
    [InlineData("<RoundAction/>", "", 0, 0, 0)]
    [InlineData("<RoundAction/>", "it.isStart = true", -20, 20, 30)]
    [InlineData("<MoveObjectScript/>", "it.isStart = true", -11.69f, 11.69f, 0)]
    [InlineData("<MoveUpDown/>", "it:DoMove()", -10.2f, 10.2f, 0)]
    [InlineData("<MoveUpDown/>", "it:DoMove() it:StopMove()", 0, 0, 0)]
    [InlineData("<UIMoveY/>", "", -5, 0, 0)]
    [InlineData("<TransLateBackground mTime='0.01'/>", "it.isMoveUp = true it.isMoveDown = true", 460, 460, 0)]
    [InlineData("<TransLateBackground mTime='0.01'/>", "it.isMoveDown = true", -460, -460, 0)]
    public void A_motion_keeps_to_its_reach_around_the_start(string component, string script, float lowest, float highest, float widest)
    {
        var start = new Vector3(70, 30, 0);
        var place = Show<Component>($"""<object name="moved" rect="c 70,30 1x1">{component}</object>""").Transform;
        Do(script);
        // Lets a one-way motion arrive before anything is recorded, which is why its lowest and
        // highest offsets are both 460.
        Frames(100);
        var way = new List<Vector3>();
        for (int i = 0; i < 300; i++, Frames())
            way.Add(place.LocalPosition - start);
        Assert.Equal(lowest, way.Min(p => p.Y), 0.1f);
        Assert.Equal(highest, way.Max(p => p.Y), 0.1f);
        Assert.Equal(widest, way.Max(p => Math.Abs(p.X)), 0.1f);
    }

    /// <summary>
    /// Each word lists the active children at one of four checks. By default earlier children stay
    /// on until the turn starts over; without m_keepActive only one is on. Without m_loop the turn
    /// ends on the first child. At 0 frames per second none is shown, which gives four empty words
    /// and so three spaces.
    /// </summary>
    [Theory]
    [InlineData("", "ab abc a ab")]
    [InlineData("m_keepActive='false'", "b c a b")]
    [InlineData("m_loop='false'", "ab abc a a")]
    [InlineData("m_fps='0'", "   ")]
    public void Children_are_shown_in_turn_and_from_the_first_when_enabled_again(string settings, string expected)
    {
        var frames = Element<UIFrameChild>($"<UIFrameChild {settings}/><object name='a'/><object name='b'/><object name='c'/>");
        for (int round = 0; round < 2; round++)
        {
            var seen = new List<string>();
            for (int i = 0; i < 4; i++)
            {
                Frames(17);
                // The search returns the parent itself first, so it is skipped.
                seen.Add(string.Concat(frames.GetComponentsInChildren<Transform>().Skip(1).Select(child => child.Name)));
            }
            Assert.Equal(expected, string.Join(' ', seen));
            // Switching the component off and on must restart the turn. If it went on instead, the
            // second round would begin with another child and not match.
            frames.Enabled = false;
            frames.Enabled = true;
        }
    }

    /// <summary>
    /// Both bounds are outside the range: at -200 and at 400 the content is hidden, one unit
    /// further in it is shown. The content starts in the opposite state, so the component has to
    /// act for the test to pass.
    /// </summary>
    [Theory]
    [InlineData(-200, false)]
    [InlineData(-199, true)]
    [InlineData(399, true)]
    [InlineData(400, false)]
    public void A_row_shows_its_content_near_the_window(float scrolled, bool shown)
    {
        var row = Show<UIMaskItemMono>(
            $"""
            <object name="rows" rect="c 0,{scrolled} 0x0"><object name="item3" rect="c 0,0 0x0">
              <UIMaskItemMono showContainer="#content" height="100" maskHeight="400"/><object name="content" id="content" active="{(
                shown ? "false" : "true"
            )}"/>
            </object></object>
            """
        );
        Assert.Equal(shown, row.showContainer.ActiveInHierarchy);
    }

    [Fact]
    public void A_picture_that_fades_anew_is_not_hidden_by_the_earlier_fade()
    {
        var fade = Element<dougouTexture>(
            """
            <dougouTexture image="#picture" effect="#sparks"/>
            <object name="picture" id="picture" rect="c 0,0 1x1" active="false"><RawImage/></object>
            <object name="sparks" id="sparks"><ParticleSystem/></object>
            """
        );
        fade.DOFade();
        Frames(40);
        // Begins again 40 frames into the first fade. At the check 25 frames later the first one
        // would be over, since a fade ends within 55 frames, and it would have hidden the picture.
        fade.DOFade();
        Frames(25);
        Assert.True(fade.image.IsActive);
        // A sixteenth of the way from 1 to 0.01 is done, so the alpha is about 0.94.
        Assert.Equal(1 - 0.99f / 16, fade.image.Color.A, 0.02f);
        Frames(30);
        Assert.Equal((false, 100), (fade.image.IsActive, fade.effect.StartLifetime));
    }

    /// <summary>
    /// The method counts from zero while Lua reads the list from one, so index 1 switches on
    /// effectPoints[2]. With two markers, index 2 is out of range and reaches the script as a
    /// LuaException.
    /// </summary>
    [Fact]
    public void Track_markers_start_hidden_and_an_index_beyond_them_is_the_scripts_error()
    {
        Element<ShiLianGuiJiCtrl>(
            """<ShiLianGuiJiCtrl><field name="effectPoints"><item v="#a"/><item v="#b"/></field></ShiLianGuiJiCtrl><object name="a" id="a"/><object name="b" id="b"/>"""
        );
        Assert.Equal(
            "false true",
            Do("it:ShowEffectByIndex(1, true) return it.effectPoints[1].ActiveInHierarchy, it.effectPoints[2].ActiveInHierarchy")
        );
        Assert.Throws<LuaException>(() => Do("it:ShowEffectByIndex(2, true)"));
    }
}
