using kq.battlescene;
using kq.evt;
using kq.model;

namespace kq;

// Slots, the soldiers on them, and losses.
public partial class SoldierUnit
{
    public uint SoldierCurHp;
    public uint SoldierMaxHp;

    /// <summary>The head count at set-up; <see cref="CurCnt"/> is the count reported last. One model stands for many heads.</summary>
    public uint Cnt;
    public uint CurCnt;

    /// <summary>The number of heads lost with the last drop of hit points.</summary>
    public uint CurChangeCnt;

    /// <summary>The number of models at full hit points.</summary>
    public int MAX_MODEL = 10;

    /// <summary>The number of models that were requested.</summary>
    public int ModelMax;

    /// <summary>The number of models that the current hit points call for.</summary>
    public int ModelCnt;

    /// <summary>The number of models still to arrive, which is also the number that the next one gets. Model n takes slot n - 1.</summary>
    public int unLoadSoldierModel;

    internal readonly List<SoldierCtrl> _RemoveSoldiers = [];
    SidePosInfo left_PosList = new();
    SidePosInfo right_PosList = new();
    bool loadEndSent;

    /// <summary>The soldiers who are alive.</summary>
    public List<SoldierCtrl> Soldiers { get; } = [];

    /// <summary>The number of models for the current hit points, rounded up: any hit points left keep one model.</summary>
    public int OutShowModel => SoldierMaxHp == 0 ? 0 : (int)(((long)SoldierCurHp * MAX_MODEL + SoldierMaxHp - 1) / SoldierMaxHp);

    /// <summary>Reads the slots of both sides from the table; all slots are free afterwards.</summary>
    public void initPos()
    {
        foreach (var table in SoldierLayout.Sides(cfg))
        {
            if (table.side == 1)
                left_PosList = table;
            else
                right_PosList = table;
        }
    }

    /// <summary>
    /// Takes full hit points from the script table and puts the soldiers on their first slots, loading them the first time.
    /// </summary>
    public void ReleaseRole()
    {
        MAX_MODEL = SoldierLayout.FullCount(cfg);
        UpdateInitHp(unitInfo.ctrl?.ReadUInt("hp") ?? unitInfo.hpInit, 0);
        ModelCnt = OutShowModel;
        foreach (var soldier in Soldiers)
            OnInitSoldierCtrl(soldier);
        HideSurplus();
        if (ModelMax == 0)
            RequestModels();
    }

    /// <summary>Sets the current and the maximum hit points. The models are not counted anew.</summary>
    public void UpdateInitHp(uint _maxHp, uint _singleHp)
    {
        SoldierCurHp = SoldierMaxHp = _maxHp;
        unitInfo.hp = unitInfo.hpMax = _maxHp;
    }

    /// <summary>Takes new hit points and lets the surplus soldiers die. A rise brings no soldier back and is not shown.</summary>
    public void OnHpChange(uint newHp, uint newCnt)
    {
        if (newHp < SoldierCurHp)
        {
            CurChangeCnt = CurCnt - Math.Min(newCnt, CurCnt);
            CurCnt = newCnt;
            SoldierCurHp = newHp;
            ModelCnt = OutShowModel;
            removeSoldier(Soldiers.Count - ModelCnt);
        }
        unitInfo.hp = SoldierCurHp;
        UpdateHBar(BloodItem.HP);
        if (SoldierCurHp == 0)
            ShowHbar(false);
    }

    /// <summary>Lets <paramref name="num"/> soldiers die, chosen at random; the last of the list dies last.</summary>
    public void removeSoldier(int num)
    {
        if (num < 1)
            return;
        for (int i = 0; i < num && Soldiers.Count > 0; i++)
            TakeOut(Rng.Range(0, Soldiers.Count - 1)).ShowDie(0);
        EndAttackIfAllHaveStruck();
        Messenger.Broadcast(BattleEventType.SOLDIER_MODEL_CHANGE, unitInfo.unitID, (uint)num);
    }

    /// <summary>Puts a soldier on the slot that its number names, facing the enemy.</summary>
    [LuaHidden]
    public void OnInitSoldierCtrl(SoldierCtrl ctrl)
    {
        Occupy(OwnSlots, ctrl, int.Parse(ctrl.Name) - 1);
        ctrl.Rotation = Rotations.Euler(0, unitInfo.sid == 1 ? 90 : -90, 0);
        ctrl.restLookAt();
        ctrl.Scale = new Vector3(PVEScene.MODEL_SCALE * cfg.proportion);
        ctrl.curGridPos = curGridPos;
        ctrl.Position = ctrl.curGridPos;
    }

