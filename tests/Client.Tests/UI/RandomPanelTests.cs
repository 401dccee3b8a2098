/*
 * Plays a seeded random game against five panels and compares what can be seen with a model kept
 * in C#. The constructor registers the templates and defines the Lua side, whose texts spell out
 * panel, version and entry, such as P2.7.mail4.1. Play picks a step, records in a Shown what the
 * panel was told, lets frames pass and has Check compare lists, stubs, marks and messages. After a
 * longer rest it also taps a cell, taps a tab and holds a prize on the topmost panel. The Lua
 * functions show and acts follow the same rules as CheckCell and Tap, so they have to change
 * together.
 */
using System.Numerics;
using Engine;
using uiext;
using Xunit;

namespace Client.Tests.UI;

/// <summary>
/// Panels that share their parts, as those of a game do: mail with reward cells, a bag, a shelf and a bar of tabs, with parts that have scripts
/// of their own. Whatever is opened, filled, scrolled, covered and closed in whatever order, each text, mark and tap is the one that the
/// panel's data asks for.
/// </summary>
public sealed class RandomPanelTests : PanelTest
{
    /// <summary>
    /// The panels are P0 to P4. The winType array in the constructor has one entry for each, so a
    /// higher number needs a longer array.
    /// </summary>
    const int Panels = 5;
    /// <summary>
    /// Goes into the pHigh of the mail lists and bounds the random scrolling. The Row template
    /// spells out the same 90 by itself.
    /// </summary>
    const int RowHeight = 90;
    /// <summary>
    /// random.Next excludes this bound, so a list gets 0 to 39 entries; the empty list is one of
    /// the cases played.
    /// </summary>
    const int MostEntries = 40;

    /// <summary>A cell shows a text, and a mark that its template hides.</summary>
    const string Cell = """
        <template><object name="Cell" id="root" rect="c 0,0 64x48"><Empty4Raycast/><LayoutElement preferredWidth="64" preferredHeight="48"/>
          <LuaBehaviour luaFile="Cell" singleton="false" instantiate="false"><field name="bindObjs"><item name="label" obj="#label.Text"/><item name="mark" obj="#mark"/></field></LuaBehaviour>
          <object name="label" id="label" rect="fill 0,0,0,0"><Text raycastTarget="false"/></object>
          <object name="mark" id="mark" rect="c 0,0 9x9" active="false"/>
        </object></template>
        """;

    /// <summary>A letter of the mail list: a title, three cells, and a list of gifts that scrolls sideways.</summary>
    const string Row = """
        <template><object name="Row" id="root" rect="tl 0,0 300x90"><Empty4Raycast/><LayoutElement preferredWidth="300" preferredHeight="90"/>
          <LuaBehaviour luaFile="Row" singleton="false" instantiate="false"><field name="bindObjs"><item name="title" obj="#title.Text"/>
            <item name="cell"><field name="objArr"><item v="#a.PrefabStub"/><item v="#b.PrefabStub"/><item v="#c.PrefabStub"/></field></item>
            <item name="gifts" obj="#gifts.UIListExt"/></field></LuaBehaviour>
          <object name="title" id="title" rect="tl 0,0 60x60"><Text raycastTarget="false"/></object>
          <object name="a" id="a" rect="tl 70,-10 60x50"><PrefabStub prefab="t/Cell"/></object>
          <object name="b" id="b" rect="tl 140,-10 60x50"><PrefabStub prefab="t/Cell"/></object>
          <object name="c" id="c" rect="tl 210,-10 60x50"><PrefabStub prefab="t/Cell"/></object>
          <object name="GiftView" id="giftview" rect="tl 70,-64 90x24"><Empty4Raycast/><RectMask/><ScrollRectEx content="#gifts" viewport="#giftview" vertical="false" movement="Clamped"/>
            <object name="Gifts" id="gifts" rect="tl 0,0 0x24"><VirtualHorizontalLayoutGroup childForceExpandWidth="false"/><ContentSizeFitter horizontalFit="PreferredSize"/>
              <UIListExt prefab="t/Cell" pWide="40" pHigh="24" delay="true"/></object>
          </object>
        </object></template>
        """;

