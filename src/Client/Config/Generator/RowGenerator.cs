using System;
using System.Linq;
using System.Text;
using Microsoft.CodeAnalysis;

namespace Config.Generator;

/// <summary>Writes a row class for each table of tables.txt.</summary>
[Generator]
public sealed class RowGenerator : IIncrementalGenerator
{
    static readonly DiagnosticDescriptor SchemaError =
        new("TABLE001", "Table file cannot be read", "{0}", "Config.Generator", DiagnosticSeverity.Error, true);

    public void Initialize(IncrementalGeneratorInitializationContext context)
    {
        IncrementalValuesProvider<string> files = context.AdditionalTextsProvider
            .Where(file => file.Path.EndsWith("tables.txt"))
            .Select((file, cancel) => file.GetText(cancel)!.ToString());
        context.RegisterSourceOutput(files, (output, text) =>
        {
            try
            {
                foreach (TableSchema table in TableSchema.Read(text)) output.AddSource(table.Name + ".g.cs", WriteClass(table));
            }
            catch (FormatException e) { output.ReportDiagnostic(Diagnostic.Create(SchemaError, null, e.Message)); }
        });
    }

    static string WriteClass(TableSchema table)
    {
        var o = new StringBuilder("#nullable enable\nusing System.Collections.Generic;\nusing SQLiteWrapper;\nusing kq.config;\n\n");
        if (table.Namespace != "") o.Append($"namespace {table.Namespace};\n\n");
        o.Append($"public partial class {table.Name} : IConfigObj\n{{\n");
        foreach (TableSchema.Column column in table.Columns)
            if (column.Family == null) o.Append($"    public {CSharpType(column.Type)} {column.Name} {{ get; private set; }}{(IsValue(column.Type) ? "" : " = null!;")}\n");
        foreach (TableSchema.Column first in table.Columns.GroupBy(c => c.Family).Where(g => g.Key != null).Select(g => g.First()))
            o.Append($"    public Dictionary<int, {CSharpType(first.Type)}> {first.Family}Dict {{ get; }} = new();\n");

        o.Append("\n    public void Read(SQliteDataReader row) => row.ReadRow(OnReadField);\n\n");
        o.Append("    void OnReadField(string name, SQLiteVal val, SQLiteBase.SQLiteDataTypes type)\n    {\n        switch (name)\n        {\n");
        foreach (TableSchema.Column column in table.Columns)
        {
            string target = column.Family == null ? column.Name : $"{column.Family}Dict[{column.Key}]";
            o.Append($"            case \"{column.Name}\": this.{target} = SqlUtil.{Converter(column.Type)}(val, type); break;\n");
        }
        return o.Append("        }\n    }\n}\n").ToString();
    }

    static string CSharpType(string type) => type switch
    {
        "text" => "string", "int list" => "int[]", "float list" => "float[]", "text list" => "string[]", _ => type
    };

    static bool IsValue(string type) => type is "int" or "float" or "byte" or "short";

    static string Converter(string type) => type switch
    {
        "int" => "SafeGetInt", "float" => "SafeGetFloat", "byte" => "SafeGetByte", "short" => "SafeGetShort", "text" => "SafeGetStr",
        "int list" => "SafeGetIntArr", "float list" => "SafeGetFloatArr", _ => "SafeGetStringArr"
    };
}
