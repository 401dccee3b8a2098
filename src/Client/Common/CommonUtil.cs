using System.Security.Cryptography;
using System.Text;

public static class CommonUtil
{
    /// <summary>Returns the MD5 sum as 32 lower-case hexadecimal digits.</summary>
    public static string Md5Sum(string strToEncrypt) => Md5Sum(Encoding.UTF8.GetBytes(strToEncrypt));

    public static string Md5Sum(byte[] data) => Convert.ToHexStringLower(MD5.HashData(data));

    public static string Md5File(string fn)
    {
        using var file = new FileStream(fn, FileMode.Open, FileAccess.Read, FileShare.Read, 8192);
        return Convert.ToHexStringLower(MD5.HashData(file));
    }

    /// <summary>Returns the opaque colour of the first six hexadecimal digits; throws for any other text.</summary>
    public static Color HexToColor(string hex) =>
        Color.TryParse(hex.AsSpan(0, 6), out var color) ? color : throw new FormatException("no colour: " + hex);

    /// <summary>Logs the text when the condition does not hold, and returns the condition.</summary>
    public static bool Verify(bool boolCondition, string errorString)
    {
        if (!boolCondition)
            LoggerHelper.Error(errorString, true);
        return boolCondition;
    }
}
