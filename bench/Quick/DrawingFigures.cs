using System.Diagnostics;
using Engine;

namespace Bench.Quick;

internal static class DrawingFigures
{
    public static readonly Figure[] Figures =
    [
        new("own work of a frame: 20,000 sprites, 50 models, ...", 2, "ms", () => LoadedFrame.Measure().Milliseconds, IsCold: true),
        new("  allocated by it", 0, "bytes", () => LoadedFrame.Measure().Bytes, IsCold: true),
        new("first frame of the window after the process start", 700, "ms", FirstFrame, IsCold: true),
    ];

    private static Reading FirstFrame()
    {
        if (GameWindow.Open(new GameOptions { Offscreen = Environment.GetEnvironmentVariable("DISPLAY") is null }) is { } fault)
            throw new InvalidOperationException(fault);
        Figure.EmptyWorld();
        new GameObject("camera").AddComponent<Camera>();
        World.Step(0.03f);
        return (DateTime.Now - Process.GetCurrentProcess().StartTime).TotalMilliseconds;
    }
}
