/*
 * Exercises the dialog service end to end through broadcast events, with Lua controllers that each
 * test declares through Dialog. Open and Close reach the window stack, whose state is read back
 * through Window, Sees and the layer queries. The Lua table calls records what controllers and
 * panels heard, and Calls returns and empties it, so a test that wants only later entries must
 * call it first. Time moves only when a test steps the world, so fades, background loads and
 * delayed destruction are seen half-way by asserting before the next Pass or StepUntil.
 */
using Engine;
using Scripting;
using Xunit;

namespace Client.Tests.UI;

public sealed class DialogTests : PanelTest
{
    /// <summary>
    /// Binds a template to the global Lua table Panel, so that OnClose and SetActive of that panel
    /// land in calls. Only a/A and main/Main carry it; the other templates stay silent there.
    /// </summary>
    const string Script = "<LuaBehaviour luaFile=\"view/Panel\"/>";

    /// <summary>
    /// Holds the messages shown to the player. xUnit builds a new instance for each test case, so
    /// the list starts empty.
    /// </summary>
    readonly List<string> tips = [];

    public DialogTests()
        : base(
            ("a/A", Script + "<Image color=\"#ffffff00\"/>"),
            ("a/B", ""),
            ("a/C", ""),
            ("a/D", ""),
            (
                "a/Deep",
                """<object name="off" rect="c 0,0 9x9"/><object name="on" rect="c 0,0 9x9"/><object name="tip" rect="c 0,0 9x9"/>"""
            ),
            ("a/Parts", "<object name=\"part\" rect=\"c 0,0 9x9\"><LuaBehaviour luaFile=\"view/Part\"/></object>"),
            ("main/Main", Script),
            ("commondialog/ActivityDescView", ""),
            ("denglujiemian/Loading", "")
        )
    {
        // The preload entry lets a require of view.Panel succeed without a file, and the table it
        // stands for is the global set just before. Both must exist before a template with that
        // behaviour is opened.
        Do(
            """
            Panel = { OnClose = function() calls[#calls + 1] = "OnClose" end, SetActive = function(on) calls[#calls + 1] = "SetActive:" .. tostring(on) end }
            package.preload["view.Panel"] = function() return true end
            """
        );
        PlayerNotices.ShowTip = tips.Add;
    }

    /// <summary>Dialogs of these layer types open one after the other; each shows the same template under a name of its own.</summary>
    [Theory]
    [InlineData("2 2 2", "100 130 160")]
    [InlineData("1 1 1 2", "10 20 20 100")]
    [InlineData("5 5 3 4 6 2", "1 1 600 1100 1600 100")]
    [InlineData("2 2 2 2 2 2 2 2 2 2 2 2 2 2 2 3", "100 130 160 190 220 250 280 310 340 370 400 430 460 490 520 1020")]
    public void Each_layer_counts_from_its_own_order(string types, string orders)
    {
        // In the first row three dialogs of type 2 get 100, 130 and 160. Type 1 climbs from 10 to
        // 20 and stays there, and type 5 stays at 1. Type 3 gets 600 when alone, but 1020 in the
        // last row, where fifteen dialogs of type 2 have already reached 520.
        string[] type = types.Split(' ');
        for (int i = 0; i < type.Length; i++)
        {
            // Each dialog needs its own name to occupy its own place in the stack, so GetPanelName
            // pairs that name with the shared template a/B.
            Do($"Dialog('x/N{i}', {{ layerType = {type[i]} }}, {{ GetPanelName = function() return 'N{i}', 'a/B' end }})");
            Open($"x/N{i}");
        }
        Assert.Equal(orders, string.Join(' ', type.Select((_, i) => Window($"x/N{i}")!.LayerOrder)));
        // The reported top layer lies 30 above the highest order in use: 160 gives 190 in the
        // first row.
        Assert.Equal(orders.Split(' ').Max(int.Parse) + 30, Messenger.RequireValue(UIEventType.GET_UI_TOPLAYER));
        for (int i = 0; i < type.Length; i++)
            Close($"x/N{i}");
        // With the stack emptied, type 3 is back at 600 even after the row that had pushed it to
        // 1020, so closed dialogs leave no trace in the count.
        Do("Dialog('a/C', { layerType = 3 })");
        Open("a/C");
        Assert.Equal(600, Window("a/C")!.LayerOrder);
    }

