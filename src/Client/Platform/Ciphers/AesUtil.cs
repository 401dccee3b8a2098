using System.Security.Cryptography;
using System.Text;

/// <summary>AES for scripts, in the ECB mode that their peers speak. The key is the UTF-8 of a text: 16, 24 or 32 bytes.</summary>
[LuaVisible("AesUtil")]
public static class AesUtil
{
    /// <summary>Returns the Base64 of the padded and enciphered text; null for an empty text.</summary>
    public static string? AesEncrypt(string? str, string key)
    {
        if (string.IsNullOrEmpty(str))
            return null;
        using var aes = WithKey(key);
        return Convert.ToBase64String(aes.EncryptEcb(Encoding.UTF8.GetBytes(str), PaddingMode.PKCS7));
    }

    /// <summary>Deciphers whole blocks. The padding stays in the result.</summary>
    public static byte[] AesDecrypt(byte[] str, string key)
    {
        using var aes = WithKey(key);
        return aes.DecryptEcb(str, PaddingMode.None);
    }

    /// <summary>Deciphers like <see cref="AesDecrypt"/>, and returns a text with one character for each byte.</summary>
    public static string AesDecryptToString(byte[] str, string key) => Encoding.Latin1.GetString(AesDecrypt(str, key));

    static Aes WithKey(string key)
    {
        var aes = Aes.Create();
        aes.Key = Encoding.UTF8.GetBytes(key);
        return aes;
    }
}
