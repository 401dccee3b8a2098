/// <summary>What the hero battle tells its debug window, which belongs to the developer tools.</summary>
public abstract class BattleDebugWindow : Component
{
    /// <summary>
    /// BattleSceneController forwards a call only while debugging is on and a window exists, so
    /// data sent while it is closed is not delivered later. The table is passed on unchecked and
    /// can be null.
    /// </summary>
    public abstract void InitData(LuaTableRef? table);
    public abstract void InitSideData(LuaTableRef? table);
    public abstract void AddHero(LuaTableRef? table);
    public abstract void AddSoldier(LuaTableRef? table);
    public abstract void UpdateSideData(LuaTableRef? table);
    public abstract void UpdateHeroData(LuaTableRef? table);
    public abstract void UpdateHeroHp(LuaTableRef? table);
    public abstract void UpdateHeroAnger(LuaTableRef? table);
    public abstract void UpdateSolider(LuaTableRef? table);
    public abstract void AddFightInfo(LuaTableRef? table);
    /// <summary>
    /// Reached through ClearFightLog under the same condition.
    /// </summary>
    public abstract void OnClearLog();
}
