namespace Fight1Cmd;

/// <summary>The counters of one record, in the order in which they were made.</summary>
public sealed class TriggerCounts : OrderedDictionary<ETriggerPoint, ExportData.TriggerCount>
{
    /// <summary>Returns the counter of a trigger point, and adds it if need be. The type counts only for a new counter.</summary>
    public ExportData.TriggerCount Ensure(ETriggerPoint point, ETriggerType type = ETriggerType.None)
    {
        if (!TryGetValue(point, out var counter))
            Add(point, counter = new() { point = point, type = type });
        return counter;
    }

    public TriggerCounts Clone()
    {
        var copy = new TriggerCounts();
        foreach (var counter in Values)
            copy.Ensure(counter.point, counter.type).Add(counter);
        return copy;
    }
}
