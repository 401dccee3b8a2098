using kq;
using kq.anim;
using kq.battlescene;
using kq.evt;
using kq.model;

/// <summary>Starts hero battles: one battle scene, on an object that outlives scenes.</summary>
public class BattleController
{
    const int FIRST_BATTLE = 11000;
    const int FIRST_BATTLE_TYPE = 9;
    const int NONE = -1;

    [Inject]
    public IDataRepository dataRepo { get; set; }

    /// <summary>The player of floating combat texts, which the application root sets.</summary>
    public IPopTextPlayer? popTextPlayer { get; set; }

    readonly GameObject objMainScene;
    IBattleScene? mainScene;
    int curBattleID = NONE;
    CampaignSceneInfo? waitingStart;

    public BattleController()
    {
        objMainScene = GameObject.Find("mainScene") ?? new GameObject("mainScene");
        SceneUtil.AddToNoDestroy(objMainScene);
        Messenger.AddListener<CampaignSceneInfo>(SceneEventType.START_SCENE, OnStartScene);
        Messenger.AddListener(BattleEventType.BATTLE_DESTROY_ALLUNIT, OnDestroyAllUnit);
        Messenger.AddListener(SceneEventType.SCENE_QUITE_COMPLETE, QuiteScene);
    }

    /// <summary>
    /// Starts the introduction fight of a new player. Ignored while a battle runs: two scenes would both answer its events.
    /// </summary>
    public void OnEnterFirstBattleScene()
    {
        if (mainScene != null)
            return;
        if (ConfigAsset.Instance.GetById<DupConfig>(FIRST_BATTLE) is not { } row)
        {
            LoggerHelper.Error("错误副本ID：" + FIRST_BATTLE);
            return;
        }
        mainScene = AddScene<FirstBattlePVEScene>();
        mainScene.StartScene(
            new CampaignSceneInfo
            {
                sceneId = row.map,
                tp = FIRST_BATTLE_TYPE,
                dupID = row.id,
                selectUnits = [101, 102],
            },
            popTextPlayer!,
            dataRepo
        );
        Messenger.Broadcast(BattleEventType.BATTLE_SCENE_ENTER, new SceneEnterData { tp = FIRST_BATTLE_TYPE, dupID = row.id });
    }

    /// <summary>
    /// Starts a battle, unless it already runs. During a quit the start waits, or the new battle would end with the old scene.
    /// </summary>
    void OnStartScene(CampaignSceneInfo info)
    {
        if (mainScene is { IsQuitting: true })
        {
            waitingStart = info;
            return;
        }
        if (mainScene != null && info.battleID == curBattleID)
            return;
        curBattleID = info.battleID;
        mainScene = objMainScene.GetComponent<PVEScene>() ?? AddScene<PVEScene>();
        try
        {
            mainScene.StartScene(info, popTextPlayer!, dataRepo);
        }
        catch
        {
            curBattleID = NONE; // the battle may be tried again
            throw;
        }
    }

    T AddScene<T>()
        where T : IBattleScene, new()
    {
        var scene = objMainScene.AddComponent<T>();
        scene.QuitBegun += () => waitingStart = null; // the scripts have quit the waiting battle
        scene.QuitEnded += StartWaitingBattle;
        return scene;
    }

    void StartWaitingBattle()
    {
        if (waitingStart is not { } info)
            return;
        waitingStart = null;
        OnStartScene(info);
    }

    void OnDestroyAllUnit() => mainScene?.DestroyAllRoles();

    void QuiteScene() => curBattleID = NONE;
}
