/*
 * Checks the arithmetic of the hex grid, the path finder `AStarPathFinder` and the older grid
 * `MyAStar`, which answers its path requests through callbacks. `Fill` packs cells into the binary
 * form the finder reads and `Find` returns the path as plain pairs, so a grid must be filled
 * before a search. Random grids are compared with a breadth-first search, while small fixed ones
 * cover walk levels and refused data.
 */
using System.Numerics;
using Engine;
using kq.game;
using Xunit;

namespace Client.Tests.WorldMap;

public sealed class PathFinderTests : GameTest
{
    readonly AStarPathFinder finder = new();

    [Fact]
    public void Every_cell_comes_back_from_its_centre_and_from_near_its_corners()
    {
        for (int y = 0; y < SLGUtil.gridWidth; y++)
        for (int x = 0; x < SLGUtil.gridWidth; x++)
        {
            // Corners are tested at 95% of their distance, just inside the cell, and the choice of
            // corner changes from cell to cell, so all six directions occur.
            var centre = SLGUtil.gridToReal(x, y);
            // the tips of row 0 reach into row -1, which is shifted the other way
            var nearCorner = y == 0 ? centre : centre + SLGUtil.Corners[(x + y) % 6] * 0.95f;
            if (SLGUtil.realToGrid(centre) != (x, y) || SLGUtil.realToGrid(nearCorner) != (x, y))
                Assert.Fail($"cell {x},{y}");
        }
        Assert.Equal((5, 511), SLGUtil.realToGrid(SLGUtil.gridToReal(5, 511) + new Vector3(-90, 0, -90)));
    }

    [Fact]
    public void A_path_is_found_exactly_when_there_is_one_and_is_nearly_always_the_shortest()
    {
        const int Side = 16;
        var random = new Random(3);
        int found = 0;
        int longer = 0;
        for (int round = 0; round < 1000; round++)
        {
            // Four cells in ten are blocked, which gives a good mix of reachable and cut-off
            // targets. Start and target are opened afterwards.
            byte[] cells = [.. Enumerable.Range(0, Side * Side).Select(_ => (byte)(random.Next(10) < 4 ? 1 : 0))];
            var start = (X: random.Next(Side), Y: random.Next(Side));
            var target = (X: random.Next(Side), Y: random.Next(Side));
            cells[start.X + start.Y * Side] = cells[target.X + target.Y * Side] = 0;
            Fill(Side, Side, cells);

            // Breadth-first search reaches each cell first by a shortest way, so the distance that
            // `TryAdd` stores is final. It also keeps cells from being queued twice.
            var distances = new Dictionary<(int, int), int> { [start] = 0 };
            for (var open = new Queue<(int X, int Y)>([start]); open.TryDequeue(out var cell); )
                foreach (var next in SLGUtil.Neighbours(cell.X, cell.Y))
                    if (finder.canWalk(next.X, next.Y, 1) && distances.TryAdd(next, distances[cell] + 1))
                        open.Enqueue(next);

            var path = Find(start, target);
            // A distance of 0 means either unreachable or that start and target are one cell; the
            // finder returns an empty path for both.
            Assert.Equal(distances.GetValueOrDefault(target) > 0, path.Count > 0);
            if (path.Count == 0)
                continue;
            // Paths run backwards, from the target to the start, and contain both ends, so the
            // steps number one less than the cells.
            Assert.Equal((target, start), (path[0], path[^1]));
            Assert.All(path.Zip(path.Skip(1)), step => Assert.Contains(step.First, SLGUtil.Neighbours(step.Second.X, step.Second.Y)));
            Assert.All(path, cell => Assert.True(finder.canWalk(cell.X, cell.Y, 1)));
            found++;
            longer += path.Count - 1 > distances[target] ? 1 : 0;
        }
        // Guards the test itself: with nearly all or nearly no targets reachable it would prove
        // little. Up to one path in twenty may be longer than the shortest.
        Assert.InRange(found, 300, 950);
        Assert.InRange(longer, 0, found / 20);
    }

