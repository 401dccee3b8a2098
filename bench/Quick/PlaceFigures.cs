using System.Diagnostics;
using Engine;
using rpg;
using Walks;

namespace Bench.Quick;

/// <summary>Path finding on the trail, and the first transition to the trail in the real game.</summary>
internal static class PlaceFigures
{
    const int Side = 100;

    public static readonly Figure[] Figures =
    [
        new("trail path across 100 x 100 cells, a fifth blocked", 0.06, "ms", () => Path(Scattered)),
        new("  through a winding lane that fills them", 1.5, "ms", () => Path(Winding)),
        new("first way to the trail, up to its \"onMapready\"", 300, "ms", WayToTrail, IsCold: true),
    ];

    static bool Scattered(int x, int y, Random random) => random.Next(5) == 0 && Math.Min(x + y, 2 * Side - x - y) > 8;

    /// <summary>Returns whether a cell is blocked in a maze of parallel walls, which have their gaps at alternating ends.</summary>
    static bool Winding(int x, int y, Random random) => x % 4 == 2 && y != (x % 8 == 2 ? Side - 1 : 0);

    static Reading Path(Func<int, int, Random, bool> isBlocked)
    {
        var random = new Random(1);
        int[,] grid = new int[Side, Side];
        for (int x = 0; x < Side; x++)
        for (int y = 0; y < Side; y++)
            grid[x, y] = isBlocked(x, y, random) ? 1 : 0;
        var finder = new RpgAStarTools(grid);
        return Figure.Nanoseconds(n =>
            {
                while (n-- > 0)
                    _ =
                        finder.FindPath(new Point(Side - 1, Side - 1), new Point(0, 0), false)
                        ?? throw new InvalidOperationException("no path");
            }) / 1e6;
    }

    /// <summary>
    /// Times the first transition to the trail at 30 frames a second, since loads complete from frame to frame. Nothing is drawn.
    /// </summary>
    static Reading WayToTrail()
    {
        using var home = new Home(packaged: false, TimeProvider.System);
        Sample.EnterCourt();
        var clock = Stopwatch.StartNew();
        Messenger.Broadcast(MainCityEventType.CLICK_BUILDING, "16");
        Sample.PlayUntil("TrailPlace ~= nil and TrailPlace.HeroCell() ~= nil");
        return clock.Elapsed.TotalMilliseconds;
    }
}
