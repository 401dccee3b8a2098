/*
 * Checks how map files are read, from damaged bytes up to the queries scripts make. FileOf and its
 * helpers produce the bytes, which go either straight to a DeSerialize method or through Install,
 * which makes them loadable by name. The loaders are expected to use what they can of a file and
 * to report the rest with an error line instead of throwing. The last test keeps one
 * BuildOfflineManager through several loads, because its state carries over from one step to the
 * next.
 */
using BUILD;
using Engine;
using kq.city;
using Xunit;
using ztmap;

namespace Client.Tests.City;

public class MapFileTests : MapTest
{
    const string NoMap = "反序列化失败";
    const string NoCells = "zlib uncompress error:";

    /// <summary>
    /// Keyed by name because a theory's rows can hold constants only. The sizes are declared apart
    /// from the data, so a file can claim 40,000 x 40,000 cells and hardly weigh anything; the
    /// loader has to refuse before it reserves memory for them. "too many cells" claims 400 * 400 *
    /// 2 = 320,000.
    /// </summary>
    static readonly Dictionary<string, byte[]> files = new()
    {
        ["no layers"] = FileOf(0, 0),
        ["no layers, negative size"] = FileOf(0, -1),
        ["no layers, huge"] = FileOf(40_000, 40_000),
        ["no layers, too many cells"] = FileOf(2048, 2048),
        ["too many cells"] = FileOf(400, 400, ImageLayer("a", 1), ImageLayer("b", 1)),
        ["too many layers"] = FileOf(2, 2, [.. Enumerable.Repeat(new Layer(), 2000)]),
        ["negative size"] = FileOf(-2, -2, ImageLayer("a", 1)),
        ["no width"] = FileOf(0, 2, ImageLayer("a", 1)),
        ["too high"] = FileOf(1, 2049, ImageLayer("a", 1)),
        ["cut short"] = FileOf(2, 2, ImageLayer("a", 1, 2, 3, 4))[..^3],
        ["unknown tag"] = [0x78, 5, .. FileOf(2, 2, ImageLayer("a", 1, 2, 3, 255))],
        ["no data"] = FileOf(2, 2, new Layer(), ImageLayer("b", 1, 2, 3, 4)),
        ["no zlib"] = FileOf(2, 2, new Layer { data = [1, 2, 3] }),
        ["short data"] = FileOf(2, 2, ImageLayer("a", 9)),
        ["oversized data"] = FileOf(2, 2, ImageLayer("a", [1, 2, 3, 4, .. new byte[1_000_000]])),
    };

    /// <summary>
    /// Empty text means a map without layers, "no map" a null result, and "none" a layer without
    /// cells. Missing cells are filled with 0, so [9] becomes 9,0,0,0, and surplus data is cut off
    /// after width * height cells. A damaged layer does not spoil the next one, as "none | 1,2,3,4"
    /// shows.
    /// </summary>
    [Theory]
    [InlineData("no layers", "", null)]
    [InlineData("no layers, negative size", "no map", NoMap)]
    [InlineData("no layers, huge", "no map", NoMap)]
    [InlineData("no layers, too many cells", "no map", NoMap)]
    [InlineData("too many cells", "no map", NoMap)]
    [InlineData("too many layers", "no map", NoMap)]
    [InlineData("negative size", "no map", NoMap)]
    [InlineData("no width", "no map", NoMap)]
    [InlineData("too high", "no map", NoMap)]
    [InlineData("cut short", "no map", NoMap)]
    [InlineData("unknown tag", "1,2,3,255", null)]
    [InlineData("no data", "none | 1,2,3,4", NoCells)]
    [InlineData("no zlib", "none", NoCells)]
    [InlineData("short data", "9,0,0,0", null)]
    [InlineData("oversized data", "1,2,3,4", null)]
    public void A_bad_file_gives_what_can_be_used_of_it_or_one_error_line(string file, string cells, string? error)
    {
        Install(("m", files[file]));
        if (error != null)
            ExpectError(error);

        Assert.Equal(cells, CellsOf(BuildMapTool.LoadMap("m")?.layerInfo));
        // Counted before the second loader runs, so the single error line is that of LoadMap
        // alone.
        Assert.Equal(error == null ? 0 : 1, Errors.Count);
        Assert.Equal(cells, CellsOf(BuildMapTool.LoadMapForFight2("m")?.layerInfo));

        static string CellsOf(ByteLayerRecord[]? layers) =>
            layers == null
                ? "no map"
                : string.Join(" | ", layers.Select(layer => layer.tiles == null ? "none" : string.Join(',', layer.tiles)));
    }

