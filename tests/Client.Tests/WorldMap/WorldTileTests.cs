/*
 * Tests how map pieces are loaded and which tiles are drawn for them. A test sets fields and
 * cells, moves or zooms the view, and then looks at the renderers, the cell values or what the
 * script heard. AssertWindow is the common check: it works out from the centre and the zoom level
 * which cells must have a sprite, and compares sprites and their number with the children of each
 * layer. The long random test repeats this check after each of its steps.
 */
using System.Numerics;
using Engine;
using SLG;
using Xunit;

namespace Client.Tests.WorldMap;

public class WorldTileTests : StrategicMapTest
{
    [Fact]
    public void A_piece_gets_sorting_bases_cloud_layers_and_sprite_names()
    {
        // The sorting bases are multiples of this number: mountain2 lies one step below ground,
        // and road and random3 share a base. The two cloud layers are not in the piece but are
        // added on loading.
        SlgMapTool.layerCountPre = 100;
        var layers = SlgMapTool.LoadMap("odd")!.layerInfo;
        Assert.Equal(
            "mountain2 -100, ground 0, road 100, random3 100, top 200, littleCloud 32759, cloud 32760",
            string.Join(", ", layers.Select(layer => $"{layer.name} {layer.layerIndex}"))
        );
        // The bundle is named by the folders after 实际资源, or is plain "slg" when there are none.
        // Only the extension of the last part is cut off, so the dot in "v1.2" stays.
        Assert.Equal(
            ["slg/terrain grass01", "slg lone", "slg/v1.2 plain"],
            layers[0].tilesetInfo!.tileInfoMap!.Values.Select(tile => $"{tile.abName} {tile.assetName}")
        );
        // The file holds two of the 320 cells; the rest must read as 0.
        Assert.Equal([300, -2, .. new short[Width * Height - 2]], layers[0].tiles!);
    }

    [Fact]
    public void A_map_that_cannot_be_loaded_starts_nothing_and_replaces_nothing()
    {
        AllowMissingBundles();
        ExpectError("读取失败", "mapManager Init mapInfo==null");
        map.Init("nowhere");
        Assert.Null(map.GetMapInfo());

        map.Init("a");
        map.SetCenter(8, 8);
        // The count is taken before the failing change, to show that the old tiles are still in
        // place afterwards.
        int placed = map.layerParent!.GetChild(0).ChildCount;
        Assert.Equal("false", Do("return (pcall(map.ChangeMap, map, 'nowhere'))"));
        Assert.Equal((Width, placed), (map.GetMapAllWidth(), map.layerParent.GetChild(0).ChildCount));
    }

    [Fact]
    public void A_map_may_give_way_to_one_with_more_or_fewer_layers()
    {
        map.Init("flat");
        map.SetCenter(8, 8);
        map.ChangeMap("a");
        AssertWindow("a", 0);
        map.ChangeMap("flat");
        // Layer parents left over from the larger map may remain, but have to be empty. TakeWhile
        // shows that the first two layers are drawn, and the count that no later one is.
        var drawn = Enumerable.Range(0, map.layerParent!.ChildCount).Select(layer => map.layerParent.GetChild(layer).ChildCount > 0);
        Assert.Equal([true, true], drawn.TakeWhile(isDrawn => isDrawn));
        Assert.Equal(2, drawn.Count(isDrawn => isDrawn));
    }

    [Fact]
    public void Pieces_of_one_name_share_their_cells_and_keep_their_ground_under_clouds()
    {
        map.isSetFixedCloud = true;
        map.showCloudIndexs = [false, false, true, true];
        StartNine("aaabbaaaa");
        // Column 23 lies in piece 1 at column 3. Pieces 0 to 2 are all "a" and share the new
        // value, while piece 3 is a "b" and keeps its own.
        map.SetTileIndex(Width + 3, 2, 1, 200);

        Assert.Equal([200, 200, 200, ValueAt("b", 1, 3, 2)], Enumerable.Range(0, 4).Select(piece => map.GetTileValue(3, 2, "l1", piece)));
        Assert.Equal(ValueAt("b", 2, 5, 1), map.GetTileValueForRealPos(5, Height + 1, "l2"));
        // Column 60 is the first one past the three pieces of 20 columns, and -1 stands for no
        // value.
        Assert.Equal("-1 -1", Do("return map:GetTileValueForRealPos(60, 0, 'l1'), map:GetTileValue(0, 0, 'mountain2', 0)"));

        string CloudsOf(int piece) =>
            string.Join(' ', new[] { (5, 4), (19, 10), (10, 0), (10, 10) }.Select(c => map.GetTileValue(c.Item1, c.Item2, "cloud", piece)));
        // The flags in showCloudIndexs end at piece 3. Piece 4 has none, and no cloud cells
        // either.
        Assert.Equal(["8 8 8 0", "0 0 8 0", "0 0 8 0", "0 0 0 0"], new[] { 0, 2, 3, 4 }.Select(CloudsOf));
        map.SetCenter(30, 24); // a piece without cloud cells
    }

