using System.Globalization;

/// <summary>
/// Reads the tables that scripts fill for the host. A missing key is 0 or the empty text; numbers are rounded, halves to the even
/// neighbour. A value that cannot be converted throws.
/// </summary>
public static class ScriptTableReader
{
    public static int ReadInt(this LuaTableRef table, object key) => Convert.ToInt32(table.Get(key), CultureInfo.InvariantCulture);

    public static uint ReadUInt(this LuaTableRef table, object key) => Convert.ToUInt32(table.Get(key), CultureInfo.InvariantCulture);

    public static double ReadNumber(this LuaTableRef table, object key) => Convert.ToDouble(table.Get(key), CultureInfo.InvariantCulture);

    public static string ReadText(this LuaTableRef table, object key) =>
        Convert.ToString(table.Get(key), CultureInfo.InvariantCulture) ?? "";

    /// <summary>As <see cref="ReadText"/>, but a missing key throws.</summary>
    public static string RequireText(this LuaTableRef table, object key) =>
        table.Get(key) is { } value
            ? Convert.ToString(value, CultureInfo.InvariantCulture)!
            : throw new KeyNotFoundException($"the table lacks the text \"{key}\"");

    /// <summary>Reads a flag: scripts write 1 for true.</summary>
    public static bool ReadFlag(this LuaTableRef table, object key) => table.ReadInt(key) == 1;

    /// <summary>Returns the table under a key, which the caller releases; null for a value that is no table.</summary>
    public static LuaTableRef? ReadTable(this LuaTableRef table, object key) => table.ReadHandle<LuaTableRef>(key);

    /// <summary>Returns the function under a key, which the caller releases; null for a value that is no function.</summary>
    public static LuaFunctionRef? ReadFunction(this LuaTableRef table, object key) => table.ReadHandle<LuaFunctionRef>(key);

    /// <summary>The whole numbers of the array under a key; none when there is no array.</summary>
    public static List<uint> ReadUInts(this LuaTableRef table, object key)
    {
        using var array = table.ReadTable(key);
        return array == null ? [] : [.. Enumerable.Range(1, array.Length).Select(i => array.ReadUInt(i))];
    }

    /// <summary>The tables of an array, each released when the next is asked for. An element that is no table throws.</summary>
    public static IEnumerable<LuaTableRef> Tables(this LuaTableRef array)
    {
        for (int i = 1, length = array.Length; i <= length; i++)
        {
            using var element = array.ReadTable(i) ?? throw new InvalidCastException($"element {i} is not a table");
            yield return element;
        }
    }

    /// <summary>As <see cref="Tables"/>, but elements that are no tables are skipped.</summary>
    public static IEnumerable<LuaTableRef> OnlyTables(this LuaTableRef array)
    {
        for (int i = 1, length = array.Length; i <= length; i++)
        {
            using var element = array.ReadTable(i);
            if (element != null)
                yield return element;
        }
    }

    static T? ReadHandle<T>(this LuaTableRef table, object key)
        where T : LuaRef
    {
        object? value = table.Get(key);
        if (value is not T)
            (value as LuaRef)?.Dispose();
        return value as T;
    }
}
