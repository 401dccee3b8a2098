using System.Security.Cryptography;
using System.Text;

/// <summary>RSA for scripts, with the padding of PKCS #1 version 1.5.</summary>
[LuaVisible("RsaUtil")]
public static class RsaUtil
{
    /// <summary>Reads a private key in the PEM form of PKCS #1. Throws for a malformed key.</summary>
    public static RsaKey CheckRSAkey(string key) => new(key);

    /// <summary>Returns the deciphered text. After any failure, logs an error and returns "".</summary>
    public static string Decrypt(byte[] base64code, string key)
    {
        try
        {
            using var rsa = RSA.Create(CheckRSAkey(key).Parameters);
            return Encoding.UTF8.GetString(rsa.Decrypt(base64code, RSAEncryptionPadding.Pkcs1));
        }
        catch (Exception e)
        {
            LoggerHelper.Error(e.Message);
            return "";
        }
    }

    /// <summary>Enciphers the text's UTF-16 with the public key of the settings. Returns Base64, or "" after any failure.</summary>
    public static string Encrypt(string toEncryptString)
    {
        try
        {
            using var rsa = RSA.Create();
            rsa.FromXmlString(GameConfig.rsaPublicKey ?? "");
            return Convert.ToBase64String(rsa.Encrypt(Encoding.Unicode.GetBytes(toEncryptString), RSAEncryptionPadding.Pkcs1));
        }
        catch (Exception e)
        {
            Console.WriteLine(e.Message);
            return "";
        }
    }
}
