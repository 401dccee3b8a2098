using Common;
using kq.evt;

namespace Fight1Cmd;

/// <summary>
/// Has the server fight one hero battle several times, counts the replays instead of showing them, and announces their sum. A run ends
/// once: when all battles are in, when the last is overdue, or when its scene goes. Main thread.
/// </summary>
public class Fight1CmdHandler : IBattleStatistics
{
    public const int HeroBattle = 1;

    const byte BattleCategory = 7;
    const float SecondsBetweenRequests = 4;
    const float SecondsForLastReplay = 30;

    /// <summary>Whether a run is under way: replays then come here and not to the scripts.</summary>
    public static bool isSkipBattleScene;

    /// <summary>The commands of the open battle; null between battles.</summary>
    List<IFightCmd>? fightCmds;
    int totalNum;

    /// <summary>Battles still to ask for.</summary>
    int lastNum;

    /// <summary>The run that is under way.</summary>
    RecordData? recordData;
    BattleRunner? runner;

    public static Fight1CmdHandler Instance { get; } = new();

    bool IBattleStatistics.TakesReplays => isSkipBattleScene;

    /// <summary>Starts a run of at least one battle; one that is under way ends first.</summary>
    /// <param name="param">Values for the run; the first goes to the script that asks the server for a battle.</param>
    public void OnEnterFight(int type, int num, params object?[] param)
    {
        if (type != HeroBattle)
            return;
        if (recordData != null)
            EndRun(recordData);
        totalNum = lastNum = num;
        isSkipBattleScene = true;
        recordData = new RecordData
        {
            type = type,
            count = num,
            param = param,
        };
        runner = new GameObject(nameof(BattleRunner)).AddComponent<BattleRunner>();
        runner.StartTask(OnIEEnterFight(recordData));
    }

    public void ProcessCmd(byte tp1, byte tp2, Stream body)
    {
        if (tp1 != BattleCategory)
            return;
        if (tp2 == FightCmdType.BATTLE_INSTANT_START_PARA)
        {
            fightCmds = [];
            Log.Info($"第{totalNum - lastNum}次战斗 Start:{Time.Now}");
        }
        if (fightCmds == null || !FightCmdType.FightCmdDic.TryGetValue(tp2, out Type? wrapper))
            return;
        IFightCmd cmd = FightCmdType.CreateCmd(wrapper);
        cmd.SetCmd(tp1, tp2, body);
        fightCmds.Add(cmd);
        if (tp2 == FightCmdType.BATTLE_INSTANT_OVER_PARA)
        {
            ExportCmd();
            Log.Info($"Over:{Time.Now}");
        }
    }

    /// <summary>Counts the open battle and closes it.</summary>
    public void ExportCmd()
    {
        if (fightCmds is not { } commands)
            return;
        fightCmds = null;
        ExportData battle = FightCmdStaticUtil.CreateExportData();
        foreach (IFightCmd cmd in commands)
            cmd.ImportData(battle);
        FightCmdStaticUtil.Log(battle.ToString());
        if (recordData is not { } run)
            return;
        run.list.Add(battle.Clone());
        if (run.list.Count >= run.count)
            EndRun(run);
    }

    /// <summary>Drops the run without announcing a result.</summary>
    internal void Reset()
    {
        isSkipBattleScene = false;
        recordData = null;
        fightCmds = null;
        totalNum = lastNum = 0;
        if (runner != null)
            EngineObject.Destroy(runner.GameObject);
        runner = null;
    }

    IEnumerator OnIEEnterFight(RecordData run)
    {
        try
        {
            while (run == recordData)
            {
                bool isLast = --lastNum < 1;
                LuaManager.Instance?.CallFunVoid("CombatSceneHandle.SendGmBattle", [run.param.FirstOrDefault()]);
                yield return Wait.Seconds(isLast ? SecondsForLastReplay : SecondsBetweenRequests);
                if (isLast)
                    break;
            }
        }
        finally
        {
            EndRun(run);
        }
    }

    void EndRun(RecordData run)
    {
        if (run != recordData)
            return;
        Reset();
        if (run.list.Count == 0)
        {
            LoggerHelper.Error("Battle statistics: the run has ended without any replay.");
            return;
        }
        Log.Info("结束了！！！！！！！！");
        run.finalData = run.list.Skip(1).Aggregate(run.list[0].Clone(), (sum, battle) => sum + battle);
        FightCmdStaticUtil.Log(run.finalData.ToString());
        Messenger.Broadcast(BattleEventType.DATA_ANALYSIS_FIGHT1, run);
    }
}
