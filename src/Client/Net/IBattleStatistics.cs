/// <summary>Counts hero battles instead of showing them.</summary>
public interface IBattleStatistics
{
    /// <summary>While it is so, replayed commands come here and not to the scripts.</summary>
    bool TakesReplays { get; }

    void ProcessCmd(byte tp1, byte tp2, Stream body);
}
