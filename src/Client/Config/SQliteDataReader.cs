using SQLitePCL;

namespace SQLiteWrapper;

/// <summary>Walks the rows of one query.</summary>
public sealed class SQliteDataReader : IDisposable
{
    readonly SQLiteBase db;
    readonly sqlite3_stmt statement;
    string[]? names;
    string[]? wanted;
    int[] found = [];

    internal SQliteDataReader(SQLiteBase db, sqlite3_stmt statement)
    {
        this.db = db;
        this.statement = statement;
    }

    /// <summary>Called for every column of a row, in the order of the table. NULL and blobs arrive as texts.</summary>
    public delegate void OnReadField(string name, SQLiteVal val, SQLiteBase.SQLiteDataTypes type);

    /// <summary>Whether the last step ended with an error.</summary>
    public bool Failed { get; private set; }

    /// <summary>Moves to the next row; returns false after the last row and on any error.</summary>
    public bool Step()
    {
        int result = db.Step(statement);
        Failed = result is not (SQLiteBase.SQL_ROW or SQLiteBase.SQL_DONE);
        return result == SQLiteBase.SQL_ROW;
    }

    public void ReadRow(OnReadField cb)
    {
        names ??= db.ReadNames(statement);
        for (int i = 0; i < names.Length; i++)
        {
            var type = db.ReadField(statement, i, out var val);
            cb(names[i], val, type);
        }
    }

    /// <summary>
    /// Returns the index of each named column, -1 for a column that the rows lack. The result is cached for the next row.
    /// </summary>
    public int[] Find(string[] columns)
    {
        if (ReferenceEquals(wanted, columns))
            return found;
        names ??= db.ReadNames(statement);
        var places = new Dictionary<string, int>(names.Length);
        for (int i = 0; i < names.Length; i++)
            places[names[i]] = i;
        wanted = columns;
        return found = Array.ConvertAll(columns, column => places.GetValueOrDefault(column, -1));
    }

    /// <summary>Reads one column of the current row; returns false for a negative index.</summary>
    public bool ReadField(int column, out SQLiteVal val, out SQLiteBase.SQLiteDataTypes type)
    {
        if (column < 0)
        {
            val = default;
            type = default;
            return false;
        }
        type = db.ReadField(statement, column, out val);
        return true;
    }

    /// <summary>
    /// Rewinds the query and binds another value to its only question mark. The query holds no lock on the file until its next step.
    /// </summary>
    public void Restart(int value)
    {
        Rewind();
        SQLiteBase.sqliteInterface.Isqlite3_bind_int(statement, 1, value);
    }

    public void Restart(string value)
    {
        Rewind();
        SQLiteBase.sqliteInterface.Isqlite3_bind_text(statement, 1, value);
    }

    public void Rewind()
    {
        SQLiteBase.sqliteInterface.Isqlite3_reset(statement);
        // another connection may have changed the table
        names = wanted = null;
    }

    public void Dispose() => db.Dispose(statement);
}
