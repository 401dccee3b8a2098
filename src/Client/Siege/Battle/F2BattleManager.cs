using FIGHT2;
using kq.city;
using kq.siege;

/// <summary>
/// Owns the units of one siege, by the ids that the scripts give them. A unit is registered when its model has arrived; until then orders
/// for it are ignored. Script tables and functions that are handed in belong to the manager. This file: making and removing units.
/// </summary>
[LuaVisible]
public partial class F2BattleManager : Component
{
    internal const string NoRoleModel = "load role error : prefab can't loaded";

    const int FirstHeroId = 1001;

    /// <summary>The map of the siege manager that was created last.</summary>
    public static Fight2MapManager? mapManager;

    [Authored]
    public Transform? SoldierRoot;

    [Authored]
    public Transform? BuildingRoot;

    /// <summary>The parent of projectiles.</summary>
    [Authored]
    public Transform? OtherRoot;

    /// <summary>The parent of machines.</summary>
    [Authored]
    public Transform? PlayerSkillRoot;

    /// <summary>A parent that is kept for scripts; nothing here reads it.</summary>
    [Authored]
    public Transform? SoldierSkillRoot;

    public readonly Dictionary<int, F2Soldier> allSoldiers = [];
    public readonly Dictionary<int, F2Building> allBuildings = [];

    readonly List<F2Machine> machines = [];
    readonly List<(GameObject Model, ModelUse Use)> ruins = [];

    // soldiers and buildings may share an id
    readonly PendingModels soldierLoads = new();
    readonly PendingModels buildingLoads = new();
    readonly PendingModels otherLoads = new();

    /// <summary>The siege map of this battle; null once the map is destroyed.</summary>
    private protected virtual Fight2MapManager? Map => mapManager != null ? mapManager : null;

    DiamondGrid Grid => Map?.Grid ?? default;

    public F2Soldier? getSoldier(int gid) => allSoldiers.GetValueOrDefault(gid);

    public F2Building? getBuilding(int gid) => allBuildings.GetValueOrDefault(gid);

    /// <summary>Registers a soldier, unless one is registered under that id already.</summary>
    public void addSoldier(F2Soldier soldier) => allSoldiers.TryAdd(soldier.ID, soldier);

    /// <summary>Registers a building, unless one is registered under that id already.</summary>
    public void addBuilding(F2Building building) => allBuildings.TryAdd(building.ID, building);

    /// <summary>Makes an object of the map the view of a registered building, and moves it onto the footprint.</summary>
    public void addBuilding(int gid, F2BuildingCtrl ctrl)
    {
        if (getBuilding(gid) is not { unitInfo: { } info } building)
            return;
        ctrl.SetParent(building);
        building.upsetTransform(Grid.CentreOfFootprint(info.Pos_X, info.Pos_Y, info.isBuilding));
    }

    public F2UnitInfo convertUnit(LuaTableRef unitTable)
    {
        float triggerRange = (float)unitTable.ReadNumber("triggerRange");
        // the number 0 counts as false here, although Lua takes it as true
        bool initActive = unitTable.Get("initActive") is not (null or false or 0.0);
        var info = F2UnitInfo.Of(unitTable);
        info.triggerRange = triggerRange;
        info.initActive = initActive;
        return info;
    }

    /// <summary>Creates a soldier once its model has loaded. A hero without a row in the hero table is not created.</summary>
    public void CreateOneSoldier(int gid, LuaTableRef unitTable)
    {
        var info = Consume(unitTable);
        var soldier = new F2Soldier { ID = gid, unitInfo = info };
        if (Map is { } map)
        {
            soldier.SetCircleMaxAngle(map.CircleMaxAngle);
            soldier.SetCircleYScale(map.CircleYScale);
        }
        if (info.id >= FirstHeroId)
            soldier.SetHeroConfig(info.id);
        if ((info.id >= FirstHeroId ? soldier.HeroCfg?.model : info.res) is { } modelName)
            ModelManager.GetInst().LoadRole(modelName, Layers.Default, soldierLoads.Expect(soldier, NoRoleModel, SetUp));
        else
            soldier.Dispose();

        void SetUp(GameObject model)
        {
            if (TurnAway(allSoldiers, soldier, model))
                return;
            soldier.TakeModel(model, SoldierRoot, "Soldier" + gid);
            soldier.SetSpawnPosition(Grid.CentreOf(info.Pos_X, info.Pos_Y));
            // meanwhile the soldier's script may have removed the soldier, or added another one under this id
            if (soldier.Body == null || !allSoldiers.TryAdd(gid, soldier))
                soldier.Dispose();
        }
    }

    /// <summary>Creates a building. The footprint is occupied at once and until the building is removed, even if no model loads.</summary>
    public void CreateOneBuilding(int gid, LuaTableRef unitTable, string resname, int sortingOrder)
    {
        var info = Consume(unitTable);
        var building = new F2Building { ID = gid, unitInfo = info };
        LoadFightModel(resname, buildingLoads.Expect(building, NoRoleModel, SetUp));
        F2BuildUtil.AddBuilding(gid, info);

        void SetUp(GameObject model)
        {
            if (TurnAway(allBuildings, building, model))
                return;
            UnitParts.PutOnMap(model, Map?.BuildingRoot, "Building" + gid);
            building.SetBody(model);
            UnitParts.RemoveLeftover(model.Transform, UnitParts.SoldierBar);
            PartOrders.Set(model, sortingOrder);
            model.Transform.Position = new Vector3(Grid.CentreOfFootprint(info.Pos_X, info.Pos_Y, info.isBuilding), 0);
            addBuilding(building);
            model.SetActive(info.initActive);
        }
    }

