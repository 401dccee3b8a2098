using System.Collections.Concurrent;
using System.Xml.Linq;

namespace ContentBuilder;

/// <summary>Finds figures and moves by name, wherever they lie in the content, and reads each once. Safe on any thread.</summary>
public sealed class FigureLibrary(string content, Palette palette)
{
    const string FigureEnding = ".figure.xml";
    const string MovesEnding = ".moves.txt";

    readonly ConcurrentDictionary<string, BlockModel> models = [];
    readonly ConcurrentDictionary<string, Moves> moves = [];
    readonly Lazy<ILookup<string, string>> files = new(() =>
        Files.Below(content).Where(f => f.EndsWith(FigureEnding) || f.EndsWith(MovesEnding)).ToLookup(f => Path.GetFileName(f))
    );

    public Palette Palette => palette;

    /// <summary>All files that figures and moves are read from.</summary>
    public IEnumerable<string> Sources => files.Value.SelectMany(group => group);

    public IEnumerable<string> Names => files.Value.Where(g => g.Key.EndsWith(FigureEnding)).Select(g => g.Key[..^FigureEnding.Length]);

    public BlockModel Find(string name) =>
        Read(name, new Dictionary<string, string>()) ?? throw new SourceException(name + FigureEnding, "is missing");

    /// <summary>
    /// Returns the figure that an attribute names, in the colours that the element asks for: <c>colors="red=dusk gold=stone"</c>.
    /// </summary>
    public BlockModel Find(XElement user, string attribute, IReadOnlyDictionary<string, string>? swappedColors = null)
    {
        var swaps = new SortedDictionary<string, string>(swappedColors?.ToDictionary() ?? [], StringComparer.Ordinal);
        foreach (string swap in user.Text("colors", "").Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            if (swap.Split('=') is not [var from, var to])
                throw user.Fault($"\"{swap}\" is no pair of colours like red=dusk");
            palette.Parse(from, user);
            palette.Parse(to, user);
            swaps[from] = to;
        }
        string name = user.Required(attribute);
        return Read(name, swaps) ?? throw user.Fault($"there is no figure \"{name}\"");
    }

    public Moves? FindMoves(string name) => MovesFile(name) is { } file ? moves.GetOrAdd(name, _ => MovesReader.Read(file, this)) : null;

    internal string? MovesFile(string name) => FileNamed(name + MovesEnding);

    /// <summary>Reads the joints of a figure: those of the shared set that it names, then its own.</summary>
    internal Rig RigOf(XElement figure)
    {
        var rig = new Rig();
        if (figure.Attribute("parts")?.Value is { } shared)
        {
            string file = Path.Combine(content, "parts", shared + ".joints.xml");
            rig.Read(File.Exists(file) ? Xml.Load(file) : throw figure.Fault($"there are no joints \"{shared}\""));
        }
        rig.Read(figure);
        return rig;
    }

    BlockModel? Read(string name, IReadOnlyDictionary<string, string> swaps) =>
        FileNamed(name + FigureEnding) is { } file
            ? models.GetOrAdd(name + string.Concat(swaps), _ => new BlockModel(name, Xml.Load(file), this, swaps))
            : null;

    string? FileNamed(string name) =>
        files.Value[name].ToArray() switch
        {
            [] => null,
            [var only] => only,
            var several => throw new SourceException(name, "stands in several places: " + string.Join(", ", several)),
        };
}
