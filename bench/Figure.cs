using System.Diagnostics;

namespace Bench;

/// <summary>
/// One line of the quick mode. A public static Figure[] field anywhere in this project is found by itself; each area
/// keeps its own in a file of the folder Quick.
/// </summary>
/// <param name="Demand">The highest median that passes; null for a figure that is only printed for comparison.</param>
/// <param name="IsCold">The figure measures a first use, so it gets a process of its own.</param>
internal sealed record Figure(string Name, double? Demand, string Unit, Func<Reading> Measure, bool IsCold = false)
{
    /// <summary>Whether the figure is a time, which depends on the machine, and not an amount.</summary>
    public bool IsTime => Unit is "ms" or "µs" or "ns";

    const int Rounds = 40;
    const int Stretches = 15;
    const int FramesInStretch = 100;

    /// <summary>
    /// The name of the process that measures this figure; figures with the same name share one, in their order. Null for the main process.
    /// </summary>
    public string? Process { get; init; } = IsCold ? Name : null;

    /// <summary>
    /// Measures the nanoseconds of one pass of a loop, over many rounds and after a warm-up. The loop is given its number of passes.
    /// </summary>
    /// <param name="warmUp">The warm-up in milliseconds; long calls need more until the JIT compiler has optimised them.</param>
    public static Reading Nanoseconds(Action<int> loop, int warmUp = 250)
    {
        var clock = Stopwatch.StartNew();
        int count = 1;
        while (clock.ElapsedMilliseconds < warmUp)
        {
            long start = clock.ElapsedTicks;
            loop(count);
            if (clock.ElapsedTicks - start < Stopwatch.Frequency / 200)
                count *= 2;
        }
        var rounds = new double[Rounds];
        for (int round = 0; round < Rounds; round++)
        {
            long start = Stopwatch.GetTimestamp();
            loop(count);
            rounds[round] = Stopwatch.GetElapsedTime(start).TotalNanoseconds / count;
        }
        return Reading.Of(rounds);
    }

    /// <summary>
    /// Measures the bytes that this thread allocates in one frame, over several stretches of frames. Rare work, such as the asset service's
    /// sweep every 30 s, spoils single stretches and not the median; whatever allocates at least every hundred frames spoils all.
    /// </summary>
    public static Reading Bytes(Action<int> frames)
    {
        var stretches = new double[Stretches];
        for (int stretch = 0; stretch < Stretches; stretch++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            frames(FramesInStretch);
            stretches[stretch] = (double)(GC.GetAllocatedBytesForCurrentThread() - before) / FramesInStretch;
        }
        return Reading.Of(stretches);
    }

    /// <summary>Resets the client and the engine, so that nothing of an earlier measurement is left.</summary>
    public static void EmptyWorld()
    {
        ClientState.Reset();
        Engine.World.Reset();
    }
}