    /// <summary>
    /// Gives a soldier the free slot that lies furthest forward. Returns false when none lies ahead of the soldier's own.
    /// </summary>
    [LuaHidden]
    public bool ReleaseRoleNewPos(SoldierCtrl so)
    {
        bool enemy = roleType == battleSide.ENEMY;
        var table = enemy ? right_PosList : left_PosList;
        float forward = enemy ? -1 : 1;
        float front = so.off.X * forward;
        int? best = null;
        foreach (var (key, slot) in table.list)
        {
            if (slot.id != 0 || slot.pos.X * forward <= front)
                continue;
            best = key;
            front = slot.pos.X * forward;
        }
        if (best is not { } chosen)
            return false;
        Vacate(table, so);
        Occupy(table, so, chosen);
        return true;
    }

    internal SidePosInfo OwnSlots => unitInfo.sid == 1 ? left_PosList : right_PosList;

    void RequestModels()
    {
        unLoadSoldierModel = ModelMax = ModelCnt;
        if (ModelMax == 0)
            EndLoading();
        for (int i = 0; i < ModelMax; i++)
            ModelManager.GetInst().LoadRole(lvcfg.model, Layers.Default, OnLoadSoldierRole);
    }

    /// <summary>Adds a loaded model as a soldier. A model that is missing or has no slot still counts as arrived.</summary>
    void OnLoadSoldierRole(EngineObject? loaded, object?[]? param)
    {
        int number = unLoadSoldierModel--;
        try
        {
            if (loaded is GameObject model && !TryEnlist(model, number))
                GameObjectUtil.DisposeGameObject(model);
        }
        finally
        {
            if (number == 1)
                EndLoading();
        }
    }

    bool TryEnlist(GameObject model, int number)
    {
        if (disposed || this == null)
            return false;
        if (!OwnSlots.list.ContainsKey(number - 1))
        {
            SoldierLayout.Complain(cfg, $"style1 has no slot for model {number} of side {unitInfo.sid}");
            return false;
        }
        model.Transform.SetParent(Transform, false);
        model.SetActive(true);
        model.Name = number.ToString();
        BattleShaders.Apply(model, BattleShaders.SOLDIER);

        var soldier = model.GetOrAdd<SoldierCtrl>();
        soldier.parent = this;
        soldier.cfg = cfg;
        soldier.AttackPos = AttackPosCallBack;
        soldier.attactBilletEnd = BilletAttack;
        soldier.AttackEnd = OnSoldierHasStruck;
        soldier.LoadWeaps();
        soldier.Hold(isHeld);
        OnInitSoldierCtrl(soldier);
        Soldiers.Insert(0, soldier); // models arrive with falling numbers; the list is in rising order
        HideSurplus();
        return true;
    }

    /// <summary>Hides the soldiers that were lost while their models were loading. A reset shows them again.</summary>
    void HideSurplus()
    {
        while (Soldiers.Count > ModelCnt)
            TakeOut(0).OnShow(false);
    }

    void EndLoading()
    {
        if (loadEndSent)
            return;
        loadEndSent = true;
        Position = curGridPos;
        Messenger.Broadcast(BattleEventType.SOLDIER_LOAD_END, unitInfo.unitID);
    }

    SoldierCtrl TakeOut(int index)
    {
        var soldier = Soldiers[index];
        Soldiers.RemoveAt(index);
        _RemoveSoldiers.Add(soldier);
        Vacate(OwnSlots, soldier);
        return soldier;
    }

    void Occupy(SidePosInfo table, SoldierCtrl soldier, int key)
    {
        var slot = table.list[key];
        slot.id = unitInfo.unitID;
        soldier.off = slot.pos;
        soldier.offid = key;
    }

    static void Vacate(SidePosInfo table, SoldierCtrl soldier)
    {
        if (table.list.TryGetValue(soldier.offid, out var slot))
            slot.id = 0;
    }

    /// <summary>The slots of one side, by key.</summary>
    public class SidePosInfo
    {
        public int side;
        public SortedDictionary<int, PosInfo> list = [];
    }

    public class PosInfo(uint id, Vector3 pos)
    {
        /// <summary>The slot's offset from the formation's home point.</summary>
        public Vector3 pos = pos;

        /// <summary>The id of the formation whose soldier holds the slot; 0 while the slot is free.</summary>
        public uint id = id;
    }
}
