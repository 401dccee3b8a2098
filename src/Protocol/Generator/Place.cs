/*
 * Turns an offset in a .proto text into a Roslyn location for build errors, or into a short
 * "file(line)" text.
 */
using System.IO;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.Text;

namespace Protocol.Generator;

/// <summary>A position in a .proto file.</summary>
internal readonly struct Place(string path, SourceText text, int position)
{
    public int Position => position;

    public Location Location
    {
        get
        {
            var span = new TextSpan(position, 0);
            return Location.Create(path, span, text.Lines.GetLinePositionSpan(span));
        }
    }

    /// <summary>
    /// IndexOf counts lines from 0, so 1 is added.
    /// </summary>
    public override string ToString() => $"{Path.GetFileName(path)}({text.Lines.IndexOf(position) + 1})";
}
