using System.Collections.Concurrent;
using System.Globalization;
using System.Text;
using CommonLib.zlib;
using SQLiteWrapper;

/// <summary>
/// The version table "ver.ini": one row for each file that the client knows, and the same in memory for the asset service. A
/// connection is used by one thread at a time; the map may be read from others meanwhile. A second table, "fingerprint", comes with
/// the first downloaded script; a fingerprint counts only for the checksum that it was taken for.
/// </summary>
public sealed class VerTable
{
    /// <summary>The id of the table database, which changes only through its patches, never by a download.</summary>
    public static readonly string TableDatabaseId = CommonUtil.Md5Sum("data/data.db");

    /// <summary>The most bytes of a list once it is inflated; 100,000 files need some 10 MB.</summary>
    const int LONGEST_LIST = 64 << 20;

    SQLiteBase? db;
    public ConcurrentDictionary<string, VerData>? dbVer { get; private set; }
    public bool IsOpen => db != null && dbVer != null;

    public static string Path => FileUtilNew.GetPersisitPath() + "/ver.ini";

    /// <summary>The rows of the table, or null when there is none yet.</summary>
    public static ConcurrentDictionary<string, VerData>? ReadMap()
    {
        LoggerHelper.Debug($"db file:{Path},persist:{FileUtilNew.GetPersisitPath()}");
        if (!File.Exists(Path))
            return null;
        SQLiteBase? db = null;
        try
        {
            SQLiteBase.Recover(Path);
            db = new SQLiteBase(Path, true);
            return ReadRows(db);
        }
        catch (Exception e)
        {
            LoggerHelper.Debug($"error:{e}");
            return null;
        }
        finally
        {
            db?.CloseDatabase();
        }
    }

    /// <summary>
    /// Calls back with each record of a version list. The record is the same object every time: to keep one, take a
    /// <see cref="VerData.clone"/>.
    /// </summary>
    public static void walkVerData(byte[] data, Action<VerData> cb)
    {
        byte[] list = ZlibUtil.Decompress(data, LONGEST_LIST) ?? throw new InvalidDataException("a version list is damaged");
        string text = Encoding.UTF8.GetString(list);
        var record = new VerData();
        foreach (var piece in text.AsSpan().Split('|'))
            if (record.FromStr(text[piece]))
                cb(record);
    }

    /// <summary>
    /// Opens the table and takes over the asset service's map, so that every change is seen there at once. A file that is no database
    /// is set aside: the lists are applied anew then.
    /// </summary>
    public void prepareDb()
    {
        if (TryOpen() is not { } failure)
            return;
        if (File.Exists(Path) && SQLiteBase.IsDamaged(Path, "select * from ver; select * from fingerprint"))
        {
            LoggerHelper.Error("ver.ini is damaged, it is made anew");
            StoredFiles.SetAside(Path);
            kq.res.AssetLoader2.dbVer?.Clear();
            failure = TryOpen();
        }
        if (failure != null)
            LoggerHelper.Error($"urllog open db error:{failure}");
    }

    public void beginTrans() => db!.ExecuteNonQuery("begin");

    /// <summary>As <see cref="beginTrans"/>, and no other window of the game can change a row before the end.</summary>
    public void BeginAlone() => db!.ExecuteNonQuery("begin immediate");

    /// <summary>Commits the transaction. A commit that fails throws; the caller rolls back.</summary>
    public void endTrans() => db!.ExecuteNonQuery("commit");

    /// <summary>Undoes what was written since the last commit, in the map too.</summary>
    public void rollback()
    {
        TryRollBack();
        Refresh();
    }

    /// <summary>Makes the map equal to the rows on the disk, which another program may have changed.</summary>
    public void Refresh()
    {
        if (db == null || dbVer == null)
            return;
        var rows = ReadRows(db);
        foreach (var (id, data) in rows)
            dbVer[id] = data;
        foreach (string id in dbVer.Keys.Where(id => !rows.ContainsKey(id)).ToList())
            dbVer.TryRemove(id, out _);
    }

    /// <summary>
    /// Returns whether another window of the game has changed a file's row since this one read the table, and if so takes over all rows on the
    /// disk. Rows that are no longer there stay in the map: after the cache was cleaned, this run goes on with them.
    /// </summary>
    public bool FollowOtherWindow(VerData data)
    {
        if (ReadRow(data.id) is not { } found || (found.ck, found.pos, found.sub) == (data.ck, data.pos, data.sub))
            return false;
        foreach (var (id, row) in ReadRows(db!))
            dbVer![id] = row;
        return true;
    }

    /// <summary>Returns a file's row on the disk, which another window of the game may have changed; null when there is none.</summary>
    public VerData? ReadRow(string id)
    {
        using var reader = db!.ExecuteQuery("select * from ver where id=?", id);
        if (!reader.Step())
            return null;
        var row = new VerData();
        row.readData(reader);
        return row;
    }

