using Engine;
using Gallery;

namespace Bench.Quick;

/// <summary>Whole frames of full scenes, in a window of their own.</summary>
internal static class LoadedFrame
{
    /// <summary>
    /// Measures the client's own time in a frame. The graphics driver's time is left out: without a card the driver draws in software.
    /// </summary>
    public static Reading OwnTime(Action build)
    {
        var cost = Measure(build, 320, 180);
        return new(cost.Own, cost.OwnSlow);
    }

    public static Reading Allocated(Action build) => Measure(build, 320, 180).Bytes;

    /// <summary>
    /// Measures the processor time of a frame in all threads, the driver's included. Other programs disturb processor time less than
    /// wall-clock time.
    /// </summary>
    public static Reading ProcessorTime(Action build) => Measure(build, 1280, 720).Processor;

    public static FrameCost Measure(Action build, int width, int height)
    {
        var options = new GameOptions
        {
            Offscreen = true,
            Width = width,
            Height = height,
        };
        if (GameWindow.Open(options) is { } fault)
            throw new InvalidOperationException(fault);
        var cost = FrameCost.Of(build);
        GameWindow.Close();
        return cost;
    }
}
