/*
 * Builds small, mostly faulty sources and tests where a fault is noticed. A source that cannot be
 * read must stop the build with a SourceException that names the place, while a source that builds
 * but would fail in the client must be reported by Check.Run afterwards. The remaining tests cover
 * when a bundle is made anew and which bundles the manifest lists as its dependencies. The
 * constants are paths whose folder and ending decide how a text is read, so the rows of test data
 * can share them.
 */
namespace ContentBuilder.Tests;

public class BuildTests : ContentTest
{
    const string Template = "res/a.vaskel/a.template.xml";
    const string Dialog = "ui/prefab/shop/shop.vaskel/Shop.template.xml";
    const string Town = "ui/buildmap/a.vaskel/a.map.txt";
    const string World = "ui/slgmap/a.vaskel/a.map.txt";

    [Theory]
    [InlineData(Template, "<template>\n<object name='a'>\n</template>", "a.template.xml(3)")]
    [InlineData(Template, "<template>\n<object name='a'>\n<Light color='palette:pink'/></object></template>", "a.template.xml(3)")]
    [InlineData(Template, "<template>\n<figure of='nobody'/></template>", "a.template.xml(2)")]
    [InlineData("res/a.vaskel/a.figure.xml", "<figure>\n<box colour='red'/></figure>", "a.figure.xml(2)")]
    [InlineData("res/a.vaskel/a.figure.xml", "<figure>\n\n<box size='1,2'/></figure>", "a.figure.xml(3)")]
    [InlineData("res/a.vaskel/a.svg", "<svg width='4' height='4'>\n<rect x='left'/></svg>", "a.svg(2)")]
    [InlineData("res/a.vaskel/a.moves.txt", "clip a 1\nkey 0\n  nose.turn=1", "a.moves.txt(3)")]
    [InlineData("res/a.vaskel/a.moves.txt", "pose a b\npose b a\nclip a 1\nkey 0 a", "contains itself")]
    [InlineData("res/a.vaskel/a.sound.txt", "voice kazoo\n0 A4", "a.sound.txt(2)")]
    [InlineData("res/a.vaskel/a.frames.xml", "<frames of='block'>\n<clip name='a' plays='fly'/></frames>", "a.frames.xml(2)")]
    [InlineData(Town, "tile 2x1\n\nlayer ground tiles *=grass\n|..", "a.map.txt(3)")]
    [InlineData(World, "tile 2x1\nlayer ground tiles *=grass.png\n|..", "a.map.txt(3): a map of the world has 2 bytes a cell")]
    [InlineData("lua/a.lua", "local a\nif a then", "a.lua:2")]
    [InlineData("res/a,b.vaskel/a.txt", "", "a,b.vaskel")]
    public void A_broken_source_fails_every_build_with_its_place(string file, string text, string place)
    {
        Write("figures/block.figure.xml", "<figure><box/></figure>");
        Write(file, text);
        // The second round proves that a failed build leaves nothing behind that makes the broken
        // source pass as already built.
        for (int build = 0; build < 2; build++)
            Assert.Contains(place, Assert.IsType<SourceException>(Record.Exception(Build)?.GetBaseException()).Message);
    }

    [Fact]
    public void A_table_in_the_encoding_of_a_spreadsheet_is_refused()
    {
        byte[] gbk = [.. "id:int,name:text\n1,Lin\n2,"u8, 0xC1, 0xD6, 0xD4, 0xF3];
        Files.Write(Path.Combine(Content, "tables/Heroes.csv"), gbk);
        Assert.Contains("Heroes.csv(3)", Assert.IsType<SourceException>(Record.Exception(Build)?.GetBaseException()).Message);
    }

