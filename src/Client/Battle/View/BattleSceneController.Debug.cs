// The scripts' feed for the battle's debug window. A table is released after the call: the window copies what it needs.
public partial class BattleSceneController
{
    /// <summary>Adds the window of the developer tools to an object.</summary>
    public static Func<GameObject, BattleDebugWindow>? AddDebugWindow;

    /// <summary>True while the scripts' data is passed on to the debug window.</summary>
    public static bool isDebug { get; private set; }
    public static GameObject? FightDebugGo { get; private set; }
    public static BattleDebugWindow? fightMono { get; private set; }

    static BattleDebugWindow? FedWindow => isDebug && fightMono != null ? fightMono : null;

    /// <summary>
    /// Opens or closes the debug window. The window outlasts scene loads, so it can be opened before the map is there, and is destroyed
    /// with the map.
    /// </summary>
    public static void OpenDebug(bool open)
    {
        isDebug = open;
        if (open && FightDebugGo == null)
        {
            FightDebugGo = new GameObject("FightDebug");
            GameObject.DontDestroyOnLoad(FightDebugGo);
            fightMono = AddDebugWindow?.Invoke(FightDebugGo);
        }
        if (fightMono != null)
            fightMono.Enabled = open;
    }

    public static void InitData(LuaTableRef? table) => FedWindow?.InitData(table);

    public static void InitSideData(LuaTableRef? table) => FedWindow?.InitSideData(table);

    public static void AddHero(LuaTableRef? table) => FedWindow?.AddHero(table);

    public static void AddSoldier(LuaTableRef? table) => FedWindow?.AddSoldier(table);

    public static void UpdateSideData(LuaTableRef? table) => FedWindow?.UpdateSideData(table);

    public static void UpdateHeroData(LuaTableRef? table) => FedWindow?.UpdateHeroData(table);

    public static void UpdateHeroHp(LuaTableRef? table) => FedWindow?.UpdateHeroHp(table);

    public static void UpdateHeroAnger(LuaTableRef? table) => FedWindow?.UpdateHeroAnger(table);

    public static void UpdateSolider(LuaTableRef? table) => FedWindow?.UpdateSolider(table);

    public static void AddFightInfo(LuaTableRef? table) => FedWindow?.AddFightInfo(table);

    public static void ClearFightLog() => FedWindow?.OnClearLog();

    static void CloseDebug()
    {
        Destroy(FightDebugGo);
        FightDebugGo = null;
        fightMono = null;
        isDebug = false;
    }
}
