/// <summary>How scripts let soldiers walk about the home city. Calls are dropped while there is no city. Main thread.</summary>
[LuaVisible]
public static class BuildRoleUtil
{
    /// <summary>The role manager that was created last.</summary>
    public static BuildRoleManager? roleManager;

    static BuildRoleManager? Roles => roleManager != null ? roleManager : null;

    public static void EnterIn() => Roles?.EnterInMap();

    public static void Exit() => Roles?.Exit();

    public static void CreateOneSoldier(int gid, LuaTableRef unitTable) => Roles?.CreateOneSoldier(gid, unitTable);

    public static F2Soldier? GetSoldierByGid(int gid) => Roles?.GetSoldierByGid(gid);

    public static void MoveSoldier(int gid, float x, float y, float tm, bool changedir, bool moveParent) =>
        Roles?.MoveSoldier(gid, x, y, tm, changedir, moveParent);

    public static void StopMove(int gid) => Roles?.StopMove(gid);

    public static void DestroySoldierByGid(int gid) => Roles?.DestroySoldierByGid(gid);

    public static void DestroyAllSoldiers() => Roles?.DestroyAllSoldiers();

    public static void CreateRoleIcon(int gid) => Roles?.CreateRoleIcon(gid);

    public static void ShowRoleIcon(int gid, bool show) => Roles?.ShowRoleIcon(gid, show);

    /// <summary>Does nothing; scripts still call this method.</summary>
    public static void SetRoleOrderCompareTrans(int gid, Transform? transform) { }
}
