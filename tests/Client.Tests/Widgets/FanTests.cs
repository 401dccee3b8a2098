/*
 * Checks where a circle layout puts its buttons, in what order they get there and which backdrop
 * goes with their number. The constructor makes one fan with default settings; a test changes
 * these, adds children through AddButtons, lets time run with Pass and compares rounded positions
 * through Places. The layout notices added, hidden and shown children by itself as time passes.
 */
using Engine;
using Xunit;

public sealed class FanTests : GameTest
{
    readonly MyCircleLayoutGroup fan;

    public FanTests() => fan = GameObject.NewElement("fan").AddComponent<MyCircleLayoutGroup>();

    /// <summary>
    /// Returns the images in child order. Names start again at b0 on each call, so a second call
    /// repeats a name.
    /// </summary>
    List<Image> AddButtons(int count) =>
        [
            .. Enumerable
                .Range(0, count)
                .Select(i => GameObject.NewElement("b" + i, fan.Transform).AddComponent<Button>().GameObject.AddComponent<Image>()),
        ];

    static string Places(IEnumerable<Image> buttons) =>
        string.Join(' ', buttons.Select(b => $"{b.Transform.LocalPosition.X:0},{b.Transform.LocalPosition.Y:0}"));

    /// <summary>
    /// An odd count puts one button at 0,-150; an even count leaves the middle free and starts 40
    /// to either side. The inner three of seven stand where three alone would.
    /// </summary>
    [Theory]
    [InlineData(1, "0,-150")]
    [InlineData(2, "-40,-159 40,-159")]
    [InlineData(3, "-77,-142 0,-150 77,-142")]
    [InlineData(6, "-146,36 -109,-114 -40,-159 40,-159 109,-114 146,36")]
    [InlineData(7, "-150,8 -132,-78 -77,-142 0,-150 77,-142 132,-78 150,8")]
    public void Buttons_fly_to_their_points_left_to_right(int count, string places)
    {
        var buttons = AddButtons(count);
        Pass(1);
        Assert.Equal(places, Places(buttons));
    }

    [Fact]
    public void Hiding_a_button_in_flight_lays_out_the_others_and_changes_the_backdrop()
    {
        fan.btnbg = fan.GameObject.AddComponent<MyCircleLayoutBackground>();
        fan.btnbg.btnbgs = [.. Enumerable.Range(0, 5).Select(i => GameObject.NewElement("back" + i))];
        fan.act1_type = MyCircleLayoutGroup.ActType.RightToLeft;
        fan.delayTime = 0.3f;
        var buttons = AddButtons(4);
        // 0.2 s is less than the delay of 0.3 s, and the flight starts from the right, so the
        // first three have not left yet.
        Pass(0.2f);
        Assert.Equal("0,0 0,0 0,0", Places(buttons[..3]));
        buttons[3].GameObject.SetActive(false);
        Pass(2);
        Assert.Equal("-77,-142 0,-150 77,-142", Places(buttons[..3]));
        // Backdrop 0 stays on beside the one whose index is the number of visible buttons, now 3.
        Assert.Equal([true, false, false, true, false], fan.btnbg.btnbgs.Select(back => back!.ActiveSelf));
    }

    [Fact]
    public void Copies_of_one_name_are_told_apart()
    {
        var buttons = AddButtons(3);
        buttons.ForEach(button => button.GameObject.Name = "Button(Clone)");
        buttons[2].GameObject.SetActive(false);
        Pass(1);
        // The number of visible buttons stays 2 and the names are equal, so neither tells the
        // layout that a different pair is showing.
        buttons[0].GameObject.SetActive(false);
        buttons[2].GameObject.SetActive(true);
        Pass(1);
        Assert.Equal("-40,-159 40,-159", Places(buttons[1..]));
        buttons.AddRange(AddButtons(1));
        Pass(1);
        Assert.Equal("-77,-142 0,-150 77,-142", Places(buttons[1..]));
    }

    [Fact]
    public void More_buttons_than_points_come_to_rest()
    {
        var buttons = AddButtons(13);
        Pass(2);
        Assert.Equal(1, buttons[10].Transform.LocalScale.X);
        Assert.Equal("0,0 0,0", Places(buttons[11..]));
    }

    /// <summary>
    /// In the last row neighbours would be 301 apart on a circle only 2 * 150 = 300 across.
    /// </summary>
    [Theory]
    [InlineData(150, 0)]
    [InlineData(0, 80)]
    [InlineData(150, 301)]
    public void An_impossible_arc_keeps_the_last_points(float radius, float spacing)
    {
        ExpectError("no arc");
        // Lets the layout work out valid points first, as these are the ones it must keep. Resort
        // later meets the same bad values, yet the error is logged once.
        Pass(0.1f);
        fan.radius = radius;
        fan.spacing = spacing;
        var buttons = AddButtons(2);
        Pass(1);
        fan.Resort();
        Assert.Equal(("-40,-159 40,-159", 1), (Places(buttons), Errors.Count));
    }

    [Fact]
    public void Without_the_flight_buttons_fade_in_one_after_another()
    {
        fan.act1 = false;
        var buttons = AddButtons(2);
        Pass(0.15f);
        Assert.True(buttons[0].Color.A > 0.1f && buttons[0].Transform.LocalPosition.Y > -159);
        Assert.Equal(0.01f, buttons[1].Color.A);
        Pass(1);
        Assert.Equal(("-40,-159 40,-159", 1), (Places(buttons), buttons[1].Color.A));
    }
}