    [Fact]
    public void A_tile_takes_order_offset_and_turn_from_its_layer_and_nothing_from_its_last_use()
    {
        // Tiles are tilted along with the camera, and -10 degrees read back as 350. Layer 2, whose
        // sorting base is 2000, is exempt through doNotAngleLayer, so only its own turn of 90
        // degrees is left.
        map.sCamera.Transform.LocalEulerAngles = new Vector3(-10, 0, 0);
        map.doNotAngleLayer = [2000];
        // Layer 2 takes its offsets from the rows of type 7. The row 10, 6 becomes the 0.1 and
        // -0.06 in the expected position below.
        Do("map.doNeedOffsetLayer, map.doNeedOffsetLayerMap = { 2 }, { 7 }");
        StartNine();
        // The cells are set before the view is centred there, so the tiles are drawn from the new
        // values.
        map.SetTileIndex(25, 19, 2, 1);
        map.SetTileIndex(25, 19, 1, 1);
        map.SetTileIndex(26, 19, 2, 2);
        map.SetCenter(25, 19);

        var turned = map.GetTileSpriteRenderer(25, 19, 2)!;
        Assert.Equal((2025, 90f), (turned.SortingOrder, MathF.Round(turned.Transform.LocalEulerAngles.Z)));
        Assert.Equal(350, map.GetTileSpriteRenderer(25, 19, 1)!.Transform.LocalEulerAngles.X, 0.01);

        // the cell lies at 7, -23; the sprite is trimmed to 4 x 4.5 pixels of a picture of 200 x 100
        var shifted = map.GetTileSpriteRenderer(26, 19, 2)!.Transform.LocalPosition;
        Assert.Equal(7 - 0.98 + 0.1, shifted.X, 0.001);
        Assert.Equal(-23 - 0.4775 - 0.06, shifted.Y, 0.001);

        // The released renderer is handed out again at once, and must have lost the turn of its
        // former tile.
        map.ReleaseTile(25, 19, 2);
        Assert.Same(turned, map.GetSprite());
        Assert.Equal(Quaternion.Identity, turned.Transform.LocalRotation);
    }

    [Fact]
    public void Scripts_hear_of_tiles_above_the_threshold_and_of_one_without_an_image_only_when_it_goes()
    {
        // One threshold for each layer, set before Init. No value in layer 0 exceeds 9. In layer 1
        // the value 1 is not above the threshold of 1, 2 is reported as it comes and goes, and 3,
        // which has no image, only as it goes.
        map.luaTileIndex = [9, 1];
        map.Init("a");
        foreach (byte value in new byte[] { 1, 2, 3 })
            map.SetTileIndex(value, 0, 1, value);
        Do("map:SetLuaTileCallback(function(x, y, ...) if y == 0 and x >= 1 and x <= 3 then note('tile')(x, ...) end end)");

        // The second centring is so close that tile 2 stays in view and is not reported again.
        map.SetCenter(2, 2);
        map.SetCenter(3, 2);
        Assert.Equal("tile 2 2 1000 true", Heard());
        map.SetCenter(19, 15);
        Assert.Equal("tile 2 2 1000 false, tile 3 3 1000 false", Heard());
    }

