namespace Fight1Cmd;

/// <summary>A part of a battle's statistics. The default implementations serve parts that count nothing.</summary>
public interface IData
{
    void SetParentData(IData? parent);

    uint GetTriggerCount(ETriggerPoint point) => GetCountDic()?.GetValueOrDefault(point)?.triggerCount ?? 0;

    /// <summary>Counts that the trigger fired at this point. Returns the new count.</summary>
    uint AddTriggerCount(ETriggerPoint point) => 0;

    uint GetTotalCount(ETriggerPoint point) => GetCountDic()?.GetValueOrDefault(point)?.totalCount ?? 0;

    /// <summary>Counts a chance for the trigger to fire at this point. Returns the new count.</summary>
    uint AddTotalCount(ETriggerPoint point) => 0;

    /// <summary>Calculates the probabilities of all buffs below this part.</summary>
    void Calculate() { }

    TriggerCounts? GetCountDic() => null;

    bool AddMec(uint mec) => false;

    /// <summary>A deep copy without links to parents.</summary>
    IData Clone();
}
