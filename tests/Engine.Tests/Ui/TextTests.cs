/*
 * Checks how marked-up text becomes styled characters, broken lines, boxes and mesh corners, and
 * how the glyph atlas makes room. Read runs the parser alone and spells out its result. Label
 * makes a label and rebuilds it at once, so a test can look at Layout or Corners without stepping
 * the world. The base class resets the world around a test and fails it on an undeclared error.
 * Font.Default and GlyphAtlas are static, so their state is shared beyond a single label.
 */
namespace Engine.Tests;

public class TextTests : WorldTest
{
    static Text Label(string text, float width = 400, float height = 200)
    {
        var label = GameObject.NewElement("label").AddComponent<Text>();
        label.Rect.SizeDelta = new(width, height);
        label.text = text;
        label.Rebuild();
        return label;
    }

    /// <summary>Returns each character of a rich text with its style, "?" for boxes.</summary>
    static string Read(string text)
    {
        // The base size is 20, so Read prints a size only where a tag changed it.
        var reader = new RichText(text, true, new(20));
        var result = new System.Text.StringBuilder();
        while (reader.MoveNext())
        {
            var c = reader.Current;
            var style = reader.Current.Style;
            result.Append(c.Codepoint == 0 ? "?" : char.ConvertFromUtf32(c.Codepoint));
            if ((style.Face & GlyphStyle.Bold) != 0)
                result.Append('*');
            if ((style.Face & GlyphStyle.Italic) != 0)
                result.Append('/');
            if (style.Size != 20)
                result.Append($"{style.Size:0}");
            if (style.Tag == TagColor.None)
                continue;
            // The tag color is laid over black at half alpha. Six hex digits keep that alpha,
            // printed as 128 (0.5 * 255, rounded), while eight digits bring their own, so 00ff00ff
            // prints 255.
            var color = style.Over(new(0, 0, 0, 0.5f)).ToVector() * 255;
            result.Append($"({color.X:0},{color.Y:0},{color.Z:0},{color.W:0})");
        }
        return result.ToString();
    }

    /// <summary>
    /// Marks follow their character: * for bold, / for italic, then the size, then the color. A
    /// size of 9999 is held to 300. In the row with a wrong closing tag, &lt;/i&gt; does not match
    /// the open &lt;b&gt;, so it prints as bold text, and &lt;/b&gt; still closes before the last
    /// character.
    /// </summary>
    [Theory]
    [InlineData("a<b>b<i>c</i></b>d", "ab*c*/d")]
    [InlineData("<color=#FF0000>r</color><color=#00ff00ff>g</color>", "r(255,0,0,128)g(0,255,0,255)")]
    [InlineData("<color=red>r<color=#0000FF>b</color>r</color>", "r(255,0,0,128)b(0,0,255,128)r(255,0,0,128)")]
    [InlineData("<font color='#ff0000'>r</font>x", "r(255,0,0,128)x")]
    [InlineData("<size=30>A</size><size=9999>B</size>", "A30B300")]
    [InlineData("a<quad img=icons.gold size=24 width=2 />b", "a?24b")]
    // malformed tags are printed as text
    [InlineData("1<2>3</b><color=nix>x</color>", "1<2>3</b><color=nix>x</color>")]
    [InlineData("<b>x</i></b><", "x*<*/*i*>*<")]
    [InlineData("<size=NaN>a<size=-3>b<", "<size=NaN>a<size=-3>b<")]
    public void Tags_style_and_the_rest_prints(string text, string expected) => Assert.Equal(expected, Read(text));

    [Fact]
    public void Hostile_markup_is_bounded()
    {
        // Only so many tags nest, and those beyond print as text. They are bold themselves, so a
        // printed tag reads <*b*>* until the stars are removed.
        Assert.Contains("<b>", Read(string.Concat(Enumerable.Repeat("<b>", 100)) + "x").Replace("*", ""));
        var label = Label("<quad size=1e30 width=1e30/>" + new string('\uD800', 3) + "\u0001<color=" + new string('#', 25_000));
        // The color tag never closes, so it counts as text and its 25,000 # signs have to get
        // glyphs. The huge box, the lone surrogates and the control character before it must not
        // stop the layout.
        Assert.True(label.Layout.Glyphs.Count > 25_000);
    }