    /// <summary>
    /// The constructor replaces ANIMATED with false for Plain and with true for Fade and Slide, so
    /// one text serves as three templates.
    /// </summary>
    const string Page = """
        <uiext.EventGraphic/><TabItem isPlayAni="ANIMATED"/><LuaBehaviour luaFile="Page" singleton="false"><field name="bindObjs"><item name="label" obj="#label.Text"/></field></LuaBehaviour>
        <object name="label" id="label" rect="fill 0,0,0,0"><Text raycastTarget="false"/></object>
        """;

    /// <summary>
    /// These are the names and ids of the tab objects as well as the ids that the scripts pass to
    /// ShowTab. The first one starts switched on.
    /// </summary>
    static readonly string[] tabs = ["x", "y", "z"];
    /// <summary>
    /// Tab n of panel i shows pages[(n + i) % 3], so the panels share the pages under different
    /// tabs: x is Plain on P0, Fade on P1 and Slide on P2. Panel and CheckPages both use this
    /// formula.
    /// </summary>
    static readonly string[] pages = ["Plain", "Fade", "Slide"];

    public RandomPanelTests()
        : base([
            ("common/captexture", WindowStackTests.Backdrop),
            ("common/glasstexture", "<Canvas/><GlassTexture cas=\"#root.Canvas\"/>"),
            ("t/Cover", "<uiext.EventGraphic/>"),
            ("t/Cell", Cell),
            ("t/Row", Row),
            .. pages.Select(page => ("t/" + page, Page.Replace("ANIMATED", page == "Plain" ? "false" : "true"))),
            .. Enumerable.Range(0, Panels).Select(i => ($"t/P{i}", Panel(i))),
        ])
    {
        AllowError("no function to call"); // entries without an action
        // An entry acts unless version + i is a multiple of 3: entry 2 of version 4 gets nil for
        // its action, entry 3 gets a function that notes its text. For a cell within a mail row, i
        // is the row's number plus the cell's own. Fill sets the version and each createItemCb
        // before it gives the list its count, because the callbacks read both whenever an entry is
        // built, which scrolling may cause later. Panels of odd number leave the mark alone, so a
        // cell that a marking panel used before has to come back to them with its mark hidden.
        Do(
            """
            local function class(name, methods)
              _G[name] = { New = function() return setmetatable({}, { __index = methods }) end }
              package.preload[name] = function() return true end
            end
            local function acts(version, i) return (version + i) % 3 ~= 0 end

            -- A panel of even number marks its cells and takes their taps itself. The others don't know of marks.
            local function show(panel, cell, version, text, i, owner)
              cell.label.text = text
              if panel.marks then cell.mark:SetActive(i % 2 == 0) end
              owner:AddClick(cell.gameObject, acts(version, i) and function() calls[#calls + 1] = text end or nil)
            end

            class("Cell", { Awake = function(self) self.isAwake = true end })
            local function showPage(self, id, context) self.label.text = context .. id end
            class("Page", { CheckAni = function() return true end, OnTabOn = showPage, OnTabCurOn = showPage })
            class("Row", {
              Show = function(self, panel, version, i)
                local text = panel.name .. "." .. version .. ".mail" .. i
                self.title.text = text
                for n = 0, 2 do show(panel, self["cell" .. n], version, text .. "." .. n, i + n, self.lb) end
                self.gifts.createItemCb = function(n, gift) show(panel, gift.tb, version, text .. ".gift" .. n, i + n, gift) end
                self.gifts:InitItems(i % 4 * 2)
              end,
            })

            function DefinePanel(name, marks, settings)
              local panel, part = { name = name, marks = marks }, {}
              _G[name], _G[name .. "Part"] = panel, part
              package.preload[name], package.preload[name .. "Part"] = function() return true end, function() return true end
              local function text(what, i) return name .. "." .. panel.version .. "." .. what .. i end
              local function showCell(what)
                return function(i, cell) show(panel, cell.tb, panel.version, text(what, i), i, marks and panel.lb or cell) end
              end

              function panel.Fill(version, mail, bag, shelf)
                panel.version = version
                panel.mail.createItemCb = function(i, row) row.tb:Show(panel, panel.version, i) end
                panel.mail:InitItems(mail)
                panel.bag.createItemCb = showCell "bag"
                panel.bag:InitItems(bag)
                for i, cell in ipairs(panel.shelf:UpdateItems(shelf)) do showCell "shelf" (i - 1, cell) end
                for n = 0, 1 do show(panel, panel["prize" .. n], version, text("prize", n), n, panel.lb) end
                panel.tabs.context = text("page", "")
                panel.tabs:ShowTab(panel.tabs.curTab)
              end

              function panel.Hear(number) panel.heard = name .. number end
              function panel.Awake()
                LuaMessenger.AddListener("test.ping", panel.Hear)
                panel.held, panel.dragged = 0, 0
                panel.lb:AddPress(panel.prize0.gameObject, function(isDown) panel.held = panel.held + (isDown and 1 or -1) end)
                local drag = panel.prize1.gameObject:AddComponent(DragListener)
                drag.onbegin = function() panel.dragged = panel.dragged + 1 end
                drag.onend = function() panel.dragged = panel.dragged - 1 end
              end
              function panel.OnClose() LuaMessenger.RemoveListener("test.ping", panel.Hear) end
              function part.Hear(number) part.label.text = name .. number end
              function part.Awake() LuaMessenger.AddListener("test.ping", part.Hear) end
              function part.OnClose() LuaMessenger.RemoveListener("test.ping", part.Hear) end
              Dialog("t/" .. name, settings, { OnCreate = function() panel.Fill(unpack(fillWith)) end, OnHide = function() end })
            end
            Dialog("t/Cover", { fullscreen = 1 }, { OnCreate = function() end, OnHide = function() end })
            """
        );
        // DefinePanel has to run before the first Open, since it creates the scripts that the
        // template P{i} names and registers its dialog. Even panels get marks = true, the rule
        // that CheckCell repeats.
        for (int i = 0; i < Panels; i++)
            Do($"DefinePanel('P{i}', {(i % 2 == 0 ? "true" : "false")}, {{ winType = {new[] { 1, 3, 4, 1, 5 }[i]} }})");
    }

