/*
 * Checks the messages of all given files as one catalogue, so clashes between two files show up
 * too. Faults chains five checks into one lazy sequence: two compare messages with each other,
 * three look into one message at a time. Mistakes are yielded rather than thrown, so one run can
 * report many, and an empty sequence means that none was found. Of duplicates, the first passes
 * and each later one is reported at its own place.
 */
using System.Collections.Generic;
using System.Linq;

namespace Protocol.Generator;

/// <summary>
/// Finds mistakes in .proto files that parse but would not compile: the compiler could only point into the generated files.
/// </summary>
internal static class CatalogueCheck
{
    private static readonly string[] Header = { "byCmd", "byParam", "dwTimestamp" };
    private static readonly string[] ListTypes = { "uint32", "double" };
    private static readonly string[] PlainTypes = { "uint32", "int32", "uint64", "double", "bool", "string", "bytes" };

    public static IEnumerable<Fault> Faults(IReadOnlyList<ProtoFile> files)
    {
        List<ProtoFile.Message> messages = files.SelectMany(file => file.Messages).ToList();
        // Gathered from all files, since a field may use a message of another file as its type;
        // repeated names merge here.
        var classes = new HashSet<string>(messages.Select(message => message.Name));
        return NamesUsedTwice(messages)
            .Concat(NumbersUsedTwice(messages))
            .Concat(messages.SelectMany(HeaderFaults))
            .Concat(messages.SelectMany(FieldsUsedTwice))
            .Concat(messages.SelectMany(message => TypeFaults(message, classes)));
    }

    private static IEnumerable<Fault> NamesUsedTwice(List<ProtoFile.Message> messages) =>
        from namesakes in messages.GroupBy(message => message.Name)
        from message in namesakes.Skip(1)
        select new Fault(message.Place, $"the name {message.Name} is taken at {namesakes.First().Place}");

    /// <summary>
    /// Only commands are compared. Three commands numbered 3/7 give two faults, both pointing to
    /// the first.
    /// </summary>
    private static IEnumerable<Fault> NumbersUsedTwice(List<ProtoFile.Message> messages) =>
        from rivals in messages.Where(message => message.IsCommand).GroupBy(message => (message.Category, message.Number))
        let first = rivals.First()
        from message in rivals.Skip(1)
        select new Fault(
            message.Place,
            $"{message.Name} has the number {message.Category}/{message.Number}, as has {first.Name} at {first.Place}"
        );

    private static IEnumerable<Fault> HeaderFaults(ProtoFile.Message message)
    {
        if (!message.IsCommand)
            yield break;
        // CommandFactory.getType joins the two as category * 256 + number, so 1/260 would look up
        // 2/4. 255 still passes.
        if (message.Category > byte.MaxValue || message.Number > byte.MaxValue)
            yield return new Fault(message.Place, $"category and number of {message.Name} end at {byte.MaxValue}");
        foreach (string name in Header.Where(name => !message.Fields.Exists(field => field.Name == name)))
            yield return new Fault(message.Place, $"{message.Name} lacks the field {name}, which every message has");
    }

    private static IEnumerable<Fault> FieldsUsedTwice(ProtoFile.Message message)
    {
        var earlier = new List<ProtoFile.Field>();
        // Sorted by position, so that the later field gets the fault whatever the order of the
        // list.
        foreach (ProtoFile.Field field in message.Fields.OrderBy(field => field.Place.Position))
        {
            // Both tests run for each field: one that repeats number and name gives two faults.
            if (earlier.Find(other => other.Number == field.Number) is { } rival)
                yield return new Fault(field.Place, $"{field.Name} has the field number {field.Number}, as has {rival.Name}");
            if (earlier.Exists(other => other.Name == field.Name))
                yield return new Fault(field.Place, $"{message.Name} has a field {field.Name} already");
            earlier.Add(field);
        }
    }

    /// <summary>
    /// Fields whose type is a message drop out first, as they may be single or repeated. Of the
    /// rest, a repeated uint32 passes, while a repeated string is a fault.
    /// </summary>
    private static IEnumerable<Fault> TypeFaults(ProtoFile.Message message, HashSet<string> classes)
    {
        foreach (ProtoFile.Field field in message.Fields.Where(field => !classes.Contains(field.Type)))
        {
            if (!PlainTypes.Contains(field.Type))
                yield return new Fault(field.Place, $"the type {field.Type} is no record, nor one of {string.Join(", ", PlainTypes)}");
            else if (field.Repeated && !ListTypes.Contains(field.Type))
                yield return new Fault(field.Place, $"a list holds {string.Join(", ", ListTypes)} or records, not {field.Type}");
        }
    }
}
