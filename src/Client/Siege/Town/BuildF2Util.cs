/// <summary>How scripts show a fight in the home city. Calls are dropped while no city map is loaded. Main thread.</summary>
[LuaVisible]
public static class BuildF2Util
{
    /// <summary>The fight of the city map that was set up last.</summary>
    public static BuildF2BattleManager? battleManager;

    static BuildF2BattleManager? Fight => battleManager != null ? battleManager : null;

    public static void SetBuildingAttackTarget(int buildingGid, int soldierGid) => Fight?.SetBuildingAttackTarget(buildingGid, soldierGid);

    public static void BuildingPlayAttack(int gid, float time, float repeatTime) => Fight?.BuildingPlayAttack(gid, time, repeatTime);

    public static void BuildingStopInvoke(int gid) => Fight?.BuildingStopInvoke(gid);

    public static void SetSoldierLookAt(int gid, Vector2 pos) => Fight?.SetSoldierLookAt(gid, pos);

    public static void SoldierHPChange(int gid, float curHp, float maxHp) => Fight?.SoldierHPChange(gid, curHp, maxHp);

    public static void SetSoldierAttack(int gid, bool value) => Fight?.SetSoldierAttack(gid, value);

    /// <summary>
    /// Shoots from a siege soldier to a siege building. The city's own soldiers and buildings are not found, so nothing flies.
    /// </summary>
    public static void AddArrowToTakeDamage(
        string path,
        int soldierGid,
        int buildingGid,
        int damage,
        float speed,
        float height,
        string? arriveEffName,
        int actionId,
        string? otherInfo,
        string? EffectPath
    ) => Fight?.AddArrowTakeDamage(path, soldierGid, buildingGid, damage, speed, height, arriveEffName, actionId, otherInfo, EffectPath);

    /// <summary>Shoots a projectile from a building to a soldier.</summary>
    public static void AddArrowToTakeDamage2(
        string path,
        int buildingGid,
        int soldierGid,
        float speed,
        float height,
        int skillGid,
        LuaFunctionRef? luaCallback,
        string? EffectPath
    ) => Fight?.AddArrowTakeDamage2(path, buildingGid, soldierGid, speed, height, skillGid, luaCallback, EffectPath);

    /// <summary>Shoots a projectile from a building to a cell.</summary>
    public static void AddArrowToTakeDamage3(
        string path,
        int buildingGid,
        Vector2 grid,
        float speed,
        float height,
        int skillGid,
        LuaFunctionRef? luaCallback,
        string? EffectPath
    ) => Fight?.AddArrowTakeDamage2(path, buildingGid, grid, speed, height, skillGid, luaCallback, EffectPath);

    /// <summary>Returns the effect's handle; 0 for none.</summary>
    public static int PlayEffect(
        string effectName,
        int targetId,
        int targetType,
        int ownId,
        Vector3 pos,
        float liveTime,
        float delayTime,
        Vector3 worldUp,
        float scale,
        int sortingOrder,
        bool alphaDispose,
        Vector3 forceAngle
    ) =>
        Fight?.PlayEffect(
            effectName,
            targetId,
            targetType,
            ownId,
            pos,
            liveTime,
            delayTime,
            worldUp,
            scale,
            sortingOrder,
            alphaDispose,
            forceAngle
        ) ?? EffectManager.INVALID_EFFECT_ID;

    public static void RemoveEffect(int index) => Fight?.RemoveEffect(index);
}
