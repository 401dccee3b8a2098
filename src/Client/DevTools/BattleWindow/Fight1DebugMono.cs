using static CommonFight1Util;

/// <summary>
/// The debug window of the hero battle: both sides, the lines that the battle scripts write, and the log. This file has the calls through
/// which scripts feed the window. Every call but <see cref="InitData"/> is ignored before the first battle, as are unknown units and sides.
/// </summary>
public partial class Fight1DebugMono : BattleDebugWindow
{
    /// <summary>The current battle's data; null until the first battle.</summary>
    public cFightData? fightData { get; private set; }

    /// <summary>Starts a new battle and drops all data of the last one.</summary>
    public override void InitData(LuaTableRef? table)
    {
        if (table == null)
            return;
        fightData = new cFightData(this);
        fightData.InitData(table);
    }

    public override void InitSideData(LuaTableRef? table) => SideOf(table)?.InitData(table!);

    public override void UpdateSideData(LuaTableRef? table) => SideOf(table)?.UpdateData(table!);

    public override void AddHero(LuaTableRef? table) => AddUnit(table, side => side.heroList);

    public override void AddSoldier(LuaTableRef? table) => AddUnit(table, side => side.soldierList);

    public override void UpdateHeroData(LuaTableRef? table) => UnitOf<cHeroData>(table)?.UpdateData(table!);

    public override void UpdateHeroHp(LuaTableRef? table) => UnitOf<cHeroData>(table)?.hp = HitPoints(table!);

    public override void UpdateHeroAnger(LuaTableRef? table) => UnitOf<cHeroData>(table)?.anger = ConvertUInt(table!.Get("anger"));

    public override void UpdateSolider(LuaTableRef? table) => UnitOf<cSoldierData>(table)?.UpdateData(table!);

    public override void AddFightInfo(LuaTableRef? table)
    {
        if (table != null)
            fightData?.AddInfo(new cInfoData(fightData, table));
    }

    public override void OnClearLog() => fightData?.ClearLines();

    /// <summary>Opens the property window on a unit.</summary>
    public void OnPropFunc(cUnitBase unit)
    {
        isOpenProp = true;
        fightData?.curSelectUnit = unit;
    }

    // Scripts feed the window in the frame in which they open it, so it cannot wait for its start.
    protected override void OnCreated()
    {
        ReadSwitches();
        LoggerHelper.OnLog += OnCheckLog;
        Log.Message += LogCallback;
    }

    protected override void OnDestroyed()
    {
        LoggerHelper.OnLog -= OnCheckLog;
        Log.Message -= LogCallback;
    }

    static long HitPoints(LuaTableRef table) => Math.Max(0, ConvertLong(table.Get("hp")));

    cSideData? SideOf(LuaTableRef? table) => table == null ? null : fightData?.Side(ConvertInt(table.Get("side")));

    T? UnitOf<T>(LuaTableRef? table)
        where T : cUnitBase => table == null ? null : fightData?.unitDic.GetValueOrDefault(ConvertInt(table.Get("id"))) as T;

    void AddUnit<T>(LuaTableRef? table, Func<cSideData, OrderedDictionary<int, T>> listOf)
        where T : cUnitBase, new()
    {
        if (table == null || fightData == null)
            return;
        int id = ConvertInt(table.Get("id"));
        if (fightData.unitDic.ContainsKey(id) || SideOf(table) is not { } side)
            return;
        var unit = new T
        {
            id = id,
            side = side.side,
            onPropFunc = OnPropFunc,
        };
        unit.InitData(table);
        listOf(side).Add(id, unit);
        fightData.unitDic.Add(id, unit);
    }

    void OnCheckLog(string text, LogLevel level)
    {
        var type = level switch
        {
            LogLevel.WARNING => LogType.Warning,
            LogLevel.ERROR or LogLevel.EXCEPT => LogType.Error,
            _ => LogType.Log,
        };
        LogCallback(text, "", type);
    }

    /// <summary>Adds a log message to the battle's list. Called on whichever thread wrote the message.</summary>
    void LogCallback(string text, string stackTrace, LogType type)
    {
        if (fightData is not { } battle)
            return;
        var message = new cLogInfo(type, text, stackTrace);
        if (MainThread.IsCurrent)
            Keep();
        else
            MainThread.Post(Keep);

        void Keep()
        {
            battle.AddLog(message);
            isOpenError |= message.level == EDebugInfoLevel.Error;
        }
    }
}