    /// <summary>
    /// The cells of all layers count together, as far as the rows show: the city loads 100 * 100 *
    /// 11 = 110,000, the trail 1,572,864 but not 100,663,296, and the world 6,291,456 but not
    /// 25,165,824.
    /// </summary>
    [Theory]
    [InlineData("city", 100, 11, true)]
    [InlineData("trail", 512, 6, true)]
    [InlineData("trail", 4096, 6, false)]
    [InlineData("world", 1024, 6, true)]
    [InlineData("world", 2048, 6, false)]
    public void Each_kind_of_map_has_its_own_bound(string kind, int side, int layers, bool loads)
    {
        if (!loads)
            ExpectError($"{side} x {side} cells and {layers} layers");
        byte[] file = FileOf(side, side, [.. Enumerable.Repeat(new Layer(), layers)]);
        var map = kind switch
        {
            "city" => BuildMapTool.DeSerialize(file),
            "trail" => rpg.RpgMapTools.DeSerialize(file),
            _ => SLG.SlgMapTool.DeSerialize(file),
        };
        Assert.Equal(loads, map != null);
    }

    [Fact]
    public void An_atlas_that_is_missing_is_not_tried_again_for_every_cell()
    {
        AllowMissingBundles();
        // Failing sprites are tolerated, but the bundle failure must appear once for 100 cells,
        // otherwise a missing atlas would cost a load attempt per cell.
        AllowError("failed to load sprite");
        Install();
        var tile = TileSprites.Create();
        for (int cell = 0; cell < 100; cell++)
            BuildMapTool.ShowTile("gone/grass", tile);
        Assert.Single(Errors, line => line.Contains("failed to load bundle:atlasnew/buildmap/gone"));
    }

    [Fact]
    public void Cells_of_two_bytes_are_signed_and_half_a_cell_is_none()
    {
        var map = SLG.SlgMapTool.DeSerialize(FileOf(2, 2, ImageLayer("a", 0x2C, 0x01, 0xFF, 0xFF, 7)))!;
        // The low byte comes first: 0x2C, 0x01 is 0x012C = 300, and 0xFF, 0xFF is -1. The single 7
        // is half a cell and is dropped, which leaves 0 in the last two.
        Assert.Equal([300, -1, 0, 0], MapFile.WideCells(map, map.layers[0])!);
    }

