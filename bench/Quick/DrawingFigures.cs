/*
 * Lists the figures that need a window, all marked IsCold. Most pass a scene builder to
 * LoadedFrame, which opens and closes the window itself. FirstFrame opens its own and measures
 * from the start of the process.
 */
using System.Diagnostics;
using Engine;
using Gallery.Shown;

namespace Bench.Quick;

internal static class DrawingFigures
{
    public static readonly Figure[] Figures =
    [
        new("own work of a frame: 20,000 sprites, 50 models, ...", 2, "ms", () => LoadedFrame.OwnTime(Map), IsCold: true),
        new("  allocated by it", 0, "B", () => LoadedFrame.Allocated(Map), IsCold: true),
        new("own work: 20,000 moving sprites, 100 come and go", 2, "ms", () => LoadedFrame.OwnTime(Swarm), IsCold: true),
        new("  allocated by the moving sprites", 0, "B", () => LoadedFrame.Allocated(Swarm), IsCold: true),
        new("processor time of 120 figures with shadows", null, "ms", () => LoadedFrame.ProcessorTime(Army), IsCold: true),
        new("first frame of the window after the process start", 700, "ms", FirstFrame, IsCold: true),
    ];

    private static void Map() => LoadedWorld.Build();

    private static void Swarm() => Crowds.Swarm();

    private static void Army() => Crowds.Army();

    private static Reading FirstFrame()
    {
        // Open returns null on success and otherwise a message, which becomes the exception.
        // Without a DISPLAY variable the window is offscreen.
        if (GameWindow.Open(new GameOptions { Offscreen = Environment.GetEnvironmentVariable("DISPLAY") is null }) is { } fault)
            throw new InvalidOperationException(fault);
        Figure.EmptyWorld();
        new GameObject("camera").AddComponent<Camera>();
        World.Step(0.03f);
        // StartTime is local time, hence DateTime.Now. The span includes all that the process did
        // earlier, so the value fits the figure's name only in a fresh process.
        return (DateTime.Now - Process.GetCurrentProcess().StartTime).TotalMilliseconds;
    }
}
