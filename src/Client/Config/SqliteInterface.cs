/*
 * Forwards the calls of ISqliteInterface to SQLitePCL's raw functions and hands back their result
 * codes, texts and handles unchanged. Creating an object sets up the native library, which must
 * happen before the first raw call. A query then runs in a fixed order: open, prepare, bind, step
 * and read the columns of each row, then reset to run it again or finalize, and close at the end.
 */
using SQLitePCL;
using SQLiteWrapper;

/// <summary>Calls the SQLite library that ships with the client.</summary>
public class SqliteInterface : ISqliteInterface
{
    public SqliteInterface() => Batteries_V2.Init();

    public int Isqlite3_open(string fileName, out sqlite3 database) => raw.sqlite3_open(fileName, out database);

    public int Isqlite3_open_v2(string fileName, out sqlite3 database, int flags, string? zVfs) =>
        raw.sqlite3_open_v2(fileName, out database, flags, zVfs);

    /// <summary>
    /// SQLite refuses with a busy code while statements of this connection are not finalized.
    /// </summary>
    public int Isqlite3_close(sqlite3 database) => raw.sqlite3_close(database);

    public int Isqlite3_exec(sqlite3 database, string query) => raw.sqlite3_exec(database, query);

    /// <summary>
    /// Describes the most recent failed call on the connection, so read it before making another
    /// call.
    /// </summary>
    public utf8z Isqlite3_errmsg(sqlite3 database) => raw.sqlite3_errmsg(database);

    public int Isqlite3_prepare_v2(sqlite3 database, ReadOnlySpan<byte> query, out sqlite3_stmt statement) =>
        raw.sqlite3_prepare_v2(database, query, out statement);

    public int Isqlite3_prepare_v2(sqlite3 database, string query, out sqlite3_stmt statement, out string tail) =>
        raw.sqlite3_prepare_v2(database, query, out statement, out tail);

    public int Isqlite3_step(sqlite3_stmt statement) => raw.sqlite3_step(statement);

    public int Isqlite3_column_count(sqlite3_stmt statement) => raw.sqlite3_column_count(statement);

    public utf8z Isqlite3_column_name(sqlite3_stmt statement, int columnNumber) => raw.sqlite3_column_name(statement, columnNumber);

    /// <summary>
    /// Ask for the type before reading the value: once a read has converted the value, SQLite
    /// leaves the type undefined.
    /// </summary>
    public int Isqlite3_column_type(sqlite3_stmt statement, int columnNumber) => raw.sqlite3_column_type(statement, columnNumber);

    public int Isqlite3_column_int(sqlite3_stmt statement, int columnNumber) => raw.sqlite3_column_int(statement, columnNumber);

    public double Isqlite3_column_double(sqlite3_stmt statement, int columnNumber) => raw.sqlite3_column_double(statement, columnNumber);

    /// <summary>
    /// The text lies in SQLite's own memory and is valid only until the next step, reset or
    /// finalize of the statement.
    /// </summary>
    public utf8z Isqlite3_column_text(sqlite3_stmt statement, int columnNumber) => raw.sqlite3_column_text(statement, columnNumber);

    public ReadOnlySpan<byte> Isqlite3_column_blob(sqlite3_stmt statement, int columnNumber) =>
        raw.sqlite3_column_blob(statement, columnNumber);

    /// <summary>
    /// Parameters count from 1, while columns count from 0.
    /// </summary>
    public int Isqlite3_bind_text(sqlite3_stmt statement, int index, string text) => raw.sqlite3_bind_text(statement, index, text);

    public int Isqlite3_bind_int(sqlite3_stmt statement, int index, int value) => raw.sqlite3_bind_int(statement, index, value);

    /// <summary>
    /// Bound values survive a reset and stay until they are bound again.
    /// </summary>
    public int Isqlite3_reset(sqlite3_stmt statement) => raw.sqlite3_reset(statement);

    public int Isqlite3_finalize(sqlite3_stmt handle) => raw.sqlite3_finalize(handle);
}
