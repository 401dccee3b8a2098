/*
 * Turns a column's value and its stored type into the int, float, string or array that a row field
 * holds. Stored numbers are cast directly where a method allows it, and other values go through
 * their text. Lists are texts with a vertical bar between the items; Split cuts the number lists
 * and hands each item to ParseInt or ParseFloat.
 */
using System.Globalization;
using SQLiteWrapper;
using static SQLiteWrapper.SQLiteBase;

namespace kq.config;

/// <summary>Converts column values to the types of row fields. A value that does not parse is 0, also a single item of a list.</summary>
public static class SqlUtil
{
    const NumberStyles FloatForm = NumberStyles.Float | NumberStyles.AllowThousands;

    /// <summary>
    /// A double goes through its text as well, and only whole numbers parse: 3.0 becomes "3" and
    /// gives 3, but 3.7 gives 0 and is not cut to 3.
    /// </summary>
    public static int SafeGetInt(SQLiteVal val, SQLiteDataTypes type) => type == SQLiteDataTypes.INT ? val.Int : ParseInt(val.Text);

    public static float SafeGetFloat(SQLiteVal val, SQLiteDataTypes type) =>
        type == SQLiteDataTypes.TEXT ? ParseFloat(val.Text) : (float)val.Double;

    public static string SafeGetStr(SQLiteVal val, SQLiteDataTypes type) => val.Text;

    /// <summary>Converts a value to a byte: a stored integer gives its low bits, a text that does not fit gives 0.</summary>
    public static byte SafeGetByte(SQLiteVal val, SQLiteDataTypes type) =>
        type == SQLiteDataTypes.INT ? (byte)val.Int
        : byte.TryParse(val.Text, NumberStyles.Integer, CultureInfo.InvariantCulture, out byte b) ? b
        : (byte)0;

    /// <summary>
    /// A stored 65537 keeps its low 16 bits and gives 1, while the text "65537" does not fit and
    /// gives 0.
    /// </summary>
    public static short SafeGetShort(SQLiteVal val, SQLiteDataTypes type) =>
        type == SQLiteDataTypes.INT ? (short)val.Int
        : short.TryParse(val.Text, NumberStyles.Integer, CultureInfo.InvariantCulture, out short s) ? s
        : (short)0;

    public static int[] SafeGetIntArr(SQLiteVal val, SQLiteDataTypes type) => Split(val.Text, ParseInt);

    public static float[] SafeGetFloatArr(SQLiteVal val, SQLiteDataTypes type) => Split(val.Text, ParseFloat);

    /// <summary>
    /// An empty text gives one empty string here, whereas the number lists come back without items.
    /// </summary>
    public static string[] SafeGetStringArr(SQLiteVal val, SQLiteDataTypes type) => val.Text.Split('|');

    public static int ParseInt(ReadOnlySpan<char> text) =>
        int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out int i) ? i : 0;

    public static float ParseFloat(ReadOnlySpan<char> text) =>
        float.TryParse(text, FloatForm, CultureInfo.InvariantCulture, out float f) ? f : 0;

    delegate T Parse<T>(ReadOnlySpan<char> item);

    static T[] Split<T>(ReadOnlySpan<char> text, Parse<T> parse)
    {
        if (text.IsEmpty)
            return [];
        // There is one item more than there are bars: "3|x|5" gives 3, 0, 5 and "1|" gives 1, 0.
        var items = new T[text.Count('|') + 1];
        for (int i = 0; i < items.Length - 1; i++)
        {
            int end = text.IndexOf('|');
            items[i] = parse(text[..end]);
            text = text[(end + 1)..];
        }
        items[^1] = parse(text);
        return items;
    }
}
