/*
 * Builds panels from small XML templates and runs them against Lua tables, to check how names,
 * clicks and lifetimes pass between host and script. The constructor hands the templates to the
 * base class and defines the script side. The tests then make a panel with Make, open it as a
 * dialog or build bare elements, and drive them with Do, Pass and World.Step. Script callbacks
 * append what they hear to the Lua list calls, which Calls() returns as one line and empties, so a
 * test reads it before an act whose result must stand alone.
 */
using System.Numerics;
using Engine;
using uiext;
using Xunit;

namespace Client.Tests.UI;

/// <summary>What a panel's script finds in its table, and how it hears of the player.</summary>
public sealed class ScriptPanelTests : PanelTest
{
    /// <summary>
    /// The unnamed group item puts its names straight into the panel's table, so its ok is read as
    /// Panel.ok, while part keeps a table of its own. The list under cell gives an array, as in
    /// Panel.cell[2], and also the numbered names cell0 and cell1. The two stubs differ in
    /// instantiate, and just one cell script is expected to wake.
    /// </summary>
    const string Panel = """
        <LuaBehaviour luaFile="view/Panel"><field name="bindObjs">
          <item name="title" obj="#title.Text"/>
          <item obj="#group.LuaSubItem"/>
          <item name="part" obj="#part.LuaBehaviour"/>
          <item name="cell"><field name="objArr"><item v="#one.PrefabStub"/><item v="#two.PrefabStub"/></field></item>
        </field></LuaBehaviour>
        <object name="title" id="title" rect="c 0,0 9x9"><Text text="hello"/></object>
        <object name="group" id="group" rect="c 0,0 9x9"><LuaSubItem><field name="bindObjs"><item name="ok" obj="#title"/></field></LuaSubItem></object>
        <object name="part" id="part" rect="c 0,0 9x9"><LuaBehaviour instantiate="false"><field name="bindObjs"><item name="label" obj="#title.Text"/></field></LuaBehaviour></object>
        <object name="one" id="one" rect="c 0,0 40x30"><PrefabStub prefab="t/Cell"/></object>
        <object name="two" id="two" rect="c 0,0 50x30"><PrefabStub prefab="t/Cell" instantiate="true"/></object>
        """;

    /// <summary>An entry of a tree, which shows its children's entry in a stub of its own template.</summary>
    const string Entry = """<object name="children" rect="c 0,0 9x9" active="false"><PrefabStub prefab="t/Entry"/></object>""";
    /// <summary>
    /// With instantiate off, a cell's script wakes only where something switches it on: the stub
    /// named two, or a script that sets the flag and then calls OnAwake.
    /// </summary>
    const string Cell = "<LuaBehaviour luaFile=\"view/Cell\" singleton=\"false\" instantiate=\"false\"/>";

    /// <summary>Parts that the panels of a game name, although the host has little or no use for them.</summary>
    const string Parts = """
        <GrayObject/><WindowsStyle/><uiext.SelectHero enterBtn="#ok.Button" powerText="#ok.Text"/><CapTexture img="#picture.RawImage"/>
        <object name="ok" id="ok" rect="c 0,0 9x9"><Text/><Button/></object><object name="picture" id="picture" rect="c 0,0 9x9"><RawImage/></object>
        """;

    /// <summary>
    /// Note makes a recorder: Note 'press' called with 7 and true adds press:7:true to calls. The
    /// preload entries let the luaFile names load without a script file, as the tables are already
    /// global. Cell.New returns a new object on each call, and its Awake reads id through self, so
    /// the text cell3 proves that the object was passed.
    /// </summary>
    public ScriptPanelTests()
        : base(("t/Panel", Panel), ("t/Cell", Cell), ("t/Entry", Entry), ("t/Loan", ""), ("t/Parts", Parts)) =>
        Do(
            """
            local function note(what) return function(...)
              local text = what
              for i = 1, select("#", ...) do text = text .. ":" .. tostring((select(i, ...))) end
              calls[#calls + 1] = text
            end end
            Note = note
            Panel = { part = { mine = 5 }, Awake = note "Awake", Start = note "Start", OnClose = note "OnClose" }
            Cell = { New = function() return setmetatable({ id = 3 }, { __index = { Awake = function(self) calls[#calls + 1] = "cell" .. self.id end } }) end }
            package.preload["view.Panel"] = function() return true end
            package.preload["view.Cell"] = function() return true end
            """
        );

