using System.Security.Cryptography;

/// <summary>
/// A private RSA key. Parsed here and not by the cryptography library, because scripts may rely on this class's error texts.
/// </summary>
[LuaHandle]
public sealed class RsaKey
{
    const byte Sequence = 0x30;
    const byte Integer = 0x02;
    const byte OneLengthByte = 0x81;
    const byte TwoLengthBytes = 0x82;

    internal RsaKey(string pem)
    {
        string base64 = pem.Replace("-----BEGIN RSA PRIVATE KEY-----", "").Replace("-----END RSA PRIVATE KEY-----", "");
        using var der = new BinaryReader(new MemoryStream(Convert.FromBase64String(base64)));
        ReadHead(der);
        byte[] modulus = ReadInteger(der);
        int half = (modulus.Length + 1) / 2;
        Parameters = new RSAParameters
        {
            Modulus = modulus,
            Exponent = ReadInteger(der),
            D = ReadInteger(der, modulus.Length),
            P = ReadInteger(der, half),
            Q = ReadInteger(der, half),
            DP = ReadInteger(der, half),
            DQ = ReadInteger(der, half),
            InverseQ = ReadInteger(der, half),
        };
    }

    internal RSAParameters Parameters { get; }

    static void ReadHead(BinaryReader der)
    {
        if (der.ReadBytes(2) is not [Sequence, (OneLengthByte or TwoLengthBytes) and var form])
            throw new CryptographicException("Unexpected value read binr.ReadUInt16()");
        ReadLength(der, form);
        if (der.ReadBytes(2) is not [Integer, 1])
            throw new CryptographicException("Unexpected version");
        if (der.ReadByte() != 0)
            throw new CryptographicException("Unexpected value read binr.ReadByte()");
    }

    static int ReadLength(BinaryReader der, byte form) =>
        form switch
        {
            OneLengthByte => der.ReadByte(),
            TwoLengthBytes => (der.ReadByte() << 8) | der.ReadByte(),
            _ => form,
        };

    /// <summary>
    /// Reads an integer without leading zeros, then pads it to the length: the library wants the private numbers in their full sizes.
    /// </summary>
    static byte[] ReadInteger(BinaryReader der, int length = 0)
    {
        if (der.ReadByte() != Integer)
            return [];
        var number = der.ReadBytes(ReadLength(der, der.ReadByte())).AsSpan().TrimStart((byte)0);
        return [.. new byte[Math.Max(0, length - number.Length)], .. number];
    }
}
