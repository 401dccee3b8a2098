public partial class BattleSceneController : Component
{
    public static BattleSceneController? instance;

    public void openShan(int c) => NotBuilt.Log();

    public void openGray(bool isTure) => NotBuilt.Log();

    public void ForceToGray(bool isTure) => NotBuilt.Log();

    public void DropOutItem(
        string modelName,
        string atlas,
        string iconName,
        Vector3 startPos,
        Vector3 endPos,
        int type,
        int num,
        float delay,
        bool hasChat
    ) => NotBuilt.Log();

    public void CollectAllItem() => NotBuilt.Log();

    public void RecoverAllItem() => NotBuilt.Log();

    // The feed of the debug window. Each table is released after the call.

    public static void OpenDebug(bool open) => NotBuilt.Log();

    public static void InitData(LuaTableRef? table) => NotBuilt.Log();

    public static void InitSideData(LuaTableRef? table) => NotBuilt.Log();

    public static void AddHero(LuaTableRef? table) => NotBuilt.Log();

    public static void AddSoldier(LuaTableRef? table) => NotBuilt.Log();

    public static void UpdateSideData(LuaTableRef? table) => NotBuilt.Log();

    public static void UpdateHeroData(LuaTableRef? table) => NotBuilt.Log();

    public static void UpdateHeroHp(LuaTableRef? table) => NotBuilt.Log();

    public static void UpdateHeroAnger(LuaTableRef? table) => NotBuilt.Log();

    public static void UpdateSolider(LuaTableRef? table) => NotBuilt.Log();

    public static void AddFightInfo(LuaTableRef? table) => NotBuilt.Log();

    public static void ClearFightLog() => NotBuilt.Log();
}