    [Fact]
    public void Levels_blocked_targets_refused_grids_and_long_grids()
    {
        ExpectError("invalid  tile data size:12,4,4", "invalid  tile data size:1,65535,65535");
        Fill(3, 3, [1, 0, 0, 0, 0x85, 0, 0, 0, 0]);
        // Twelve bytes are too few for 16 cells. For 65535 x 65535 the product exceeds 32 bits and
        // would wrap to a negative number. Both are refused, and the 3 x 3 grid stays in use.
        Assert.False(Fill(4, 4, new byte[12]) || Fill(65535, 65535, [0]));
        // The middle cell holds 0x85, or 128 + 5: it is transparent and has walk level 5. A walker
        // needs a higher level than the cell's, so 5 fails and 6 passes.
        Assert.Equal(
            (3, 5, true, false, true),
            (finder.mapWidth(), finder.getWalkLevel(1, 1), finder.isTransparent(1, 1), finder.canWalk(1, 1, 5), finder.canWalk(1, 1, 6))
        );
        // The target is blocked at level 1, so the path ends beside it, at 1, 0. In the next line
        // the start holds 1 and is itself closed to level 1.
        Assert.Equal((1, 0), Find((0, 2), (1, 1))[0]);
        Assert.Empty(Find((0, 0), (2, 2)));

        Fill(2, 1100, new byte[2200]);
        // With 1,100 rows the path has one cell in each, so no fixed limit of about a thousand may
        // cut it.
        Assert.Equal(1100, Find((0, 0), (0, 1099)).Count);
        // Null is accepted and clears the grid, after which no cell has a level.
        Assert.True(finder.fillData(null));
        Assert.Equal(-1, finder.getWalkLevel(0, 0));
    }

    [Fact]
    public void Roles_get_their_paths_in_turn_whatever_one_of_them_does()
    {
        ExpectError("from the role", "no find xy ");
        _ = new GameObject("Plane");
        var template = new GameObject("marker");
        new GameObject("cell").AddComponent<Reference>().Transform.SetParent(template.Transform, false);
        var grid = new GameObject("grid").AddComponent<MyAStar>();
        grid.reference = template;
        Pass(0.05f);
        Assert.Equal((60, 60), (grid.row, grid.colomn));

        var from = new Vector3(0.12f, 0, 0.12f); // the first marker in reach is 30,30
        var boxes = grid.showdis(from);
        Assert.Equal(boxes.OrderBy(box => box.dis), boxes);
        Assert.Contains(grid.getBox(31, 30), grid.zd);
        Assert.Equal(GridType.Obstacle, grid.getGridType(31, 30));

        var answers = new List<string>();
        void Ask(Vector3 start, int x, int y) =>
            grid.pushwaitinfo(
                start,
                new tempbox(grid.getGrid(x, y)!, default, 0),
                path => answers.Add(path == null ? "none" : string.Join(' ', path))
            );
        // The first callback throws, and the four requests after it must still be answered, in
        // order. Those for the start's own cell and from far outside the grid get null, noted as
        // "none".
        grid.pushwaitinfo(from, boxes[0], _ => throw new InvalidOperationException("from the role"));
        Ask(from, 33, 31);
        Ask(from, 30, 30);
        Ask(new Vector3(50, 0, 0), 33, 31);
        Ask(from, 28, 30);
        Pass(1);
        Assert.Equal(["31|30 32|30 33|31", "none", "none", "29|30 28|30"], answers);
    }

    /// <summary>
    /// The data is columns, then rows, as 16-bit words, followed by one byte per cell, row by row.
    /// </summary>
    bool Fill(int columns, int rows, byte[] cells) =>
        finder.fillData(new ByteArray([.. BitConverter.GetBytes((ushort)columns), .. BitConverter.GetBytes((ushort)rows), .. cells]));

    List<(int X, int Y)> Find((int X, int Y) start, (int X, int Y) target)
    {
        var steps = new List<WalkStep>();
        // Walks at level 1, so cells with 0 are open and those with 1 or more are not.
        finder.find(steps, start.X, start.Y, target.X, target.Y, 1, false, null);
        return steps.ConvertAll(step => (step.pt.x, step.pt.y));
    }
}
