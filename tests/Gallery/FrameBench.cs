/*
 * Measures one scene, "load" unless another is chosen, and prints its frame times and allocations.
 * Run opens the window first, because Measure needs a current graphics device, and returns 1 if
 * that fails.
 */
using System.Diagnostics;
using Engine;

namespace Gallery;

/// <summary>Runs a scene as fast as it goes and prints what a frame costs.</summary>
static class FrameBench
{
    const int WarmUp = 120, Measured = 300;

    public static int Run(Choice choice, GameOptions options)
    {
        if (GameWindow.Open(options) is { } fault)
        {
            Console.Error.WriteLine(fault);
            return 1;
        }
        foreach (var scene in GalleryScene.All)
            if (scene.Name == (choice.Scene ?? "load")) Measure(scene);
        GameWindow.Close();
        return 0;
    }

    static void Measure(GalleryScene scene)
    {
        World.Reset();
        scene.Build();
        // These frames run before any counter is read, so building and first use stay out of the
        // result.
        for (int i = 0; i < WarmUp; i++) World.Step(1 / 30f);

        var painter = GraphicsDevice.Current!.Painter;
        var whole = new double[Measured];
        var own = new double[Measured];
        long allocated = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < Measured; i++)
        {
            // DriverTicks is a running total, so the difference across the step is this frame's
            // share, which is taken off for the own time.
            long driver = painter.DriverTicks, began = Stopwatch.GetTimestamp();
            World.Step(1 / 30f);
            long took = Stopwatch.GetTimestamp() - began;
            (whole[i], own[i]) = (Milliseconds(took), Milliseconds(took - (painter.DriverTicks - driver)));
        }
        allocated = GC.GetAllocatedBytesForCurrentThread() - allocated;
        Array.Sort(whole);
        Array.Sort(own);
        // The arrays are sorted, so index 150 of 300 is the median and the last entry the worst
        // frame. The bytes are a mean.
        Console.WriteLine($"{scene.Name}: own time {own[Measured / 2]:0.00} ms a frame (worst {own[^1]:0.00}), with the graphics driver {whole[Measured / 2]:0.00} ms, allocated {allocated / Measured} bytes");
    }

    static double Milliseconds(long ticks) => ticks * 1000.0 / Stopwatch.Frequency;
}
