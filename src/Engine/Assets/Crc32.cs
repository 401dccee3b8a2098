/*
 * Computes the reflected CRC-32 that zip files use, from eight tables of 256 entries laid end to
 * end in one array. Make fills the array once, and Of only reads it.
 */
namespace Engine;

/// <summary>The checksum of zip entries, which the framework's reader does not compare. Eight bytes a step.</summary>
internal static class Crc32
{
    static readonly uint[] table = Make();

    public static uint Of(ReadOnlySpan<byte> data)
    {
        var t = table;
        uint crc = uint.MaxValue;
        for (; data.Length >= 8; data = data[8..])
        {
            uint a = BitConverter.ToUInt32(data) ^ crc,
                b = BitConverter.ToUInt32(data[4..]);
            // The earlier a byte stands, the more bytes follow it in the step: the first has seven
            // behind it and takes the table at 7 * 256 = 1792, the last has none.
            crc =
                t[1792 + (a & 255)]
                ^ t[1536 + (a >> 8 & 255)]
                ^ t[1280 + (a >> 16 & 255)]
                ^ t[1024 + (a >> 24)]
                ^ t[768 + (b & 255)]
                ^ t[512 + (b >> 8 & 255)]
                ^ t[256 + (b >> 16 & 255)]
                ^ t[b >> 24];
        }
        // At most seven bytes are left here.
        foreach (byte x in data)
            crc = t[(crc ^ x) & 255] ^ crc >> 8;
        return ~crc;
    }

    static uint[] Make()
    {
        var t = new uint[8 * 256];
        for (uint i = 0; i < 256; i++)
        {
            uint c = i;
            for (int k = 0; k < 8; k++)
                c = (c & 1) != 0 ? c >> 1 ^ 0xEDB88320 : c >> 1;
            t[i] = c;
        }
        // Each entry carries the one 256 places before it over one more zero byte.
        for (int i = 256; i < t.Length; i++)
            t[i] = t[t[i - 256] & 255] ^ t[i - 256] >> 8;
        return t;
    }
}
