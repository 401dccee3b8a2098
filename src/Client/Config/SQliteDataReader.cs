using SQLitePCL;

namespace SQLiteWrapper;

/// <summary>Walks the rows of one query.</summary>
public sealed class SQliteDataReader : IDisposable
{
    readonly SQLiteBase db;
    readonly sqlite3_stmt statement;
    string[]? names;

    internal SQliteDataReader(SQLiteBase db, sqlite3_stmt statement) => (this.db, this.statement) = (db, statement);

    /// <summary>Told every column of a row in the order of the table. NULL and blobs arrive as texts.</summary>
    public delegate void OnReadField(string name, SQLiteVal val, SQLiteBase.SQLiteDataTypes type);

    /// <summary>The last step ended the rows with an error.</summary>
    public bool Failed { get; private set; }

    /// <summary>To the next row; false after the last one and on any error.</summary>
    public bool Step()
    {
        int result = db.Step(statement);
        Failed = result is not (SQLiteBase.SQL_ROW or SQLiteBase.SQL_DONE);
        return result == SQLiteBase.SQL_ROW;
    }

    public void ReadRow(OnReadField cb) => db.ReadRow(statement, names ??= db.ReadNames(statement), cb);

    public void Dispose() => db.Dispose(statement);
}