    public void updateVerDb(VerData data)
    {
        string[] values = [data.ck, data.len.ToString(), data.tp.ToString(), data.pos.ToString(), data.sub.ToString(), data.name, data.id];
        // numbers are bound as texts: the cast keeps "pos = 3" true in queries
        db!.ExecuteNonQuery(
            dbVer!.ContainsKey(data.id)
                ? "update ver set ck=?,len=?,tp=?,pos=cast(? as integer),sub=?,name=? where id=?"
                : "insert into ver(ck,len,tp,pos,sub,name,id) values(?,?,?,cast(? as integer),?,?,?)",
            values
        );
        if (data is { IsStoredScript: true, fingerprint: { } print })
            WriteFingerprint(data, print);
        dbVer[data.id] = data.clone();
    }

    public void delVerDb(VerData data)
    {
        db!.ExecuteNonQuery("delete from ver where id=?", data.id);
        dbVer!.TryRemove(data.id, out _);
    }

    /// <summary>
    /// Deletes all rows, so that the next start fetches the files again. The map in memory stays for the rest of this run.
    /// </summary>
    public void delAllDb()
    {
        prepareDb();
        db?.ExecuteNonQuery("delete from ver");
        Close();
    }

    /// <summary>Files that still have to be fetched; the deferred packs are asked for separately.</summary>
    public List<VerData> FindRemote(bool deferred)
    {
        var found = new List<VerData>();
        if (db == null)
            return found;
        using var reader = db.ExecuteQuery("select * from ver where (pos=3 or pos=4 or pos = 5) and tp " + (deferred ? "== 5" : "!= 5"));
        while (reader.Step())
        {
            var data = new VerData();
            data.readData(reader);
            if (data.id != "" && data.id != TableDatabaseId)
                found.Add(data);
        }
        return found;
    }

    public void Close()
    {
        db?.CloseDatabase();
        db = null;
        dbVer = null;
    }

    /// <summary>
    /// Rolls back and closes the table. Files finished since the last commit serve this run; the next run fetches them again.
    /// </summary>
    public void Abandon()
    {
        TryRollBack();
        Close();
    }

    static ConcurrentDictionary<string, VerData> ReadRows(SQLiteBase db)
    {
        var map = new ConcurrentDictionary<string, VerData>();
        using var reader = db.ExecuteQuery("select * from ver");
        while (reader.Step())
        {
            var data = new VerData();
            data.readData(reader);
            if (data.id != "")
                map[data.id] = data;
        }
        if (reader.Failed)
            throw new IOException("ver.ini cannot be read: " + db.ErrorText);
        ReadFingerprints(db, map);
        return map;
    }

    static void ReadFingerprints(SQLiteBase db, ConcurrentDictionary<string, VerData> map)
    {
        using (var tables = db.ExecuteQuery("select 1 from sqlite_master where name='fingerprint'"))
            if (!tables.Step())
                return;
        // columns are read by index, as they are written: a damaged column name would fail every start, and SQLite would not call it damage
        using var reader = db.ExecuteQuery("select * from fingerprint");
        while (reader.Step())
            if (map.TryGetValue(Column(0).Text, out var data) && data.ck == Column(1).Text)
                data.fingerprint = new(Length: Column(2).Int, Crc: Column(3).Int, Proven: Column(4).Int != 0);
        if (reader.Failed)
            throw new IOException("ver.ini cannot be read: " + db.ErrorText);

        SQLiteVal Column(int place)
        {
            reader.ReadField(place, out var value, out _);
            return value;
        }
    }

    void WriteFingerprint(VerData data, Fingerprint print)
    {
        // without rowid there is no separate index, whose damage no reading would find and every update would fail on
        db!.ExecuteNonQuery(
            "create table if not exists fingerprint(id primary key,ck,len integer,crc integer,proven integer) without rowid"
        );
        db.ExecuteNonQuery(
            "insert or replace into fingerprint values(?,?,?,?,?)",
            data.id,
            data.ck,
            print.Length.ToString(CultureInfo.InvariantCulture),
            print.Crc.ToString(CultureInfo.InvariantCulture),
            print.Proven ? "1" : "0"
        );
    }

    /// <summary>Opens the table; returns the failure, or null.</summary>
    Exception? TryOpen()
    {
        Close();
        try
        {
            Directory.CreateDirectory(FileUtilNew.GetPersisitPath());
            db = new SQLiteBase(Path, false);
            db.ExecuteNonQuery("create table if not exists ver(id primary key,ck,pos,sub integer,tp integer,len integer,name)");
            dbVer = kq.res.AssetLoader2.dbVer ?? ReadRows(db);
            return null;
        }
        catch (Exception e)
        {
            Close();
            return e;
        }
    }

    /// <summary>
    /// Rolls back and only logs a failure. There may be no transaction: none was begun, or SQLite has ended it after an error.
    /// </summary>
    void TryRollBack()
    {
        try
        {
            db?.ExecuteNonQuery("rollback");
        }
        catch (Exception e)
        {
            LoggerHelper.Debug($"urllog rollback transaction error:{e}");
        }
    }
}
