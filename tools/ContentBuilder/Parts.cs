using System.Text.RegularExpressions;
using System.Xml.Linq;

namespace ContentBuilder;

/// <summary>
/// Turns a template as people write it into the one that the client reads: parts put in their places, palette colours spelled out,
/// <c>bind</c> lines gathered into the list that they stand for.
/// </summary>
public sealed partial class Parts(string folder, Palette palette)
{
    readonly Dictionary<string, string> sources = [];

    public XElement Expand(string file)
    {
        var root = XElement.Load(file, LoadOptions.SetLineInfo);
        try
        {
            Expand(root, file, 0);
        }
        catch (FormatException e)
        {
            throw new SourceException(file, e.Message);
        }
        return root;
    }

    void Expand(XElement e, string file, int depth)
    {
        if (depth > 20)
            throw new SourceException(file, "parts contain each other");
        foreach (var a in e.Attributes())
            if (a.Value.StartsWith("palette:"))
                a.Value = Hex(a.Value);
        foreach (var child in e.Elements().ToArray())
        {
            if (child.Name.LocalName != "use")
            {
                Expand(child, file, depth);
                continue;
            }
            var part = Instance(child, file);
            Expand(part, file, depth + 1);
            child.ReplaceWith(part);
        }
        var binds = e.Elements("bind").ToArray();
        if (binds.Length == 0)
            return;
        var list = new XElement(
            "field",
            new XAttribute("name", "bindObjs"),
            binds.Select(b => new XElement("item", b.Attributes(), b.Elements()))
        );
        foreach (var b in binds)
            b.Remove();
        e.AddFirst(list);
    }

    /// <summary>A copy of the part: placeholders filled, ids prefixed, the root under the name, place and id of the user.</summary>
    XElement Instance(XElement use, string file)
    {
        string name = use.Attribute("part")?.Value ?? throw use.Fault(file, "part is missing");
        if (!sources.TryGetValue(name, out string? text))
        {
            string source = Path.Combine(folder, name + ".part.xml");
            if (!File.Exists(source))
                throw use.Fault(file, $"no part \"{name}\"");
            sources[name] = text = File.ReadAllText(source);
        }
        var root = XElement.Parse(
            Placeholder()
                .Replace(
                    text,
                    m =>
                        System.Security.SecurityElement.Escape(use.Attribute(m.Groups[1].Value)?.Value)
                        ?? (m.Groups[2].Success ? m.Groups[2].Value : throw use.Fault(file, $"part \"{name}\" wants {m.Groups[1].Value}"))
                )
        );
        string? id = use.Attribute("id")?.Value;
        string rootId = root.Attribute("id")?.Value ?? "root";
        string prefix = id ?? "u" + ((System.Xml.IXmlLineInfo)use).LineNumber;
        string Renamed(string inner) => inner == rootId ? prefix : prefix + "_" + inner;
        foreach (var e in root.DescendantsAndSelf())
        foreach (var a in e.Attributes())
            if (a.Name == "id")
                a.Value = Renamed(a.Value);
            else if (Reference().Match(a.Value) is { Success: true } m && !IsColor(a.Value))
                a.Value = "#" + Renamed(m.Groups[1].Value) + m.Groups[2].Value;
        if (root.Attribute("id") == null)
            root.SetAttributeValue("id", prefix);
        foreach (string own in new[] { "name", "rect", "active", "pivot" })
            if (use.Attribute(own) is { } a)
                root.SetAttributeValue(own, a.Value);
        root.Add(use.Elements());
        return root;
    }

    static bool IsColor(string text) => text.Length is 7 or 9 && text[1..].All(char.IsAsciiHexDigit);

    string Hex(string text)
    {
        var c = palette.Parse(text);
        return $"#{c.Red:x2}{c.Green:x2}{c.Blue:x2}{c.Alpha:x2}";
    }

    [GeneratedRegex(@"\{(\w+)(?:\|([^}]*))?\}")]
    private static partial Regex Placeholder();

    [GeneratedRegex(@"^#(\w+)(\.\w+)?$")]
    private static partial Regex Reference();
}
