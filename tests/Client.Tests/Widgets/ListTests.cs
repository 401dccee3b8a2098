/*
 * Drives four widgets through frames and input: a list that can put off making its rows, one that
 * can recycle them, an image carousel, and a list fed from host data. The templates given to the
 * base constructor describe a row and the lists around it, and Open shows one and hands it to Lua
 * as a global. A case then sets script callbacks, scrolls or lets frames pass, and compares child
 * names, positions and noted calls. Reading the log with Calls also empties it, so an expected
 * string covers what happened since the reading before. Order matters: a check made before the
 * needed frames sees the old state.
 */
using System.Numerics;
using Engine;
using Xunit;

/// <summary>
/// Rows are 100 high and the viewport 300, so three rows fill it, and a scroll offset divided by
/// 100 gives the index of the first row in view. In the Grid template the spacing makes the
/// distance from row to row 110 instead.
/// </summary>
public sealed class ListTests()
    : WidgetTest(
        ("Row", Script + """<Empty4Raycast/><LayoutElement preferredWidth="200" preferredHeight="100"/>"""),
        (
            "Deferred",
            Scroll("""<VerticalLayoutGroup childForceExpandHeight="false"/><UIList prefab="Row" pWide="200" pHigh="100" delay="true"/>""")
        ),
        ("Grid", Scroll("""<GridLayoutGroup cellSize="200,100" spacing="0,10"/><UIList prefab="Row" pWide="200" pHigh="100"/>""")),
        ("Recycling", Scroll("""<VirtualVerticalLayoutGroup/><UIListExt prefab="Row" delay="true"/>""")),
        ("Plain", Scroll("""<VerticalLayoutGroup/><UIListExt prefab="Row"/>""")),
        (
            "Carousel",
            """<object name="Strip" rect="c 0,0 300x100"><Empty4Raycast/><NewCarouselImage prefab="Row" mCellSize="300,100" mTweenStepNum="10" mDrag="true"/></object>"""
        )
    )
{
    /// <summary>Returns a template with this list in a viewport that shows three rows.</summary>
    static string Scroll(string list) =>
        $"""
            <object name="View" id="view" rect="c 0,0 200x300"><RectMask/><ScrollRectEx content="#list" viewport="#view" horizontal="false" movement="Clamped"/>
              <object name="List" id="list" rect="tl 0,0 200x0">{list}<ContentSizeFitter verticalFit="PreferredSize"/></object>
            </object>
            """;

    /// <summary>Shows a template and returns its list, which scripts know as the global "list".</summary>
    T Open<T>(string template)
        where T : Component
    {
        // The template's outermost object is the viewport, and the list sits on a child of it,
        // hence the search through children.
        var list = Put(template).GetComponentInChildren<T>()!;
        Do("list = ...", list);
        return list;
    }

    /// <summary>
    /// Moves the content itself instead of sending a drag: a larger y lifts the list, so y = 100
    /// puts row 1 at the top of the view. With frames set to 0 the widget has not reacted yet when
    /// this returns.
    /// </summary>
    static void ScrollTo(Component list, float y, int frames = 2)
    {
        list.GameObject.Rect!.AnchoredPosition = new(0, y);
        Frames(frames);
    }

    /// <summary>
    /// The placeholders named item_temp stand for rows that have not been in view. With 300 of
    /// height, rows 0 to 2 turn into items, and a scroll by 100 adds row 3 alone.
    /// </summary>
    [Fact]
    public void A_deferred_list_makes_an_item_when_it_is_first_seen()
    {
        var list = Open<UIList>("Deferred");
        Do("list.createItemCb = note 'made' list:InitItems(5)");
        Assert.Equal("item_temp0 item_temp1 item_temp2 item_temp3 item_temp4", ChildNames(list));
        Frames(3);
        Assert.Equal(("made(0) made(1) made(2)", "item0 item1 item2 item_temp3 item_temp4"), (Calls(), ChildNames(list)));
        ScrollTo(list, 100);
        Assert.Equal("made(3)", Calls());
        // The view still stands at 100, so rows 1 to 3 are announced again, while row 0 stays an
        // item from before without another call.
        Do("list:InitItems(4)");
        Frames(3);
        Assert.Equal(("made(1) made(2) made(3)", "item0 item1 item2 item3"), (Calls(), ChildNames(list)));

        // After Clean a row is made again, yet the log stays empty: the callback set earlier is
        // not called for it.
        Do("list:Clean() list:InitItems(1)");
        Frames(3);
        Assert.Equal(("", "item0"), (Calls(), ChildNames(list)));
    }

    /// <summary>Rows in view are always items. Beyond the view, a list that looks ahead prepares the rows near the scroll position.</summary>
    [Theory]
    [InlineData("UpperLeft", 300)]
    [InlineData("LowerLeft", 300)]
    [InlineData("UpperLeft", 1000)]
    public void A_list_that_looks_ahead_fills_its_view_wherever_it_is_scrolled(string corner, float height)
    {
        // The list is reshaped in place: the vertical layout has to be gone at once, before the
        // grid is added, so that a single layout places the rows.
        var list = Open<UIList>("Deferred");
        EngineObject.DestroyImmediate(list.GetComponent<VerticalLayoutGroup>()!);
        var grid = list.GameObject.AddComponent<GridLayoutGroup>();
        grid.CellSize = new(200, 100);
        grid.StartCorner = Enum.Parse<GridCorner>(corner);
        var view = (RectTransform)list.Transform.Parent!;
        view.SizeDelta = new(200, height);
        foreach (float position in new[] { 1, 0.9f, 0.5f, 0 })
        {
            // Going down to zero rows first drops the items left by the previous position, so that
            // this position has to be filled from placeholders.
            Do("list.sp_type = 1 list:InitItems(0) list:InitItems(60)");
            Frames(1);
            // Sixty rows make 6000 of content, so the scroll range is 6000 minus the view height.
            // For a height of 300, position 0.5 gives 2850 and position 0 gives the very end,
            // 5700.
            ScrollTo(list, (1 - position) * (6000 - height));
            var rows = Enumerable.Range(0, 60).Select(list.Transform.GetChild).ToList();
            // A placeholder may exist anywhere except where its area, measured in the view's
            // coordinates, overlaps the view.
            Assert.All(rows, row => Assert.False(row.Name.Contains("temp") && ((RectTransform)row).AreaIn(view).Overlaps(view.Rect)));
            // The lower bound is the number of rows that fit, the upper one limits how far ahead
            // the list may work: 3 to 23 items for a height of 300, 10 to 30 for 1000.
            Assert.InRange(rows.Count(row => !row.Name.Contains("temp")), height / 100, height / 100 + 20);
        }
    }

    /// <summary>
    /// The callback raises its error before it notes anything, and the flag is set first, so just
    /// the first call fails. Row 0 is then asked for again, which is why made(0) still appears.
    /// </summary>
    [Fact]
    public void A_failing_callback_leaves_the_rest_of_the_pass_to_the_next_step()
    {
        ExpectError("bad row");
        var list = Open<UIList>("Deferred");
        Do("list.createItemCb = function(i) if not failed then failed = true error('bad row') end note 'made'(i) end list:InitItems(4)");
        // One frame more than the three that an undisturbed list gets, since the failing pass uses
        // one up.
        Frames(4);
        Assert.Equal(("made(0) made(1) made(2)", "item0 item1 item2 item_temp3"), (Calls(), ChildNames(list)));
    }

    /// <summary>
    /// InitItems is refused on this list with the expected error, and the rows come from
    /// UpdateItems at once, without a frame in between.
    /// </summary>
    [Fact]
    public void An_immediate_list_keeps_its_leading_children_and_scrolls_to_a_page()
    {
        ExpectError("not deferred");
        var list = Open<UIList>("Grid");
        GameObject.NewElement("header", list.Transform);
        Assert.Equal(
            "3 True True",
            Do(
                "list.otherchild = 1 list:InitItems(9) local rows = list:UpdateItems(3) return #rows, rows[1].tb ~= nil, list:GetItem(-1) == nil"
            )
        );
        // The header counts as child 0, so row names start at 1 here and equal the child index.
        Assert.Equal("header item1 item2 item3", ChildNames(list));
        // Shrinking to one row and growing to two within one script shows that removed rows leave
        // no stray children behind.
        Do("list:UpdateItems(1) list:UpdateItems(2)");
        Assert.Equal("header item1 item2", ChildNames(list));

        Do("list:UpdateItems(20) list:MoveListToPosByIndex(10, 20, 4)");
        // The move to the page takes time, so the position is read after 1.3 seconds, when it has
        // come to rest.
        Pass(1.3f);
        Assert.Equal(new(0, 590), list.GameObject.Rect!.AnchoredPosition);
        Do("list:CenterOnItem(5)");
        // Child 5 is item5 because of the header. A y of 0 in the view's own coordinates is its
        // centre.
        Assert.Equal(0, list.Transform.Parent!.InverseTransformPoint(list.Transform.GetChild(5).Position).Y, 0.01f);
    }

    /// <summary>
    /// Mode 0 returns the view to its starting y of 7 and leaves the mask on throughout. Mode 1
    /// switches the mask off during the move and ends at y = 0.
    /// </summary>
    [Theory]
    [InlineData(0, true, 7)]
    [InlineData(1, true, 0)]
    [InlineData(1, false, 0)]
    public void A_nudge_moves_the_view_out_and_back(int mode, bool masked, float end)
    {
        var list = Open<UIList>("Deferred");
        var view = list.Transform.Parent!;
        var mask = view.GameObject.GetComponent<RectMask>()!;
        if (!masked)
            EngineObject.DestroyImmediate(mask);
        view.LocalPosition = new(0, 7, 0);
        list.sp_type = mode;
        list.SetInitMove(1, 50, 0.3f, 0.2f);
        // Also holds for the row without a mask: the destroyed component reports itself inactive,
        // as mode 1 expects.
        Assert.Equal(mode == 0, mask.IsActive);
        Pass(0.3f);
        // The start of 7 plus the distance of 50, reached after the 0.3 seconds of the way out.
        // The tolerance allows for frame steps that do not end exactly there.
        Assert.Equal(57, view.LocalPosition.Y, 2f);
        Pass(0.5f);
        // The mask has to be on again after the move, but one that was absent must not be reported
        // as active.
        Assert.Equal((end, masked), (view.LocalPosition.Y, mask.IsActive));
    }

    /// <summary>
    /// Follows a row through its life: shown, hidden, reused for another index, told again after
    /// InitItems, and kept in the pool once the list is gone.
    /// </summary>
    [Fact]
    public void A_recycling_list_tells_the_script_what_comes_and_goes()
    {
        var list = Open<UIListExt>("Recycling");
        list.GameObject.SetActive(false);
        // The hide callback also notes whether GetItem still finds the row, so hide(0,true) proves
        // that the script can reach the item while it is told. Nothing is called yet because the
        // list is inactive.
        Do("list.createItemCb = note 'show' list.onItemHide = function(i) note 'hide'(i, list:GetItem(i) ~= nil) end list:InitItems(100)");
        Frames(2);
        Assert.Equal("", Calls());
        list.GameObject.SetActive(true);
        Frames(1);
        Assert.Equal("show(0) show(1) show(2)", Calls());

        var first = list.GetItem(0);
        ScrollTo(list, 100, frames: 1);
        Assert.Equal("hide(0,true) show(3)", Calls());
        // The object that showed row 0 now shows row 3, and index 0 has no item any more.
        Assert.Equal((first, null), (list.GetItem(3), list.GetItem(0)));
        Frames(1);
        // Now 0.05 of row 4 reaches into the view. Such a sliver brings no row in, which keeps
        // rounding of the scroll position from causing calls.
        ScrollTo(list, 100.05f);
        Assert.Equal("", Calls());
        Do("list:CenterOnItem(50)");
        Frames(1);
        // Row 50 has its middle at 5050, so the view spans 4900 to 5200 and holds rows 49 to 51.
        // Row 48 ends exactly on the upper edge and comes too. The check looks at the end of the
        // log because hide calls precede these.
        Assert.EndsWith("show(48) show(49) show(50) show(51)", Calls());
        Do("list:InitItems(60)");
        Frames(1);
        // InitItems tells the script of the visible rows again without hiding them first, whereas
        // Refresh with a smaller count reports just the rows that fall away, and does so before a
        // frame has passed.
        Assert.Equal("show(48) show(49) show(50) show(51)", Calls());
        Do("list:Refresh(50)");
        Assert.Equal("hide(50,true) hide(51,true)", Calls());

        EngineObject.Destroy(list.GameObject);
        Frames(1);
        Assert.True(first != null && !first.GameObject.ActiveSelf, "items outlive their list in the pool");
    }

    /// <summary>
    /// Refresh is called again from inside its own hide callback. The outer call asks for 5 rows,
    /// the inner ones for 10, and the inner count has to win: 10 rows of 100 give the height of
    /// 1000.
    /// </summary>
    [Fact]
    public void A_script_may_change_the_count_while_it_hears_of_hidden_rows()
    {
        var list = Open<UIListExt>("Recycling");
        Do("list:InitItems(12)");
        Frames(2);
        // Twelve rows are 1200 high, so 900 is the end of the scroll range, with rows 9 to 11 in
        // view.
        ScrollTo(list, 900);
        Do("list.createItemCb = note 'show' list.onItemHide = function(i) note 'hide'(i) list:Refresh(10) end list:Refresh(5)");
        Assert.StartsWith("hide(9) hide(10) hide(11)", Calls());
        Frames(3);
        Assert.Equal((1000, 3), (list.GameObject.Rect!.Size.Y, list.Transform.ChildCount));
    }

    /// <summary>
    /// The index is part of the noted name, so the log tells which entry a click was meant for,
    /// even though row objects change their entry.
    /// </summary>
    [Fact]
    public void A_row_that_shows_another_entry_by_the_release_is_not_clicked()
    {
        var list = Open<UIListExt>("Recycling");
        Do("list.createItemCb = function(i, row) row:AddClick(row.GameObject, note('click' .. i)) end list:InitItems(100)");
        Frames(2);
        var row = list.GetItem(0)!.GameObject.Rect!;
        // Taken once, before the scroll. The point stays where it is on screen while the rows move
        // beneath it.
        var middle = row.TransformPoint(new(row.Rect.Center, 0));
        var at = new Vector2(middle.X, middle.Y);
        PushedInput.Button(at, true);
        Frames(1);
        // The scroll comes between press and release: row 1 is now under the pointer, and the
        // pressed object has gone on to another entry, so the release must not count as a click.
        ScrollTo(list, 100);
        PushedInput.Button(at, false);
        Frames(1);
        Assert.Equal("", Calls());
        PushedInput.Click(at);
        Frames(3);
        Assert.Equal("click1()", Calls());
    }

    /// <summary>
    /// An item may be put back into the pool or destroyed outright by a script, and both must leave
    /// the list able to fill the gap.
    /// </summary>
    [Theory]
    [InlineData("GameObjectUtil.DisposeGameObject")]
    [InlineData("GameObject.DestroyImmediate")]
    public void A_slot_whose_item_was_taken_away_gets_another(string takeAway)
    {
        var list = Open<UIListExt>("Recycling");
        list.GameObject.SetActive(false);
        Do("list:InitItems(10) list:Refresh(4)"); // while the list is hidden, only the last count is kept
        list.GameObject.SetActive(true);
        Frames(2);
        Do($"list.createItemCb = note 'show' list.onItemHide = note 'hide' {takeAway}(list:GetItem(1).GameObject)");
        ScrollTo(list, 50);
        // At offset 50 rows 0 to 3 are in view. Row 1 is reported hidden and shown again with a
        // new item, row 3 is new, and the other two need no call.
        Assert.Equal(("hide(1) show(1) show(3)", 4, 400), (Calls(), list.Transform.ChildCount, list.GameObject.Rect!.Size.Y));
    }

    /// <summary>
    /// InitItems makes no rows in a list without the recycling layout. UpdateItems creates the full
    /// number at once, and Refresh cuts it down to 2.
    /// </summary>
    [Fact]
    public void A_list_that_does_not_recycle_has_all_its_items()
    {
        var list = Open<UIListExt>("Plain");
        Assert.Equal(
            "0 5 2",
            Do(
                "list:InitItems(5) local none = list.Transform.ChildCount local rows = list:UpdateItems(5) list:Refresh(2) return none, #rows, list.Transform.ChildCount"
            )
        );
        Assert.NotNull(list.AddItem()!.tb);

        EngineObject.DestroyImmediate(list.GameObject); // the server's answer may come after the panel has closed
        Assert.Equal("nil", Do("return tostring(list:UpdateItems(5))"));
        Assert.Null(list.UpdateItems(5));
    }

    /// <summary>
    /// Random operations are checked against a simple model, a row count and the scroll offset. The
    /// fixed seed makes a failing step come again in the next run.
    /// </summary>
    [Fact]
    public void Whatever_is_done_to_a_recycling_list_it_shows_exactly_the_rows_in_view()
    {
        var list = Open<UIListExt>("Recycling");
        Frames(1);
        var window = list.Transform.Parent!.Parent!;
        var random = new Random(17);
        // Gathers the item objects met so far. Its size shows whether the list keeps making
        // objects instead of reusing them.
        var seen = new HashSet<LuaBehaviour>();
        int count = 0;
        for (int step = 0; step < 10_000; step++)
        {
            switch (random.Next(20))
            {
                case 0:
                    // Counts of -2 and -1 are drawn as well and have to act like zero, which is
                    // why the model below uses Math.Max.
                    list.InitItems(count = random.Next(-2, 200));
                    break;
                case 1 or 2:
                    list.Refresh(count = random.Next(-2, 200));
                    break;
                case 3:
                    list.GameObject.SetActive(!list.GameObject.ActiveSelf);
                    break;
                case 4 when list.Transform.ChildCount > 0:
                    // Must run before Clean, while the items can still be found as children.
                    // Inactive ones are included, and from here on the set no longer follows them.
                    seen.ExceptWith(list.GetComponentsInChildren<LuaBehaviour>(true));
                    list.Clean();
                    count = 0;
                    break;
                case 5: // as windows do that pop up
                    window.LocalScale = window.LocalScale == Vector3.Zero ? Vector3.One : Vector3.Zero;
                    break;
                default:
                    // One step in three jumps by up to 4000, far past the rows on show. The others
                    // move by at most 200, so that some rows remain.
                    float y = list.GameObject.Rect!.AnchoredPosition.Y + random.Next(-40, 41) * (step % 3 == 0 ? 100 : 5);
                    ScrollTo(list, y, frames: 0);
                    break;
            }
            // Skipping the check now and then lets several operations pile up without a frame
            // between them. A hidden list is not checked since it does not follow changes.
            if (random.Next(3) == 0 || !list.GameObject.ActiveSelf)
                continue;
            Frames(2);
            // Rounding to one decimal matches the tolerance for slivers, so 100.05 does not demand
            // another row.
            float top = MathF.Round(list.GameObject.Rect!.AnchoredPosition.Y, 1);
            var rows = Enumerable.Range(0, 200).Where(i => list.GetItem(i) != null).ToList();
            // A row counts as in view if it overlaps by more than an edge. With top = 250 these
            // are rows 2 to 5, as row 2 ends at 300 and row 5 starts at 500.
            var inView = Enumerable.Range(0, Math.Max(0, count)).Where(i => i * 100 + 100 > top && i * 100 < top + 300);
            // Rows that merely touch an edge may be present or absent. With top = 200 these are
            // rows 1 and 5, and they are left out of the comparison.
            var touching = Enumerable.Range(0, Math.Max(0, count)).Where(i => i * 100 + 100 == top || i * 100 == top + 300);
            Assert.Equal(inView, rows.Except(touching));
            // No child may exist that GetItem does not know.
            Assert.Equal(rows.Count, list.Transform.ChildCount);
            Assert.All(rows, i => Assert.Equal(-100f * i, list.GetItem(i)!.GameObject.Rect!.OffsetMax.Y, 0.01f));
            seen.UnionWith(rows.Select(i => list.GetItem(i)!));
            // A destroyed engine object compares equal to null although the reference is still
            // there.
            seen.RemoveWhere(item => item == null);
            Assert.InRange(seen.Count, 0, 10);
            // An item that was seen earlier is either a child of the list or marked as returned to
            // the pool.
            Assert.All(seen, item => Assert.True(item.Transform.Parent == list.Transform || item.GetComponent<PoolGameObject>()!.disposed));
        }
    }

    /// <summary>
    /// The five frames give a list time to try again, and still one error line is allowed. The
    /// deferred list keeps its three placeholders, the others end up without children.
    /// </summary>
    [Theory]
    [InlineData("Grid", "list:UpdateItems(3)", 0)]
    [InlineData("Grid", "list:AddItem()", 0)]
    [InlineData("Deferred", "list:InitItems(3)", 3)]
    [InlineData("Recycling", "list:InitItems(3)", 0)]
    [InlineData("Plain", "list:UpdateItems(3)", 0)]
    [InlineData("Carousel", "list:UpdateItems(3)", 0)]
    public void A_missing_template_costs_one_line(string template, string fill, int cells)
    {
        ExpectError("failed to load prefab:no/Such");
        var list = Put(template).GetComponentsInChildren<Component>().First(c => c is UIList or UIListExt or NewCarouselImage);
        Do("list = ... list.prefab = 'no/Such' " + fill, list);
        Frames(5);
        Assert.Single(Errors);
        Assert.Equal(cells, list.Transform.ChildCount);
    }

    /// <summary>
    /// Five cells go round from index 0, so the way down starts with the wrap to 4.
    /// </summary>
    [Theory]
    [InlineData("LeftOrDown", "at(1) at(2) at(3) at(4) at(0) at(1)")]
    [InlineData("RightOrUp", "at(4) at(3) at(2) at(1) at(0) at(4)")]
    public void A_carousel_goes_round_by_itself(string direction, string indexes)
    {
        Open<NewCarouselImage>("Carousel");
        Do(
            $"list:UpdateItems(5) list.mOnIndexChange = note 'at' list.mAutoLoop = true list.mLoopDirType = NewCarouselImage.LoopDirType.{direction}"
        );
        // Six changes are expected: 42 frames for each of them and 10 to spare, too few for a
        // seventh.
        Frames(6 * 42 + 10);
        Assert.Equal(indexes, Calls());
    }

    /// <summary>
    /// A drag by 420 over cells of 300 is 1.4 cells, so the strip settles on cell 1. The request
    /// for cell 3 arrives while it glides and has no effect.
    /// </summary>
    [Fact]
    public void A_dragged_carousel_rests_on_the_nearest_cell_even_without_its_first()
    {
        var strip = Open<NewCarouselImage>("Carousel");
        var cells = strip.UpdateItems(5);
        Frames(2);
        Drag(strip, -420, 30);
        strip.MoveToIndex(3); // during the glide
        Frames(15);
        Assert.Equal(1, strip.CurrentIndex);
        Assert.Equal(0, cells[1]!.Transform.LocalPosition.Length(), 0.01f);

        EngineObject.DestroyImmediate(cells[0]!.GameObject);
        // The strip has to take stock of its children again after one was destroyed from outside,
        // and indexes keep their meaning: 2 is still 2.
        strip.resizeChildren();
        Frames(2);
        strip.MoveToIndex(2);
        Frames(15);
        Assert.Equal(2, strip.CurrentIndex);

        strip.UpdateItems(1); // a single item fits the window, so a drag moves nothing
        Frames(1);
        Drag(strip, -200, 0);
        Assert.Equal(Vector3.Zero, strip.Transform.GetChild(0).LocalPosition);
    }

    /// <summary>
    /// Writes what it is given to a static log, prefixed with its place among its siblings, so the
    /// log shows which items were updated and where they stood.
    /// </summary>
    internal sealed class Label : SelectableItemRender
    {
        public static readonly List<string> Shown = [];

        public override void UpdateData(object? data) => Shown.Add($"{Transform.SiblingIndex}={data}");
    }

    [Fact]
    public void A_host_list_shows_only_what_changed()
    {
        var view = GameObject.NewElement("view").AddComponent<ListView>();
        view.ItemPrefab = GameObject.NewElement("item").AddComponent<Label>().GameObject;
        view.selectable = true;
        view.OnItemClick = (index, value) => Label.Shown.Add($"click {index}={value}");
        view.Data = new ListData(new List<string> { "a", "b", "c" });
        // Data changes reach the items in the next frame. After the change of one entry just that
        // item updates, but removing the first entry moves the rest, so both remaining items do.
        Assert.Equal("0=a 1=b 2=c", NextFrame());
        view.Data[1] = "x";
        Assert.Equal("1=x", NextFrame());
        view.Data.RemoveAt(0);
        Assert.Equal(("0=x 1=c", 2), (NextFrame(), view.Transform.ChildCount));

        var items = view.GetComponentsInChildren<Label>();
        items[0].OnPointerClick(new());
        items[1].OnPointerClick(new());
        // The second click takes the selection away from the first item.
        Assert.Equal(("click 0=x click 1=c", false, true), (NextFrame(), items[0].selected, items[1].selected));

        // The new prefab has no renderer component, which Rebuild refuses with an exception.
        view.ItemPrefab = GameObject.NewElement("bare");
        view.Data.Add("d");
        Assert.Equal("invalid item prefab", Assert.Throws<InvalidOperationException>(view.Rebuild).Message);

        // Lets the list catch up, then returns and empties the log, so that each expected text
        // holds the updates since the call before.
        static string NextFrame()
        {
            Frames(1);
            string shown = string.Join(' ', Label.Shown);
            Label.Shown.Clear();
            return shown;
        }
    }
}
