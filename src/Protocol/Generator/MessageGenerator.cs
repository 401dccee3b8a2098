using System.Collections.Generic;
using System.Collections.Immutable;
using System.IO;
using System.Linq;
using System.Text;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.Text;
using Fault = (string Path, Microsoft.CodeAnalysis.Text.TextSpan Span, Microsoft.CodeAnalysis.Text.LinePositionSpan Lines, string Message);

namespace Protocol.Generator;

/// <summary>Turns every .proto file among the project's AdditionalFiles into the classes of the namespace ProtoCmd.</summary>
[Generator]
public sealed class MessageGenerator : IIncrementalGenerator
{
    private static readonly DiagnosticDescriptor SyntaxError =
        new("PROTO001", "Message file cannot be read", "{0}", "Protocol.Generator", DiagnosticSeverity.Error, true);

    public void Initialize(IncrementalGeneratorInitializationContext context)
    {
        // Plain values that compare by content: an unchanged file costs nothing in the next build step.
        IncrementalValuesProvider<(string Name, string Source, string Registry, Fault? Fault)> outputs = context.AdditionalTextsProvider
            .Where(file => file.Path.EndsWith(".proto"))
            .Select((file, cancel) => Generate(file.Path, file.GetText(cancel)!));

        context.RegisterSourceOutput(outputs, (target, output) =>
        {
            if (output.Fault is { } fault)
                target.ReportDiagnostic(Diagnostic.Create(SyntaxError, Location.Create(fault.Path, fault.Span, fault.Lines), fault.Message));
            else
                target.AddSource(output.Name + ".g.cs", output.Source);
        });
        context.RegisterSourceOutput(outputs.Select((output, _) => output.Registry).Collect(),
            (target, lines) => target.AddSource("CommandFactory.g.cs", WriteRegistry(lines)));
    }

    private static (string Name, string Source, string Registry, Fault? Fault) Generate(string path, SourceText text)
    {
        string name = Path.GetFileNameWithoutExtension(path);
        try
        {
            var file = new ProtoFile(text.ToString());
            var source = new StringBuilder("#nullable enable\nusing System.Collections.Generic;\n\nnamespace ProtoCmd;\n");
            foreach (ProtoFile.Message message in file.Messages) WriteClass(source, message);
            foreach (ProtoFile.Enumeration enumeration in file.Enumerations) WriteConstants(source, enumeration);
            string registry = string.Concat(file.Messages.Where(m => m.IsCommand).Select(m => $"{m.Category} {m.Number} {m.Name}\n"));
            return (name, source.ToString(), registry, null);
        }
        catch (ProtoFile.SyntaxException e)
        {
            var span = new TextSpan(e.Position, 0);
            return (name, "", "", (path, span, text.Lines.GetLinePositionSpan(span), e.Message));
        }
    }

    private static void WriteClass(StringBuilder o, ProtoFile.Message message)
    {
        o.Append($"\npublic sealed class {message.Name} : {(message.IsCommand ? "ProtoMessage" : "ProtoRecord")}\n{{\n");
        if (message.IsCommand)
        {
            o.Append($"    public const byte TYPE = {message.Category}, SUBTYPE = {message.Number};\n");
            o.Append("    public override uint cmdVal { get => byCmd; set => byCmd = value; }\n");
            o.Append("    public override uint paramVal { get => byParam; set => byParam = value; }\n");
            o.Append("    public override uint timestampVal { get => dwTimestamp; set => dwTimestamp = value; }\n");
        }
        foreach (ProtoFile.Field field in message.Fields)
        {
            string type = CSharpType(field.Type);
            string property = field.Repeated ? $"List<{type}> {Identifier(field.Name)} {{ get; }} = new();"
                : field.Type == "string" ? $"string {Identifier(field.Name)} {{ get; set; }} = \"\";"
                : $"{type}{(IsNumber(field.Type) ? "" : "?")} {Identifier(field.Name)} {{ get; set; }}{(field.Default == 0 ? "" : $" = {field.Default};")}";
            o.Append($"    public {property}\n");
        }

        o.Append("    protected internal override void WriteFields(ref ProtoWriter w)\n    {\n");
        foreach (ProtoFile.Field field in message.Fields)
        {
            string extra = field.Default != 0 ? $", {field.Default}" : field.KeepEmpty ? ", true" : "";
            o.Append($"        w.{Operation(field)}({field.Number}, {Identifier(field.Name)}{extra});\n");
        }
        o.Append("    }\n    protected internal override bool ReadField(int number, ref ProtoReader r)\n    {\n        switch (number)\n        {\n");
        foreach (ProtoFile.Field field in message.Fields)
        {
            string target = Identifier(field.Name), operation = Operation(field);
            string read = field.Repeated ? $"r.{operation}({target})"
                : operation == "Record" ? $"r.Record({target} ??= new())"
                : operation == "Bytes" ? $"{target} = r.Bytes({target})"
                : $"{target} = r.{operation}()";
            o.Append($"            case {field.Number}: {read}; return true;\n");
        }
        o.Append("            default: return false;\n        }\n    }\n}\n");
    }

    private static void WriteConstants(StringBuilder o, ProtoFile.Enumeration enumeration)
    {
        o.Append($"\npublic sealed class {enumeration.Name}\n{{\n");
        foreach ((string name, int value) in enumeration.Constants) o.Append($"    public const int {Identifier(name)} = {value};\n");
        o.Append("}\n");
    }

    /// <summary>One method per category, so that a first look-up loads the classes of one category, not all 1,436.</summary>
    private static string WriteRegistry(ImmutableArray<string> files)
    {
        var o = new StringBuilder("#nullable enable\nusing System;\n\nnamespace ProtoCmd;\n\npublic static partial class CommandFactory\n{\n");
        List<IGrouping<int, string[]>> categories = string.Concat(files).Split(new[] { '\n' }, System.StringSplitOptions.RemoveEmptyEntries)
            .Select(line => line.Split(' ')).GroupBy(p => int.Parse(p[0])).OrderBy(g => g.Key).ToList();
        o.Append("    private static Type? Find(uint category, uint number) => category switch\n    {\n");
        foreach (IGrouping<int, string[]> category in categories) o.Append($"        {category.Key} => Category{category.Key}(number),\n");
        o.Append("        _ => null\n    };\n");
        foreach (IGrouping<int, string[]> category in categories)
        {
            o.Append($"    private static Type? Category{category.Key}(uint number) => number switch\n    {{\n");
            foreach (string[] p in category) o.Append($"        {p[1]} => typeof({p[2]}),\n");
            o.Append("        _ => null\n    };\n");
        }
        return o.Append("}\n").ToString();
    }

    private static string Operation(ProtoFile.Field field) => field.Type switch
    {
        "uint32" => field.Repeated ? "UInt32List" : "UInt32",
        "int32" => "Int32",
        "uint64" => "UInt64",
        "double" => field.Repeated ? "DoubleList" : "Double",
        "string" => "String",
        "bytes" => "Bytes",
        _ => field.Repeated ? "RecordList" : "Record"
    };

    private static string CSharpType(string type) => type switch
    {
        "uint32" => "uint", "int32" => "int", "uint64" => "ulong", "bytes" => "byte[]", _ => type
    };

    private static bool IsNumber(string type) => type is "uint32" or "int32" or "uint64" or "double";

    /// <summary>Two field names are C# keywords.</summary>
    private static string Identifier(string name) => SyntaxFacts.GetKeywordKind(name) == SyntaxKind.None ? name : "@" + name;
}
