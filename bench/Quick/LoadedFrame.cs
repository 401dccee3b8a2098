using System.Diagnostics;
using Engine;
using Gallery.Shown;

namespace Bench.Quick;

/// <summary>Whole frames of a full map. What the graphics driver takes is left out: without a card it draws by itself.</summary>
internal static class LoadedFrame
{
    private const int Warm = 150, Frames = 200;

    public static (double Milliseconds, long Bytes) Measure()
    {
        if (GameWindow.Open(new GameOptions { Offscreen = true, Width = 320, Height = 180 }) is { } fault) throw new InvalidOperationException(fault);
        World.Reset();
        LoadedWorld.Build();
        for (int i = 0; i < Warm; i++) World.Step(1 / 30f);

        var device = GraphicsDevice.Current!;
        var own = new double[Frames];
        long bytes = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < Frames; i++)
        {
            long driver = device.DriverTicks, start = Stopwatch.GetTimestamp();
            World.Step(1 / 30f);
            own[i] = (Stopwatch.GetTimestamp() - start - (device.DriverTicks - driver)) * 1000.0 / Stopwatch.Frequency;
        }
        bytes = GC.GetAllocatedBytesForCurrentThread() - bytes;
        Array.Sort(own);
        GameWindow.Close();
        return (own[Frames / 10], bytes / Frames);   // other programs disturb the rest
    }
}
