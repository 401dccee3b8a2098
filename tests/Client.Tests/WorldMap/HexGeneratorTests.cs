/*
 * Checks the water meshes and the fog of the hex map by building them under a shared `root` object
 * and measuring the result. The water tests draw a 6 x 6 map as text, which `Water` turns into
 * ground ids for a `WaterManager`; blocks are then shown and hidden, and the objects under `root`
 * are counted, measured or tested for being active. The fog test keeps its own list of viewers,
 * works out by plain distance which cells they see, and compares that with `MapMaskManager` after
 * each change.
 */
using System.Numerics;
using Engine;
using Xunit;

namespace Client.Tests.WorldMap;

public sealed class HexGeneratorTests : GameTest
{
    const int Side = 6;
    const float CellArea = SLGUtil.unitX * SLGUtil.unitZ;

    readonly Transform root;

    public HexGeneratorTests() => root = new GameObject("root").Transform;

    /// <param name="area">The water's area in cells. An island lies under the water's surface.</param>
    [Theory]
    [InlineData("...... ..~... ...... ...... ...... ......", 1, 1)]
    [InlineData("~~.... ~..... ...... ....~~ ...... ......", 2, 5)]
    [InlineData("...... .~~... .~.~.. .~~... ...... ......", 1, 7)]
    [InlineData("~~~~~~ ~~~~~~ ...... ...... ...... ......", 1, 12)]
    [InlineData("...... ...... ...... ~~~~~~ ~~~~~~ ~~~~~~", 1, 18)]
    [InlineData("~~~~~~ ~~~~~~ ~~~~~~ ~~~~~~ ~~~~~~ ~~~~~~", 0, 0)]
    public void Each_body_of_water_is_built_once_and_covers_its_cells(string map, int bodies, int area)
    {
        // The blocks are shown in the order (0,0), (0,1), (1,0), (1,1) and (0,0) again, so a body
        // that spans several blocks, or whose block is shown twice, must still give one child.
        var water = Water(map);
        foreach (int block in new[] { 0, 1, 2, 3, 0 })
            water.ShowBlock(block / 2, block % 2);
        Assert.Equal(bodies, root.ChildCount);
        float covered = root
            .GameObject.GetComponentsInChildren<MeshFilter>()
            .Where(f => f.GameObject.Name == "water")
            .Sum(f => AreaOf(f.Mesh!));
        // The mesh may lose up to 12% to its shoreline but may not exceed its cells: for the ring
        // of six cells around an island the range is 6.16 to 7.
        Assert.InRange(covered / CellArea, area * 0.88f, area);
    }

    [Fact]
    public void Water_is_shown_while_any_shown_block_touches_it()
    {
        var water = Water("...... .~~~~. ...... ...... ...... ......");
        water.ShowBlock(0, 0);
        water.ShowBlock(1, 0);
        var body = root.GetChild(0).GameObject;
        water.HideBlock(0, 0);
        Assert.True(body.ActiveSelf);
        water.HideBlock(1, 0);
        Assert.False(body.ActiveSelf);
        water.ShowBlock(1, 0);
        Assert.True(body.ActiveSelf);
    }

    [Fact]
    public void Fog_covers_exactly_the_cells_that_nobody_sees()
    {
        var fog = new MapMaskManager();
        fog.Init(root, 30, 30, 30, null);
        fog.ShowBlock(0, 0);
        var random = new Random(2);
        var viewers = new List<(int X, int Y, int Radius)>();
        var told = new HashSet<(int, int)>();
        fog.maskChangeCb = (x, y, visible) => _ = visible ? told.Add((x, y)) : told.Remove((x, y));
        for (int step = 0; step < 100; step++)
        {
            // `Next(6)` is at most 5, so an empty list always gains a viewer and a list of six
            // always loses its oldest.
            if (viewers.Count > random.Next(6))
            {
                fog.RemoveUnit(viewers[0].X, viewers[0].Y, viewers[0].Radius);
                viewers.RemoveAt(0);
            }
            else
            {
                viewers.Add((random.Next(30), random.Next(30), random.Next(MapMaskManager.LargestRadius + 1)));
                fog.AddUnit(viewers[^1].X, viewers[^1].Y, viewers[^1].Radius);
            }
            fog.UpdateDirtyBlock();
            var seen = SLGUtil
                .CellsOfBlock(0, 0, 30, 30, 30)
                .Where(c => viewers.Exists(v => SLGUtil.gridDist(v.X, v.Y, c.X, c.Y) <= v.Radius))
                .ToList();
            Assert.True(told.SetEquals(seen) && seen.TrueForAll(cell => fog.CanShow(cell.X, cell.Y)));
            // Each unseen cell contributes six vertices, so with 100 of the 900 cells seen the
            // mesh must have 4,800.
            Assert.Equal((900 - seen.Count) * 6, root.GameObject.GetComponentInChildren<MeshFilter>()!.Mesh!.Vertices.Length);
        }
    }

    /// <summary>
    /// Half the upward part of the cross product is a triangle's signed area seen from above, so a
    /// triangle wound the wrong way lowers the sum.
    /// </summary>
    static float AreaOf(Mesh mesh) =>
        mesh
            .Triangles.Chunk(3)
            .Sum(t => Vector3.Cross(mesh.Vertices[t[1]] - mesh.Vertices[t[0]], mesh.Vertices[t[2]] - mesh.Vertices[t[0]]).Y / 2);

    WaterManager Water(string map)
    {
        // Spaces only separate the rows; without them the cell at x, y is character x + 6 * y.
        ushort[] ground = [.. map.Replace(" ", "").Select(sign => sign == '~' ? SLGUtil.WATER_ID : (ushort)1)];
        var water = new WaterManager();
        water.Init(root, ground, Side, Side / 2, Side / 2, SLGUtil.WATER_ID, SLGUtil.WATER_PREFIX, null, null);
        return water;
    }
}
