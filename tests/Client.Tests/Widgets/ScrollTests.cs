/*
 * Plays drags, wheel turns and panel changes into scroll views and checks where the content rests
 * and what the scripts hear. A test opens one of the templates handed to the base constructor,
 * which also puts the view into the Lua global "view" so that later script lines can set it up.
 * Lua functions made by note record their calls, and Calls returns those recorded since it was
 * last asked, so each assertion covers just the steps before it. Time moves only through Frames,
 * Pass and the input helpers, so a wait must be long enough for a snap or slide to end.
 */
using System.Numerics;
using Engine;
using uiext;
using Xunit;

/// <summary>
/// Templates by name, which Open passes to Put. In "Nested" the column goes in as the row's "more"
/// argument, so it is a sibling of the row inside the outer view and does not scroll with the
/// cards.
/// </summary>
public sealed class ScrollTests()
    : WidgetTest(
        ("Cards", Row("ScrollRectEx")),
        ("Cards2", Row("ScrollRectEx2")),
        (
            "Column",
            Column(
                "ScrollRectEx",
                """<object name="Bar" id="bar" rect="r 0,0 1x300"><Scrollbar/></object>""",
                """verticalScrollbar="#bar" """
            )
        ),
        (
            "Chat",
            Column(
                "ScrollRectExForChatTab",
                $"""<object name="Friend" rect="t 0,0 300x300">{PanelScript}<object name="Face" rect="fill 0,0,0,0"><Empty4Raycast/><Button/></object></object>"""
            )
        ),
        ("Nested", Row("ScrollRectEx2", Column("ScrollView", beside: """<ScrollRectCons parentScrollRect="#view"/>"""))),
        ("Drawer", PanelScript + Row("ScrollRectExForHero", settings: """lb="#root" movement="Unrestricted" inertia="false" """))
    )
{
    /// <summary>Returns a template of five cards 100 wide in a view 300 wide.</summary>
    static string Row(string kind, string more = "", string settings = """dragChildType="Left" elasticitySpeed="10" """) =>
        $"""
            <object name="View" id="view" rect="c 0,0 300x300"><Empty4Raycast/><{kind} content="#row" vertical="false" {settings}/>
              <object name="Row" id="row" rect="l 0,0 500x300"><HorizontalLayoutGroupOffset/>
                {string.Concat(
                Enumerable.Repeat("""<object name="Card" rect="c 0,0 1x1"><LayoutElement preferredWidth="100"/></object>""", 5)
            )}
              </object>
              {more}
            </object>
            """;

    /// <summary>
    /// A view 300 high over content 700 high, which leaves 400 to scroll. Inertia is off and
    /// movement clamped, so a drag cannot carry the content beyond that range; "beside" adds
    /// components to the object that holds the view.
    /// </summary>
    static string Column(string kind, string inside = "", string settings = "", string beside = "") =>
        $"""
            <object name="Inner" rect="c 0,0 300x300"><Empty4Raycast/><{kind} content="#column" horizontal="false" inertia="false" movement="Clamped" {settings}/>{beside}
              <object name="Column" id="column" rect="t 0,0 300x700">{inside}</object>
            </object>
            """;

    /// <summary>
    /// Shows the template and returns its first T, searching from the top, so in "Nested" this is
    /// the outer view. A snapping view is given its stops under the name "cards", which then comes
    /// back as the first argument of each "rests" call.
    /// </summary>
    T Open<T>(string template)
        where T : ScrollView
    {
        var view = Put(template).GetComponentInChildren<T>()!;
        Do("view = ...", view);
        (view as SnappingScrollView)?.CenterInit(view.Content!.GameObject, "cards");
        // Registered after CenterInit and before the first frames, so a stop reached during those
        // two frames is recorded too.
        Do("LuaMessenger.AddListener('SCROLLRECT_ITEMINCENTER', note 'rests')");
        Frames(2);
        return view;
    }

    /// <summary>
    /// Sends the turns one after another with no frame between them, then runs 30 frames for the
    /// view to come to rest. Small turns therefore add up within a single gesture.
    /// </summary>
    static void Wheel(ScrollView view, params float[] turns)
    {
        foreach (float turn in turns)
            view.OnScroll(new() { ScrollDelta = new(0, turn) });
        Frames(30);
    }

    public override void Dispose()
    {
        // The flag is static and outlives the test object, so a test that sets it would otherwise
        // hold still the rows of later tests.
        GameConfig.isGuideding = false;
        base.Dispose();
    }

    /// <summary>
    /// With Center, stop i lies at -150 - 100 * i, so stop 2 is -350 and stop 4 is -550. A
    /// reduction of 2 takes the last two stops away from a centred row, as the name "difangguan"
    /// does by itself; with Left and Right the same reduction still leaves stop 4 reachable.
    /// </summary>
    [Theory]
    [InlineData("Center", 0, "cards", 4, -550)]
    [InlineData("Center", 2, "cards", 2, -350)]
    [InlineData("Center", 0, "difangguan", 2, -350)]
    [InlineData("Left", 2, "cards", 4, -400)]
    [InlineData("Right", 2, "cards", 4, -650)]
    public void Scrolling_to_the_last_stop_ends_on_it(string type, int reduction, string name, int last, float x)
    {
        var view = Open<ScrollRectEx>("Cards");
        Do(
            $"view.DragChildType = ScrollRectEx.DragChildPos.{type} view.reduction = {reduction} view:CenterInit(view.Content.GameObject, '{name}')"
        );
        // The second call asks for one stop too many and must change nothing: the row still rests
        // on "last", and the message is heard once. Its number counts from one, hence last + 1.
        Do($"view:ResetTargetIndex({last}) view:ResetTargetIndex({last + 1})");
        Frames(60);
        Assert.Equal((x, $"rests({name},{last + 1})"), (view.Content!.AnchoredPosition.X, Calls()));
    }

    [Fact]
    public void A_row_snaps_after_a_drag_and_goes_a_stop_for_a_notch_of_the_wheel()
    {
        var view = Open<ScrollRectEx>("Cards");
        Do(
            "view.DragChildType = ScrollRectEx.DragChildPos.Center view.onBeginDrag = note 'begin' view.onendDrag = note 'end' view:CenterOnClick(0)"
        );
        Drag(view, -130, 0);
        Frames(30);
        // The position -350 is stop 2, which the message reports as 3.
        Assert.Equal((-350, "begin() end() rests(cards,3)"), (view.Content!.AnchoredPosition.X, Calls()));

        Wheel(view, 2);
        // A turn of 2 moves two stops, from -350 to -550.
        Assert.Equal((-550, "rests(cards,5)"), (view.Content.AnchoredPosition.X, Calls()));
        // Five turns of -0.25 make -1.25, which is one whole notch back: from -550 to -450.
        Wheel(view, -0.25f, -0.25f, -0.25f, -0.25f, -0.25f); // a touchpad
        Assert.Equal((-450, "rests(cards,4)"), (view.Content.AnchoredPosition.X, Calls()));
        view.needCorrect = false;
        // Twenty notches from stop 3 end on the last stop, also with needCorrect off.
        Wheel(view, 20);
        Assert.Equal(-550, view.Content.AnchoredPosition.X);

        // From -550 a drag of 600 would reach 50; the row is held at its first stop, -150.
        Drag(view, 600, 0);
        Assert.Equal(-150, view.Content.AnchoredPosition.X);
    }

    /// <summary>
    /// While the guide flag is set, a drag leaves both kinds of row at 0. The exception is a
    /// ScrollRectEx2 with DoDray on, here aligned to the right.
    /// </summary>
    [Theory]
    [InlineData("Cards", "", false)]
    [InlineData("Cards2", "", false)]
    [InlineData("Cards2", "view.DoDray = true view.DragChildType = ScrollRectEx2.DragChildPos.Right", true)]
    public void The_guide_holds_a_row_still(string template, string setting, bool moves)
    {
        var view = Open<SnappingScrollView>(template);
        Do(setting);
        GameConfig.isGuideding = true;
        Drag(view, -200, 0);
        Assert.Equal(moves, view.Content!.AnchoredPosition.X != 0);
    }

    [Fact]
    public void A_drag_on_a_button_is_its_click()
    {
        var view = Open<ScrollRectEx>("Cards");
        // Card 1 spans 100 to 200 of the 300 wide view, so it lies in the middle. It gets an
        // Empty4Raycast so that the pointer has something to hit.
        var card = view.Content!.GetChild(1).GameObject;
        card.AddComponent<Empty4Raycast>();
        int clicks = 0;
        card.AddComponent<Button>().OnClick.AddListener(() => clicks++);
        Frames(1);
        // A drag of 20 that begins on a button counts as one click, and the row must not move at
        // all.
        Drag(view, -20, 0);
        Assert.Equal((1, 0), (clicks, view.Content.AnchoredPosition.X));
    }

    [Fact]
    public void Scripts_hear_of_pages_and_once_a_drag_of_the_nearing_end()
    {
        var view = Open<ScrollRectEx>("Column");
        Do("view:SetDragCallBack(note 'more') view:SetDragToBottomCallback(note 'bottom') view:SetDragRefreshTopCallBack(note 'page')");
        Do("view:SetScrollArrow(function(down) below = down end)");
        Drag(view, 0, 100);
        Assert.Equal("page(1) page(2)", Calls());
        // Only 400 can be scrolled, so a drag of 800 after one of 100 runs into the end. Within
        // that one drag "more" and "bottom" are each heard once, and the page count goes on from 2
        // to 3.
        Drag(view, 0, 800);
        Assert.Equal(("more() page(3) bottom()", "300"), (Calls(), Do("return below")));
        // The template sets inertia to false, so the true checked below shows that it was switched
        // on while the test ran, besides the content being back at zero.
        view.InitPos();
        Pass(0.2f);
        Assert.Equal((Vector2.Zero, true), (view.Content!.AnchoredPosition, view.Inertia));
    }

    [Fact]
    public void A_swipe_over_a_chat_row_shows_or_hides_its_button()
    {
        var view = Open<ScrollRectExForChatTab>("Chat");
        Drag(view, 60, 0);
        Drag(view, -60, 0);
        // With 40 upwards to 60 across, the drag is no longer taken as a swipe, so the expected
        // calls hold nothing for it.
        Drag(view, 60, 40);
        Assert.Equal("Friend.SetBtnVisible(true) Friend.SetBtnVisible(false)", Calls());

        // a row that only listens is selected by its tap
        var face = view.Content!.Find("Friend/Face")!.GameObject;
        // Removed at once and not at the end of the frame, so the listener added next is the only
        // one to take the tap.
        EngineObject.DestroyImmediate(face.GetComponent<Button>());
        Do("local listener = (...):AddComponent(SelectListener) listener.func = note 'tapped' listener.data = 'friend'", face);
        Frames(1);
        PushedInput.Click(view.Transform.Position.AsVector2());
        Frames(3);
        Drag(view, 60, 0);
        Assert.Equal("tapped(friend) Friend.SetBtnVisible(true)", Calls());
    }

    /// <summary>
    /// The inner view scrolls vertically and the outer one horizontally, and the larger part of the
    /// drag decides who gets it. A tie such as -100, 100 stays with the inner view. The outer
    /// scripts hear one begin and one end, and the inner view must be enabled afterwards in each
    /// case.
    /// </summary>
    [Theory]
    [InlineData(-200, 60, "begin() end()", false)]
    [InlineData(-60, 200, "", true)]
    [InlineData(-100, 100, "", true)]
    public void A_nested_view_hands_a_cross_drag_over_once(float dx, float dy, string outerHears, bool innerMoves)
    {
        var outer = Open<ScrollRectEx2>("Nested");
        var inner = outer.Transform.Find("Inner")!.GameObject.GetComponent<ScrollView>()!;
        Do("view.onBeginDrag = note 'begin' view.onendDrag = note 'end' view.needCorrect = false");
        Drag(inner, dx, dy);
        Assert.Equal((outerHears, innerMoves, true), (Calls(), inner.Content!.AnchoredPosition.Y > 0, inner.Enabled));
    }

    /// <summary>
    /// The panel is hidden in the middle of a drag. In the second case it is back before the button
    /// is released, so the release reaches a visible view whose drag has already ended and must not
    /// report a second end.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)] // before the finger is lifted
    public void A_script_hears_the_end_of_a_drag_once_when_its_panel_is_covered(bool comesBack)
    {
        var view = Open<ScrollRectEx>("Cards");
        Do("view.onBeginDrag = note 'begin' view.onendDrag = note 'end'");
        var middle = view.Transform.Position.AsVector2();
        PushedInput.Button(middle, true);
        PushedInput.Move(middle + new Vector2(50, 0));
        Frames(3);
        Assert.Equal("begin()", Calls());
        view.GameObject.SetActive(false);
        Frames(1);
        view.GameObject.SetActive(comesBack);
        PushedInput.Button(middle, false);
        Frames(2);
        // Showing and hiding the view once more must not repeat the end either.
        view.GameObject.SetActive(true);
        view.GameObject.SetActive(false);
        Assert.Equal("end()", Calls());
    }

    [Fact]
    public void A_drawer_slides_to_the_side_of_the_drag_unless_its_script_refuses()
    {
        var drawer = Open<ScrollRectExForHero>("Drawer");
        Do("view.context = 'hero'");
        // A short drag to the left is enough to send the drawer all the way to -470; 0.5 seconds
        // cover the slide, and the script gets the context with both calls.
        Drag(drawer, -30, 0);
        Pass(0.5f);
        Assert.Equal((-470, "Drawer.OnTweenOn(hero) Drawer.TweenOnFinish(hero)"), (drawer.Content!.LocalPosition.X, Calls()));
        // From here on the script refuses drags: neither a drag nor the wheel moves the drawer or
        // makes a call.
        Do("answers.OnCanDrag = false");
        Drag(drawer, 30, 0);
        Wheel(drawer, 1);
        Assert.Equal((-470, ""), (drawer.Content.LocalPosition.X, Calls()));
        // The refusal is still in force, but the button method slides the drawer to 45 regardless.
        Do("view:DragRightBtn()");
        Pass(0.5f);
        Assert.Equal((45, "Drawer.OnTweenOff(hero) Drawer.TweenOffFinish(hero)"), (drawer.Content.LocalPosition.X, Calls()));
    }

    /// <summary>
    /// The drawer itself or its "lb" object is hidden, either before the slide or 0.2 seconds into
    /// it. The drawer must still be at its end position when shown again, with both the start and
    /// the finish reported once. No context is set, so the calls have no argument.
    /// </summary>
    [Theory]
    [InlineData("view.GameObject:SetActive(false) view:DragLeftBtn()", "", -470, "Drawer.OnTweenOn() Drawer.TweenOnFinish()")]
    [InlineData("view.lb.GameObject:SetActive(false) view:DragRightBtn()", "", 45, "Drawer.OnTweenOff() Drawer.TweenOffFinish()")]
    [InlineData("view:DragLeftBtn()", "view.lb.GameObject:SetActive(false)", -470, "Drawer.OnTweenOn() Drawer.TweenOnFinish()")]
    public void A_hidden_drawer_slides_to_its_end_and_tells_its_script(string first, string midway, float end, string heard)
    {
        var drawer = Open<ScrollRectExForHero>("Drawer");
        Do(first);
        Pass(0.2f);
        Do(midway);
        Pass(0.3f);
        Do("view.GameObject:SetActive(true) view.lb.GameObject:SetActive(true)");
        Frames(2);
        Assert.Equal((end, heard), (drawer.Content!.LocalPosition.X, Calls()));
    }
}