    /// <summary>
    /// The path has to be one of the templates that the constructor registers. The result is a
    /// clone, as the name Panel(Clone) shows, so two calls give two panels.
    /// </summary>
    GameObject Make(string path)
    {
        var panel = LuaUtil.LoadPrefab(path)!;
        UGUIUtil.AddToCommonRoot(panel);
        return panel;
    }

    [Fact]
    public void The_script_finds_the_panels_parts_by_name_while_the_panel_lives()
    {
        var panel = Make("t/Panel");
        World.Step(0.01f);
        // The cell inside wakes before the panel does, so the panel's Awake can already use it.
        // Awake is given the panel's object, Start gets no argument.
        Assert.Equal("cell3 Awake:Panel(Clone) Start", Calls());
        // The 5 was in the script's part table before the panel existed: binding adds label to
        // that table and must not replace it.
        Assert.Equal("hello title hello 5", Do("return Panel.title.text, Panel.ok.Name, Panel.part.label.text, Panel.part.mine"));
        Assert.Equal(
            "cell cell 50",
            Do("return Panel.cell0.gameObject.Name, Panel.cell1.gameObject.Name, Panel.cell1.transform.SizeDelta.x")
        );
        Assert.Equal("2 two", Do("return #Panel.cell, Panel.cell[2].Name"));

        var second = Make("t/Panel"); // both panels share one script table: the later panel owns its names
        EngineObject.Destroy(panel);
        World.Step(0.01f);
        Assert.Equal("hello", Do("return Panel.title.text"));
        Do("Panel.lb = nil"); // as scripts do that clear up
        EngineObject.Destroy(second);
        World.Step(0.01f);
        // Closing takes the bound names out of the table but leaves mine, which the script wrote
        // itself. It also has to bear that lb is already nil.
        Assert.Equal("True True 5", Do("return Panel.title == nil, Panel.gameObject == nil, Panel.part.mine"));
        Assert.EndsWith("OnClose OnClose", Calls());
    }

    [Fact]
    public void Templates_and_scripts_know_the_small_parts_by_name()
    {
        var panel = Make("t/Parts"); // an unknown name would be an error
        Assert.NotNull(panel.GetComponent<CapTexture>()!.img);
        Assert.NotNull(panel.GetComponent<SelectHero>()!.powerText);
        // Alpha is set back to 1 after SetGray, so the tiny value checked below can only come from
        // updateGray2.
        Do(
            "local gray = (...):GetComponent(GrayObject) gray:SetGray(true); (...):GetComponent(CanvasGroup).Alpha = 1 gray:updateGray2()",
            panel
        );
        Assert.InRange(panel.GetComponent<CanvasGroup>()!.Alpha, 0.0001f, 0.001f);
        Assert.Equal("1 False", Do("return WindowsStyle.SW_SHOWRESTORE, WindowsStyle.IsWantsToQuit"));
    }

