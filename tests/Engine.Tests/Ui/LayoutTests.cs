/*
 * Checks the places and sizes that layout groups, fitters and layout elements give to a tree of
 * rectangles. The tests build a tree with Element and Sized, run the layout at once with
 * LayoutRebuilder.ForceRebuildImmediate or as part of World.Step, and then compare edges and
 * sizes. Columns turns a row into a short string for this. RandomPanel grows and alters whole
 * trees from a seed, so that one layout can be compared with a second, complete one of the same
 * tree.
 */
namespace Engine.Tests;

public class LayoutTests : WorldTest
{
    static RectTransform Element(Transform? parent, float width, float height, string name = "element")
    {
        var rect = GameObject.NewElement(name, parent).Rect!;
        rect.SizeDelta = new(width, height);
        return rect;
    }

    /// <summary>
    /// A negative value counts as no answer, so by default the element says nothing about flexible
    /// width.
    /// </summary>
    static LayoutElement Sized(Transform parent, float min, float preferred, float flexible = -1)
    {
        var e = Element(parent, 10, 10).GameObject.AddComponent<LayoutElement>();
        e.MinWidth = min;
        e.PreferredWidth = preferred;
        e.FlexibleWidth = flexible;
        e.PreferredHeight = 20;
        return e;
    }

    /// <summary>Returns the left edge and width of each child, counted from the left of the group.</summary>
    static string Columns(RectTransform group) =>
        string.Join(
            " ",
            Enumerable
                .Range(0, group.ChildCount)
                .Select(i =>
                {
                    // LocalPosition is where the pivot lies and Rect.X is the left edge seen from
                    // it. In a group 170 wide with its pivot in the middle, a child 50 wide at -55
                    // starts at -55 - 25 + 85 = 5.
                    var child = (RectTransform)group.GetChild(i);
                    return $"{child.LocalPosition.X + child.Rect.X - group.Rect.X:0.#}+{child.Size.X:0.#}";
                })
        );

    /// <summary>
    /// Padding and spacing take 20 of the width. Of 125 units 105 remain, half way from the minimum
    /// sum 60 to the preferred sum 150, so the children get 35 and 70. Of 270 units 250 remain, 100
    /// more than preferred: the flexible child takes them all, or each child takes 50 when
    /// expansion is forced.
    /// </summary>
    [Theory]
    // width of the group, force expand -> children with minimum 20/40, preferred 50/100 and flexible 0/1
    [InlineData(170, false, "5+50 60+100")] // exactly what they prefer
    [InlineData(125, false, "5+35 45+70")] // half way between minimum and preferred
    [InlineData(50, false, "5+20 30+40")] // never below the minimum
    [InlineData(270, false, "5+50 60+200")] // the flexible one takes the rest
    [InlineData(270, true, "5+100 110+150")] // forced: all children share the rest
    public void A_row_shares_its_width(float width, bool expand, string expected)
    {
        var rect = Element(null, width, 50);
        var row = rect.GameObject.AddComponent<HorizontalLayoutGroup>();
        row.Padding = new(5, 10, 0, 0);
        row.Spacing = 5;
        row.ChildForceExpandWidth = expand;
        Sized(rect, 20, 50);
        Sized(rect, 40, 100, 1);
        LayoutRebuilder.ForceRebuildImmediate(rect);
        Assert.Equal(expected, Columns(rect));
    }

    [Theory]
    [InlineData(TextAlignment.UpperLeft, "0+50 50+50")]
    [InlineData(TextAlignment.MiddleCenter, "50+50 100+50")]
    [InlineData(TextAlignment.LowerRight, "100+50 150+50")]
    public void Free_space_follows_the_alignment(TextAlignment alignment, string expected)
    {
        var rect = Element(null, 200, 50);
        var row = rect.GameObject.AddComponent<HorizontalLayoutGroup>();
        row.ChildAlignment = alignment;
        row.ChildForceExpandWidth = false;
        // Two children of 50 leave 100 of the 200 units free: all of it lies to the right, half on
        // each side, or all to the left.
        Sized(rect, 50, 50);
        Sized(rect, 50, 50);
        LayoutRebuilder.ForceRebuildImmediate(rect);
        Assert.Equal(expected, Columns(rect));
    }

