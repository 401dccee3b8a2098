/// <summary>
/// Loads scenes on request, each through an empty one, so that the old scene is gone before the new one comes. Only the latest request is
/// announced.
/// </summary>
public partial class BattleSceneLoader : Component
{
    public const string GOTO = "scene.loader.goto";

    /// <summary>The event for a finished load, with 1 (success) or 0 and the scene's name.</summary>
    public const string SCENE_LOADED = "scene.loader.loaded";

    TaskHandle? loadCor;

    /// <summary>The number of the empty scene to load next. There are two, because a scene cannot be loaded over itself.</summary>
    int curSceneIdx;
    string curScene = "";

    /// <summary>
    /// Whether a scene bundle is loading. A load cannot be cancelled, so the next request waits for it; otherwise the older scene could
    /// arrive last and replace the newer one.
    /// </summary>
    bool loading;

    /// <summary>Starts loading a scene. A script may pass no name at all, which fails as an unknown name does.</summary>
    public void StartLoad(string? scene)
    {
        loadCor?.Stop();
        curScene = scene ?? "";
        loadCor = StartTask(Load());
    }

    /// <summary>Makes the bundle's first light map the only light map of the scene.</summary>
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