    [Fact]
    public void Clicks_reach_the_last_function_with_its_parameters()
    {
        // This error belongs to the later AddClick with misspelt, an undefined global and
        // therefore nil. It names the element's path and the method, so that a script's author can
        // find the call.
        ExpectError("/button\nin LuaBehaviour.AddClick: argument 2 is nil");
        var panel = Make("t/Panel");
        var button = GameObject.NewElement("button", panel.Transform);
        button.AddComponent<Button>();
        var plain = GameObject.NewElement("plain", panel.Transform);
        Do("lb = Panel.lb button, plain = ...", button, plain);
        // Drops what the panel noted while waking, so that the next result holds clicks alone.
        Calls();
        // Three calls for button leave one action: a later function replaces the earlier one, and
        // the same function added twice is heard once. Without parameters the function gets the
        // element; with a table it gets the table's entries, here 5 and a.
        Do(
            "lb:AddClick(button, Note 'old') f = Note 'click' lb:AddClick(button, f) lb:AddClick(button, f) lb:AddClick(plain, Note 'plain', { 5, 'a' })"
        );
        LuaUtil.ImitateClick(button);
        Assert.Equal("click:button", Calls());
        Do("lb:AddClick(button, misspelt)");
        LuaUtil.ImitateClick(button);
        LuaUtil.ImitateClick(plain);
        Assert.Equal("plain:5:a", Calls()); // a row without an action must not keep that of its last entry

        // AddSelfClick passes the table itself as the first argument, not its entries. The text of
        // a table contains an address, so only the beginning can be compared.
        Do("lb:AddSelfClick(button, Note 'self', { 1 }) lb:RemoveClick(plain, nil)");
        button.GetComponent<Button>()!.OnClick.Raise();
        LuaUtil.ImitateClick(plain);
        Assert.StartsWith("self:table", Calls());

        // a row that is filled again gets the same method with another object
        Do("Goods = { Buy = function(goods) calls[#calls + 1] = goods.name end }");
        // Goods.Buy is the same function both times and only the object differs. If equal
        // functions alone counted as the same action, the click would still buy the bow; if both
        // stayed, the result would be "bow sword".
        Do("for _, name in ipairs { 'bow', 'sword' } do lb:AddSelfClick(button, Goods.Buy, { name = name }) end");
        button.GetComponent<Button>()!.OnClick.Raise();
        Assert.Equal("sword", Calls());

        // A press is heard twice, with true after its parameters on the way down and false on the
        // way up. Hover and exit have no parameters here and get the element instead.
        Do("lb:AddPress(plain, Note 'press', { 7 }) lb:AddHover(plain, Note 'hover') lb:AddExit(plain, Note 'exit')");
        var e = new PointerEventData();
        foreach (
            var call in new Action[]
            {
                () => EventSystem.Execute<IPointerEnterHandler>(plain, e, (h, x) => h.OnPointerEnter(x)),
                () => EventSystem.Execute<IPointerDownHandler>(plain, e, (h, x) => h.OnPointerDown(x)),
                () => EventSystem.Execute<IPointerUpHandler>(plain, e, (h, x) => h.OnPointerUp(x)),
                () => EventSystem.Execute<IPointerExitHandler>(plain, e, (h, x) => h.OnPointerExit(x)),
            }
        )
            call();
        Assert.Equal("hover:plain press:7:true press:7:false exit:plain", Calls());

        // a row of a list is set up anew whenever it is filled
        var lua = LuaManager.Instance!.luaState!;
        // Counted after one full set of callbacks is in place. Nine further rounds must each
        // release the functions they replace, or the count would grow with every refill of a list.
        int handles = lua.HandleCount;
        Do("for i = 1, 9 do lb:AddPress(plain, Note 'press', { 7 }) lb:AddHover(plain, Note 'hover') lb:AddExit(plain, Note 'exit') end");
        Assert.Equal(handles, lua.HandleCount);
        Do("lb:ClearClick()");
        button.GetComponent<Button>()!.OnClick.Raise();
        Assert.Equal("", Calls());
    }

    /// <summary>
    /// The star is replaced first by a recorder and then by nil, so each row checks that a nil
    /// function is logged and also silences the one before it.
    /// </summary>
    [Theory]
    [InlineData("lb:AddClick(part, *)")]
    [InlineData("lb:AddClick2(part, *)")]
    [InlineData("lb:AddSelfClick(part, *, {})")]
    [InlineData("lb:AddPress(part, *)")]
    [InlineData("lb:AddHover(part, *)")]
    [InlineData("lb:AddExit(part, *)")]
    [InlineData("LuaUtil.AddClickOverLay(part, *)")]
    public void A_missing_function_is_logged_and_replaces_the_former_one(string add)
    {
        ExpectError("no function to call for");
        Make("t/Panel");
        var part = GameObject.NewElement("part");
        Do("lb, part = Panel.lb, ... " + add.Replace("*", "Note 'heard'"), part);
        Calls();
        Touch();
        // The arguments differ between the methods, so only the recorder's own word is compared.
        Assert.StartsWith("heard", Calls());
        Do(add.Replace("*", "nil"));
        Touch();
        Assert.Equal("", Calls());

        // Sends enter, down, click and exit in turn, so that one helper sets off whichever event
        // the row has registered for.
        void Touch()
        {
            var e = new PointerEventData();
            EventSystem.Execute<IPointerEnterHandler>(part, e, (h, x) => h.OnPointerEnter(x));
            EventSystem.Execute<IPointerDownHandler>(part, e, (h, x) => h.OnPointerDown(x));
            EventSystem.Execute<IPointerClickHandler>(part, e, (h, x) => h.OnPointerClick(x));
            EventSystem.Execute<IPointerExitHandler>(part, e, (h, x) => h.OnPointerExit(x));
        }
    }

