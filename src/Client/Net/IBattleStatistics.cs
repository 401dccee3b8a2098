/// <summary>Counts hero battles instead of showing them.</summary>
public interface IBattleStatistics
{
    /// <summary>Whether replayed commands go to the statistics instead of the scripts.</summary>
    bool TakesReplays { get; }

    void ProcessCmd(byte tp1, byte tp2, Stream body);
}
