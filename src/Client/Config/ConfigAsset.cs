using SQLiteWrapper;

namespace kq.config;

/// <summary>A row of a table; the class is named like its table.</summary>
[LuaVisible("ConfigRow")]
public interface IConfigObj
{
    /// <summary>
    /// The value of a column, null for an unknown one. Scripts say <c>row.model</c>, as with the rows that they read themselves.
    /// </summary>
    object? this[string column] { get; }

    /// <summary>Fills the object from the reader's current row.</summary>
    [LuaHidden]
    void Read(SQliteDataReader row);
}

/// <summary>
/// The game tables, read only: rows by key, whole tables, rows by the value of a column. Rows of cachable tables are read once and
/// shared. Main thread; scripts read the same file through a connection of their own.
/// </summary>
public class ConfigAsset
{
    static ConfigAsset? instance;

    readonly Dictionary<Type, Table> tables = [];
    HashSet<string> cachableCfg = [];
    SQLiteBase? db;
    string cacheListName = "";
    object? cacheList;

    public static ConfigAsset Instance => instance ??= new ConfigAsset();

    public bool ready => db != null;

    /// <summary>Opens the table database; does nothing when one is open already.</summary>
    public void Open(string path) => db ??= new SQLiteBase(path, true);

    public void Dispose()
    {
        foreach (Table table in tables.Values)
            table.Select?.Dispose();
        tables.Clear();
        db?.CloseDatabase();
        db = null;
        instance = null;
    }

    public void SetCachableCfg(IEnumerable<string> names)
    {
        cachableCfg = [.. names];
        foreach (Table table in tables.Values)
            table.Cachable = cachableCfg.Contains(table.Name);
    }

    /// <summary>The first key column of a table.</summary>
    public string getId(string name) => AllCfgs.idMaps.TryGetValue(name, out var columns) ? columns[0] : "id";

    /// <summary>Returns the row with this key, or null when there is none. A miss is not cached.</summary>
    public T? GetById<T>(int id)
        where T : class, IConfigObj, new()
    {
        Table table = Of<T>();
        return Find<T, int>(table, table.ByInt, id, static (select, value) => select.Restart(value));
    }

    public T? GetById<T>(string id)
        where T : class, IConfigObj, new()
    {
        Table table = Of<T>();
        return Find<T, string>(table, table.ByText, id, static (select, value) => select.Restart(value));
    }

    public T? GetById<T>(int id, int secondId)
        where T : class, IConfigObj, new()
    {
        if (db == null)
            return null;
        string name = typeof(T).Name;
        string[] columns = AllCfgs.idMaps[name];
        if (columns.Length < 2)
            throw new Exception("no second id in " + name);
        string query = $"select * from {name} where {columns[0]}={id} and {columns[1]}={secondId}";
        using var select = db.ExecuteQuery(query);
        return First<T>(select, query);
    }

    /// <summary>Returns every row of a table. The list asked for last is cached and shared: do not change it.</summary>
    public List<T> GetAll<T>()
        where T : class, IConfigObj, new()
    {
        string name = typeof(T).Name;
        if (cacheListName == name)
            return (List<T>)cacheList!;
        var rows = new List<T>();
        if (ReadAll(rows, "select * from " + name))
        {
            cacheListName = name;
            cacheList = rows;
        }
        return rows;
    }

    /// <summary>
    /// Returns every row whose column has the value. The column's name becomes SQL text: pass a constant, never outside text.
    /// </summary>
    public List<T> getByField<T>(string fieldName, int value)
        where T : class, IConfigObj, new()
    {
        var rows = new List<T>();
        ReadAll(rows, $"select * from {typeof(T).Name} where {fieldName}={value}");
        return rows;
    }

    public List<T> getByField<T>(string fieldName, string value)
        where T : class, IConfigObj, new()
    {
        var rows = new List<T>();
        ReadAll(rows, $"select * from {typeof(T).Name} where {fieldName}=?", value);
        return rows;
    }

    T? Find<T, K>(Table table, Dictionary<K, IConfigObj> kept, K id, Action<SQliteDataReader, K> restart)
        where T : class, IConfigObj, new()
        where K : notnull
    {
        if (table.Cachable && kept.TryGetValue(id, out var known))
            return (T)known;
        if (db == null)
            return null;
        var select = table.Select ??= db.ExecuteQuery(table.Query);
        restart(select, id);
        T? row = First<T>(select, table.Query);
        if (row != null && table.Cachable)
            kept[id] = row;
        return row;
    }

    T? First<T>(SQliteDataReader reader, string query)
        where T : class, IConfigObj, new()
    {
        try
        {
            if (reader.Step())
            {
                var row = new T();
                row.Read(reader);
                return row;
            }
            LogFailure(reader, query);
            return null;
        }
        finally
        {
            reader.Rewind();
        }
    }

    /// <summary>Adds the rows of a query to the list; returns false when they could not all be read.</summary>
    bool ReadAll<T>(List<T> rows, string query, params ReadOnlySpan<string> texts)
        where T : class, IConfigObj, new()
    {
        if (db == null)
            return false;
        using var reader = db.ExecuteQuery(query, texts);
        while (reader.Step())
        {
            var row = new T();
            row.Read(reader);
            rows.Add(row);
        }
        LogFailure(reader, query);
        return !reader.Failed;
    }

    void LogFailure(SQliteDataReader reader, string query)
    {
        if (reader.Failed)
            LoggerHelper.Error($"reading tables failed: \"{query}\": {db!.ErrorText}", true);
    }

    Table Of<T>()
    {
        if (tables.TryGetValue(typeof(T), out var table))
            return table;
        string name = typeof(T).Name;
        return tables[typeof(T)] = new Table(name, $"select * from {name} where {getId(name)}=?") { Cachable = cachableCfg.Contains(name) };
    }

    sealed record Table(string Name, string Query)
    {
        /// <summary>The prepared query for a look-up by key, kept because preparing costs more than running.</summary>
        public SQliteDataReader? Select;
        public readonly Dictionary<int, IConfigObj> ByInt = [];
        public readonly Dictionary<string, IConfigObj> ByText = [];
        public bool Cachable;
    }
}