    [Fact]
    public void A_modal_dialog_leaves_when_it_has_faded_and_comes_back_whole_when_opened_meanwhile()
    {
        // A dialog of winType 3 asks for this template, which the fixture does not supply, so the
        // logged error has to be declared. The same holds for the other tests that open such
        // dialogs.
        ExpectError("prefab/common/captexture.vaskel");
        Do("Dialog('a/A', { winType = 3 })");
        // spCloseEvent belongs to this one request, and makes PANELCLOSEFINISH follow when the
        // close is done.
        Open("a/A", new ShowDialogData { data = 7, spCloseEvent = true });
        int finished = 0;
        Messenger.AddListener<string>(UIEventType.PANELCLOSEFINISH, _ => finished++);
        // Kept from before the close, because the assertions below look at the panel while it is
        // fading out.
        var panel = Window("a/A")!.GetNowPanel()!;
        Close("a/A");
        Close("a/A"); // a second tap on the close button
        World.Step(0.1f);
        // OnClose and OnHide appear once although the dialog was closed twice, and they come when
        // the close begins, not when the fade ends.
        Assert.Equal("a/A.OnCreate OnClose a/A.OnHide", Calls());
        // After 0.1 s about a third of the fade is done, so the alpha is near 0.67.
        Assert.InRange(panel.GetComponent<CanvasGroup>()!.Alpha, 0.6f, 0.7f);
        // The fade works on the group's alpha; the image keeps the fully transparent colour that
        // its template gave it.
        Assert.Equal(0, panel.GetComponent<Image>()!.Color.A);

        Open("a/A");
        Pass(1);
        // Fetched anew, since the window may hold another panel after the reopening. A panel
        // without a CanvasGroup counts as fully opaque.
        panel = Window("a/A")!.GetNowPanel()!;
        Assert.Equal(1, panel.GetComponent<CanvasGroup>()?.Alpha ?? 1);

        Close("a/A");
        // A fading dialog stays registered until the fade ends; only then are the controller and
        // its panel gone.
        Assert.NotNull(layer.getUICtrl("a/A"));
        Pass(1);
        Assert.Null(layer.getUICtrl("a/A"));
        Assert.Equal(0, root.ChildCount);
        Assert.Equal("a/A.OnCreate OnClose a/A.OnHide", Calls());
        Assert.Equal(1, finished); // the second opening did not ask for the close event
    }

    [Theory]
    [InlineData("CanOpen = function() return false end")]
    [InlineData("GetPanelName = function() return 'x', 'no/Such' end")]
    [InlineData("GetPanelName = function() error('broken') end")]
    public void A_fullscreen_dialog_that_cannot_open_covers_nothing(string fault)
    {
        ExpectErrorsOf(fault);
        // The fault is spliced into the functions of a/C alone, so a/B below it and a/D above it
        // open normally.
        Do($"Dialog('a/B', {{}}) Dialog('a/C', {{ fullscreen = 1 }}, {{ {fault} }}) Dialog('a/D', {{}})");
        var told = new List<bool>();
        Messenger.AddListener<bool>(UIEventType.SEND_HAS_WIN_FULLSCREEN, told.Add);
        Open("a/B");
        Open("a/C");
        Assert.True(Sees("a/B"));
        // Only the last broadcast matters, since it is the state that listeners are left with.
        Assert.False(told[^1]);
        // Just the missing template produces a tip. An error inside GetPanelName is logged but
        // shows the player nothing.
        Assert.Equal(fault.Contains("no/Such") ? 1 : 0, tips.Count); // a dialog that its script refuses is no failure
        Open("a/D");
        // a/B holds 100, so 130 shows that the failed a/C took up no place between them.
        Assert.Equal(130, Window("a/D")!.LayerOrder);
        Close("a/D");
        Close("a/B");
        Assert.Equal(false, Messenger.RequireValue(UIEventType.GET_HAS_WIN_FULLSCREEN, ""));
    }

    /// <summary>The map's panel is a main panel too, of another screen.</summary>
    [Theory, InlineData("main/Main"), InlineData("zhujiemian/MainUi")]
    public void Hiding_all_other_dialogs_leaves_the_main_panel_whatever_its_name(string main)
    {
        // a/C is also marked ismainui, so that flag alone cannot tell which panel has to stay.
        Do(
            $$"""
            Dialog('{{main}}', { ismainui = 1, layerType = 1 }, { GetPanelName = function() return 'x', 'main/Main' end })
            Dialog('a/B', {}) Dialog('a/C', { ismainui = 1, layerType = 1 })
            """
        );
        Open(main);
        // In the first round the main panel lies at the bottom of the stack, in the second it has
        // just been opened again on top. It must survive in both positions.
        foreach (bool isShownAgain in new[] { false, true }) // as by a script that leads back to the main screen
        {
            Open("a/B");
            Open("a/C");
            if (isShownAgain)
                Open(main);
            layer.HideOtherDialogs();
            Assert.Equal((true, false, false), (Sees(main), Sees("a/B"), Sees("a/C")));
        }
        if (main != "zhujiemian/MainUi")
            return;
        // With the main panel closed, a/C must not take over its role merely because it is marked
        // ismainui too.
        Close(main); // as on a map, whose panel closes all the same
        Open("a/C");
        layer.HideOtherDialogs();
        Assert.False(Sees("a/C"));
    }

