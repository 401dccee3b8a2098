[LuaVisible("LoadSceneUtil")]
public static class LoadSceneUtil
{
    public static void LoadScene(string sceneName) => SceneUtil.Change(sceneName);

    /// <summary>A hook that scripts may call; nothing waits for a scene here.</summary>
    public static void OnSceneLoaded(object? scene, object? mode) { }
}
