/*
 * Checks three head widgets on bare objects over game time: the BloodItem bar, the blinking
 * BuffItemMono icon and the MainSkillTextTween burst. NewBar wires a bar by hand; the tests then
 * call the widget and move the clock with Pass. A check made before the next Pass sees what a call
 * did at once, and a check after it sees how far the animation has got.
 */
using Engine;
using Xunit;

namespace Client.Tests.Battle;

public sealed class HeadWidgetTests : GameTest
{
    /// <summary>Layers: 0 is white, 1 and 2 are the two rage colours, -1 is none.</summary>
    [Theory]
    [InlineData(0.5f, 1f, -1, 0, 0.5f, 1f)]
    [InlineData(0.5f, 1.4f, 0, 1, 0f, 0.4f)]
    [InlineData(0.5f, 2.5f, 1, 2, 0f, 0.5f)]
    [InlineData(1.5f, 2f, 1, 2, 0f, 0f)]
    [InlineData(3.4f, 3.6f, 0, 1, 0.4f, 0.6f)]
    [InlineData(2.5f, 0.2f, -1, 0, 0.5f, 0.2f)]
    public void Rage_stacks_in_layers(float before, float after, int below, int top, float startsAt, float endsAt)
    {
        var bar = NewBar();
        Color[] layers = [Color.White, bar.angerColor1, bar.angerColor2];
        bar.UpdateValue(before, BloodItem.ANGER, "");
        Pass(0.6f);
        bar.UpdateValue(after, BloodItem.ANGER, "");
        // The whole part of the value picks the layer and the rest is its fill: 1.4 is colour 1
        // over white at 0.4, 2.5 is colour 2 over colour 1 at 0.5, and 3.6 is colour 1 over white
        // again.
        Assert.Equal(below, bar.angerValueBg!.IsActive ? Array.IndexOf(layers, bar.angerValueBg.Color) : -1);
        Assert.Equal(layers[top], bar.angerValue!.Color);
        // Climbing to a new layer starts empty (0.5 to 1.4). Within a layer (3.4 to 3.6) or on the
        // way down (2.5 to 0.2) the fill goes on from the old fraction.
        Assert.Equal(startsAt, bar.angerValue.FillAmount, 3);
        Pass(0.6f);
        Assert.Equal(endsAt, bar.angerValue.FillAmount, 3);
    }

    [Fact]
    public void A_bar_that_is_shown_again_stands_at_its_last_value_with_its_tip_closed()
    {
        var bar = NewBar();
        bar.OnShowNameTips(true);
        Assert.True(bar.tips!.ActiveSelf);
        bar.UpdateValue(0.9f, BloodItem.HP, "");
        Pass(0.1f);
        bar.SetHideOrGray(BloodItem.HIDDEN);
        // This value arrives while the bar is hidden, so it must be kept for the next showing
        // instead of the earlier 0.9. Graying dims the image but must not bring the bar back.
        bar.UpdateValue(0.3f, BloodItem.HP, "");
        bar.SetHideOrGray(BloodItem.GRAY);
        Assert.Equal((false, 0.5f), (bar.IsActive, bar.bloodValue!.Color.A));

        bar.SetHideOrGray(BloodItem.SHOWN);
        Pass(0.1f);
        Assert.Equal((0.3f, 1f, false), (bar.bloodValue.FillAmount, bar.bloodValue.Color.A, bar.tips.ActiveSelf));
    }

    [Fact]
    public void An_icon_blinks_while_it_is_shown()
    {
        var icon = GameObject.NewElement("icon").AddComponent<BuffItemMono>();
        // A step of no length lets the icon set up its CanvasGroup without using up any of the
        // blink.
        World.Step(0);
        var group = icon.GetComponent<CanvasGroup>()!;
        Pass(1);
        Assert.Equal(0.01f, group.Alpha, 2);
        Pass(1);
        Assert.Equal(1, group.Alpha, 2);
        // Half a second stops the blink between its ends, so the 1 read after enabling again
        // proves a restart.
        Pass(0.5f);
        icon.Enabled = false;
        float frozen = group.Alpha;
        Pass(0.3f);
        Assert.Equal(frozen, group.Alpha);
        icon.Enabled = true;
        Assert.Equal(1, group.Alpha);
    }

    [Fact]
    public void A_name_bursts_alike_every_time_also_when_it_is_hidden_halfway()
    {
        var burst = new GameObject("burst").AddComponent<MainSkillTextTween>();
        var text = new GameObject("text").Transform;
        text.SetParent(burst.Transform, false);
        burst.BaoStep1Tm = 0.2f;
        burst.BaoStep2Tm = 0.1f;
        burst.BaoStep3Tm = 0.5f;
        burst.BaoScale = 2;
        burst.BaoSpeed3 = 100;

        var first = Play(hiddenAfter: -1);
        Assert.Equal(2, first.Max(frame => frame.Scale), 2);
        Assert.Equal(35, first.Max(frame => frame.Height), 1.5);
        // Twelve frames of 0.02 second hide the burst at 0.24, after the first step of 0.2. Equal
        // lists mean that it resumes there and that the hidden second does not count.
        Assert.Equal(first, Play(hiddenAfter: 12));

        List<(float Scale, float Height)> Play(int hiddenAfter)
        {
            List<(float, float)> frames = [];
            // The burst switches itself off when done. The cap of 100 frames ends a burst that
            // never does, and the check below the loop then fails.
            for (burst.GameObject.SetActive(true); burst.IsActive && frames.Count < 100; )
            {
                Pass(0.02f);
                frames.Add((text.LocalScale.X, text.LocalPosition.Y));
                if (frames.Count != hiddenAfter)
                    continue;
                burst.GameObject.SetActive(false);
                Pass(1);
                burst.GameObject.SetActive(true);
            }
            Assert.False(burst.IsActive);
            return frames;
        }
    }

    /// <summary>
    /// The tip starts closed, so a test that finds it open knows that the bar opened it.
    /// </summary>
    static BloodItem NewBar()
    {
        var bar = GameObject.NewElement("bar").AddComponent<BloodItem>();
        bar.bloodValue = GameObject.NewElement("hp").AddComponent<Image>();
        bar.angerValue = GameObject.NewElement("rage").AddComponent<Image>();
        bar.angerValueBg = GameObject.NewElement("below").AddComponent<Image>();
        bar.tips = GameObject.NewElement("tip");
        bar.tips.SetActive(false);
        return bar;
    }
}
