namespace kq.battlescene;

// What happens to a unit: moves, states, hits, hit points, buffs, removal.
public partial class PVEScene
{
    public override void OnUnitMove(uint unitID, int flag, int moveType, float endx, float endy, float speed, float time, int skillId) =>
        NotBuilt.Log();

    public override void MoveRolesToPos(float pos, float speed) => NotBuilt.Log();

    public override void OnUnitBeAttack(uint attackerID, uint targetID, int skillId, int mecType) => NotBuilt.Log();

    public override void OnUnitHpMpChange(uint unitID, int changeType, uint value, int change) => NotBuilt.Log();

    /// <summary>A formation hears of its hit points through its script table.</summary>
    public override void OnSoldierUnitHpMpChange(uint unitID, int changeType, uint value, uint change, uint soldierCount) { }

    public override void OnSoldierUnitUpdateInitHp(uint unitID, uint maxHp, uint singleCount) =>
        (GetUnitById(unitID) as SoldierUnit)?.UpdateInitHp(maxHp, singleCount);

    public override void OnUnitStateChange(uint unitID, int state) => NotBuilt.Log();

    public override void OnUnitReset(uint unitID) => FindUnit(unitID)?.Reset();

    public override void OnUnitFly(uint unitID, int state, int type, float duration, Vector3 destPos) => NotBuilt.Log();

    public override void OnUnitBuffChange(LuaTableRef change) => NotBuilt.Log();

    public override void OnUnitRemove(uint unitID) => NotBuilt.Log();

    public override void OnDelayUnitRemove(uint unitID, float delay) => NotBuilt.Log();

    public override void BreakDestroyHero(uint unitID) => NotBuilt.Log();

    public override void OnUnitSetActive(uint unitID, bool active) => NotBuilt.Log();

    public override void OnUnitKillOne(int attackerID, int targetID, int recoverType, int recoverValue) => NotBuilt.Log();

    public override void OnHitdown(uint unitID) => NotBuilt.Log();

    public override void OnShowAttack(uint unitID) => NotBuilt.Log();

    public override void onShowSuperSkillBar(float unitID, float remaining, float total) => NotBuilt.Log();

    void OnAdjustDepth(LuaTableRef adjustment) => NotBuilt.Log();
}