    [Fact]
    public void Scripts_read_the_records_of_city_and_siege()
    {
        var image = ImageLayer("image", 1);
        image.tileset = new Tileset { imagepath = "art/ground/di.png", imagewidth = 130 };
        // Tile 5 is listed twice and the later entry wins, with position 2 counted from 0. The
        // extension is cut at the last dot, so "v1.2/new.png" keeps its first one. Tile 6 has no
        // extension and gets no name, but still gets its position 1.
        var tiles = TileLayerOf([5], (5, "old.png"), (6, "no_extension"), (5, "v1.2/new.png"));
        Install(("m", FileOf(1, 1, image, tiles, ImageLayer("bare", 1))));

        Do("city, siege = BUILD.BuildMapTool.LoadMap('m'), BUILD.BuildMapTool.LoadMapForFight2('m')");
        Assert.Equal(
            "-7 128 20 true",
            Do("local l = city.layerInfo[3] return city.version, city.tileWidth, l.layerIndex, l.parentMap == city")
        );
        // An image layer keeps the bare file name without folder and extension, and has no map of
        // tiles.
        Assert.Equal("di 130 nil", Do("local t = city.layerInfo[1].tilesetInfo return t.sourceImage, t.imageWidth, t.tileIDMap"));
        Assert.Equal(
            "v1.2/new nil 2 1",
            Do("local t = city.layerInfo[2].tilesetInfo return t.tileIDMap[5], t.tileIDMap[6], t.tileIDByIndex[5], t.tileIDByIndex[6]")
        );
        // The siege loader fills the names but not the positions.
        Assert.Equal("v1.2/new nil", Do("local t = siege.layerInfo[2].tilesetInfo return t.tileIDMap[5], t.tileIDByIndex"));
        Assert.Equal("true", Do("return city.layerInfo[3].tilesetInfo.sourceImage == '' and BUILD.BuildMapTool.Parsing('m') ~= nil"));
    }

    [Fact]
    public void Offline_queries_answer_from_the_map_that_was_loaded_last()
    {
        Install(
            ("wide", FileOf(3, 2, ImageLayer("mark", 0, 1, 3, 1, 1, 2), ImageLayer("grids", 7, 7, 7, 7, 0, 7))),
            ("other", FileOf(2, 1, ImageLayer("mark", 5, 9)))
        );
        new GameObject("root").AddComponent<BuildOfflineManager>();
        Do(
            """
            m = BuildOfflineManager.Instance
            function open() -- rows 0 and 1, with a cell beyond each end
              local cells = ""
              for y = 0, 1 do for x = -1, 3 do cells = cells .. (m:isOpen(x, y, 1) and "o" or ".") end end
              return cells
            end
            """
        );
        // The text from open holds two rows of five, x from -1 to 3. Before a map is loaded no
        // cell is open, yet sizes and availability have default answers.
        Assert.Equal(".......... 51 47 true", Do("return open(), m:MapWidth(), m:MapHeight(), m:isGridAva(0, 0, 0)"));

        Do("m:InitMapInfo('wide', 'mark', 'grids', 2)");
        // Row 0 has the marks 0, 1, 3 and row 1 has 1, 1, 2. At level 1 the marks 0 and 1 are
        // open, 2 and 3 are not, and the cells beyond either end are closed.
        Assert.Equal(".oo...oo.. 0,1,2,3 7,7,7,7,0,7", Do("return open(), m:getMarkNumArr(), m:getGridsLayerTiles()"));
        Assert.Equal("true false true", Do("return m:isOpen(0, 0, 2), m:isGridAva(0, 0, 2), m:isGridAva(1, 0, 1)"));
        // Raising baseLv opens the cell with mark 2 at (2, 1), while the one with mark 3 stays
        // closed.
        Assert.Equal(".oo...ooo.", Do("m.baseLv = 9 return open()"));

        Do("m:InitMapInfo('other', 'mark', 'grids', 1)");
        // The new map replaces marks and size, and as it has no layer "grids", its cell is not
        // available. Clean then closes the cells and resets baseLv but keeps the marks.
        Assert.Equal(".o........ 5,9 false", Do("return open(), m:getMarkNumArr(), m:getGridIsAvailable(0, 0)"));
        Assert.Equal(".......... 5,9 0", Do("m:Clean() return open(), m:getMarkNumArr(), m.baseLv"));

        AllowMissingBundles();
        ExpectError("读取失败！错误原因：可能不存在此文件");
        // "wide" is loaded first on purpose: a failed load must not leave the cells of the map
        // before it open.
        Assert.Equal(
            "nil ..........",
            Do("m:InitMapInfo('wide', 'mark', 'grids', 2) return m:InitMapInfo('gone', 'mark', 'grids', 2), open()")
        );
    }
}
