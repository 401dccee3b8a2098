namespace ProtoCmd;

/// <summary>Base of the messages: records with a category, a number and a time stamp.</summary>
public abstract class ProtoMessage : ProtoRecord, BaseCmd
{
    public abstract uint paramVal { get; set; }
    public abstract uint cmdVal { get; set; }
    public abstract uint timestampVal { get; set; }
}
