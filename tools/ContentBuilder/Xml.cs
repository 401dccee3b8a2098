using System.Numerics;
using System.Xml;
using System.Xml.Linq;

namespace ContentBuilder;

/// <summary>Attributes of source files, and faults that name their line.</summary>
static class Xml
{
    public static float Number(this XElement e, string name, float fallback = 0) =>
        e.Attribute(name) is { } a ? float.Parse(a.Value) : fallback;

    public static string Text(this XElement e, string name, string fallback) => e.Attribute(name)?.Value ?? fallback;

    /// <summary>One number stands for all three.</summary>
    public static Vector3 Vector(this XElement e, string name, Vector3 fallback = default)
    {
        if (e.Attribute(name) is not { } a)
            return fallback;
        float[] v = a.Value.Split(',').Select(float.Parse).ToArray();
        return v.Length == 1 ? new(v[0]) : new(v[0], v[1], v[2]);
    }

    public static SourceException Fault(this XElement e, string file, string message) =>
        new($"{file}({((IXmlLineInfo)e).LineNumber})", message);
}
