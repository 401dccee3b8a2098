using kq.anim;
using kq.BattleScene;
using kq.evt;
using kq.model;
using kq.skill;

namespace kq.battlescene;

/// <summary>
/// Presents one hero battle. The rules run in the scripts, which drive the scene through <see cref="FightUtil"/>. The scene owns the units
/// and the two skill handlers, and broadcasts its events guarded, so that a failing script leaves nothing half done. Main thread only.
/// </summary>
[LuaHandle]
public abstract partial class IBattleScene : Component
{
    public const int CAPTAIN_UNIT_ID = -1;
    public const string BATTLE_PANEL = "fuben/BattleCopyFightMain";

    public readonly Dictionary<uint, Role> allRoles = [];
    public readonly Dictionary<uint, IUnitBase> allSoldierUnits = [];

    /// <summary>Copies that stand in for heroes during a cinematic; the skill handlers look here first.</summary>
    public readonly Dictionary<uint, Role> superMainSkillRoles = [];

    // the centres of the front and back row of each side
    public readonly Vector3 centerPos_front_left = new(-3.17f, 0, -1.5f);
    public readonly Vector3 centerPos_back_left = new(-5.04f, 0, -1.5f);
    public readonly Vector3 centerPos_front_right = new(3.17f, 0, -1.5f);
    public readonly Vector3 centerPos_back_right = new(5.04f, 0, -1.5f);

    readonly List<Role> waiting = [];
    bool missingPathFinderReported;

    public IPopTextPlayer? popTextPlayer { get; private set; }
    public IDataRepository? dataRepo { get; set; }
    public ISkillStageHandler m_skillStageHandler { get; private set; }
    public ISkillResultHandler m_skillResultHandler { get; private set; }

    /// <summary>The main camera's controller.</summary>
    public CameraCtrl? cameraCtrl => CameraCtrl.Instance != null ? CameraCtrl.Instance : null;

    /// <summary>The main camera's screen effect.</summary>
    public CameraEffect? cameraEffect => cameraCtrl?.GetComponent<CameraEffect>();

    public override int UpdateOrder => FrameOrder.BattleScene;

    /// <summary>Hands the scene its skill handlers, in place of those that it has.</summary>
    public void UseSkillHandlers(ISkillStageHandler stages, ISkillResultHandler results)
    {
        m_skillStageHandler?.Destroy();
        m_skillStageHandler = stages;
        m_skillResultHandler = results;
        sceneSpeedMgr = new SceneSpeedManager(this, stages);
        results.Scene = this;
        stages.Scene = this;
        stages.Awake();
        stages.EffectBehave = GameObject.GetOrAdd<SkillEffectBehave>();
    }

    public virtual void StartScene(SceneInfo info, IPopTextPlayer? popTextPlayer, IDataRepository? dataRepo)
    {
        cameraCtrl?.RevertBattleScene();
        cameraCtrl?._battleType = info.tp;
        DestroyAllRoles();
        EndPauses();
        this.popTextPlayer = popTextPlayer;
        popTextPlayer?.SetBattleType(info.tp);
        this.dataRepo = dataRepo;
        Messenger.Broadcast(UILayerEvent.ENTER_DUP, info);
    }

    public Role? GetRoleById(uint id) => allRoles.GetValueOrDefault(id);

    /// <summary>Returns the hero of that id; throws for an unknown id.</summary>
    public Role RequireRole(uint id) => GetRoleById(id) ?? throw new KeyNotFoundException($"no hero with the unit id {id}");

    /// <summary>Returns the formation of that id, or null.</summary>
    public IUnitBase? GetUnitById(uint id) => allSoldierUnits.GetValueOrDefault(id);

    /// <summary>Returns the hero of that id, or else the formation, or null.</summary>
    public IUnitBase? FindUnit(uint id) => GetRoleById(id) ?? GetUnitById(id);

    /// <summary>Returns a side's heroes except the categories 2 and 3, plus the changing heroes of category 3 of either side.</summary>
    public List<Role> GetRoleListByType(battleSide side) =>
        [.. allRoles.Values.Where(role => role.cfg is { tp: 3, tpchange: 1 } || (role.roleType == side && role.cfg.tp is not (2 or 3)))];

