/*
 * Translates each .proto file on its own into C# text or a Fault, then gathers the results and
 * adds them to the compilation in one step. Translate parses a file with ProtoFile and lets the
 * Write methods append its classes to one StringBuilder. AddSources reports the faults or adds the
 * texts, and builds the registry and the schema from the same schema lines, so the two agree on
 * names and numbers. The generated code calls ProtoWriter and ProtoReader by the names that
 * Operation returns, and MessageSchema parses the schema text at run time.
 */
using System.Collections.Generic;
using System.Collections.Immutable;
using System.IO;
using System.Linq;
using System.Text;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.Text;
using Translation = (string Name, string Source, Protocol.Generator.ProtoFile? File, Protocol.Generator.Fault? Fault);

namespace Protocol.Generator;

/// <summary>
/// Turns every .proto file among the project's AdditionalFiles into classes, the registry of the messages among them
/// and the schema that scripts encode and decode by.
/// </summary>
[Generator]
public sealed class MessageGenerator : IIncrementalGenerator
{
    /// <summary>
    /// Only files of this namespace enter the registry and the schema; files of another namespace
    /// still get their classes. ProtoFile starts with the same value, so a file without
    /// csharp_namespace counts as part of the catalogue.
    /// </summary>
    private const string Catalogue = "ProtoCmd";
    /// <summary>
    /// String and bytes properties of messages in this category are hidden from the debugger's
    /// views.
    /// </summary>
    private const uint LoginCategory = 1;

    /// <summary>
    /// The format is just "{0}", so the text of a Fault appears unchanged as the build error.
    /// </summary>
    private static readonly DiagnosticDescriptor Mistake = new(
        "PROTO001",
        "Mistake in a message file",
        "{0}",
        "Protocol.Generator",
        DiagnosticSeverity.Error,
        true
    );

    public void Initialize(IncrementalGeneratorInitializationContext context)
    {
        // Each file is translated by itself: an unchanged one costs nothing in the next build step.
        IncrementalValuesProvider<Translation> translations = context
            .AdditionalTextsProvider.Where(file => file.Path.EndsWith(".proto"))
            .Select((file, cancel) => Translate(file.Path, file.GetText(cancel)!));
        // The registry, the schema and the check need every file at once, hence Collect. Without
        // any .proto file it yields an empty array, and AddSources still runs.
        context.RegisterSourceOutput(translations.Collect(), AddSources);
    }

    /// <summary>
    /// Adds the generated sources. A faulty catalogue yields no classes and an empty registry: errors in generated files would bury the one
    /// that names the line.
    /// </summary>
    private static void AddSources(SourceProductionContext target, ImmutableArray<Translation> translations)
    {
        // A translation holds either a File or a Fault, and OfType drops the nulls of the other
        // kind.
        List<ProtoFile> files = translations.Select(translation => translation.File).OfType<ProtoFile>().ToList();
        List<Fault> faults = translations.Select(translation => translation.Fault).OfType<Fault>().ToList();
        // The check across files runs only when each file could be read, since a missing file
        // would cause misleading follow-up faults.
        if (faults.Count == 0)
            faults.AddRange(CatalogueCheck.Faults(files));
        foreach (Fault fault in faults)
            target.ReportDiagnostic(Diagnostic.Create(Mistake, fault.Place.Location, fault.Message));
        // Clearing the list empties the schema lines below, yet both shared sources are still
        // added, because the partial classes they complete need Find and Text to compile.
        if (faults.Count > 0)
            files.Clear();
        else
            foreach (Translation translation in translations)
                target.AddSource(translation.Name + ".g.cs", translation.Source);

        string[] schema = files.Where(file => file.Namespace == Catalogue).SelectMany(file => file.Messages).Select(SchemaLine).ToArray();
        target.AddSource("CommandFactory.g.cs", WriteRegistry(schema));
        target.AddSource("MessageSchema.g.cs", WriteSchema(schema));
    }

    /// <summary>
    /// A Fault is returned as data, because an exception that leaves this step would stop the whole
    /// generator instead of marking a line.
    /// </summary>
    private static Translation Translate(string path, SourceText text)
    {
        // The bare file name becomes the name of the generated source: a/Login.proto gives
        // Login.g.cs. It must be unique across folders, since AddSource rejects a repeated name.
        string name = Path.GetFileNameWithoutExtension(path);
        try
        {
            var file = new ProtoFile(path, text);
            var source = new StringBuilder(
                "#nullable enable\nusing System.Collections.Generic;\nusing System.Diagnostics;\nusing ProtoCmd;\n\n"
            );
            source.Append($"namespace {file.Namespace};\n");
            foreach (ProtoFile.Message message in file.Messages)
                WriteClass(source, message);
            foreach (ProtoFile.Enumeration enumeration in file.Enumerations)
                WriteConstants(source, enumeration);
            return (name, source.ToString(), file, null);
        }
        catch (Fault fault)
        {
            return (name, "", null, fault);
        }
    }