    /// <summary>The loading panel goes when the dialog is there, and also when it never comes.</summary>
    [Theory]
    [InlineData("{}", "")]
    [InlineData("{}", "CanOpen = function() return false end")]
    [InlineData("{}", "GetPanelName = function() return 'x', 'no/Such' end")]
    [InlineData("{}", "GetPanelName = function() error('broken') end")]
    [InlineData("{ fullscreen = 1, winType = 1 }", "OnCreate = function() hide('a/B') end")]
    [InlineData("nil", "")]
    public void The_loading_panel_does_not_outstay_its_dialog(string settings, string own)
    {
        ExpectErrorsOf(own);
        // hide is global because the own functions of a row call it later. onHideLoading notes
        // which dialog is ready and then closes the loading panel, so the service has to call it
        // for a failed opening as well.
        Do(
            $$"""
            hide = function(name) LuaMessenger.Broadcast("lua.ui.hide.dialog", { name }) end
            Dialog('denglujiemian/Loading', {}, { GetPanelName = function() return 'x', 'denglujiemian/Loading' end })
            LoadingPanel = { onHideLoading = function(name) calls[#calls + 1] = "ready:" .. name hide('denglujiemian/Loading') end }
            Dialog('a/B', {{settings}}, { {{own}} })
            """
        );
        // Counts requests to hide the scene. The fullscreen row closes itself within OnCreate, and
        // must not leave the scene hidden behind a dialog that is gone.
        int hidden = 0;
        Messenger.AddListener(UIEventType.HIDE_CUR_SCEEN, () => hidden++);
        // showCommonLoading is what brings up the loading dialog for this opening.
        Open("a/B", new ShowDialogData { showCommonLoading = true });
        // Settings of nil make the panel load in the background, so this close arrives before
        // there is a panel to show.
        if (settings == "nil")
            Close("a/B"); // the dialog was still being loaded
        // The notice must come exactly once: none would leave the loading panel standing, and two
        // would report one opening twice.
        Assert.Single(Calls().Split(' '), call => call == "ready:a/B");
        Assert.False(layer.DialogIsOpen("Loading"));
        Assert.Equal(0, hidden);
    }

    [Fact]
    public void A_dialog_whose_panel_a_script_destroys_uncovers_what_lay_below()
    {
        Do("Dialog('a/B', {}) Dialog('a/C', { fullscreen = 1 })");
        Open("a/B");
        Open("a/C");
        Assert.False(Sees("a/B"));
        // The panel is handed to the chunk as its vararg and destroyed there, so the dialog
        // service receives no close event.
        Do("EngineObject.Destroy(...)", Window("a/C")!.GetNowPanel()!);
        // The service is given a little over a second to notice the loss, uncover a/B and drop the
        // controller.
        Pass(1.1f);
        Assert.True(Sees("a/B"));
        Assert.Null(layer.getUICtrl("a/C"));
        Open("a/C");
        // The same span passes again, to show that the new a/C is not swept away in place of the
        // destroyed one.
        Pass(1.1f);
        Assert.True(Sees("a/C"));
    }

    /// <summary>A panel that closing only hides counts for nothing while it is hidden, and comes back as it was.</summary>
    [Fact]
    public void A_kept_panel_serves_the_next_opening()
    {
        // IsCloseDel = 0 keeps the panel after closing. CanOpen reads the global refuse at each
        // opening; while that is unset, the dialog may open.
        Do(
            "Dialog('a/A', { winType = 4, fullscreen = 1, IsCloseDel = 0 }, { CanOpen = function() return not refuse end }) Dialog('a/B', {})"
        );
        Open("a/B");
        Open("a/A");
        var panel = Window("a/A")!.GetNowPanel()!;
        Close("a/A");
        Pass(1);
        // A request to display a closed dialog must not bring its kept panel back, as the next
        // assertion on visibility shows.
        Messenger.Broadcast(UIEventType.YES_DISPLAY_DIALOG, "a/A");
        Do("refuse = true");
        Open("a/A");
        // A refused opening leaves the kept panel hidden, and its fullscreen setting must not
        // cover a/B.
        Assert.Equal((false, true), (Sees("a/A"), Sees("a/B")));
        Do("refuse = false");
        Open("a/A");
        Assert.Equal((true, false), (Sees("a/A"), Sees("a/B")));
        // The same panel object returns, and the alpha that the closing fade had lowered is back
        // at 1.
        Assert.Same(panel, Window("a/A")!.GetNowPanel());
        Assert.Equal(1, panel.GetComponent<CanvasGroup>()!.Alpha);
    }