    /// <summary>Returns a panel whose bags have cells of different sizes; those of even number take the template's.</summary>
    static string Panel(int i) =>
        $"""
            <uiext.EventGraphic/>
            <LuaBehaviour luaFile="P{i}"><field name="bindObjs">
              <item name="mail" obj="#mail.UIListExt"/><item name="bag" obj="#bag.UIListExt"/><item name="shelf" obj="#shelf.UIList"/>
              <item name="part" obj="#part.LuaBehaviour"/><item name="tabs" obj="#bar.TabContainer"/>
              <item name="prize"><field name="objArr"><item v="#first.PrefabStub"/><item v="#second.PrefabStub"/></field></item>
            </field></LuaBehaviour>
            <object name="MailView" id="mailview" rect="tl 10,-10 300x300"><Empty4Raycast/><RectMask/><ScrollRectEx content="#mail" viewport="#mailview" horizontal="false" movement="Clamped"/>
              <object name="Mail" id="mail" rect="tl 0,0 300x0"><VirtualVerticalLayoutGroup childForceExpandHeight="false"/><ContentSizeFitter verticalFit="PreferredSize"/>
                <UIListExt prefab="t/Row" pWide="300" pHigh="{RowHeight}" delay="true"/></object>
            </object>
            <object name="BagView" id="bagview" rect="tl 330,-10 300x300"><Empty4Raycast/><RectMask/><ScrollRectEx content="#bag" viewport="#bagview" horizontal="false" movement="Clamped"/>
              <object name="Bag" id="bag" rect="tl 0,0 300x0"><VirtualVerticalLayoutGroup childForceExpandHeight="false" childForceExpandWidth="false"/><ContentSizeFitter verticalFit="PreferredSize"/>
                <UIListExt prefab="t/Cell" {(i % 2 == 0 ? "" : $"pWide=\"{90 + i * 20}\" pHigh=\"{60 + i * 10}\"")} delay="true"/></object>
            </object>
            <object name="Shelf" id="shelf" rect="tl 660,-10 100x400"><VerticalLayoutGroup childForceExpandHeight="false"/><UIList prefab="t/Cell" pWide="100" pHigh="40"/></object>
            <object name="First" id="first" rect="tl 800,-10 70x50"><PrefabStub prefab="t/Cell"/></object>
            <object name="Second" id="second" rect="tl 900,-10 80x60"><PrefabStub prefab="t/Cell" instantiate="true"/></object>
            <object name="Part" id="part" rect="tl 800,-200 50x50"><LuaBehaviour luaFile="P{i}Part"><field name="bindObjs"><item name="label" obj="#partlabel.Text"/></field></LuaBehaviour>
              <object name="label" id="partlabel" rect="fill 0,0,0,0"><Text/></object></object>
            <object name="Pages" id="pages" rect="tl 10,-400 300x100"/>
            <object name="Bar" id="bar" rect="tl 10,-550 300x50"><TabContainer content="#pages"/><ToggleGroup/>
              {string.Concat(
                tabs.Select((tab, n) =>
                    $"""<object name="{tab}" id="{tab}" rect="tl {n * 100},0 90x50"><Image/><Toggle group="#bar" isOn="{(n == 0 ? "true" : "false")}"/><TabButton container="#bar" prefab="t/{pages[(n + i) % 3]}"/></object>"""
                )
            )}
            </object>
            """;

