using System.Text;
using SQLitePCL;

namespace SQLiteWrapper;

/// <summary>One open database and its queries. One thread at a time; another user opens a connection of its own.</summary>
public class SQLiteBase
{
    public const int SQL_OK = 0;
    const int SQL_READ_FAILED = 10;
    const int SQL_CORRUPT = 11;
    const int SQL_NOT_OPENED = 14;
    const int SQL_NOTADB = 26;
    public const int SQL_ROW = 100;
    public const int SQL_DONE = 101;
    public const int SQLITE_OPEN_READONLY = 1;
    public const int SQLITE_OPEN_READWRITE = 2;
    public const int SQLITE_OPEN_CREATE = 4;

    /// <summary>The SQLite library; set once, before the first database is opened.</summary>
    public static ISqliteInterface sqliteInterface;

    /// <summary>The milliseconds that a query waits while another connection writes.</summary>
    const int LockTime = 1000;

    sqlite3? database;

    public enum SQLiteDataTypes
    {
        INT = 1,
        FLOAT,
        TEXT,
        BLOB,
        NULL,
    }

    public SQLiteBase(string baseName, bool bReadonly) => OpenDatabase(baseName, bReadonly);

    /// <summary>
    /// Undoes an interrupted transaction. A program that ended in the middle of one leaves a journal, which only a writer may undo: until
    /// then readers would find nothing.
    /// </summary>
    public static void Recover(string baseName)
    {
        if (!File.Exists(baseName + "-journal"))
            return;
        var db = new SQLiteBase(baseName, false);
        try
        {
            db.ExecuteNonQuery("select count(*) from sqlite_master");
        }
        finally
        {
            db.CloseDatabase();
        }
    }

    /// <summary>
    /// Returns whether the file is no database, or the query meets pages that are damaged or that the disk cannot read. A file that is only
    /// locked is not damaged.
    /// </summary>
    public static bool IsDamaged(string baseName, string query = "select count(*) from sqlite_master")
    {
        // opened as a writer, so that an interrupted transaction is undone first
        int result = sqliteInterface.Isqlite3_open_v2(baseName, out var opened, SQLITE_OPEN_READWRITE, null);
        if (result == SQL_OK)
            result = sqliteInterface.Isqlite3_exec(opened, query);
        sqliteInterface.Isqlite3_close(opened);
        return result is SQL_CORRUPT or SQL_NOTADB || (result is SQL_READ_FAILED or SQL_NOT_OPENED && IsUnreadable(baseName));
    }

    /// <summary>
    /// As <see cref="IsDamaged"/>, but reads the whole file and compares tables and indexes. Finds a single changed letter in an indexed
    /// column, which no query would notice.
    /// </summary>
    public static bool HasFaults(string baseName)
    {
        if (IsDamaged(baseName))
            return true;
        var db = new SQLiteBase(baseName, true);
        try
        {
            using var check = db.ExecuteQuery("pragma integrity_check");
            return check.Step() ? check.ReadField(0, out var found, out _) && found.Text != "ok" : IsUnreadable(baseName);
        }
        finally
        {
            db.CloseDatabase();
        }
    }

    /// <summary>Returns whether the disk or the file's rights keep the file from being read to its end.</summary>
    static bool IsUnreadable(string file)
    {
        try
        {
            using var stream = new FileStream(file, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete);
            stream.CopyTo(Stream.Null);
            return false;
        }
        catch (IOException e) when (e is FileNotFoundException || Disk.IsHeldOpen(e))
        {
            return false;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return true;
        }
    }

    public void OpenDatabase(string baseName, bool bReadonly)
    {
        int flags = bReadonly ? SQLITE_OPEN_READONLY : SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE;
        if (sqliteInterface.Isqlite3_open_v2(baseName, out var opened, flags, null) != SQL_OK)
        {
            // a failed open still returns a handle, which holds memory
            sqliteInterface.Isqlite3_close(opened);
            throw new Exception("Error with opening database " + baseName + "!");
        }
        database = opened;
        ExecuteNonQuery($"pragma busy_timeout={LockTime}");
    }

