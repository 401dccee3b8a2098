using Engine;
using kq.res;
using Xunit;

namespace Client.Tests.UI;

public sealed class WindowStackTests : PanelTest
{
    const int Dialogs = 30;
    internal const string Backdrop = """
        <Canvas/><GraphicRaycaster/><CapTexture btn="#dim.Button" cas="#root.Canvas" bg="#dim.Image"/>
        <object name="Dim" id="dim" rect="fill 0,0,0,0"><Image/><Button/></object>
        """;

    public WindowStackTests()
        : base([
            ("common/captexture", Backdrop),
            ("common/glasstexture", "<Canvas/><GlassTexture cas=\"#root.Canvas\"/>"),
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
        var opened = new int[Dialogs];
        for (int n = 1; n <= 1000; n++)
        {
            int i = random.Next(Dialogs);
            switch (random.Next(8))
            {
                case < 4:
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
            if (n % 250 == 0)
                CloseAll();
            if (n == 250)
                before = CountScriptObjects();
            Check(kinds, opened, n);
        }
        Assert.InRange(CountScriptObjects(), 0, before);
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
        Assert.False(Window("t/D0")!.GetNowPanel()!.GetComponent<uiext.EventGraphic>()!.Enabled && kind == 3);
        for (int i = 0; i < 2; i++)
        {
            Pass(0.1f);
            root.GameObject.GetComponentInChildren<CapTexture>()!.btn.OnClick.Raise();
            Pass(1);
        }
        Assert.Equal((stays, false), (Sees("t/D0"), Sees("t/D1")));
        Assert.Equal(stays ? 2 : 0, root.ChildCount);
    }

    void CloseAll()
    {
        for (int i = 0; i < Dialogs; i++)
            Close($"t/D{i}");
        Pass(5);
        Assert.Equal("", layer.ExistOpenDialogUI());
        Assert.Equal(0, root.ChildCount);
    }

    int CountScriptObjects()
    {
        GC.Collect();
        GC.WaitForPendingFinalizers();
        World.Step(0.01f);
        lua.luaState!.Collect();
        return lua.luaState.ObjectCount;
    }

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
            Assert.True(window.LayerOrder > below, what);
            below = window.LayerOrder;
        }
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
