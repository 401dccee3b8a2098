using Engine;
using kq.res;
using uiext;
using Xunit;

/// <summary>
/// Templates come from downloads and texts from other players: what is absurd in them costs one line in the log, and the next frame comes.
/// </summary>
public sealed class WidgetExcessTests : ElementTest
{
    readonly List<string> lines = [];

    public WidgetExcessTests()
    {
        AssetLoader2.debugRes = true;
        new BundleFolder("ui", loose: true)
            .Add("atlasnew/icons.vaskel", [], m => m.AddSprites("gold"))
            .Add("atlasnew/tongyong.vaskel", [], m => m.AddSprites("heidi"))
            .Add("atlasnew/emoji.vaskel", [], m => m.AddSprites("e1"))
            .Finish();
        new BundleFolder("res", loose: true).Finish();
        StartAssets();
        Log.Message += Keep;
    }

    public override void Dispose()
    {
        Log.Message -= Keep;
        base.Dispose();
    }

    [Theory]
    [InlineData("""<UICircleImage FillPercent="1e9"/>""")]
    [InlineData("""<UICircleImage Segements="2000000000" Fill="false"/>""")]
    [InlineData("""<MyCircleLayoutGroup spacing="1e-9"/>""")]
    [InlineData("""<MyCircleLayoutGroup radius="1e30"/>""")]
    public void An_absurd_number_in_a_template_costs_one_line(string component)
    {
        ExpectError("element(Clone)'");
        Show<Component>($"""<object name="element" rect="c 0,0 9x9">{component}<object name="button" rect="c 0,0 9x9"/></object>""");
        Frames(5);
        Assert.Single(lines.Concat(Errors.Where(line => !line.Contains("[SYS_"))));
    }

    [Theory]
    [InlineData("atlas#.gold", "heidi")]
    [InlineData("icons.sprite#", "heidi")]
    [InlineData("emoji.x#y64", "heidi")]
    [InlineData("emoji.x64", "heidi")]
    [InlineData("icons.gold", "gold")]
    public void Thousands_of_icons_cost_one_line(string picture, string shown)
    {
        ExpectError("its text names pictures");
        var label = Element<TextWithIcon>("<TextWithIcon/>");
        label.text = string.Concat(Enumerable.Range(0, 3000).Select(i => $"<quad img={picture.Replace("#", $"{i}")} />"));
        Frames(5);
        Assert.Single(lines);
        Assert.Equal((512, shown), (label.Transform.ChildCount, label.GetImage(511)!.Sprite!.Name));
    }

    void Keep(string text, string stack, LogType type)
    {
        if (type != LogType.Log)
            lines.Add(text);
    }
}
