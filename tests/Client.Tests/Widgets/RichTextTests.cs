/*
 * Checks labels whose text holds links, inline pictures, emoji and colour tags. The constructor
 * sets up sprite atlases and starts the asset system; a case then builds a label, sets its text
 * and lets frames pass, after which the layout, the child images and the triangles can be compared
 * with the markup. Clicks are aimed at the boxes of glyphs, so tags must not shift the link areas.
 * The last case compares the link parser with a regular expression on random text.
 */
using System.Numerics;
using System.Text.RegularExpressions;
using Engine;
using kq.res;
using uiext;
using Xunit;

public sealed class RichTextTests : ElementTest
{
    /// <summary>
    /// The atlases have to be registered before StartAssets. The emoji names include a run from e1
    /// to e3, two numbers far from it and one name without a number, for the different ways of
    /// playing.
    /// </summary>
    public RichTextTests()
    {
        AssetLoader2.debugRes = true;
        new BundleFolder("ui", loose: true)
            .Add("atlasnew/icons.vaskel", [], m => m.AddSprites("gold", "jade"))
            .Add("atlasnew/tongyong.vaskel", [], m => m.AddSprites("heidi"))
            .Add("atlasnew/emoji.vaskel", [], m => m.AddSprites("e1", "e2", "e3", "e64", "e65", "still"))
            .Finish();
        new BundleFolder("res", loose: true).Finish();
        StartAssets();
    }

    [Fact]
    public void Links_and_icons_sit_on_their_words_behind_tags_line_breaks_and_each_other()
    {
        var label = Label(
            "<b>a b</b>\r\n<quad img=icons.gold size=30 /> <color=red>x<a href=item_1>Sword</a></color> <quad img=icons.jade size=18 />!"
        );
        Do("it.onHrefClick:AddListener(function(name) clicked = (clicked or '') .. name end)");
        var glyphs = label.Layout.Glyphs; // a, blank, b, line break, gold, blank, x, S w o r d, blank, jade, !
        // Tags give no glyphs and a picture gives one. Glyphs 7 and 11 are the first and last
        // letter of the link, 6 and 12 their neighbours outside it, so two of the four clicks
        // count.
        foreach (int i in (int[])[6, 7, 11, 12])
            Click(glyphs[i].Box.Center);
        Assert.Equal("item_1item_1", Do("return clicked"));

        foreach (var (icon, box) in new[] { (label.GetImage(0)!, glyphs[4].Box), (label.GetImage(1)!, glyphs[13].Box) })
        {
            // The icon is as high as its glyph box is wide and 8/9 of that in width: a box 27 wide
            // would hold an icon of 24 by 27.
            AssertNear(new Vector2(8, 9) / 9 * box.Width, icon.Rect.Size);
            AssertNear(new(box.Center.X, box.Y + box.Width / 2), icon.Transform.LocalPosition.AsVector2());
        }
        Assert.Equal("gold jade nil", Do("return it:GetImage(0).Sprite.Name, it:GetImage(1).Sprite.Name, it:GetImage(2)"));
    }

    /// <summary>
    /// Six characters of 20 do not fit into 70, so they break into two lines of three, each 60 wide
    /// from the left edge at -35.
    /// </summary>
    [Fact]
    public void A_wrapped_link_is_underlined_on_both_lines()
    {
        var label = Label("<a href=x>一二三四五六</a>", "70x100");
        int plain = TrianglesOf(label).Count;
        Do("it.hasUnderLine = true");
        var lines = TrianglesOf(label)
            .Skip(plain)
            .Chunk(6)
            .Select(quad => quad[0].Position.X + " " + (quad[2].Position.X - quad[0].Position.X));
        Assert.Equal(["-35 60", "-35 60"], lines);
    }

    [Fact]
    public void A_link_of_a_notice_is_announced_and_only_web_pages_are_opened()
    {
        var heard = Listen("gonggaoURL");
        var label = Element<LinkButton>("<LinkButton/>", "70x100");
        label.text = "一<a href=http://127.0.0.1/a>二三四</a>五<a href=b c>六</a>";
        Frames();
        // Glyphs 1 to 3 of these five belong to the link, hence three announcements. The second
        // tag has a blank in its address, is no link, and stays in the output as text.
        foreach (var glyph in label.Layout.Glyphs.Take(5))
            Click(glyph.Box.Center);
        Assert.Equal(string.Join(", ", Enumerable.Repeat("gonggaoURL http://127.0.0.1/a", 3)), heard());
        Assert.EndsWith("<a href=b c>六</a>", label.GetOutputText());

        string[] addresses = ["http://127.0.0.1/a", "HTTPS://127.0.0.1", "file:///etc/passwd", "/etc/passwd", "item_1", ""];
        Assert.Equal([true, true, false, false, false, false], addresses.Select(LuaUtil.IsWebAddress));
    }

