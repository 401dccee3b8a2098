using System.Text;
using Common;

namespace Fight2Cmd;

/// <summary>
/// Turns the records of a siege battle that the server has checked into log lines that name each failed check. Main thread.
/// </summary>
public class Fight2CmdHandler : ISiegeCheckLog
{
    const int LinesInBlock = 200;
    const string BlockHead = "F2RecordLog \r\n";

    // where the result mask stands among an action's parameters
    const int HighWord = 2;
    const int LowWord = 3;

    /// <summary>The text of each result code as a log line shows it, indexed by code.</summary>
    static readonly string[] codeTexts = [.. FightCmdType.battle2ResultMsg.Select((text, code) => $"{code}|{text}")];

    readonly Dictionary<int, Action<ProtoMessage>> subFun = [];
    readonly List<string> logArr = [];

    /// <summary>Only the first faulty record of a stream is logged.</summary>
    bool hasLoggedFault;

    Fight2CmdHandler() => addProcessor((int)FightCmdType.BATTLE2ACTION_USERCMD_PARA, OnBattle2ActionUserCmd);

    public static Fight2CmdHandler Instance { get; } = new();

    public void addProcessor(int number, Action<ProtoMessage> handler) => subFun[number] = handler;

    public void StartLog()
    {
        logArr.Clear();
        hasLoggedFault = false;
    }

    /// <summary>Handles one record of the check stream. Only the record's number counts, not its category.</summary>
    public void ProcessCmd(byte tp1, byte tp2, Stream body)
    {
        if (!FightCmdType.FightCmdDic.TryGetValue(tp2, out Type? type))
            return;
        ProtoMessage cmd = RecordedMessage.Read(FightCmdType.CreateCmd(type), body);
        try
        {
            subFun.GetValueOrDefault((int)cmd.paramVal)?.Invoke(cmd);
        }
        catch (Exception e)
        {
            if (!hasLoggedFault)
                LoggerHelper.Error($"process2 cmd error:{e},cmd:{cmd}");
            hasLoggedFault = true;
        }
    }

    /// <summary>Writes the collected lines to the debug log in blocks. The last block is written even when it is empty.</summary>
    public void PrintLog()
    {
        if (!LoggerHelper.CheckLogLv(LogLevel.DEBUG))
            return;
        for (int first = 0; first <= logArr.Count; first += LinesInBlock)
        {
            var block = new StringBuilder(BlockHead);
            foreach (string line in logArr.Skip(first).Take(LinesInBlock))
                block.Append(line).Append("\r\n");
            LoggerHelper.Debug(block.ToString());
        }
    }

    void OnBattle2ActionUserCmd(ProtoMessage message)
    {
        var action = (stBattle2ActionUserCmd)message;
        uint high = action.@params[HighWord];
        uint low = action.@params[LowWord];
        var failed = FightCmdType.GetErrorCode(high, low).ConvertAll(code => codeTexts[code]);
        string line = $"actionTime[{action.actionTime}] code:[{high},{low}]errorcode:[{string.Join(',', failed)}]";
        logArr.Add(line);
        GameObjectUtil.F2Log(line);
    }
}
