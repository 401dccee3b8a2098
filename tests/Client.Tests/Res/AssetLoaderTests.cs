/*
 * Runs AssetLoader2 against real bundle files and watches its reference counts. Start builds a
 * chain in which the login panel needs an atlas and the atlas a font, enters it into the version
 * map and opens the service through Open; tests with bundles of their own call Finish and Open
 * themselves. Time passes only through World.Step, Pass and StepUntil, so what is asserted before
 * them happened inside the call itself. A bundle without users moves from m_LoadedAssetBundles to
 * toDelAsset and closes there after a wait.
 */
using System.Collections.Concurrent;
using Engine;
using Engine.Tests;
using kq.res;
using Xunit;

public sealed class AssetLoaderTests : GameTest
{
    const string Login = "prefab/login.vaskel";
    const string Atlas = "atlasnew/common.vaskel";
    const string Font = "font/a.vaskel";

    readonly ConcurrentDictionary<string, VerData> versions = [];
    readonly BundleFolder ui = new("ui");
    readonly BundleFolder res = new("res");
    AssetLoader2 loader = null!;

    /// <summary>Starts the asset service with a panel that takes a sprite from an atlas, which in turn needs a font.</summary>
    void Start()
    {
        ui.Add(Font, [])
            .Add(Atlas, [Font], m => m.AddSprites("red", "jade"))
            .Add(
                Login,
                [Atlas],
                m =>
                    m.Add(
                            "Login",
                            "template",
                            "<template><object name=\"Login\" rect=\"c 0,0 10x10\"><Image sprite=\"@atlasnew/common:red\"/></object></template>"
                        )
                        .Add("Login", "text", "Login.txt", "hello"u8.ToArray())
            )
            .Finish(versions);
        // The second root holds a bundle too, so that CheckInUI has a name to refuse.
        res.Add("role/a.vaskel", []).Finish(versions);
        Open();
    }

    void Open()
    {
        // The service gets this very map, so entries that a test adds after Start are found as
        // well.
        AssetLoader2.dbVer = versions;
        loader = StartAssets();
    }

    Dictionary<string, LoadedAssetBundle> Loaded => loader.uiLoader!.m_LoadedAssetBundles;

    /// <summary>
    /// Zero stands both for a bundle that is not listed and for one that is listed without users.
    /// </summary>
    int CountOf(string bundle) => Loaded.TryGetValue(bundle, out var ab) ? ab.m_ReferencedCount : 0;

    [Fact]
    public void Requests_share_one_read_and_keep_their_parameters()
    {
        Start();
        var got = new List<(EngineObject?, object?)>();
        // Bundle and asset names are matched without regard to case, so this request and the next
        // share one entry and one reference.
        loader.LoadUIAsync(Login.ToUpperInvariant(), "login", typeof(GameObject), (o, p) => got.Add((o, p![0])), [1]);
        loader.LoadUIAsync(Login, "login", typeof(GameObject), (o, p) => got.Add((o, p![0])), [2]);
        Assert.Equal(1, CountOf(Login));
        // Callbacks wait for a later step, even when several requests are for the same asset.
        Assert.Empty(got);
        EngineObject? other = null;
        loader.LoadUIAsync(Login, "login", typeof(TextAsset), (o, _) => other = o); // of the same name, but no panel
        StepUntil(() => got.Count == 2 && other != null);
        Assert.IsType<TextAsset>(other);
        Assert.Equal([1, 2], got.Select(g => g.Item2));
        // The asynchronous load hands out the template itself, the same object to both callers,
        // and not a copy.
        Assert.Same(got[0].Item1, got[1].Item1);
        Assert.Equal("red", ((GameObject)got[0].Item1!).GetComponent<Image>()!.Sprite!.Name);
        Assert.DoesNotContain(Login, Loaded.Keys);
    }

    [Fact]
    public void A_bundle_closes_30_to_60_seconds_after_its_last_user_and_its_dependencies_after_it()
    {
        Start();
        var copy = loader.LoadUI(Login, "Login", typeof(GameObject))!;
        Assert.Equal(2, CountOf(Atlas)); // the panel's bundle and the copy each hold a reference
        // 29 seconds lie just below the shortest wait of 30; the 32 that follow make 61, just
        // above the longest of 60.
        Pass(29, 0.5f);
        Assert.Contains(Login, loader.uiLoader!.toDelAsset.Keys);
        Pass(32, 0.5f);
        Assert.DoesNotContain(Login, loader.uiLoader!.toDelAsset.Keys);
        // The panel's bundle has closed and given back its reference to the atlas. The one that is
        // left belongs to the copy, which still shows a sprite from there.
        Assert.Equal(1, CountOf(Atlas));
        Assert.True(Loaded[Atlas].m_AssetBundle != null);

        EngineObject.Destroy(copy);
        Pass(100, 0.5f);
        // The font loses its user when the atlas closes, so the time has to cover two waits in a
        // row.
        Assert.Empty(Loaded.Keys.Intersect([Atlas, Font]));
        Assert.Empty(loader.uiLoader!.toDelAsset);
    }