    /// <summary>
    /// Complete links take no typing time, but stray tags are typed letter by letter: 3 words, 4
    /// characters of the stray end and 10 of the unfinished start make 17, one per step of 0.1
    /// seconds.
    /// </summary>
    [Fact]
    public void A_link_is_typed_like_other_words()
    {
        var label = Element<LinkButton>("<LinkButton/>", "400x100");
        TweenUtil.DoText(label, "一<a href=n><b>二</b>三</a></a><a href=m>", 1.7f);
        var seen = new List<string>();
        for (int i = 0; i < 17; i++)
        {
            World.Step(0.1f);
            seen.Add(label.GetOutputText());
        }
        Assert.Equal(["一", "一<b>二</b>", "一<b>二</b>三", "一<b>二</b>三<", "一<b>二</b>三</"], seen.Take(5));
        Assert.Equal("一<b>二</b>三</a><a href=m>", seen[^1]);
    }

    [Fact]
    public void Images_are_used_again_by_position_also_when_texts_change_within_a_frame()
    {
        var label = Label("<quad img=icons.gold /><quad img=icons.gold />");
        var first = label.GetImage(0);
        // The text changes twice before a frame passes. The first image object must survive both
        // changes and take up the sprite of the last one.
        label.text = "<quad img=jade />";
        Assert.Null(first!.Sprite); // there is no default atlas yet
        Do("TextWithIcon.DefaultSpriteCat = 'icons' it.text = '<quad img=jade /><quad img=icons.gold.big />'");
        Frames(2);
        Assert.Equal(
            (first, "jade", "gold", 2),
            (label.GetImage(0), first.Sprite!.Name, label.GetImage(1)!.Sprite!.Name, label.Transform.ChildCount)
        );
        Assert.Equal("true 4 4.5", Do("return it.textType == TextWithIcon.TEXT_TYPE_BIGICON, it.preferredWidth, it.preferredHeight"));

        // Without pictures the type falls back to 0 and the images are removed. The width of 20 is
        // that of the one character, so the address does not count.
        label.text = "<a href=long_name>一</a>";
        Assert.Equal((0, 0, 20f), (label.textType, label.Transform.ChildCount, label.preferredWidth));
    }

    /// <summary>
    /// The named picture shows first and the animation goes on from there, while a name without a
    /// number stays as it is. A number that has no picture shows the substitute heidi first.
    /// </summary>
    [Theory]
    [InlineData("e3", "e3 e2 e3 e1 e2")]
    [InlineData("still", "still still still still still")]
    [InlineData("e2000000000", "heidi e2 e3 e64 e1")]
    public void An_emoji_plays_its_frames(string name, string frames)
    {
        if (frames.StartsWith("heidi"))
            ExpectError("pictures that are not there");
        var label = Label("<quad img=emoji.e1 />");
        label.text = $"<quad img=emoji.{name} />";
        var seen = new List<string>();
        // The sprite is read before the 17 frames pass, so the first entry is what shows right
        // after the text was set.
        for (int i = 0; i < 5; i++, Frames(17))
            seen.Add(label.GetImage(0)!.Sprite!.Name);
        Assert.Equal(frames, string.Join(' ', seen));

        // Once the text holds a plain icon, the old animation must not overwrite its sprite.
        label.text = "<quad img=icons.gold />";
        Frames(40);
        Assert.Equal("gold", label.GetImage(0)!.Sprite!.Name);
    }

    /// <summary>
    /// Characters are 20 wide: three give 60, while twelve would need 240 and are held at the limit
    /// of 200, which breaks them into two lines.
    /// </summary>
    [Theory]
    [InlineData("<a href=item_1>一二三</a>", 60, 1)]
    [InlineData("一二三四五<a href=item_1>六七八九十一二</a>", 200, 2)]
    public void A_label_is_as_wide_as_its_words_up_to_the_limit(string text, float width, int lines)
    {
        var label = Element<TextWithIcon>(
            """<TextWithIcon/><TextWrapLayoutElement maxWidth="200"/><ContentSizeFitter horizontalFit="PreferredSize" verticalFit="PreferredSize"/>"""
        );
        label.text = text;
        Frames();
        Assert.Equal(lines, label.Layout.LineCount);
        AssertNear(new(width, label.Layout.Size.Y), label.Rect.Size);
    }

