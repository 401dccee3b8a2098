/// <summary>What the developer tools keep for a run.</summary>
static class DevToolsState
{
    public static void Reset()
    {
        if (DebugShow.instance != null)
            EngineObject.DestroyImmediate(DebugShow.instance.GameObject);
        DebugShow.instance = null;
        DebugAgentLink.Instance.Clean();
        movieRecord.inst = null;
        movieRecord.OnMovieCreateOver = null;
        DeveloperSwitch.IsOn = false;
    }
}
