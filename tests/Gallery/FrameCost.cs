using System.Diagnostics;
using Engine;

namespace Gallery;

/// <summary>
/// What whole frames of a scene cost: the engine's own time, that with the graphics driver, which without a card draws by itself, and
/// the bytes that are allocated. Milliseconds of the median frame; <c>OwnSlow</c> is the 95th percentile, <c>Processor</c> the mean time of
/// all threads together.
/// </summary>
readonly record struct FrameCost(double Own, double OwnSlow, double Whole, double Processor, long Bytes)
{
    const int WarmUp = 150,
        Frames = 200;

    /// <summary>Needs a window.</summary>
    public static FrameCost Of(Action build)
    {
        World.Reset();
        build();
        for (int i = 0; i < WarmUp; i++)
            World.Step(1 / 30f);

        var device = GraphicsDevice.Current!;
        double[] own = new double[Frames],
            whole = new double[Frames];
        var processor = Environment.CpuUsage.TotalTime;
        long bytes = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < Frames; i++)
        {
            long driver = device.DriverTicks,
                start = Stopwatch.GetTimestamp();
            World.Step(1 / 30f);
            Finish(device);
            long took = Stopwatch.GetTimestamp() - start;
            (own[i], whole[i]) = (Milliseconds(took - (device.DriverTicks - driver)), Milliseconds(took));
        }
        bytes = GC.GetAllocatedBytesForCurrentThread() - bytes;
        processor = Environment.CpuUsage.TotalTime - processor;
        Array.Sort(own);
        Array.Sort(whole);
        return new(own[Frames / 2], own[Frames * 95 / 100], whole[Frames / 2], processor.TotalMilliseconds / Frames, bytes / Frames);
    }

    /// <summary>Without a display nothing waits for a picture, and software leaves out those that the next frame clears away.</summary>
    static void Finish(GraphicsDevice device)
    {
        long began = Stopwatch.GetTimestamp();
        device.Gl.Finish();
        device.CountDriver(began);
    }

    static double Milliseconds(long ticks) => ticks * 1000.0 / Stopwatch.Frequency;
}
