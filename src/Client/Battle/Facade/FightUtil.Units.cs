namespace kq.BattleScene;

// What the scripts report of units, and ask about them.
public static partial class FightUtil
{
    const string MOVE_LABEL = "MoveRole";

    // units come and go

    public static void OnUnitList(LuaTableRef units) => OnScene(units, static (scene, table) => scene.OnUnitList(table));

    public static void OnUnitAdd(LuaTableRef unit) => OnScene(unit, static (scene, table) => scene.OnUnitAdd(table));

    public static void OnUnitChange(LuaTableRef unit) => OnScene(unit, static (scene, table) => scene.OnUnitChange(table));

    public static void OnUnitRemove(uint unitID) => OnScene(scene => scene.OnUnitRemove(unitID));

    /// <param name="delay">The delay in milliseconds.</param>
    public static void OnDelayUnitRemove(uint unitID, float delay) => OnScene(scene => scene.OnDelayUnitRemove(unitID, delay));

    public static void BreakDestroyHero(uint unitID) => OnScene(scene => scene.BreakDestroyHero(unitID), "breakDestroyHero");

    public static void OnUnitSetActive(uint unitID, bool active) => OnScene(scene => scene.OnUnitSetActive(unitID, active));

    public static void OnUnitReset(uint unitID) => OnScene(scene => scene.OnUnitReset(unitID));

    public static void OnUnitReliveEffect(uint unitID) => GetRole(unitID)?.ReliveEffect();

    // look-ups of units; they throw nothing, so they need no guard

    public static Role? GetRole(uint unitID) => curScene?.GetRoleById(unitID);

    public static Transform? GetRoleTrans(int unitID) => GetRole((uint)unitID)?.GetBody();

    /// <summary>The x and the depth of a hero or formation; zero for an unknown id.</summary>
    public static Vector2 GetRolePos(uint unitID) => curScene?.FindUnit(unitID)?.Position is { } at ? new Vector2(at.X, at.Z) : default;

    public static RoleCtrl? findTarget(RoleCtrl ctrl) => curScene?.findTarget(ctrl);

    // hits and states

    public static void OnUnitBeAttack(uint attackerID, uint targetID, int skillId, int mecType) =>
        OnScene(scene => scene.OnUnitBeAttack(attackerID, targetID, skillId, mecType));

    public static void OnUnitHpMpChange(uint unitID, int changeType, uint value, int change) =>
        OnScene(scene =>
        {
            LoggerHelper.Debug($"OnUnitHpMpChange change:{change}");
            scene.OnUnitHpMpChange(unitID, changeType, value, change);
        });

    public static void OnSoldierUnitHpMpChange(uint unitID, int changeType, uint value, uint change, uint soldierCount) =>
        OnScene(scene =>
        {
            LoggerHelper.Debug($"OnSoldierUnitHpMpChange change:{change}");
            scene.OnSoldierUnitHpMpChange(unitID, changeType, value, change, soldierCount);
        });

    public static void OnSoldierUnitUpdateInitHp(uint unitID, uint maxHp, uint singleCount) =>
        OnScene(scene => scene.OnSoldierUnitUpdateInitHp(unitID, maxHp, singleCount));

    public static void OnUnitStateChange(uint unitID, int state) => OnScene(scene => scene.OnUnitStateChange(unitID, state));

    public static void OnUnitFly(uint unitID, int state, int type, float duration, Vector3 destPos) =>
        OnScene(scene => scene.OnUnitFly(unitID, state, type, duration, destPos));

    public static void OnUnitBuffChange(LuaTableRef change) => OnScene(change, static (scene, table) => scene.OnUnitBuffChange(table));

    public static void OnUnitKillOne(int attackerID, int targetID, int recoverType, int recoverValue) =>
        OnScene(scene => scene.OnUnitKillOne(attackerID, targetID, recoverType, recoverValue));

    public static void Hitdown(uint unitID) => OnScene(scene => scene.OnHitdown(unitID));

    public static void OnShowAttack(uint unitID) => OnScene(scene => scene.OnShowAttack(unitID));

    /// <summary>Always returns zero.</summary>
    public static Vector3 DoHitAnim(uint unitID, uint srcID, string animName, float duration, float dist, float height)
    {
        OnScene(scene => scene.GetRoleById(unitID)?.ctrl?.DoHitAnim(scene.GetRoleById(srcID), animName, duration, dist, height));
        return default;
    }

    // moves at a speed, in thousandths of a world unit

    public static void OnUnitMove(int unitID, int flag, int moveType, float endx, float endy, float speed, float time, int skillId) =>
        OnScene(scene => scene.OnUnitMove((uint)unitID, flag, moveType, endx, endy, speed, time, skillId));

    public static void MoveRolesToPos(float pos, float speed) => OnScene(scene => scene.MoveRolesToPos(pos, speed));

    // timed moves, in world units and seconds; y is the depth

    public static void WalkRoleToPos(uint unitID, float x, float y, float tm) =>
        OnScene(scene =>
        {
            scene.GetRoleById(unitID)?.WalkToPos(x, y, tm);
            scene.GetUnitById(unitID)?.WalkToPos(x, y, tm);
        });