    /// <summary>What a panel was told to show.</summary>
    sealed class Shown
    {
        /// <summary>
        /// Number of the latest fill. It is part of the texts that the fill writes, which tells a
        /// leftover of an earlier fill from current data.
        /// </summary>
        public int Version;
        public int Mail;
        public int Bag;
        public int Shelf;
        /// <summary>
        /// A newly opened panel starts on x, the tab whose Toggle is on in the template.
        /// </summary>
        public string Tab = "x";
        /// <summary>
        /// The one tab that taps can't switch to, or null if all of them can be tapped. A script
        /// can still show a locked tab.
        /// </summary>
        public string? LockedTab;
    }

    /// <summary>
    /// The model: a panel has an entry from its opening to its closing, also while the cover hides
    /// it.
    /// </summary>
    readonly Dictionary<int, Shown> open = [];
    /// <summary>
    /// Counts the fills of all panels together, so no two fills in a game share a version.
    /// </summary>
    int version;
    /// <summary>
    /// Number of the latest broadcast. Each open panel and its part must have heard exactly this
    /// one when they are checked.
    /// </summary>
    int ping;
    /// <summary>
    /// Tells what the current step has done so far; Equal puts it in front of a failure, so that
    /// the seed and step can be played again.
    /// </summary>
    string story = "";

    /// <summary>A few seeds; PANEL_SEEDS=500 plays as many.</summary>
    public static IEnumerable<TheoryDataRow<int>> Seeds =>
        Enumerable
            .Range(1, int.Parse(Environment.GetEnvironmentVariable("PANEL_SEEDS") ?? "3"))
            .Select(seed => new TheoryDataRow<int>(seed));

    /// <summary>
    /// Each seed is a test case of its own with 150 steps.
    /// </summary>
    [Theory, MemberData(nameof(Seeds))]
    public void Panels_that_share_their_parts_show_their_own_data(int seed) => Play(seed, steps: 150);

