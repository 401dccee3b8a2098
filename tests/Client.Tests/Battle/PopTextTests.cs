/*
 * Checks the floating texts: the row of glyphs, the stacking, the life of about 1.6 s, the pool
 * and the total of a show battle. The constructor supplies tables, templates and sprites and sets
 * up the player before the battle is started anew. Most tests then call Show, which adds a text
 * and returns the newest one, and read its layout through Glyphs, Offset and Alpha. Texts for a
 * panel are ordered by script and do not go through Show.
 */
using System.Numerics;
using Engine;
using kq.anim;
using kq.config;
using Xunit;

namespace Client.Tests.Battle;

/// <summary>The floating texts and their pool. Every glyph is 4 units wide, and rows have a gap of 2.</summary>
public class PopTextTests : BattleTest
{
    // font rows; only Number has the font type that slants its stack
    const int Number = 1;
    const int Critical = 2;
    /// <summary>
    /// The row of this font contains the sign 'lost', for which the image table has no entry.
    /// </summary>
    const int WithUnknownSign = 3;

    /// <summary>
    /// The recursive query fills in the digits 0 to 9, and one more row adds the sign 'crit'. The
    /// image column holds the names of the sprites that the constructor puts into the atlas, so
    /// Glyphs can tell the text from the sprite names.
    /// </summary>
    const string Tables = """
        create table FightFloatingFontConfig(id int, name text, fontType int, fontSize int, fontSpace int);
        insert into FightFloatingFontConfig values
          (1, '#{1}#', 1, 100, 2), (2, 'crit#{1}', 2, 150, 2), (3, 'crit#lost#{1}', 2, 100, 2), (41, '{1}', 4, 120, 2);
        create table FightFontImageConfig(id int, imageType int, signType int, sign text, image text);
        with recursive digit(n) as (select 0 union all select n + 1 from digit where n < 9)
          insert into FightFontImageConfig select n, 1, n, 'red' || n, n from digit;
        insert into FightFontImageConfig values (10, 0, 0, 'crit', 'c');
        """;

    /// <summary>
    /// The ids tie the img, cont and root of PopTextNew to these objects. The tests read the shift
    /// of the row from cont, and scale and alpha from root.
    /// </summary>
    const string Widget = """
        <PopTextNew img="#img" cont="#cont" root="#root"/>
        <object name="root" id="root" rect="c 0,0 0x0">
          <object name="cont" id="cont" rect="c 0,0 0x0"/>
          <object name="img" id="img" rect="c 0,0 24x40" active="false"><Image/></object>
        </object>
        """;

    const string Anchor = """
        <template>
          <object name="anchor" id="root" rect="c 0,0 0x0">
            <BattleText root="#root" text_pos="#text"/><object name="text_pos" id="text" rect="c 0,0 0x0"/>
          </object>
        </template>
        """;

    readonly PopTextPlayer player;

    public PopTextTests()
        : base(
            Tables,
            (res, ui) =>
            {
                AddTemplate(ui, "prefab/Common/PopTextNew", Widget);
                ui.Add("atlasnew/fightfont.vaskel", [], atlas => atlas.AddSprites([.. "0123456789c".Select(glyph => $"{glyph}")]));
                res.Add("effect/e_ui_zhandou_xuecao.vaskel", [], bundle => bundle.Add("E_UI_zhandou_xuecao", "template", Anchor));
            }
        )
    {
        player = GameObject.NewElement("poptexroot").AddComponent<PopTextPlayer>();
        // The player has to outlive the change of battle below, and it is given to the controller
        // first so that the new battle begins with it in place.
        GameObject.DontDestroyOnLoad(player.GameObject);
        Controller.popTextPlayer = player;
        QuitBattle();
        StartBattle();
    }

