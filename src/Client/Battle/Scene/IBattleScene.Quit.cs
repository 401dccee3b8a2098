namespace kq.battlescene;

// Quitting the battle: the units go at once, the component when the empty scene has loaded.
public abstract partial class IBattleScene
{
    protected const string FORTRESS_PANEL = "yaosai/FortressMainUi";
    protected const string GUILD_PANEL = "gonghui/GuildMainUiPanel";
    const string EMPTY_SCENE = "battle0";

    /// <summary>The panel that <see cref="IEnumeratorQuit"/> leads to.</summary>
    protected string m_openingWindowName = "";

    AsyncOp? emptySceneLoad;

    /// <summary>Raised by every call that quits, also during a quit.</summary>
    public event Action? QuitBegun;

    /// <summary>Raised when the component is gone and the quit has been announced: the next battle may start.</summary>
    public event Action? QuitEnded;

    /// <summary>True from the start of a quit until <see cref="QuitEnded"/>.</summary>
    public bool IsQuitting { get; protected set; }

    /// <param name="b">False only drops the floating texts and the time scale; the battle stays.</param>
    public virtual void QuitScene(bool b)
    {
        if (b)
            Quit(IEnumeratorQuit2());
        else
            CalmDown();
    }

    /// <summary>Quits and opens a panel. This kind of quit does not broadcast "scene.quite.complete".</summary>
    public virtual void QuitScene(string openWindowName)
    {
        m_openingWindowName = openWindowName;
        Quit(IEnumeratorQuit());
    }

    /// <summary>
    /// The first step of every quit: drops the floating texts, resets time scale and darkening, ends a shake of the camera, and broadcasts
    /// the leaving.
    /// </summary>
    protected void LeaveBattleLayer()
    {
        IsQuitting = true;
        QuitBegun?.Invoke();
        CalmDown();
        cameraEffect?.isDark = false;
        cameraCtrl?.removeShakeCamera(true); // the scripts cannot end it once the scene is gone
        Messenger.Broadcast(UILayerEvent.LEAVE_DUP);
    }

    protected IEnumerator IEnumeratorQuit() => Leave(() => ReturnTo(m_openingWindowName));

    protected IEnumerator IEnumeratorQuit2() => Leave(() => Messenger.Broadcast(SceneEventType.SCENE_QUITE_COMPLETE));

    void Quit(IEnumerator routine)
    {
        StartTask(routine);
        Messenger.Broadcast<BaseCmd>(ServerEventType.SEND_CMD, new stBattleQuitUserCmd());
        LeaveBattleLayer();
    }

    void CalmDown()
    {
        popTextPlayer?.DisposeAllText();
        Time.Scale = 1;
    }

    IEnumerator Leave(Action announce)
    {
        IsQuitting = true;
        DestroyAllRoles();
        yield return emptySceneLoad ??= SceneUtil.Change(EMPTY_SCENE);
        DestroyImmediate(this); // also removes the scene's listeners, which must not get the next battle's events
        announce();
        IsQuitting = false;
        QuitEnded?.Invoke();
    }

    static void ReturnTo(string panel)
    {
        if (panel is not (FORTRESS_PANEL or GUILD_PANEL))
        {
            Messenger.Broadcast(SceneEventType.ENTER_MAIN_SCENE);
            Messenger.Broadcast(UILayerEvent.SHOW_MAIN_UI);
        }
        Messenger.Broadcast(UIEventType.HIDE_LUA_DIALOG, BATTLE_PANEL);
        if (panel is null or "" or "BattleCopyMain" or "ArenaView")
            return;
        if (panel == GUILD_PANEL)
            Messenger.Broadcast(UILayerEvent.SHOW_MAP_LOADING);
        var request = panel switch
        {
            FORTRESS_PANEL => new ShowDialogData { data = "other", isHideCamera = false },
            GUILD_PANEL => new ShowDialogData { data = true, isHideCamera = false },
            _ => new ShowDialogData(),
        };
        Messenger.Broadcast(UIEventType.SHOW_DIALOG, panel, request);
    }
}
