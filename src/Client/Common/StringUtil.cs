using System.Globalization;
using System.Text;

public static class StringUtil
{
    static readonly StringBuilder sb = new();

    /// <summary>The text of a word id with its placeholders filled; "" when there is no such word.</summary>
    public static string GetMsg(int id, object?[]? param = null)
    {
        if (ConfigAsset.Instance.GetById<WordIdConfig>(id) is not { } word)
            return "";
        if (param == null)
            return word.msg;
        try
        {
            return string.Format(CultureInfo.InvariantCulture, word.msg, param);
        }
        catch (FormatException e)
        {
            LoggerHelper.Error("get msg error:" + e.Message, true);
            return word.msg;
        }
    }

    /// <summary>Joins the values' texts. Main thread only, because the builder is shared.</summary>
    public static string ConcatStr(params object?[] data)
    {
        sb.Clear();
        foreach (object? part in data)
            sb.Append(part);
        return sb.ToString();
    }
}
