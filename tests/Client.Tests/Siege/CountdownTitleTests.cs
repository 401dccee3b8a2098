/*
 * Tests a countdown title that shows the time left as text and the share of time past as the fill
 * of a bar. The constructor builds the timer runner, bar and text by hand; StartPro sets both
 * displays at once and starts the count, which Pass moves on in ticks of 0.1 s.
 */
using Engine;
using Xunit;

namespace Client.Tests.Siege;

public class CountdownTitleTests : GameTest
{
    readonly ZFTitle title;

    public CountdownTitleTests()
    {
        new GameObject("timers").AddComponent<Timer2Runner>();
        title = new GameObject("title").AddComponent<ZFTitle>();
        title.sr = new GameObject("bar").AddComponent<SpriteRenderer>();
        title.sr.Sprite = Sprite.Of(Texture2D.White);
        title.sr.SharedMaterial = new Material(Shader.Find("Game/Build/Sprite Fill With Block"));
        title.spriteTrans = title.sr.Transform;
        title.timeText = new GameObject("time").AddComponent<WorldText>();
    }

    /// <summary>
    /// The time left is rounded up to whole seconds: 59.2 reads 01:00, and 1.6 - 1.2 = 0.4 reads
    /// 01. More time past than there is, 12 of 10, gives 00 and a full bar.
    /// </summary>
    [Theory]
    [InlineData(36000, 0, "10:00:00", 0)]
    [InlineData(7450, 3725, "01:02:05", 0.5)]
    [InlineData(59.2, 0, "01:00", 0)]
    [InlineData(1.6, 1.2, "01", 0.75)]
    [InlineData(10, 12, "00", 1)]
    public void It_shows_the_time_that_is_left_at_once(float all, float past, string text, float fill)
    {
        title.StartPro(all, past);
        Assert.Equal(text, title.timeText!.Text);
        Assert.Equal(fill, title.sr!.Material!.GetFloat("_Fill"), 0.001);
    }

    [Fact]
    public void A_bar_without_a_material_gets_one_that_fills()
    {
        title.sr!.SharedMaterial = null;
        title.StartPro(10, 5);
        Assert.Equal(("Game/Build/Sprite Fill With Block", 0.5f), (title.sr.Material?.Shader?.Name, title.sr.Material?.GetFloat("_Fill")));
    }

    [Fact]
    public void A_month_runs_as_fast_as_ten_seconds()
    {
        // Near 2,500,000 a float moves in steps of 0.25, so adding 0.1 to one would change
        // nothing; the count must not stall there.
        title.StartPro(2_592_000, 2_500_000);
        Pass(60);
        Assert.Equal(2_500_060, title.pastTime, 0.11);
        title.StartPro(10, 0);
        Pass(12);
        Assert.Equal((10.1, "00"), (title.pastTime, title.timeText!.Text)); // the 101st tick finds the bar full
    }

    [Theory]
    [InlineData("full", 3.1)]
    [InlineData("hidden", 1.1)]
    [InlineData("destroyed", 1.1)]
    public void It_counts_until_it_is_full_hidden_or_destroyed(string end, float counted)
    {
        title.StartPro(3, 0);
        Pass(1);
        if (end == "hidden")
            title.SetAllShow(false);
        if (end == "destroyed")
            EngineObject.Destroy(title.GameObject);
        Pass(5);
        // The full bar stops at 3.1 because one more tick is needed to find it full. The tolerance
        // allows one tick either way.
        Assert.Equal(counted, title.pastTime, 0.11);
    }
}
