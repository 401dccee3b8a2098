/*
 * Checks layout groups that compute places for entries without needing an element for each, and a
 * fitter that sizes itself to its children. InitChildren sets the number and size of entries,
 * BindChild ties a real element to one of them, and ChangeChildrenCount resizes the list while
 * keeping sizes already learned. Group builds the holder for the tests. Results that depend on a
 * layout pass are read after stepping the world.
 */
using System.Numerics;
using Engine;
using uiext;
using Xunit;

public sealed class VirtualLayoutTests : GameTest
{
    static T Group<T>(float width, float height)
        where T : Component, new()
    {
        var holder = GameObject.NewElement("group");
        holder.Rect!.SizeDelta = new(width, height);
        return holder.AddComponent<T>();
    }

    /// <summary>
    /// x0, y0 and x6, y6 are the distances of the first and last cell from the left and top edges.
    /// Three columns of 100 with gaps of 5 fill 310, and three rows with gaps of 10 fill 320.
    /// Filled row by row, cell 6 opens the third row at y = 2 * 110 = 220; filled column by column,
    /// it opens the third column at x = 2 * 105 = 210.
    /// </summary>
    [Theory]
    [InlineData(GridCorner.UpperLeft, RectAxis.Horizontal, 0, 0, 0, 220)]
    [InlineData(GridCorner.LowerRight, RectAxis.Horizontal, 210, 220, 210, 0)]
    [InlineData(GridCorner.UpperLeft, RectAxis.Vertical, 0, 0, 210, 0)]
    public void A_grid_of_seven_starts_in_its_corner(GridCorner corner, RectAxis axis, float x0, float y0, float x6, float y6)
    {
        var grid = Group<VirtualGridLayoutGroup>(310, 320);
        grid.spacing = new(5, 10);
        grid.constraint = GridConstraint.FixedColumnCount;
        grid.constraintCount = 3;
        grid.startCorner = corner;
        grid.startAxis = axis;
        grid.InitChildren(7, 100, 100);
        // Rects count y upwards from the top edge and start at their lower side, hence -y - 100
        // for a cell 100 high.
        Assert.Equal((new Rect(x0, -y0 - 100, 100, 100), new Rect(x6, -y6 - 100, 100, 100)), (grid.GetChildRect(0), grid.GetChildRect(6)));
        // The expected point is the upper left corner of the cell seen from the middle of the
        // group: the left edge lies at -155 and the top edge at 160.
        Assert.Equal(new Vector3(x6 - 155, 160 - y6, 0), grid.GetChildCenter(6));
        Assert.Equal((310, 320), (grid.PreferredWidth, grid.PreferredHeight));
    }

    [Fact]
    public void Empty_groups_ask_for_their_padding_and_a_grid_for_one_gap_less()
    {
        var row = Group<VirtualHorizontalLayoutGroup>(500, 100);
        var grid = Group<VirtualGridLayoutGroup>(500, 100);
        row.Padding = grid.Padding = new(10, 20, 30, 40);
        row.spacing = 5;
        grid.spacing = new(5, 7);
        // A negative count is taken as no entries, so the row asks for its padding alone: 10 + 20
        // = 30 and 30 + 40 = 70.
        row.InitChildren(-3, 50, 50);
        grid.InitChildren(0, 50, 50);
        Assert.Equal((30, 70, 0), (row.PreferredWidth, row.MinHeight, row.FlexibleWidth));
        // Without cells the grid still subtracts one gap from its preferred size: 30 - 5 = 25 and
        // 70 - 7 = 63.
        Assert.Equal((130, 25, 63), (grid.MinWidth, grid.PreferredWidth, grid.PreferredHeight));
    }

    [Fact]
    public void A_bound_element_sizes_its_entry_and_the_size_stays_after_it()
    {
        var column = Group<VirtualVerticalLayoutGroup>(200, 0);
        column.GameObject.AddComponent<ContentSizeFitter>().VerticalFit = FitMode.PreferredSize;
        column.spacing = 10;
        column.InitChildren(3, 200, 50);
        var tall = GameObject.NewElement("tall", column.Transform).AddComponent<LayoutElement>();
        tall.PreferredHeight = 80;
        column.BindChild(1, tall.GameObject.Rect);
        World.Step(0.01f);
        // Entry 1 starts below one entry of 50 and a gap of 10, and takes the element's 80 in
        // place of the 50 given at the start.
        Assert.Equal((-60, 80), (tall.GameObject.Rect!.OffsetMax.Y, tall.GameObject.Rect.Size.Y));
        // Unbinding returns the index that the element had, and -1 once it is bound to nothing.
        Assert.Equal((1, -1), (column.UnBindChild(tall.GameObject.Rect), column.UnBindChild(tall.GameObject.Rect)));
        column.ChangeChildrenCount(4, 200, 50);
        // Entry 1 still counts as 80: entry 2 starts at 50 + 10 + 80 + 10 = 150, and the whole is
        // 3 * 50 + 80 + 3 * 10 = 260. No frame passes between the change and this check.
        Assert.Equal((150, 260), (column.children[2].y, column.GameObject.Rect!.Size.Y));
    }

