namespace Fight1Cmd;

/// <summary>A run of repeated battles.</summary>
public class RecordData
{
    public int type;

    /// <summary>How many battles were asked for.</summary>
    public int count;

    /// <summary>The script values that the run was started with.</summary>
    public object?[] param = [];

    /// <summary>One record for each battle, in the order of their ends.</summary>
    public List<ExportData> list = [];

    /// <summary>The sum of all battles, once the run is over.</summary>
    public ExportData? finalData;
}
