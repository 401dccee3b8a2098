/*
 * Checks the order, visibility and queueing of dialogs, mostly with long runs of random actions.
 * One test compares the layer after each action with rules that Check works out from the dialogs'
 * settings. Another keeps its own small model of which pop-ups are open or waiting, and compares
 * that with what is on screen and what the scripts were told to create. The seeds are fixed, so a
 * failure can be repeated. Dialogs fade and load over time, so Pass has to run before a final
 * state can be compared.
 */
using Engine;
using kq.res;
using Xunit;

namespace Client.Tests.UI;

public sealed class WindowStackTests : PanelTest
{
    const int Dialogs = 30;
    const string Description = "commondialog/ActivityDescView";
    internal const string Backdrop = """
        <Canvas/><GraphicRaycaster/><CapTexture btn="#dim.Button" cas="#root.Canvas" bg="#dim.Image"/>
        <object name="Dim" id="dim" rect="fill 0,0,0,0"><Image/><Button/></object>
        """;

    /// <summary>
    /// Registers the two backdrops, the description and thirty small dialogs, named t/D0 to t/D29,
    /// whose numbers serve as array indices in the tests.
    /// </summary>
    public WindowStackTests()
        : base([
            ("common/captexture", Backdrop),
            ("common/glasstexture", "<Canvas/><GlassTexture cas=\"#root.Canvas\"/>"),
            (Description, ""),
            .. Enumerable.Range(0, Dialogs).Select(i => ($"t/D{i}", "<uiext.EventGraphic/><Image/>")),
        ]) { }

    /// <summary>
    /// Seen from outside: higher layers and later dialogs are drawn above others, nothing shows under a full-screen dialog that came
    /// later, everything above it shows, and the backdrop lies right under the topmost modal dialog.
    /// </summary>
    [Theory, InlineData(2), InlineData(5)]
    public void A_thousand_random_openings_and_closings_keep_the_stack_right_and_leave_nothing(int seed)
    {
        var random = new Random(seed);
        var kinds = new (int Layer, int Kind, bool Full)[Dialogs];
        for (int i = 0; i < Dialogs; i++)
        {
            bool full = i % 4 == 0;
            // The upper bounds are exclusive: layers run from 2 to 6 and kinds from 0 to 5. Every
            // fourth dialog, beginning with D0, is full-screen.
            kinds[i] = (random.Next(2, 7), random.Next(6), full);
            Do(
                $$"""
                Dialog('t/D{{i}}', { layerType = {{kinds[i].Layer}}, winType = {{kinds[i].Kind}}, fullscreen = {{(
                    full ? 1 : 0
                )}}, delayDestroyTm = {{random.Next(3)}} },
                  { CanOpen = function() return not refuse end })
                """
            );
        }
        int before = 0;
        // Holds the step at which each dialog was last asked to open, which Check uses to tell the
        // later of two dialogs.
        var opened = new int[Dialogs];
        for (int n = 1; n <= 1000; n++)
        {
            int i = random.Next(Dialogs);
            // Of eight equally likely numbers, four open a dialog, two close one, one hides it at
            // once and one lets up to 0.4 seconds pass. Time moves that seldom so that actions
            // often meet dialogs still fading or loading.
            switch (random.Next(8))
            {
                case < 4:
                    // One opening in eight is refused by the dialog's CanOpen.
                    Do("refuse = " + (random.Next(8) == 0 ? "true" : "false"));
                    Open($"t/D{i}");
                    opened[i] = n;
                    break;
                case < 6:
                    Close($"t/D{i}");
                    break;
                case 6:
                    layer.getUICtrl($"t/D{i}")?.ImmediateHide();
                    break;
                default:
                    Pass(random.NextSingle() * 0.4f);
                    break;
            }
            // Must come before the count below: both counts, at steps 250 and 1000, are taken with
            // all dialogs closed, and only then can they be compared.
            if (n % 250 == 0)
                CloseAll();
            if (n == 250)
                before = CountScriptObjects();
            Check(kinds, opened, n);
        }
        Assert.InRange(CountScriptObjects(), 0, before);
        // Closed dialogs may be kept for a while, so their delays have to run out before the
        // bundles are checked.
        Pass(100);
        Assert.DoesNotContain(loader.uiLoader!.m_LoadedAssetBundles.Keys, name => name.StartsWith("prefab/t/"));
        Assert.Empty(Errors);
    }