    [Fact]
    public void The_driver_hears_of_lost_entries_and_of_each_pass()
    {
        ExpectError("bindchild out of bound idx:4,len:4", "GetChildCenter out of bound idx:-1,len:4");
        var row = Group<VirtualHorizontalLayoutGroup>(400, 100);
        row.InitChildren(4, 100, 100);
        var heard = new List<string>();
        row.SetCallback((index, element) => heard.Add($"{index}:{element}"), () => heard.Add("end"));
        var a = GameObject.NewElement("a").Rect!;
        var b = GameObject.NewElement("b").Rect!;
        row.BindChild(0, a);
        // Binding an element a second time moves it: entry 0 loses a. Binding b to the same entry
        // then makes entry 3 lose a.
        row.BindChild(3, a);
        row.BindChild(3, b);
        row.BindChild(4, a);
        row.GetChildCenter(-1);
        row.ChangeChildrenCount(4, 100, 100);
        row.spacing = 0;
        World.Step(0.01f);
        // The refused calls, the unchanged count and the spacing of 0 add nothing, not even an end
        // notice.
        Assert.Equal("0:a 3:a", string.Join(' ', heard));

        heard.Clear();
        row.ChangeChildrenCount(-5, 100, 100);
        World.Step(0.01f);
        // Removed entries are reported in order, with nothing after the colon where no element was
        // bound. The element still bound, b, is destroyed with its entry, while a was displaced
        // earlier and survives.
        Assert.Equal(("0: 1: 2: 3:b end", 0, false, true), (string.Join(' ', heard), row.childCount, a == null, b == null));
    }

    [Fact]
    public void A_fitter_spans_its_children_wherever_they_stand()
    {
        var fitter = Group<ChildrenSizeFitter>(10, 10);
        fitter.autoWidth = true;
        // Centred on their positions, the first child covers -25 to 25 and the second 90 to 110, a
        // span of 135. The one at 900 is ignored by layout and must not widen it.
        foreach (var (x, width) in new[] { (0, 50), (100, 20), (900, 20) })
        {
            var child = GameObject.NewElement("child", fitter.Transform);
            child.Rect!.AnchoredPosition = new(x, 0);
            child.AddComponent<LayoutElement>().PreferredWidth = width;
            child.GetComponent<LayoutElement>()!.IgnoreLayout = x == 900;
        }
        // The background stretches with the fitter and is 24 larger. Were it counted as content,
        // the fitter would grow with each pass.
        var background = GameObject.NewElement("background", fitter.Transform).Rect!;
        (background.AnchorMin, background.AnchorMax, background.SizeDelta) = (Vector2.Zero, Vector2.One, new(24, 24));
        Pass(0.1f);
        Assert.Equal((new(135, 10), new(159, 34)), (fitter.GameObject.Rect!.Size, background.Size));
    }

    [Theory]
    [InlineData(false, false)]
    [InlineData(false, true)]
    [InlineData(true, false)]
    [InlineData(true, true)]
    public void A_fitter_follows_the_texts_inside_it(bool wraps, bool fits)
    {
        var fitter = Group<ChildrenSizeFitter>(10, 10);
        fitter.autoWidth = true;
        var label = GameObject.NewElement("label", fitter.Transform).AddComponent<Text>();
        if (wraps)
            label.GameObject.AddComponent<TextWrapLayoutElement>().maxWidth = 100;
        if (fits)
            label.GameObject.AddComponent<ContentSizeFitter>().HorizontalFit = FitMode.PreferredSize;
        // The lengths go up and down, so the fitter must shrink as well as grow. A character is 20
        // wide: eight make 160, or 100 when wrapped; the 1000 is beyond these texts and stands for
        // no limit.
        foreach (string text in new[] { "一二", "一二三四五六七八", "一二三", "一" })
        {
            label.text = text;
            Pass(0.1f);
            Assert.Equal(Math.Min(text.Length * 20, wraps ? 100 : 1000), fitter.GameObject.Rect!.Size.X, 0.5f);
        }
    }
}
