/// <summary>What every protocol command offers the connection layer.</summary>
public interface BaseCmd
{
    /// <summary>The command's number in its category.</summary>
    uint paramVal { get; set; }

    /// <summary>The command's category.</summary>
    uint cmdVal { get; set; }
    uint timestampVal { get; set; }
}
