/*
 * Checks the rewards that fly or rise over a panel: icons of MessageBox3, banners of MessageBox4,
 * and objects a script sends along a curve. A panel with the Host template has to be open, since
 * the static calls put their children into it. OpenHost shows one and lets a frame pass so that
 * its services are ready; the calls then come from Lua, and time is passed to see the objects
 * start, arrive and become free again. With several panels open the newest receives the rewards,
 * and when it goes the one before takes over.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class RewardTests()
    : WidgetTest(
        ("itemmove/ItemMove", """<ItemMove num="#root.Text"/><Text/>"""),
        (
            "itemmove/ItemUIPop",
            """<ItemUIPop text="#root.Text" image="#back.Image" icon="#back.Image" mTween="#root"/><Text/><MTweenAlpha enabled="false"/><object name="Back" id="back" rect="c 0,0 1x1"><Image/></object>"""
        ),
        ("common/LableUIPop", """<LableUIPop txt="#root.Text"/><Text/>"""),
        ("Host", """<object name="Rewards" rect="c 0,0 1x1"><MessageBox2/><MessageBox3/><MessageBox4/></object>""")
    )
{
    GameObject OpenHost()
    {
        var host = Put("Host");
        Frames(1);
        return host;
    }

    /// <summary>
    /// Sends icons numbered from 1 that start at x = 10, y = 20. The target is a world position and
    /// reaches the script as its argument.
    /// </summary>
    void Fly(int count, Vector3 to) => Do($"for i = 1, {count} do MessageBox3.ShowItemMove('q', 'icon', ..., i, 10, 20, 0.1) end", to);

    /// <summary>
    /// Covers one round of an icon: waiting its turn, flying, switched off at the end, and taken
    /// again for a later reward.
    /// </summary>
    [Fact]
    public void Icons_leave_one_after_another_arrive_and_are_used_again()
    {
        var host = OpenHost();
        Fly(3, host.Transform.TransformPoint(new(300, 200, 0)));
        var icons = host.GetComponentsInChildren<ItemMove>();
        Pass(0.2f);
        // The icon with number 1 is the last in the hierarchy. After 0.2 seconds it alone has left
        // x = 10.
        Assert.Equal("3:False 2:False 1:True", string.Join(' ', icons.Select(i => $"{i.num!.text}:{i.Transform.LocalPosition.X != 10}")));
        Pass(1.3f);
        Assert.All(icons, icon => Assert.Equal((true, false), (icon.IsEnd, icon.GameObject.ActiveSelf)));
        Assert.Equal(0, Vector3.Distance(new(300, 200, -1500), icons[0].Transform.LocalPosition), 0.1f);

        Do("MessageBox3.ShowItemMoveGrid('q', 'icon', Vector3.New(0, 0, 0), 5, 0.5, 0, 0) MessageBox3.Init()");
        // One icon is active but the host still has three in total, so an idle one was taken and
        // no fourth made.
        Assert.Equal((1, 3), (MessageBox3.GetCacheNumByActive(), host.GetComponentsInChildren<ItemMove>(true).Length));
        Pass(1.4f);
        Assert.Equal(0, MessageBox3.GetCacheNumByActive());
        Fly(1, default); // reuses an icon that was still shrinking
        Pass(0.5f);
        // The shrinking from its previous flight must not go on in an icon that is used again.
        Assert.Equal(0.7f, icons[2].Transform.LocalScale.X);
    }

    /// <summary>
    /// After 1.2 seconds two banners have full size and the third still has scale 0. At the end
    /// they rest at 80, the height passed in the call, and are switched off.
    /// </summary>
    [Fact]
    public void Banners_come_half_a_second_apart_and_rise()
    {
        var host = OpenHost();
        Do("for i = 1, 3 do MessageBox4.ShowItemPop('gain', 80, 7, 'icon', 'q') end");
        var pops = host.GetComponentsInChildren<ItemUIPop>();
        Pass(1.2f);
        Assert.Equal([1, 1, 0], pops.Select(pop => pop.Transform.LocalScale.X));
        Pass(2);
        Assert.All(pops, pop => Assert.Equal((80, false), (pop.Transform.LocalPosition.Y, pop.GameObject.ActiveSelf)));
    }

    [Fact]
    public void The_kind_of_a_banner_chooses_the_atlas_of_its_icon()
    {
        var atlases = new BundleFolder("ui", loose: true);
        // Sprites are named after their atlas and exist in no other, so a banner that looked in
        // the wrong atlas would have no sprite to show.
        foreach (string atlas in new[] { "icon", "resicon", "mainui" })
            atlases.Add($"atlasnew/{atlas}.vaskel", [], m => m.AddSprites("of_" + atlas));
        var host = OpenHost();
        string[] icons = ["of_icon", "of_resicon", "of_resicon", "of_resicon", "of_mainui", "of_icon"];
        for (int kind = 1; kind <= icons.Length; kind++)
            Do($"MessageBox4.ShowItemPop('gain', 80, {kind}, '{icons[kind - 1]}', 'q')");
        Assert.Equal(icons, host.GetComponentsInChildren<ItemUIPop>().Select(pop => pop.Icon!.Sprite?.Name));
    }

    /// <summary>
    /// Without a panel each service reports one error and counts nothing. The final count of two
    /// errors shows that closing a panel and opening another adds none.
    /// </summary>
    [Fact]
    public void Rewards_need_an_open_panel_and_go_with_it()
    {
        ExpectError("itemmove/ItemMove", "itemmove/ItemUIPop");
        const string Both =
            "MessageBox3.ShowItemMove('q', 'icon', Vector3.New(0, 0, 0), 1, 0, 0, 0) MessageBox4.ShowItemPop('gain', 80, 7, 'icon', 'q') ";
        const string Counts = "return MessageBox3.GetCacheNumByActive(), MessageBox4.GetCacheNumByActive()";
        Assert.Equal("0 0", Do(Both + Counts));
        var host = OpenHost();
        Assert.Equal("1 1", Do(Both + Counts));
        EngineObject.DestroyImmediate(host);
        Assert.Equal("0 0", Do("MessageBox3.Init() MessageBox4.Init() " + Counts));
        OpenHost();
        Assert.Equal(("1 1", 2), (Do(Both + Counts), Errors.Count));
    }

    /// <summary>A panel often gives its reward in the moment in which it closes: it is destroyed, only hidden, or fades out first.</summary>
    [Theory]
    [InlineData("destroy")]
    [InlineData("hide")]
    [InlineData("fade")]
    public void Rewards_come_in_the_panel_that_is_left(string way)
    {
        const string All =
            "MessageBox2.ShowUIPop2('gain', true) MessageBox3.ShowItemMove('q', 'icon', Vector3.New(0, 0, 0), 1, 0, 0, 0) MessageBox4.ShowItemPop('gain', 80, 7, 'icon', 'q')";
        var first = OpenHost();
        var second = OpenHost();
        Do(All);
        Assert.Equal((0, 3), (Rewards(first), Rewards(second)));
        // No frame passes between the leaving and the next rewards. A panel under Destroy or one
        // that fades is therefore still there and must be passed over all the same.
        if (way == "destroy")
            EngineObject.Destroy(second);
        else if (way == "hide")
            second.SetActive(false);
        else
            second.AddComponent<CanvasFade>().FadeOff(0.3f);
        Do(All);
        Assert.Equal(3, Rewards(first));
        Assert.Equal("True", Do("return MessageBox3.instance ~= nil"));

        // A text, an icon and a banner make three children in the panel that took them.
        static int Rewards(GameObject host) => host.Transform.Find("Rewards")!.ChildCount;
    }

    [Fact]
    public void A_script_flies_an_object_along_a_curve_to_its_end()
    {
        // With start and control point at zero, x is 9 times t squared. Thirds of the way give 1,
        // 4 and 9, so the start itself is not in the list.
        Assert.Equal([1, 4, 9], BezierUtils.GetBeizerList(default, default, new(9, 0, 0), 3).Select(p => MathF.Round(p.X, 3)));
        var item = GameObject.NewElement("item", root).AddComponent<MyFlyItem>();
        item.GameObject.SetActive(false);
        Do("(...):MyFlyItemTween2Delay(Vector3.New(50, 100, 0), Vector3.New(100, 0, 0), 10, 1, 0.5, 1, 0, 5, 1)", item);
        Pass(1);
        // The middle of the curve is a quarter of the start, half of the control point and a
        // quarter of the end: half of (50, 100) plus a quarter of (100, 0) is (50, 50).
        Assert.Equal(0, Vector3.Distance(new(50, 50, 0), item.Transform.LocalPosition), 8f);
        Pass(0.6f);
        // The object destroys itself on arrival, and the local variable then compares equal to
        // null.
        Assert.True(item == null);

        item = GameObject.NewElement("coin", root).AddComponent<MyFlyItem>();
        Do(
            "(...):MyFlyItemTween2(Vector3.New(5, 5, 0), Vector3.New(9, 9, 0), 3, 1, 0, 0, 5, 1):OnComplete(function() coins = 1 end)",
            item
        );
        Pass(1.2f);
        Assert.Equal(("1", true), (Do("return coins"), item == null));
    }
}