    [Theory]
    [InlineData("comes", "map:SetCenter(9, 13)", 0)]
    [InlineData("not comes", "map:SetCenter(9, 13)", 0)]
    [InlineData("not comes", "map:SetMapScale(-15)", 1)]
    public void A_centring_from_the_tile_function_follows_by_the_next_frame_and_leaves_no_tile_behind(string when, string move, int level)
    {
        // The narrow view and the block scale of 1 make the window smaller than the piece, so that
        // moving the view brings some tiles in and takes others out.
        map.sCamera.FieldOfView = 6;
        map.mapBlockScale = 1;
        map.luaTileIndex = [0];
        map.Init("a");
        map.SetCenter(2, 2);
        // The script asks for a new centre while the map is still placing or removing tiles; the
        // flag asked keeps it to one request. In the zoom case layer 0 disappears at level 1,
        // which is what makes its tiles go.
        Do(
            $"""
            map:SetLuaTileCallback(function(_, _, _, _, comes)
              if {when} and not asked then asked = true map:SetCenter(17, 3) end
            end)
            {move}
            """
        );
        // Before the next frame the view may be at either centre, so the window is checked against
        // wherever it is now.
        AssertWindow("a", level);
        Pass(0.05f);
        AssertWindow("a", level);
        Assert.Equal(map.PositionOf(17, 3).AsVector2(), Centre);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Whatever_moves_the_view_the_tiles_are_those_of_its_window_and_no_sprite_is_lost(bool hasSpecialSettings)
    {
        // Fixed seeds make a failing run repeatable.
        var random = new Random(hasSpecialSettings ? 1 : 2);
        map.sCamera.FieldOfView = 6;
        map.mapBlockScale = 1;
        map.isUseSpecialDrag = map.isNeedScaleMapBlock = hasSpecialSettings;
        string piece = "a";
        map.Init(piece);
        map.SetCenter(0, 0);
        var everSeen = new HashSet<SpriteRenderer>();
        int level = 0;

        for (int step = 0; step < 5000; step++)
        {
            // Drags and their ends are drawn independently, so they also occur without a
            // beginning, and centres may lie up to 8 cells outside the piece.
            switch (random.Next(20))
            {
                case < 5:
                    map.SetCenter(random.Next(-8, Width + 8), random.Next(-8, Height + 8));
                    break;
                case < 10:
                    float z = random.Next(2) == 0 ? -random.Next(2, 20) : -random.Next(2, 50);
                    map.SetMapScale(z);
                    // One call changes the level by one at most, whatever the distance: from level
                    // 0 a zoom to -45, which belongs to level 4, leads to level 1.
                    level += Math.Sign(map.allMapLevel!.Count(beginning => z < beginning) - 1 - level);
                    break;
                case < 12:
                    map.OnBeginDrag(default);
                    break;
                case < 17:
                    map.OnDrag(new Vector3(random.Next(1280), random.Next(720), 0));
                    break;
                case < 19:
                    map.OnEndDrag(new Vector3(random.Next(1280), random.Next(720), 0));
                    break;
                default:
                    map.ChangeMap(piece = piece == "a" ? "b" : "a");
                    break;
            }
            World.Step(0.05f);

            AssertWindow(piece, level);
            var alive = map.GetComponentsInChildren<SpriteRenderer>(includeInactive: true);
            everSeen.UnionWith(alive);
            // Pooled renderers are included, so the two numbers differ as soon as a renderer seen
            // earlier has been destroyed or has left the map.
            Assert.Equal(everSeen.Count, alive.Length);
        }
    }

    void AssertWindow(string piece, int level)
    {
        map.WorldToGridPos(Centre.X, Centre.Y, out int centreX, out int centreY);
        // A cell is drawn if its block is that of the centre or a direct neighbour. With blocks of
        // 6 cells and the centre at 13, in block 2, these are the cells 6 to 19 of a side of 20.
        static IEnumerable<int> Window(int centre, int block, int side) =>
            Enumerable.Range(0, side).Where(i => Math.Abs(i / block - centre / block) <= 1);
        int[] columns = [.. Window(centreX, map.Blocks.BLOCK_WIDTH, Width)];
        int[] rows = [.. Window(centreY, map.Blocks.BLOCK_HEIGHT, Height)];
        // Layers 0, 2 and 3 are shown at level 0 only, layer 1 up to level 2, and layer 4 at each
        // level.
        bool[] isShown = [level == 0, level < 3, level == 0, level == 0, true];

        for (int layer = 0; layer < isShown.Length; layer++)
        {
            // At level 4 the parent of layer 4 shows the cells of layer 5, mountain2, instead of
            // its own.
            int drawn = layer == 4 && level == 4 ? 5 : layer;
            int expected = 0;
            foreach (int x in isShown[layer] ? columns : [])
            foreach (int y in rows)
            {
                if (ValueAt(piece, drawn, x, y) is not (1 or 2))
                    continue;
                expected++;
                Assert.True(map.GetTileSpriteRenderer(x, y, layer)?.Sprite?.Name == ValueAt(piece, drawn, x, y).ToString());
            }
            // The loop finds missing or wrong sprites; only this count finds surplus ones.
            Assert.Equal(expected, map.layerParent!.GetChild(layer).ChildCount);
        }
    }
}
