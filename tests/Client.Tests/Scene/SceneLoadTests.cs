/*
 * Checks scene loading and the start of battles, both driven through Messenger broadcasts. The
 * constructor publishes two small scenes, starts the asset service with a BattleSceneLoader and
 * records each SCENE_LOADED report in loaded. Tests send a request with Go or from a script, step
 * until a report arrives and then look for the object that marks the scene: grass for field, tiles
 * for court. The battle test needs no loading; it sends start and completion messages and reads
 * what its TestScene recorded.
 */
using System.Collections.Concurrent;
using Engine;
using kq.anim;
using kq.battlescene;
using kq.model;
using kq.res;
using Xunit;

public sealed class SceneLoadTests : GameTest
{
    readonly List<(int, string)> loaded = [];

    public SceneLoadTests()
    {
        ConcurrentDictionary<string, VerData> versions = [];
        new BundleFolder("ui").Finish(versions);
        new BundleFolder("res")
            .Add("scene/field.vaskel", [], m => m.Add("field", "scene", "<scene><object name=\"grass\"/></scene>"))
            .Add("scene/court.vaskel", [], m => m.Add("court", "scene", "<scene><object name=\"tiles\"/></scene>"))
            .Finish(versions);
        // The versions are complete only after both Finish calls, and they are set before the
        // asset service starts.
        AssetLoader2.dbVer = versions;
        var root = StartAssets().GameObject;
        // This object carries the loader, so it has to survive the scene changes that the loader
        // makes.
        NoDestroyRoot.Add(root);
        root.AddComponent<BattleSceneLoader>();
        Messenger.AddListener<int, string>(BattleSceneLoader.SCENE_LOADED, (ok, name) => loaded.Add((ok, name)));
    }

    static void Go(string scene) => Messenger.Broadcast(BattleSceneLoader.GOTO, scene);

    [Fact]
    public void Each_scene_comes_through_an_empty_one()
    {
        ExpectError(NoSuchFile);
        Go("field");
        StepUntil(() => loaded.Count == 1);
        Assert.NotNull(GameObject.Find("grass"));
        Go("other");
        StepUntil(() => loaded.Count == 2);
        Assert.Equal("battle1", Scenes.Current);
        Assert.Null(GameObject.Find("grass"));
        Go("nowhere");
        StepUntil(() => loaded.Count == 3);
        Assert.Equal([(1, "field"), (1, "other"), (0, "nowhere")], loaded);
    }

    /// <summary>
    /// A nil name is reported as a failure with an empty name. The request after it succeeds, so a
    /// failure must not leave the loader busy.
    /// </summary>
    [Fact]
    public void A_script_that_names_no_scene_hears_of_a_failure_and_may_ask_again()
    {
        ExpectError(NoSuchFile);
        var scripts = AssetLoader2.Instance!.GameObject.AddComponent<LuaManager>().luaState!;
        scripts.Run("FightUtil.LoadScene(nil)");
        StepUntil(() => loaded.Count == 1);
        scripts.Run("FightUtil.LoadScene('field')");
        StepUntil(() => loaded.Count == 2);
        Assert.Equal([(0, ""), (1, "field")], loaded);
    }

    /// <summary>A second request replaces the first, however far the first load has come.</summary>
    [Fact]
    public void Only_the_latest_request_counts()
    {
        // Each round lets the first load run one frame longer before the second request, from 0 up
        // to 11 frames, so the replacement hits different stages of loading.
        for (int frames = 0; frames < 12; frames++)
        {
            loaded.Clear();
            Go("field");
            for (int i = 0; i < frames && loaded.Count == 0; i++)
                World.Step(0.01f);
            // The first load has finished before it could be replaced, so longer waits would test
            // nothing new.
            if (loaded.Count > 0)
                break;
            Go("court");
            StepUntil(() => loaded.Count > 0);
            // Extra frames give a late report of the replaced scene time to show up. The list must
            // still hold court alone.
            for (int i = 0; i < 10; i++)
                World.Step(0.01f);
            Assert.Equal([(1, "court")], loaded);
            Assert.Equal((null, true), (GameObject.Find("grass"), GameObject.Find("tiles") != null));
        }
    }

    /// <summary>
    /// The second request for 7 is ignored while the battle runs, and the completion message makes
    /// 7 possible again. The failed start of 8 must not count as a running battle, or the retry
    /// would be ignored; hence 7, 7, 8.
    /// </summary>
    [Fact]
    public void A_battle_starts_once_until_it_is_over_and_again_after_a_failure()
    {
        // The exception has to end up as a logged error. If it came out of the broadcast, the test
        // would stop at the failing start.
        ExpectError("no such map");
        var controller = new BattleController
        {
            popTextPlayer = new GameObject("texts").AddComponent<PopTextPlayer>(),
            dataRepo = new DataRepository(),
        };
        var scene = GameObject.Find("mainScene")!.AddComponent<TestScene>();
        void Start(int id) => Messenger.Broadcast(SceneEventType.START_SCENE, new CampaignSceneInfo { battleID = id });
        Start(7);
        Start(7);
        Assert.Equal([7], scene.started);
        Messenger.Broadcast(SceneEventType.SCENE_QUITE_COMPLETE);
        Start(7);
        scene.fails = true;
        Start(8);
        scene.fails = false;
        Start(8);
        Assert.Equal([7, 7, 8], scene.started);
    }

    sealed class TestScene : PVEScene
    {
        public readonly List<int> started = [];
        public bool fails;

        public override void StartScene(SceneInfo info, IPopTextPlayer? popTextPlayer, IDataRepository? dataRepo)
        {
            // Throws before the id is recorded, so started lists only the battles that really
            // began.
            if (fails)
                throw new InvalidOperationException("no such map");
            started.Add(((CampaignSceneInfo)info).battleID);
        }
    }
}
