/*
 * Checks the AES and RSA helpers against known answers and the .NET library, partly straight from
 * C# and partly through script code run by Do. The RSA test plays the other side with a fresh key
 * pair, and a hand-built key of tiny numbers exercises the private key reader. Bad input has to
 * end in an empty text, a failed script call or a CryptographicException.
 */
using System.Security.Cryptography;
using System.Text;
using Client.Tests.Script;
using Xunit;

public sealed class CipherTests : ScriptTest
{
    [Fact]
    public void AES_gives_the_known_answer_and_leaves_the_padding_in()
    {
        Assert.Equal(
            "HSWCHD4xHuotTdhjOiXBtQ== nil",
            Do("return AesUtil.AesEncrypt('abc', '0123456789abcdef'), AesUtil.AesEncrypt('', '')")
        );
        // The text fills 3 of the 16 bytes of a block, so 13 bytes of value 13 are added, and '\r'
        // is character 13.
        Assert.Equal(
            "abc" + new string('\r', 13),
            AesUtil.AesDecryptToString(Convert.FromBase64String("HSWCHD4xHuotTdhjOiXBtQ=="), "0123456789abcdef")
        );
        Assert.Equal("false", Do("return (pcall(AesUtil.AesDecrypt, 'no whole block', '0123456789abcdef'))"));
    }

    [Fact]
    public void RSA_speaks_with_the_library_in_both_directions()
    {
        ExpectError("Base-64");
        using var peer = RSA.Create(1024);
        string key = peer.ExportRSAPrivateKeyPem().ReplaceLineEndings("\r\n");
        Assert.Equal("雁回关", RsaUtil.Decrypt(peer.Encrypt("雁回关"u8.ToArray(), RSAEncryptionPadding.Pkcs1), key));
        Assert.Equal("", Do("return RsaUtil.Decrypt('x', 'no key!')"));

        GameConfig.rsaPublicKey = peer.ToXmlString(includePrivateParameters: false);
        byte[] sent = Convert.FromBase64String(Do("return RsaUtil.Encrypt('林泽')"));
        Assert.Equal("林泽", Encoding.Unicode.GetString(peer.Decrypt(sent, RSAEncryptionPadding.Pkcs1)));
        // A 1024-bit key takes 128 bytes and PKCS #1 padding needs 11 of them; 59 characters in
        // UTF-16 are 118 bytes, one more than the 117 left.
        Assert.Equal("", RsaUtil.Encrypt(new string('x', 59)));
    }

    /// <summary>The key has the modulus 3233 = 61 * 53, written with a leading zero.</summary>
    [Theory]
    [InlineData("30811E020100", null)]
    [InlineData("3082001E020100", null)]
    [InlineData("301E020100", "Unexpected value read binr.ReadUInt16()")]
    [InlineData("30811E020200", "Unexpected version")]
    [InlineData("30811E020101", "Unexpected value read binr.ReadByte()")]
    public void A_private_key_has_one_of_two_length_forms(string head, string? failure)
    {
        // The length 1E is 30: version 3 bytes, modulus 5, exponent 3, private exponent 4 and five
        // short numbers of 3 each. The heads write it after 81 as one byte and after 82 as two.
        string key = Convert.ToBase64String(
            Convert.FromHexString(head + "0203000CA1" + "020111" + "02020AC1" + "02013D020135020135020131020126")
        );
        if (failure != null)
        {
            Assert.Equal(failure, Assert.Throws<CryptographicException>(() => RsaUtil.CheckRSAkey(key)).Message);
            return;
        }
        var read = RsaUtil.CheckRSAkey(key).Parameters;
        Assert.Equal("0CA1 0AC1 26", string.Join(' ', new[] { read.Modulus!, read.D!, read.InverseQ! }.Select(Convert.ToHexString)));
    }
}