    private static void WriteClass(StringBuilder o, ProtoFile.Message message)
    {
        // A class is a message when its byCmd field has a default other than 0; otherwise it is a
        // plain record without category and number.
        o.Append($"\npublic class {message.Name} : {(message.IsCommand ? "ProtoMessage" : "ProtoRecord")}\n{{\n");
        if (message.IsCommand)
        {
            // Both constants are bytes, so a category or number above 255 would not compile. The
            // overrides below forward to byCmd, byParam and dwTimestamp, so a message must declare
            // these three as uint32 fields.
            o.Append($"    public const byte TYPE = {message.Category}, SUBTYPE = {message.Number};\n");
            o.Append("    public override uint cmdVal { get => byCmd; set => byCmd = value; }\n");
            o.Append("    public override uint paramVal { get => byParam; set => byParam = value; }\n");
            o.Append("    public override uint timestampVal { get => dwTimestamp; set => dwTimestamp = value; }\n");
        }
        foreach (ProtoFile.Field field in message.Fields)
            WriteProperty(o, field, isSecret: message.Category == LoginCategory && (field.Type is "string" or "bytes"));

        o.Append("    protected internal override void WriteFields(ref ProtoWriter w)\n    {\n");
        foreach (ProtoFile.Field field in message.Fields)
        {
            // The third argument carries the default or the keep-empty mark to the writer: field
            // 1, byCmd, with default 5 becomes "w.UInt32(1, byCmd, 5);".
            string extra =
                field.Default != 0 ? $", {field.Default}"
                : field.KeepEmpty ? ", true"
                : "";
            // A list is passed by its backing field, which may be null. Going through the property
            // would create the list merely by writing the message.
            o.Append(
                $"        w.{Operation(field)}({field.Number}, {(field.Repeated ? "_" + field.Name : Identifier(field.Name))}{extra});\n"
            );
        }
        o.Append(
            "    }\n    protected internal override void ReadFields(ref ProtoReader r)\n    {\n        while (r.Next(out int number)) switch (number)\n        {\n"
        );
        foreach (ProtoFile.Field field in message.Fields)
        {
            string target = Identifier(field.Name);
            string operation = Operation(field);
            // Lists come first, because a list of bytes also has the operation "Bytes" and must
            // not take the form for a single value. They are passed by property, which creates
            // them when needed. A record is created only if absent, so a field that arrives twice
            // is read into the same object.
            string read =
                field.Repeated ? $"r.{operation}({target})"
                : operation == "Record" ? $"r.Record({target} ??= new())"
                : operation == "Bytes" ? $"{target} = r.Bytes({target})"
                : $"{target} = r.{operation}()";
            o.Append($"            case {field.Number}: {read}; break;\n");
        }
        // Numbers without a case go to Keep together with the object, so fields unknown to this
        // class are not lost.
        o.Append("            default: r.Keep(number, this); break;\n        }\n    }\n}\n");
    }

    /// <summary>
    /// Writes the property of a field. Lists are made at first use: most messages are dropped with most of their lists untouched.
    /// </summary>
    private static void WriteProperty(StringBuilder o, ProtoFile.Field field, bool isSecret)
    {
        string type = CSharpType(field.Type);
        string name = Identifier(field.Name);
        // The backing field needs no escape for keywords, because the underscore already makes the
        // name an ordinary one.
        if (field.Repeated)
            o.Append($"    private List<{type}>? _{field.Name};\n");
        if (isSecret)
            o.Append("    [DebuggerBrowsable(DebuggerBrowsableState.Never)]\n");
        // Strings start empty instead of null, while bytes and records are nullable and start as
        // null. A uint32 with default 5 becomes "public uint byCmd { get; set; } = 5;".
        o.Append("    public ")
            .Append(
                field.Repeated ? $"List<{type}> {name} => _{field.Name} ??= new();"
                : field.Type == "string" ? $"string {name} {{ get; set; }} = \"\";"
                : $"{type}{(IsValue(field.Type) ? "" : "?")} {name} {{ get; set; }}{(field.Default == 0 ? "" : $" = {field.Default};")}"
            )
            .Append('\n');
    }

