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

    private static double FirstFrame()
    {
        double shown = 0;
        GameWindow.Run(new GameOptions { Offscreen = Environment.GetEnvironmentVariable("DISPLAY") is null }, () =>
        {
            new GameObject("camera").AddComponent<Camera>();
            new GameObject("clock").AddComponent<Clock>().Shown = () => shown = (DateTime.Now - Process.GetCurrentProcess().StartTime).TotalMilliseconds;
        });
        return shown;
    }

    private sealed class Clock : Component
    {
        private int frames;
        public Action Shown = null!;

        protected override void OnUpdate()
        {
            if (++frames < 2) return;
            // the first frame stands on the screen since a moment
            Shown();
            World.Quit();
        }
    }
}
