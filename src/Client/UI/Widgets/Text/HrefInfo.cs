namespace uiext;

/// <summary>One link of a label.</summary>
public sealed class HrefInfo(string name, string url, int startIndex)
{
    /// <summary>The link's target: the value of "href=".</summary>
    public readonly string name = name;

    /// <summary>The words that the reader sees.</summary>
    public readonly string url = url;

    /// <summary>The index of the link's words in the label's shown text.</summary>
    public readonly int startIndex = startIndex;

    /// <summary>The link's boxes in the label's own space, one for each line that the link stands on.</summary>
    public readonly List<Rect> boxes = [];

    /// <summary>The index just past the end of the link's words.</summary>
    public int endIndex => startIndex + url.Length;
}