    /// <summary>Without settings the panel is loaded in the background.</summary>
    [Fact]
    public void A_panel_that_loads_late_is_dropped_when_its_dialog_closes_first_or_it_is_missing()
    {
        ExpectError(NoSuchFile, "prefab/no/such.vaskel");
        // nil in place of a settings table leads to the background load, which makes it possible
        // to close a dialog while its window is still loading.
        Do("Dialog('a/A', nil) Dialog('no/Such', nil)");
        Open("a/A");
        Assert.True(Window("a/A")!.loading);
        Close("a/A");
        Open("no/Such");
        // The failure too is found only after some frames, when the controller of the missing
        // panel is removed.
        StepUntil(() => layer.getUICtrl("no/Such") == null);
        // No child remains under the root, so the panel of a/A, closed while loading, was not
        // attached afterwards.
        Assert.Equal(0, root.ChildCount);
        Assert.Equal(["无法打开界面 no/Such"], tips);
        // The first load may still be under way when the second opening asks for the same panel.
        Open("a/A");
        Close("a/A");
        Open("a/A");
        StepUntil(() => Sees("a/A"));
        // Another 0.2 s gives the abandoned load time to finish; if its panel were attached as
        // well, the root would have two children.
        for (int i = 0; i < 20; i++)
            World.Step(0.01f);
        Assert.Equal(1, root.ChildCount);
    }

    [Fact]
    public void A_main_panel_that_a_dialog_keeps_hidden_comes_back_with_the_last_such_dialog()
    {
        Do(
            """
            Dialog('main/Main', { layerType = 1, ismainui = 1 }) Dialog('a/A', { fullscreen = 1 })
            Dialog('a/B', { isExistNoShowMain = 1 }) Dialog('a/C', { isExistNoShowMain = 1 }) Dialog('a/D', {})
            """
        );
        // The fullscreen a/A is what hides the main panel. a/B and a/C then keep it hidden through
        // isExistNoShowMain, and a/D has no say.
        foreach (string name in new[] { "main/Main", "a/A", "a/B", "a/C", "a/D" })
            Open(name);
        // Drops the entries of the openings, among them the SetActive:false that a/A caused.
        Calls();
        foreach (string name in new[] { "a/A", "a/B", "a/D" })
            Close(name);
        Assert.DoesNotContain("SetActive", Calls());
        Close("a/C");
        Assert.Contains("SetActive:true", Calls());
        // Opening a/C while the main panel is visible does not hide it: the setting only prolongs
        // a hiding that something else began. So there is nothing to restore on closing either.
        Open("a/C");
        Close("a/C");
        Assert.DoesNotContain("SetActive", Calls());
    }

    [Fact]
    public void A_fullscreen_dialog_covers_the_main_panel_through_its_script_and_the_scene()
    {
        Do(
            "Dialog('main/Main', { layerType = 1, ismainui = 1 }) Dialog('a/B', { keepBetweenScene = 1 }) Dialog('a/C', { fullscreen = 1 }) Dialog('a/D', {})"
        );
        var scene = new List<string>();
        Messenger.AddListener(UIEventType.HIDE_CUR_SCEEN, () => scene.Add("hidden"));
        Messenger.AddListener(UIEventType.SHOW_CUR_SCEEN, () => scene.Add("shown"));
        foreach (string name in new[] { "main/Main", "a/B", "a/C", "a/D" })
            Open(name);
        // The main panel is told to hide through its script after the fullscreen dialog has been
        // created, and a/D, opened above, does not tell it again.
        Assert.Equal("main/Main.OnCreate a/B.OnCreate a/C.OnCreate SetActive:false a/D.OnCreate", Calls());
        Assert.Equal((false, true, true), (Sees("a/B"), Sees("a/C"), Sees("a/D")));
        // A scene switch closes a/C and a/D, while keepBetweenScene spares a/B. With the
        // fullscreen dialog gone, a/B is visible again and the scene is shown.
        Messenger.Broadcast(UIEventType.SWITCH_SCENE);
        Assert.True(Sees("a/B"));
        Assert.Equal("a/B", layer.getCurPaneName());
        Assert.Equal(["hidden", "shown"], scene);
    }

