/*
 * Makes records for the protocol tests by reflection and encodes them. One Create takes its values
 * from JSON, the other draws them from a random source with the help of MessageSchema. Both call
 * themselves for nested records, through Convert and Value, so a whole tree is filled from one
 * call. Encode turns the result into an array of just the right length.
 */
using System.Collections;
using System.Reflection;
using System.Text.Json;
using ProtoCmd;

/// <summary>Sets the members of any class of the catalogue, from named values or at random.</summary>
internal static class RecordFiller
{
    /// <summary>
    /// Takes only concrete records of the namespace ProtoCmd, so a message added there joins the
    /// tests by itself.
    /// </summary>
    public static readonly Type[] Classes = typeof(ProtoRecord)
        .Assembly.GetTypes()
        .Where(t => t.Namespace == "ProtoCmd" && !t.IsAbstract && t.IsSubclassOf(typeof(ProtoRecord)))
        .ToArray();

    /// <summary>
    /// Members that are not named keep their defaults. A name the class lacks throws, so a misspelt
    /// vector cannot pass unnoticed.
    /// </summary>
    public static ProtoRecord Create(Type type, JsonElement values)
    {
        var record = (ProtoRecord)Activator.CreateInstance(type)!;
        foreach (JsonProperty value in values.EnumerateObject())
        {
            PropertyInfo member = type.GetProperty(value.Name) ?? throw new MissingMemberException(type.Name, value.Name);
            // A list member is filled in place through the list the record already holds; the
            // other members are assigned.
            if (member.GetValue(record) is IList list)
                foreach (JsonElement element in value.Value.EnumerateArray())
                    list.Add(Convert(element, member.PropertyType.GenericTypeArguments[0]));
            else
                member.SetValue(record, Convert(value.Value, member.PropertyType));
        }
        return record;
    }

    /// <summary>Makes a random record. About half of the members hold a value; numbers are often small, as on the wire.</summary>
    public static ProtoRecord Create(Type type, Random random)
    {
        var record = (ProtoRecord)Activator.CreateInstance(type)!;
        // Where runs as the loop goes, so the coin tosses mix with the draws for the values. The
        // same seed repeats the same record only while the fields and their order stay the same.
        foreach (FieldSchema field in MessageSchema.Find(type.Name)!.Fields.Where(_ => random.Next(2) == 0))
        {
            PropertyInfo member = type.GetProperty(field.Name)!;
            // A list gets 0 to 3 elements, so a chosen list can still be empty.
            if (!field.IsList)
                member.SetValue(record, Value(field, member.PropertyType, random));
            else
                for (int i = random.Next(4); i > 0; i--)
                    ((IList)member.GetValue(record)!).Add(Value(field, member.PropertyType.GenericTypeArguments[0], random));
        }
        return record;
    }

    public static byte[] Encode(ProtoRecord record)
    {
        // Room for 64 KiB; Write throws InvalidOperationException when a record needs more. The
        // range copies just the bytes written.
        byte[] buffer = new byte[65536];
        return buffer[..record.Write(buffer)];
    }

    /// <summary>
    /// Any type not listed counts as a nested record, whose JSON object is filled in the same way.
    /// System.Convert is written in full because the name Convert means this method here.
    /// </summary>
    private static object Convert(JsonElement value, Type type) =>
        type == typeof(uint) ? value.GetUInt32()
        : type == typeof(int) ? value.GetInt32()
        : type == typeof(ulong) ? value.GetUInt64()
        : type == typeof(double) ? value.GetDouble()
        : type == typeof(string) ? value.GetString()!
        : type == typeof(byte[]) ? System.Convert.FromHexString(value.GetString()!)
        : Create(type, value);

    /// <summary>
    /// The random shift makes small numbers common: a UInt32 shifted by 24 is below 256. A negative
    /// Int32 keeps its sign when shifted, while UInt64 is cast first and so shifts in zeros. The
    /// text holds characters of three bytes in UTF-8, so its length in bytes differs from its
    /// length in characters. Bytes start with a zero, which must survive.
    /// </summary>
    private static object Value(FieldSchema field, Type type, Random random) =>
        field.Kind switch
        {
            FieldKind.UInt32 => (uint)(random.NextInt64(1L << 32) >> random.Next(32)),
            FieldKind.Int32 => (int)(random.NextInt64(int.MinValue, 1L << 31) >> random.Next(32)),
            FieldKind.UInt64 => (ulong)random.NextInt64(long.MinValue, long.MaxValue) >> random.Next(64),
            FieldKind.Double => random.NextDouble() - 0.5,
            FieldKind.String => "乱世 " + random.Next(100),
            FieldKind.Bytes => new byte[] { 0, (byte)random.Next(256) },
            _ => Create(type, random),
        };
}
