/*
 * Checks the zlib, RC4, digest and colour helpers against known results and damaged input. Byte
 * arrays and files are both tried, because the two forms of Decompress answer bad data
 * differently: one returns null and logs an error, the other throws.
 */
using System.Text;
using CommonLib.zlib;
using Engine;
using Xunit;

public class CodecTests : CommonTest
{
    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    [InlineData(1024)]
    [InlineData(100_000)]
    public void Compressed_data_comes_back_and_damage_is_noticed(int length)
    {
        ExpectError("zlib uncompress error:");
        var data = new byte[length];
        // The length is also the seed, so every run packs the same bytes.
        new Random(length).NextBytes(data);
        byte[] packed = ZlibUtil.Compress(data)!;

        Assert.Equal(data, ZlibUtil.Decompress(packed));
        Assert.Equal(data, ZlibUtil.Decompress([.. packed, 1, 2, 3]));
        Assert.Empty(ErrorTexts);

        // A zlib stream ends with a checksum of four bytes, so inverting the last byte spoils only
        // that. Cutting off five bytes loses the checksum and a byte before it.
        byte[] damaged = [.. packed[..^1], (byte)~packed[^1]];
        byte[][] bad = [damaged, packed[..^5], packed[..1], []];
        Assert.All(bad, wrong => Assert.Null(ZlibUtil.Decompress(wrong)));
        Assert.Equal(bad.Length, ErrorTexts.Count(line => line.StartsWith("zlib uncompress error:")));
    }

    [Fact]
    public void Files_are_inflated_into_a_new_file()
    {
        File.WriteAllBytes(Folder + "/a", ZlibUtil.Compress("hello"u8.ToArray())!);
        // The old text is longer than "hello", so a file that was merely overwritten from the
        // start would keep a tail.
        File.WriteAllText(Folder + "/b", "something longer");
        Assert.True(ZlibUtil.Decompress(Folder + "/a", Folder + "/b"));
        Assert.Equal("hello", File.ReadAllText(Folder + "/b"));
        File.WriteAllText(Folder + "/a", "no stream");
        Assert.ThrowsAny<Exception>(() => ZlibUtil.Decompress(Folder + "/a", Folder + "/b"));
    }

    [Theory]
    [InlineData("Key", "Plaintext", "BBF316E8D940AF0AD3")]
    [InlineData("Wiki", "pedia", "1021BF0420")]
    [InlineData("Secret", "Attack at dawn", "459448701A190F4FA514250A38D4")]
    public void The_cipher_begins_anew_with_every_call(string key, string text, string expected)
    {
        // The bytes around the text show whether a call writes outside the offset and length it is
        // given.
        byte[] data = [1, 2, 3, .. Encoding.ASCII.GetBytes(text), 4];
        var cipher = new RC4Crypto();
        cipher.Init("");
        cipher.EncryptEx(data, 0, data.Length);
        Assert.Equal(text, Encoding.ASCII.GetString(data[3..^1]));
        Assert.False(cipher.CanEncrypt());

        cipher.Init(key);
        cipher.EncryptEx(data, 3, text.Length);
        Assert.Equal("010203" + expected + "04", Convert.ToHexString(data));
        // No new Init comes between the calls. The text returns only because decryption starts the
        // key stream from its beginning again.
        cipher.DecryptEx(data, 3, text.Length);
        Assert.Equal(text, Encoding.ASCII.GetString(data[3..^1]));
    }

    [Fact]
    public void Digests_and_colours()
    {
        File.WriteAllText(Folder + "/a", "abc");
        Assert.Equal("900150983cd24fb0d6963f7d28e17f72", CommonUtil.Md5Sum("abc"));
        Assert.Equal(CommonUtil.Md5Sum("abc"), CommonUtil.Md5File(Folder + "/a"));
        // The hex 80 is 128, and the last two digits add nothing to the expected colour.
        Assert.Equal(new Color(1, 128 / 255f, 0), CommonUtil.HexToColor("FF8000aa"));
        Assert.ThrowsAny<Exception>(() => CommonUtil.HexToColor("#ff800"));
    }
}