    /// <summary>
    /// Keeps the model in step with the panels: a case that changes what a panel shows also changes
    /// its Shown before the checks below run.
    /// </summary>
    void Play(int seed, int steps)
    {
        // The choices all come from this generator, so a seed repeats its game. One more or one
        // fewer call to it changes the rest of the game for every seed.
        var random = new Random(seed);
        bool isCovered = false;
        for (int step = 0; step < steps; step++)
        {
            int i = random.Next(Panels);
            story = $"seed {seed}, step {step}";
            // A panel that is closed can only be opened; the other steps need one that is open.
            if (!open.TryGetValue(i, out var shown))
                Show(i, random);
            else
                switch (random.Next(14))
                {
                    // Removing the entry forgets the tab and the lock too, so the next opening
                    // expects tab x and nothing locked.
                    case 0:
                        story += $" close P{i}";
                        Close($"t/P{i}");
                        open.Remove(i);
                        break;
                    // Closes and opens with no frame in between, so the new panel is filled right
                    // after the old one has given up its parts. The model starts afresh, as after
                    // a close.
                    case 1 or 2:
                        story += $" refresh P{i}";
                        Close($"t/P{i}");
                        open.Remove(i);
                        Show(i, random);
                        break;
                    // Opens a panel that is open already. Show then keeps its Shown, so the fill
                    // must be new while the tab and the lock stay as they were.
                    case 3:
                        Show(i, random);
                        break;
                    case 4:
                        story += $" refill P{i}";
                        // Moves the gift lists by hand first, because Check expects each of them
                        // back at 0 once the rows have been filled anew.
                        foreach (var gifts in Part(i, "MailView/Mail").GameObject.GetComponentsInChildren<VirtualHorizontalLayoutGroup>())
                            gifts.GameObject.Rect!.AnchoredPosition = new(-30, 0); // the player has scrolled these
                        Do($"P{i}.Fill({Next(shown, random)})");
                        break;
                    case 5:
                        // Only the count changes. The version stays, so rows that remain must keep
                        // their texts and rows that are added must get the same version.
                        shown.Mail = random.Next(MostEntries);
                        story += $" count P{i} {shown.Mail}";
                        Do($"P{i}.mail:Refresh({shown.Mail})");
                        break;
                    case 6:
                        story += " cover";
                        if (isCovered)
                            Close("t/Cover");
                        else
                            Open("t/Cover");
                        isCovered = !isCovered;
                        break;
                    case 7:
                        story += $" lock P{i}";
                        // In one case of three nothing is locked. The loop then sets all three
                        // tabs, which also lifts an earlier lock; the current tab may be the one
                        // that is locked.
                        shown.LockedTab = random.Next(3) == 0 ? null : tabs[random.Next(3)];
                        foreach (string tab in tabs)
                            Do($"P{i}.tabs:SetButtonInteractable('{tab}', {(tab == shown.LockedTab ? "false" : "true")})");
                        break;
                    case 8:
                        // Unlike TapTab this ignores the lock: a script may show a tab that the
                        // player can't tap.
                        shown.Tab = tabs[random.Next(3)];
                        story += $" show tab {shown.Tab} of P{i}";
                        Do($"P{i}.tabs:ShowTab('{shown.Tab}')");
                        break;
                    // The numbers 9 to 13 end here, which makes scrolling the most frequent step.
                    // The target can be as far down as 3599, past the end of a shorter list;
                    // CheckList works from wherever the list really lies.
                    default:
                        story += $" scroll P{i}";
                        foreach (string list in new[] { "MailView/Mail", "BagView/Bag" })
                            Part(i, list).AnchoredPosition = new(0, random.Next(MostEntries * RowHeight));
                        break;
                }
            // About one step in three gets 20 frames, two thirds of a second, and the others 2 to
            // 4. Cells must be right even after the short wait, whereas pages, two of which are
            // animated, are compared only after the long one.
            bool rests = random.Next(3) == 0;
            Frames(rests ? 20 : random.Next(2, 5));
            // Goes out before the checks, so a panel or part that lost its listener shows an older
            // number.
            Messenger.Broadcast("test.ping", ++ping);
            // A panel that can't be seen is not compared, but that is accepted only while the
            // cover is open.
            foreach (int each in open.Keys)
                if (Sees($"t/P{each}"))
                {
                    Check(each, open[each]);
                    if (rests)
                        CheckPages(each, open[each]);
                }
                else
                    Assert.True(isCovered, $"{story}: P{each} is hidden");
            // Sorted by layer, the last panel that can be seen is the top one, whose parts the
            // pointer reaches. The pattern doesn't match an empty array, so nothing is tapped when
            // no panel can be seen.
            if (
                rests
                && open.Keys.Where(each => Sees($"t/P{each}")).OrderBy(each => Window($"t/P{each}")!.LayerOrder).ToArray() is [.., var top]
            )
            {
                // Hold comes last because it refills or covers the panel, after which the others
                // could not tap it as it was.
                Tap(top, random);
                TapTab(top, tabs[random.Next(3)]);
                // Hold runs even if isCovered is true already, as |= on bools evaluates both
                // sides. A cover that is open stays noted when Hold only refills.
                isCovered |= Hold(top, random);
            }
        }
    }