    public virtual void DestoryRole(uint id)
    {
        if (allRoles.Remove(id, out var role))
            role.Dispose();
    }

    public virtual void DestroyAllRoles()
    {
        IUnitBase[] units = [.. allRoles.Values, .. allSoldierUnits.Values];
        allRoles.Clear();
        allSoldierUnits.Clear();
        foreach (var unit in units)
            Release(unit);
    }

    /// <summary>The x of the middle of a stage; 0 for an unknown map or stage.</summary>
    public float GetMapCenterPos(int stage, int sceneId) =>
        stage is >= -1 and <= 2 && ConfigAsset.Instance.GetById<MapConfig>(sceneId) is { } map ? map.pos(Math.Max(stage, 0) + 1) / 1000 : 0;

    /// <param name="cfgid">A row of the colour table.</param>
    public void ShowPopText(uint unitID, string txt, int cfgid)
    {
        if (GetRoleById(unitID)?.ctrl is { } ctrl && ConfigAsset.Instance.GetById<ColorTableConfig>(cfgid) is { } style)
            popTextPlayer?.AddPopText(txt, ctrl.headTransform.Position, style);
    }

    /// <summary>Logs the missing path finder, once a battle, however many heroes want to walk.</summary>
    internal void ReportMissingPathFinder()
    {
        if (!missingPathFinderReported)
            LoggerHelper.Error("the battle scene has no MyAStar: heroes with an AI stand still");
        missingPathFinderReported = true;
    }

    protected virtual void AddAllListeners()
    {
        Messenger.AddListener<bool>(BattleEventType.BATTLE_RELEASE_SUPERMAIN_SKILL, OnReleaseSuperMainSkill);
        Messenger.AddListener<bool>(BattleEventType.BATTLE_RELEASE_CAPTAIN_SKILL, OnReleaseCaptainSkill);
    }

    protected virtual void RemoveAllListeners()
    {
        Messenger.RemoveListener<bool>(BattleEventType.BATTLE_RELEASE_SUPERMAIN_SKILL, OnReleaseSuperMainSkill);
        Messenger.RemoveListener<bool>(BattleEventType.BATTLE_RELEASE_CAPTAIN_SKILL, OnReleaseCaptainSkill);
    }

    protected override void OnCreated()
    {
        AddAllListeners();
        UseSkillHandlers(new SkillStageHandler(), new SkillResultHandler());
        Messenger.Broadcast(UIEventType.SHOW_CAMERA);
    }

    protected override void OnUpdate()
    {
        m_skillStageHandler.Update();
        waiting.Clear();
        foreach (var role in allRoles.Values)
            if (role.IsWaiting)
                waiting.Add(role);
        foreach (var role in waiting) // not in the registry itself: the end of a hero may reach the scripts, which may add and remove units
            if (GetRoleById(role.unitInfo.unitID) == role)
                role.OnUpDate();
    }

    protected override void OnDestroyed()
    {
        RemoveAllListeners();
        if (ReferenceEquals(FightUtil.curScene, this))
            FightUtil.curScene = null;
        try
        {
            m_skillStageHandler.Destroy();
        }
        finally
        {
            // the effect manager outlives the battle, and must not begin the next one in the middle of a main skill
            curMainSkillRoles.Clear();
            EffectManager.GetInst().OnMainSkill(false, null);
            DestroyAllRoles();
        }
    }

    /// <summary>
    /// Gives back the models and the script table of a unit that has left the registry. A formation's object goes with its fallen soldiers.
    /// </summary>
    protected static void Release(IUnitBase unit)
    {
        try
        {
            unit.Dispose();
        }
        catch (Exception e)
        {
            LoggerHelper.Except(e, "dispose unit:" + unit.unitInfo.unitID);
        }
        unit.unitInfo.ReleaseScript();
        Destroy((unit as SoldierUnit)?.GameObject);
    }

    /// <summary>The page of the campaign that a battle was entered from.</summary>
    [LuaVisible("BattleCopyMainInfo")]
    public class BattleCopyMainInfo
    {
        public uint chapterId;
        public uint bopage;
    }
}
