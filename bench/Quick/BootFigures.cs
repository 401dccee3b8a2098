/*
 * Measures bundle opening and the client's update check, from a local file server. OpenBundle
 * stands alone; the other figures run inside WithServer, which prepares empty folders, settings
 * and the server. They serve a Release and call Start, which runs the update screen frame by frame
 * until it reports that it is ready. What an earlier Start stored in the folders is still there
 * for the next one, and the checks with nothing new rely on that.
 */
using System.Diagnostics;
using System.Text;
using Engine;
using Engine.Tests;
using SQLiteWrapper;

namespace Bench.Quick;

/// <summary>The times of the steps that the client's start waits for.</summary>
internal static class BootFigures
{
    public static readonly Figure[] Figures =
    [
        new("opening a bundle of 1 MB and reading an asset", 5, "ms", OpenBundle),
        new("update check of 20,000 files, nothing new", 300, "ms", CheckUpdate, IsCold: true),
        new("update check of 3,000 stored scripts, nothing new", 300, "ms", CheckStoredScripts, IsCold: true),
        new("update of 1,000 small scripts from this computer", null, "ms", UpdateSmallFiles, IsCold: true),
    ];

    static Reading OpenBundle()
    {
        // Four parts of 2^18 bytes make 1 MB. Random bytes hardly compress, and the fixed seed
        // gives the same content in each run.
        var noise = new byte[1 << 18];
        new Random(1).NextBytes(noise);
        var maker = new BundleMaker("big.vaskel");
        for (int i = 0; i < 4; i++)
            maker.Add("part" + i, "text", $"part{i}.txt", noise);
        string folder = Directory.CreateTempSubdirectory().FullName;
        string file = maker.Write(folder);
        Reading time =
            Figure.Nanoseconds(n =>
            {
                // Only one of the four parts is loaded, so a pass shows what it costs to reach a
                // single asset in a large bundle.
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

    /// <summary>
    /// Measures the work of all frames from the start of the asset service to the hand-over; waiting between them is left out.
    /// </summary>
    static Reading CheckUpdate() =>
        WithServer(server =>
        {
            var release = new Release("1");
            for (int i = 0; i < 20_000; i++)
                release.Add("ver_res", "ui/prefab/panel" + i + ".vaskel", VerData.ResType.UI, Encoding.UTF8.GetBytes(i.ToString()));
            release.Package(listsOnly: true);
            release.Serve(server);
            Start(); // applies the packaged lists
            // Nine starts are measured; the one above is left out, as it does work that these find
            // done.
            return Reading.Of(Enumerable.Range(0, 9).Select(_ => Start()));
        });

    static Reading CheckStoredScripts() =>
        WithServer(server =>
        {
            // The version stays the same for all starts, so after the first download the nine
            // measured ones find nothing new.
            Scripts(3000, version: 1).Serve(server);
            Start(); // downloads the scripts
            return Reading.Of(Enumerable.Range(0, 9).Select(_ => Start()));
        });

    /// <summary>Measures an update in wall-clock time: most of that is waiting for the disk, so the figure has no demand.</summary>
    static Reading UpdateSmallFiles() =>
        WithServer(server =>
        {
            var times = new List<double>();
            // The version is part of each script's text, so each release changes all 1,000 scripts
            // and every start has to fetch them again.
            for (int version = 1; version <= 3; version++)
            {
                Scripts(1000, version).Serve(server);
                // This clock runs around the whole of Start, with its set-up and sleeps, and
                // Start's own result is not used.
                long began = Stopwatch.GetTimestamp();
                Start();
                times.Add(Stopwatch.GetElapsedTime(began).TotalMilliseconds);
            }
            return Reading.Of(times);
        });

    static Release Scripts(int count, int version)
    {
        var release = new Release(version.ToString());
        // The Lua comment of 2,000 letters gives each script its size: "return 2 -- " and the
        // letters make 2,012 characters.
        for (int i = 0; i < count; i++)
            release.Add("ver_data", $"lua/script{i}.lua", VerData.ResType.LUA, $"return {version} -- " + new string('x', 2000));
        return release;
    }

    static Reading WithServer(Func<FileServer, Reading> measure)
    {
        string folder = Directory.CreateTempSubdirectory().FullName;
        Folders.Persistent = folder + "/persistent";
        Folders.Streaming = folder + "/streaming";
        SQLiteBase.sqliteInterface = new SqliteInterface();
        LoggerHelper.CurrentLogLevels = LogLevel.NONE;
        GameConfig.downMax = "100"; // no question before a download
        using var server = new FileServer { KeepsConnections = true };
        var time = measure(server);
        // The client is reset before its folder is deleted.
        Figure.EmptyWorld();
        Directory.Delete(folder, true);
        return time;
    }

    /// <summary>
    /// Builds a new update screen in an emptied world and returns the milliseconds spent inside
    /// World.Step, summed over all frames.
    /// </summary>
    static double Start()
    {
        Figure.EmptyWorld();
        var root = GameObject.NewElement("screen");
        // The screen stays inactive until its widgets and OnReady are set, so that it does not
        // begin without them.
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
            // The pause gives the server and other threads time to work. The stopwatch is halted
            // here, so it does not count.
            Thread.Sleep(1);
        }
        return work.Elapsed.TotalMilliseconds;
    }
}
