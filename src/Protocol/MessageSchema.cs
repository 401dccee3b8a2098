using System.Collections.Frozen;
using System.Text;

namespace ProtoCmd;

/// <summary>
/// The shape of a class of the catalogue, for callers that have no object of it: scripts encode and decode their tables by it.
/// </summary>
public sealed partial class MessageSchema
{
    private static readonly FrozenDictionary<string, MessageSchema> ByName = ReadNames();

    private readonly Range line;

    private MessageSchema(string name, Range line)
    {
        Name = name;
        this.line = line;
    }

    public string Name { get; }

    /// <summary>The fields in the order of their numbers, which is the order on the wire.</summary>
    public FieldSchema[] Fields => field ??= ReadFields();

    /// <summary>Returns the schema of the class with this name; null when there is none.</summary>
    public static MessageSchema? Find(string name) => ByName.GetValueOrDefault(name);

    /// <summary>Returns the schema of the message with this category and number; null when there is none.</summary>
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
        Encoding.ASCII.GetString(Text[line]).Split(' ').Skip(3).Select(f => new FieldSchema(f.Split(':'))).ToArray();
}
