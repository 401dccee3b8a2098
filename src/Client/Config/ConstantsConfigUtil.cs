using System.Globalization;

namespace kq.cfgutil;

/// <summary>Single tuning values of the constants table.</summary>
public static class ConstantsConfigUtil
{
    /// <summary>Returns the constant's text; "" when there is no such row.</summary>
    public static string GetVal(int key) => ConfigAsset.Instance.GetById<ConstantsConfig>(key)?.val ?? "";

    public static int GetIntVal(int key) => SqlUtil.ParseInt(GetVal(key));

    public static float GetFloatVal(int key) => SqlUtil.ParseFloat(GetVal(key));

    /// <summary>
    /// Returns one item of a constant whose items are separated by "|"; 0 when there is no such item, or no separator at all.
    /// </summary>
    public static int GetIntValByIndex(int key, int index)
    {
        string[] items = GetVal(key).Split('|');
        if (items.Length == 1 || index < 0 || index >= items.Length)
            return 0;
        return int.Parse(items[index], NumberStyles.Integer, CultureInfo.InvariantCulture);
    }
}