    /// <summary>
    /// An enumeration becomes a class of int constants, so its values mix with integers without a
    /// cast.
    /// </summary>
    private static void WriteConstants(StringBuilder o, ProtoFile.Enumeration enumeration)
    {
        o.Append($"\npublic sealed class {enumeration.Name}\n{{\n");
        foreach ((string name, int value) in enumeration.Constants)
            o.Append($"    public const int {Identifier(name)} = {value};\n");
        o.Append("}\n");
    }

    /// <summary>
    /// Writes the registry with one method per category, so that a first look-up loads the classes of one category, not all 1,436.
    /// </summary>
    private static string WriteRegistry(string[] schema)
    {
        var o = new StringBuilder(
            "#nullable enable\nusing System;\n\nnamespace ProtoCmd;\n\npublic static partial class CommandFactory\n{\n"
        );
        // The parts of a line are name, category and number, as SchemaLine writes them. Records
        // have category 0 and are left out, because they cannot be looked up by number. Sorting
        // keeps the output independent of the order of the files.
        List<IGrouping<int, string[]>> categories = schema
            .Select(line => line.Split(' '))
            .Where(p => p[1] != "0")
            .GroupBy(p => int.Parse(p[1]))
            .OrderBy(g => g.Key)
            .ToList();
        o.Append("    private static Type? Find(uint category, uint number) => category switch\n    {\n");
        foreach (IGrouping<int, string[]> category in categories)
            o.Append($"        {category.Key} => Category{category.Key}(number),\n");
        o.Append("        _ => null\n    };\n");
        foreach (IGrouping<int, string[]> category in categories)
        {
            // The line "Foo 5 7" gives the arm "7 => typeof(Foo)" in Category5. Numbers must
            // differ within a category, since a repeated arm does not compile.
            o.Append($"    private static Type? Category{category.Key}(uint number) => number switch\n    {{\n");
            foreach (string[] p in category)
                o.Append($"        {p[2]} => typeof({p[0]}),\n");
            o.Append("        _ => null\n    };\n");
        }
        return o.Append("}\n").ToString();
    }

    /// <summary>
    /// MessageSchema splits this text at newlines and reads each name up to the first space. The
    /// newline before the closing quotes belongs to the raw literal's delimiter, so no empty line
    /// follows the last entry.
    /// </summary>
    private static string WriteSchema(string[] lines) =>
        "namespace ProtoCmd;\n\npublic sealed partial class MessageSchema\n{\n    private static System.ReadOnlySpan<byte> Text => \"\"\"\n"
        + string.Join("\n", lines)
        + "\n\"\"\"u8;\n}\n";

    /// <summary>
    /// Returns a class's line of the schema: "class category number name:number:type name:number:type:default …". The type of a list has
    /// the prefix +, or ! if the list is written when empty.
    /// </summary>
    private static string SchemaLine(ProtoFile.Message message) =>
        $"{message.Name} {message.Category} {message.Number}"
        + string.Concat(
            message.Fields.Select(f =>
                $" {f.Name}:{f.Number}:{(f.KeepEmpty ? "!" : f.Repeated ? "+" : "")}{f.Type}{(f.Default == 0 ? "" : ":" + f.Default)}"
            )
        );

    /// <summary>
    /// Types with a single name here use it for lists and single values alike, and the arguments
    /// select the overload. A type name not listed is taken for a record.
    /// </summary>
    private static string Operation(ProtoFile.Field field) =>
        field.Type switch
        {
            "uint32" => field.Repeated ? "UInt32List" : "UInt32",
            "int32" => "Int32",
            "uint64" => "UInt64",
            "bool" => "Bool",
            "double" => field.Repeated ? "DoubleList" : "Double",
            "string" => "String",
            "bytes" => "Bytes",
            _ => field.Repeated ? "RecordList" : "Record",
        };

    /// <summary>
    /// The remaining types, such as bool, double and the names of records, are spelt the same in
    /// C#.
    /// </summary>
    private static string CSharpType(string type) =>
        type switch
        {
            "uint32" => "uint",
            "int32" => "int",
            "uint64" => "ulong",
            "bytes" => "byte[]",
            _ => type,
        };

    /// <summary>
    /// Types outside this list get a "?" in WriteProperty, so a new value type must be added here
    /// as well as in CSharpType.
    /// </summary>
    private static bool IsValue(string type) => type is "uint32" or "int32" or "uint64" or "double" or "bool";

    /// <summary>Escapes a name that is a C# keyword, as some field names are.</summary>
    private static string Identifier(string name) => SyntaxFacts.GetKeywordKind(name) == SyntaxKind.None ? name : "@" + name;
}