    void Show(int i, Random random)
    {
        story += $" open P{i}";
        // Only a panel that isn't in the model gets a new Shown; one that is open keeps its tab
        // and lock.
        if (!open.TryGetValue(i, out var shown))
            open[i] = shown = new();
        // The dialog's OnCreate unpacks this global into Fill, so it must be set before Open.
        Do($"fillWith = {{ {Next(shown, random)} }}");
        Open($"t/P{i}");
    }

    /// <summary>
    /// Draws the next fill, notes it in the model and returns it as the arguments of the Lua Fill,
    /// in the order version, mail, bag, shelf: "7, 12, 0, 3" is version 7 with 12 letters, an empty
    /// bag and 3 cells on the shelf.
    /// </summary>
    string Next(Shown shown, Random random)
    {
        shown.Version = ++version;
        shown.Mail = random.Next(MostEntries);
        shown.Bag = random.Next(MostEntries);
        shown.Shelf = random.Next(9);
        return $"{shown.Version}, {shown.Mail}, {shown.Bag}, {shown.Shelf}";
    }

    static void Frames(int count)
    {
        while (count-- > 0)
            Pass(1 / 30f, 1 / 30f);
    }

    /// <summary>
    /// Looks below the panel that the window shows now, so a result should not be kept across a
    /// close or an opening. The panel has to be open and the path has to exist.
    /// </summary>
    RectTransform Part(int i, string path) => (RectTransform)Window($"t/P{i}")!.GetNowPanel()!.Transform.Find(path)!;

    /// <summary>
    /// Rebuilds each text from the model and compares it with what the parts show, so Shown must
    /// already describe the latest fill.
    /// </summary>
    void Check(int i, Shown shown)
    {
        string text = $"P{i}.{shown.Version}.";
        CheckList(
            Part(i, "MailView/Mail"),
            shown.Mail,
            (row, n) =>
            {
                Equal(text + "mail" + n, Text(row.Find("title")!));
                for (int stub = 0; stub < 3; stub++)
                    CheckStub(i, (RectTransform)row.Find("abc"[stub].ToString())!, $"{text}mail{n}.{stub}", n + stub);
                // Row n asks for n % 4 * 2 gifts, that is 0, 2, 4 or 6. The view is 90 wide and a
                // gift 40, so at most three overlap it (0-40, 40-80, 80-120) and only those exist:
                // row 1 has two, row 2 has three of its four.
                var gifts = (RectTransform)row.Find("GiftView/Gifts")!;
                Equal(Math.Min(3, n % 4 * 2), gifts.ChildCount);
                // Rows are reused, so one that was scrolled sideways for another letter must begin
                // at its start again.
                Equal(0, gifts.AnchoredPosition.X);
                for (int gift = 0; gift < gifts.ChildCount; gift++)
                    CheckCell(
                        i,
                        gifts.GameObject.GetComponent<UIListExt>()!.GetItem(gift)!.Transform,
                        $"{text}mail{n}.gift{gift}",
                        n + gift
                    );
            }
        );
        CheckList(Part(i, "BagView/Bag"), shown.Bag, (cell, n) => CheckCell(i, cell, text + "bag" + n, n));
        // The shelf is a plain UIList without a view to cut it, so all its cells exist. Each is
        // 100x40 whatever the template says, and cell 2 begins at y = -120.
        var shelf = Part(i, "Shelf");
        Equal(shown.Shelf, shelf.ChildCount);
        for (int n = 0; n < shown.Shelf; n++)
        {
            var cell = (RectTransform)shelf.GetChild(n);
            CheckCell(i, cell, text + "shelf" + n, n);
            Equal(new Rect(0, -40 * (n + 1), 100, 40), Area(cell, shelf));
        }
        CheckStub(i, Part(i, "First"), text + "prize0", 0);
        CheckStub(i, Part(i, "Second"), text + "prize1", 1);
        // The part's script must have heard the ping and so must the panel's own: Do joins the two
        // results with a space.
        Equal($"P{i}{ping}", Text(Part(i, "Part/label")));
        Equal($"P{i}{ping} P{i}{ping}", Do($"return P{i}.part.label.text, P{i}.heard"));
    }

