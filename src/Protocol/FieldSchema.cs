namespace ProtoCmd;

/// <summary>One field of a class. Lists of numbers are packed into one field, except lists of doubles.</summary>
public sealed class FieldSchema
{
    private readonly string type;

    internal FieldSchema(string[] parts)
    {
        Name = parts[0];
        Number = int.Parse(parts[1]);
        IsList = parts[2][0] is '+' or '!';
        KeepEmpty = parts[2][0] == '!';
        type = parts[2].TrimStart('+', '!');
        Kind = type switch
        {
            "uint32" => FieldKind.UInt32,
            "int32" => FieldKind.Int32,
            "uint64" => FieldKind.UInt64,
            "double" => FieldKind.Double,
            "bool" => FieldKind.Bool,
            "string" => FieldKind.String,
            "bytes" => FieldKind.Bytes,
            _ => FieldKind.Record,
        };
        Default = parts.Length > 3 ? uint.Parse(parts[3]) : 0;
    }

    public string Name { get; }
    public int Number { get; }
    public FieldKind Kind { get; }
    public bool IsList { get; }

    /// <summary>The list is written even when it is empty.</summary>
    public bool KeepEmpty { get; }

    /// <summary>
    /// The value that an absent field stands for and that is never written; 0 except for a message's category and number.
    /// </summary>
    public uint Default { get; }

    /// <summary>The class of a record field.</summary>
    public MessageSchema? Record => Kind == FieldKind.Record ? field ??= MessageSchema.Find(type) : null;
}

public enum FieldKind : byte
{
    UInt32,
    Int32,
    UInt64,
    Double,
    Bool,
    String,
    Bytes,
    Record,
}
