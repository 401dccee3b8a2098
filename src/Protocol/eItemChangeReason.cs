namespace ProtoCmd;

/// <summary>
/// Stands for an enumeration without constants. Declared here as a class, because a .proto file cannot hold an empty enumeration.
/// </summary>
public sealed class eItemChangeReason;