    [Fact]
    public void Scripts_hear_the_end_of_a_fading_fullscreen_dialog_and_that_a_fading_one_is_covered()
    {
        Do(
            """
            Dialog('a/B', { winType = 4 }, { DisplayPanel = function() calls[#calls + 1] = 'covered' end })
            Dialog('a/C', { winType = 4, fullscreen = 1 })
            Dialog('a/D', {})
            """
        );
        bool fullscreen = false;
        Messenger.AddListener<bool>(UIEventType.SEND_HAS_WIN_FULLSCREEN, told => fullscreen = told);
        // a/B is closed but still fading when a/C covers it, and its DisplayPanel must be called
        // all the same.
        Open("a/B");
        Close("a/B");
        Open("a/C");
        Assert.EndsWith("covered", Calls());
        Close("a/C");
        Open("a/D");
        // While a/C fades, listeners still count a fullscreen dialog, even with a/D opened above
        // it. The flag drops only when the fade is over.
        Assert.True(fullscreen);
        Pass(1);
        Assert.False(fullscreen);
    }

    [Fact]
    public void A_reopened_panel_takes_its_effects_and_active_depth_elements_along_and_leaves_fixed_orders()
    {
        Do("Dialog('a/Deep', {}) Dialog('a/B', {})");
        Open("a/Deep");
        var panel = Window("a/Deep")!.GetNowPanel()!.Transform;
        GameObject Child(string name) => panel.Find(name)!.GameObject;
        // This depth element is inactive while the dialog moves; the one on the second child is
        // active and is the one checked below.
        Child("off").AddComponent<UIDepth>().GameObject.SetActive(false);
        var depth = Child("on").AddComponent<UIDepth>();
        var effect = Child("on").AddComponent<SpriteRenderer>();
        effect.SortingOrder = 101;
        var tip = Child("tip").AddComponent<Canvas>();
        tip.SortAt(1001);
        Open("a/B");
        Open("a/Deep");
        // Reopening above a/B moves the dialog from 100 to 160. The effect keeps its distance of 1
        // and goes from 101 to 161, the active depth element ends 20 above the dialog at 180, and
        // the canvas set to 1001 does not move.
        Assert.Equal((160, 161, 180, 1001), (Window("a/Deep")!.LayerOrder, effect.SortingOrder, depth.order, tip.SortingOrder));
    }

    /// <summary>
    /// The stubs of a panel's effects stand outside the panel. While that is hidden, one more is added, and a script switches one off; the
    /// focus of a panel that opens again switches all on. A burst that is over stays over.
    /// </summary>
    [Theory]
    [InlineData("send('lua.ui.hide.dialog', 'a/Deep')", "send('ui.show.dialog', 'a/Deep')", true)]
    [InlineData("send('ui.show.dialog', 'a/C')", "send('lua.ui.hide.dialog', 'a/C')", false)]
    [InlineData("send('NO_DISPLAY_DIALOG', 'a/Deep')", "send('YES_DISPLAY_DIALOG', 'a/Deep')", false)]
    public void Effects_on_stubs_are_seen_only_with_their_panel(string hide, string show, bool focuses)
    {
        Do("Dialog('a/Deep', { IsCloseDel = 0 }) Dialog('a/C', { fullscreen = 1 })");
        // send is global, since the hide and show scripts run later as chunks of their own.
        Do("function send(event, ...) LuaMessenger.Broadcast(event, { ... }) end");
        Open("a/Deep");
        var panel = Window("a/Deep")!.GetNowPanel()!;
        var effects = new GameObject("effects").AddComponent<uiext.UIEffectLayer>();
        var stubs = new List<GameObject>();
        Add(panel);
        Add(panel.Transform.Find("on")!.GameObject);
        var item = panel.Transform.Find("off")!.GameObject;
        item.AddComponent<Canvas>().SortAt(120);
        Add(item);
        item.SetActive(false); // a burst of light remains where an item vanishes
        // Duration and lifetime end the burst within 0.2 s, so it is over after the Pass(1) below
        // and must not be playing when the panel returns.
        var burst = stubs[2].AddComponent<ParticleSystem>();
        (burst.Loop, burst.Duration, burst.StartLifetime) = (false, 0.1f, 0.1f);
        Assert.Equal("True True True", Seen());
        Pass(1);

        Do(hide);
        // Added while the panel is hidden, so this stub has to start out unseen.
        Add(panel.Transform.Find("tip")!.GameObject);
        Assert.Equal("False False False False", Seen());
        // A script's own switch. Reopening the dialog undoes it, while merely uncovering or
        // displaying the panel again leaves the stub off.
        stubs[1].SetActive(false);
        Do(show);
        Assert.Equal($"True {focuses} True True", Seen());
        Assert.False(burst.IsPlaying);
        EngineObject.Destroy(panel);
        World.Step(0.01f);
        World.Step(0.01f);
        // The list still holds the references; a destroyed engine object compares equal to null,
        // which is what is tested.
        Assert.DoesNotContain(stubs, stub => stub != null);

        void Add(GameObject element) => stubs.Add(effects.AddStub(element, default, System.Numerics.Vector3.One, default));

        string Seen()
        {
            // One frame has to pass before the stubs follow their elements. A stub can be hidden
            // by being inactive or by a scale of zero, so both are checked.
            World.Step(0.01f);
            return string.Join(' ', stubs.Select(stub => stub.ActiveInHierarchy && stub.Transform.LossyScale != default));
        }
    }

