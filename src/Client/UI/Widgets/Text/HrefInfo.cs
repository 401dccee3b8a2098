namespace uiext;

/// <summary>One link of a label.</summary>
public sealed class HrefInfo(string name, string url, int startIndex)
{
    /// <summary>What stands behind "href=".</summary>
    public readonly string name = name;

    /// <summary>The words that the reader sees.</summary>
    public readonly string url = url;

    /// <summary>Position of those words in the label's shown text.</summary>
    public readonly int startIndex = startIndex;

    /// <summary>In the label's own space, one for each line that the link stands on.</summary>
    public readonly List<Rect> boxes = [];

    /// <summary>Position behind the words.</summary>
    public int endIndex => startIndex + url.Length;
}