    /// <summary>Checks that a list shows exactly the entries in its view, each in its place.</summary>
    void CheckList(RectTransform list, int count, Action<RectTransform, int> check)
    {
        // The cell size is read from the list, since the bags of even panels name none and take
        // the template's.
        var own = list.GameObject.GetComponent<UIListExt>()!;
        // The view is brought into the list's own space, where entry n always has its top at -n *
        // pHigh however far the list is scrolled.
        var view = Area((RectTransform)list.Parent!, list);
        for (int n = 0; n < count; n++)
        {
            float top = -n * own.pHigh;
            // An entry counts as seen if it overlaps the view by more than 0.1, so one that merely
            // touches the edge may be missing. With rows of 90 in an unscrolled view of 300, entry
            // 3 (-270 to -360) is seen and entry 4 (from -360) is not.
            bool isSeen = top - own.pHigh < view.YMax - 0.1f && top > view.Y + 0.1f;
            // An entry without an item must lie out of view. An item that exists out of view is
            // accepted, but has to have the right place and content all the same.
            if (own.GetItem(n) is not { } item)
            {
                Equal(false, isSeen);
                continue;
            }
            var place = item.GameObject.Rect!;
            Equal(new Rect(0, top - own.pHigh, own.pWide, own.pHigh), Area(place, list));
            check(place, n);
        }
        // The list may have no children besides the items of its entries, so cells left over from
        // a longer list or another panel are found here.
        Equal(Enumerable.Range(0, count).Count(n => own.GetItem(n) != null), list.ChildCount);
    }

    /// <summary>
    /// A stub must hold a single cell, not a second one from a refill, and the cell must take the
    /// stub's size instead of its template's 64x48.
    /// </summary>
    void CheckStub(int i, RectTransform stub, string text, int n)
    {
        Equal(1, stub.ChildCount);
        var cell = (RectTransform)stub.GetChild(0);
        Equal(stub.Rect, Area(cell, stub));
        CheckCell(i, cell, text, n);
    }

    /// <summary>
    /// The mark shows only if both panel and entry are even. Cell 1 of letter 3 has n = 4, so it is
    /// marked on P0 and bare on P1.
    /// </summary>
    void CheckCell(int i, Transform cell, string text, int n)
    {
        Equal(text, Text(cell.Find("label")!));
        Equal(i % 2 == 0 && n % 2 == 0, cell.Find("mark")!.GameObject.ActiveSelf);
    }

    /// <summary>Taps on a cell that can be seen, which calls what its entry says.</summary>
    void Tap(int i, Random random)
    {
        // The two prizes lie in no scroll view, so there is a cell to choose even when the lists
        // and the shelf are empty.
        var seen = Window($"t/P{i}")!
            .GetNowPanel()!
            .GetComponentsInChildren<LuaBehaviour>()
            .Where(part => part.luaFile == "Cell" && IsInView(part.GameObject.Rect!))
            .ToArray();
        var cell = seen[random.Next(seen.Length)];
        string text = Text(cell.Transform.Find("label")!);
        // Takes away the calls noted so far, so that the comparison below sees those of this click
        // alone.
        Calls();
        PushedInput.Click(Middle(cell.GameObject.Rect!));
        Frames(3);
        // Recovers the entry's number from its text by adding the parts after the version:
        // P0.4.mail2.gift1 gives 2 + 1 = 3. As 4 + 3 is no multiple of 3, the tap must note the
        // text; in version 3 the same cell would have no action and nothing may be noted.
        int n = text.Split('.')[2..].Sum(part => int.Parse(part.TrimStart([.. "abcdefghijklmnopqrstuvwxyz"])));
        story += $" tap {text}";
        Equal((int.Parse(text.Split('.')[1]) + n) % 3 == 0 ? "" : text, Calls());
    }