    /// <summary>A click beside a dialog that wants an answer does nothing, also after another dialog has lain above it.</summary>
    [Theory]
    [InlineData(3, false)]
    [InlineData(5, true)]
    public void A_click_beside_a_dialog_closes_it_unless_it_wants_an_answer(int kind, bool stays)
    {
        Do($"Dialog('t/D0', {{ winType = {kind} }}) Dialog('t/D1', {{ winType = 3 }})");
        Open("t/D0");
        Open("t/D1");
        // For kind 3 the lower dialog's EventGraphic must be off while another dialog lies above
        // it; for kind 5 this line demands nothing.
        Assert.False(Window("t/D0")!.GetNowPanel()!.GetComponent<uiext.EventGraphic>()!.Enabled && kind == 3);
        // The first click closes D1, and the backdrop then moves under D0. The second reaches D0,
        // which closes as kind 3 and stays as kind 5.
        for (int i = 0; i < 2; i++)
        {
            Pass(0.1f);
            root.GameObject.GetComponentInChildren<CapTexture>()!.btn.OnClick.Raise();
            Pass(1);
        }
        Assert.Equal((stays, false), (Sees("t/D0"), Sees("t/D1")));
        // Two children are the dialog that stayed and its backdrop.
        Assert.Equal(stays ? 2 : 0, root.ChildCount);
    }

    /// <summary>
    /// While the activity's description is open, pop-ups wait; afterwards one opens whenever a dialog closes. Each opens once, with what it was last
    /// asked to show, unless it was closed or the player went elsewhere. D0 is kept between places.
    /// </summary>
    [Theory]
    [InlineData(1, "{}")]
    [InlineData(2, "{ winType = 3 }")]
    [InlineData(3, "nil")] // without settings, the description loads late
    public void Random_requests_open_once_after_the_description(int seed, string description)
    {
        const int Popups = 5;
        Do(
            $$"""
            created = {}
            Dialog('{{Description}}', {{description}})
            for i = 0, {{Popups - 1}} do
              Dialog('t/D' .. i, { winType = 3, keepBetweenScene = i == 0 and 1 or 0 }, {
                OnCreate = function(data) created[#created + 1] = i .. ':' .. data end,
              })
            end
            """
        );
        for (int i = 0; i < Popups; i++) // closing a dialog counts once it has ever been open
        {
            Open($"t/D{i}", new ShowDialogData { data = 0 });
            Close($"t/D{i}");
        }
        Pass(1);
        Do("created = {}");
        var random = new Random(seed);
        var open = new List<int>(); // the uppermost last
        // The first entry is the next to open.
        var waiting = new List<int>();
        var data = new int[Popups];
        var created = new List<string>();
        bool isReading = false;

        for (int step = 1; step <= 400; step++)
        {
            int i = random.Next(Popups);
            string story = $"seed {seed}, step {step}: D{i}";
            switch (random.Next(9))
            {
                case < 5:
                    data[i] = step;
                    Ask(i);
                    Request(i);
                    break;
                case 5:
                    // The model takes the next pop-up even if this one was not open, because
                    // closing a dialog that has been open before counts as a close.
                    story += " closes";
                    Close($"t/D{i}");
                    waiting.Remove(i);
                    open.Remove(i);
                    OpenNext();
                    break;
                case 6:
                    story += " is covered by the description";
                    Open(Description);
                    isReading = true;
                    // The open pop-ups join the end of the queue, uppermost first: with 4 waiting
                    // and 1 and 3 open, the queue becomes 4, 3, 1.
                    waiting.AddRange(Enumerable.Reverse(open));
                    open.Clear();
                    break;
                case 7 when isReading:
                    story += " has waited for the description";
                    Close(Description);
                    isReading = false;
                    OpenNext();
                    break;
                case 8:
                    story += " is left";
                    Messenger.Broadcast(UIEventType.SWITCH_SCENE);
                    // Only D0 survives a change of place, whether open or waiting. The next pop-up
                    // opens only if the change closed something, so that has to be worked out
                    // before the lists are cut.
                    waiting.RemoveAll(popup => popup != 0);
                    bool anyCloses = isReading || open.Exists(popup => popup != 0);
                    isReading = false;
                    open.RemoveAll(popup => popup != 0);
                    if (anyCloses)
                        OpenNext();
                    break;
            }
            Pass(1);
            string Show(IEnumerable<int> popups) => string.Join(' ', popups.Order());
            // The story stands on both sides, so it never causes a difference but is printed when
            // the assertion fails.
            Assert.Equal((story, Show(open)), (story, Show(Enumerable.Range(0, Popups).Where(popup => Sees($"t/D{popup}")))));
            // Compares the order and the data of what was created in this step, then empties the
            // script's list for the next one.
            Assert.Equal((story, string.Join(' ', created)), (story, Do("local c = table.concat(created, ' ') created = {} return c")));
            created.Clear();

            if (step % 20 != 0)
                continue;
            // The model does not follow these actions. Whatever they leave behind, hiding all
            // dialogs must clear the root, after which script and model start again from empty.
            for (int n = 0; n < 10; n++) // all at once, in the middle of fades and loads
                if (random.Next(3) is var act && act == 0)
                    Close(random.Next(2) == 0 ? Description : $"t/D{random.Next(Popups)}");
                else if (act == 1)
                    Open(Description);
                else
                    Ask(random.Next(Popups));
            Messenger.Broadcast(UIEventType.FORCE_HIDE_ALL_DIALOGS);
            Pass(1);
            Assert.Equal((story, 0), (story, root.ChildCount));
            Do("created = {}");
            open.Clear();
            waiting.Clear();
            isReading = false;
        }

        void Ask(int popup) => Open($"t/D{popup}", new ShowDialogData { data = data[popup] });

        // Predicts what a request does. While the description is open, a pop-up queues once and
        // keeps its place. Otherwise it goes on top and is created again, even if it was already
        // open. The data is looked up only on opening, so a pop-up asked for at steps 7 and 9
        // shows 9.
        void Request(int popup)
        {
            if (isReading)
            {
                if (!waiting.Contains(popup))
                    waiting.Add(popup);
                return;
            }
            waiting.Remove(popup);
            open.Remove(popup);
            open.Add(popup);
            created.Add($"{popup}:{data[popup]}");
        }

        // Opens at most one pop-up for each close, and none while the description is open.
        void OpenNext()
        {
            if (isReading || waiting.Count == 0)
                return;
            int next = waiting[0];
            waiting.RemoveAt(0);
            Request(next);
        }
    }

