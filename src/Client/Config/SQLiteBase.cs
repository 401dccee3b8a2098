using SQLitePCL;

namespace SQLiteWrapper;

/// <summary>One connection to an SQLite file. One thread at a time.</summary>
public class SQLiteBase
{
    public enum SQLiteDataTypes { INT = 1, FLOAT, TEXT, BLOB, NULL }

    sqlite3? database;

    static SQLiteBase() => Batteries_V2.Init();

    public SQLiteBase(string baseName, bool bReadonly)
    {
        int flags = bReadonly ? raw.SQLITE_OPEN_READONLY : raw.SQLITE_OPEN_READWRITE | raw.SQLITE_OPEN_CREATE;
        if (raw.sqlite3_open_v2(baseName, out database, flags, null) == raw.SQLITE_OK) return;
        CloseDatabase();
        throw new InvalidOperationException("Error with opening database " + baseName + "!");
    }

    public void CloseDatabase()
    {
        database?.Dispose();
        database = null;
    }

    public void ExecuteNonQuery(string query)
    {
        if (raw.sqlite3_exec(database, query) != raw.SQLITE_OK) throw Failure("Error with executing non-query: ", query);
    }

    /// <summary>Texts are bound to the "?" of the query, in order.</summary>
    public SQliteDataReader ExecuteQuery(string query, params string[] values)
    {
        if (raw.sqlite3_prepare_v2(database, query, out var statement) != raw.SQLITE_OK) throw Failure("Error with executing  query: ", query);
        for (int i = 0; i < values.Length; i++) raw.sqlite3_bind_text(statement, i + 1, values[i]);
        return new SQliteDataReader(statement);
    }

    InvalidOperationException Failure(string what, string query) =>
        new(what + "\"" + query + "\"!\n" + raw.sqlite3_errmsg(database).utf8_to_string());
}

/// <summary>The rows of a prepared query.</summary>
public class SQliteDataReader(sqlite3_stmt statement) : IDisposable
{
    public delegate void OnReadField(string name, object val, SQLiteBase.SQLiteDataTypes type);

    public bool Step() => raw.sqlite3_step(statement) == raw.SQLITE_ROW;

    public void ReadRow(OnReadField cb)
    {
        for (int i = 0, n = raw.sqlite3_column_count(statement); i < n; i++)
        {
            string name = raw.sqlite3_column_name(statement, i).utf8_to_string();
            switch (raw.sqlite3_column_type(statement, i))
            {
                case raw.SQLITE_INTEGER: cb(name, raw.sqlite3_column_int(statement, i), SQLiteBase.SQLiteDataTypes.INT); break;
                case raw.SQLITE_FLOAT: cb(name, raw.sqlite3_column_double(statement, i), SQLiteBase.SQLiteDataTypes.FLOAT); break;
                default: cb(name, raw.sqlite3_column_text(statement, i).utf8_to_string() ?? "", SQLiteBase.SQLiteDataTypes.TEXT); break;
            }
        }
    }

    public void Dispose() => statement.Dispose();
}
