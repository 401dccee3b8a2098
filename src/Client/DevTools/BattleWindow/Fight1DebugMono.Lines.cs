using kq;
using static CommonFight1Util;

// The two kinds of lines: what the battle scripts tell, and captured log messages.
public partial class Fight1DebugMono
{
    /// <summary>A line of the battle scripts.</summary>
    public sealed class cInfoData
    {
        const int ReflectedStyle = 2;

        /// <summary>The battle's time, as the script has sent it.</summary>
        public readonly int timerTamp;
        public readonly EDebugInfoType type;
        public readonly EDebugInfoLevel level;
        public readonly string title;

        /// <summary>The first column of the line: mostly the unit. <see cref="content2"/> says what happened to that unit.</summary>
        public readonly string content1;
        public readonly string content2;

        public cInfoData(cFightData fightData, LuaTableRef table)
        {
            timerTamp = Int(table, "time");
            type = (EDebugInfoType)Int(table, "type");
            level = (EDebugInfoLevel)Int(table, "level");
            title = FightDebugWords.TypeLabel(type);
            content1 = type switch
            {
                EDebugInfoType.FightState => StageText(table),
                > EDebugInfoType.None and < EDebugInfoType.Max => fightData.UnitText(Int(table, "id")),
                _ => ConvertString(table.Get("content1")),
            };
            content2 = type switch
            {
                EDebugInfoType.Skill => SkillText(Int(table, "skillId")),
                EDebugInfoType.Buff => BuffText(Int(table, "tp"), Int(table, "buffId")),
                EDebugInfoType.Damage => DamageText(table),
                EDebugInfoType.Heal => $"[来源 {Int(table, "skillId")}] +{ConvertLong(table.Get("heal"))}",
                EDebugInfoType.UnitState => FightDebugWords.UnitState(Int(table, "state")),
                EDebugInfoType.FightState => FightDebugWords.Result(Int(table, "result")),
                EDebugInfoType.Anger => $"[当前]{Int(table, "curValue")}\t[变化]{Int(table, "changeValue"):+0;-0}",
                EDebugInfoType.Message => ConvertString(table.Get("message")),
                _ => ConvertString(table.Get("content2")),
            };
        }

        /// <summary>The line as it is written to the battle's log file.</summary>
        public string text => $"[{FightDebugWords.EnglishLevelLabel(level)}]  [{timerTamp}][{title}]  {content1}  {content2}\n";

        public bool Contains(string key) => title.Contains(key) || content1.Contains(key) || content2.Contains(key);

        public void OnGUI()
        {
            using var row = DebugGui.Horizontal();
            Label($"[{timerTamp}]", 100, level);
            Label($"【{title}】", 100, level);
            Label(content1.ReplaceLineEndings(" "), 150, level);
            Label(content2.ReplaceLineEndings(" "), 1500, level);
        }

        static int Int(LuaTableRef table, string key) => ConvertInt(table.Get(key));

        static string StageText(LuaTableRef table) =>
            $"[{FightDebugWords.Stage(Int(table, "stage"))}  {FightDebugWords.StageChange(Int(table, "change"))}]";

        static string SkillText(int id) =>
            (ConfigAsset.Instance.GetById<SkillConfig>(id) is { } skill ? $"[{skill.name}]" : "") + "[id]" + id;

        static string BuffText(int state, int id) =>
            $"[{FightDebugWords.BuffState(state)}]" + (BuffName(id) is { } name ? $"[{name}]" : "") + "[id]" + id;

        /// <summary>
        /// Returns a buff's name, taken from the words that float up with its effect; null for a buff with several effects.
        /// </summary>
        static string? BuffName(int id)
        {
            var tables = ConfigAsset.Instance;
            if (tables.GetById<BuffConfig>(id) is not { } buff || RoleCtrl.SoleEffectRow(buff) is not { } effect)
                return null;
            return tables.GetById<ColorTableConfig>(effect.fightwordid)?.name?.Replace("%d", "");
        }

        static string DamageText(LuaTableRef table)
        {
            string source =
                Int(table, "style") == ReflectedStyle
                    ? "[来自{" + ConvertString(table.Get("targetName")) + "}反伤] "
                    : $"[来源 {Int(table, "skillId")}] ";
            string critical = Int(table, "param1") > 0 ? "(暴击)" : "";
            string blocked = Int(table, "param2") > 0 ? "(格挡)" : "";
            string absorbed = Int(table, "abDmg") is >= 1 and var amount ? $"(吸收{amount})" : "";
            return source + ConvertLong(table.Get("damage")) + critical + blocked + absorbed;
        }
    }

    /// <summary>A message of the game's or the engine's log.</summary>
    public sealed class cLogInfo(LogType logType, string text, string stackTrace)
    {
        public readonly string label = $"[{logType}]  {text}";
        public readonly string time = DateTime.Now.ToString();
        public readonly EDebugInfoLevel level = logType switch
        {
            LogType.Error or LogType.Exception => EDebugInfoLevel.Error,
            LogType.Warning => EDebugInfoLevel.Server,
            _ => EDebugInfoLevel.Default,
        };

        /// <summary>The message as rows of one line each, from the top. An error has its stack below it.</summary>
        public string[] Rows()
        {
            bool withStack = level == EDebugInfoLevel.Error && stackTrace != "";
            string whole = withStack ? $"{label}\n{time}  [StackTrace] {stackTrace}" : label;
            return whole.Split(['\r', '\n'], StringSplitOptions.RemoveEmptyEntries);
        }
    }
}