    /// <summary>
    /// A step is 30 across and 20 down, cell plus spacing. Three columns need 85 of the 95 units,
    /// so the flexible grid breaks after three; the fixed ones keep to two columns or two rows. The
    /// last case starts at the lower right and fills each column upwards before it moves left.
    /// </summary>
    [Theory]
    [InlineData(GridConstraint.Flexible, GridCorner.UpperLeft, RectAxis.Horizontal, "0,0 30,0 60,0 0,-20 30,-20")]
    [InlineData(GridConstraint.FixedColumnCount, GridCorner.UpperLeft, RectAxis.Horizontal, "0,0 30,0 0,-20 30,-20 0,-40")]
    [InlineData(GridConstraint.FixedRowCount, GridCorner.LowerRight, RectAxis.Vertical, "60,-20 60,0 30,-20 30,0 0,-20")]
    public void A_grid_fills_line_by_line(GridConstraint constraint, GridCorner corner, RectAxis axis, string expected)
    {
        var rect = Element(null, 95, 100);
        // With the pivots of the grid and its children at the upper left, LocalPosition is
        // directly the corner of the cell, counted from the corner of the grid.
        rect.Pivot = new(0, 1);
        var grid = rect.GameObject.AddComponent<GridLayoutGroup>();
        grid.CellSize = new(25, 12);
        grid.Spacing = new(5, 8);
        grid.Constraint = constraint;
        grid.StartCorner = corner;
        grid.StartAxis = axis;
        for (int i = 0; i < 5; i++)
            Element(rect, 1, 1).Pivot = new(0, 1);
        LayoutRebuilder.ForceRebuildImmediate(rect);
        Assert.Equal(
            expected,
            string.Join(" ", Enumerable.Range(0, 5).Select(i => rect.GetChild(i).LocalPosition).Select(p => $"{p.X:0},{p.Y:0}"))
        );
    }

    [Fact]
    public void A_text_that_grows_pushes_its_neighbours_before_the_next_drawing()
    {
        var list = Element(null, 200, 10);
        list.GameObject.AddComponent<VerticalLayoutGroup>().ChildForceExpandHeight = false;
        list.GameObject.AddComponent<ContentSizeFitter>().VerticalFit = FitMode.PreferredSize;
        var text = Element(list, 10, 10).GameObject.AddComponent<Text>();
        text.text = "一行";
        var below = Sized(list, 10, 10).Transform;
        World.Step(0.1f);
        float height = list.Size.Y;
        float place = below.Position.Y;
        text.text = "一行\n两行";
        // Setting the text alone moves nothing; the new size comes with the next step.
        Assert.Equal(height, list.Size.Y);
        World.Step(0.1f);
        float line = list.Size.Y - height;
        Assert.InRange(line, 20, 30);
        // the list grows around its middle
        Assert.Equal(place - line / 2, below.Position.Y, 0.01f);
    }

    [Fact]
    public void A_child_is_left_out_only_when_all_its_components_say_so()
    {
        var rect = Element(null, 100, 50);
        rect.GameObject.AddComponent<HorizontalLayoutGroup>();
        // Two components with different answers keep this child in the row. The next child is
        // ignored by its only layout element and the third is inactive, so the first and the last
        // share the 100 units.
        var both = Sized(rect, 10, 10);
        both.IgnoreLayout = true;
        both.GameObject.AddComponent<LayoutElement>();
        Sized(rect, 10, 10).IgnoreLayout = true;
        Sized(rect, 10, 10).GameObject.SetActive(false);
        Sized(rect, 10, 10);
        LayoutRebuilder.ForceRebuildImmediate(rect);
        // Columns lists the left-out children as well, so just the two ends of the string are
        // compared.
        Assert.StartsWith("0+50", Columns(rect));
        Assert.EndsWith("50+50", Columns(rect));
    }

    [Fact]
    public void The_enabled_answer_of_highest_priority_counts()
    {
        var rect = Element(null, 10, 10);
        // Priority 3 is disabled and 2 has no answer, so priority 1 decides, and the larger of its
        // two widths wins: 60. The 90 of priority 0 is not asked for.
        foreach (var (priority, width) in ((int, float)[])[(1, 50), (2, -1), (0, 90), (1, 60), (3, 20)])
        {
            var e = rect.GameObject.AddComponent<LayoutElement>();
            e.LayoutPriority = priority;
            e.PreferredWidth = width;
            e.Enabled = priority != 3;
        }
        Assert.Equal(60, LayoutUtility.Preferred(rect, RectAxis.Horizontal));
        // The preferred width is never less than the minimum, so a minimum of 70 lifts the 60.
        rect.GameObject.GetComponents<LayoutElement>()[0].MinWidth = 70;
        Assert.Equal(70, LayoutUtility.Preferred(rect, RectAxis.Horizontal));
    }

    /// <summary>
    /// Calls its listener after the group has placed its children, which is while the layout is
    /// still running.
    /// </summary>
    sealed class Reporting : VerticalLayoutGroup
    {
        public Action? Done;

        public override void SetLayoutVertical()
        {
            base.SetLayoutVertical();
            Done?.Invoke();
        }
    }

