using System.Globalization;

static class TableTexts
{
    /// <summary>A field of a script table as text, whether the script wrote a text or a number; null when it is missing.</summary>
    public static string? OptionalText(this LuaTableRef table, object key) => TextOf(table.Get(key));

    /// <summary>Writes a script's value as text. Whole numbers are written in full: ids have up to 16 digits.</summary>
    public static string? TextOf(object? value) =>
        value switch
        {
            null => null,
            double number when number == Math.Floor(number) => number.ToString("F0", CultureInfo.InvariantCulture),
            _ => Convert.ToString(value, CultureInfo.InvariantCulture),
        };
}
