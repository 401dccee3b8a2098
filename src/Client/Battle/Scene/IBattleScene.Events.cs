/*
 * Declares the battle's reports as abstract methods, so every concrete scene has to answer them,
 * while pausing and quitting have a shared implementation in this same class. Units are named by
 * id, and the bits above the low eight tell the side: 513 >> 8 is 2, the enemy. Lists, new or
 * changed units, buffs and skill actions arrive as script tables, the other reports as plain
 * values.
 */
namespace kq.battlescene;

// What the scripts report through the facade. Positions and speeds come in thousandths of a world unit.
public abstract partial class IBattleScene
{
    // units come and change

    public abstract void OnUnitList(LuaTableRef units);
    public abstract void OnUnitAdd(LuaTableRef unit);
    public abstract void OnUnitChange(LuaTableRef unit);

    // what happens to a unit

    public abstract void OnUnitMove(uint unitID, int flag, int moveType, float endx, float endy, float speed, float time, int skillId);
    public abstract void MoveRolesToPos(float pos, float speed);
    public abstract void OnUnitBeAttack(uint attackerID, uint targetID, int skillId, int mecType);
    /// <summary>
    /// The change is signed here, but unsigned in the formation's counterpart below, so there the
    /// sign cannot tell a loss from a gain.
    /// </summary>
    public abstract void OnUnitHpMpChange(uint unitID, int changeType, uint value, int change);
    public abstract void OnSoldierUnitHpMpChange(uint unitID, int changeType, uint value, uint change, uint soldierCount);
    public abstract void OnSoldierUnitUpdateInitHp(uint unitID, uint maxHp, uint singleCount);
    public abstract void OnUnitStateChange(uint unitID, int state);
    public abstract void OnUnitReset(uint unitID);
    public abstract void OnUnitFly(uint unitID, int state, int type, float duration, Vector3 destPos);
    public abstract void OnUnitBuffChange(LuaTableRef change);
    public abstract void OnUnitRemove(uint unitID);

    /// <param name="delay">The delay in milliseconds.</param>
    public abstract void OnDelayUnitRemove(uint unitID, float delay);
    public abstract void BreakDestroyHero(uint unitID);
    public abstract void OnUnitSetActive(uint unitID, bool active);
    public abstract void OnUnitKillOne(int attackerID, int targetID, int recoverType, int recoverValue);
    public abstract void OnHitdown(uint unitID);
    public abstract void OnShowAttack(uint unitID);
    /// <summary>
    /// The id comes as a float, so it needs a cast before it can serve as a key among the units.
    /// </summary>
    public abstract void onShowSuperSkillBar(float unitID, float remaining, float total);

    // skills and stages

    public abstract void OnSkillAction(LuaTableRef action);
    public abstract void OnSkillResult(
        uint attackerid,
        uint targetid,
        int skillid,
        int result,
        uint param0,
        uint param1,
        uint param2,
        uint param3,
        uint param4,
        uint param5,
        uint param6,
        uint param7,
        uint param8,
        uint param9
    );
    public abstract void OnStartBullet(
        int tpid,
        uint attackerID,
        uint startID,
        uint targetID,
        int skillid,
        int bulletid,
        int bulletidx,
        float tm,
        Vector3 endPos
    );
    /// <summary>
    /// Only the index comes back, so whoever ends a bullet must find it by the bulletidx given to
    /// OnStartBullet.
    /// </summary>
    public abstract void OnEndBullet(int bulletidx);

    /// <param name="change">0 when the stage begins, 1 when it ends.</param>
    public abstract void OnBattleStageChange(int stage, int change);
    public abstract void ShowWin();
    /// <summary>
    /// The result may be null, so callers have to handle a hero without a target.
    /// </summary>
    public abstract RoleCtrl? findTarget(RoleCtrl ctrl);
    public abstract Vector3 GetSideCenterPos(int side, int rangeType);
}