    [Fact]
    public void A_synchronous_load_serves_those_who_wait_and_leaves_no_count()
    {
        Start();
        EngineObject? late = null;
        loader.LoadUIAsync(Login, "Login", typeof(GameObject), (o, _) => late = o);
        // The synchronous load finishes the pending request too: late is set before this call
        // returns, with no step between.
        var now = loader.loadUIObject(Login, "Login", typeof(GameObject));
        Assert.NotNull(now);
        Assert.Same(now, late);
        Assert.DoesNotContain(Login, Loaded.Keys);
        // No copy was made here, so the one reference to the atlas is that of the panel's bundle,
        // which now waits to be closed.
        Assert.Equal(1, CountOf(Atlas));
        World.Step(0.1f);
        // Panel, atlas and font close one after another, which takes longer than a single wait.
        Pass(130, 0.5f);
        Assert.Empty(Loaded);
    }

    [Fact]
    public void What_cannot_be_had_answers_null_and_is_tried_again_next_time()
    {
        ExpectError(NoSuchFile, "failed to load assetbundle from file:", "../../etc/passwd", "font/a.vaskel", "no/such.vaskel");
        Start();
        var answers = new List<EngineObject?>();
        void Ask(string name) => loader.LoadUIAsync(name, "Thing", typeof(TextAsset), (o, _) => answers.Add(o));
        string file = ui.FileOf(Font);
        string away = file + ".away";
        // The file goes away after Start, so the version map and the bundle list still name it and
        // it is the read that fails.
        File.Move(file, away);
        Ask(Font);
        // The second request for the same missing file must get its own answer, hence four answers
        // for three names.
        Ask(Font);
        Ask("no/such.vaskel");
        Ask("../../etc/passwd");
        StepUntil(() => answers.Count == 4);
        Assert.All(answers, Assert.Null);
        Assert.Null(loader.loadUIObject(Font, "Thing", typeof(TextAsset)));
        // A failed load leaves no entry behind. If one stayed, the request below would get the old
        // failure although the file is back.
        Assert.Empty(Loaded);

        File.Move(away, file);
        Ask(Font);
        StepUntil(() => answers.Count == 5);
        Assert.NotNull(answers[4]);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_dependency_that_failed_is_tried_again_while_its_parent_stays(bool atOnce)
    {
        AllowMissingBundles();
        Start();
        // The font is two levels below the panel that is loaded, so the retry has to go down
        // through an atlas that is already open.
        File.Move(ui.FileOf(Font), Folder + "/away");
        Load();
        Assert.Equal(0, CountOf(Font));
        File.Move(Folder + "/away", ui.FileOf(Font));
        Load();
        // One reference and not two: the failed attempt has left nothing that the second could add
        // to.
        Assert.Equal(1, CountOf(Font));
        Assert.True(Loaded[Font].m_AssetBundle != null);

        void Load()
        {
            // A synchronous answer of null leaves answered false, and StepUntil then waits in
            // vain, so both variants demand a real panel.
            bool answered = atOnce && loader.loadUIObject(Login, "Login", typeof(GameObject)) != null;
            if (!atOnce)
                loader.LoadUIAsync(Login, "Login", typeof(GameObject), (_, _) => answered = true);
            StepUntil(() => answered);
        }
    }

    [Fact]
    public void A_fetched_answer_that_is_no_bundle_is_not_kept()
    {
        ExpectError("Bundle " + BundleDownload.CacheFolder);
        using var server = new FileServer();
        // The download itself succeeds, but its body is a web page. It has to be reported as an
        // error and must not stay in the cache folder, where a later load could find it.
        server.Files["a"] = "<html>Please log in to use this network</html>"u8.ToArray();
        using var download = new BundleDownload(server.Address + "/a", "hash");
        StepUntil(() => download.isDone);
        Assert.NotNull(download.error);
        Assert.Empty(Directory.GetFiles(BundleDownload.CacheFolder));
    }

    [Fact]
    public void Loads_before_the_manifests_and_across_a_new_start_are_answered()
    {
        ExpectError(NoSuchFile);
        Start();
        EngineObject? got = null;
        bool? scene = null;
        // No step has run since Start, so these requests arrive before the manifests are read and
        // have to be queued.
        loader.LoadUIAsync(Login, "Login", typeof(GameObject), (o, _) => got = o);
        loader.LoadScene("scene/none.vaskel", "none", false, (ok, _) => scene = ok);
        loader.PreLoadUI(Font);
        // Both bundles are open when the service starts anew. Initialize has to close them, while
        // the queued requests above survive it.
        Bundle[] open = [loader.LoadUIAbSync(Atlas)!, AssetLoader2.preloadAssetBundles[Font].m_AssetBundle!];
        loader.Initialize();
        Assert.All(open, bundle => Assert.True(bundle == null));
        // A synchronous load cannot wait for the manifests, so right after Initialize it answers
        // null.
        Assert.Null(loader.loadUIObject(Login, "Login", typeof(GameObject)));
        StepUntil(() => got != null && scene != null);
        // An unknown scene is answered with false; its caller is not left waiting.
        Assert.False(scene);
        Assert.Equal(1, CountOf(Atlas));
    }

    [Fact]
    public void A_callback_that_fails_ends_its_round_and_the_reference_goes_back()
    {
        ExpectError("callback error:");
        Start();
        var order = new List<int>();
        loader.LoadUIAsync(Font, "Thing", typeof(TextAsset), (_, _) => order.Add(1));
        // The exception ends the round of callbacks, so the third one does not run and order stays
        // at 1. The bundle's reference must be given back all the same.
        loader.LoadUIAsync(Font, "Thing", typeof(TextAsset), (_, _) => throw new InvalidOperationException("no"));
        loader.LoadUIAsync(Font, "Thing", typeof(TextAsset), (_, _) => order.Add(3));
        StepUntil(() => order.Count > 0);
        Assert.Equal([1], order);
        Assert.Contains(Errors, line => line.Contains("callback error:"));
        Assert.DoesNotContain(Font, Loaded.Keys);
    }

    [Fact]
    public void Files_are_found_by_their_place_in_the_version_map()
    {
        Start();
        // Entries are keyed by the MD5 of the path, while the file on disk is named by its id
        // inside a folder named by the id's first character: 0a lies at 0/0a.
        versions[CommonUtil.Md5Sum("data/data.db")] = new VerData { id = "0a", pos = (int)VerData.ResPos.LOCAL };
        versions[CommonUtil.Md5Sum("lua/A.lua")] = new VerData { id = "1b", pos = (int)VerData.ResPos.ORIG };
        versions[CommonUtil.Md5Sum("far")] = new VerData { id = "2c", pos = (int)VerData.ResPos.REMOTE_RES };
        Assert.Equal(Writable + "/0/0a", loader.getRealPath("data/data.db"));
        Assert.Equal("jar://1/1b", loader.getRealPath("lua/A.lua"));
        // A file that is still remote has no local path, and the answer is an empty string.
        Assert.Equal("", loader.getRealPath("far"));
        Assert.True(loader.CheckInUI(Login));
        Assert.False(loader.CheckInUI("role/a.vaskel"));
    }

    [Fact]
    public void Preloads_of_skills_end_even_when_a_template_is_missing()
    {
        ExpectError(NoSuchFile, "captainskill/blow.vaskel", "captainskill/missing.vaskel");
        // This has to come before Start, which writes the list of the res root.
        res.Add("captainskill/storm.vaskel", [], m => m.Add("Storm", "template", "<template><object name=\"Storm\"/></template>"));
        Start();
        var skills = CaptainSkillResManager.GetInst();
        int early = 0;
        int ended = 0;
        skills.PreLoadRes(["Blow"], () => early++);
        // A name given twice and a missing one still lead to a single call at the end.
        skills.PreLoadRes(["Storm", "Missing", "Storm"], () => ended++);
        StepUntil(() => ended > 0 && early > 0);
        GameObject? copy = null;
        skills.LoadRes("Storm", (model, _) => copy = (GameObject?)model);
        // The copy is handed over hidden and without a step in between, because its template was
        // loaded ahead.
        Assert.True(copy != null && !copy.ActiveSelf && (early, ended) == (1, 1));
        skills.ClearPreLoadRes();
        // Clearing destroys copies already handed out as well; the step lets the destruction take
        // effect.
        World.Step(0.1f);
        Assert.True(copy == null);
    }

    [Fact]
    public void Scripts_load_through_the_same_service()
    {
        Start();
        // The raw string has two dollar signs so that single braces, as in the Lua table, remain
        // text.
        var scripts = loader.GameObject.AddComponent<LuaManager>().luaState!;
        scripts.Run(
            $$"""
            local assets = kq.res.AssetLoader2.Instance
            copy = assets:LoadUI("{{Login}}", "Login", GameObject)
            assets:LoadUIAsync("{{Login}}", "Login", GameObject, function(obj, param) got = obj.Name .. param[1] end, {"!"})
            """,
            "=test"
        );
        StepUntil(() => scripts.Run("return got", "=test")![0] != null);
        // The asynchronous load gives the template, named Login, and LoadUI a copy with (Clone)
        // added to its name.
        Assert.Equal("Login!Login(Clone)", scripts.Run("return got .. copy.Name", "=test")![0]);
    }

    /// <summary>Every load takes one reference and gives one back, whatever happens to it.</summary>
    [Fact]
    public void A_copy_gives_back_no_reference_that_it_has_not_taken()
    {
        ui.Add("atlas.vaskel", []);
        ui.Add("panel.vaskel", ["atlas.vaskel"]);
        ui.Finish(versions);
        res.Finish(versions);
        Open();

        var copy = new GameObject("copy");
        // With no atlas loaded there is nothing to take a reference on. The copy has to remember
        // that, or its end would take away the one that the panel's bundle acquires in the next
        // line.
        UIResMonitor.Hold(copy, "panel.vaskel"); // the atlas is not loaded yet
        loader.loadUIObject("panel.vaskel", "Thing", typeof(TextAsset));
        EngineObject.DestroyImmediate(copy);
        Assert.Equal(1, Loaded["atlas.vaskel"].m_ReferencedCount);
    }

    [Fact]
    public void A_thousand_random_loads_and_releases_end_with_no_count_left()
    {
        AllowMissingBundles();
        var random = new Random(7);
        var names = Enumerable.Range(0, 12).Select(i => $"prefab/p{i}.vaskel").ToList();
        // A bundle depends on earlier ones alone, each with a chance of one in three, so there can
        // be no cycle.
        for (int i = 0; i < names.Count; i++)
            ui.Add(names[i], [.. names.Take(i).Where(_ => random.Next(3) == 0)]);
        ui.Finish(versions);
        res.Finish(versions);
        Open();

        int asked = 0;
        int answered = 0;
        var copies = new List<GameObject>();
        for (int i = 0; i < 1000; i++)
        {
            string name = names[random.Next(names.Count)];
            switch (random.Next(6))
            {
                case 0:
                    loader.loadUIObject(name, "Thing", typeof(TextAsset));
                    break;
                case 1:
                    copies.Add(new GameObject("copy"));
                    UIResMonitor.Hold(copies[^1], name);
                    break;
                // Without copies the guard fails and the draw falls to default, one more
                // asynchronous load.
                case 2 when copies.Count > 0:
                    EngineObject.Destroy(copies[0]);
                    copies.RemoveAt(0);
                    break;
                case 3:
                    Spoil(ui.FileOf(name));
                    break;
                case 4:
                    World.Step(random.Next(10));
                    break;
                default:
                    asked++;
                    loader.LoadUIAsync(name, "Thing", typeof(TextAsset), (_, _) => answered++);
                    break;
            }
        }
        foreach (var copy in copies)
            EngineObject.Destroy(copy);
        // Loads of files that are away at the moment count too: they are answered with null.
        StepUntil(() => answered == asked, "an answer is missing");
        // The total of a bundle must equal the sum over its parents, also while it waits to be
        // closed. This is checked before time passes, as long as there are entries to compare.
        Assert.All(
            Loaded.Values.Concat(loader.uiLoader!.toDelAsset.Values),
            ab => Assert.Equal(ab.m_ReferencedCount, ab.parentList.Values.Sum())
        );
        // A chain can be up to twelve bundles long and closes link by link, hence the long time.
        Pass(500, 0.5f);
        Assert.Empty(Loaded);
        Assert.Empty(loader.uiLoader!.toDelAsset);

        // moves the file away, and on the next call back again
        static void Spoil(string file)
        {
            if (File.Exists(file))
                File.Move(file, file + ".away");
            else
                File.Move(file + ".away", file);
        }
    }
}
