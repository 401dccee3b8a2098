using System.Security.Cryptography;
using System.Text;

/// <summary>RSA for scripts, with the padding of PKCS #1 version 1.5.</summary>
[LuaVisible("RsaUtil")]
public static class RsaUtil
{
    /// <summary>Reads a private key in the PEM form of PKCS #1. A malformed one throws.</summary>
    public static RsaKey CheckRSAkey(string key) => new(key);

    /// <summary>The deciphered text; "" and an error line after any failure.</summary>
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

    /// <summary>Base64 of the text's UTF-16 under the public key of the settings; "" after any failure.</summary>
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
