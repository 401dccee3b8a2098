/*
 * Calls the LuaUtil library and the listener components, mostly from Lua through Do, on objects
 * built below the test's root. Script listeners made with Note write what they hear into the calls
 * list, which Calls returns as one text, so that the order of calls can be compared. Layout,
 * colour and picture tests compare numbers worked out by hand from small inputs.
 */
using System.Numerics;
using Engine;
using Scripting;
using uiext;
using Xunit;

namespace Client.Tests.UI;

/// <summary>The scripts' library of objects, clicks, layout and pictures, called as scripts call it.</summary>
public sealed class ScriptLibraryTests : PanelTest
{
    /// <summary>
    /// Note returns a listener that records its name and, if it is given arguments, a colon and the
    /// first of them. Box.Name returns the number of its arguments before the arguments themselves,
    /// which shows whether a table was spread.
    /// </summary>
    public ScriptLibraryTests()
        : base(("commondialog/Box", "<Text/>")) =>
        Do(
            """
            function Note(what) return function(...) calls[#calls + 1] = what .. (select("#", ...) > 0 and ":" .. tostring((...)) or "") end end
            Box = { Name = function(...) return select("#", ...), ... end }
            """
        );

    [Fact]
    public void Paths_begin_below_the_node()
    {
        // The tree is a/b/c. "a/b" finds nothing from a, because a path doesn't begin with the
        // node's own name, and Peer looks from the parent, so "b/c" works from b.
        var a = GameObject.NewElement("a", root);
        GameObject.NewElement("c", GameObject.NewElement("b", a.Transform).Transform).AddComponent<Text>();
        Assert.Equal(
            "c  b c Text True",
            Do(
                """
                local a = ...
                local function name(o) return o and o.Name or "" end
                return name(LuaUtil.Child(a, "b/c")), name(LuaUtil.Child(a, "a/b")), name(LuaUtil.Child(a.Transform, 0)), name(LuaUtil.Peer(LuaUtil.Child(a, "b"), "b/c")),
                  LuaUtil.Get(a, "b/c", Text) and "Text", LuaUtil.Get(a, "b/x", Text) == nil
                """,
                a
            )
        );
        // Image is asked for three times, by class, by name and through GetOrCreate, and one must
        // be left after a step of the world.
        Do("local a = ... LuaUtil.Add(a, Image) first = LuaUtil.Add(a, 'Image') LuaUtil.GetOrCreate(a, Image)", a);
        World.Step(0.01f);
        Assert.Single(a.GetComponents<Image>());
        Assert.Contains(
            "no component class",
            Assert.ThrowsAny<Exception>(() => Do("LuaUtil.AddComponent(..., 'System.IO', 'File')", a)).Message
        );
        // The name is given with the "(Clone)" of an instance and must still find the table Box.
        // The 2 says that { 5, 6 } arrived as two arguments.
        Assert.Equal("2 5", Do("return unpack(LuaUtil.CallMethod('Box(Clone)', 'Name', { 5, 6 }), 1, 2)"));
    }

    /// <summary>Each case names the listeners that hear a simulated tap.</summary>
    [Theory]
    [InlineData("button", "button")]
    [InlineData("click button", "click button")]
    [InlineData("click select button", "click select")]
    [InlineData("updown click button", "down up")]
    public void A_simulated_tap_reaches_the_listeners_in_their_order(string parts, string heard)
    {
        var go = GameObject.NewElement("x", root);
        var calls = new List<string>();
        // The parts are added in the order in which the case names them. A part that is missing
        // from the expected text must stay silent: next to a click listener the button isn't
        // heard, and next to an up-down listener the click isn't either.
        foreach (string part in parts.Split(' '))
            switch (part)
            {
                case "button":
                    go.AddComponent<Button>().OnClick.AddListener(() => calls.Add("button"));
                    break;
                case "click":
                    go.AddComponent<ClickListener>().onClick = _ => calls.Add("click");
                    break;
                case "select":
                    Do("local l = ... l.func = Note 'select'", go.AddComponent<SelectListener>());
                    break;
                default:
                    Do("local l = ... l.ondown, l.onup = Note 'down', Note 'up'", go.AddComponent<PointerUpDownListener>());
                    break;
            }
        LuaUtil.ImitateClick(go);
        // Cuts each script call at its colon, so that only the listener's name is compared and not
        // its argument.
        string scripts = string.Join(' ', Calls().Split(' ').Select(c => c.Split(':')[0]));
        Assert.Equal(heard, string.Join(' ', calls.Append(scripts)).Trim());
        Assert.Same(go, EventSystem.Current!.Selected);
    }

