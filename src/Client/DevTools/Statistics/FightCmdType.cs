/*
 * Maps command numbers to the wrapper types that decode them, and mechanism numbers to a trigger's
 * point and type. A type found in the dictionary can go to CreateCmd, which returns an empty
 * command that still needs SetCmd before ImportData. The two mechanism switches are separate
 * lookups over the same numbers, so a new trigger mechanism needs an entry in both.
 */
namespace Fight1Cmd;

/// <summary>The battle commands that count, and what the mechanisms of buffs mean.</summary>
public static class FightCmdType
{
    public const uint BATTLE_INFO_USERCMD_PARA = 4;
    public const uint BATTLE_SKILLACTION_USERCMD_PARA = 9;
    public const uint BATTLE_SKILLRESULT_USERCMD = 10;
    public const uint BATTLE_UNITSTATECHANGE_USERCMD = 13;
    public const uint BATTLE_UNITBUFFCHANGE_USERCMD = 14;
    public const uint BATTLE_UNITBEATTACK_USERCMD_PARA = 19;
    public const uint BATTLE_INSTANT_START_PARA = 20;
    public const uint BATTLE_INSTANT_OVER_PARA = 21;
    public const uint BATTLE1_GENERALUNITLIST_USERCMD_PARA = 25;
    public const uint BATTLE1_SOLDIERGRPPROPLIST_USERCMD_PARA = 27;
    public const uint BATTLE1_TRIGGER_ON_BE_DMG_USERCMD_PARA = 46;

    /// <summary>
    /// Keyed by number alone, without the category. The indexer syntax lets a repeated key silently
    /// replace the earlier entry instead of throwing.
    /// </summary>
    public static readonly Dictionary<uint, Type> FightCmdDic = new()
    {
        [BATTLE_INFO_USERCMD_PARA] = typeof(stBattleInfoUserCmd_FC),
        [BATTLE_SKILLACTION_USERCMD_PARA] = typeof(stSkillActionUserCmd_FC),
        [BATTLE_SKILLRESULT_USERCMD] = typeof(stSkillResultUserCmd_FC),
        [BATTLE_UNITSTATECHANGE_USERCMD] = typeof(stUnitStateChangeUserCmd_FC),
        [BATTLE_UNITBUFFCHANGE_USERCMD] = typeof(stUnitBuffChangeUserCmd_FC),
        [BATTLE_UNITBEATTACK_USERCMD_PARA] = typeof(stUnitBeAttackUserCmd_FC),
        [BATTLE_INSTANT_START_PARA] = typeof(stBattleInstantStartUserCmd_FC),
        [BATTLE_INSTANT_OVER_PARA] = typeof(stBattleInstantOverUserCmd_FC),
        [BATTLE1_GENERALUNITLIST_USERCMD_PARA] = typeof(stBattle1GeneralUnitListUserCmd_FC),
        [BATTLE1_SOLDIERGRPPROPLIST_USERCMD_PARA] = typeof(stBattle1SoldierGrpPropListUserCmd_FC),
        [BATTLE1_TRIGGER_ON_BE_DMG_USERCMD_PARA] = typeof(stBattle1TriggerOnBeDmgUserCmd_FC),
    };

    /// <summary>
    /// The type needs a public parameterless constructor and must implement IFightCmd, or this
    /// throws.
    /// </summary>
    public static IFightCmd CreateCmd(Type wrapper) => (IFightCmd)Activator.CreateInstance(wrapper)!;

    public static bool IsTriggerBuff(uint mec) => GetBuffTriggerPoint(mec) != ETriggerPoint.None;

    /// <summary>
    /// Tells what the trigger brings about, not when: 65, 66 and 67 share the point Baoji but yield
    /// Heat, Damage and Buff.
    /// </summary>
    public static ETriggerType GetTriggerType(uint mec) =>
        mec switch
        {
            63 or 66 or 69 or 72 => ETriggerType.Damage,
            61 or 65 or 68 or 71 => ETriggerType.Heat,
            60 or 64 or 67 or 70 or 73 or 75 or 76 or 78 or 82 => ETriggerType.Buff,
            _ => ETriggerType.None,
        };

    /// <summary>
    /// IsTriggerBuff rests on this switch, so a number missing here, such as 62 or 74, is no
    /// trigger. Heat is a point here: 75 fires at Heat, yet its type is Buff.
    /// </summary>
    public static ETriggerPoint GetBuffTriggerPoint(uint mec) =>
        mec switch
        {
            60 => ETriggerPoint.Attack,
            61 or 63 or 64 => ETriggerPoint.Hit,
            65 or 66 or 67 => ETriggerPoint.Baoji,
            68 or 69 or 70 => ETriggerPoint.Gedang,
            71 or 72 or 73 => ETriggerPoint.Die,
            75 => ETriggerPoint.Heat,
            76 => ETriggerPoint.SelfMove,
            78 => ETriggerPoint.EnemyMove,
            82 => ETriggerPoint.SkillRelease,
            _ => ETriggerPoint.None,
        };
}
