using System.Globalization;

/// <summary>
/// Reads the tables that scripts fill for the host. A missing key is 0 or the empty text, a flag 1 or 0; numbers are rounded, halves to the
/// even neighbour, and -1 and 4294967295 stand for the same 32 bits. A value that cannot be converted throws an error that names the key and
/// the table's own id.
/// </summary>
public static class ScriptTableReader
{
    /// <summary>The keys by which the scripts number their units, maps and dialogs.</summary>
    static readonly string[] ids = ["unitID", "gid", "id"];

    public static int ReadInt(this LuaTableRef table, object key) => (int)table.ReadBits(key);

    public static uint ReadUInt(this LuaTableRef table, object key) => (uint)table.ReadBits(key);

    public static double ReadNumber(this LuaTableRef table, object key)
    {
        object? value = table.Get(key);
        return value switch
        {
            null => 0,
            double number => number,
            string text when double.TryParse(text, CultureInfo.InvariantCulture, out double number) => number,
            string text => throw table.Wrong(key, $"'{text}' is no number"),
            IConvertible other => other.ToDouble(CultureInfo.InvariantCulture), // a flag or a 64-bit integer
            _ => throw table.WrongKind(key, value),
        };
    }

    public static string ReadText(this LuaTableRef table, object key) => table.OptionalText(key) ?? "";

    /// <summary>As <see cref="ReadText"/>, but a missing key throws.</summary>
    public static string RequireText(this LuaTableRef table, object key) =>
        table.OptionalText(key) ?? throw new KeyNotFoundException($"the table lacks the text \"{key}\"");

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

    static long ReadBits(this LuaTableRef table, object key)
    {
        double number = Math.Round(table.ReadNumber(key));
        return number is >= int.MinValue and <= uint.MaxValue ? (long)number : throw table.Wrong(key, $"{number} has more than 32 bits");
    }

    static InvalidCastException WrongKind(this LuaTableRef table, object key, object value)
    {
        string kind = value is LuaFunctionRef ? "a function" : "a table";
        (value as LuaRef)?.Dispose();
        return table.Wrong(key, kind + " is no number");
    }

    static InvalidCastException Wrong(this LuaTableRef table, object key, string fault)
    {
        string? id = Array.Find(ids, id => !id.Equals(key) && table.Get(id) is double);
        return new InvalidCastException((id == null ? "" : $"{id} {table.Get(id)}: ") + $"{key}: {fault}");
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
