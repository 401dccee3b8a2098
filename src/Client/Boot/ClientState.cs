/// <summary>The one end of all static state that lives for a run. The restart, the tests and the measurements all end a run here.</summary>
public static class ClientState
{
    /// <summary>Safe at any moment, also when nothing has started. Settings of the process stay.</summary>
    public static void Reset()
    {
        LoggerHelper.ReleaseF2Log();
        MessageBox.Reset();
        Messenger.Broadcast(ServerEventType.DISPOSE);
        kq.view.ResDownManager.Reset();

        // Who holds models, effects or bundles goes before those who hand them out.
        SiegeState.Reset();
        BattleState.Reset();
        CityState.Reset();
        WorldMapState.Reset();
        SceneState.Reset();

        ModelsState.Reset();
        SpritePool.instance.Reset();
        PlatformState.Reset();
        ResState.Reset();

        // Nobody listens while the roots go.
        Messenger.Cleanup();
        LuaMessenger.Cleanup();
        NoDestroyRoot.Clear();
        UIState.Reset();
        CommonState.Reset();

        ScriptState.Reset();
        ConfigAsset.Instance.Dispose();
        DevToolsState.Reset();
    }
}
