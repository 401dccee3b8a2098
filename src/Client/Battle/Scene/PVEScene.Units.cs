using kq.evt;
using kq.model;

namespace kq.battlescene;

// Units from script tables, and the end of their loading.
public partial class PVEScene
{
    readonly HashSet<uint> waitLoadRoles = [];
    readonly HashSet<uint> waitSoldierLoadRoles = [];

    /// <summary>True while the end of loading must not be announced; see <see cref="WithoutLoadEnd"/>.</summary>
    bool loadEndHeld;

    /// <summary>True while heroes or formations of the last list wait for their models.</summary>
    public bool sceneLoading => waitLoadRoles.Count > 0 || waitSoldierLoadRoles.Count > 0;

    public static t_BattleUnit_Client convertUnit(LuaTableRef table) => t_BattleUnit_Client.Read(table);

    /// <summary>Creates the units of a script list. An element that cannot be read is passed over: the battle begins without it.</summary>
    public override void OnUnitList(LuaTableRef units)
    {
        List<t_BattleUnit_Client> records = [];
        for (int i = 1, length = units.Length; i <= length; i++)
        {
            try
            {
                using var unit = units.ReadTable(i) ?? throw new InvalidCastException("it is not a table");
                records.Add(convertUnit(unit));
            }
            catch (InvalidCastException e)
            {
                LoggerHelper.Error($"OnUnitList error: element {i}: {e.Message}", true);
            }
        }
        ShowUnit(records);
        if (records.Count == 0 && units.Length > 0)
            OnRoleLoadOver(); // nothing of the list could be read, and the scripts still wait for its end
    }

    /// <summary>Adds a hero without waiting for it. The end of loading is announced again when the hero's model is there.</summary>
    public override void OnUnitAdd(LuaTableRef unit)
    {
        string bornFx = unit.ReadText("bornFx");
        float bornDelay = (float)unit.ReadNumber("bornDelay");
        CreateSingleRole(convertUnit(unit), bornFx, bornDelay);
    }

    public override void OnUnitChange(LuaTableRef unit) => ChangeUnit(convertUnit(unit));

    /// <summary>Creates the units and waits for their models. The waits of an earlier list are dropped.</summary>
    public void ShowUnit(List<t_BattleUnit_Client> units)
    {
        DropWaits();
        CreateAll(units, formations: true);
    }

    /// <summary>Creates every record as a hero.</summary>
    public virtual void CreateRoles(t_BattleUnit_Client[] units) => CreateAll(units, formations: false);

    /// <summary>
    /// Creates a hero. A hero that is there already, or whose model is on its way, only takes the new start position; one whose body still
    /// dissolves enters anew. A wave's list names the fallen too: they stay away, and come when they are revived or listed alive.
    /// </summary>
    public void CreateSingleRole(t_BattleUnit_Client unit, string bornFx, float bornDelay)
    {
        var role = GetRoleById(unit.unitID);
        bool staysDead = unit.state != (uint)RoleState.ALIVE || (role is { isDead: true } && unit is { hp: 0, hpMax: > 0 });
        if (role is { IsLeaving: true } or { isAway: true } && !staysDead)
            role.Dispose(); // the body makes room
        if (role != null && (role.GetBody() != null || role.IsModelOnItsWay || staysDead))
        {
            role.originalPos = unit.StartPosition;
            if (unit != role.unitInfo)
                unit.ReleaseScript();
            if (role.GetBody() != null || !role.IsModelOnItsWay)
                EndHeroWait(unit.unitID);
            return;
        }
        if (FindConfig(unit) is not { } cfg)
        {
            EndHeroWait(unit.unitID);
            return;
        }
        allRoles[unit.unitID] = role ??= new Role();
        role.Enter(this, unit, cfg);
        role.headBar.Shown = heroBarsShown;
        if (staysDead)
            role.StayAway();
        role.StartBorn(bornFx, bornDelay);
        role.RequestModel(cfg.model, model => OnLoadRole(role, model), () => OnRequestVoid(role));
    }

    public void CreateSingleSoldierRole(t_BattleUnit_Client unit)
    {
        var cfg = ConfigAsset.Instance.GetById<SoldierbaseConfig>((int)unit.hero.id);
        var lvcfg = cfg == null ? null : ConfigAsset.Instance.GetById<SoldierlvlConfig>(cfg.lvlID, (int)unit.hero.level);
        if (cfg == null || lvcfg == null)
        {
            LoggerHelper.Error("hero not found:" + unit.hero.id + (cfg == null ? "" : " level:" + unit.hero.level));
            unit.ReleaseScript();
            EndSoldier(unit.unitID);
            return;
        }
        RemoveFormerFormation(unit.unitID);
        var root = new GameObject("SoldierRole_" + unit.unitID);
        root.Transform.SetParent(battle1Model.Transform, true); // world scale 1: its soldiers' local positions are world points
        var formation = root.AddComponent<SoldierUnit>();
        formation.unitInfo = unit;
        formation.battleScene = this;
        formation.cfg = cfg;
        formation.lvcfg = lvcfg;
        formation.roleType = unit.Side;
        formation.originalDir = unit.Facing;
        allSoldierUnits[unit.unitID] = formation;
        formation.Hold(IsPaused);
        formation.initSolider(unit);
        ShowBar(formation);
    }