    /// <summary>Returns where the unit stands.</summary>
    public static Vector3 StopWalk(uint unitID)
    {
        Vector3 position = default;
        OnScene(scene =>
        {
            var unit = scene.FindUnit(unitID);
            unit?.StopMove();
            position = unit?.Position ?? default;
        });
        return position;
    }

    public static void MoveRole(uint unitID, int tp, float x, float y, float tm, bool changedir, float height) =>
        OnScene(scene => scene.FindUnit(unitID)?.MoveRole(tp, x, y, tm, changedir, height, false, 0, null));

    /// <param name="func">Called when a hero arrives; never called for a formation.</param>
    public static void MoveRoleHasCallBack(
        uint unitID,
        int tp,
        float x,
        float y,
        float tm,
        bool changedir,
        float height,
        LuaFunctionRef? func
    )
    {
        if (GetRole(unitID) is { } role)
        {
            Guard(() => role.MoveRole(tp, x, y, tm, changedir, height, false, 0, ScriptCallback.Once(func)), MOVE_LABEL);
            return;
        }
        func?.Dispose();
        MoveRole(unitID, tp, x, y, tm, changedir, height);
    }

    public static void MoveRole_Soldier(uint unitID, int tp, float x, float y, float tm, bool changedir, float height, float delay) =>
        OnScene(scene => scene.GetUnitById(unitID)?.MoveRole(tp, x, y, tm, changedir, height, false, delay, null), MOVE_LABEL);

    /// <summary>Starts the charge of a formation: a move that ends in an attack.</summary>
    public static void Skill_MoveRole_Soldier(
        uint unitID,
        int tp,
        float x,
        float y,
        float tm,
        bool changedir,
        float height,
        bool resetDir,
        float delay
    ) => OnScene(scene => scene.GetUnitById(unitID)?.AttackMoveRole(tp, x, y, tm, changedir, height, resetDir, delay), MOVE_LABEL);

    /// <summary>Moves a hero; with <paramref name="resetDir"/> the hero turns back at the end of the move.</summary>
    public static void MoveRole4(uint unitID, int tp, float x, float y, float tm, bool changedir, float height, bool resetDir) =>
        OnScene(scene => scene.GetRoleById(unitID)?.MoveRole(tp, x, y, tm, changedir, height, resetDir, 0), MOVE_LABEL);

    /// <summary>Moves a hero like <see cref="MoveRole4"/>, with the run clip and the run effects of a skill.</summary>
    public static void SkillMoveRole(
        uint unitID,
        int tp,
        float x,
        float y,
        float tm,
        bool changedir,
        float height,
        bool resetDir,
        int skillId
    )
    {
        OnScene(scene => scene.GetRoleById(unitID)?.ReleaseRunSkill(skillId), MOVE_LABEL);
        MoveRole4(unitID, tp, x, y, tm, changedir, height, resetDir);
    }

    /// <summary>
    /// Pushes a hero away from another one. The push along the depth comes from the heroes' difference in height, so on level ground the
    /// hero moves along x only.
    /// </summary>
    public static void MoveRole2(uint unitID, uint srcID, int tp, float dist, float tm, bool changedir, float height) =>
        Guard(() =>
        {
            if (Push(unitID, srcID, dist) is var (role, push))
                role.MoveRole(tp, role.Position.X + push.X, role.Position.Z + push.Y, tm, changedir, height, false, 0);
        });

    /// <summary>Pushes a hero straight away from another one.</summary>
    public static void MoveRole3(uint unitID, uint srcID, int tp, float dist, float tm, bool changedir, float height)
    {
        if (Push(unitID, srcID, dist) is var (role, push))
            role.MoveRole(tp, role.Position.X + push.X, role.Position.Z + push.Z, tm, changedir, height, false, 0);
    }

    /// <summary>Does nothing; scripts still call this method. A new stage brings the heroes back by itself.</summary>
    public static void ResetHeroPos() { }

    // facing

    public static void LookAt(uint fromID, uint toID) =>
        OnScene(scene =>
        {
            if (scene.GetRoleById(fromID) is { } from && scene.GetRoleById(toID) is { } to)
                from.LookAt(Ground.Direction(from.Position, to.Position));
        });

    public static void LookAtDir(uint unitID, Vector3 dir) => OnScene(scene => scene.RequireRole(unitID).LookAt(dir));

    public static void ResetDir(uint unitID) => GetRole(unitID)?.ResetDir();

    /// <summary>Returns the hero and the offset that pushes it away from the source; null unless both heroes exist.</summary>
    static (Role role, Vector3 push)? Push(uint unitID, uint srcID, float dist) =>
        GetRole(unitID) is { } role && GetRole(srcID) is { } source
            ? (role, Ground.Normalized(role.Position - source.Position) * dist)
            : null;

    static Role RequireRole(uint unitID) => (curScene ?? throw new InvalidOperationException("no battle is running")).RequireRole(unitID);
}
