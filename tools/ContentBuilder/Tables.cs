using System.Globalization;
using System.Text;
using Config.Generator;
using kq.config;
using SQLiteWrapper;

namespace ContentBuilder;

/// <summary>
/// Builds the table database from one CSV file a table. The client's own tables are always there, with all their columns, empty or
/// not; a file fills the columns that its first line names. A column that only scripts read says its type: "reward:text".
/// </summary>
public static class Tables
{
    /// <param name="whole">True for all tables of the client; false for only those that have a file, for a patch.</param>
    public static void Build(string folder, string database, bool whole = true)
    {
        SQLiteBase.sqliteInterface ??= new SqliteInterface();
        var columns = Catalogue().ToDictionary(table => table.Name, table => table.Columns.ToDictionary(c => c.Name, c => SqlType(c.Type)));
        string part = database + ".new";
        File.Delete(part);
        var db = new SQLiteBase(part, false);
        try
        {
            db.ExecuteNonQuery("begin");
            var files = Directory.Exists(folder)
                ? Directory.GetFiles(folder, "*.csv").ToDictionary(file => Path.GetFileNameWithoutExtension(file))
                : [];
            foreach (string table in (whole ? columns.Keys.Union(files.Keys) : files.Keys).Order(StringComparer.Ordinal))
                Write(db, table, columns.GetValueOrDefault(table) ?? [], files.GetValueOrDefault(table));
            db.ExecuteNonQuery("commit");
        }
        finally
        {
            db.CloseDatabase();
        }
        File.Move(part, database, true);
    }

    /// <summary>The tables that the client reads.</summary>
    public static List<TableSchema> Catalogue()
    {
        using var text = new StreamReader(typeof(Tables).Assembly.GetManifestResourceStream("tables.txt")!);
        return TableSchema.Read(text.ReadToEnd());
    }

    static void Write(SQLiteBase db, string table, Dictionary<string, string> columns, string? file)
    {
        var lines = file == null ? [] : ReadCsv(file);
        var names = lines.Count == 0 ? [] : ReadHeader(file!, lines[0], columns);

        db.ExecuteNonQuery($"create table {table} ({string.Join(", ", columns.Select(c => $"\"{c.Key}\" {c.Value}"))})");
        string[] key = AllCfgs.idMaps.GetValueOrDefault(table) ?? ["id"];
        if (key.All(columns.ContainsKey))
            db.ExecuteNonQuery($"create index {table}_key on {table} ({string.Join(", ", key.Select(c => $"\"{c}\""))})");

        // texts become numbers by the type of their column
        string insert =
            $"insert into {table} ({string.Join(", ", names.Select(n => $"\"{n}\""))}) values ({string.Join(", ", names.Select(_ => "nullif(?, '')"))})";
        for (int i = 1; i < lines.Count; i++)
        {
            string[] cells = lines[i];
            if (cells.Length != names.Length)
                throw new SourceException(file!, $"row {i + 1}: {cells.Length} cells for {names.Length} columns");
            for (int c = 0; c < cells.Length; c++)
                if (!Fits(cells[c], columns[names[c]]))
                    throw new SourceException(file!, $"row {i + 1}, {names[c]}: \"{cells[c]}\" is no number");
            db.ExecuteNonQuery(insert, cells);
        }
    }

    /// <summary>Returns the names of the file's columns; columns with a type are added to the table.</summary>
    static string[] ReadHeader(string file, string[] header, Dictionary<string, string> columns) =>
        [
            .. header.Select(cell =>
            {
                string[] parts = cell.Split(':');
                if (parts.Length == 2 && parts[1] is "int" or "float" or "text")
                    columns.TryAdd(parts[0], SqlType(parts[1]));
                return columns.ContainsKey(parts[0])
                    ? parts[0]
                    : throw new SourceException(file, $"column \"{cell}\" is unknown to the client and needs a type: int, float or text");
            }),
        ];

    static string SqlType(string type) =>
        type switch
        {
            "int" or "byte" or "short" => "integer",
            "float" => "real",
            _ => "text",
        };

    static bool Fits(string cell, string type) =>
        cell == ""
        || type switch
        {
            "integer" => long.TryParse(cell, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out _),
            "real" => double.TryParse(cell, NumberStyles.Float, CultureInfo.InvariantCulture, out _),
            _ => true,
        };

    /// <summary>Reads the rows of a CSV file. Quoted cells may hold commas and line breaks; a doubled quote stands for one quote.</summary>
    static List<string[]> ReadCsv(string file)
    {
        string text = Files.ReadText(file).Replace("\r\n", "\n").TrimEnd('\n') + "\n";
        var rows = new List<string[]>();
        var row = new List<string>();
        var cell = new StringBuilder();
        bool quoted = false;
        for (int i = 0; i < text.Length; i++)
        {
            char c = text[i];
            if (c == '"' && quoted && text[Math.Min(i + 1, text.Length - 1)] == '"')
            {
                cell.Append('"');
                i++;
            }
            else if (c == '"')
                quoted = !quoted;
            else if (quoted || c is not (',' or '\n'))
                cell.Append(c);
            else
            {
                row.Add(cell.ToString());
                cell.Clear();
                if (c == ',')
                    continue;
                rows.Add([.. row]);
                row.Clear();
            }
        }
        return quoted ? throw new SourceException(file, "a quote is not closed") : rows;
    }
}
