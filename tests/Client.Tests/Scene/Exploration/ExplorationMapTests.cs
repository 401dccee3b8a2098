/*
 * Builds exploration maps from generated map files and checks their ground pieces, cells, camera
 * limits and merged pictures, and how damaged files are refused. Tests install the bytes of one or
 * more files, start a map with Init or Open along with some Lua settings, and read the result from
 * the map object or through Do. Drawings are rows of characters parted by spaces, in which # is a
 * blocked cell. Loading goes on over several frames, so the first test steps until the script has
 * noted that the map is ready.
 */
using System.Numerics;
using CommonLib.zlib;
using ContentBuilder;
using Engine;
using Xunit;
using ztmap;

namespace Client.Tests.Scene;

public class ExplorationMapTests : ExplorationTest
{
    [Fact]
    public void A_flat_map_is_built_after_its_last_piece_and_a_missing_one_keeps_its_place()
    {
        AllowError("ground_1_2");
        Install(MapSource.Bytes(MapOf("t#. ...")));
        Init("", pieces: "2,2");
        Assert.Null(map.mapdata);
        StepUntil(() => Notes() == "ready()");

        // The first renderer found is not a ground piece and is skipped. The missing picture
        // leaves a renderer without a sprite, so the later pieces don't move up.
        var pieces = map.map!.GetComponentsInChildren<SpriteRenderer>()[1..];
        Assert.Equal(["ground_1_1", null, "ground_2_1", "ground_2_2"], pieces.Select(piece => piece.Sprite?.Name));
        Assert.True(Vector3.Distance(new Vector3(7.67f, -7.67f, 0), pieces[3].Transform.Position) < 1e-4f);
        Assert.Equal(
            "first true nil false true nil",
            Do("local a, b = map:getNode(0, 0), map:getNode(1, 0) return a.res.imagepath, a.can, b.res, b.can, map:getNode(2, 1).can, a.go")
        );
        (float, float, string?)[] points =
        [
            (1, -1, "0_0"),
            (1.01f, -1.01f, "1_1"),
            (-2.5f, 1.5f, "2_1"),
            (3, -2, "2_1"),
            (3.1f, -1, null),
            (1e30f, 0, null),
        ];
        // A cell is one unit wide and a point on an edge belongs to the cell before it: 1 gives
        // cell 0, 1.01 gives cell 1. Signs don't matter, so (-2.5, 1.5) finds 2_1, and a huge
        // coordinate finds no cell instead of overflowing.
        foreach (var (x, y, cell) in points)
            Assert.Equal(cell, map.checkInMapNode(new Vector2(x, y))?.ToString());
    }

    [Fact]
    public void A_damaged_file_ends_in_one_error_line_and_no_map()
    {
        AllowMissingBundles();
        AllowError("exploration map", "反序列化失败", "读取失败", "zlib uncompress error");
        byte[] whole = MapSource.Bytes(MapOf(Field));
        var random = new Random(3);
        // Each change is made to a fresh map, so one file carries one fault. They cover swapped,
        // zero, negative and huge sizes, missing parts, a tile id given again, and layer data that
        // is no zlib stream or unpacks to unfitting bytes.
        Action<Map>[] damages =
        [
            file => (file.width, file.height) = (file.height, file.width),
            file => file.width = 0,
            file => file.height = -4,
            file => file.width = 4097,
            file => file.width = file.height = 4096,
            file => file.width = file.height = 500,
            file => file.tilewidth = 0,
            file => file.layers.RemoveAt(0),
            file => file.layers[5].tileset = null,
            file => file.layers[5].data = [1, 2, 3],
            file => file.layers[3].data = ZlibUtil.Compress(new byte[23]),
            file => file.layers[3].data = ZlibUtil.Compress([6, .. new byte[23]]),
            file => file.layers[0].tileset!.tiles.Add(new Tiles { id = 0 }),
        ];
        // The cut files run from zero bytes up to eleven twelfths of the length less 8, so none is
        // whole. The last twelve are noise drawn from a few byte values, the same on each run
        // because of the seed.
        byte[][] files =
        [
            .. damages.Select(Damaged),
            MapSource.Bytes(MapOf(string.Join(' ', Enumerable.Repeat(new string('.', 400), 400)))), // too many markers
            .. Enumerable.Range(0, 12).Select(i => whole[..(i * (whole.Length - 8) / 12)]),
            .. Enumerable.Range(0, 12).Select(_ => random.GetItems<byte>([0, 8, 40, 48, 58, 3, 200, 255], 60)),
        ];
        Install(files);

        for (int i = 0; i < files.Length; i++)
        {
            // Cleared for each file, so that the count below proves exactly one line per file and
            // not a sum.
            Errors.Clear();
            Init("Scene3D = true", i);
            Assert.True(Errors.Count == 1 && Notes() == "" && map.mapdata == null, $"file {i}: {string.Join('\n', Errors)}");
        }
        // One past the last index asks for a file that was not installed, which has a message of
        // its own.
        Init("Scene3D = true", files.Length);
        Assert.StartsWith("读取失败！错误原因：可能不存在此文件 :" + files.Length, ErrorTexts[^1]);

        static byte[] Damaged(Action<Map> damage)
        {
            var file = MapOf(Field);
            damage(file);
            return MapSource.Bytes(file);
        }
    }