    [Fact]
    public void A_part_that_a_script_gives_back_when_its_dialog_closes_is_used_again_alive()
    {
        // The part counts as alive if its script wakes once and is never told to close, however
        // often the dialog takes it from the pool and gives it back. OnCreate moves it into the
        // dialog's panel, and OnHide must return it before that panel goes, or it would go too.
        Do(
            """
            heard = ""
            local part = { Awake = function() heard = heard .. "awake " end, OnClose = function() heard = heard .. "closed " end }
            Cell = { New = function() return setmetatable({}, { __index = part }) end }
            Dialog("t/Loan", {}, {
              OnCreate = function()
                taken = UIModelPool.GetInst():LoadUI("prefab/t/cell.vaskel", "Cell")
                taken.Transform:SetParent(layer:getUICtrl("t/Loan").window:GetNowPanel().Transform, false)
                local lb = taken:GetComponent(LuaBehaviour)
                lb.instantiate = true
                lb:OnAwake()
              end,
              OnHide = function() GameObjectUtil.DisposeGameObject(taken) end,
            })
            """
        );
        // The callbacks above read the global layer only when a dialog opens, so it is enough to
        // set it before the first Open.
        Do("layer = ...", layer);
        for (int i = 0; i < 3; i++)
        {
            Open("t/Loan");
            Pass(1);
            Close("t/Loan");
            Pass(1);
        }
        Assert.Equal("awake ", Do("return heard"));
    }

    /// <summary>A dialog saves on closing what the player has entered in one of its parts, which clears up after that.</summary>
    [Fact]
    public void A_part_closes_after_its_dialogs_OnHide_and_before_a_new_panels_part_wakes()
    {
        // The part inside the panel's cell writes draft on waking and clears it on closing. OnHide
        // copies draft only after its broadcasts, so saved would be nil if hiding or showing
        // another dialog made the part close early.
        Do(
            """
            local part = { Awake = function() draft = "typed" end, OnClose = function() draft = nil end }
            Cell = { New = function() return setmetatable({}, { __index = part }) end }
            Dialog("t/Panel", {}, { OnHide = function()
              LuaMessenger.Broadcast("lua.ui.hide.dialog", { "t/Loan" })
              if again then LuaMessenger.Broadcast("ui.show.dialog", { "t/Loan" }) end
              saved = draft
            end })
            Dialog("t/Loan", {})
            """
        );
        Open("t/Loan");
        Open("t/Panel");
        Close("t/Panel");
        // The space after typed is followed by nothing because draft is nil: the part has closed,
        // but after OnHide had read it.
        Assert.Equal("typed ", Do("return saved, draft"));
        Open("t/Panel");
        Do("again = true");
        Close("t/Panel");
        Assert.Equal(("typed ", true), (Do("return saved, draft"), Sees("t/Loan")));
        Open("t/Panel");
        Assert.Equal("typed", Do("return draft"));
        // If the old part closed after the new panel's part had woken, its OnClose would wipe the
        // draft that the new one had just written.
        layer.getUICtrl("t/Panel")!.OnHideCallback = _ => Open("t/Panel"); // as a script that answers the close with a new panel
        Close("t/Panel");
        Pass(1);
        Assert.Equal("typed", Do("return draft"));
    }

