/*
 * Drives tab bars, sliding panels and progress bars and checks which pages are shown, which script
 * methods are called and in which order. Open shows a template and keeps its TabContainer in the
 * Lua global "tabs" with the context 7, which pages get as their second argument. Tabs are
 * switched through their toggle, through ShowTab or through OnClick, and these paths do not all
 * behave alike. Calls returns what was recorded since it was last asked, so the order of the
 * assertions matters.
 */
using System.Numerics;
using Engine;
using Xunit;

/// <summary>
/// Page templates come first, then the panels that name them as prefabs. "no/Such" is the page that
/// cannot be loaded, "Animated" uses "Slide" for two tabs, and "Endless" names itself as its page.
/// </summary>
public sealed class TabTests()
    : WidgetTest(
        ("One", Script + """<TabItem anchorPos="5,6,0"/>"""),
        ("Two", Script + "<TabItem/>"),
        ("Fade", Script + """<TabItem isPlayAni="true"/>"""),
        ("Slide", Script + """<TabItem isPlayAni="true"/>"""),
        ("Side", Script + "<TweenItem/>"),
        ("Plain", Bar("One", "Two", "no/Such")),
        ("Animated", Bar("Fade", "Slide", "Slide")),
        ("Endless", "<TabItem/>" + Bar("Endless")),
        (
            "Entrance",
            """
            <object name="title" rect="t 0,0 99x9"/>
            <object name="mianban" rect="c 0,0 300x300"><object name="qieye" id="bar" rect="fill 0,0,0,0"><TabContainer/><object name="tab" rect="fill 0,0,0,0">
              <object name="a" rect="c 0,0 9x9"><TabButton container="#bar"/></object>
              <object name="b" rect="c 20,0 9x9"><TabButton container="#bar"/></object>
              <object name="c" rect="c 40,0 9x9"><TabButton container="#bar"/></object>
            </object></object></object>
            """
        ),
        ("Sliding", """<TweenContainer content="#root" parentPanel="#root" tweenspeed="1"/>""")
    )
{
    /// <summary>Returns a template of the tabs "a", "b" and "c" with these pages.</summary>
    static string Bar(params string[] pages) =>
        $"""
            {PanelScript}<object name="Pages" id="pages" rect="fill 0,0,0,0"/>
            <object name="Bar" id="bar" rect="t 0,0 300x50"><TabContainer content="#pages"/><ToggleGroup/>
              {string.Concat(
                pages.Select(
                    (page, i) =>
                        $"""<object name="{(char)('a' + i)}" rect="c 0,0 1x1"><Toggle group="#bar"/><TabButton container="#bar" prefab="{page}"/></object>"""
                )
            )}
            </object>
            """;

    /// <summary>
    /// Sets the context before the first frame, in which the first tab opens, so that page already
    /// gets the 7.
    /// </summary>
    TabContainer Open(string template)
    {
        var tabs = Put(template).GetComponentInChildren<TabContainer>()!;
        Do("tabs = ... tabs.context = 7", tabs);
        return tabs;
    }

    static void Click(TabContainer tabs, string tab) => tabs.GetTabGo(tab)!.GetComponent<Toggle>()!.IsOn = true;

    /// <summary>
    /// Lists only the active pages; a page that was left stays in the content but is hidden.
    /// Instances get "(Clone)" after the template's name, which is cut off here.
    /// </summary>
    static string ShownPages(TabContainer tabs) =>
        string.Join(' ', tabs.content!.GetComponentsInChildren<TabItem>().Select(page => page.Name.Replace("(Clone)", "")));

    [Fact]
    public void A_page_that_holds_its_own_bar_does_not_load_itself_without_end()
    {
        ExpectError("the page Endless holds a TabContainer with itself as a page");
        var outer = Open("Endless");
        Frames(10);
        // The page is loaded once, together with the bar inside it, but that inner bar does not
        // load it again.
        Assert.Single(outer.content!.GetComponentsInChildren<TabContainer>());
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void Tabs_come_to_their_places_also_after_a_close_in_the_middle(int isDestroyed)
    {
        Do($"Dialog('Entrance', {{ IsCloseDel = {isDestroyed} }})");
        // Each round closes the window at another moment of the entrance. If a half-way position
        // were kept as the resting place, the last, undisturbed entrance would end away from 0, 20
        // and 40.
        foreach (float seconds in new[] { 0.1f, 0.3f, 0.45f, 0.55f })
        {
            Enter(seconds);
            Close("Entrance");
        }
        var panel = Enter(2);
        var tabs = panel.GameObject.GetComponentsInChildren<TabButton>().Select(tab => MathF.Round(tab.Transform.LocalPosition.X, 2));
        var body = panel.Find("mianban")!.LocalPosition;
        var title = ((RectTransform)panel.Find("title")!).AnchoredPosition;
        Assert.Equal([0, 20, 40, 0, 0], [.. tabs, MathF.Round(body.Y, 2), MathF.Round(title.Y, 2)]);

        Transform Enter(float seconds)
        {
            Open("Entrance", null);
            var window = Window("Entrance")!;
            // The starting positions have to be set before the move, and the test makes both calls
            // itself.
            window.onInitMovePos();
            window.movePanel();
            Pass(seconds);
            return window.GetNowPanel()!.Transform;
        }
    }

    [Fact]
    public void Pages_are_loaded_when_their_tab_is_first_shown()
    {
        var tabs = Open("Plain");
        GameObject? raised = null;
        tabs.GetComponentInParent<LuaBehaviour>()!._AddTopLayerTopOrder = part => raised = part;
        Frames(1);
        // Only the page of the first tab has been created; the other two wait for their tab.
        Assert.Equal(("One.OnTabOn(a,7)", 1), (Calls(), tabs.content!.Transform.ChildCount));
        Do("(...):GetComponentInChildren(LuaBehaviour):AddObjTopOrder(...)", tabs.content);
        Assert.Same(tabs.content, raised); // a page raises objects through the panel that owns it
        Assert.Equal(new Vector2(5, 6), tabs.content.Transform.GetChild(0).GameObject.Rect!.AnchoredPosition);
        Click(tabs, "b");
        // The old page is told to leave before the new one is told that it is on.
        Assert.Equal(("One.OnTabOff(a,7) Two.OnTabOn(b,7)", "Two"), (Calls(), ShownPages(tabs)));

        Assert.Equal("True False a", Do("return tabs:ShowTab('a'), tabs:ShowTab('z'), tabs.curTab"));
        // Going back to a page that is already loaded calls its OnTabOn twice, while a first load
        // calls it once. The unknown tab "z" returns false and changes nothing.
        Assert.Equal("Two.OnTabOff(b,7) One.OnTabOn(a,7) One.OnTabOn(a,7)", Calls());
        Do("tabs:ShowTab('a') tabs:SetRedPointStatus('a', true) tabs.tabButtons.b:OnClick()");
        // Showing the current tab again repeats its OnTabOn. OnClick on "b" only tells the panel's
        // script and does not switch.
        Assert.Equal(("One.OnTabOn(a,7) Plain.OnClickLockTog(b)", 2), (Calls(), tabs.content.Transform.ChildCount));

        // Once "b" is not interactable, OnClick no longer tells the script. Turning its toggle on
        // still switches "a" off, whose page hears OnTabOff, but curTab stays "a".
        Do("tabs:SetButtonInteractable('b', false) tabs.tabButtons.b:OnClick()");
        Click(tabs, "b");
        Assert.Equal(("One.OnTabOff(a,7)", "a"), (Calls(), tabs.curTab));
    }

    [Fact]
    public void A_tab_whose_page_is_missing_is_on_without_one()
    {
        ExpectError("failed to load prefab:no/Such");
        var tabs = Open("Plain");
        // Called before the first frame, so the first tab never opens and page "One" is missing
        // from the calls.
        tabs.ShowTab("b");
        Frames(1);
        tabs.ShowTab("c");
        // Leaving "b" works as usual and "c" becomes the current tab, with no page shown and a
        // single error.
        Assert.Equal(("Two.OnTabOn(b,7) Two.OnTabOff(b,7)", "c", "", 1), (Calls(), tabs.curTab, ShownPages(tabs), Errors.Count));
    }

    [Fact]
    public void An_animated_page_stays_until_its_script_is_done()
    {
        var tabs = Open("Animated");
        Pass(0.3f);
        Assert.Equal("Fade.OnTabOn(a,7)", Calls());
        // Without an answer to CheckAni the old page does not count as done, so it stays visible
        // beside the new one until the answer is true.
        Do("answers.CheckAni = nil");
        Click(tabs, "b");
        // The switch does not reach the scripts at once; OnTabOff follows within the next two
        // frames.
        Assert.Equal("", Calls());
        Frames(2);
        Assert.Equal("Fade.OnTabOff(a,7)", Calls());
        Pass(0.5f);
        Assert.Equal(("Slide.OnTabOn(b,7)", "Fade Slide"), (Calls(), ShownPages(tabs)));
        Do("answers.CheckAni = true");
        Frames(3);
        Assert.Equal("Slide", ShownPages(tabs));

        Click(tabs, "c");
        Pass(0.5f);
        // Tabs "b" and "c" share one page, so it is not exchanged but hears OnTabCurOff and
        // OnTabCurOn instead.
        Assert.Equal(("Slide.OnTabCurOff(b,7) Slide.OnTabCurOn(c,7)", "Slide"), (Calls(), ShownPages(tabs)));
    }

    /// <summary>
    /// Disturbs a switch by hiding the panel before or during it, by switching back, or by asking
    /// for two tabs in a row. When all is settled exactly one page may be visible, that of the last
    /// tab asked for.
    /// </summary>
    [Theory]
    [InlineData("panel:SetActive(false) tabs:ShowTab('b')", "", "Slide")]
    [InlineData("tabs:ShowTab('b')", "panel:SetActive(false)", "Slide")]
    [InlineData("tabs:ShowTab('b')", "tabs:ShowTab('a')", "Fade")]
    [InlineData("tabs:ShowTab('b') tabs:ShowTab('c')", "", "Slide")] // tabs of one page
    public void A_disturbed_switch_leaves_one_animated_page(string first, string then, string shown)
    {
        var tabs = Open("Animated");
        Pass(0.3f);
        Do("panel = tabs.Transform.Parent.GameObject " + first);
        Frames(1);
        Do(then);
        Pass(0.3f);
        Do("panel:SetActive(true)");
        Pass(0.3f);
        Assert.Equal(shown, ShownPages(tabs));
    }

    [Fact]
    public void A_waiting_page_gets_the_context_of_its_own_switch()
    {
        Open("Animated");
        Pass(0.3f);
        // Changes the context right after ShowTab, while the new page is still waiting. Both pages
        // must get the "hero" table that was set when the switch began; its __tostring makes it
        // readable in the calls. Emptying "calls" drops those made by opening.
        Do("calls = {} tabs.context = setmetatable({}, { __tostring = function() return 'hero' end }) tabs:ShowTab('b') tabs.context = {}");
        Pass(0.3f);
        Assert.Equal("Fade.OnTabOff(a,hero) Slide.OnTabOn(b,hero) Slide.OnTabOn(b,hero)", Calls());
    }

    [Fact]
    public void A_panel_slides_aside_once_and_only_for_a_page_that_exists()
    {
        ExpectError("failed to load prefab:no/Such");
        var panel = Put("Sliding");
        Do("slider = ... slider:OnShowPerfab('no/Such', 0) slider:OnClosePerfab()", panel.GetComponent<TweenContainer>()!);
        Pass(0.5f);
        // A page that cannot be loaded leaves the panel in its place, and closing afterwards has
        // nothing to slide back.
        Assert.Equal((0, 1), (panel.Transform.LocalPosition.X, Errors.Count));

        Do("slider.context = 'x' slider:OnShowPerfab('Side', 0)");
        Pass(0.5f);
        // Asks for the same page half a second into the slide. The panel must still end exactly
        // one screen width to the left after 1.1 seconds in all, although the page hears OnTweenOn
        // again.
        Do("slider:OnShowPerfab('Side', 0)");
        Pass(0.6f);
        Assert.Equal(-UGUIUtil.getScreenWidth(), panel.Transform.LocalPosition.X);
        Do("slider:OnClosePerfab()");
        Pass(1.1f);
        Assert.Equal((0, "Side.OnTweenOn(x) Side.OnTweenOn(x) Side.OnTweenOff(x)"), (panel.Transform.LocalPosition.X, Calls()));
    }

    /// <summary>
    /// UpdateStatus takes start, end and seconds. From 0.8 to 0.3 the bar runs up through full, a
    /// way of 0.5 in 0.5 seconds, so after 0.3 seconds it shows 0.1. An end of 1 wraps to 0 and is
    /// reported so. LoopEndVal with no rounds sets the value at once without a report; EndLoop
    /// keeps only the fraction of 1.25, and a later LoopEndVal replaces the running loop.
    /// </summary>
    [Theory]
    [InlineData("UpdateStatus(0.8, 0.3, 0.5)", 0.3f, 0.1f, "done(0.3)", 0.3f)]
    [InlineData("UpdateStatus(0.2, 1, 0.5)", 0.25f, 0.6f, "done(0.0)", 0)]
    [InlineData("UpdateStatus(0.2, 0.7, 0)", 0, 0.7f, "done(0.7)", 0.7f)]
    [InlineData("LoopEndVal(2, 0.3)", 0.25f, 0, "done(0.3)", 0.3f)]
    [InlineData("LoopEndVal(0, 0.4)", 0, 0.4f, "", 0.4f)]
    [InlineData("LoopEndVal(3, 1.25) bar:LoopStage() bar:EndLoop()", 0.2f, 0.25f, "", 0.25f)]
    [InlineData("LoopEndVal(3, 0.9) bar:LoopStage() bar:LoopEndVal(0, 0.4)", 0.2f, 0.4f, "", 0.4f)]
    public void A_progress_bar_runs_through_full(string call, float after, float shows, string reports, float end)
    {
        var slider = GameObject.NewElement("bar", root).AddComponent<Slider>();
        // Differs from the start values in the calls, so a bar that began at its present value
        // would miss the expected one.
        slider.Value = 0.5f;
        Do(
            "bar = ... bar.OnAnimationEnd = function(v) note 'done'(('%.1f'):format(v)) end bar:" + call,
            slider.GameObject.AddComponent<SilderAnim>()
        );
        // Steps of 0.01 seconds keep the reading within the tolerance of 0.03.
        Pass(after, frame: 0.01f);
        Assert.Equal(shows, slider.Value, 0.03f);
        Pass(1.5f, frame: 0.01f);
        Assert.Equal((reports, end), (Calls(), slider.Value));
    }

    [Fact]
    public void A_background_grows_with_its_text()
    {
        var text = GameObject.NewElement("text", root).AddComponent<TextBackImg>();
        text.target = GameObject.NewElement("back", root).Rect;
        text.paddingX = 20;
        // The target has to be set first, as no frame runs between this change and the check: 140
        // + 20 gives 160, and the height is taken over as it is.
        text.GameObject.Rect!.SizeDelta = new(140, 30);
        Assert.Equal(new(160, 30), text.target!.Size);
    }
}