    /// <summary>
    /// These sources pass the build, and only the check that follows finds the fault. A row holds a
    /// file, its text and a part of the one expected report.
    /// </summary>
    [Theory]
    [InlineData(Template, "<template>\n<object name='a'>\n<use part='tall'/>\n<Light rnage='1'/></object></template>", "a.template.xml(4)")]
    [InlineData(Template, "<template>\n<use part='tall'>\n<Light rnage='1'/></use></template>", "a.template.xml(3)")]
    [InlineData("res/a.vaskel/a.figure.xml", "<figure>\n<box/>\n<Light rnage='1'/></figure>", "a.figure.xml(3)")]
    [InlineData("res/a.vaskel/a.asset.xml", "<NoSuchClass/>", "a.asset.xml(1): there is no authored class")]
    [InlineData(
        Dialog,
        "<template><object name='a'>\n<LuaBehaviour luaFile='view/shop/Shpo'/></object></template>",
        "(2): there is no script"
    )]
    [InlineData(
        Dialog,
        "<template><object name='a'><LuaBehaviour luaFile='view/shop/ShopPanel'/></object></template>",
        "ctrl/shop/ShopCtrl"
    )]
    [InlineData(Town, "tile 2x1\nlayer mark image d.png\n|..", "a.map.txt(2): there is no picture d in atlasnew/buildmap.vaskel")]
    [InlineData(
        World,
        "tile 2x1\nbytes 2\nlayer a tiles *=far/gras.png\n|.",
        "a.map.txt(3): there is no picture gras in atlasnew/slg/far.vaskel"
    )]
    [InlineData("res/slg/data.vaskel/data.hexmap.txt", "// land\n. 7 0\n|.", "data.hexmap.txt(2): there is no picture 7")]
    [InlineData("lua/a.lua", "\nUI.Show(\"bag/Bag\")", "a.lua(2): the dialog bag/Bag has no script")]
    [InlineData("lua/ctrl/bag/BagCtrl.lua", "BagPanelCtrl = {}", "BagCtrl.lua(1): the client looks for the global table BagCtrl")]
    [InlineData("lua/ctrl/bag/BagCtrl.lua", "local BagCtrl = {}\nreturn BagCtrl", "looks for the global table BagCtrl")]
    [InlineData(
        Template,
        "<template><object name='a' id='a'><LuaBehaviour luaFile='view/Row'><bind name='ok' obj='#a'/></LuaBehaviour></object></template>",
        "Row.lua(4): no template of this script binds \"close\""
    )]
    public void The_check_finds_what_only_the_client_would_trip_over(string file, string text, string fault)
    {
        // Some rows misspell an attribute on purpose. Without this exemption, what the watch hears
        // of it could fail the test in Dispose.
        AllowError("rnage");
        Write("parts/tall.part.xml", "<object name='tall'>\n\n\n\n\n<Light/></object>");
        // This script exists but its ctrl script does not, so the row that names it gets past the
        // search for the script and fails at ShopCtrl.
        Write("lua/view/shop/ShopPanel.lua", "");
        // This and the next script are two accepted ways to make the global table. A report about
        // either would break the assertion that there is just one fault.
        Write("lua/ctrl/mail/MailCtrl.lua", "module(\"MailCtrl\", package.seeall)");
        Write("lua/ctrl/map/MapCtrl.lua", "MapCtrl = MapCtrl or {}\nlocal MapCtrl = MapCtrl");
        Write(
            "lua/view/Row.lua",
            """
            lb:AddClick(this.ok, f) lb:AddClick(self.gameObject, f) lb:AddClick(other.part, f)
            this.made = GameObject.New("made") lb:AddClick(this.made, f)
            -- lb:AddClick(this.former, f)
            lb:AddClick(this.close, f)
            """
        );
        Write(file, text);
        Build();
        // Single also fails on a second report, so the helper files above must stay free of
        // faults.
        Assert.Contains(fault, Assert.Single(Check.Run(Content, Built)));
    }

    [Fact]
    public void A_bundle_is_built_again_when_it_was_emptied_or_a_figure_in_it_changed()
    {
        // The figure lies outside the bundle's folder, so a change to it is noticed only if the
        // build follows the references from the template and the frames.
        Write("figures/block.figure.xml", "<figure><box/></figure>");
        Write(Template, "<template><figure of='block'/></template>");
        Write("res/a.vaskel/b.frames.xml", "<frames of='block' shadow='1'/>");
        Write("res/a.vaskel/c.sound.txt", "voice noise\n0 A6>A4\nvoice blown\n0 D3");
        string bundle = Path.Combine(Built, "res/a.vaskel");
        Build();
        byte[] first = File.ReadAllBytes(bundle);

        File.WriteAllBytes(bundle, []);
        Build();
        // Equality byte by byte also demands that building the same sources, sound and pictures
        // included, gives the same result again.
        Assert.Equal(first, File.ReadAllBytes(bundle));

        Write("figures/block.figure.xml", "<figure><ball/></figure>");
        Build();
        Assert.NotEqual(first, File.ReadAllBytes(bundle));
    }

    [Fact]
    public void What_an_animator_and_a_clip_event_name_makes_dependencies()
    {
        Write("res/shakes.vaskel/hard.animator.xml", "<animator><layer><state name='idle' clip=''/></layer></animator>");
        // The event's reference makes motions/all depend on shakes, just as the animator written
        // next makes a depend on motions/all.
        Write("res/motions/all.vaskel/all.motion.txt", "clip idle 1\nevent 0 onShake @shakes:hard");
        Write("res/a.vaskel/a.animator.xml", "<animator motions='@motions/all:all'><layer><state name='idle'/></layer></animator>");
        Build();
        string manifest = File.ReadAllText(Path.Combine(Built, "res/res"));
        // The closing bracket matters: the list holds the direct dependency alone, without shakes,
        // which is reached only through motions/all.
        Assert.Contains("\"deps\":[\"motions/all.vaskel\"]", manifest);
        Assert.Contains("\"deps\":[\"shakes.vaskel\"]", manifest);
    }
}
