using System.Text.Json.Nodes;

/// <summary>What the picture servers answer when they are asked for an icon or a notice.</summary>
static class LookupAnswer
{
    /// <summary>
    /// Parses an answer; returns null unless the text is a JSON object. A damaged object is logged as an error. Other text is not logged:
    /// "false" is how a server says that it has nothing.
    /// </summary>
    public static JsonObject? Read(string text, string address)
    {
        var answer = JsonText.ReadObject(text);
        if (answer == null && text.AsSpan().TrimStart().StartsWith('{'))
            LoggerHelper.Error($"the answer of {address} is damaged JSON");
        return answer;
    }
}
