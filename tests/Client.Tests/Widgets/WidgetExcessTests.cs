/*
 * Feeds components with absurd numbers, templates that contain themselves and texts with thousands
 * of pictures, and checks that each is reported once while the frames go on. The constructor
 * builds small asset bundles, starts the asset system and hooks Keep to the log, which gathers
 * warnings and errors in lines. Each test announces its expected error, runs several frames so
 * that a repeated report would show, and then counts.
 */
using System.Numerics;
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
        // The sprites must be in place before StartAssets. Mirror holds a stub of itself, Hen and
        // Egg hold each other, and Bare has an object without a rect; each is a case of the
        // template test below.
        new BundleFolder("ui", loose: true)
            .Add("atlasnew/icons.vaskel", [], m => m.AddSprites("gold"))
            .Add("atlasnew/tongyong.vaskel", [], m => m.AddSprites("heidi"))
            .Add("atlasnew/emoji.vaskel", [], m => m.AddSprites("e1"))
            .Add("prefab/mirror.vaskel", [], m => m.Add("Mirror", "template", Holding("Mirror")))
            .Add("prefab/hen.vaskel", [], m => m.Add("Hen", "template", Holding("Egg")))
            .Add("prefab/egg.vaskel", [], m => m.Add("Egg", "template", Holding("Hen")))
            .Add("prefab/bare.vaskel", [], m => m.Add("Bare", "template", "<template><object name=\"Bare\"/></template>"))
            .Finish();
        new BundleFolder("res", loose: true).Finish();
        StartAssets();
        // Listens from here on, so messages from starting the assets are not counted.
        Log.Message += Keep;
    }

    public override void Dispose()
    {
        // The log event is static and would keep calling this instance after its test.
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
        // A report may land in the log or in Errors, so both are added up; entries with "[SYS_" do
        // not count.
        Assert.Single(lines.Concat(Errors.Where(line => !line.Contains("[SYS_"))));
    }

    /// <summary>
    /// The last number is how many children remain: a stub is filled once before the loop is
    /// noticed, the list still makes its five items, and the text background makes none.
    /// </summary>
    [Theory]
    [InlineData("<PrefabStub prefab='Mirror'/>", "the template Mirror holds a PrefabStub of itself", 1)]
    [InlineData("<PrefabStub prefab='Hen'/>", "the template Hen holds a PrefabStub of itself", 1)]
    [InlineData(
        "<VirtualVerticalLayoutGroup/><UIListExt prefab='Bare' delay='true'/>",
        "the template Bare is a list's item and wants a rect",
        5
    )]
    [InlineData("<TextBackImg target='#view' paddingX='5' paddingY='5'/>", "changes with each of its changes", 0)]
    public void A_template_that_cannot_work_costs_one_line(string component, string line, int children)
    {
        ExpectError(line);
        var scroll = Show<ScrollRectEx>(
            $"""
            <object name="view" id="view" rect="c 0,0 99x250"><ScrollRectEx content="#part"/>
              <object name="part" id="part" rect="fill 0,0,0,0">{component}</object>
            </object>
            """
        );
        var part = scroll.Content!;
        // One of the cases has a list, hence the null check; its five items share the same flaw
        // and must still cost one line together.
        part.GameObject.GetComponent<UIListExt>()?.InitItems(5);
        // A new size and then hiding and showing the part set off layout and enabling again, where
        // a report that is not remembered would come twice.
        scroll.GameObject.Rect!.SizeDelta += new Vector2(1, 1);
        Frames(5);
        part.GameObject.SetActive(false);
        part.GameObject.SetActive(true);
        Frames(5);
        Assert.Equal(children, part.ChildCount);
        Assert.Contains(line, Assert.Single(lines));
    }

    /// <summary>
    /// A # becomes the number of the picture, which makes 3000 different names that lead to no
    /// sprite. Those show heidi instead. The gold row names a sprite that exists, so there the line
    /// is owed to the number of pictures alone.
    /// </summary>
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
        // Of 3000 pictures 512 get an image, so index 511 is the last one.
        Assert.Equal((512, shown), (label.Transform.ChildCount, label.GetImage(511)!.Sprite!.Name));
    }

    /// <summary>
    /// Builds a template whose inner object asks for the given prefab, which is how the loops above
    /// are closed.
    /// </summary>
    static string Holding(string prefab) =>
        $"""
            <template><object name="part" rect="c 0,0 9x9"><object name="stub" rect="c 0,0 9x9"><PrefabStub prefab="{prefab}"/></object></object></template>
            """;

    void Keep(string text, string stack, LogType type)
    {
        // Plain messages are left out; warnings, errors and exceptions count as lines.
        if (type != LogType.Log)
            lines.Add(text);
    }
}
