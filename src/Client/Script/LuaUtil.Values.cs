using System.Globalization;
using System.Text;

/// <summary>
/// The service library of the scripts: all that they cannot do themselves. Names and argument orders are contracts with them.
/// </summary>
[LuaVisible("LuaUtil")]
public static partial class LuaUtil
{
    /// <summary>Whether loose script files in the writable root go before packaged ones.</summary>
    public static bool DEBUG_LUA;

    /// <summary>Named flags; they outlive a restart of the game.</summary>
    static readonly Dictionary<string, int> sFlagDic = [];

    /// <summary>
    /// Converts a value to an integer: numbers to the nearest whole one, halves to even; texts of digits; true is 1, nil is 0. Anything
    /// else fails.
    /// </summary>
    public static int Int(object? o) => Convert.ToInt32(o, CultureInfo.InvariantCulture);

    public static int Int2(object? o) => Int(o);

    public static long Long(object? o) => Convert.ToInt64(o, CultureInfo.InvariantCulture);

    /// <summary>Converts a value to a number with two decimals, rounding halves to even.</summary>
    public static float Float(object? o) => (float)Math.Round((double)Convert.ToSingle(o, CultureInfo.InvariantCulture), 2);

    /// <summary>Returns a random integer; the upper end is excluded.</summary>
    public static int Random(int min, int max) => Rng.Range(min, max);

    /// <summary>Returns a random number; both ends are included.</summary>
    public static float Random(float min, float max) => Rng.Range(min, max);

    /// <summary>Returns the part of the id that follows the last "_".</summary>
    public static string Uid(string uid) => uid[(uid.LastIndexOf('_') + 1)..];

    /// <summary>Returns the milliseconds since 1970, UTC.</summary>
    public static long GetTime() => TimerClock.UtcNow.ToUnixTimeMilliseconds();

    /// <summary>
    /// Returns whether the text has only digits and other number characters, of any writing system; false for an empty text.
    /// </summary>
    public static bool IsNumeric(string? str) => !string.IsNullOrEmpty(str) && str.All(char.IsNumber);

    /// <summary>Returns whether the text has only the digits 0 to 9; true for an empty text.</summary>
    public static bool IsNumber(string str) => str.All(char.IsAsciiDigit);

    public static string Encode(string message) => Convert.ToBase64String(Encoding.UTF8.GetBytes(message));

    public static string Decode(string message) => Encoding.UTF8.GetString(Convert.FromBase64String(message));

    public static string md5(string source) => CommonUtil.Md5Sum(source);

    public static string HashToMD5Hex(string sourceStr) => CommonUtil.Md5Sum(sourceStr);

    public static string Md5Sum(string input) => CommonUtil.Md5Sum(input);

    public static string md5file(string file)
    {
        try
        {
            return CommonUtil.Md5File(file);
        }
        catch (Exception e)
        {
            throw new Exception("md5file() fail, error:" + e.Message);
        }
    }

    // preferences
    public static string GetKey(string key) => "test_" + key;

    public static int GetInt(string key) => Prefs.GetInt(GetKey(key));

    public static bool HasKey(string key) => Prefs.Has(GetKey(key));

    public static string GetString(string key) => Prefs.GetString(GetKey(key));

    public static void RemoveData(string key) => Prefs.Delete(GetKey(key));

    public static void SetInt(string key, int value) => Prefs.SetInt(GetKey(key), value);

    public static void SetString(string key, string value) => Prefs.SetString(GetKey(key), value);

    public static void SetFlag(string? key, int value)
    {
        if (!string.IsNullOrEmpty(key))
            sFlagDic[key] = value;
    }

    public static bool RemoveFlag(string? key) => key != null && sFlagDic.Remove(key);

    public static bool TryGetFlag(string? key, out int value) => sFlagDic.TryGetValue(key ?? "", out value);

    public static void SetCopyText(string text) => Device.Clipboard = text;

    public static string GetCopyText() => Device.Clipboard;

    public static string TextEditorCopy(string text) => Device.Clipboard = text;
}
