/// <summary>
/// Loads scenes on request, each through an empty one, so that the old scene is gone before the new one comes. Only the latest request is
/// announced.
/// </summary>
public partial class BattleSceneLoader : Component
{
    public const string GOTO = "scene.loader.goto";

    /// <summary>With 1 or 0, and the scene's name.</summary>
    public const string SCENE_LOADED = "scene.loader.loaded";

    TaskHandle? loadCor;

    /// <summary>The empty scene that comes next: the one of the moment cannot be loaded over itself.</summary>
    int curSceneIdx;
    string curScene = "";

    /// <summary>A scene bundle is on its way. It cannot be called back: the next request waits, or its scene would be replaced by this one.</summary>
    bool loading;

    /// <summary>A script may name no scene at all: that fails as an unknown name does.</summary>
    public void StartLoad(string? scene)
    {
        loadCor?.Stop();
        curScene = scene ?? "";
        loadCor = StartTask(Load());
    }

    /// <summary>The scene wears the first light map of the bundle, and no others.</summary>
    public static void OnLoadLightMap(Bundle? bundle, object?[]? parameters)
    {
        if (bundle != null)
            LightMaps.Maps = [bundle.Load<Texture2D>("LightmapFar-0")];
    }

    protected override void OnCreated() => Messenger.AddListener<string>(GOTO, StartLoad);

    protected override void OnDestroyed() => Messenger.RemoveListener<string>(GOTO, StartLoad);

    IEnumerator Load()
    {
        yield return Wait.Until(() => !loading);
        yield return SceneUtil.Change("battle" + curSceneIdx);
        curSceneIdx = 1 - curSceneIdx;
        if (curScene == "other")
        {
            Messenger.Broadcast(SCENE_LOADED, 1, curScene);
            yield break;
        }
        loading = true;
        string scene = curScene;
        kq.res.AssetLoader2.Instance!.LoadScene(
            "scene/" + scene.ToLowerInvariant() + ".vaskel",
            scene,
            false,
            (success, _) => OnLoadScene(success, scene)
        );
    }

    void OnLoadScene(bool success, string scene)
    {
        loading = false;
        LoggerHelper.Debug($"onload scene:{scene},curScene:{curScene}");
        if (loadCor is not { Running: true })
            Messenger.Broadcast(SCENE_LOADED, success ? 1 : 0, scene);
    }
}
