using System.Diagnostics;
using Engine;

namespace Gallery;

/// <summary>What whole frames of a scene cost. Times are milliseconds, of the median frame unless said otherwise.</summary>
/// <param name="Own">The frame time without the graphics driver, which draws in software when there is no card.</param>
/// <param name="OwnSlow">The 95th percentile of the own time.</param>
/// <param name="OwnSlowest">The 99th percentile of the own time.</param>
/// <param name="Whole">The frame time with the driver.</param>
/// <param name="Processor">The mean processor time of all threads together.</param>
/// <param name="Bytes">The bytes that the main thread allocates in the mean frame.</param>
/// <param name="SteadyBytes">The bytes that the main thread allocates in the median frame.</param>
readonly record struct FrameCost(
    double Own,
    double OwnSlow,
    double OwnSlowest,
    double Whole,
    double Processor,
    long Bytes,
    long SteadyBytes,
    long DrawCalls
)
{
    const int WarmUp = 150;
    const int Frames = 200;

    /// <summary>Builds the scene and measures its frames. A window must be open.</summary>
    public static FrameCost Of(Action build)
    {
        World.Reset();
        build();
        for (int i = 0; i < WarmUp; i++)
            World.Step(1 / 30f);

        var device = GraphicsDevice.Current!;
        var own = new double[Frames];
        var whole = new double[Frames];
        var bytes = new long[Frames];
        var processor = Environment.CpuUsage.TotalTime;
        long calls = device.Painter.DrawCalls;
        for (int i = 0; i < Frames; i++)
        {
            long allocated = GC.GetAllocatedBytesForCurrentThread();
            long driver = device.DriverTicks;
            long start = Stopwatch.GetTimestamp();
            World.Step(1 / 30f);
            Finish(device);
            long took = Stopwatch.GetTimestamp() - start;
            own[i] = Milliseconds(took - (device.DriverTicks - driver));
            whole[i] = Milliseconds(took);
            bytes[i] = GC.GetAllocatedBytesForCurrentThread() - allocated;
        }
        processor = Environment.CpuUsage.TotalTime - processor;
        Array.Sort(own);
        Array.Sort(whole);
        Array.Sort(bytes);
        return new(
            Own: own[Frames / 2],
            OwnSlow: own[Frames * 95 / 100],
            OwnSlowest: own[Frames * 99 / 100 - 1],
            Whole: whole[Frames / 2],
            Processor: processor.TotalMilliseconds / Frames,
            Bytes: bytes.Sum() / Frames,
            SteadyBytes: bytes[Frames / 2],
            DrawCalls: (device.Painter.DrawCalls - calls) / Frames
        );
    }

    /// <summary>Waits for the driver. Offscreen nothing else does, and a software driver would skip pictures that nobody reads.</summary>
    static void Finish(GraphicsDevice device)
    {
        long began = Stopwatch.GetTimestamp();
        device.Gl.Finish();
        device.CountDriver(began);
    }

    static double Milliseconds(long ticks) => ticks * 1000.0 / Stopwatch.Frequency;
}