    [Fact]
    public void A_group_that_fills_itself_when_laid_out_settles_in_the_same_frame()
    {
        ExpectError("a listener's own fault");
        var rect = Element(null, 100, 100);
        var group = rect.GameObject.AddComponent<Reporting>();
        int passes = 0;
        // The first pass adds a child when the group is already done, so a second pass is needed
        // to size it. Both must happen within the one step, and the second must not ask for a
        // third.
        group.Done = () =>
        {
            if (passes++ == 0)
                Sized(rect, 10, 10);
        };
        World.Step(0.1f);
        Assert.Equal(2, passes);
        Assert.Equal(100, ((RectTransform)rect.GetChild(0)).Size.X);
        // The exception must come out of neither the immediate rebuild nor the step; it is only
        // reported as the expected error.
        group.Done = () => throw new InvalidOperationException("a listener's own fault");
        LayoutRebuilder.ForceRebuildImmediate(rect);
        World.Step(0.1f);
        Assert.Equal(2, passes);
    }

    /// <summary>
    /// The fitter makes the rectangle as wide as the text, whatever width it starts with.
    /// </summary>
    static Text Fitted(Transform parent, string content)
    {
        var text = Element(parent, 10, 30).GameObject.AddComponent<Text>();
        text.text = content;
        text.GameObject.AddComponent<ContentSizeFitter>().HorizontalFit = FitMode.PreferredSize;
        return text;
    }

    /// <summary>
    /// A group that only places its children: it neither sets their sizes nor stretches them.
    /// </summary>
    static T Following<T>(Transform? parent)
        where T : HorizontalOrVerticalLayoutGroup, new()
    {
        var group = Element(parent, 300, 30).GameObject.AddComponent<T>();
        (group.ChildControlWidth, group.ChildControlHeight) = (false, false);
        (group.ChildForceExpandWidth, group.ChildForceExpandHeight) = (false, false);
        return group;
    }

    /// <summary>
    /// Adds a local offset to a world position, which is right only while no parent is scaled or
    /// turned.
    /// </summary>
    static float Left(RectTransform rect) => rect.Position.X + rect.Rect.X;

    static float Right(RectTransform rect) => rect.Position.X + rect.Rect.XMax;

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_badge_keeps_behind_a_name_that_grows(bool atOnce)
    {
        // plate upon plate around the name, in a row that leaves all sizes to its children
        var row = Following<HorizontalLayoutGroup>(null);
        var plate = row;
        // A new width of the name has to climb through twelve fitted plates before the outer row
        // can place the badge, all in one layout.
        for (int i = 0; i < 12; i++)
        {
            plate = Following<HorizontalLayoutGroup>(plate.Transform);
            plate.GameObject.AddComponent<ContentSizeFitter>().HorizontalFit = FitMode.PreferredSize;
        }
        var name = Fitted(plate.Transform, "关羽");
        var badge = Element(row.Transform, 20, 20);
        World.Step(0.1f);
        float shortName = Left(badge);
        // The second name is shorter than the first, so shrinking is covered too. The last has
        // eight characters against two at the start, hence the 50 units at the end.
        foreach (string longer in (string[])["诸葛亮孔明", "关羽", "西凉太守马超孟起"])
        {
            name.text = longer;
            if (atOnce)
                LayoutRebuilder.ForceRebuildImmediate((RectTransform)row.Transform);
            else
                World.Step(0.1f);
            Assert.Equal(name.PreferredWidth, name.Rect.Size.X);
            Assert.Equal(Right(name.Rect), Left(badge), 0.01f);
        }
        Assert.True(Left(badge) > shortName + 50);
    }

    /// <summary>
    /// Sits beside a group and reports each horizontal measuring of that object, so needless
    /// layouts can be seen.
    /// </summary>
    sealed class PassCounter : LayoutElement
    {
        public Action? Count;

        public override void CalculateInputHorizontal() => Count?.Invoke();
    }

    /// <summary>A tree of rows, columns and grids, some fitted to their content, with texts, pictures and plain rectangles as leaves.</summary>
    sealed class RandomPanel
    {
        /// <summary>
        /// One generator serves both the building and the later changes, so a seed repeats a whole
        /// run. An added or reordered draw changes every tree that follows from it.
        /// </summary>
        readonly Random random;
        readonly List<RectTransform> all = [];

        public RandomPanel(int seed)
        {
            random = new(seed);
            Root = Element(null, 400, 300, "root");
            Fill(Root, 0);
        }

        public RectTransform Root { get; }

        /// <summary>How often a group was measured.</summary>
        public int Passes { get; private set; }

        /// <summary>
        /// Draws anew at each reading, so two readings in one statement may differ.
        /// </summary>
        bool Maybe => random.Next(2) == 0;

        FitMode SomeFit => Maybe ? FitMode.PreferredSize : FitMode.Unconstrained;

