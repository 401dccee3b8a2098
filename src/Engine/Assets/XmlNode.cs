using System.Xml;

namespace Engine;

/// <summary>A file that an asset is read from, for messages: "Bundle ui/login.vaskel, Login.xml(12): …".</summary>
internal readonly record struct SourceFile(string Name)
{
    public void Fault(int line, string text) => Log.Error(line > 0 ? $"{Name}({line}): {text}" : $"{Name}: {text}");
}

/// <summary>
/// An element of a content file, with its line. Elements before a fault in the file are kept. Any thread may parse a file.
/// </summary>
internal sealed class XmlNode(string name, int line)
{
    const int MaxDepth = 200;
    static readonly XmlReaderSettings settings = new()
    {
        DtdProcessing = DtdProcessing.Prohibit,
        XmlResolver = null,
        IgnoreComments = true,
        IgnoreWhitespace = true,
        IgnoreProcessingInstructions = true,
    };

    public string Name => name;
    public int Line => line;

    /// <summary>Whether reading ended at a fault, which was logged. Set on the root element only.</summary>
    public bool IsCut { get; private set; }
    public List<(string Name, string Value)> Attributes { get; } = [];
    public List<XmlNode> Children { get; } = [];

    public string? this[string attribute]
    {
        get
        {
            foreach (var (key, value) in Attributes)
                if (key == attribute)
                    return value;
            return null;
        }
    }

    /// <summary>Parses a file and returns its root element; null when not even the first element could be read.</summary>
    public static XmlNode? Read(SourceFile file, byte[] bytes)
    {
        var open = new Stack<XmlNode>();
        XmlNode? root = null;
        try
        {
            using var text = new StreamReader(new MemoryStream(bytes));
            using var xml = XmlReader.Create(text, settings);
            while (xml.Read())
            {
                if (xml.NodeType == XmlNodeType.EndElement)
                    open.Pop();
                if (xml.NodeType != XmlNodeType.Element)
                    continue;
                var node = new XmlNode(xml.Name, ((IXmlLineInfo)xml).LineNumber);
                if (open.Count == MaxDepth)
                    throw new XmlException($"more than {MaxDepth} elements inside each other");
                bool empty = xml.IsEmptyElement;
                while (xml.MoveToNextAttribute())
                    node.Attributes.Add((xml.Name, xml.Value));
                if (open.TryPeek(out var parent))
                    parent.Children.Add(node);
                else
                    root = node;
                if (!empty)
                    open.Push(node);
            }
        }
        catch (XmlException e)
        {
            file.Fault(e.LineNumber, "the rest cannot be read: " + e.Message);
            if (root is not null)
                root.IsCut = true;
        }
        return root;
    }
}
