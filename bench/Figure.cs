using System.Diagnostics;

namespace Bench;

/// <summary>
/// One line of the quick mode. A public static Figure[] field anywhere in this project is found by itself; each area
/// keeps its own in a file of the folder Quick.
/// </summary>
/// <param name="Demand">The most it may be; null for what only stands there for comparison.</param>
/// <param name="IsCold">Measures a first use, so it gets a process of its own.</param>
internal sealed record Figure(string Name, double? Demand, string Unit, Func<double> Measure, bool IsCold = false)
{
    /// <summary>Nanoseconds for one pass of a loop that runs as often as it is told: the best of several rounds, once compiled well.</summary>
    /// <param name="warmUp">Milliseconds; long calls need more of them until the compiler has seen enough.</param>
    public static double Nanoseconds(Action<int> loop, int warmUp = 250)
    {
        var clock = Stopwatch.StartNew();
        int count = 1;
        while (clock.ElapsedMilliseconds < warmUp)
        {
            long start = clock.ElapsedTicks;
            loop(count);
            if (clock.ElapsedTicks - start < Stopwatch.Frequency / 100)
                count *= 2;
        }
        double best = double.MaxValue;
        for (int round = 0; round < 15; round++)
        {
            long start = Stopwatch.GetTimestamp();
            loop(count);
            best = Math.Min(best, Stopwatch.GetElapsedTime(start).TotalNanoseconds / count);
        }
        return best;
    }
}
