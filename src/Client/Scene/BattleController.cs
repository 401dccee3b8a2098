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

    /// <summary>Floating combat texts; the application root hands them over.</summary>
    public IPopTextPlayer? popTextPlayer { get; set; }

    readonly GameObject m_objMainScene;
    IBattleScene? mainScene;
    int curBattleID = NONE;
    CampaignSceneInfo? waitingStart;

    public BattleController()
    {
        m_objMainScene = GameObject.Find("mainScene") ?? new GameObject("mainScene");
        SceneUtil.AddToNoDestroy(m_objMainScene);
        Messenger.AddListener<CampaignSceneInfo>(SceneEventType.START_SCENE, onStartScene);
        Messenger.AddListener(BattleEventType.BATTLE_DESTROY_ALLUNIT, OnDestroyAllUnit);
        Messenger.AddListener(SceneEventType.SCENE_QUITE_COMPLETE, QuiteScene);
    }

    /// <summary>The introduction fight of a new player. Ignored while a battle runs: two scenes would both answer its events.</summary>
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

    /// <summary>A battle that runs is not started twice. During a quit the start waits, or it would go with the old scene.</summary>
    void onStartScene(CampaignSceneInfo info)
    {
        if (mainScene is { IsQuitting: true })
        {
            waitingStart = info;
            return;
        }
        if (mainScene != null && info.battleID == curBattleID)
            return;
        curBattleID = info.battleID;
        mainScene = m_objMainScene.GetComponent<PVEScene>() ?? AddScene<PVEScene>();
        try
        {
            mainScene.StartScene(info, popTextPlayer!, dataRepo);
        }
        catch
        {
            curBattleID = NONE; // it may be tried again
            throw;
        }
    }

    T AddScene<T>()
        where T : IBattleScene, new()
    {
        var scene = m_objMainScene.AddComponent<T>();
        scene.QuitEnded += StartWaitingBattle;
        return scene;
    }

    void StartWaitingBattle()
    {
        if (waitingStart is not { } info)
            return;
        waitingStart = null;
        onStartScene(info);
    }

    void OnDestroyAllUnit() => mainScene?.DestroyAllRoles();

    void QuiteScene() => curBattleID = NONE;
}
