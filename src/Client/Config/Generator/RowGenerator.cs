/*
 * Turns the text of each tables.txt into C# source at compile time: one partial class per table,
 * implementing IConfigObj. TableSchema.Read parses the text, and WriteClass builds a class from
 * each schema as a string. Numbered columns share one dictionary named after their family plus
 * "Dict", which the hand-written partial classes read. The words for column types must agree
 * between TableSchema and the helpers at the end.
 */
using System;
using System.Linq;
using System.Text;
using Microsoft.CodeAnalysis;

namespace Config.Generator;

/// <summary>Writes a row class for each table of tables.txt.</summary>
[Generator]
public sealed class RowGenerator : IIncrementalGenerator
{
    static readonly DiagnosticDescriptor SchemaError = new(
        "TABLE001",
        "Table file cannot be read",
        "{0}",
        "Config.Generator",
        DiagnosticSeverity.Error,
        true
    );

    public void Initialize(IncrementalGeneratorInitializationContext context)
    {
        // Passing on the text as a string lets the compiler compare it by value, so unchanged text
        // does not generate the classes again.
        IncrementalValuesProvider<string> files = context
            .AdditionalTextsProvider.Where(file => file.Path.EndsWith("tables.txt"))
            .Select((file, cancel) => file.GetText(cancel)!.ToString());
        context.RegisterSourceOutput(
            files,
            (output, text) =>
            {
                try
                {
                    // Read parses the whole text before the first class is added, so a faulty line
                    // yields the error and no classes from that text.
                    foreach (TableSchema table in TableSchema.Read(text))
                        output.AddSource(table.Name + ".g.cs", WriteClass(table));
                }
                catch (FormatException e)
                {
                    output.ReportDiagnostic(Diagnostic.Create(SchemaError, null, e.Message));
                }
            }
        );
    }

    static string WriteClass(TableSchema table)
    {
        // Generated source does not follow the project's nullable setting, so it must switch it on
        // itself.
        var o = new StringBuilder("#nullable enable\nusing System.Collections.Generic;\nusing SQLiteWrapper;\nusing kq.config;\n\n");
        if (table.Namespace != "")
            o.Append($"namespace {table.Namespace};\n\n");
        o.Append($"public partial class {table.Name} : IConfigObj\n{{\n");
        foreach (TableSchema.Column column in table.Columns)
            if (column.Family == null)
                o.Append(
                    $"    public {CSharpType(column.Type)} {column.Name} {{ get; private set; }}{(IsValue(column.Type) ? "" : " = null!;")}\n"
                );
        // With "int list: mec[1..2]" this writes Dictionary<int, int[]> mecDict with capacity 2.
        // The type comes from the family's first column, so a family must keep to one type.
        foreach (IGrouping<string?, TableSchema.Column> family in table.Columns.GroupBy(c => c.Family).Where(g => g.Key != null))
            o.Append(
                $"    public Dictionary<int, {CSharpType(family.First().Type)}> {family.Key}Dict {{ get; }} = new({family.Count()});\n"
            );

        o.Append("\n    object? IConfigObj.this[string column] => column switch\n    {\n");
        foreach (TableSchema.Column column in table.Columns)
        {
            // For "mec2" this gives mecDict.GetValueOrDefault(2), so a column that was not read
            // yields the default instead of throwing.
            string source = column.Family == null ? column.Name : $"{column.Family}Dict.GetValueOrDefault({column.Key})";
            o.Append($"        \"{column.Name}\" => this.{source},\n");
        }
        o.Append("        _ => null,\n    };\n");

        // the generated Read takes the columns by index: a switch on each column's name would cost more than the reading itself
        o.Append($"\n    static readonly string[] Columns = [\"{string.Join("\", \"", table.Columns.Select(c => c.Name))}\"];\n");
        o.Append(
            "\n    public void Read(SQliteDataReader row)\n    {\n        int[] at = row.Find(Columns);\n        SQLiteVal val;\n        SQLiteBase.SQLiteDataTypes type;\n"
        );
        // The index i ties at[i] to the same place in the generated Columns array; both must
        // follow the order of table.Columns.
        for (int i = 0; i < table.Columns.Count; i++)
        {
            TableSchema.Column column = table.Columns[i];
            string target = column.Family == null ? column.Name : $"{column.Family}Dict[{column.Key}]";
            o.Append(
                $"        if (row.ReadField(at[{i}], out val, out type)) this.{target} = SqlUtil.{Converter(column.Type)}(val, type);\n"
            );
        }
        return o.Append("    }\n}\n").ToString();
    }

    static string CSharpType(string type) =>
        type switch
        {
            "text" => "string",
            "int list" => "int[]",
            "float list" => "float[]",
            "text list" => "string[]",
            _ => type,
        };

    /// <summary>
    /// Other types are references and get "= null!" to satisfy the nullable check.
    /// </summary>
    static bool IsValue(string type) => type is "int" or "float" or "byte" or "short";

    /// <summary>
    /// The last arm serves "text list", as TableSchema rejects unknown types.
    /// </summary>
    static string Converter(string type) =>
        type switch
        {
            "int" => "SafeGetInt",
            "float" => "SafeGetFloat",
            "byte" => "SafeGetByte",
            "short" => "SafeGetShort",
            "text" => "SafeGetStr",
            "int list" => "SafeGetIntArr",
            "float list" => "SafeGetFloatArr",
            _ => "SafeGetStringArr",
        };
}
