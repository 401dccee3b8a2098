using System.Text.RegularExpressions;
using SQLiteWrapper;

/// <summary>The merge of table patches. A patch is a small database: each of its tables replaces the game table of that name.</summary>
public sealed partial class DownResThread
{
    List<(string file, VerData data)>? updateDbs;
    volatile int updateDbIdx;

    public bool needUpdateDb => updateDbs != null;
    public float percentUpdateDb => updateDbs == null ? 1 : updateDbIdx / (float)updateDbs.Count;
    public string progressUpdateDbStr => updateDbs == null ? "" : updateDbIdx + "/" + updateDbs.Count;

    /// <summary>Merges the downloaded patches into the table database. Runs on a thread of its own.</summary>
    public void UpdateDbs()
    {
        updateDbIdx = 0;
        SQLiteBase? db = null;
        foreach (var (file, data) in updateDbs!)
        {
            if (stop)
            {
                _success = false;
                break;
            }
            if (!UpdateDb(ref db, file))
            {
                loadedDb.Remove(data);
                LoggerHelper.Error("update db error " + data.name);
                _success = false;
            }
            updateDbIdx++;
        }
        db?.CloseDatabase();
        ready = true;
    }

    /// <summary>
    /// Merges one patch; returns false on a failure. Tables merged before the failure keep their new contents; the patch is merged again as
    /// a whole later.
    /// </summary>
    static bool UpdateDb(ref SQLiteBase? db, string fn)
    {
        if (Path.GetFileName(fn) == VerTable.TableDatabaseId)
            return true;
        SQLiteBase? patch = null;
        try
        {
            db ??= new SQLiteBase(TableDatabase(), false);
            patch = new SQLiteBase(fn, true);
            db.ExecuteNonQuery("attach database ? as db2", fn);
            foreach (var (name, sql) in ReadTables(patch))
                ReplaceTable(db, name, sql);
            db.ExecuteNonQuery("detach database db2");
            return true;
        }
        catch (Exception e)
        {
            LoggerHelper.Error("fn:" + fn + ",update db table error:" + e);
            // the patch may still be attached: the next one gets a new connection
            db?.CloseDatabase();
            db = null;
            return false;
        }
        finally
        {
            patch?.CloseDatabase();
        }
    }

    /// <summary>Returns the path of the downloaded table database; a developer's loose database is never patched.</summary>
    public static string TableDatabase()
    {
        string path = kq.res.AssetLoader2.Instance?.getRealPath("data/data.db") ?? "";
        return path != "" && !path.StartsWith("jar://")
            ? path
            : FileUtilNew.GetPersisitPath() + "/" + VerTable.TableDatabaseId[0] + "/" + VerTable.TableDatabaseId;
    }

    static List<(string name, string sql)> ReadTables(SQLiteBase patch)
    {
        var tables = new List<(string, string)>();
        using var reader = patch.ExecuteQuery("SELECT name,sql FROM sqlite_master WHERE type='table';");
        while (reader.Step())
        {
            string name = "";
            string sql = "";
            reader.ReadRow(
                (column, value, _) =>
                {
                    if (column == "name")
                        name = value.Text;
                    else if (column == "sql")
                        sql = value.Text;
                }
            );
            if (name != "" && !name.StartsWith("sqlite_", StringComparison.OrdinalIgnoreCase))
                tables.Add((name, sql));
        }
        if (reader.Failed)
            throw new InvalidDataException("the patch cannot be read: " + patch.ErrorText);
        return tables;
    }

    /// <summary>Replaces a table with the patch's, all or nothing: an interruption leaves the old table.</summary>
    static void ReplaceTable(SQLiteBase db, string name, string sql)
    {
        string quoted = "\"" + name.Replace("\"", "\"\"") + "\"";
        long started = Environment.TickCount64;
        db.ExecuteNonQuery("savepoint replacing");
        try
        {
            db.ExecuteNonQuery("drop table if exists main." + quoted);
            // the SQL text comes from a download and is run unchanged: it may do nothing but create this table
            if (!Creates(sql, name) || !db.IsOneStatement(sql))
                throw new InvalidDataException("table " + name + " is not made by one plain statement: " + sql);
            db.ExecuteNonQuery(sql);
            db.ExecuteNonQuery("insert into main." + quoted + " select * from db2." + quoted);
            db.ExecuteNonQuery("release replacing");
        }
        catch
        {
            db.ExecuteNonQuery("rollback to replacing; release replacing");
            throw;
        }
        LoggerHelper.Debug($"success to update db:{name},tm:{Environment.TickCount64 - started}");
    }

    /// <summary>Returns whether the SQL text begins by creating the named table.</summary>
    static bool Creates(string sql, string name)
    {
        var head = Regex.Match(
            sql,
            """^\s*CREATE\s+TABLE\s+(?:"((?:[^"]|"")+)"|'([^']+)'|\[([^\]]+)\]|`([^`]+)`|([^\s(]+))\s*\(""",
            RegexOptions.IgnoreCase
        );
        string named = string.Concat(head.Groups.Cast<Group>().Skip(1).Select(group => group.Value)).Replace("\"\"", "\"");
        return head.Success && named.Equals(name, StringComparison.OrdinalIgnoreCase);
    }
}