    /// <summary>Creates a siege machine, which stays until the battle is cleared.</summary>
    public void CreateOneMachine(int gid, LuaTableRef unitTable, string resname, int sortingOrder)
    {
        var info = Consume(unitTable);
        var machine = new F2Machine { ID = gid, unitInfo = info };
        LoadFightModel(resname, otherLoads.Expect(machine, "load machine error : prefab can't loaded", SetUp));

        void SetUp(GameObject model)
        {
            machines.Add(machine);
            UnitParts.PutOnMap(model, PlayerSkillRoot, "Machine" + gid);
            model.Transform.Position = new Vector3(Grid.CentreOfFootprint(info.Pos_X, info.Pos_Y, 0), 0);
            PartOrders.Set(model, sortingOrder);
            machine.SetBody(model);
        }
    }

    /// <summary>Adds a ruin, which stays until the battle is cleared.</summary>
    public void AddWasteBuilding(int gid, string resname, Vector3 worldPos, int sortingOrder)
    {
        LoadFightModel(resname, otherLoads.Expect(null, SetUp));

        void SetUp(GameObject model)
        {
            ruins.Add((model, new ModelUse(model)));
            UnitParts.PutOnMap(model, Map?.BuildingRoot, FormattableString.Invariant($"Waste({worldPos.X},{worldPos.Y},{worldPos.Z})"));
            Ruin.Dress(model.Transform, sortingOrder);
            model.Transform.Position = worldPos;
        }
    }

    public void AddTree(int gid, int id, int layer, int x, int y, int length, string? spriteName, float worldX, float worldY)
    {
        Map?.AddObj(gid, layer, new Cell(x, y).ObjectKey, length, spriteName, worldX, worldY);
        F2BuildUtil.AddTree(gid, id, x, y);
    }

    /// <summary>Prepares a soldier model that is only on show.</summary>
    public void AddF2SoldierSrc(Transform? obj)
    {
        if (obj != null)
            obj.GameObject.GetOrAdd<F2SoldierTempCtrl>();
    }

    /// <summary>Replaces a soldier's record; the model stays.</summary>
    public void ChangeSoldier(int gid, LuaTableRef unitTable) => Change(getSoldier(gid), unitTable);

    /// <summary>Replaces a building's record; model and footprint stay.</summary>
    public void ChangeBuilding(int gid, LuaTableRef unitTable) => Change(getBuilding(gid), unitTable);

    public void DestroySoldierById(int gid)
    {
        soldierLoads.Cancel(gid);
        if (allSoldiers.Remove(gid, out var soldier))
            soldier.Dispose();
    }

    public void DestroyBuildingById(int gid)
    {
        buildingLoads.Cancel(gid);
        if (allBuildings.Remove(gid, out var building))
            building.Dispose();
        F2BuildUtil.RemoveBuilding(gid);
    }

    public void DestroyAllSoldiers() => DestroyAll(allSoldiers, soldierLoads);

    public void DestroyAllBuildings() => DestroyAll(allBuildings, buildingLoads);

    /// <summary>Ends the battle: all units, ruins and shots go, and the map lets go of its script functions.</summary>
    public void Clear()
    {
        RemoveEverything();
        Map?.Release();
        Map?.OnDestory();
    }

    internal static void DestroyAll<T>(Dictionary<int, T> units, PendingModels loads)
        where T : SiegeUnit
    {
        loads.CancelAll();
        foreach (var unit in units.Values)
            unit.Dispose();
        units.Clear();
    }

    private protected void RemoveEverything()
    {
        DestroyAllBuildings();
        DestroyAllSoldiers();
        otherLoads.CancelAll();
        machines.ForEach(machine => machine.Dispose());
        machines.Clear();
        foreach (var (model, use) in ruins)
            if (!use.IsOver)
                GameObjectUtil.DisposeGameObject(model);
        ruins.Clear();
        AbortShots();
    }

    protected override void OnCreated() => mapManager = GetComponent<Fight2MapManager>();

    protected override void OnDestroyed() => RemoveEverything();

    static void LoadFightModel(string resname, kq.res.LoadAssetCallback arrived) =>
        ModelManager.GetInst().LoadModel("fight2/" + resname, resname, Layers.SlgMap, arrived);

    /// <summary>Returns true, and gives up the unit and its model, when its id is registered already.</summary>
    static bool TurnAway<T>(Dictionary<int, T> registered, T unit, GameObject model)
        where T : SiegeUnit
    {
        if (!registered.ContainsKey(unit.ID))
            return false;
        unit.Dispose();
        GameObjectUtil.DisposeGameObject(model);
        return true;
    }

    F2UnitInfo Consume(LuaTableRef unitTable)
    {
        using (unitTable)
            return convertUnit(unitTable);
    }

    void Change(SiegeUnit? unit, LuaTableRef unitTable)
    {
        using (unitTable)
            unit?.unitInfo = convertUnit(unitTable);
    }
}