    [Fact]
    public void Characters_are_counted_without_tags_and_keep_their_boxes()
    {
        var label = Label("<color=#ff0000>ab</color>\n<b>中</b>文", 100, 100);
        var boxes = label.Layout.Glyphs;
        // Without tags the characters are a, b, the line break, 中 and 文, numbered 0 to 4. The line
        // break belongs to the line that it ends.
        Assert.Equal([0, 1, 2, 3, 4], boxes.Select(b => b.CharacterIndex));
        Assert.Equal([0, 0, 0, 1, 1], boxes.Select(b => b.Line));
        // Boxes are measured from the middle of the rectangle, so a width of 100 begins at -50.
        Assert.Equal(-50, boxes[0].Box.X);
        Assert.Equal(boxes[0].Box.XMax, boxes[1].Box.X, 0.001f);
        Assert.Equal(20, boxes[4].Box.Width, 0.5f);
        Assert.Equal(4, label.Layout.CharacterAt(boxes[4].Box.Center));
        // This point is inside the rectangle, near its lower right corner, but no character is
        // there.
        Assert.Equal(-1, label.Layout.CharacterAt(new(49, -49)));
        // 中 is at index 29 of the source with its tags, and is character 3 without them.
        Assert.Equal(3, label.Layout.CharacterOfSource(label.text.IndexOf('中')));
        List<Rect> stretches = [];
        // The range begins at b on the first line and reaches into the second, which gives one box
        // for each line.
        label.Layout.GetBoxes(1, 4, stretches);
        Assert.Equal(2, stretches.Count);
    }

    /// <summary>
    /// A Chinese character is 20 wide here, so three fit into 70. In the second row the comma would
    /// come fourth, so 关 moves down with it. A word longer than the line is cut, a minus sign stays
    /// with its number, and a final line break opens an empty last line.
    /// </summary>
    [Theory]
    [InlineData("刘备关羽张飞", 70, "刘备关|羽张飞")]
    [InlineData("刘备关，张飞", 70, "刘备|关，张|飞")] // no line begins with a comma
    [InlineData("《刘备》", 30, "《|刘|备|》")] // too narrow for the rule
    [InlineData("one two three", 90, "one two |three")]
    [InlineData("Zhuge孔明", 62, "Zhuge|孔明")]
    [InlineData("incomprehensible", 70, "incomp|rehensi|ble")]
    [InlineData("伤害为-30点", 70, "伤害为|-30点")]
    [InlineData("a\n\nb\n", 70, "a\n|\n|b\n|")]
    public void Lines_break_where_a_reader_expects_it(string text, float width, string expected)
    {
        var layout = Label(text, width).Layout;
        // These texts have no tags, so the bounds of a line can cut the string directly.
        Assert.Equal(expected, string.Join("|", layout.Lines.Select(l => text[l.Start..l.End])));
        // Only visible glyphs have to fit; the space that ends a line may stick out.
        Assert.All(layout.Glyphs.Where(g => g.Visible), g => Assert.InRange(g.Box.XMax, -width / 2, width / 2 + 0.01f));
    }

    [Fact]
    public void Alignment_and_truncation_keep_to_the_rectangle()
    {
        var label = Label("一\n二\n三", 100, 50);
        label.Alignment = TextAlignment.LowerRight;
        label.Rebuild();
        // The rectangle is 100 by 50 around its middle, so the lower right corner is at 50, -25.
        // The last glyph has to touch it even though three lines are too tall for the height.
        Assert.Equal(-25, label.Layout.Glyphs[^1].Box.Y, 0.01f);
        Assert.Equal(50, label.Layout.Glyphs[^1].Box.XMax, 0.01f);
        label.VerticalOverflow = VerticalOverflow.Truncate;
        label.Rebuild();
        // Truncation drops the line that does not fit, while the overflow mode before it kept all
        // three.
        Assert.Equal(2, label.Layout.LineCount);
    }

    [Fact]
    public void A_text_can_be_swapped_for_measuring_without_a_rebuild()
    {
        var label = Label("<a href=x>刘备</a>");
        string text = label.text;
        float marked = label.PreferredWidth;
        int marks = 0;
        // The handler is added after Label has set the text and rebuilt, so it counts only what
        // the two swaps raise.
        label.VerticesDirty += () => marks++;
        label.SetContentSilently("刘备");
        Assert.Equal(40, label.PreferredWidth, 0.5f);
        label.SetContentSilently(text);
        Assert.Equal(marked, label.PreferredWidth);
        Assert.Equal(0, marks);
    }