        /// <summary>
        /// The root is always a group, since depth 0 never takes the content branch. Below it one
        /// in three becomes a leaf, and at depth 4 all do, which ends the recursion. A group gets
        /// one to three children.
        /// </summary>
        void Fill(RectTransform rect, int depth)
        {
            all.Add(rect);
            if (random.Next(3) == 0)
            {
                var fitter = rect.GameObject.AddComponent<ContentSizeFitter>();
                (fitter.HorizontalFit, fitter.VerticalFit) = (SomeFit, SomeFit);
            }
            if (depth == 4 || (depth > 0 && random.Next(3) == 0))
            {
                AddContent(rect);
                return;
            }
            AddGroup(rect);
            for (int i = random.Next(1, 4); i > 0; i--)
                Fill(Element(rect, random.Next(10, 100), random.Next(10, 50)), depth + 1);
        }

        /// <summary>
        /// Half of the leaves get a text, a quarter an image, an eighth a ratio fitter, and the
        /// last eighth stays a plain rectangle.
        /// </summary>
        void AddContent(RectTransform rect)
        {
            if (Maybe)
                rect.GameObject.AddComponent<Text>().text = "名字";
            else if (Maybe)
                rect.GameObject.AddComponent<Image>();
            else if (Maybe)
                rect.GameObject.AddComponent<AspectRatioFitter>().Mode = AspectMode.HeightControlsWidth;
        }

        void AddGroup(RectTransform rect)
        {
            rect.GameObject.AddComponent<PassCounter>().Count = () => Passes++;
            if (random.Next(5) == 0)
            {
                rect.GameObject.AddComponent<GridLayoutGroup>().CellSize = new(50, 30);
                return;
            }
            HorizontalOrVerticalLayoutGroup group = Maybe
                ? rect.GameObject.AddComponent<HorizontalLayoutGroup>()
                : rect.GameObject.AddComponent<VerticalLayoutGroup>();
            (group.ChildControlWidth, group.ChildControlHeight) = (Maybe, Maybe);
            (group.ChildForceExpandWidth, group.ChildForceExpandHeight) = (Maybe, Maybe);
            // Draws 0 to 8, one of nine alignments.
            group.ChildAlignment = (TextAlignment)random.Next(9);
        }

        public void Change()
        {
            // Index 0 is the root, which stays as it is. There is always another element, because
            // the root has at least one child.
            var rect = all[random.Next(1, all.Count)];
            switch (random.Next(4))
            {
                // An element without a text falls through to the default and is resized. The new
                // text has 0 to 11 characters, so it may become empty.
                case 0 when rect.GameObject.GetComponent<Text>() is { } text:
                    text.text = new string('字', random.Next(12));
                    break;
                case 1:
                    rect.GameObject.SetActive(!rect.GameObject.ActiveSelf);
                    break;
                case 2:
                    rect.SetAsLastSibling();
                    break;
                default:
                    rect.SizeDelta = new(random.Next(10, 100), random.Next(10, 50));
                    break;
            }
        }

        public void MarkAll()
        {
            foreach (var rect in all)
                LayoutRebuilder.MarkForRebuild(rect);
        }

        /// <summary>
        /// Inactive elements take no part in the layout, so their places are left out of the
        /// comparison.
        /// </summary>
        public string Places() =>
            string.Join("\n", all.Where(r => r.GameObject.ActiveInHierarchy).Select(r => $"{Path(r)} {r.LocalPosition:0.#} {r.Size:0.#}"));

        /// <summary>
        /// Sibling indexes tell apart elements that share one name: the second child of the first
        /// child of the root is "/0/1".
        /// </summary>
        static string Path(Transform t) => t.Parent is { } parent ? $"{Path(parent)}/{t.SiblingIndex}" : "";
    }

    [Fact]
    public void Whatever_changes_in_a_panel_is_laid_out_for_good_in_the_same_frame()
    {
        for (int seed = 0; seed < 200; seed++)
        {
            var panel = new RandomPanel(seed);
            for (int step = 0; step < 20; step++)
            {
                panel.Change();
                // Both ways to lay out take turns, and each must leave nothing for later.
                if (step % 2 == 0)
                    World.Step(0.1f);
                else
                    LayoutRebuilder.ForceRebuildImmediate(panel.Root);
                string places = panel.Places();
                // Marking everything forces a complete layout. If a place moves now, the layout
                // before it had stopped too early.
                panel.MarkAll();
                World.Step(0.1f);
                Assert.Equal($"seed {seed}, step {step}\n{places}", $"seed {seed}, step {step}\n{panel.Places()}");
                // With nothing changed, a further step must not measure a single group.
                int passes = panel.Passes;
                World.Step(0.1f);
                Assert.True(passes == panel.Passes, $"seed {seed}, step {step}: laid out again without a change");
            }
            EngineObject.DestroyImmediate(panel.Root.GameObject);
        }
    }
}
