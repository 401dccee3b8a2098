/*
 * Runs the real start of the client, from BuiltinFiles.Start to the message that shows the login,
 * on loose files in a test folder. The constructor writes the bundles, settings and stub Lua
 * modules that the start needs; the stubs only record which of their functions were called. Run
 * then steps frames until the login is announced, and Restart does the same for a running client.
 * The tests build on these two to check order, connection, restarts and built-in assets.
 */
using System.Diagnostics;
using Engine;
using kq.config;
using kq.res;
using ProtoCmd;
using SQLiteWrapper;
using Xunit;

/// <summary>The whole client from its first scene to the login, with loose files as developers have them.</summary>
public sealed class StartTests : GameTest
{
    /// <summary>
    /// Each of the two asset roots sends this message with its name, "ui" or "res", as the first
    /// argument.
    /// </summary>
    const string Ready = AssetLoader2.LOAD_MANIFEST_READY;
    /// <summary>
    /// Login messages since the start or since the last Restart, which sets it back to 0.
    /// </summary>
    int logins;

    public StartTests()
    {
        Folders.Persistent = Folder + "/100%41 #1?"; // players choose any folder, and an address would read these characters otherwise
        // the content ends where the login begins
        AllowMissingBundles();
        AllowError("'ctrl.denglujiemian.LoginCtrl' not found", "SetDebugShow file is not found");
        new BundleFolder("ui", loose: true)
            .Add("prefab/denglujiemian/versioncheck.vaskel", [], m => m.Add("versioncheck", "template", Release.UpdateScreen))
            .Add("atlasnew/icons.vaskel", [], m => m.AddSprites("red"))
            .Finish();
        // This root holds no bundles, yet it has to exist, since the login waits for the
        // announcements of both roots.
        new BundleFolder("res", loose: true).Finish();
        Write("custom.cfg", """{"debuglua":"true","debugres":"true"}""");
        Write("server.cfg", " server = 127.0.0.9 \nport=9101\nzone=3\nserver\n");
        // Each stub is a global table named after the last part of its path. Looking up a missing
        // member yields a function that appends "Module.name" to the shared list calls, so
        // CmdHandler.Init() adds "CmdHandler.Init". Open, Destory and Init are also stored as real
        // fields, so that a lookup that bypasses the metatable finds them.
        foreach (
            string module in new[]
            {
                "service/ConfigAsset",
                "service/CmdHandler",
                "service/UIController",
                "service/LuaCustomConfig",
                "service/PlayerBIControler",
                "UpdateQueue",
            }
        )
            Write(
                "lua/" + module + ".lua",
                $$"""
                calls = calls or {}
                {{Path.GetFileName(module)}} = setmetatable({}, {__index = function(t, name)
                  return function() calls[#calls + 1] = "{{Path.GetFileName(module)}}." .. name end
                end})
                for _, name in ipairs {"Open", "Destory", "Init"} do {{Path.GetFileName(module)}}[name] = {{Path.GetFileName(
                    module
                )}}[name] end
                function Calls() return table.concat(calls, " ") end
                """
            );
        new SQLiteBase(Writable + "/data.db", false).CloseDatabase();
    }

