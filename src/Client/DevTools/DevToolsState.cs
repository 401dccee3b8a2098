/// <summary>Resets what the developer tools keep for a run.</summary>
static class DevToolsState
{
    public static void Reset()
    {
        Fight1Cmd.Fight1CmdHandler.Instance.Reset();
        Fight2Cmd.Fight2CmdHandler.Instance.StartLog();
        if (DebugShow.instance != null)
            EngineObject.DestroyImmediate(DebugShow.instance.GameObject);
        // Dropped so that the static field does not keep the destroyed panel reachable in the next
        // run.
        DebugShow.instance = null;
        DebugAgentLink.Instance.Clean();
        movieRecord.inst = null;
        movieRecord.OnMovieCreateOver = null;
        // Stays off until DeveloperSwitch.Read decides again.
        DeveloperSwitch.IsOn = false;
    }
}