    [Fact]
    public void A_tree_of_entries_grows_as_its_data_asks()
    {
        ExpectError("the template t/Entry holds a PrefabStub of itself"); // beyond any tree's depth
        var entry = Make("t/Entry").Transform;
        int depth = 0;
        // Each round switches on the stub's object, which should then hold the next entry. No
        // child means that the nesting limit was reached; the bound of 100 ends the loop if there
        // were no limit.
        while (entry.ChildCount > 0 && depth < 100)
        {
            var children = entry.GetChild(0);
            children.GameObject.SetActive(true);
            if (children.ChildCount == 0)
                break;
            entry = children.GetChild(0);
            depth++;
        }
        Assert.InRange(depth, 10, 20);
    }

    [Fact]
    public void A_press_is_short_or_long_and_never_both()
    {
        var press = GameObject.NewElement("e").AddComponent<OnButtonPressed>();
        var heard = new List<string>();
        Do("local p = ... p:SetShortPress(Note 'short', { 1 }) p:SetLongPress(Note 'long')", press);
        // The limit between short and long lies somewhere between 0.4 and 0.7 seconds. Leaving the
        // button cancels the long press but not the short one, so 0.7 seconds with an exit gives
        // nothing at all.
        foreach (var (held, leaves) in new[] { (0.4f, false), (0.7f, false), (0.3f, true), (0.7f, true) })
        {
            press.OnPointerDown(new());
            if (leaves)
                press.OnPointerExit(new());
            Pass(held);
            press.OnPointerUp(new());
            heard.Add(Calls());
        }
        Assert.Equal(["short:1", "long", "short:1", ""], heard);

        // No pointer-up arrives in this case. Switching the object off has to cancel the press, or
        // the long action would fire during the second that follows.
        press.OnPointerDown(new());
        press.GameObject.SetActive(false); // a dialog covers the panel, and the pointer is lifted there
        press.GameObject.SetActive(true);
        Pass(1);
        Assert.Equal("", Calls());
    }

    [Fact]
    public void Lists_keep_their_items_and_drop_the_rest_at_once()
    {
        var list = GameObject.NewElement("list", root).AddComponent<LuaList>();
        list.prefab = "t/Cell";
        var five = list.UpdateItems(5);
        var two = list.UpdateItems(2);
        Assert.Equal(five[..2], two);
        // The tuple is evaluated from left to right, so the children are counted before the list
        // grows again. Two at that moment means that the three dropped items left without waiting
        // for a frame.
        Assert.Equal((2, 4), (list.Transform.ChildCount, list.UpdateItems(4).Distinct().Count()));
        Assert.DoesNotContain(list.UpdateItems(4), five[2..].Contains);
    }

    /// <summary>The row has two elements 100 wide, with margins of 10 and 20, and a spacing of 5.</summary>
    [Fact]
    public void Elements_bring_margins_of_their_own()
    {
        var group = GameObject.NewElement("group", root).AddComponent<HorizontalLayoutGroupOffset>();
        group.Spacing = 5;
        group.ChildForceExpandWidth = false;
        var children = new[] { "a", "b" }.Select(name => GameObject.NewElement(name, group.Transform)).ToArray();
        foreach (var child in children)
        {
            child.AddComponent<LayoutElementOffset>().offset = new Vector4(10, 20, 0, 0);
            var size = child.AddComponent<LayoutElement>();
            size.MinWidth = size.PreferredWidth = 100;
        }
        var rect = group.GameObject.Rect!;
        rect.SizeDelta = new(265, 50);
        LuaUtil.ForceRebuildLayoutImmediate(rect);
        Assert.Equal(265, group.PreferredWidth);
        // Adding Rect.X to the position gives a child's left edge whatever its pivot. The first
        // starts at its margin, 10; the second at 10 + 100 + 20 + 5 + 10 = 145. With the last
        // width and margin that makes 265, the preferred width.
        Assert.Equal([10, 145], children.Select(c => c.Transform.LocalPosition.X + c.Rect!.Rect.X - rect.Rect.X));
    }
}
