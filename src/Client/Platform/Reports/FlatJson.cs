using System.Text;

/// <summary>
/// Writes JSON objects of texts, keys in the given order. Only what must be is escaped, so that ordinary records keep their bytes.
/// </summary>
public static class FlatJson
{
    public static string Write(IEnumerable<(string Key, string? Value)> pairs) =>
        "{" + string.Join(',', pairs.Select(pair => Quote(pair.Key) + ":" + Quote(pair.Value ?? ""))) + "}";

    /// <summary>Describes a record for the log by its keys and length only: the values would identify the player.</summary>
    public static string Describe(IEnumerable<(string Key, string? Value)> pairs) =>
        $"{string.Join(',', pairs.Select(pair => pair.Key))} length:{Write(pairs).Length}";

    static string Quote(string text)
    {
        var quoted = new StringBuilder("\"");
        foreach (char c in text)
        {
            if (c is '"' or '\\')
                quoted.Append('\\').Append(c);
            else if (c < ' ')
                quoted.Append($"\\u{(int)c:x4}");
            else
                quoted.Append(c);
        }
        return quoted.Append('"').ToString();
    }
}
