/// <summary>Turns the recorded commands of a checked siege battle into log lines.</summary>
public class Fight2CmdHandler : ISiegeCheckLog
{
    public static Fight2CmdHandler Instance { get; } = new();

    public void StartLog() => NotBuilt.Log();

    public void ProcessCmd(byte tp1, byte tp2, Stream body) => NotBuilt.Log();

    public void PrintLog() => NotBuilt.Log();
}
