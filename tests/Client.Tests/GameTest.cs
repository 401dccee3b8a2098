using System.Diagnostics;
using Engine;
using kq.res;
using SQLiteWrapper;
using Xunit;

/// <summary>An empty world with folders of its own for each test, as the first start of the client finds it.</summary>
public abstract class GameTest : IDisposable
{
    /// <summary>Part of the error that the engine logs for a bundle whose file is missing.</summary>
    protected const string NoSuchFile = "Could not find";

    /// <summary>The clock of the timer services, which stands still unless the test moves it, mostly with <see cref="Pass"/>.</summary>
    protected static HandClock clock = new();

    protected readonly string Folder = TestRun.NewFolder();

    /// <summary>The client's own error lines.</summary>
    protected readonly List<string> Errors = [];

    static ErrorWatch watch = null!;

    protected GameTest()
    {
        World.Reset();
        TimerClock.Source = clock = new HandClock();
        Folders.Persistent = Folder + "/persistent";
        Folders.Streaming = Folder + "/streaming";
        Directory.CreateDirectory(Folders.Streaming);
        SQLiteBase.sqliteInterface ??= new SqliteInterface();
        ResetServices();
        LoggerHelper.CurrentLogLevels = ClientErrorWatch.Failures;
        Log.Filter = LogFilter.Everything; // a start of the client in an earlier test may have narrowed the filter
        LoggerHelper.OnLog += Keep;
        watch = new ClientErrorWatch();
    }

    protected static string Writable => FileUtilNew.GetPersisitPath();

    public virtual void Dispose()
    {
        LoggerHelper.OnLog -= Keep;
        ResetServices();
        World.Reset();
        Prefs.Save();
        LoggerHelper.CloseFiles();
        TestRun.Delete(Folder);
        watch.Dispose();
        if (watch.Complaint() is { } complaint)
            Assert.Fail(complaint);
    }

    /// <summary>For each text, an error that contains it has to be logged in this test. Any undeclared error fails the test.</summary>
    protected void ExpectError(params string[] texts) => Array.ForEach(texts, watch.Expect);

    /// <summary>Allows errors that may or may not come, as workers happen to run.</summary>
    protected void AllowError(params string[] texts) => Array.ForEach(texts, watch.Allow);

    /// <summary>Allows the errors of missing bundles, for tests whose client asks for bundles that the test has no use for.</summary>
    protected void AllowMissingBundles() =>
        AllowError("failed to get url:", "failed to load bundle:", "failed to get assetbundle", "failed to load assetbundle", NoSuchFile);

    /// <summary>
    /// Steps frames of <paramref name="frame"/> seconds until <paramref name="done"/> is true; workers get real time meanwhile, on a busy
    /// computer a lot. Timers get only 1 ms a frame: calls for the next frame run, and time-outs stay far away.
    /// </summary>
    protected static void StepUntil(Func<bool> done, string what = "nothing came", float frame = 0.01f)
    {
        var patience = TimeSpan.FromSeconds(60);
        var longestFrame = TimeSpan.FromSeconds(0.1); // a longer one was held up by the computer, and does not use up the patience
        var waited = TimeSpan.Zero;
        int frames = 0;
        for (long start = Stopwatch.GetTimestamp(); !done(); start = Stopwatch.GetTimestamp())
        {
            if (waited > patience)
                Assert.Fail($"{what}, in {frames} frames\n{DescribeScreen()}");
            clock.Advance(1);
            World.Step(frame);
            Thread.Sleep(1);
            frames++;
            var passed = Stopwatch.GetElapsedTime(start);
            waited += passed < longestFrame ? passed : longestFrame;
        }
    }

    /// <summary>Starts the asset service and returns it as soon as both roots have announced their lists.</summary>
    protected static AssetLoader2 StartAssets()
    {
        var loader = new GameObject("gameroot").AddComponent<AssetLoader2>();
        var ready = new List<string>();
        Messenger.AddListener<string>(AssetLoader2.LOAD_MANIFEST_READY, ready.Add);
        StepUntil(() => ready.Count == 2, "no manifests");
        Assert.Equal([AssetLoader2.kResPath, AssetLoader2.kUIPath], ready.Order());
        return loader;
    }

    /// <summary>Returns the bytes of the database file that these statements make.</summary>
    protected byte[] MakeDatabase(string statements)
    {
        string file = Folder + "/made.db";
        File.Delete(file);
        Execute(file, statements);
        return File.ReadAllBytes(file);
    }

    protected static void Execute(string file, string statements)
    {
        var db = new SQLiteBase(file, false);
        db.ExecuteNonQuery(statements);
        db.CloseDatabase();
    }

    /// <summary>Runs a query on a database file and returns the last column of the first row.</summary>
    protected static string ReadText(string file, string query)
    {
        var db = new SQLiteBase(file, true);
        string value = "";
        using (var reader = db.ExecuteQuery(query))
            if (reader.Step())
                reader.ReadRow((_, found, _) => value = found.Text);
        db.CloseDatabase();
        return value;
    }

    /// <summary>Lets time pass for the world and for the timers, in frames of this length; the last one may be shorter.</summary>
    protected static void Pass(float seconds, float frame = 0.05f)
    {
        int step = (int)MathF.Round(frame * 1000);
        for (int left = (int)MathF.Round(seconds * 1000); left > 0; left -= step)
        {
            int milliseconds = Math.Min(left, step);
            clock.Advance(milliseconds);
            World.Step(milliseconds / 1000f);
        }
    }

    /// <summary>Returns the texts on the screen and the errors so far, declared ones too: they tell what a test waits for in vain.</summary>
    static string DescribeScreen()
    {
        var texts = Scenes.Roots.SelectMany(root => root.GetComponentsInChildren<Text>()).Where(text => text.text != "");
        var shown = texts.Select(text => $"Shown: {text.Name}: {text.text}");
        var logged = watch.Logged().Select(error => "Logged: " + error.Split('\n')[0]);
        return string.Join('\n', shown.Concat(logged));
    }

    static void ResetServices()
    {
        ClientState.Reset();
        UpwardCalls.Connect();

        // settings of the process, which a restart keeps
        Messenger.luaCallback = null;
        UILayer.AddEffectLayers = UILayer.SetUILayer = 0;
        AssetLoader2.dbVer = null;
        AssetLoader2.debugRes = false;
        GameConfig.resBaseUrl = GameConfig.dataBaseUrl = GameConfig.dbBaseUrl = GameConfig.biReportUrl = null;
        GameConfig.baseUrl = GameConfig.baseConfigUrl = GameConfig.serverUrl = GameConfig.srvListUrl = null;
        foreach (var setting in typeof(CustomConfig).GetProperties())
            setting.SetValue(null, null);
    }

    void Keep(string line, LogLevel level)
    {
        if (level is LogLevel.ERROR or LogLevel.CRITICAL)
            lock (Errors)
                Errors.Add(line);
    }
}
