/// <summary>Takes what the server recorded while it checked a siege battle.</summary>
public interface ISiegeCheckLog
{
    void StartLog();

    void ProcessCmd(byte tp1, byte tp2, Stream body);

    void PrintLog();
}
