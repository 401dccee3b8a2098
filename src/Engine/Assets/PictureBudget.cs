namespace Engine;

/// <summary>
/// Limits what the pictures of one bundle or model take together: a few bytes of a file can unpack to gigabytes. Thread-safe.
/// </summary>
internal sealed class PictureBudget(string owner)
{
    const long MostBytes = 384 << 20;

    readonly Lock gate = new();
    readonly HashSet<string> counted = [];
    long bytes;
    bool reported;

    /// <summary>
    /// Counts a picture and returns whether it fits the budget. A picture that is read again counts once. The first refusal is logged.
    /// </summary>
    public bool Allows(string picture, ReadOnlySpan<byte> file)
    {
        long size = UnpackedSize(file);
        lock (gate)
        {
            if (counted.Contains(picture))
                return true;
            if (bytes + size <= MostBytes)
            {
                bytes += size;
                counted.Add(picture);
                return true;
            }
            if (reported)
                return false;
            reported = true;
        }
        Log.Error($"{owner}: with {picture} its pictures take more than {MostBytes >> 20} MB; those that do not fit are left out");
        return false;
    }

    /// <summary>Returns the bytes that the decoded picture takes; 0 for a file that the decoder refuses anyway.</summary>
    static long UnpackedSize(ReadOnlySpan<byte> file)
    {
        try
        {
            using var picture = new PictureFile(file, Texture2D.MaxSide);
            return 4L * picture.Width * picture.Height;
        }
        catch (InvalidDataException)
        {
            return 0;
        }
    }
}