    /// <summary>The row's script adds the effect once, and the pool hands the same row out again.</summary>
    [Theory]
    [InlineData("blur in", false)]
    [InlineData("blur in focus", true)]
    [InlineData("blur in open", true)]
    [InlineData("blur in out focus in", true)]
    [InlineData("in blur out focus in", true)]
    [InlineData("in out blur in", false)]
    [InlineData("blur in hide", false)]
    [InlineData("in effects-off out in", false)]
    [InlineData("blur late-in", false)]
    [InlineData("in blur late-out", false)]
    public void Effects_of_a_row_are_seen_unless_its_panel_is_covered(string steps, bool isSeen)
    {
        Do("Dialog('a/Deep', {})");
        Open("a/Deep");
        var dialog = layer.getUICtrl("a/Deep")!;
        var effects = new GameObject("effects").AddComponent<uiext.UIEffectLayer>();
        var list = new GameObject("list").AddComponent<LateList>();
        // Both outlive a single step: the row goes to the pool and comes back, and its stub has to
        // follow it.
        GameObject? row = null;
        GameObject? stub = null;
        foreach (string step in steps.Split(' '))
        {
            // The prefix is cut off and the rest becomes the step, so late-in performs in, but
            // during the late update of the coming frame.
            if (step.StartsWith("late-"))
                list.Change = () => Take(step[5..]);
            else
                Take(step);
            World.Step(0.01f);
        }
        Assert.Equal(isSeen, stub!.ActiveInHierarchy && stub.Transform.LossyScale != default);

        void Take(string step)
        {
            switch (step)
            {
                case "blur":
                    dialog.OnBlur();
                    break;
                case "focus":
                    dialog.OnFocus();
                    break;
                case "open":
                    Open("a/Deep");
                    break;
                case "in":
                    row = UIModelPool.GetInst().LoadUI("prefab/a/b.vaskel", "B")!;
                    row.Transform.SetParent(dialog.window!.GetNowPanel()!.Transform, false);
                    // A stub is added for the first in only; a later in relies on the pool
                    // returning the same row, whose stub must then work again.
                    stub ??= effects.AddStub(row, default, System.Numerics.Vector3.One, default);
                    break;
                case "out":
                    GameObjectUtil.DisposeGameObject(row);
                    break;
                case "hide":
                    row!.SetActive(false);
                    break;
                case "effects-off":
                    LuaUtil.HideEff(row!);
                    break;
            }
        }
    }

    /// <summary>Changes its rows at the end of a frame, like the lists that recycle them.</summary>
    sealed class LateList : Component
    {
        /// <summary>
        /// Runs once, in the next late update, and is then cleared, so each late step has to set it
        /// again.
        /// </summary>
        public Action? Change;

        public override int UpdateOrder => 1;

        protected override void OnLateUpdate()
        {
            Change?.Invoke();
            Change = null;
        }
    }

    /// <summary>Such a dialog has no canvas above its own.</summary>
    [Fact]
    public void A_burst_stays_where_an_item_of_a_dialog_below_the_top_root_vanishes()
    {
        Do("Dialog('a/Deep', { isAddTopRoot = 1 })");
        Open("a/Deep");
        var item = Window("a/Deep")!.GetNowPanel()!.Transform.Find("off")!.GameObject;
        var stub = new GameObject("effects")
            .AddComponent<uiext.UIEffectLayer>()
            .AddStub(item, default, System.Numerics.Vector3.One, default);
        item.SetActive(false);
        World.Step(0.01f);
        Assert.NotEqual(default, stub.Transform.LossyScale);
    }