    /// <summary>
    /// The opacity is scaled to 255 and cut to a whole number: 0.5 gives 127, which is 7f, and 0.02
    /// gives 5, written with its leading zero.
    /// </summary>
    [Theory]
    [InlineData(0.5f, "7f")]
    [InlineData(0.02f, "05")]
    [InlineData(1, "ff")]
    public void Colour_tags_follow_the_opacity_of_their_label(float alpha, string digits)
    {
        var label = Element<TextWithIcon>("<TextWithIcon/><RichTextAlphaUpdater/>");
        label.text = "<a href=a><COLOR=#FF000080>一</color></a><color=#00FF00></color>";
        label.Color = label.Color.WithAlpha(alpha);
        // Just the last two digits of an eight-digit colour change. The six-digit tag and the
        // spelling of the tags stay as they were.
        Assert.Equal($"<a href=a><COLOR=#FF0000{digits}>一</color></a><color=#00FF00></color>", label.text);
        Assert.Equal(Convert.ToInt32(digits, 16) / 255f, TrianglesOf(label)[0].Color.A, 0.001f);
    }

    /// <summary>
    /// The key after a removal is 3 and not the freed 1, as a listener is still there. When the
    /// last has gone, counting starts at 1 again.
    /// </summary>
    [Fact]
    public void Keys_of_font_listeners_begin_anew_when_the_last_one_has_left()
    {
        var fonts = FontUpdate.instance;
        string called = "";
        uint first = fonts.AddFontRebuilt(_ => called += "a");
        uint second = fonts.AddFontRebuilt(_ => called += "b");
        fonts.RemoveFontRebuilt(first);
        // Removes another listener while the listeners are being called. The second has had its
        // turn by then, so "b" is noted once.
        uint third = fonts.AddFontRebuilt(_ => fonts.RemoveFontRebuilt(second));
        fonts.rebuildFont(Font.Default);
        fonts.RemoveFontRebuilt(third);
        Assert.Equal(("b", 1u, 2u, 3u, 1u), (called, first, second, third, fonts.AddFontRebuilt(_ => { })));
    }

    /// <summary>
    /// The pattern is the plain definition of a link: an address without blanks, then the shortest
    /// text up to the end tag, across line breaks too. The seed is fixed, so a failing text can be
    /// met again.
    /// </summary>
    [Fact]
    public void Random_markup_never_fails_and_its_links_are_those_of_the_pattern()
    {
        ExpectError("pictures that are not there");
        // Broken tags, half a surrogate pair and a number too large for an int are mixed in with
        // valid markup.
        string[] pieces =
        [
            .. "<a href=|<a href=n>|</a>|<quad |<quad img=icons.gold />|<quad img=emoji.e3 size=40 />|img=|emoji.|icons.|e99999999999".Split(
                '|'
            ),
            .. "/>|>|<| |\n|\r|.|<color=#ff000080>|</color>|<b>|<size=9>|字|a|\ud83d|😀|\uFE0F".Split('|'),
        ];
        var pattern = new Regex(@"<a href=([^>\n\s]+)>(.*?)(</a>)", RegexOptions.Singleline);
        var label = Element<TextWithIcon>("""<TextWithIcon hasUnderLine="true"/><RichTextAlphaUpdater/>""");
        var markup = new LinkMarkup();
        var random = new Random(7);
        for (int i = 0; i < 10_000; i++)
        {
            string text = string.Concat(random.GetItems(pieces, random.Next(16)));
            // Read has to return the text with links reduced to their words, as the replacement
            // does, and leave the links in the order of the text.
            Assert.Equal(pattern.Replace(text, "$2"), markup.Read(text));
            Assert.Equal(pattern.Matches(text).Select(m => m.Groups[1].Value), markup.Links.Select(link => link.name));
            label.VerticalOverflow = (VerticalOverflow)random.Next(2);
            label.RichText = random.Next(8) > 0;
            label.text = text;
            // In about a third of the rounds the text is replaced before it was laid out, which
            // must not fail either.
            if (random.Next(3) > 0)
                Frames();
        }
    }

    /// <summary>
    /// Lets frames pass after setting the text, so that layout and images are there when it
    /// returns.
    /// </summary>
    TextWithIcon Label(string text, string size = "400x100")
    {
        var label = Element<TextWithIcon>("<TextWithIcon/>", size);
        label.text = text;
        Frames();
        return label;
    }
}
