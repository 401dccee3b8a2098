/*
 * Starts a hero battle on its map, routes the battle's messages to their handlers and owns the
 * root object that units are parented to. StartScene resets the shared state, runs the base start,
 * places the camera, looks up the map's row and requests the map, then lets either the scripts or
 * the battle panel open the battle. From then on the battle is driven by Messenger events, which
 * AddAllListeners and RemoveAllListeners connect and disconnect in matching pairs. The root is
 * created in OnCreated, because unit creation needs it as a parent, and is destroyed last in
 * OnDestroyed.
 */
using kq.anim;
using kq.BattleScene;
using kq.evt;
using kq.model;
using kq.skill;

namespace kq.battlescene;

/// <summary>
/// The scene of every kind of hero battle. Units, effects, texts, bars and loot all stand at world points: the root of the units lies at
/// the origin, and its scale enlarges their models only.
/// </summary>
public partial class PVEScene : IBattleScene
{
    /// <summary>
    /// OnCreated sets this on the root. A hero model of local scale 1 is therefore drawn at 1.5,
    /// while a formation, which is parented with its world scale kept, stays at 1.
    /// </summary>
    public const float MODEL_SCALE = 1.5f;

    // durations in seconds
    public const float WAIT_DUP_RESULT = 1.5f;
    public const float PLAY_SUC_ANIM_TIME = 3;
    public const float ROLE_DESTROY_TIME = 4;
    public const float STAGE_CHANGE_TIME = 3;

    /// <summary>The one record that is reused to read each skill action.</summary>
    readonly SkillActionData actionData = new();

    /// <summary>What the battle was started with.</summary>
    public CampaignSceneInfo? curSceneInfo { get; private set; }
    /// <summary>
    /// Null until StartScene has found a row, and null again when the map id of a later start is
    /// unknown.
    /// </summary>
    public MapConfig? mapCfg { get; private set; }

    /// <summary>The parent of all heroes and formations.</summary>
    public GameObject battle1Model { get; private set; }

    /// <param name="info">Must be a <see cref="CampaignSceneInfo"/>.</param>
    public override void StartScene(SceneInfo info, IPopTextPlayer? popTextPlayer, IDataRepository? dataRepo)
    {
        Time.Scale = InitConfig.timeScaleLua;
        FightUtil.curScene = this;
        // Another kind of info gives null here, and the exception for it comes only after the base
        // start has run.
        curSceneInfo = info as CampaignSceneInfo;
        // CreateSingleRole copies the hero flag to each head bar it sets up, so heroes that enter
        // now begin without a visible bar.
        heroBarsShown = formationBarsShown = false;
        base.StartScene(info, popTextPlayer, dataRepo);
        if (info is not CampaignSceneInfo campaign)
            throw new ArgumentException($"a battle starts with a {nameof(CampaignSceneInfo)}, not a {info.GetType().Name}");

        cameraCtrl?.RevertBattleScene(); // repeated, because the camera has only now received this map's preset
        cameraCtrl?.SetPos(GetMapCenterPos(0, info.sceneId));
        mapCfg = ConfigAsset.Instance.GetById<MapConfig>(info.sceneId);
        if (mapCfg == null)
        {
            // Without a row there is no map file to go to: the start ends here, and neither the
            // scripts nor the panel are told to open the battle.
            Log.Error("场景配置错误:" + info.sceneId);
            return;
        }
        Messenger.Broadcast(BattleSceneLoader.GOTO, mapCfg.file);
        // The opening does not wait for the map, whose arrival is reported separately to
        // OnMapLoaded.
        if (campaign.introAnimation)
            LeaveIntroToScripts(campaign);
        else
            OpenBattlePanel(campaign);
    }

    protected override void AddAllListeners()
    {
        // Each line needs its counterpart in RemoveAllListeners with the same event, argument
        // types and method. A listener left behind would keep this scene referenced and would
        // still be called after its end.
        base.AddAllListeners();
        Messenger.AddListener<LuaTableRef>(BattleEventType.UNIT_LIST, OnUnitListEvent);
        Messenger.AddListener<LuaTableRef>(BattleEventType.UNIT_ADD, OnUnitAddEvent);
        // The event carries the formation's unit id. EndSoldier strikes it from the waiting set
        // and announces the end of loading once both sets are empty.
        Messenger.AddListener<uint>(BattleEventType.SOLDIER_LOAD_END, EndSoldier);
        Messenger.AddListener<LuaTableRef>(BattleEventType.BATTLE_MOVE_TIAOZHENG, OnAdjustDepth);
        Messenger.AddListener<LuaTableRef>(BattleEventType.BATTLE_WAVE_CHANGE, OnWaveChange);
        Messenger.AddListener<LuaTableRef>(BattleEventType.BATTLE_UNIT_CHANGE, OnUnitChangeEvent);
        Messenger.AddListener(BattleEventType.BATTLE_START_LOAD_HERO, OnStartLoadHero);
        Messenger.AddListener(SceneEventType.GO_GUILD, OnGoGuild);
        Messenger.AddListener<bool>(BattleEventType.BATTLE_SKILL_ANIMA_PLAY, OnSkillAnimaPlay);
        Messenger.AddListener<int, string>(BattleSceneLoader.SCENE_LOADED, OnMapLoaded);
        Messenger.AddListener<string, string, string>(BattleEventType.BATTLE_SOLIDER_STATE_BUFF, OnWinnerPassiveSkill);
        Messenger.AddListener<string>(BattleEventType.BATTLE_ROLE_BACK_END, OnRoleBackEnd);
    }

