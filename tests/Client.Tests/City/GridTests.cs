/*
 * Checks the geometry of the diamond grid, where sprites lie in its cells, how layers turn map
 * values into sprites, and how sprites are reused. The grid tests need numbers only, while the
 * layer test loads a small map and draws it through PlainMap, which supplies the grid and a pool.
 * The last test takes a sprite from a pool, changes it, gives it back and takes it again.
 */
using System.Numerics;
using BUILD;
using Engine;
using kq.city;
using Xunit;

namespace Client.Tests.City;

public class GridTests : MapTest
{
    sealed record PlainMap(Transform Pool) : ITileMap
    {
        public DiamondGrid Grid => new(1.28f, 0.64f);
        public float SpriteScale => 100;

        public Transform? GetLayerParent() => null;

        public Transform? GetTilePoolParent() => Pool;
    }

    [Theory]
    [InlineData(1.28f, 0.64f)]
    [InlineData(2.56f, 1.28f)]
    [InlineData(0.9f, 0.67f)]
    public void Cells_and_half_cells_go_to_their_points_and_back(float width, float height)
    {
        var grid = new DiamondGrid(width, height);
        for (int x = -2; x < 100; x++)
        for (int y = -2; y < 80; y++)
        {
            foreach (var cells in new[] { grid, grid.Halves })
            {
                var centre = cells.CentreOf(x, y);
                Assert.Equal(new Cell(x, y), cells.CellAt(centre));
                // A corner belongs to one cell only: the top one to the cell itself, the bottom
                // one to (x + 1, y + 1) and the right one to (x + 1, y). Just short of the right
                // corner, at 0.499 of the width, the point is still in the cell.
                Assert.Equal(new Cell(x, y), cells.CellAt(centre + new Vector2(0, cells.Height / 2)));
                Assert.Equal(new Cell(x + 1, y + 1), cells.CellAt(centre - new Vector2(0, cells.Height / 2)));
                Assert.Equal(new Cell(x + 1, y), cells.CellAt(centre + new Vector2(cells.Width / 2, 0)));
                Assert.Equal(new Cell(x, y), cells.CellAt(centre + new Vector2(cells.Width * 0.499f, 0)));
            }
            // The shift rounds down for negative cells too: half cell -1 is in cell -1, where -1 /
            // 2 would give 0.
            Assert.Equal(new Cell(x >> 1, y >> 1), grid.CellAt(grid.Halves.CentreOf(x, y)));
        }
        Assert.Equal(new Vector2(width / 2, -height), grid.CentreOf(1, 0));
        // A footprint of 3 from (4, 7) covers 4 to 6 and 7 to 9, so its middle cell is (5, 8).
        Assert.Equal(grid.CentreOf(5, 8), grid.CentreOfFootprint(4, 7, 3));
    }

    [Fact]
    public void A_finely_drawn_sprite_lies_where_a_plain_one_of_that_size_does()
    {
        var map = new BuildMapInfo { tileWidth = 128, tileHeight = 64 };
        var fine = new Sprite(Texture2D.White, new(0, 0, 1, 1), new(0.5f), pixelsPerUnit: 200) { Size = new(400, 128) };
        // At 200 pixels a unit the sprite is 2 by 0.64 units in a cell of 1.28 by 0.64. With its
        // left edge on the cell's, its centre is (2 - 1.28) / 2 = 0.36 to the right.
        Assert.Equal(new Vector2(0.36f, 0), TileSprites.OffsetInCell(fine, map, 100));
    }

    [Fact]
    public void A_layer_draws_each_cell_once_with_the_image_of_its_value()
    {
        Install(("m", FileOf(2, 2, ImageLayer("bare", 1), TileLayerOf([0, 5, 6, 9], (5, "grass.png"), (6, "mapeditor/tiles/a/pine.png")))));
        var map = BuildMapTool.LoadMap("m")!;
        var view = new PlainMap(new GameObject("pool").Transform);
        var bare = new TileLayer(map.layerInfo[0], view);
        var tiles = new TileLayer(map.layerInfo[1], view);

        bare.UpdateLayer();
        tiles.UpdateLayer();
        tiles.UpdateLayer();
        // Column 2 is outside a map two cells wide. Counted on row by row it would be (0, 1), so
        // the column itself must be checked; the same holds for -1 below.
        tiles.UpdateTile(2, 0);

        Assert.Equal(["0-0 di 0"], Drawn(bare));
        // Value 0 draws nothing, and 9, which has no image, gives an object without a sprite.
        Assert.Equal(["0-1 pine 11", "1-0 grass 10", "1-1  11"], Drawn(tiles));
        Assert.Null(tiles.GetGridObj(-1, 1));
        var pine = tiles.GetGridObj(0, 1)!.GetComponent<SpriteRenderer>()!;
        var lowerLeft = pine.Transform.Position.AsVector2() - pine.Sprite!.Size / pine.Sprite.PixelsPerUnit / 2;
        Assert.Equal(0, Vector2.Distance(new(-1.28f, -0.96f), lowerLeft), 0.001);

        static IEnumerable<string> Drawn(TileLayer layer) =>
            layer
                .root.GameObject.GetComponentsInChildren<SpriteRenderer>()
                .Select(r => $"{r.Name} {r.Sprite?.Name} {r.SortingOrder}")
                .Order();
    }

    [Fact]
    public void A_tile_sprite_comes_back_from_its_pool_as_new()
    {
        var pool = new GameObject("pool");
        pool.SetActive(false);
        var tree = TileSprites.Take(pool.Transform);
        tree.SharedMaterial = new Material(null);
        tree.Color = Color.Black;
        tree.Transform.LocalEulerAngles = new(0, 0, 90);
        tree.GameObject.AddComponent<BuildBuildingCtrl>();
        tree.GameObject.SetActive(false);
        // Still running when the sprite is given back. It must end there, or the half second below
        // would change the colour of the next user.
        Tween.Alpha(tree, 0, 1);

        TileSprites.GiveBack(tree.GameObject, pool.Transform);
        var ground = TileSprites.Take(pool.Transform);
        ground.Transform.SetParent(null, false);
        Pass(0.5f);

        Assert.Same(tree, Assert.Single(ground.GetComponents<Component>()));
        Assert.Equal(
            (null, Color.White, Quaternion.Identity, true),
            (ground.SharedMaterial, ground.Color, ground.Transform.Rotation, ground.IsActive)
        );
    }
}
