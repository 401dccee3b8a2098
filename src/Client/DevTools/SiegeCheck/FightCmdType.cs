namespace Fight2Cmd;

/// <summary>The records of the server's check stream, and what its result codes mean.</summary>
public static class FightCmdType
{
    public const uint BATTLE2ACTION_USERCMD_PARA = 55;

    public static readonly Dictionary<uint, Type> FightCmdDic = new() { [BATTLE2ACTION_USERCMD_PARA] = typeof(stBattle2ActionUserCmd) };

    /// <summary>
    /// The message of each result code. The last five have no <see cref="emBattle2CheckResult"/>, and no mask reports them.
    /// </summary>
    public static readonly string[] battle2ResultMsg =
    [
        "成功",
        "攻击者攻击状态检查未通过",
        "攻击者攻击CD中",
        "攻击者技能消耗检查未通过",
        "攻击者技能释放其它检查未通过",
        "ACTION创建失败",
        "ACTION未找到",
        "ACTION效果次数超上限",
        "ACTION效果间隔检查未通过",
        "ACTION效果持续时间超上限",
        "ACTION STAGE未知",
        "ACTION 目标未找到",
        "锁定目标未找到",
        "锁定目标类型不正确",
        "锁定目标超出攻击范围",
        "锁定小格超出攻击范围",
        "目标未找到",
        "目标阵营不正确",
        "目标类型不正确",
        "目标状态检查未通过",
        "目标不在攻击距离内",
        "目标不在技能生效范围内",
        "技能效果随机有效范围超上限",
        "前后端伤害计算不一样",
        "战斗2技能机制空",
        "战斗2技能机制未找到",
        "战斗2技能机制参数数目错误",
        "战斗2技能机制参数错误",
        "BUFF未找到",
        "BUFF未过期",
        "军师技未找到",
        "阵法等级未找到",
        "阵法定义未找到",
        "召唤失败",
        "攻击者未找到",
        "暴击检查未通过",
        "技能命中检查未通过",
        "移动目标旗帜未找到",
        "移动目标非最近目标",
        "移动目标位置非最佳位置",
        "移动过快",
        "移动初始非军团释放点",
        "移动开始位置与军团当前位置较远",
        "攻击位置偏离攻击者位置",
        "攻击非正确目标",
        "移动目标未找到",
        "没有找到可攻击建筑",
        "士兵暴击时间不一致",
        "暴击重复",
        "前端暴击后端暴击CD中",
        "前端暴击后端触发未触发",
        "前端未触发暴击后端触发",
    ];

    public static ProtoMessage CreateCmd(Type type) => (ProtoMessage)Activator.CreateInstance(type)!;

    /// <summary>Returns the codes of a mask's failed checks, ascending. Bit 0 stands for success.</summary>
    public static List<uint> GetErrorCode(uint high32, uint low32)
    {
        ulong mask = ((ulong)high32 << 32) | low32;
        var codes = new List<uint>();
        for (int code = 1; code < (int)emBattle2CheckResult.BATTLE2CHECKRESULT_SIZE; code++)
            if ((mask & (1ul << code)) != 0)
                codes.Add((uint)code);
        return codes;
    }

    public static string GetErrorInfo(uint code) => code < battle2ResultMsg.Length ? battle2ResultMsg[code] : "未知";
}
