/*
 * Checks RpgAStarTools.FindPath against drawn grids with exact answers and against a plain search
 * on random grids. FindPath takes the target first and the walker second; the point it returns is
 * the walker's cell, and the ParentPoint links lead on to the target. Steps turns that chain into
 * a list. Neighbours states which steps are legal, and both Reachable and the check of each step
 * rest on it.
 */
using rpg;
using Xunit;

namespace Client.Tests.Scene;

public class PathTests
{
    /// <summary>
    /// An empty expectation means that no path is returned. A blocked target is approached as far
    /// as possible: "S.#X" ends at 1,0. A free target that cannot be reached, as in "S#T", gives no
    /// path at all.
    /// </summary>
    [Theory]
    [InlineData("S.. ... ..T", "0,0 1,1 2,2")]
    [InlineData("ST", "0,0 1,0")]
    [InlineData("S... ...T", "0,0 1,1 2,1 3,1")] // the diagonal first: it is cheaper
    [InlineData("S.. .#. ..T", "0,0 0,1 0,2 1,2 2,2")] // at equal cost, the cell that was reached first wins
    [InlineData("T# .S", "1,1 0,1 0,0")] // around the corner, also towards the upper left
    [InlineData("S.#X", "0,0 1,0")] // X is a blocked target
    [InlineData("SX", "")]
    [InlineData("S#T", "")]
    public void A_path_leads_from_the_walker_towards_the_target(string drawing, string expected)
    {
        string[] rows = drawing.Split(' ');
        int[,] grid = new int[rows[0].Length, rows.Length];
        var marks = new Dictionary<char, Point>();
        foreach (var (y, row) in rows.Index())
        foreach (var (x, sign) in row.Index())
        {
            grid[x, y] = sign is '#' or 'X' ? 1 : 0;
            // X is stored under T, so the search can ask for the target either way. The other
            // signs overwrite one another and are not read.
            marks[sign == 'X' ? 'T' : sign] = new Point(x, y);
        }

        var path = new RpgAStarTools(grid).FindPath(marks['T'], marks['S'], false);

        Assert.Equal(expected, string.Join(' ', Steps(path).Select(step => $"{step.X},{step.Y}")));
    }

    [Fact]
    public void On_random_grids_a_path_is_found_exactly_when_there_is_one_and_cuts_no_corner()
    {
        // The fixed seed gives the same thousand grids in each run, so a failure can be repeated.
        var random = new Random(7);
        int found = 0;
        for (int round = 0; round < 1000; round++)
        {
            int[,] grid = new int[random.Next(2, 16), random.Next(2, 16)];
            int width = grid.GetLength(0);
            int height = grid.GetLength(1);
            for (int i = random.Next(grid.Length); i > 0; i--)
                grid[random.Next(width), random.Next(height)] = 1;
            var closed = new List<(int, int)>();
            // The callback collects the cells that the search closes. Comparing the list with its
            // distinct entries later shows that no cell is closed twice.
            var finder = new RpgAStarTools(grid) { setNodeColor = (x, y, _) => closed.Add((x, y)) };
            finder.FindPath(new Point(0, 0), new Point(width - 1, height - 1), false); // must leave nothing behind
            closed.Clear();
            (int X, int Y) from = (random.Next(width), random.Next(height));
            (int X, int Y) to = (random.Next(width), random.Next(height));
            // A blocked target would be approached and yield a path that Reachable does not know.
            // The cell is cleared after the finder was built, so the finder has to see changes to
            // the same array.
            grid[to.X, to.Y] = 0;

            var steps = Steps(finder.FindPath(new Point(to.X, to.Y), new Point(from.X, from.Y), false));

            // The start may be blocked. Neighbours then yields nothing, and FindPath must find no
            // path either.
            Assert.Equal(from != to && Reachable(grid, from).Contains(to), steps.Count > 0);
            Assert.Equal(closed.Distinct(), closed);
            if (steps.Count == 0)
                continue;
            found++;
            Assert.Equal((from, to), (steps[0], steps[^1]));
            Assert.All(steps.Zip(steps.Skip(1)), step => Assert.Contains(step.Second, Neighbours(grid, step.First)));
        }
        // Guards the test itself: if nearly all rounds had a path, or hardly any, one side of the
        // comparison would go untested.
        Assert.InRange(found, 300, 900);
    }

    static List<(int X, int Y)> Steps(Point? path)
    {
        var steps = new List<(int, int)>();
        for (; path != null; path = path.ParentPoint)
            steps.Add((path.X, path.Y));
        return steps;
    }

    /// <summary>
    /// A breadth-first search in which seen.Add both marks a cell and filters out known ones. The
    /// start is not marked beforehand, so it can appear in the result, which is why the caller
    /// compares from and to separately.
    /// </summary>
    static HashSet<(int, int)> Reachable(int[,] grid, (int X, int Y) from)
    {
        var seen = new HashSet<(int, int)>();
        for (var next = new Queue<(int, int)>([from]); next.TryDequeue(out var cell); )
            foreach (var neighbour in Neighbours(grid, cell).Where(seen.Add))
                next.Enqueue(neighbour);
        return seen;
    }

    /// <summary>Returns the cells that one step reaches. A step needs the whole rectangle of its two cells free.</summary>
    static IEnumerable<(int X, int Y)> Neighbours(int[,] grid, (int X, int Y) cell) =>
        from x in Enumerable.Range(cell.X - 1, 3)
        from y in Enumerable.Range(cell.Y - 1, 3)
        where (x, y) != cell && x >= 0 && y >= 0 && x < grid.GetLength(0) && y < grid.GetLength(1)
        where grid[x, y] + grid[cell.X, y] + grid[x, cell.Y] + grid[cell.X, cell.Y] == 0
        select (x, y);
}
