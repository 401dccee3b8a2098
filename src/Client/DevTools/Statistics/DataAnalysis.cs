/*
 * Turns the finished sum of a run into one indented text. Init subscribes the shared instance to
 * the event that Fight1CmdHandler broadcasts when a run ends with at least one replay.
 * Fight1DataAnalysis then walks from heroes to skills to buffs, and BuffFactrial goes on into the
 * buffs that a buff gives.
 */
using System.Text;
using Common;
using Fight1Cmd;
using kq.evt;

/// <summary>
/// Writes the sum of a run of battles to the error log, where testers collect it: the left side's skills and their buffs.
/// </summary>
public class DataAnalysis
{
    static readonly DataAnalysis instance = new();

    public static DataAnalysis GetInstance() => instance;

    /// <summary>Subscribes to the results of runs; only once, however often it is called.</summary>
    public void Init()
    {
        // Both calls pass the same method of the same object, and such delegates compare equal, so
        // the removal can match an earlier subscription.
        Messenger.RemoveListener<RecordData>(BattleEventType.DATA_ANALYSIS_FIGHT1, Fight1DataAnalysis);
        Messenger.AddListener<RecordData>(BattleEventType.DATA_ANALYSIS_FIGHT1, Fight1DataAnalysis);
    }

    public void Fight1DataAnalysis(RecordData run)
    {
        var report = new StringBuilder().AppendLine("Fight1DataAnalysisResult");
        // A run without final data yields just the heading.
        foreach (var hero in run.finalData?.leftSide.heros ?? [])
        {
            report.AppendLine(AddString("武将", hero.heroName, 0));
            foreach (var skill in hero.skills)
            {
                report.AppendLine(AddString("技能", skill.skillName, 1));
                foreach (var buff in skill.buffs)
                    BuffFactrial(report, buff, 2);
            }
        }
        LoggerHelper.Error(report.ToString());
    }

    public static string AddString(string title, object? value, int depth) => FightCmdStaticUtil.AddString(title, value, depth);

    static void BuffFactrial(StringBuilder report, ExportData.BuffData buff, int depth)
    {
        SingleBuffInfoShow(report, buff, depth);
        // The recursion ends because BuffData.ReadMechanism gives no children to a buff that is
        // among its own givers.
        foreach (var child in buff.buffs)
            BuffFactrial(report, child, depth + 1);
    }

    static void SingleBuffInfoShow(StringBuilder report, ExportData.BuffData buff, int depth)
    {
        report.AppendLine(AddString("buff", buff.buffIdOrArrayId, depth));
        report.AppendLine(AddString("buff本身概率", $"{buff.value}%", depth));
        // CalculateValue works out the percentage here, so Calculate need not have run: 3 fired of
        // 12 chances prints 25, and no chances print 0.
        foreach (var c in buff.buffCountDic.Values)
            report.AppendLine(
                AddString($"触发时机:{c.point},触发概率:{c.CalculateValue()}% ,总次数:{c.totalCount},触发次数:{c.triggerCount}", "", depth)
            );
    }
}
