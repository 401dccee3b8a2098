/*
 * Checks the compiler that turns drawn text maps and landscape descriptions into game content. Map
 * tests compile a source with MapSource, read the bytes back with SlgMapTool and compare cells,
 * tiles or error texts. The sample maps come from the content folder that FindContent looks up
 * once for the class, whereas the small sources are written to the test's own folder by Compile.
 * Landscapes are cut from a picture whose pixels tell their own position.
 */
using ContentBuilder;
using kq.city;
using SkiaSharp;
using Xunit;
using ztmap;

namespace Client.Tests.City;

public class MapSourceTests : GameTest
{
    static readonly string content = FindContent(AppContext.BaseDirectory);

    [Theory]
    [InlineData("buildmap/yanhui", "parts/town.map.txt")]
    [InlineData("buildmap/heishi", "parts/town.map.txt")]
    [InlineData("slgmap/tianxia", "ui/slgmap/tianxia.vaskel/tianxia.map.txt")]
    public void The_sample_maps_come_back_as_they_were_drawn(string bundle, string drawing)
    {
        var map = SLG.SlgMapTool.DeSerialize(
            MapSource.Compile($"{content}/ui/{bundle}.vaskel/{Path.GetFileName(bundle)}.map.txt", content + "/parts")
        )!;
        // Keys are a layer's name and what Shown returns for a cell: the image name of its tile,
        // or the bare value if no tile has that id, as in "mark 1". Two kinds of rock share the
        // sign 'r'.
        var signs = new Dictionary<string, char>
        {
            ["mark 1"] = '1',
            ["mark 2"] = '2',
            ["mark 3"] = '3',
            ["deco pine"] = 'p',
            ["deco rock"] = 'r',
            ["forest forest"] = 'T',
            ["field wheat"] = '#',
            ["hill hill"] = 'n',
            ["hill rocks"] = 'r',
            ["mountain peak_b"] = 'B',
            ["mountain river_ns"] = '║',
        };

        char[] seen = [.. new string('.', map.width * map.height)];
        // Layers are laid over each other in map order. A cell with a known sign replaces what
        // lies below, and an unknown one leaves it, so the topmost known sign is compared.
        foreach (var layer in map.layers)
        foreach (var (index, cell) in Shown(map, layer, wide: bundle.StartsWith("slgmap")).Index())
            seen[index] = signs.GetValueOrDefault($"{layer.name} {cell}", seen[index]);

        var drawn = File.ReadLines($"{content}/{drawing}").Where(line => line.StartsWith('|')).Select(line => line[1..]);
        // Signs that the table above lacks become dots, since the compiled side shows a dot there
        // as well.
        var known = drawn.Select(row => string.Concat(row.Select(sign => signs.ContainsValue(sign) ? sign : '.')));
        Assert.Equal(known, seen.Chunk(map.width).Select(row => new string(row)));
    }

    [Fact]
    public void Legends_alternate_turn_and_number_their_tiles()
    {
        var map = Compile("bytes 2", "layer a tiles hidden first=300 *=x.png,y.png r=x.png@90", "layer b tiles r=z.png", "|..r", "|...");

        // The star covers signs without a legend, and its two images alternate like a chessboard:
        // 300 and 301 swap places from row to row. The turned x.png is a tile of its own, 302.
        Assert.Equal([300, 301, 302, 301, 300, 301], MapFile.WideCells(map, map.layers[0])!);
        Assert.Equal([0, 0, 90], map.layers[0].tileset!.tiles.Select(tile => tile.Roteate));
        // Numbering runs on from the layer before, so z.png gets 303. Without a star, the dots
        // stay 0.
        Assert.Equal([0, 0, 303, 0, 0, 0], MapFile.WideCells(map, map.layers[1])!);
        Assert.Equal((3, 2, 303, false), (map.width, map.height, map.layers[1].tileset!.firstgid, map.layers[0].visible));
    }

    [Theory]
    [InlineData("layer a image di.png x=1;|x.;|x", "(4): this row has 1 cells")]
    [InlineData("layer a image di.png x=1;|xy", "(3): no legend explains 'y'")]
    [InlineData("layer a image di.png x=256;|x", "(2): a cell holds 0 to 255")]
    [InlineData("layer a tiles x={tree}.png;|x", "(2): nothing sets {tree}")]
    [InlineData("use nothing", "(2): there is no part")]
    public void A_fault_in_a_source_names_its_line(string lines, string fault) =>
        Assert.Contains("m.map.txt" + fault, Assert.Throws<SourceException>(() => Compile(lines.Split(';'))).Message);

    /// <summary>Each piece is given with the position of its top left pixel in the whole picture.</summary>
    [Theory]
    [InlineData("", "m_1_1 0,0; m_1_2 3,0; m_1_3 6,0; m_2_1 0,3; m_2_2 3,3; m_2_3 6,3")]
    [InlineData("numbers='running'", "m_01 0,0; m_02 4,0; m_03 8,0; m_04 0,4; m_05 4,4; m_06 8,4")]
    public void Landscapes_are_cut_into_numbered_pieces(string numbers, string expected)
    {
        File.WriteAllText(Folder + "/m.land.xml", $"<landscape pieces='4' {numbers}/>");
        using var whole = new SKBitmap(12, 8);
        // Red holds the column and green the row, so the top left pixel of a piece reveals where
        // it was cut. By default pieces of 4 pixels start 3 apart and share an edge; with running
        // numbers they start 4 apart.
        whole.Pixels = [.. Enumerable.Range(0, 12 * 8).Select(i => new SKColor((byte)(i % 12), (byte)(i / 12), 0))];

        var pieces = LandscapePieces
            .Cut(Folder + "/m.land.xml", "m", whole)
            .Select(p => (p.Name, Read: SKBitmap.Decode(Builder.Png(p.Picture))));

        Assert.Equal(
            expected,
            string.Join("; ", pieces.Select(p => $"{p.Name} {p.Read.GetPixel(0, 0).Red},{p.Read.GetPixel(0, 0).Green}"))
        );
        Assert.All(pieces, p => Assert.Equal(new SKSizeI(4, 4), p.Read.Info.Size));
    }

    Map Compile(params string[] lines)
    {
        File.WriteAllLines(Folder + "/m.map.txt", ["tile 64x64", .. lines]);
        return SLG.SlgMapTool.DeSerialize(MapSource.Compile(Folder + "/m.map.txt", Folder))!;
    }

    /// <summary>Returns for each cell the name of its tile, or else its value.</summary>
    static IEnumerable<string> Shown(Map map, Layer layer, bool wide) =>
        from value in wide ? MapFile.WideCells(map, layer)!.Select(v => (int)v) : MapFile.Cells(map, layer)!.Select(v => (int)v)
        select layer.tileset!.tiles.Find(tile => tile.id == value) is { } tile ? MapFile.ImageName(tile.imagepath) : value.ToString();

    /// <summary>
    /// Climbs from the given folder until content/palette.txt is found, so the tests must run from
    /// somewhere below the folder that holds it.
    /// </summary>
    static string FindContent(string folder) =>
        File.Exists(folder + "/content/palette.txt") ? folder + "/content" : FindContent(Path.GetDirectoryName(folder)!);
}