    [Fact]
    public void Delayed_destruction_tells_the_script_again_unless_the_dialog_came_back()
    {
        Do("Dialog('a/A', { delayDestroyTm = 5 })");
        Open("a/A");
        Close("a/A");
        // 3 of the 5 seconds have passed when the dialog opens again; surviving the next 10 shows
        // that the pending destruction was called off.
        Pass(3);
        Open("a/A");
        Pass(10);
        Assert.True(Sees("a/A"));
        Calls();
        Close("a/A");
        // After 4 seconds only the close itself has been reported. The second OnHide comes with
        // the destruction, once the 5 seconds are over.
        Pass(4);
        Assert.Equal("OnClose a/A.OnHide", Calls());
        Pass(10);
        Assert.Equal("a/A.OnHide", Calls());
    }

    /// <summary>The part closes with the fading panel, in whose place the dialog gets a new one.</summary>
    [Fact]
    public void A_part_that_opens_its_dialog_again_as_it_closes_leaves_one_panel()
    {
        ExpectError("prefab/common/captexture.vaskel");
        // OnClose clears itself before it broadcasts; otherwise the later close would open the
        // dialog yet again and the final count could not reach zero.
        Do(
            """
            Dialog('a/Parts', { winType = 3 })
            package.preload["view.Part"] = function() return true end
            Part = { OnClose = function() Part.OnClose = nil LuaMessenger.Broadcast("ui.show.dialog", { "a/Parts" }) end }
            """
        );
        Open("a/Parts");
        Close("a/Parts");
        World.Step(0.1f);
        // Asks a second time during the fade, after the part has already asked, and one panel must
        // result.
        Open("a/Parts");
        Pass(1);
        Assert.Equal(1, root.ChildCount);
        Close("a/Parts");
        Pass(1);
        Assert.Equal(0, root.ChildCount);
    }

    /// <summary>Modal dialogs wait for the player to read the description, then come one by one.</summary>
    [Fact]
    public void Modal_dialogs_wait_while_the_activity_is_described()
    {
        ExpectError("prefab/common/captexture.vaskel");
        Do("for _, n in ipairs { 'a/B', 'a/C', 'a/D' } do Dialog(n, { winType = 3 }) end Dialog('commondialog/ActivityDescView', {})");
        Open("a/B");
        Open("commondialog/ActivityDescView");
        Open("a/C");
        // The names come back with a comma after each. a/B, though opened first, is not listed
        // while the description is open, and returns to the list once that closes.
        Assert.Equal("commondialog/ActivityDescView,", layer.ExistOpenDialogUI());
        Close("commondialog/ActivityDescView");
        Assert.Equal("a/B,", layer.ExistOpenDialogUI());
        Close("a/B");
        // a/C comes only after a/B has finished closing.
        Pass(1);
        Assert.Equal("a/C,", layer.ExistOpenDialogUI());
    }

    /// <summary>B, C and D are asked for while the description is open, B twice; C is closed again, and D belongs to the former scene.</summary>
    [Fact]
    public void A_waiting_dialog_opens_once_and_can_be_closed()
    {
        ExpectError("prefab/common/captexture.vaskel");
        Do("for _, n in ipairs { 'a/B', 'a/C', 'a/D' } do Dialog(n, { winType = 3 }) end Dialog('commondialog/ActivityDescView', {})");
        // a/C is open before the description appears and must give way to it; the two requests for
        // a/B are made while it is open.
        foreach (string name in new[] { "a/C", "commondialog/ActivityDescView", "a/B", "a/B" })
            Open(name);
        Calls();
        Close("a/C");
        Assert.Equal("a/C.OnHide", Calls()); // whoever closes it may wait for that
        Close("commondialog/ActivityDescView");
        Assert.Equal("a/B,", layer.ExistOpenDialogUI());
        Close("a/B");
        // Had the second request for a/B been queued separately, a panel would stand here again.
        Pass(1);
        Assert.Equal(0, root.ChildCount);

        Open("commondialog/ActivityDescView");
        Open("a/D");
        // The switch must discard the waiting a/D as well as close the description.
        Messenger.Broadcast(UIEventType.SWITCH_SCENE);
        Pass(1);
        Assert.Equal(0, root.ChildCount);

        foreach (string name in new[] { "commondialog/ActivityDescView", "a/B", "a/C" })
            Open(name);
        // No close event is sent, so the service has to find out by itself that the waiting
        // dialogs may go on.
        EngineObject.Destroy(Window("commondialog/ActivityDescView")!.GetNowPanel()); // as by a script
        Pass(2);
        Open("a/C"); // no longer waits, and so does not come a second time
        layer.getUICtrl("a/C")!.Hide();
        Pass(1);
        // a/C was hidden again, and only a/B is left; a request for a/C still in the queue would
        // have brought a second panel.
        Assert.Equal(("a/B,", 1), (layer.ExistOpenDialogUI(), root.ChildCount));
    }

