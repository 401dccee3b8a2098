namespace kq.bigmap;

/// <summary>A record that is read from a script table. A missing number is 0; a missing text is an error.</summary>
[LuaVisible]
public interface IMapConfig
{
    /// <summary>The table that the record was read from, which goes back to the scripts with the record's item.</summary>
    LuaTableRef? luaTable { get; }

    void SetConfig(LuaTableRef table);
}
