using System.IO.Hashing;

/// <summary>
/// The length and CRC that a stored script must have. The checksum of its list cannot serve: that checksum is of the packed bytes as they
/// were served, and scripts are stored inflated.
/// </summary>
/// <param name="Proven">True when taken from a checked download; false for a file of an earlier client, taken as it was found.</param>
sealed record Fingerprint(int Length, int Crc, bool Proven)
{
    public static Fingerprint Of(byte[] bytes, bool proven) => new(bytes.Length, CrcOf(bytes), proven);

    public bool Matches(byte[] bytes) => bytes.Length == Length && CrcOf(bytes) == Crc;

    static int CrcOf(byte[] bytes) => unchecked((int)Crc32.HashToUInt32(bytes));
}