    [Fact]
    public void A_new_default_font_reaches_the_labels_that_are_there()
    {
        // The error comes from FromBytes near the end, but has to be declared, or the base class
        // fails the test.
        ExpectError("Font 'broken'");
        var canvas = GameObject.NewElement("canvas").AddComponent<Canvas>();
        var label = GameObject.NewElement("label", canvas.Transform).AddComponent<Text>();
        label.GameObject.AddComponent<ContentSizeFitter>().HorizontalFit = FitMode.PreferredSize;
        label.text = "Wide";
        // The fitter sets the width during a step, so the label is measured only after one.
        World.Step(0.1f);
        float width = label.Rect.Size.X;
        var usual = Font.Default;
        Font.Default = new Font(SkiaSharp.SKTypeface.FromFile(Font.SystemFile, 1)); // the monospaced face
        try
        {
            World.Step(0.1f);
            // The other face may be wider or narrower; a change of more than one unit shows that
            // the label was laid out again.
            Assert.True(label.Rect.Size.X > width + 1 || label.Rect.Size.X < width - 1);
        }
        finally
        {
            // The default font is static, so it has to be put back even when the assertion fails.
            Font.Default = usual;
        }
        Assert.Null(Font.FromBytes([1, 2, 3], "broken"));
        Assert.Contains("broken", Assert.Single(Errors));
    }

    [Fact]
    public void Effects_lie_below_the_glyphs_and_streams_keep_quads()
    {
        var label = Label("三国");
        label.GameObject.AddComponent<Outline>().EffectColor = Color.Red;
        label.GameObject.AddComponent<Shadow>().EffectColor = new(0, 0, 1);
        label.GameObject.AddComponent<ThroughStream>();
        label.Rebuild();
        // two glyphs with their rims, all of that once more below as shadow
        Assert.Equal(8 * 4, label.Corners.Length);
        uint blue = DrawVertex.Pack(new(0, 0, 1));
        uint red = DrawVertex.Pack(Color.Red);
        // One corner stands for its quad. The order is the drawing order: four shadow quads, two
        // rims, then the two glyphs in opaque white.
        Assert.Equal([blue, blue, blue, blue, red, red, ~0u, ~0u], label.Corners.ToArray().Chunk(4).Select(q => q[0].Color));
    }

    /// <summary>
    /// Takes the mesh apart into triangles and puts it back. It is added after the effects, so
    /// their quads pass through it too, and the count of four corners a quad shows that they were
    /// joined again.
    /// </summary>
    sealed class ThroughStream : Component, IMeshModifier
    {
        public void ModifyMesh(UiMesh mesh)
        {
            List<UiVertex> stream = [];
            mesh.GetTriangleStream(stream);
            mesh.SetTriangleStream(stream);
        }
    }

    [Fact]
    public void Full_pages_give_way_to_new_glyphs_but_never_those_on_the_screen()
    {
        GlyphAtlas.UsualPages = 2;
        var font = Font.Default;
        // Asks for very large glyphs of consecutive characters, so that a page fills after few of
        // them.
        Glyph At(int i) => font.GetGlyph(0x4E00 + i, 100 * Font.SizeSteps, 0, 0);
        // The atlas is static, so the test compares with the generation found here, not with a
        // fixed number.
        int generation = GlyphAtlas.Generation;
        int n = 0;
        while (GlyphAtlas.Pages.Count < 2)
            At(n++);
        // both pages are in use in this frame, so the atlas has to add a third
        GlyphAtlas.PageInUse(0);
        GlyphAtlas.PageInUse(1);
        while (GlyphAtlas.Pages.Count < 3)
            At(n++);
        // Adding a page leaves the glyphs already placed valid, so the generation stays.
        Assert.Equal(generation, GlyphAtlas.Generation);
        // Frames have to pass before the marks of use lapse. After them only page 1 is marked
        // again, which leaves page 0 free to be emptied.
        for (int i = 0; i < 3; i++)
            GlyphAtlas.NextFrame();
        GlyphAtlas.PageInUse(1);
        while (GlyphAtlas.Generation == generation)
            At(n++);
        Assert.Equal(3, GlyphAtlas.Pages.Count);
        // The glyph that moved the generation landed on page 0, so that page was reused and no
        // fourth was added.
        Assert.Equal(0, At(n - 1).Page);
        Assert.NotEqual(0, At(0).Width);
    }
}
