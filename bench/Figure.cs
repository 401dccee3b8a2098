using System.Diagnostics;

namespace Bench;

/// <summary>
/// One line of the quick mode. A public static Figure[] field anywhere in this project is found by itself; each area
/// keeps its own in a file of the folder Quick.
/// </summary>
/// <param name="Demand">The most that its median may be; null for what only stands there for comparison.</param>
/// <param name="IsCold">Measures a first use, so it gets a process of its own.</param>
internal sealed record Figure(string Name, double? Demand, string Unit, Func<Reading> Measure, bool IsCold = false)
{
    const int Rounds = 40;
    const int Stretches = 15;
    const int FramesInStretch = 100;

    /// <summary>The name of the process in which it is measured, after the figures before it that give the same; null for the main one.</summary>
    public string? Process { get; init; } = IsCold ? Name : null;

    /// <summary>Nanoseconds for one pass of a loop that runs as often as it is told: over many rounds, once compiled well.</summary>
    /// <param name="warmUp">Milliseconds; long calls need more of them until the compiler has seen enough.</param>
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
    /// Bytes that this thread allocates in one frame, over several stretches of frames. Rare work, such as the asset service's sweep
    /// every 30 s, spoils single stretches and not the median; whatever allocates at least every hundred frames spoils all.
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

    /// <summary>Ends whatever an earlier measurement has left.</summary>
    public static void EmptyWorld()
    {
        ClientState.Reset();
        Engine.World.Reset();
    }
}