    protected override void RemoveAllListeners()
    {
        base.RemoveAllListeners();
        Messenger.RemoveListener<LuaTableRef>(BattleEventType.UNIT_LIST, OnUnitListEvent);
        Messenger.RemoveListener<LuaTableRef>(BattleEventType.UNIT_ADD, OnUnitAddEvent);
        Messenger.RemoveListener<uint>(BattleEventType.SOLDIER_LOAD_END, EndSoldier);
        Messenger.RemoveListener<LuaTableRef>(BattleEventType.BATTLE_MOVE_TIAOZHENG, OnAdjustDepth);
        Messenger.RemoveListener<LuaTableRef>(BattleEventType.BATTLE_WAVE_CHANGE, OnWaveChange);
        Messenger.RemoveListener<LuaTableRef>(BattleEventType.BATTLE_UNIT_CHANGE, OnUnitChangeEvent);
        Messenger.RemoveListener(BattleEventType.BATTLE_START_LOAD_HERO, OnStartLoadHero);
        Messenger.RemoveListener(SceneEventType.GO_GUILD, OnGoGuild);
        Messenger.RemoveListener<bool>(BattleEventType.BATTLE_SKILL_ANIMA_PLAY, OnSkillAnimaPlay);
        Messenger.RemoveListener<int, string>(BattleSceneLoader.SCENE_LOADED, OnMapLoaded);
        Messenger.RemoveListener<string, string, string>(BattleEventType.BATTLE_SOLIDER_STATE_BUFF, OnWinnerPassiveSkill);
        Messenger.RemoveListener<string>(BattleEventType.BATTLE_ROLE_BACK_END, OnRoleBackEnd);
    }

    protected override void OnCreated()
    {
        battle1Model = new GameObject("battle1");
        battle1Model.Transform.LocalScale = new Vector3(MODEL_SCALE);
        // The map is loaded after the root exists, and a scene load would otherwise destroy the
        // root together with the units below it.
        GameObject.DontDestroyOnLoad(battle1Model);
        base.OnCreated();
    }

    protected override void OnDestroyed()
    {
        actionData.Dispose();
        try
        {
            // The base cleans up while the units' parent still exists; the finally block removes
            // the root even when that clean-up throws.
            base.OnDestroyed();
        }
        finally
        {
            Destroy(battle1Model);
        }
    }

    static void LeaveIntroToScripts(CampaignSceneInfo info)
    {
        // Only a fort battle has this panel closed first; every kind then hands its info to the
        // listeners of ENTER_BATTLE_SCENE.
        if (info.tp == model.eCallBattleType.CALLBATTLETYPE_FORT)
            Messenger.Broadcast(UIEventType.HIDE_LUA_DIALOG, FORTRESS_PANEL);
        Messenger.Broadcast(SceneEventType.ENTER_BATTLE_SCENE, info);
    }

    static void OpenBattlePanel(CampaignSceneInfo info)
    {
        var request = new ShowDialogData
        {
            data = info,
            layerInfo = new ShowDialogData.LayerInfo { tp = ShowDialogData.LayerType.LOWEST },
            isHideCamera = false,
        };
        Messenger.Broadcast(UIEventType.SHOW_DIALOG, BATTLE_PANEL, request);
    }

    void OnMapLoaded(int success, string scene)
    {
        LoggerHelper.Debug($"onload scene:{curSceneInfo?.sceneId}");
        RenderSetting.SetShadow(true);
        StartTask(BattleShaders.WarmUp());
    }

    // a listener releases the script table that its event carries

    void OnUnitListEvent(LuaTableRef units)
    {
        // The table lives just until OnUnitList returns, so that method turns the elements into
        // records before it creates any unit.
        using (units)
            OnUnitList(units);
    }

    void OnUnitAddEvent(LuaTableRef unit)
    {
        // OnUnitAdd reads the birth effect and its delay from this same table, besides the record,
        // so all reading has to happen inside the using.
        using (unit)
            OnUnitAdd(unit);
    }

    void OnUnitChangeEvent(LuaTableRef unit)
    {
        using (unit)
            OnUnitChange(unit);
    }

    /// <summary>
    /// A battle may be started without a text player; then there is nothing to preload.
    /// </summary>
    void OnStartLoadHero() => popTextPlayer?.PreloadPopText();

    void OnGoGuild() => QuitScene(GUILD_PANEL);

    void OnSkillAnimaPlay(bool over) => m_bSkillAnimaPlayOver = over;
}
