using System.Numerics;
using System.Text;
using System.Xml;
using System.Xml.Linq;

namespace ContentBuilder;

/// <summary>Reads and writes XML sources so that every fault, the builder's or the client's, names its file and line.</summary>
static class Xml
{
    sealed record SourceName(string File);

    sealed record SourceLine(int Line);

    public static XElement Load(string file) => Parse(Files.ReadText(file), file);

    public static XElement Parse(string text, string file)
    {
        try
        {
            var root = XElement.Parse(text, LoadOptions.SetLineInfo);
            root.AddAnnotation(new SourceName(file));
            return root;
        }
        catch (XmlException e)
        {
            throw new SourceException($"{file}({e.LineNumber})", e.Message);
        }
    }

    public static float Number(this XElement e, string name, float fallback = 0) => e.Numbers(name, 1)?[0] ?? fallback;

    public static string Text(this XElement e, string name, string fallback) => e.Attribute(name)?.Value ?? fallback;

    public static string Required(this XElement e, string name) => e.Attribute(name)?.Value ?? throw e.Fault($"<{e.Name}> wants {name}");

    public static bool Flag(this XElement e, string name, bool fallback = false) =>
        e.Attribute(name)?.Value switch
        {
            null => fallback,
            "true" => true,
            "false" => false,
            var other => throw e.Fault($"{name}=\"{other}\" is neither true nor false"),
        };

    /// <summary>Reads an attribute of two numbers; a single number stands for both.</summary>
    public static Vector2 Pair(this XElement e, string name, Vector2 fallback = default) =>
        e.Numbers(name, 1, 2) is { } v ? new(v[0], v[^1]) : fallback;

    /// <summary>Reads an attribute of three numbers; a single number stands for all three.</summary>
    public static Vector3 Vector(this XElement e, string name, Vector3 fallback = default) =>
        e.Numbers(name, 1, 3) is { } v ? new(v[0], v[v.Length / 2], v[^1]) : fallback;

    /// <summary>
    /// Reads an attribute of numbers between commas or blanks; their count must be one of <paramref name="counts"/>, if any are given.
    /// Returns null without the attribute.
    /// </summary>
    public static float[]? Numbers(this XElement e, string name, params int[] counts)
    {
        if (e.Attribute(name)?.Value is not { } text)
            return null;
        string[] words = text.Split([',', ' '], StringSplitOptions.RemoveEmptyEntries);
        if (!words.All(word => float.TryParse(word, out _)))
            throw e.Fault($"{name}=\"{text}\" is no number");
        if (counts.Length > 0 && !counts.Contains(words.Length))
            throw e.Fault($"{name}=\"{text}\" wants {string.Join(" or ", counts)} numbers");
        return Array.ConvertAll(words, float.Parse);
    }

    /// <summary>Fails on any attribute but the named ones: a misspelt attribute would be ignored in silence.</summary>
    public static void Allow(this XElement e, params string[] names)
    {
        if (e.Attributes().FirstOrDefault(a => !names.Contains(a.Name.LocalName)) is { } unknown)
            throw e.Fault($"<{e.Name}> has no attribute {unknown.Name}");
    }

    public static SourceException Fault(this XElement e, string message) =>
        e.Fault(e.AncestorsAndSelf().Last().Annotation<SourceName>()?.File ?? "content", message);

    public static SourceException Fault(this XElement e, string file, string message) => new($"{file}({e.Line()})", message);

    /// <summary>
    /// Returns the element's line in the source; what the builder inserted stands on the line of the element that it is part of.
    /// </summary>
    public static int Line(this XElement e) =>
        e.Annotation<SourceLine>()?.Line ?? (e is IXmlLineInfo info && info.HasLineInfo() ? info.LineNumber : e.Parent?.Line() ?? 1);

    public static XElement OnLineOf(this XElement made, XElement source)
    {
        made.AddAnnotation(new SourceLine(source.Line()));
        return made;
    }

    /// <summary>
    /// Detaches and returns the child elements. Added elsewhere while still attached, they would be copied and lose their line numbers.
    /// </summary>
    public static XElement[] TakeElements(this XElement e)
    {
        var children = e.Elements().ToArray();
        e.RemoveNodes();
        return children;
    }

    /// <summary>Writes the tree without comments, each element on the line that it has in the source.</summary>
    public static byte[] Pack(XElement root)
    {
        var text = new StringBuilder();
        int line = 1;
        Write(root);
        return Encoding.UTF8.GetBytes(text.ToString());

        void Write(XElement e)
        {
            for (int wanted = e.Line(); line < wanted; line++)
                text.Append('\n');
            text.Append('<').Append(e.Name.LocalName);
            foreach (var attribute in e.Attributes())
                text.Append(' ').Append(attribute);
            text.Append(e.HasElements ? ">" : "/>");
            foreach (var child in e.Elements())
                Write(child);
            if (e.HasElements)
                text.Append($"</{e.Name.LocalName}>");
        }
    }
}
