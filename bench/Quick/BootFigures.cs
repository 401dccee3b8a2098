using System.Diagnostics;
using System.Text;
using Engine;
using Engine.Tests;
using SQLiteWrapper;

namespace Bench.Quick;

/// <summary>What a start of the client waits for.</summary>
internal static class BootFigures
{
    public static readonly Figure[] Figures =
    [
        new("opening a bundle of 1 MB and reading an asset", 5, "ms", OpenBundle),
        new("update check of 20,000 files, nothing new", 300, "ms", CheckUpdate, IsCold: true),
    ];

    static Reading OpenBundle()
    {
        var noise = new byte[1 << 18];
        new Random(1).NextBytes(noise);
        var maker = new BundleMaker("big.vaskel");
        for (int i = 0; i < 4; i++)
            maker.Add("part" + i, "text", $"part{i}.txt", noise);
        string folder = Directory.CreateTempSubdirectory().FullName,
            file = maker.Write(folder);
        Reading time =
            Figure.Nanoseconds(n =>
            {
                while (n-- > 0)
                {
                    var bundle = Bundle.Open(file)!;
                    bundle.Load<TextAsset>("part2");
                    bundle.Unload();
                }
            }) / 1e6;
        Directory.Delete(folder, true);
        return time;
    }

    /// <summary>The work of all frames from the start of the asset service to the hand-over; waiting between them is left out.</summary>
    static Reading CheckUpdate()
    {
        string folder = Directory.CreateTempSubdirectory().FullName;
        Folders.Persistent = folder + "/persistent";
        Folders.Streaming = folder + "/streaming";
        SQLiteBase.sqliteInterface = new SqliteInterface();
        LoggerHelper.CurrentLogLevels = LogLevel.NONE;
        using var server = new FileServer();
        var release = new Release("1");
        for (int i = 0; i < 20_000; i++)
            release.Add("ver_res", "ui/prefab/panel" + i + ".vaskel", VerData.ResType.UI, Encoding.UTF8.GetBytes(i.ToString()));
        release.Package(listsOnly: true);
        release.Serve(server);
        Start(); // applies the packaged lists
        var time = Reading.Of(Enumerable.Range(0, 9).Select(_ => Start()));
        Figure.EmptyWorld();
        Directory.Delete(folder, true);
        return time;
    }

    static double Start()
    {
        Figure.EmptyWorld();
        var root = GameObject.NewElement("screen");
        root.SetActive(false);
        var screen = root.AddComponent<ResUpdate>();
        screen.info = screen.progressText = GameObject.NewElement("text", root.Transform).AddComponent<Text>();
        screen.foreGround = GameObject.NewElement("bar", root.Transform).AddComponent<Slider>();
        bool ready = false;
        screen.OnReady = () => ready = true;
        root.SetActive(true);
        new GameObject("gameroot").AddComponent<kq.res.AssetLoader2>();
        var work = new Stopwatch();
        while (!ready)
        {
            work.Start();
            World.Step(1 / 30f);
            work.Stop();
            Thread.Sleep(1);
        }
        return work.Elapsed.TotalMilliseconds;
    }
}