    void CloseAll()
    {
        for (int i = 0; i < Dialogs; i++)
            Close($"t/D{i}");
        Pass(5);
        Assert.Equal("", layer.ExistOpenDialogUI());
        Assert.Equal(0, root.ChildCount);
    }

    /// <summary>
    /// The order matters: .NET objects are finalized first, the step lets the game act on that, and
    /// Lua collects last, when the host no longer holds on to its objects.
    /// </summary>
    int CountScriptObjects()
    {
        GC.Collect();
        GC.WaitForPendingFinalizers();
        World.Step(0.01f);
        lua.luaState!.Collect();
        return lua.luaState.ObjectCount;
    }

    /// <summary>
    /// Lists the open dialogs from the lowest to the uppermost and tests each against its
    /// neighbours. The list can be empty, in which case only the backdrop is checked.
    /// </summary>
    void Check((int Layer, int Kind, bool Full)[] kinds, int[] opened, int n)
    {
        int[] stack =
        [
            .. layer
                .ExistOpenDialogUI()
                .Split(',', StringSplitOptions.RemoveEmptyEntries)
                .Select(name => int.Parse(name["t/D".Length..]))
                .Where(i => Window($"t/D{i}")!.IsOpen),
        ];
        // Without a full-screen dialog this is -1, and every dialog in the stack must then be
        // visible.
        int top = Array.FindLastIndex(stack, i => kinds[i].Full);
        int below = 0;
        for (int at = 0; at < stack.Length; at++)
        {
            int i = stack[at];
            var window = Window($"t/D{i}")!;
            string what =
                $"step {n}: D{i} {kinds[i]} among {string.Join(' ', stack.Select(s => $"D{s}{kinds[s]}:{Window($"t/D{s}")!.LayerOrder}"))}";
            if (at >= top)
                Assert.True(window.visible, what);
            else if (window.visible)
                Assert.True(opened[i] > opened[stack[top]], what);
            if (kinds[i].Layer == UILayer.LOWEST)
                continue;
            // The order must rise strictly, since two equal numbers would leave it open which
            // dialog is drawn on top.
            Assert.True(window.LayerOrder > below, what);
            below = window.LayerOrder;
        }
        // Modal here means kind 3 or 5, not full-screen and visible; the uppermost of these
        // carries the backdrop.
        int modal = Array.FindLastIndex(stack, i => kinds[i] is { Kind: 3 or 5, Full: false } && Window($"t/D{i}")!.visible);
        var backdrop = root.GameObject.GetComponentInChildren<CapTexture>();
        if (modal < 0)
            Assert.Null(backdrop);
        else if (
            stack.All(i =>
                layer.getUICtrl($"t/D{i}")!.isClosing || kinds[i] is not { Kind: 3 or 5, Full: false } || !Window($"t/D{i}")!.visible
            )
        )
            return; // the backdrop goes before the panels have faded
        else
            Assert.Equal(Window($"t/D{stack[modal]}")!.LayerOrder - 1, backdrop?.cas.SortingOrder);
    }
}
