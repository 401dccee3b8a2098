/// <summary>The debug window of the hero battle.</summary>
public class Fight1DebugMono : BattleDebugWindow
{
    /// <summary>
    /// The table is not read here or in the overrides below, so null is handled like a filled one
    /// and no battle data is held between calls.
    /// </summary>
    public override void InitData(LuaTableRef? table) => NotBuilt.Log();

    public override void InitSideData(LuaTableRef? table) => NotBuilt.Log();

    public override void AddHero(LuaTableRef? table) => NotBuilt.Log();

    public override void AddSoldier(LuaTableRef? table) => NotBuilt.Log();

    public override void UpdateSideData(LuaTableRef? table) => NotBuilt.Log();

    public override void UpdateHeroData(LuaTableRef? table) => NotBuilt.Log();

    public override void UpdateHeroHp(LuaTableRef? table) => NotBuilt.Log();

    public override void UpdateHeroAnger(LuaTableRef? table) => NotBuilt.Log();

    /// <summary>
    /// The spelling has to match the member of BattleDebugWindow that it overrides, so rename both
    /// together.
    /// </summary>
    public override void UpdateSolider(LuaTableRef? table) => NotBuilt.Log();

    public override void AddFightInfo(LuaTableRef? table) => NotBuilt.Log();

    public override void OnClearLog() => NotBuilt.Log();
}