    [Theory]
    [InlineData("#. ##", "1_0")]
    [InlineData("## ##", "0_1")]
    public void A_3D_map_with_one_walkable_cell_or_none_still_takes_units_and_taps(string drawing, string cell)
    {
        Open(drawing, "Scene3D = true, CamUpdateMove = true");
        // Both the wanted cell (0, 1) and the tapped cell (0, 0) are blocked. With one free cell
        // the hero ends up there; with none it stays where it was put.
        Do("addHero(0, 1)");
        Tap(0, 0);
        Pass(1);

        Assert.Equal(cell, HeroCell);
        Assert.NotNull(map.MapLayer.Find("grid:1_0"));
    }

    [Fact]
    public void The_camera_follows_the_player_and_stays_inside_the_map()
    {
        Open(root: "");
        // With aspect 2 and size 1 the view reaches 2 units sideways and 1 up and down. On this
        // map of 6 by 4 cells its middle therefore stays between x 2 and 4 and between y -1 and
        // -3: a hero at (0.5, -0.5) gives (2, -1).
        map.cam.Aspect = 2;
        (float Size, int X, int Y, Vector2 Expected)[] cases =
        [
            (1, 3, 1, new(3.5f, -1.5f)),
            (1, 0, 0, new(2, -1)),
            (1, 5, 3, new(4, -3)),
            (4, 0, 0, new(3, -2)), // a map smaller than the view lies in its middle
        ];
        Do("addHero(0, 0)");
        foreach (var (size, x, y, expected) in cases)
        {
            map.cam.OrthographicSize = size;
            Do($"map:SetRolePos(hero, {x}, {y}) map:updateCamera()");
            Assert.Equal(new Vector3(expected, -100), map.cam.Transform.LocalPosition);
        }
    }

    [Fact]
    public void Merged_pictures_keep_to_the_right_and_the_bottom_edge()
    {
        Color[] colors = [new(1, 0, 0), new(0, 1, 0), new(0, 0, 1), Color.White];
        // Two pictures of 2 pixels don't fit side by side into 3, so the second column starts at x
        // = 3 - 2 = 1 and covers part of the first; the lower row does the same. Pixel rows count
        // from the bottom, so the first picture is left only at (0, 2).
        var merged = map.MergeImage([.. colors.Select(Square)], 2, 2, 3, 3);

        Assert.Equal(colors, new[] { merged.GetPixel(0, 2), merged.GetPixel(1, 2), merged.GetPixel(0, 1), merged.GetPixel(1, 1) });

        static Texture2D Square(Color color)
        {
            var square = new Texture2D(2, 2);
            for (int i = 0; i < 4; i++)
                square.SetPixel(i % 2, i / 2, color);
            return square;
        }
    }
}
