using System.Text;

namespace uiext;

/// <summary>
/// Reads the links of a label's text, <c>&lt;a href=name&gt;shown text&lt;/a&gt;</c>, and knows where they stand once the label is laid
/// out. The name has no white space; what is no proper link prints as written. Texts come from other players, so reading takes linear time.
/// </summary>
public sealed class LinkMarkup
{
    const string Opening = "<a href=";
    const string Closing = "</a>";

    readonly List<HrefInfo> links = [];
    readonly StringBuilder builder = new();
    string source = "";
    string shown = "";

    /// <summary>The links of the text that was read last.</summary>
    public IReadOnlyList<HrefInfo> Links => links;

    /// <summary>Returns the text with every link replaced by its shown text. Reading the same text again costs nothing.</summary>
    public string Read(string text)
    {
        if (text == source)
            return shown;
        source = text;
        links.Clear();
        builder.Clear();
        int done = 0;
        while (FindOpening(text, done, out int tag, out int inner))
        {
            int close = text.IndexOf(Closing, inner, StringComparison.Ordinal);
            if (close < 0)
                break;
            builder.Append(text, done, tag - done);
            links.Add(new HrefInfo(text[(tag + Opening.Length)..(inner - 1)], text[inner..close], builder.Length));
            builder.Append(text, inner, close - inner);
            done = close + Closing.Length;
        }
        return shown = links.Count == 0 ? text : builder.Append(text, done, text.Length - done).ToString();
    }

    /// <summary>Takes the boxes of all links from the layout of the shown text.</summary>
    public void Place(TextLayout layout)
    {
        foreach (var link in links)
            layout.GetBoxes(layout.CharacterOfSource(link.startIndex), layout.CharacterOfSource(link.endIndex), link.boxes);
    }

    /// <summary>The first link under the pointer, or null.</summary>
    public HrefInfo? LinkAt(RectTransform label, PointerEventData pointer)
    {
        if (!label.ScreenPointToLocal(pointer.Position, pointer.PressCamera, out var point))
            return null;
        return links.Find(link => link.boxes.Exists(box => box.Contains(point)));
    }

    /// <summary>Finds the next opening tag: where the tag begins, and where the text behind it does.</summary>
    static bool FindOpening(string text, int from, out int tag, out int inner)
    {
        // a name ends at the latest at the blank of the next "<a ", so no character is looked at more than twice
        for (; (tag = text.IndexOf(Opening, from, StringComparison.Ordinal)) >= 0; from = tag + Opening.Length)
        {
            int name = tag + Opening.Length;
            int end = name;
            while (end < text.Length && text[end] != '>' && !char.IsWhiteSpace(text[end]))
                end++;
            inner = end + 1;
            if (end > name && end < text.Length && text[end] == '>')
                return true;
        }
        inner = -1;
        return false;
    }
}