    /// <summary>
    /// Presses or drags a prize until something else happens to its panel, whose script hears the end all the same. Returns whether the panel
    /// has been covered.
    /// </summary>
    bool Hold(int i, Random random)
    {
        // First counts presses in held and Second counts drags in dragged. Both go up by one at
        // the start and down by one at the end, so their sum serves either choice.
        var at = Middle(Part(i, random.Next(2) == 0 ? "First" : "Second"));
        bool covers = random.Next(2) == 0;
        story += covers ? " hold and cover" : " hold and refill";
        PushedInput.Button(at, true);
        Frames(1);
        // The move turns the press into a drag, which Second needs to hear its beginning.
        PushedInput.Move(at + new Vector2(0, -30));
        Frames(1);
        Equal(1, int.Parse(Do($"return P{i}.held + P{i}.dragged")));
        if (covers)
            Open("t/Cover");
        else
            Do($"P{i}.Fill({Next(open[i], random)})");
        Frames(2);
        PushedInput.Button(at, false);
        Frames(2);
        // Zero means that the end was heard exactly once: a lost one would leave 1, a repeated one
        // -1.
        Equal(0, int.Parse(Do($"return P{i}.held + P{i}.dragged")));
        return covers;
    }

    /// <summary>Taps on a tab, which shows its page unless the tab is switched off.</summary>
    void TapTab(int i, string tab)
    {
        story += $" tab {tab}";
        PushedInput.Click(Middle(Part(i, "Bar/" + tab)));
        Frames(20);
        // A tap on a locked tab must leave the page as it was, so the model keeps its tab.
        if (tab != open[i].LockedTab)
            open[i].Tab = tab;
        CheckPages(i, open[i]);
    }

    /// <summary>Checks that the current tab's page can be seen, and no other.</summary>
    void CheckPages(int i, Shown shown)
    {
        // Joining all the pages found makes a second one that is still there, or none at all, fail
        // as well as a wrong one. For tab y of P1 in version 4 the text is "Slide P1.4.pagey"; the
        // part before y is the context that Fill sets.
        var page = Part(i, "Pages").GameObject.GetComponentsInChildren<TabItem>();
        Equal(
            $"{pages[(Array.IndexOf(tabs, shown.Tab) + i) % 3]} P{i}.{shown.Version}.page{shown.Tab}",
            string.Join(", ", page.Select(each => $"{each.Name.Replace("(Clone)", "")} {Text(each.Transform.Find("label")!)}"))
        );
    }

    static bool IsInView(RectTransform cell)
    {
        // Goes through all ancestors, since a gift lies in two scroll views, its row's and the
        // mail's. The centre decides, because that is the point that Tap clicks.
        for (Transform? above = cell.Parent; above is not null; above = above.Parent)
            if (above.GameObject.GetComponent<ScrollRectEx>() is { } scroll && !scroll.View.Rect.Contains(Area(cell, scroll.View).Center))
                return false;
        return true;
    }

    /// <summary>
    /// The centre as a point for the pointer input, found through the part's transform so that
    /// scrolling and anchors are included.
    /// </summary>
    static Vector2 Middle(RectTransform part)
    {
        var middle = part.TransformPoint(new(part.Rect.Center, 0));
        return new(middle.X, middle.Y);
    }

    /// <summary>The rectangle in another one's space, in whole units.</summary>
    static Rect Area(RectTransform part, Transform space)
    {
        // Rounding takes out the small errors of layout and scrolling, so that callers can compare
        // rectangles exactly.
        var area = part.AreaIn(space);
        return new(MathF.Round(area.X), MathF.Round(area.Y), MathF.Round(area.Width), MathF.Round(area.Height));
    }

    static string Text(Transform label) => label.GameObject.GetComponent<Text>()!.text;

    /// <summary>
    /// Used instead of Assert.Equal so that the message begins with the story of the step.
    /// </summary>
    void Equal<T>(T expected, T actual)
    {
        if (!EqualityComparer<T>.Default.Equals(expected, actual))
            Assert.Fail($"{story}: expected {expected}, found {actual}");
    }
}