    [Fact]
    public void A_failing_script_listener_does_not_cost_the_next_one()
    {
        ExpectError("bad drag", "bad press");
        var go = GameObject.NewElement("x", root);
        var drag = go.AddComponent<DragListener>();
        // The first callback of each pair throws and the second must still run: dragcb after
        // ondrag, and onup after ondown.
        Do("local l = ... l.ondrag, l.dragcb = function() error('bad drag') end, Note 'dragcb'", drag);
        Do("local l = ... l.ondown, l.onup = function() error('bad press') end, Note 'up'", go.AddComponent<PointerUpDownListener>());
        drag.OnDrag(new PointerEventData());
        LuaUtil.ImitateClick(go);
        Assert.Matches("^dragcb.* up", Calls());
    }

    [Fact]
    public void A_plain_click_is_heard_once_and_an_overlaid_one_always()
    {
        var go = GameObject.NewElement("x", root);
        var listener = EventTriggerListener.Get(go);
        // The second overlay takes the place of the first, so "old" is never heard. The first
        // click reaches "over" and "once", the one with button 1 nobody, and the last only "over".
        Do("LuaUtil.AddClickOverLay(..., Note 'old') LuaUtil.AddClickOverLay(..., Note 'over') LuaUtil.AddClick(..., Note 'once')", go);
        listener.OnPointerClick(new());
        listener.OnPointerClick(new() { Button = 1 });
        listener.OnPointerClick(new());
        Assert.Equal("over once over", Calls());
    }

    [Fact]
    public void The_height_of_a_list_counts_its_rows_and_texts()
    {
        var list = GameObject.NewElement("list", root).AddComponent<VerticalLayoutGroup>();
        list.Spacing = 10;
        list.Padding = new(0, 0, 5, 5);
        for (int i = 0; i < 3; i++)
        {
            var item = GameObject.NewElement("item", list.Transform);
            item.AddComponent<LayoutElement>().PreferredHeight = 20;
            item.SetActive(i < 2);
        }
        // Spacing counts for every row, the last one too: 2 * (20 + 10) + 5 + 5 = 70. The third
        // row is inactive and adds nothing.
        Assert.Equal(70, LuaUtil.GetLayoutGroupSize(list.GameObject));
        var grid = GameObject.NewElement("grid", list.Transform).AddComponent<GridLayoutGroup>();
        grid.CellSize = new(30, 40);
        grid.Spacing = new(1, 2);
        grid.ConstraintCount = 2;
        for (int i = 0; i < 5; i++)
            GameObject.NewElement("cell", grid.Transform);
        // Five cells in two columns make three rows of 40 + 2 each, so the grid adds 126 to the
        // 70.
        Assert.Equal(70 + 3 * 42, LuaUtil.GetLayoutGroupSize(list.GameObject));
    }

    [Fact]
    public void Colours_are_read_as_scripts_write_them()
    {
        var image = GameObject.NewElement("x", root).AddComponent<Image>();
        Do("LuaUtil.SetImageColor(..., 'ff000080')", image);
        Assert.Equal(Color.FromBytes(255, 0, 0, 128), image.Color);
        bool redrawn = false;
        image.VerticesDirty += () => redrawn = true;
        // The 256 must wrap round to 0, as the lower colour is expected to be pure blue.
        Do("LuaUtil.SetGradient(..., { r = 255, g = 0, b = 0, a = 255 }, { r = 256, g = 0, b = 255, a = 255 })", image.GameObject);
        Assert.True(redrawn);
        Assert.ThrowsAny<Exception>(() => Do("LuaUtil.SetImageColor(..., 'ff00')", image));

        var mesh = new UiMesh();
        // The quad reaches from y = 10 to y = 30, so the vertices at 30 take the first colour and
        // those at 10 the second.
        mesh.AddQuad(new(0, 10, 4, 20), new(0, 0, 1, 1), Color.White);
        image.GetComponent<Gradient>()!.ModifyMesh(mesh);
        foreach (int i in Enumerable.Range(0, 4))
            Assert.Equal(mesh.GetVertex(i).Position.Y == 30 ? Color.Red : new Color(0, 0, 1), mesh.GetVertex(i).Color);
    }

    [Fact]
    public void A_picture_is_cut_within_its_own_pixels()
    {
        var picture = new Texture2D(8, 4);
        // Each pixel's colour holds its own position times ten, which tells afterwards where a
        // pixel was taken from.
        for (int x = 0; x < 8; x++)
        for (int y = 0; y < 4; y++)
            picture.SetPixel(x, y, Color.FromBytes(x * 10, y * 10, 0));
        Assert.Same(picture, LuaUtil.TextureCut(picture, 4, 2));
        // Going from 8x4 to 4x2 doubles the distances: (3, 1) holds what was at (6, 2). For (6, 3)
        // that would be (12, 6), outside the picture, and it holds the corner (7, 3) instead.
        Assert.Equal(Color.FromBytes(60, 20, 0), picture.GetPixel(3, 1));
        Assert.Equal(Color.FromBytes(70, 30, 0), picture.GetPixel(6, 3));
    }
}
