/*
 * Wraps the recorded messages of a battle, one class for each kind, and translates them into
 * counts. SetCmd decodes a message when it arrives; after the battle, Fight1CmdHandler calls
 * ImportData on all of them in order of arrival. That order matters: side types must be known
 * before heroes are added, and heroes and skills must exist before actions, hits and buffs can be
 * counted on them. Messages about units or skills that cannot be found are passed over.
 */
using static Fight1Cmd.FightCmdStaticUtil;

namespace Fight1Cmd;

/// <summary>Holds one message of a replayed battle. The subclasses in this file say what each message adds to the statistics.</summary>
public class FightCmdBase<T> : IFightCmd
    where T : ProtoMessage
{
    /// <summary>
    /// Null until SetCmd has run, which must come before ImportData.
    /// </summary>
    public T cmd = null!;

    public byte tp1 { get; set; }
    public byte tp2 { get; set; }

    public void SetCmd(byte tp1, byte tp2, Stream body)
    {
        this.tp1 = tp1;
        this.tp2 = tp2;
        // The two numbers must lead to a type that is T or derives from it; otherwise creation or
        // the cast throws.
        cmd = (T)Activator.CreateInstance(CommandFactory.getType(tp1, tp2)!)!;
        // Takes over the stream and closes it even if reading fails.
        using (body)
            RecordedMessage.Read(cmd, body);
    }

    public virtual void ImportData(ExportData data) { }
}

/// <summary>
/// Adds nothing to the record; its arrival makes the handler open a new list of commands.
/// </summary>
class stBattleInstantStartUserCmd_FC : FightCmdBase<stBattleInstantStartUserCmd>;

/// <summary>
/// Adds nothing either; once it is stored, the handler counts the battle.
/// </summary>
class stBattleInstantOverUserCmd_FC : FightCmdBase<stBattleInstantOverUserCmd>;

class stBattleInfoUserCmd_FC : FightCmdBase<stBattleInfoUserCmd>
{
    public override void ImportData(ExportData data)
    {
        // Missing side data counts as type 0, a player.
        data.leftSide.sideType = cmd.leftSideData?.sideType ?? 0;
        data.rightSide.sideType = cmd.rightSideData?.sideType ?? 0;
    }
}

class stBattle1GeneralUnitListUserCmd_FC : FightCmdBase<stBattle1GeneralUnitListUserCmd>
{
    public override void ImportData(ExportData data)
    {
        foreach (var unit in cmd.units)
            AddHero(data, unit.unitID, unit.general?.id ?? 0, unit.general?.skill ?? []);
        // Has to follow the loop, because it collects the skills of the heroes present at that
        // moment.
        data.ProcessHeroData();
    }
}

class stBattle1SoldierGrpPropListUserCmd_FC : FightCmdBase<stBattle1SoldierGrpPropListUserCmd>
{
    public override void ImportData(ExportData data)
    {
        foreach (var unit in cmd.units)
            AddSolider(data, unit.unitID);
    }
}

class stSkillActionUserCmd_FC : FightCmdBase<stSkillActionUserCmd>
{
    const uint Start = 0;

    public override void ImportData(ExportData data)
    {
        if (cmd.action != Start || GetHero(data, cmd.unitid) is not { } hero || GetSkill(hero, cmd.skillid) is not { } skill)
            return;
        // One release counts once per target actually reached: three targets give each buff three
        // chances, none gives no chance.
        for (int i = 0; i < cmd.realTargets.Count; i++)
            skill.AddTriggerCount(ETriggerPoint.SkillRelease);
    }
}

class stSkillResultUserCmd_FC : FightCmdBase<stSkillResultUserCmd>
{
    public override void ImportData(ExportData data)
    {
        if (GetSkill(data, cmd.skillid) == null)
            return;
        // Critical is tested before blocked, so damage that is both counts as Baoji. Plain damage
        // adds nothing for the target here; Hit is counted from other messages.
        if (PointOfTarget() is { } point)
            GetHero(data, cmd.targetid)?.AddTriggerCount(point);
        // The attacker's count does not depend on the result, so healing counts as well.
        GetHero(data, cmd.attackerid)?.AddTriggerCount(ETriggerPoint.Attack);
    }

    /// <summary>
    /// Returns the trigger point that the result means for its target. The results 4 and 12 are damage, 5 and 13 healing.
    /// </summary>
    ETriggerPoint? PointOfTarget() =>
        cmd.result switch
        {
            4 or 12 when cmd.param1 != 0 => ETriggerPoint.Baoji,
            4 or 12 when cmd.param2 != 0 => ETriggerPoint.Gedang,
            5 or 13 => ETriggerPoint.Heat,
            _ => null,
        };
}

class stUnitStateChangeUserCmd_FC : FightCmdBase<stUnitStateChangeUserCmd>
{
    public override void ImportData(ExportData data)
    {
        bool dies = cmd.state is 1 or 2;
        if (dies)
            GetHero(data, cmd.unitd)?.AddTriggerCount(ETriggerPoint.Die);
    }
}

class stUnitBuffChangeUserCmd_FC : FightCmdBase<stUnitBuffChangeUserCmd>
{
    public override void ImportData(ExportData data)
    {
        bool isGiven = cmd.tp is 1 or 2;
        if (!isGiven || GetHero(data, cmd.attackerID) is not { } hero)
            return;
        if (GetSkill(hero, cmd.skillID) is not { } skill || GetBuff(skill, cmd.buffID) is not { } buff)
            return;
        // With a giving mechanism, the firing belongs to the one buff found, at that mechanism's
        // point. Without one, the skill gave the buff itself, and OnTrigger counts it for all the
        // skill's direct buffs.
        bool byAnotherBuff = cmd.preBufMec != 0;
        if (byAnotherBuff)
            buff.AddTriggerCount(FightCmdType.GetBuffTriggerPoint(cmd.preBufMec));
        else
            skill.OnTrigger();
    }
}

class stUnitBeAttackUserCmd_FC : FightCmdBase<stUnitBeAttackUserCmd>
{
    public override void ImportData(ExportData data)
    {
        // The listed mechanism types do not count as being hit; any other type does.
        bool isNoBlow = cmd.mecType is 2 or 4 or 8 or 18 or 33 or 35 or 36 or 37 or 42;
        if (!isNoBlow)
            GetHero(data, cmd.targetID)?.AddTriggerCount(ETriggerPoint.Hit);
    }
}

class stBattle1TriggerOnBeDmgUserCmd_FC : FightCmdBase<stBattle1TriggerOnBeDmgUserCmd>
{
    /// <summary>
    /// Counts a hit without looking at a mechanism type.
    /// </summary>
    public override void ImportData(ExportData data) => GetHero(data, cmd.targetID)?.AddTriggerCount(ETriggerPoint.Hit);
}
