using System.Diagnostics;
using System.Numerics;
using Engine;
using kq.anim;
using kq.config;
using Walks;

namespace Bench.Quick;

/// <summary>The floating texts, and the recorded battle in the real game, with the sample content and server.</summary>
internal static class WholeBattleFigures
{
    private const int Texts = 100;
    private const int Units = 10;
    private const float Frame = 1 / 30f;

    /// <summary>
    /// The most texts that start in one frame: enough to replace those that end, and few enough that they do not all end together.
    /// </summary>
    private const int NewInAFrame = 3;

    private const string UseSkills = """
        for _, unit in ipairs(Battle.AllUnits()) do
          if Battle.canSkill and unit.anger >= unit.angerMax then Battle.UseSkill(unit) end
        end
        """;

    public static readonly Figure[] All =
    [
        new("100 floating texts, a frame", 0.2, "ms", () => BattleFigures.InBattle(() => Figure.Nanoseconds(FloatingTexts(), 1500)) / 1e6),
        new("  allocated by them", 0, "B", () => BattleFigures.InBattle(() => Figure.Bytes(FloatingTexts()))),
        new("own work of a frame of the recorded battle, 99th percentile", 8, "ms", RecordedBattle, IsCold: true),
    ];

    /// <summary>
    /// Returns a loop of frames in which some texts begin, as many end, and the camera that they follow moves. The pool is full.
    /// </summary>
    private static Action<int> FloatingTexts()
    {
        var camera = new GameObject("Main Camera").AddComponent<Camera>();
        camera.IsMain = true;
        new GameObject("CameraUI").AddComponent<Camera>().Orthographic = true;
        var root = GameObject.NewElement("poptexroot");
        root.AddComponent<Canvas>();
        var player = root.AddComponent<PopTextPlayer>();
        var font = ConfigAsset.Instance.GetById<FightFloatingFontConfig>(1);
        int frame = 0;

        void Frames(int count)
        {
            for (int end = frame + count; frame < end; frame++)
            {
                int unit = frame % Units;
                for (int added = 0; added < NewInAFrame && root.Transform.ChildCount < Texts; added++)
                    player.AddPopTextNew((uint)unit, 1, "1234", new Vector3(unit, 2, 0), font);
                camera.Transform.Position = new Vector3(frame % 2, 8, -14);
                World.Step(Frame);
            }
        }

        Frames(500);
        if (root.Transform.ChildCount < Texts * 0.9)
            throw new InvalidOperationException($"only {root.Transform.ChildCount} texts are shown");
        return Frames;
    }

    /// <summary>
    /// Measures the battle's frames from the end of loading to the result panel, at the speed of play. The graphics driver's time is left
    /// out.
    /// </summary>
    private static Reading RecordedBattle()
    {
        using var home = new Home(packaged: false, TimeProvider.System);
        if (
            GameWindow.Open(
                new GameOptions
                {
                    Offscreen = true,
                    Width = 640,
                    Height = 360,
                }
            ) is
            { } fault
        )
            throw new InvalidOperationException(fault);
        World.Reset();
        Sample.EnterCourt();
        Sample.Run("Battle.Challenge()");
        Sample.PlayUntil("Battle.stage == 1");

        var own = new List<double>();
        var device = GraphicsDevice.Current!;
        var clock = Stopwatch.StartNew();
        while (Sample.Run("return BattleWinView ~= nil") is not [true])
        {
            if (own.Count * Frame > 120)
                throw new TimeoutException("the battle does not end");
            Sample.Run(UseSkills);
            long driver = device.DriverTicks;
            long start = Stopwatch.GetTimestamp();
            World.Step(Frame);
            own.Add(Stopwatch.GetElapsedTime(start + device.DriverTicks - driver).TotalMilliseconds);
            Thread.Sleep(TimeSpan.FromSeconds(Math.Max(0, own.Count * Frame - clock.Elapsed.TotalSeconds)));
        }
        GameWindow.Close();
        own.Sort();
        return own[own.Count * 99 / 100];
    }
}
