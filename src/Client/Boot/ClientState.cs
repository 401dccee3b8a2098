/// <summary>Ends all static state that lives for a run. The restart, the tests and the measurements all end a run here.</summary>
public static class ClientState
{
    /// <summary>Ends the run. Safe at any moment, also when nothing has started. Settings of the process stay.</summary>
    public static void Reset()
    {
        LoggerHelper.ReleaseF2Log();
        MessageBox.Reset();
        Messenger.Broadcast(ServerEventType.DISPOSE);
        kq.view.ResDownManager.Reset();

        // The users of models, effects and bundles are reset before the pools and loaders that hand these out.
        SiegeState.Reset();
        BattleState.Reset();
        CityState.Reset();
        WorldMapState.Reset();
        SceneState.Reset();

        ModelsState.Reset();
        SpritePool.instance.Reset();
        PlatformState.Reset();
        ResState.Reset();

        // The listeners go first, so that none is called while the root objects are destroyed.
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
