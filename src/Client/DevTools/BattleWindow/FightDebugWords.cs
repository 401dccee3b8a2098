/// <summary>The words and colours in which the battle window shows the scripts' numbers.</summary>
static class FightDebugWords
{
    const string Unknown = "未知";
    const string Invalid = "无效";

    /// <summary>
    /// The order is the contract: TypeLabel subtracts 1, so type 1 shows the first entry and type 8
    /// the last, while 0 or 9 falls back to "其他".
    /// </summary>
    static readonly string[] types = ["技能", "Buff", "减血", "加血", "人物状态", "战斗阶段", "怒气", "消息"];
    /// <summary>
    /// Entry n serves battle type n + 1, here 1 to 16. Types 14 and 15 share a label, so the
    /// repeated entry must stay, or 16 would lose its own.
    /// </summary>
    static readonly string[] battleTypes =
    [
        "GM",
        "副本",
        "世界",
        "擂台",
        "千层塔",
        "练兵",
        "南蛮入侵GM",
        "南蛮入侵",
        "过关斩将",
        "征服",
        "跨服SLG",
        "外城战斗",
        "卧龙顶",
        "城主任务",
        "城主任务",
        "名城",
    ];

    public static string TypeLabel(EDebugInfoType type) => Pick(types, (int)type - 1, "其他");

    public static string LevelLabel(EDebugInfoLevel level) => Pick(["服务器", "错误"], (int)level - 1, "默认");

    /// <summary>Returns the level's label for the battle's log file.</summary>
    public static string EnglishLevelLabel(EDebugInfoLevel level) => Pick(["SERVER", "ERROR"], (int)level - 1, "DEFAUT");

    public static Color LevelColor(EDebugInfoLevel level) => Pick([Color.Yellow, Color.Red], (int)level - 1, Color.White);

    public static string Side(int side) => Pick(["左", "右"], side - 1, Invalid);

    public static string BattleType(int type) => Pick(battleTypes, type - 1, Invalid);

    /// <summary>
    /// Counts from 0, unlike BattleType, so the number is the index itself. An unknown one stays
    /// readable: 3 gives "ID有误(3)".
    /// </summary>
    public static string AttackType(int type) => Pick(["玩家vs玩家", "玩家vs机器人", "机器人vs机器人"], type, $"ID有误({type})");

    public static string BuffState(int state) => Pick(["增加", "更新", "移除"], state - 1, Unknown);

    public static string UnitState(int state) => Pick(["活着", "死亡", "击飞"], state, Unknown);

    public static string Stage(int stage) => Pick(["将战阶段", "兵战阶段", "战斗结果"], stage - 1, Unknown);

    public static string StageChange(int change) => Pick(["开始", "结束"], change, Unknown);

    /// <summary>
    /// An unknown result yields no text at all, where the other lookups show a word.
    /// </summary>
    public static string Result(int result) => Pick(["左边胜", "右边胜", "超时", "退出"], result - 1, "");

    /// <summary>
    /// Checks both bounds, so a number outside the table gives the fallback instead of an
    /// exception: BattleType(0) arrives here as index -1.
    /// </summary>
    static T Pick<T>(ReadOnlySpan<T> known, int index, T otherwise) => index >= 0 && index < known.Length ? known[index] : otherwise;
}
