using System.Text.RegularExpressions;
using SQLiteWrapper;

/// <summary>The merge of table patches. A patch is a small database: each of its tables replaces the game table of that name.</summary>
public sealed partial class DownResThread
{
    int patchCount;
    volatile int updateDbIdx;
    volatile bool mergeFailed;

    public bool needUpdateDb => loadedDb.Count > 0;
    public float percentUpdateDb => patchCount == 0 ? 1 : updateDbIdx / (float)patchCount;
    public string progressUpdateDbStr => patchCount == 0 ? "" : updateDbIdx + "/" + patchCount;

    /// <summary>
    /// Merges the downloaded patches into the table database, in the order of the run's list: of two patches with the same table the later
    /// one wins, whichever came first. Runs on a thread of its own.
    /// </summary>
    public void UpdateDbs()
    {
        updateDbIdx = 0;
        var patches = datas.FindAll(loadedDb.Contains);
        patchCount = patches.Count;
        SQLiteBase? db = null;
        foreach (var data in patches)
        {
            if (end == End.Stopped)
                break;
            if (!UpdateDb(ref db, data.StoredFile))
            {
                loadedDb.Remove(data);
                LoggerHelper.Error("update db error " + data.name);
                mergeFailed = true;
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
    bool UpdateDb(ref SQLiteBase? db, string fn)
    {
        if (Path.GetFileName(fn) == VerTable.TableDatabaseId)
            return true;
        SQLiteBase? patch = null;
        try
        {
            db ??= new SQLiteBase(TableDatabase(), false);
            patch = new SQLiteBase(fn, true);
            db.ExecuteNonQuery("attach database ? as db2", fn);
            var indexes = ReadSchema(patch, "index");
            foreach (var (name, _, sql) in ReadSchema(patch, "table"))
                ReplaceTable(db, name, sql, indexes.FindAll(index => index.table == name));
            db.ExecuteNonQuery("detach database db2");
            return true;
        }
        catch (Exception e)
        {
            LoggerHelper.Error("fn:" + fn + ",update db table error:" + e);
            if (FileUtilNew.IsDiskFull(e))
                EndBy(End.DiskFull);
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

    /// <summary>Returns the tables or the indexes of a patch, without those that SQLite makes by itself.</summary>
    static List<(string name, string table, string sql)> ReadSchema(SQLiteBase patch, string type)
    {
        var found = new List<(string, string, string)>();
        using var reader = patch.ExecuteQuery("SELECT name,tbl_name,sql FROM sqlite_master WHERE type=?;", type);
        while (reader.Step())
        {
            var row = new Dictionary<string, string>();
            reader.ReadRow((column, value, _) => row[column] = value.Text ?? "");
            if (row["name"] != "" && !row["name"].StartsWith("sqlite_", StringComparison.OrdinalIgnoreCase))
                found.Add((row["name"], row["tbl_name"], row["sql"]));
        }
        if (reader.Failed)
            throw new InvalidDataException("the patch cannot be read: " + patch.ErrorText);
        return found;
    }

    /// <summary>
    /// Replaces a table and its indexes with the patch's, all or nothing: an interruption leaves the old table.
    /// </summary>
    static void ReplaceTable(SQLiteBase db, string name, string sql, List<(string name, string table, string sql)> indexes)
    {
        string quoted = "\"" + name.Replace("\"", "\"\"") + "\"";
        long started = Environment.TickCount64;
        db.ExecuteNonQuery("savepoint replacing");
        try
        {
            db.ExecuteNonQuery("drop table if exists main." + quoted);
            Create(db, sql, "TABLE");
            db.ExecuteNonQuery("insert into main." + quoted + " select * from db2." + quoted);
            foreach (var index in indexes)
                CreateIndex(db, index.name, index.sql);
            db.ExecuteNonQuery("release replacing");
        }
        catch
        {
            db.ExecuteNonQuery("rollback to replacing; release replacing");
            throw;
        }
        LoggerHelper.Debug($"success to update db:{name},tm:{Environment.TickCount64 - started}");
    }

    /// <summary>Makes an index, or logs why it cannot be made: the table is right without it, only slower.</summary>
    static void CreateIndex(SQLiteBase db, string name, string sql)
    {
        try
        {
            Create(db, sql, @"(?:UNIQUE\s+)?INDEX");
        }
        catch (Exception e)
        {
            LoggerHelper.Error("no index " + name + ":" + e.Message);
        }
    }

    /// <summary>
    /// Runs a patch's statement that creates a table or an index. The text comes from a download and is run unchanged, so it may do nothing
    /// else. A table that it gives another name is missing when the rows come.
    /// </summary>
    static void Create(SQLiteBase db, string sql, string what)
    {
        if (!Regex.IsMatch(sql, $@"^\s*CREATE\s+{what}\b", RegexOptions.IgnoreCase) || !db.IsOneStatement(sql))
            throw new InvalidDataException("not one plain statement: " + sql);
        db.ExecuteNonQuery(sql);
    }
}
