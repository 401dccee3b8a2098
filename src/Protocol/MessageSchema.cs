using System.Collections.Frozen;
using System.Text;

namespace ProtoCmd;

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

/// <summary>
/// The shape of a class of the catalogue, for callers that have no object of it: scripts encode and decode their tables by it.
/// </summary>
public sealed partial class MessageSchema
{
    private static readonly FrozenDictionary<string, MessageSchema> ByName = ReadNames();

    private readonly Range _line;

    private MessageSchema(string name, Range line)
    {
        Name = name;
        _line = line;
    }

    public string Name { get; }

    /// <summary>In the order of their numbers, which is the order on the wire.</summary>
    public FieldSchema[] Fields => field ??= ReadFields();

    /// <summary>The class with this name; null when there is none.</summary>
    public static MessageSchema? Find(string name) => ByName.GetValueOrDefault(name);

    /// <summary>The message of a category and number; null when there is none.</summary>
    public static MessageSchema? Find(uint byCmd, uint byParam) =>
        CommandFactory.getType(byCmd, byParam) is { } type ? ByName[type.Name] : null;

    private static FrozenDictionary<string, MessageSchema> ReadNames()
    {
        var schemas = new List<MessageSchema>(2000);
        foreach (Range line in Text.Split((byte)'\n'))
        {
            ReadOnlySpan<byte> text = Text[line];
            schemas.Add(new MessageSchema(Encoding.ASCII.GetString(text[..text.IndexOf((byte)' ')]), line));
        }
        return schemas.ToFrozenDictionary(s => s.Name);
    }

    private FieldSchema[] ReadFields() =>
        Encoding.ASCII.GetString(Text[_line]).Split(' ').Skip(3).Select(f => new FieldSchema(f.Split(':'))).ToArray();
}

/// <summary>One field of a class. Lists of numbers are packed into one field, except lists of doubles.</summary>
public sealed class FieldSchema
{
    private readonly string _type;

    internal FieldSchema(string[] parts)
    {
        Name = parts[0];
        Number = int.Parse(parts[1]);
        IsList = parts[2][0] is '+' or '!';
        KeepEmpty = parts[2][0] == '!';
        _type = parts[2].TrimStart('+', '!');
        Kind = _type switch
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

    /// <summary>The number that an absent field stands for and that is never written; 0 except in category and number.</summary>
    public uint Default { get; }

    /// <summary>The class of a record field.</summary>
    public MessageSchema? Record => Kind == FieldKind.Record ? field ??= MessageSchema.Find(_type) : null;
}
