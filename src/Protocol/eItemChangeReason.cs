namespace ProtoCmd;

/// <summary>An enumeration without constants, which a .proto file cannot hold.</summary>
public sealed class eItemChangeReason;
