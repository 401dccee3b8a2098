using System.Text.RegularExpressions;
using System.Xml.Linq;

namespace ContentBuilder;

/// <summary>
/// Turns a template as people write it into the one that the client reads: parts put in their places, palette colours spelled out,
/// <c>bind</c> lines gathered into the list that they stand for.
/// </summary>
public sealed partial class Parts(string folder, Palette palette)
{
    public XElement Expand(string file)
    {
        var root = Xml.Load(file);
        Expand(root, file);
        return root;
    }

    /// <summary>Changes the ids that the attributes at and below an element refer to.</summary>
    public static void RenameReferences(XElement root, Func<string, string> renamed)
    {
        foreach (var a in root.DescendantsAndSelf().Attributes())
            if (Reference().Match(a.Value) is { Success: true } m && !IsColor(a.Value))
                a.Value = "#" + renamed(m.Groups[1].Value) + m.Groups[2].Value;
    }

    public void Expand(XElement e, string file, int depth = 0)
    {
        if (depth > 20)
            throw new SourceException(file, "parts contain each other");
        foreach (var a in e.Attributes())
            if (a.Value.StartsWith("palette:"))
                a.Value = Hex(palette.Parse(a.Value, e));
        foreach (var child in e.Elements().ToArray())
        {
            if (child.Name.LocalName != "use")
            {
                Expand(child, file, depth);
                continue;
            }
            var part = Instance(child, file);
            child.ReplaceWith(part);
            Expand(part, file, depth + 1);
        }
        var binds = e.Elements("bind").ToArray();
        if (binds.Length == 0)
            return;
        var list = new XElement(
            "field",
            new XAttribute("name", "bindObjs"),
            binds.Select(b => new XElement("item", b.Attributes(), b.TakeElements()).OnLineOf(b))
        );
        foreach (var b in binds)
            b.Remove();
        e.AddFirst(list);
    }

    /// <summary>
    /// Returns a copy of the part: placeholders filled, ids prefixed, and the root with the name, position and id of the "use" element.
    /// </summary>
    XElement Instance(XElement use, string file)
    {
        string name = use.Attribute("part")?.Value ?? throw use.Fault(file, "part is missing");
        string source = Path.Combine(folder, name + ".part.xml");
        if (!File.Exists(source))
            throw use.Fault(file, $"no part \"{name}\"");
        string text = Files.ReadText(source);
        var filled = Xml.Parse(
            Placeholder()
                .Replace(
                    text,
                    m =>
                        System.Security.SecurityElement.Escape(use.Attribute(m.Groups[1].Value)?.Value)
                        ?? (m.Groups[2].Success ? m.Groups[2].Value : throw use.Fault(file, $"part \"{name}\" wants {m.Groups[1].Value}"))
                ),
            source
        );
        // errors anywhere in the copy are reported at the line of the "use" element, not at lines of the part's own file
        var root = new XElement(filled).OnLineOf(use);
        string? id = use.Attribute("id")?.Value;
        string rootId = root.Attribute("id")?.Value ?? "root";
        string prefix = id ?? "u" + string.Join('_', use.AncestorsAndSelf().Select(e => e.ElementsBeforeSelf().Count()));
        string Renamed(string inner) => inner == rootId ? prefix : prefix + "_" + inner;
        foreach (var a in root.DescendantsAndSelf().Attributes("id"))
            a.Value = Renamed(a.Value);
        RenameReferences(root, Renamed);
        if (root.Attribute("id") == null)
            root.SetAttributeValue("id", prefix);
        foreach (string own in new[] { "name", "rect", "active", "pivot", "pos", "rot" })
            if (use.Attribute(own) is { } a)
                root.SetAttributeValue(own, a.Value);
        root.Add(use.TakeElements());
        return root;
    }

    static bool IsColor(string text) => text.Length is 7 or 9 && text[1..].All(char.IsAsciiHexDigit);

    static string Hex(SkiaSharp.SKColor c) => $"#{c.Red:x2}{c.Green:x2}{c.Blue:x2}{c.Alpha:x2}";

    [GeneratedRegex(@"\{(\w+)(?:\|([^}]*))?\}")]
    private static partial Regex Placeholder();

    [GeneratedRegex(@"^#(\w+)(\.\w+)?$")]
    private static partial Regex Reference();
}
