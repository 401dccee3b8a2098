using System.Globalization;

static class TableTexts
{
    /// <summary>A field of a script table as text, whether the script wrote a text or a number; null when it is missing.</summary>
    public static string? OptionalText(this LuaTableRef table, string key) =>
        table.Get(key) switch
        {
            null => null,
            double number when number == Math.Floor(number) => number.ToString("F0", CultureInfo.InvariantCulture),
            var value => Convert.ToString(value, CultureInfo.InvariantCulture),
        };
}