    /// <summary>Gives a hero that stands on the field another record, and that record's model.</summary>
    public void ChangeUnit(t_BattleUnit_Client unit)
    {
        if (GetRoleById(unit.unitID) is not { } role || role.GetBody() == null)
            unit.ReleaseScript();
        else if (FindConfig(unit) is { } cfg)
        {
            role.TakeRecord(unit, cfg);
            role.RequestModel(cfg.model, model => OnLoadChangeRole(role, model));
        }
    }

    /// <summary>Removes a hero and ends the wait for its model.</summary>
    public override void DestoryRole(uint id)
    {
        base.DestoryRole(id);
        if (waitLoadRoles.Remove(id))
            OnRoleLoadOver();
    }

    /// <summary>Removes all units. A list that is still loading is given up, and its end is not announced.</summary>
    public override void DestroyAllRoles()
    {
        DropWaits();
        WithoutLoadEnd(base.DestroyAllRoles);
    }

    void DropWaits()
    {
        waitLoadRoles.Clear();
        waitSoldierLoadRoles.Clear();
    }

    /// <summary>
    /// Runs work without announcing the end of the scene's loading, which would come too early: pooled models answer inside their request,
    /// before the rest of the list is asked for, and a formation that is still loading reports its end when it is disposed.
    /// </summary>
    void WithoutLoadEnd(Action work)
    {
        bool heldBefore = loadEndHeld;
        loadEndHeld = true;
        try
        {
            work();
        }
        finally
        {
            loadEndHeld = heldBefore;
        }
    }

    void CreateAll(IReadOnlyList<t_BattleUnit_Client> units, bool formations)
    {
        foreach (var unit in units)
            WithoutLoadEnd(() => CreateAwaited(unit, formations && unit.isSoldier));
        if (units.Count > 0)
            OnRoleLoadOver();
    }

    /// <summary>Creates a unit and waits for its model. A failure is logged and does not stop the other units.</summary>
    void CreateAwaited(t_BattleUnit_Client unit, bool isFormation)
    {
        var waits = isFormation ? waitSoldierLoadRoles : waitLoadRoles;
        waits.Add(unit.unitID);
        try
        {
            if (isFormation)
                CreateSingleSoldierRole(unit);
            else
                CreateSingleRole(unit, "", 0);
        }
        catch (Exception e)
        {
            LoggerHelper.Except(e, "create unit:" + unit.unitID);
            waits.Remove(unit.unitID);
        }
    }

    /// <summary>Returns the unit's table row. Without one, logs an error, releases the unit's script table and returns null.</summary>
    static cUnitConfig? FindConfig(t_BattleUnit_Client unit)
    {
        var cfg = new cUnitConfig(unit.npcID, unit.hero.id);
        if (!cfg.IsNull())
            return cfg;
        LoggerHelper.Error("hero not found:" + unit.hero.id);
        unit.ReleaseScript();
        return null;
    }

    /// <summary>
    /// Removes the formation that has the id. One that is still loading reports its load end then, which must not end the wait for its
    /// successor.
    /// </summary>
    void RemoveFormerFormation(uint id)
    {
        if (!allSoldierUnits.Remove(id, out var former))
            return;
        bool awaited = waitSoldierLoadRoles.Remove(id);
        WithoutLoadEnd(() => Release(former));
        if (awaited)
            waitSoldierLoadRoles.Add(id);
    }

    void OnLoadRole(Role role, GameObject? model)
    {
        uint id = role.unitInfo.unitID;
        try
        {
            if (model == null)
            {
                LoggerHelper.Error("load role error");
                return;
            }
            var place = role.motion.IsUnderWay ? role.Position : role.originalPos; // a hero can be on its way before its model comes
            PutOn(role, model);
            LoggerHelper.Debug($"{model.Name}_____dlaskdl");
            role.Position = place;
        }
        finally
        {
            EndHeroWait(id);
        }
    }

    void OnLoadChangeRole(Role role, GameObject? model)
    {
        if (model != null)
            PutOn(role, model);
    }

    /// <summary>
    /// Called when a model arrives for a disposed hero. Ends the wait if the hero is still listed and has asked for no other model.
    /// </summary>
    void OnRequestVoid(Role role)
    {
        uint id = role.unitInfo.unitID;
        if (GetRoleById(id) == role && !role.IsModelOnItsWay && waitLoadRoles.Remove(id))
            OnRoleLoadOver();
    }

    void PutOn(Role role, GameObject model)
    {
        model.Transform.SetParent(battle1Model.Transform, false);
        model.SetActive(true);
        role.SetBody(model.Transform, false);
        if (isMainSkillRole((int)role.unitInfo.unitID))
            Layers.SetTree(model, LayerConst.skillcam);
        role.Equip();
        if (role.isHidden || role.isAway)
            model.SetActive(false);
    }

    void EndHeroWait(uint id)
    {
        waitLoadRoles.Remove(id);
        OnRoleLoadOver();
    }

    void EndSoldier(uint id)
    {
        waitSoldierLoadRoles.Remove(id);
        OnRoleLoadOver();
    }

    void OnRoleLoadOver()
    {
        if (loadEndHeld || sceneLoading)
            return;
        Messenger.Broadcast(SceneEventType.INIT_END);
        Messenger.Broadcast(BattleEventType.BATTLE_ROLE_LOAD_END);
    }
}
