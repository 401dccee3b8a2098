using System.Diagnostics;

namespace Bench;

/// <summary>Tells how fast this machine is now, by a fixed piece of work that has nothing to do with the client.</summary>
internal static class Machine
{
    /// <summary>The milliseconds that the work takes on the idle machine whose figures the ceilings were set by.</summary>
    const double Usual = 1;

    const int Rounds = 400;

    /// <summary>
    /// Returns how many times slower than usual the machine is, at least 1. The mean counts, and not the median, since it also has the time
    /// that other programs take away.
    /// </summary>
    public static double Slowness()
    {
        var random = new Random(1);
        int[] numbers = [.. Enumerable.Range(0, 20_000).Select(_ => random.Next())];
        int[] sorted = new int[numbers.Length];
        for (int i = 0; i < Rounds; i++)
            Sort();
        long start = Stopwatch.GetTimestamp();
        for (int i = 0; i < Rounds; i++)
            Sort();
        return Math.Max(1, Stopwatch.GetElapsedTime(start).TotalMilliseconds / Rounds / Usual);

        void Sort()
        {
            numbers.CopyTo(sorted, 0);
            Array.Sort(sorted);
        }
    }
}