    static void Write(string name, string text)
    {
        string file = Writable + "/" + name;
        // Names such as "lua/service/CmdHandler.lua" lie in folders that do not exist yet.
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, text);
    }

    /// <summary>
    /// Has to be called anew after each restart, which drops the listeners of the run before.
    /// </summary>
    void Listen() => Messenger.AddListener("uilayer.show.login", () => logins++);

    void Run()
    {
        // The listener comes before the start, so that no login message can be missed.
        Listen();
        BuiltinFiles.Start();
        StepUntil(() => logins > 0, "no login");
    }

    /// <summary>
    /// Returns the recorded calls in order, separated by blanks. It needs a running LuaManager and
    /// the global function Calls from the stubs.
    /// </summary>
    static string ScriptCalls() => (string)LuaManager.Instance!.CallFunction("Calls")![0]!;

    [Fact]
    public void At_the_end_of_the_program_the_scripts_write_their_last_records()
    {
        // Both tables borrow their function from the ConfigAsset stub, so their calls are recorded
        // under that name: "ConfigAsset.CreateLog" below stands for CustomLuaProfiler and
        // "ConfigAsset.WriteData" for RecordPlayerAction.
        Write(
            "lua/Farewell.lua",
            "CustomLuaProfiler = { CreateLog = ConfigAsset.CreateLog } RecordPlayerAction = { WriteData = ConfigAsset.WriteData }"
        );
        Run();
        LuaManager.Instance!.Require("Farewell");
        GameConfig.isOpenAllClickRecord = true;
        World.TellQuit();
        Assert.EndsWith("ConfigAsset.CreateLog ConfigAsset.Destory ConfigAsset.WriteData", ScriptCalls());
    }

    /// <summary>The other steps of the start and the two roots' announcements come in any order.</summary>
    [Theory]
    [InlineData("ui res", "")]
    [InlineData("ui", "res")]
    [InlineData("res", "ui")]
    [InlineData("", "ui res")]
    [InlineData("", "res ui")]
    public void The_login_is_shown_once_whatever_comes_last(string early, string late)
    {
        bool holding = false;
        // A result other than null keeps the message from its listeners. With early "ui" and late
        // "res", the announcement of "ui" passes and that of "res" is held back until it is
        // broadcast by hand below.
        Messenger.luaCallback = (name, args) => holding && name == Ready && !early.Contains((string)args[0]!) ? "held back" : null;
        Listen();
        BuiltinFiles.Start();
        holding = true;
        // From here on, only the announcements held back can still be missing: the services run
        // and both roots can load.
        StepUntil(
            () =>
                GameObject.Find("gameroot")?.GetComponent<kq.view.CmdRunner>() != null
                && Announced(AssetLoader2.Instance!.uiLoader)
                && Announced(AssetLoader2.Instance.resLoader),
            "the services did not start"
        );
        // These frames give a login that comes too early the time to show itself.
        for (int i = 0; i < 50; i++)
            World.Step(0.01f);
        Assert.Equal(late == "" ? 1 : 0, logins);
        holding = false;
        // An empty text yields no names, so nothing is sent again when neither root was held back.
        foreach (string name in late.Split(' ', StringSplitOptions.RemoveEmptyEntries))
            Messenger.Broadcast(Ready, name);
        StepUntil(() => logins > 0, "no login");
        // A second login would arrive during these frames and make the count 2.
        for (int i = 0; i < 50; i++)
            World.Step(0.01f);
        Assert.Equal(1, logins);
        Assert.StartsWith("ConfigAsset.Open CmdHandler.Init UIController.Init", ScriptCalls());
        Assert.Null(GameObject.Find("versioncheck(Clone)"));
    }

    /// <summary>
    /// No bundle of this name is added above, so the answer hangs on the state of the root and not
    /// on a certain file.
    /// </summary>
    static bool Announced(SubAssetLoader? root) => root!.CanLoad("any");

    [Fact]
    public void The_game_connects_to_the_server_of_its_file()
    {
        ExpectError("connect 127.0.0.9:9101");
        AllowError("connect");
        Run();
        Messenger.Broadcast(ServerEventType.DO_RECONNECT);
        // Nobody needs to answer: the failed attempt names the address in its error, which shows
        // that server.cfg was read.
        StepUntil(() => Errors.Exists(line => line.Contains("127.0.0.9")), "no connection");
    }

    /// <summary>A login that nobody wants throws out whoever plays the account now.</summary>
    [Fact]
    public void Only_a_long_absence_makes_the_connection_anew_and_only_a_wanted_one()
    {
        Run();
        using var peer = new GamePeer();
        // The connection is led to the local peer before it starts, and the login command names
        // the same peer, so no real server is involved.
        var server = GameObject.Find("gameroot")!.GetComponent<kq.view.CmdRunner>()!.serverHandler!;
        (server.dataRepo.paramConfig.server, server.dataRepo.paramConfig.port) = ("127.0.0.1", peer.Port);
        server.start();
        server.onLoopBackCmd(new stServerReturnLoginSuccessCmd { pstrIP = "127.0.0.1", wdPort = (uint)peer.Port });
        int requests = 0;
        Messenger.AddListener(ServerEventType.DO_RECONNECT, () => requests++);
        // Plays one absence: the focus goes, the clock jumps, the focus returns, with a frame
        // after each change of focus so that it is noticed. The jumps add up over the calls, but
        // only the time between losing and regaining focus counts.
        int RequestsAfter(int seconds)
        {
            requests = 0;
            PushedInput.Focus(false);
            World.Step(0.01f);
            clock.SetForward += TimeSpan.FromSeconds(seconds);
            PushedInput.Focus(true);
            World.Step(0.01f);
            return requests;
        }

        // Exactly 600 seconds is still short, one more brings two requests, and a clock that was
        // set back by an hour brings none. The tuple is evaluated from left to right, so the
        // absences happen in this order.
        Assert.Equal((0, 2, 0), (RequestsAfter(600), RequestsAfter(601), RequestsAfter(-3600)));
        Messenger.Broadcast(Common.NetEventType.TP_CLOSE_SOCKET); // as scripts do after a kick-out
        Assert.Equal(0, RequestsAfter(700));
    }

    [Fact]
    public void A_super_skill_that_is_not_ready_comes_from_the_model_service()
    {
        Run();
        bool answered = false;
        // No bundle for this skill was added. The test asks only that the callback runs, whatever
        // its arguments are.
        SuperSkillResManager.GetInst().LoadRes("Storm", (_, _) => answered = true);
        StepUntil(() => answered);
    }

    [Fact]
    public void Ten_restarts_leave_nothing_behind()
    {
        Run();
        // One restart comes before the measuring, so that whatever is created only once is already
        // in the numbers compared.
        Restart();
        var objects = CountObjects();
        var threads = CountThreads();
        var memory = UsedMemory();
        for (int i = 0; i < 10; i++)
            Restart();
        Assert.Equal(objects, CountObjects());
        StepUntil(() => CountThreads() < threads + 10, "threads are left"); // the thread pool's own threads come and go
        // 1 << 19 is 524,288 bytes for all ten restarts, or about 52 KB for each.
        Assert.InRange(UsedMemory(), 0, memory + (1 << 19));
        Assert.True(ConfigAsset.Instance.ready);
        Assert.NotNull(GameObject.Find("/Root/UIRoot"));
        Assert.Single(Scenes.Roots, root => root.Name == "nodestroy");
    }

    [Fact]
    public void A_restart_leaves_the_static_state_of_the_first_start()
    {
        Run();
        // The snapshot waits for work that goes on after the login, which would otherwise show up
        // as a difference.
        Settle();
        var first = StaticState.Take();

        // From here to the restart, the test fills static places: timers too long to fire, pools,
        // message boxes and listeners from C# and Lua. The restart has to empty them again, or
        // they appear among the differences.
        TimerManager.AddTimer(1_000_000, 0, () => { });
        TimerManager2.AddTimer(1_000_000, 0, () => { });
        SpritePool.instance.SetSprite("icons", "red", GameObject.NewElement("icon").AddComponent<Image>());
        UIModelPool.GetInst().LoadUI("prefab/denglujiemian/versioncheck.vaskel", "versioncheck")!.SetActive(false);
        var rewards = new GameObject("rewards");
        rewards.AddComponent<MessageBox2>();
        rewards.AddComponent<MessageBox3>();
        rewards.AddComponent<MessageBox4>();
        World.Step(0.01f);
        Messenger.AddListener("of this run", () => { });
        LuaManager.Instance!.luaState!.Run("LuaMessenger.AddListener('of this run', function() end)");
        Restart();

        // StaticState.Survivors names what may outlive a restart; the rest must equal the first
        // snapshot, and the message lists each deviation.
        var differences = StaticState.Differences(first, StaticState.Take(), StaticState.Survivors).ToList();
        Assert.True(differences.Count == 0, string.Join('\n', differences));
    }

    [Fact]
    public void What_ships_inside_the_program_can_be_read()
    {
        var faults = new List<string>();
        // A named function, so that the same handler can be removed from the static event again.
        void Keep(string text, string stack, LogType type) => faults.Add(text);
        Log.Message += Keep;
        BuiltinFiles.Start();
        StepUntil(() => Scenes.Current == BuiltinFiles.FirstScene);
        var button = GameObject.NewElement("button").AddComponent<Button>();
        button.GameObject.AddComponent<Animator>().Controller = Assets.BuiltIn<AnimatorController>("sfbutton");
        button.Transition = ButtonTransition.Animation;
        Assert.NotNull(Assets.BuiltIn<Material>("New Material"));
        // The text must come with its Windows line end untouched.
        Assert.EndsWith(":UI\r\n", Assets.BuiltIn<TextAsset>("proloader")!.Text);
        button.OnPointerDown(new PointerEventData());
        // Half a second of game time lets the pressed animation reach its end, a scale of 0.9.
        for (int i = 0; i < 5; i++)
            World.Step(0.1f);
        Log.Message -= Keep;
        Assert.Equal(0.9f, button.Transform.LocalScale.X, 3);
        Assert.DoesNotContain(faults, text => text.StartsWith("Built-in"));
    }

    /// <summary>
    /// Restarts the running client and returns after its next login. The wait for
    /// LuaManager.Instance to become null marks the end of the old run; a listener added before
    /// that would go with it.
    /// </summary>
    void Restart()
    {
        logins = 0;
        Messenger.Broadcast("restart.game");
        StepUntil(() => LuaManager.Instance == null, "the scripts go on");
        Listen();
        StepUntil(() => logins == 1, "no login after a restart");
        // Lines kept here would count in UsedMemory.
        Errors.Clear();
        Settle();
    }

    static void Settle()
    {
        for (int i = 0; i < 20; i++)
            World.Step(0.01f);
    }

    /// <summary>
    /// Counts each root with all its descendants, so a root with two childless children gives 3.
    /// </summary>
    static int CountObjects()
    {
        return Scenes.Roots.Sum(root => Count(root.Transform));
        static int Count(Transform t) => 1 + Enumerable.Range(0, t.ChildCount).Sum(i => Count(t.GetChild(i)));
    }

    /// <summary>Returns the bytes of living objects only; the collector's own total may be off by more than a restart uses.</summary>
    static long UsedMemory()
    {
        // The first collection finds objects with finalizers, the wait lets these run, and the
        // second collection frees what they held.
        GC.Collect();
        GC.WaitForPendingFinalizers();
        GC.Collect();
        // Asks for the last full blocking collection, since figures of a smaller one would not
        // cover the whole heap.
        GCMemoryInfo heap = GC.GetGCMemoryInfo(GCKind.FullBlocking);
        return heap.HeapSizeBytes - heap.FragmentedBytes;
    }

    /// <summary>
    /// Counts all threads of the process, including those of the runtime and the test runner, so
    /// callers must allow for some drift.
    /// </summary>
    static int CountThreads()
    {
        using var self = Process.GetCurrentProcess();
        return self.Threads.Count;
    }
}
