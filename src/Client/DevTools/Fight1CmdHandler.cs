/// <summary>Statistics of hero battles that run without being shown.</summary>
public class Fight1CmdHandler : IBattleStatistics
{
    public static bool isSkipBattleScene;
    public static Fight1CmdHandler Instance { get; } = new();

    bool IBattleStatistics.TakesReplays => isSkipBattleScene;

    public void ProcessCmd(byte tp1, byte tp2, Stream body) => NotBuilt.Log();
}
