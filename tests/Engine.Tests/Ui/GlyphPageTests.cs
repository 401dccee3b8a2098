/*
 * Draws labels until the glyph atlas is crowded or full, and checks when a long notice comes out
 * whole. The tests put labels on one canvas, let frames pass so that the pages count as used, and
 * then count the glyphs a label has produced. Frames must be drawn before each count, since glyphs
 * appear only in drawing.
 */
namespace Engine.Tests;

/// <summary>A glyph page counts as used only while it is drawn with, so these tests draw.</summary>
public class GlyphPageTests : PictureTest
{
    const int FirstIdeograph = 0x4E00;
    const int NoticeLength = 600;

    /// <summary>The number of glyph pages in use that makes the atlas crowded: the remaining pages are kept for short texts.</summary>
    const int ManyPages = 50;

    readonly Canvas canvas;

    public GlyphPageTests()
    {
        canvas = GameObject.NewElement("canvas").AddComponent<Canvas>();
        canvas.ReferenceHeight = Height; // a unit is a pixel
    }

    [Fact]
    public void A_notice_shows_whole_when_a_long_session_has_left_a_glyph_in_use_on_every_page()
    {
        GlyphAtlas.UsualPages = ManyPages;
        var oneOfEachPage = new Dictionary<int, char>();
        // The page is the key, so a further character on a known page replaces the earlier one.
        // The title thus gets exactly 50 glyphs, one to a page.
        for (int character = FirstIdeograph; oneOfEachPage.Count < ManyPages; character++)
            oneOfEachPage[Font.Default.GetGlyph(character, Font.QuantizeSize(160), 0, 0).Page] = (char)character;
        var title = Label(160, string.Concat(oneOfEachPage.Values));
        DrawFrames(2);
        Assert.True(GlyphAtlas.IsCrowded);

        var notice = Label(24, Ideographs(0, NoticeLength));
        DrawFrames(3);
        Assert.Equal((NoticeLength, ManyPages), (GlyphsOf(notice), GlyphsOf(title)));
    }

    [Fact]
    public void Glyphs_that_found_no_room_arrive_when_the_huge_texts_have_gone()
    {
        ExpectError("more glyph pages");
        var huge = Enumerable.Range(0, 8).Select(i => Label(160, Ideographs(i * 300, 300))).ToList();
        DrawFrames(40);
        // Taken once the huge texts have settled: the notice must then get no glyph and leave the
        // generation as it is.
        int generation = GlyphAtlas.Generation;
        var notice = Label(24, Ideographs(0, NoticeLength));
        DrawFrames(5);
        Assert.Equal((0, generation), (GlyphsOf(notice), GlyphAtlas.Generation));

        huge.ForEach(label => EngineObject.Destroy(label.GameObject));
        DrawFrames(5);
        Assert.Equal(NoticeLength, GlyphsOf(notice));
    }

    static string Ideographs(int first, int count) => string.Concat(Enumerable.Range(FirstIdeograph + first, count).Select(c => (char)c));

    /// <summary>
    /// A glyph is a quad of four corners.
    /// </summary>
    static int GlyphsOf(Text label) => label.Corners.Length / 4;

    static void DrawFrames(int count)
    {
        for (int i = 0; i < count; i++)
            Draw();
    }

    Text Label(int size, string text)
    {
        var label = GameObject.NewElement("label", canvas.Transform).AddComponent<Text>();
        label.Rect.SizeDelta = new(600, 400);
        label.FontSize = size;
        label.text = text;
        return label;
    }
}
