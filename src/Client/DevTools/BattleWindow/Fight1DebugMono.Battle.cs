using static CommonFight1Util;

public partial class Fight1DebugMono
{
    /// <summary>
    /// The data of one battle. Lines that pass the filters are kept in separate lists, which are rebuilt only when a filter changes: a
    /// frame costs the same however long the battle was.
    /// </summary>
    public sealed class cFightData(Fight1DebugMono fightMono) : cDataBase
    {
        public int battleId;
        public int battleType;
        public int attackType;
        public int dupId;
        public readonly cSideData leftSide = new(1);
        public readonly cSideData rightSide = new(2);

        /// <summary>The heroes and soldier groups of both sides.</summary>
        public readonly Dictionary<int, cUnitBase> unitDic = [];

        /// <summary>The unit that the property window shows.</summary>
        public cUnitBase? curSelectUnit;

        /// <summary>Whether a line of the level Error has come.</summary>
        public bool hasError;
        public string searchKey = "";

        /// <summary>Whether the log window shows plain messages; the next two toggles do the same for warnings and errors.</summary>
        public bool logToggle;
        public bool warningToggle;
        public bool errorToggle = true;

        // the four lists of lines keep the oldest first
        public readonly List<cInfoData> infoList = [];
        public readonly List<cLogInfo> errorList = [];
        internal readonly List<cInfoData> shownInfos = [];
        internal readonly List<(string Text, EDebugInfoLevel Level)> shownLogRows = [];

        internal Vector2 scrollPos;
        internal Vector2 errorPos;
        internal Vector2 propScrollViewPos;

        public override void InitData(LuaTableRef table)
        {
            battleId = ConvertInt(table.Get("battleId"));
            battleType = ConvertInt(table.Get("battleType"));
            dupId = ConvertInt(table.Get("dupId"));
            attackType = ConvertInt(table.Get("attackType"));
        }

        public override void OnGUI()
        {
            if (fightMono.isFull)
                fightMono.FullWin(this);
            else
                fightMono.SmallWin(this);
        }

        public cSideData? Side(int side) =>
            side switch
            {
                1 => leftSide,
                2 => rightSide,
                _ => null,
            };

        /// <summary>Returns a unit's side and name; empty for an unknown unit.</summary>
        public string UnitText(int id) => unitDic.TryGetValue(id, out var unit) ? $"({FightDebugWords.Side(unit.side)}){unit.name}" : "";

        public void AddInfo(cInfoData line)
        {
            hasError |= line.level == EDebugInfoLevel.Error;
            infoList.Add(line);
            Offer(line);
        }

        public void AddLog(cLogInfo message)
        {
            errorList.Add(message);
            Offer(message);
        }

        public void ClearLines()
        {
            hasError = false;
            infoList.Clear();
            errorList.Clear();
            FilterAgain();
        }

        /// <summary>Rebuilds the shown lists, after a change of the search key or of any toggle.</summary>
        public void FilterAgain()
        {
            shownInfos.Clear();
            shownLogRows.Clear();
            infoList.ForEach(Offer);
            errorList.ForEach(Offer);
        }

        /// <summary>Writes the heading and all lines, whatever the filters say. Returns the file's folder.</summary>
        public string WriteLogFile()
        {
            string heading = $"战斗ID：{battleId}\t\t战斗类型：{FightDebugWords.BattleType(battleType)}\t\t副本ID：{dupId}\n";
            CombatLoggerHelper.InitLogWriter("FightOneLog_" + battleId);
            var writer = CombatLoggerHelper.LogWriter!;
            writer.WriteLog(heading + string.Concat(infoList.Select(line => line.text)), LogLevel.NONE, false);
            return writer.LogPath;
        }

        /// <summary>Shows a line if it passes the filters. Errors pass whatever their type.</summary>
        void Offer(cInfoData line)
        {
            bool typeShown = line.level == EDebugInfoLevel.Error || fightMono.typeSwitches[line.type];
            if (typeShown && fightMono.levelSwitches[line.level] && line.Contains(searchKey))
                shownInfos.Add(line);
        }

        void Offer(cLogInfo message)
        {
            bool wanted = message.level switch
            {
                EDebugInfoLevel.Error => errorToggle,
                EDebugInfoLevel.Server => warningToggle,
                _ => logToggle,
            };
            // the window shows this list from its end, so a message's first row goes in last
            if (wanted)
                shownLogRows.AddRange(Enumerable.Reverse(message.Rows()).Select(row => (row, message.level)));
        }
    }
}