    /// <summary>Closes the database; a second call does nothing.</summary>
    public void CloseDatabase()
    {
        if (database == null)
            return;
        sqliteInterface.Isqlite3_close(database);
        database = null;
    }

    /// <summary>Runs every statement of the text.</summary>
    public void ExecuteNonQuery(string query)
    {
        if (sqliteInterface.Isqlite3_exec(database!, query) != SQL_OK)
            throw new Exception("Error with executing non-query: \"" + query + "\"!\n" + ErrorText);
    }

    /// <summary>Runs the first statement only; texts take the places of its question marks, in order.</summary>
    public void ExecuteNonQuery(string query, params ReadOnlySpan<string> texts)
    {
        using var reader = ExecuteQuery(query, texts);
        reader.Step();
        if (reader.Failed)
            throw new Exception("Error with executing non-query: \"" + query + "\"!\n" + ErrorText);
    }

    /// <summary>
    /// The rows of the first statement; texts take the places of its question marks, in order. The caller disposes the reader.
    /// </summary>
    public SQliteDataReader ExecuteQuery(string query, params ReadOnlySpan<string> texts)
    {
        if (sqliteInterface.Isqlite3_prepare_v2(database!, Encoding.UTF8.GetBytes(query), out var statement) != SQL_OK)
            throw new Exception("Error with executing  query: \"" + query + "\"!\n" + ErrorText);
        for (int i = 0; i < texts.Length; i++)
            sqliteInterface.Isqlite3_bind_text(statement, i + 1, texts[i]);
        return new SQliteDataReader(this, statement);
    }

    /// <summary>Returns whether SQLite reads the text as one valid statement, with nothing behind it. Nothing is run.</summary>
    public bool IsOneStatement(string query)
    {
        int result = sqliteInterface.Isqlite3_prepare_v2(database!, query, out var statement, out string rest);
        sqliteInterface.Isqlite3_finalize(statement);
        return result == SQL_OK && string.IsNullOrWhiteSpace(rest);
    }

    /// <summary>SQLite's message for the last call that failed.</summary>
    public string? ErrorText => PointerToString(sqliteInterface.Isqlite3_errmsg(database!));

    internal int Step(sqlite3_stmt statement) => sqliteInterface.Isqlite3_step(statement);

    internal void Dispose(sqlite3_stmt statement) => sqliteInterface.Isqlite3_finalize(statement);

    internal string[] ReadNames(sqlite3_stmt statement)
    {
        var names = new string[sqliteInterface.Isqlite3_column_count(statement)];
        for (int i = 0; i < names.Length; i++)
            names[i] = PointerToString(sqliteInterface.Isqlite3_column_name(statement, i)) ?? "";
        return names;
    }

    /// <summary>Reads a column of the current row and returns its type. NULL and blobs come as texts.</summary>
    internal SQLiteDataTypes ReadField(sqlite3_stmt statement, int column, out SQLiteVal val)
    {
        var sqlite = sqliteInterface;
        var type = (SQLiteDataTypes)sqlite.Isqlite3_column_type(statement, column);
        switch (type)
        {
            case SQLiteDataTypes.INT:
                val = new SQLiteVal(sqlite.Isqlite3_column_int(statement, column));
                return type;
            case SQLiteDataTypes.FLOAT:
                val = new SQLiteVal(sqlite.Isqlite3_column_double(statement, column));
                return type;
            case SQLiteDataTypes.TEXT:
                val = new SQLiteVal(PointerToString(sqlite.Isqlite3_column_text(statement, column))!);
                return type;
            case SQLiteDataTypes.BLOB:
                val = new SQLiteVal(BlobToString(sqlite.Isqlite3_column_blob(statement, column)));
                return SQLiteDataTypes.TEXT;
            default:
                val = new SQLiteVal("");
                return SQLiteDataTypes.TEXT;
        }
    }

    static string? PointerToString(utf8z ptr) => ptr.utf8_to_string();

    static string BlobToString(ReadOnlySpan<byte> blob)
    {
        int end = blob.IndexOf((byte)0);
        return Encoding.UTF8.GetString(end < 0 ? blob : blob[..end]);
    }
}
