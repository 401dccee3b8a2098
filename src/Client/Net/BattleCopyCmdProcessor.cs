/*
 * Joins the parts of a siege battle's debug record and, once the last part has come, walks the
 * stream and passes each record to CheckLog.
 */
using Common;
using CommonLib.zlib;

/// <summary>Writes what the server recorded of a checked siege battle to the log.</summary>
public class BattleCopyCmdProcessor : BaseCmdProcessor
{
    readonly BattleRecords transfer = new();

    public BattleCopyCmdProcessor() => On<stBattle2VerifyDebugInfoUserCmd>(OnBattle2VerifyDebugInfoUserCmd);

    public static ISiegeCheckLog? CheckLog { get; set; }

    [Inject]
    public IDataRepository _dataRepo { get; set; }

    void OnBattle2VerifyDebugInfoUserCmd(stBattle2VerifyDebugInfoUserCmd cmd)
    {
        CheckLog?.StartLog();
        // All transfers share id 0, so only part numbers tell them apart: part 0 discards whatever
        // was joined before.
        if (transfer.Add(0, cmd.part, cmd.total, cmd.data) is { } records)
            BattleRecords.Walk(
                records,
                (byCmd, byParam, body) => CheckLog?.ProcessCmd(byCmd, byParam, new MemoryStream(body.Array!, body.Offset, body.Count))
            );
        CheckLog?.PrintLog();
    }
}
