using System;
using System.Collections.Generic;

namespace Config.Generator;

/// <summary>The tables of tables.txt: a class name, then indented lines "type: column column family[1..5]".</summary>
public sealed class TableSchema(string fullName)
{
    public string Namespace { get; } = fullName.Substring(0, Math.Max(0, fullName.LastIndexOf('.')));
    public string Name { get; } = fullName.Substring(fullName.LastIndexOf('.') + 1);
    public List<Column> Columns { get; } = [];

    /// <summary>A column of a table. A plain column has no family; "mec2" belongs to the family "mec" under the key 2.</summary>
    public sealed class Column(string name, string type, string? family = null, int key = 0)
    {
        public string Name { get; } = name;
        public string Type { get; } = type;
        public string? Family { get; } = family;
        public int Key { get; } = key;
    }

    /// <summary>Parses the text of tables.txt. Fails with a FormatException that names the faulty line.</summary>
    public static List<TableSchema> Read(string text)
    {
        var tables = new List<TableSchema>();
        string[] lines = text.Split('\n');
        for (int i = 0; i < lines.Length; i++)
        {
            string line = lines[i].TrimEnd();
            if (line.Length == 0 || line[0] == '#')
                continue;
            if (line[0] != ' ')
                tables.Add(new TableSchema(line));
            else if (tables.Count == 0 || !AddColumns(tables[tables.Count - 1], line))
                throw new FormatException($"tables.txt, line {i + 1}: \"{line.Trim()}\"");
        }
        return tables;
    }

    static bool AddColumns(TableSchema table, string line)
    {
        int colon = line.IndexOf(':');
        if (colon < 0)
            return false;
        string type = line.Substring(0, colon).Trim();
        if (type is not ("int" or "float" or "byte" or "short" or "text" or "int list" or "float list" or "text list"))
            return false;
        foreach (string name in line.Substring(colon + 1).Split([' '], StringSplitOptions.RemoveEmptyEntries))
        {
            int bracket = name.IndexOf('[');
            if (bracket < 0)
            {
                table.Columns.Add(new Column(name, type));
                continue;
            }
            string[] range = name.Substring(bracket + 1).TrimEnd(']').Split([".."], StringSplitOptions.None);
            string family = name.Substring(0, bracket);
            for (int key = int.Parse(range[0]); key <= int.Parse(range[1]); key++)
                table.Columns.Add(new Column(family + key, type, family, key));
        }
        return true;
    }
}
