using FIGHT2;
using kq.siege;

/// <summary>
/// Owns the soldiers that walk on the city map, by the ids that the scripts give them, and the icons above them. An icon outlives its
/// soldier and follows the next one of that id. The component sits on the city map's object.
/// </summary>
[LuaVisible]
public class BuildRoleManager : Component
{
    const int FirstHeroId = 10001;
    const string DefaultModel = "b_qiangbing_role01";

    /// <summary>The parents that a soldier's "parentIndex" chooses from. The first also holds the icons.</summary>
    [Authored]
    public Transform[] roleLayer = [];

    public readonly Dictionary<int, F2Soldier> allRoles = [];
    public readonly Dictionary<int, Transform> roleIconTrans = [];

    /// <summary>Whether scripts want each icon shown, by gid; also for icons that do not exist yet.</summary>
    public readonly Dictionary<int, bool> roleIconShow = [];

    public BuildMapManager? mapManager;

    /// <summary>The player is leaving: models that arrive are given back.</summary>
    public bool clearAll;

    readonly PendingModels loads = new();

    public void EnterInMap() => clearAll = false;

    /// <summary>Cancels the soldiers whose models are still loading. The soldiers on the map stay.</summary>
    public void Exit()
    {
        clearAll = true;
        loads.CancelAll();
    }

    public F2Soldier? GetSoldierByGid(int gid) => allRoles.GetValueOrDefault(gid);

    /// <summary>
    /// Creates a soldier, which replaces one of that id once its model has loaded. A hero without a row in the hero table is not created.
    /// </summary>
    public void CreateOneSoldier(int gid, LuaTableRef unitTable)
    {
        var info = Consume(unitTable);
        var soldier = new F2Soldier { ID = gid, unitInfo = info };
        if (ChooseModel(soldier, info) is not { } modelName)
        {
            soldier.Dispose();
            return;
        }
        loads.Cancel(gid);
        var arrived = loads.Expect(soldier, F2BattleManager.NoRoleModel, model => SetUp(soldier, info, model));
        ModelManager.GetInst().LoadRole(modelName, Layers.Default, arrived);
    }

    public void MoveSoldier(int gid, float x, float y, float tm, bool changedir, bool moveParent) =>
        GetSoldierByGid(gid)?.MoveTo(x, y, tm, changedir, moveParent);

    public void StopMove(int gid) => GetSoldierByGid(gid)?.StopMove();

    public void DestroySoldierByGid(int gid)
    {
        loads.Cancel(gid);
        Remove(gid);
    }

    public void DestroyAllSoldiers() => F2BattleManager.DestroyAll(allRoles, loads);

    /// <summary>Creates the icon of a soldier who is on the map and has none yet. Each id has a template of its own.</summary>
    public void CreateRoleIcon(int gid)
    {
        if (!allRoles.ContainsKey(gid) || roleIconTrans.GetValueOrDefault(gid) != null)
            return;
        if (UnitParts.Create("building/RoleIcon" + gid, "RoleIcon_" + gid) is not { } icon)
            return;
        icon.SetParent(LayerOf(0), true);
        icon.GameObject.SetActive(roleIconShow.GetValueOrDefault(gid));
        roleIconTrans[gid] = icon;
    }

    public void ShowRoleIcon(int gid, bool show)
    {
        roleIconShow[gid] = show;
        roleIconTrans.GetValueOrDefault(gid)?.GameObject.SetActive(show);
    }

    /// <summary>Does nothing; scripts still call this method.</summary>
    public void SetRoleOrderCompareTrans(int gid, Transform? transform) { }

    protected override void OnCreated()
    {
        mapManager = GetComponent<BuildMapManager>();
        BuildRoleUtil.roleManager = this;
    }

    /// <summary>Puts the icons above their soldiers, after the soldiers have moved.</summary>
    protected override void OnLateUpdate()
    {
        foreach (var (gid, icon) in roleIconTrans)
            if (GetSoldierByGid(gid)?.Body is { } body)
                icon.Position = body.Position + Vector3.UnitY;
    }

    protected override void OnDestroyed() => DestroyAllSoldiers();

    static F2UnitInfo Consume(LuaTableRef unitTable)
    {
        using (unitTable)
        {
            int parentIndex = unitTable.ReadInt("parentIndex");
            var info = F2UnitInfo.Of(unitTable);
            info.parentIndex = parentIndex;
            return info;
        }
    }

    static string? ChooseModel(F2Soldier soldier, F2UnitInfo info)
    {
        if (info.res != "")
            return info.res;
        if (info.id < FirstHeroId)
            return DefaultModel;
        soldier.SetHeroConfig(info.id);
        return soldier.HeroCfg?.model;
    }

    Transform? LayerOf(int index) => roleLayer.ElementAtOrDefault(index) ?? roleLayer.FirstOrDefault();

    void SetUp(F2Soldier soldier, F2UnitInfo info, GameObject model)
    {
        if (clearAll)
        {
            soldier.Dispose();
            GameObjectUtil.DisposeGameObject(model);
            return;
        }
        soldier.TakeModel(model, LayerOf(info.parentIndex), "Role" + soldier.ID);
        // the soldier's script may have removed the soldier when the weapons arrived
        if (soldier.Body == null)
            return;
        Remove(soldier.ID);
        allRoles[soldier.ID] = soldier;
        loads.Settle(soldier.ID);
        if (roleIconShow.ContainsKey(soldier.ID))
            CreateRoleIcon(soldier.ID);
        soldier.SetSpawnPosition(mapManager?.Grid.CentreOf(info.Pos_X, info.Pos_Y) ?? default);
    }

    void Remove(int gid)
    {
        if (allRoles.Remove(gid, out var soldier))
            soldier.Dispose();
    }
}