    [Theory]
    [InlineData(Number, "305", PopTextNew.ALIGN_CENTER, "3@2 0@10 5@16", -9)] // the first gap is doubled
    [InlineData(Number, "305", PopTextNew.ALIGN_RIGHT, "3@2 0@10 5@16", -18)]
    [InlineData(Critical, "7", PopTextNew.ALIGN_LEFT, "c@2 7@10", 0)]
    [InlineData(Critical, "much", PopTextNew.ALIGN_CENTER, "c@2", -3)]
    [InlineData(WithUnknownSign, "7", PopTextNew.ALIGN_LEFT, "c@2 7@4", 0)]
    [InlineData(Number, "4294967295", PopTextNew.ALIGN_LEFT, "4@2 2@10 9@16 4@22 9@28 6@34 7@40 2@46 9@52 5@58", 0)]
    [InlineData(99, "1", PopTextNew.ALIGN_LEFT, "c@2 8@10 8@16 8@22", -12)] // an unknown row leaves the last text
    public void Glyphs_stand_in_a_row_and_none_of_the_last_text_remains(int font, string text, int align, string glyphs, int left)
    {
        // The widget first shows four glyphs, so that any left over from them would appear behind
        // a shorter text. In the row 305 the last glyph ends at 18, hence a shift of -9 when
        // centred and of -18 when aligned right.
        var widget = Show(Own, "888", Critical);
        widget.CreateFont(font, text, align);
        Assert.Equal((glyphs, left), (Glyphs(widget), (int)widget.cont.LocalPosition.X));
    }

    [Fact]
    public void Texts_stack_by_unit_and_font_type_with_the_newest_at_the_head()
    {
        var ended = Show(Own, "1", Number);
        Pass(1);
        PopTextNew[] texts =
        [
            Show(Own, "2", Number),
            Show(Own, "3", Critical),
            Show(Enemy, "4", Number),
            Show(Own, "5", Number),
            Show(Own, "6", Critical),
        ];
        // A newer text of the same unit and font type pushes the older ones up by 20, and with the
        // font type of Number also sideways by 5. Text 1 lies below 2 and 5 and so stands at (10,
        // 40), while 3 has only 6 above it and stays upright at (0, 20).
        Assert.Equal((10, 40), Offset(ended));
        Assert.Equal([(5, 20), (0, 20), (0, 0), (0, 0), (0, 0)], texts.Select(Offset));

        Pass(0.6f);
        // After 1.6 s the first text is over and is taken from the pool for another unit. It must
        // have left the old stack, so the 8 moves only the texts 2 and 5.
        Assert.Same(ended, Show(Enemy2, "7", Number));
        Show(Own, "8", Number);
        Assert.Equal([(10, 40), (5, 20), (0, 0)], new[] { texts[0], texts[3], ended }.Select(Offset));
    }

    [Fact]
    public void A_text_pops_follows_its_point_and_fades_also_in_a_pause()
    {
        var text = Show(Own, "5", Critical);
        var start = text.Transform.LocalPosition;
        Assert.Equal(0.5f, text.root.LocalScale.X);
        Do("FightUtil.OnBattlePause(true)");
        Camera.Main!.Transform.Position += Vector3.UnitX;
        Pass(0.95f);
        // The text is marked as paused, yet it follows its point as the camera moves to the right,
        // and its scale and alpha run on as well.
        Assert.True(text.m_bPause && text.Transform.LocalPosition.X < start.X);
        Assert.Equal((1.5f, 1), (text.root.LocalScale.X, Alpha(text)));
        Pass(0.3f);
        Assert.InRange(Alpha(text), 0.02f, 0.9f);
        Pass(0.35f);
        Assert.Empty(Shown());
    }

    [Fact]
    public void The_first_text_finds_its_point_also_while_a_cinematic_has_switched_the_camera_off()
    {
        Camera.Main!.Transform.Position += Vector3.UnitX;
        Do("CameraCtrl.Instance:SetCameraEnable(false)");
        var first = Show(Own, "1", Number).Transform.LocalPosition;
        Do("CameraCtrl.Instance:SetCameraEnable(true)");
        Assert.NotEqual(Vector3.Zero, first);
        // Both texts are set on the same point in the world but belong to different units, so no
        // stacking shifts them and the positions must agree.
        Assert.Equal(Show(Enemy, "2", Number).Transform.LocalPosition, first);
    }

