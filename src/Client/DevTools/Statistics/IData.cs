namespace Fight1Cmd;

/// <summary>A part of a battle's statistics. The bodies here are the answers of parts that count nothing.</summary>
public interface IData
{
    void SetParentData(IData? parent);

    uint GetTriggerCount(ETriggerPoint point) => GetCountDic()?.GetValueOrDefault(point)?.triggerCount ?? 0;

    /// <summary>It happened. Returns the new count.</summary>
    uint AddTriggerCount(ETriggerPoint point) => 0;

    uint GetTotalCount(ETriggerPoint point) => GetCountDic()?.GetValueOrDefault(point)?.totalCount ?? 0;

    /// <summary>It could have happened. Returns the new count.</summary>
    uint AddTotalCount(ETriggerPoint point) => 0;

    /// <summary>Fills in the probabilities of all buffs below.</summary>
    void Calculate() { }

    TriggerCounts? GetCountDic() => null;

    bool AddMec(uint mec) => false;

    /// <summary>A deep copy without links to parents.</summary>
    IData Clone();
}
