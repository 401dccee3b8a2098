using System.Globalization;
using SQLiteWrapper;

public static class SqlUtil
{
    /// <summary>0 for a text that is no integer.</summary>
    public static int SafeGetInt(object val, SQLiteBase.SQLiteDataTypes type) =>
        type == SQLiteBase.SQLiteDataTypes.INT ? (int)val
        : int.TryParse(val.ToString(), NumberStyles.Integer, CultureInfo.InvariantCulture, out int value) ? value : 0;
}
