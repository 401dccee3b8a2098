/*
 * Hands battle data from script tables to BattleSceneController's static handlers, passing each
 * table through Relay, which owns its release. Nothing here checks curScene or isDebug, and no
 * call runs under Guard, so an exception from a handler reaches the caller.
 */
namespace kq.BattleScene;

// The scripts' feed for the battle's debug window.
public static partial class FightUtil
{
    /// <summary>
    /// Set through OpenDebug and cleared by Reset, which does not call
    /// BattleSceneController.OpenDebug.
    /// </summary>
    public static bool isDebug;

    public static void OpenDebug(bool open)
    {
        isDebug = open;
        BattleSceneController.OpenDebug(open);
    }

    public static void InitData(LuaTableRef? table) => Relay(table, BattleSceneController.InitData);

    public static void InitSideData(LuaTableRef? table) => Relay(table, BattleSceneController.InitSideData);

    public static void AddHero(LuaTableRef? table) => Relay(table, BattleSceneController.AddHero);

    public static void AddSoldier(LuaTableRef? table) => Relay(table, BattleSceneController.AddSoldier);

    public static void UpdateSideData(LuaTableRef? table) => Relay(table, BattleSceneController.UpdateSideData);

    public static void UpdateHeroData(LuaTableRef? table) => Relay(table, BattleSceneController.UpdateHeroData);

    public static void UpdateHeroHp(LuaTableRef? table) => Relay(table, BattleSceneController.UpdateHeroHp);

    public static void UpdateHeroAnger(LuaTableRef? table) => Relay(table, BattleSceneController.UpdateHeroAnger);

    public static void UpdateSolider(LuaTableRef? table) => Relay(table, BattleSceneController.UpdateSolider);

    public static void AddFightInfo(LuaTableRef? table) => Relay(table, BattleSceneController.AddFightInfo);

    public static void ClearFightLog() => BattleSceneController.ClearFightLog();

    public static void ShowBattleLog(string text) => Messenger.Broadcast(kq.evt.BattleEventType.LOG_UPDATE, text);

    /// <summary>
    /// Logged as an error although nothing has failed; SetScale changes the game's time scale, so
    /// the two clocks can drift apart.
    /// </summary>
    public static void TestTime() => LoggerHelper.Error($"GetCurTime realtimeSinceStartup:{Time.UnscaledNow},time:{Time.Now}");

    static void Relay(LuaTableRef? table, Action<LuaTableRef?> feed)
    {
        // Disposes the table even when feed throws, so a handler must not keep it for later; a
        // null table skips disposal but still reaches feed.
        using (table)
            feed(table);
    }
}
