/*
 * Collects click records and turns them into an indented XML document in memory.
 * RecordPlayerAction adds to the list directly, writes the bytes to a file, and removes the new
 * records again if either step throws.
 */
using System.Text;
using System.Xml;
using System.Xml.Linq;

/// <summary>The content of a click file.</summary>
public sealed class RecordActionConfig
{
    public List<RecordItem> RecordItemList { get; } = [];

    /// <summary>Returns the XML file's bytes: UTF-8 with a byte-order mark.</summary>
    public byte[] ToXml()
    {
        // Element names come from the members' names, so renaming a member changes the file
        // format.
        var root = new XElement(nameof(RecordActionConfig), new XElement(nameof(RecordItemList), RecordItemList.Select(ToElement)));
        var settings = new XmlWriterSettings
        {
            Indent = true,
            Encoding = new UTF8Encoding(true),
            NewLineHandling = NewLineHandling.Entitize,
        };
        var bytes = new MemoryStream();
        // The writer buffers its output; it must be disposed before ToArray, or the end of the
        // document could be missing.
        using (var writer = XmlWriter.Create(bytes, settings))
            root.Save(writer);
        return bytes.ToArray();
    }

    static XElement ToElement(RecordItem item) =>
        new(
            nameof(RecordItem),
            new XElement(nameof(item.Index), item.Index),
            new XElement(nameof(item.ActionStr), XmlText.Clean(item.ActionStr)),
            new XElement(nameof(item.UserLevel), item.UserLevel),
            new XElement(nameof(item.Time), XmlText.Clean(item.Time))
        );
}
