using System.Globalization;

namespace rpg;

/// <summary>Reads the tables that scripts hand to the exploration map. They give numbers as texts, and texts as numbers, as they please.</summary>
static class ScriptFields
{
    /// <summary>Null when it is absent.</summary>
    public static string? Text(this LuaTableRef table, string key) =>
        table.Get(key) is { } value ? Convert.ToString(value, CultureInfo.InvariantCulture) : null;

    /// <summary>0 when it is absent.</summary>
    public static int Integer(this LuaTableRef table, string key) => LuaUtil.Int(table.Get(key));

    /// <summary>Null unless it is a function. The caller releases it.</summary>
    public static LuaFunctionRef? Function(this LuaTableRef table, string key) => table.Get(key) as LuaFunctionRef;

    /// <summary>The caller releases it.</summary>
    public static LuaTableRef Table(this LuaTableRef table, string key) =>
        table.Get(key) as LuaTableRef ?? throw new ArgumentException($"the table has no table \"{key}\"");
}