    [Fact]
    public void Texts_made_ahead_serve_the_first_battle_and_one_taken_back_early_gets_its_full_time_again()
    {
        player.PreloadPopText();
        player.PreloadPopText();
        // The second call must add nothing to the ten texts that the first has made.
        Assert.Equal((10, 0), (player.poolroot.ChildCount, Shown().Length));
        for (int round = 0; round < 2; round++)
        {
            player.DisposeAllText();
            var texts = Enumerable.Range(1, 10).Select(number => Show(Own, $"{number}", Number)).ToArray();
            Pass(1.2f);
            // In the second round the texts have already been shown for 1.2 s. Another 1.2 s would
            // exceed their life unless it starts afresh, and then fewer than ten would be left.
            Assert.Equal((10, 10), (player.listPopText.Count, Shown().Length));
            // Nine newer texts lie above the first one: 9 times 5 is 45 and 9 times 20 is 180.
            Assert.Equal((45, 180), Offset(texts[0]));
        }
        QuitBattle();
        Assert.Equal(10, player.poolroot.ChildCount);
    }

    [Fact]
    public void A_show_battle_has_only_its_total_which_is_one_text_and_goes_whole()
    {
        var panel = GameObject.NewElement("panel").Transform;
        void AddTotal(int damage) =>
            Do($"FightUtil.AddTotalDamageText(GameObject.Find('panel').Transform, 1, {damage}, Vector3.New(7, 0, 0))");
        player.AddPopTextNew(Own, 1, "0", default, Font(Number));
        player.SetBattleType(kq.model.eCallBattleType.CALLBATTLETYPE_SHOW);
        player.AddPopTextNew(Own, 1, "5", default, Font(Number));
        AddTotal(0);
        Assert.Equal((0, 0), (Shown().Length, panel.ChildCount));

        AddTotal(120);
        Pass(2);
        Assert.False(panel.GetChild(0).GameObject.ActiveSelf);
        // The hidden total is used again, so the panel keeps one child and the 34 stands without a
        // rest of the 120.
        AddTotal(34);
        Assert.Equal(("3@2 4@10", 1), (Glyphs(player.totalDamagePopText!), panel.ChildCount));

        Do("FightUtil.RemoveTotalDamageText()");
        Pass(0.1f);
        Assert.Equal(0, panel.ChildCount);

        AddTotal(5);
        // The total goes with its panel while the player may still hold it, so the next order has
        // to make a new one. The panel is destroyed at once, so that the script's search by name
        // finds only its successor.
        EngineObject.DestroyImmediate(panel.GameObject);
        GameObject.NewElement("panel");
        AddTotal(6);
        Assert.Equal("6@2", Glyphs(player.totalDamagePopText!));
    }

    [Fact]
    public void A_text_in_a_panel_destroys_itself_unless_it_is_one_that_stays()
    {
        var panel = GameObject.NewElement("panel").Transform;
        Do(
            "local panel, at = GameObject.Find('panel').Transform, Vector3.New(0, 0, 0) "
                + "FightUtil.AddPopText(1, '1', 100, panel, at) FightUtil.AddPopText2(1, '2', 100, panel, at, 1)"
        );
        Pass(2.2f);
        // Hidden texts are searched too, so the first one must really be gone and not merely
        // switched off.
        Assert.Equal("2@2", Glyphs(Assert.Single(panel.GameObject.GetComponentsInChildren<PopTextNew>(true))));
    }

    static FightFloatingFontConfig Font(int id) => ConfigAsset.Instance.GetById<FightFloatingFontConfig>(id)!;

    static (int, int) Offset(PopTextNew text) => ((int)text.offsetX, (int)text.offsetY);

    static float Alpha(PopTextNew text) => text.root.GameObject.GetComponent<CanvasGroup>()!.Alpha;

    /// <summary>Returns each glyph's sprite with the x of its middle.</summary>
    static string Glyphs(PopTextNew text) =>
        string.Join(
            ' ',
            text.imgList.Where(image => image.IsActive).Select(image => $"{image.Sprite!.Name}@{image.Transform.LocalPosition.X}")
        );

    /// <summary>
    /// Texts that wait in the pool are inactive and are not found here.
    /// </summary>
    PopTextNew[] Shown() => player.GameObject.GetComponentsInChildren<PopTextNew>();

    PopTextNew Show(uint unit, string text, int font)
    {
        player.AddPopTextNew(unit, unit >> 8, text, new Vector3(0, 8, 0), Font(font));
        // The last one found is taken as the new text, which relies on a reused text also moving
        // to the end of the children.
        return Shown()[^1];
    }
}
