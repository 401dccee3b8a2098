using System.IO.Hashing;

/// <summary>
/// What a stored script has to be. The checksum of its list cannot tell: that one is of the packed bytes as they were served, and
/// scripts are stored inflated.
/// </summary>
/// <param name="Proven">Taken from a checked download; else from a file that an earlier client had stored, as it was found.</param>
sealed record Fingerprint(int Length, int Crc, bool Proven)
{
    public static Fingerprint Of(byte[] bytes, bool proven) => new(bytes.Length, CrcOf(bytes), proven);

    public bool Matches(byte[] bytes) => bytes.Length == Length && CrcOf(bytes) == Crc;

    static int CrcOf(byte[] bytes) => unchecked((int)Crc32.HashToUInt32(bytes));
}
