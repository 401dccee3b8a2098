using System.Globalization;

/// <summary>
/// Converts the values of the scripts' tables for the battle window. Unlike <see cref="ScriptTableReader"/> it never throws: a faulty
/// number is 0 and a line in the log, so that the rest of the record is still shown.
/// </summary>
public static class CommonFight1Util
{
    public static int ConvertInt(object? value) => ConvertNumber(value, Convert.ToInt32);

    public static uint ConvertUInt(object? value) => ConvertNumber(value, Convert.ToUInt32);

    public static long ConvertLong(object? value) => ConvertNumber(value, Convert.ToInt64);

    public static string ConvertString(object? value)
    {
        using (value as LuaRef)
            return TableTexts.TextOf(value) ?? "";
    }

    /// <summary>Returns the value as a table, which the caller releases; null for anything but a table.</summary>
    public static LuaTableRef? ConvertTable(object? value)
    {
        if (value is not LuaTableRef)
            (value as LuaRef)?.Dispose();
        return value as LuaTableRef;
    }

    static T ConvertNumber<T>(object? value, Func<object?, IFormatProvider, T> convert)
        where T : struct
    {
        using var handle = value as LuaRef;
        try
        {
            return convert(value, CultureInfo.InvariantCulture);
        }
        catch (Exception e) when (e is FormatException or OverflowException or InvalidCastException)
        {
            Log.Error("数值异常：" + value + "\n" + e.Message);
            return default;
        }
    }
}