    /// <summary>Four dialogs are open: B lies in the lowest layer, and C is kept between scenes.</summary>
    [Theory]
    [InlineData("send('ui.hide.all.dialog')", "B C", "B C")]
    [InlineData("send('ui.force.hide.all.dialog')", "B", "B")]
    [InlineData("send('HIDE_ALL_UI_NO_DESTROY', false)", "A B C D", "C")]
    [InlineData("send('HIDE_ALL_UI_NO_DESTROY', false) send('HIDE_ALL_UI_NO_DESTROY', true)", "A B C D", "A B C D")]
    [InlineData("send('NO_DISPLAY_DIALOG', 'a/D')", "A B C D", "A B C")]
    [InlineData("send('NO_DISPLAY_DIALOG', 'a/D') send('YES_DISPLAY_DIALOG', 'a/D')", "A B C D", "A B C D")]
    [InlineData("send('ui.hide.dialog', 'a/D')", "A B C D", "A B C D")] // this event closes only the host's own dialogs
    public void Events_close_or_hide_the_dialogs_that_they_mean(string script, string kept, string seen)
    {
        Do("Dialog('a/B', { layerType = 5 }) Dialog('a/C', { keepBetweenScene = 1 }) Dialog('a/A', {}) Dialog('a/D', {})");
        string[] names = ["A", "B", "C", "D"];
        foreach (string name in names)
            Open("a/" + name);
        Do("local function send(event, ...) LuaMessenger.Broadcast(event, { ... }) end " + script);
        Pass(1);
        // kept lists the dialogs whose controllers are still registered, seen those that are
        // visible as well. Hiding without destroying leaves all four in the first list and only C
        // in the second.
        Assert.Equal(kept, string.Join(' ', names.Where(name => layer.getUICtrl("a/" + name) != null)));
        Assert.Equal(seen, string.Join(' ', names.Where(name => Sees("a/" + name))));
    }

    [Fact]
    public void Names_with_dots_and_slashes_mean_one_dialog()
    {
        Do("Dialog('a/B', {})");
        Open("a/B");
        Open("a.B");
        Assert.Equal("a/B,", layer.ExistOpenDialogUI());
        // A dialog is found by its full path or by its last segment alone. A partial path such as
        // /B, or an empty name, matches nothing.
        Assert.True(layer.DialogIsOpen("B") && layer.DialogIsOpen("a/B"));
        Assert.False(layer.DialogIsExist("/B") || layer.DialogIsOpen(""));
        Close("a.B");
        Assert.False(layer.DialogIsExist("B"));
    }

    /// <summary>What a dialog's settings table leaves out is off, except for a few keys.</summary>
    [Theory]
    [InlineData("", 0, 2, false, true)]
    [InlineData("winType = '3', layerType = 4.5, isAddTopRoot = true, IsCloseDel = 0", 3, 4, true, false)]
    [InlineData("winType = 2.5, layerType = -1, isAddTopRoot = 2, IsCloseDel = '1'", 2, 2, false, true)]
    public void Settings_convert_as_scripts_write_them(string table, int winType, int layerType, bool top, bool closeDel)
    {
        // Numeric strings are converted and fractions cut off, so '3' gives 3 and 4.5 gives 4. A
        // layerType of -1 falls back to 2. For isAddTopRoot, true counts as on but 2 does not.
        using var settings = (LuaTableRef)lua.luaState!.Run($"return {{ {table} }}", "=test")![0]!;
        var config = new UICtrlConfig();
        config.Update(settings);
        Assert.Equal(
            (winType, layerType, top, closeDel, true),
            (config.winType, config.layerType, config.isAddTopRoot, config.IsCloseDel, config.isSyncLoad)
        );
    }

    /// <summary>Expects the errors that a dialog with this function in its script logs.</summary>
    void ExpectErrorsOf(string function)
    {
        // A missing template and a script error log different messages; a function that merely
        // refuses, or none at all, expects no error.
        if (function.Contains("no/Such"))
            ExpectError("prefab/no/such.vaskel", "show lua win error");
        if (function.Contains("broken"))
            ExpectError(": broken");
    }
}
