using System.Xml;

static class XmlText
{
    /// <summary>The text without the characters that XML cannot carry.</summary>
    public static string Clean(string text) =>
        string.Concat(text.EnumerateRunes().Where(rune => !rune.IsBmp || XmlConvert.IsXmlChar((char)rune.Value)));
}
