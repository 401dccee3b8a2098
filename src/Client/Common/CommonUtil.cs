using System.Security.Cryptography;
using System.Text;

public static class CommonUtil
{
    /// <summary>32 lower-case hexadecimal digits.</summary>
    public static string Md5Sum(string text) => Md5Sum(Encoding.UTF8.GetBytes(text));
    public static string Md5Sum(byte[] bytes) => Convert.ToHexStringLower(MD5.HashData(bytes));

    public static string Md5File(string path)
    {
        using var file = File.OpenRead(path);
        return Convert.ToHexStringLower(MD5.HashData(file));
    }
}
