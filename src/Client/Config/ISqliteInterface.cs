using SQLitePCL;

namespace SQLiteWrapper;

/// <summary>The calls of the SQLite library that the client makes: each like the C function of its name.</summary>
public interface ISqliteInterface
{
    int Isqlite3_open_v2(string fileName, out sqlite3 database, int flags, string? zVfs);
    int Isqlite3_close(sqlite3 database);
    int Isqlite3_exec(sqlite3 database, string query);
    utf8z Isqlite3_errmsg(sqlite3 database);
    int Isqlite3_prepare_v2(sqlite3 database, ReadOnlySpan<byte> query, out sqlite3_stmt statement);
    int Isqlite3_prepare_v2(sqlite3 database, string query, out sqlite3_stmt statement, out string tail);
    int Isqlite3_step(sqlite3_stmt statement);
    int Isqlite3_column_count(sqlite3_stmt statement);
    utf8z Isqlite3_column_name(sqlite3_stmt statement, int columnNumber);
    int Isqlite3_column_type(sqlite3_stmt statement, int columnNumber);
    int Isqlite3_column_int(sqlite3_stmt statement, int columnNumber);
    double Isqlite3_column_double(sqlite3_stmt statement, int columnNumber);
    utf8z Isqlite3_column_text(sqlite3_stmt statement, int columnNumber);

    /// <summary>Returns the blob's bytes; an empty span for an empty blob.</summary>
    ReadOnlySpan<byte> Isqlite3_column_blob(sqlite3_stmt statement, int columnNumber);
    int Isqlite3_bind_text(sqlite3_stmt statement, int index, string text);
    int Isqlite3_bind_int(sqlite3_stmt statement, int index, int value);
    int Isqlite3_reset(sqlite3_stmt statement);
    int Isqlite3_finalize(sqlite3_stmt handle);
}
