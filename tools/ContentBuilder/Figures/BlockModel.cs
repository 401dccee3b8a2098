using System.Numerics;
using System.Xml.Linq;

namespace ContentBuilder;

/// <summary>
/// Everything solid in the sample world: blocks on named joints. From one source come the 3D model, map sprites and portraits. x is right,
/// y up, z forward. A model does not change once it is read, so threads may share it.
/// </summary>
public sealed class BlockModel
{
    /// <summary>Another figure on one of the joints, such as a weapon in the hand.</summary>
    public sealed record HeldFigure(BlockModel Model, Joint Joint, string? Clip);

    readonly Lazy<Moves?> moves;

    public string Name { get; }
    public XElement Source { get; }
    public Rig Rig { get; }

    /// <summary>The figures that the model holds in pictures. In the game the client hands out the weapons.</summary>
    public IReadOnlyList<HeldFigure> Held { get; }

    /// <summary>The model's clips; null unless they are written as moves.</summary>
    public Moves? Moves => moves.Value;

    public IEnumerable<XElement> Components => Source.Elements().Where(IsComponent);

    internal BlockModel(string name, XElement source, FigureLibrary library, IReadOnlyDictionary<string, string> swappedColors)
    {
        source.Allow("parts", "rim", "animator", "moves");
        Name = name;
        Source = source;
        Rig = library.RigOf(source);
        var blocks = new BlockReader(Rig, library.Palette, source.Number("rim", 0.02f), swappedColors);
        foreach (var e in source.Elements().Where(e => !IsComponent(e) && e.Name != "joint" && e.Name != "holds"))
            blocks.Read(e);
        Held =
        [
            .. source
                .Elements("holds")
                .Select(e => new HeldFigure(library.Find(e, "figure", swappedColors), Rig.Named(e, "joint"), e.Attribute("clip")?.Value)),
        ];
        string? movesName = source.Attribute("moves")?.Value ?? source.Attribute("animator")?.Value.Split(':')[^1];
        moves = new(() => movesName == null ? null : library.FindMoves(movesName));
    }

    /// <summary>
    /// Returns the placements of the joints at a moment of a clip. Without a name the first clip is taken, or the rest pose of a figure
    /// that has no clips.
    /// </summary>
    public Dictionary<string, Placement> Pose(string? clip = null, float part = 0)
    {
        if (Moves?.Clips.FirstOrDefault(c => clip == null || c.Name == clip) is { } found)
            return Moves.Fit(found.Pose(part), Rig);
        return clip == null ? [] : throw Source.Fault($"{Name} has no clip \"{clip}\"");
    }

    /// <summary>Returns the pose in the clip that an element <c>plays</c>; a wrong name is reported at that element.</summary>
    public Dictionary<string, Placement> PoseFor(XElement e, float part)
    {
        string? clip = e.Attribute("plays")?.Value;
        if (clip != null && Moves?.Clips.Any(c => c.Name == clip) != true)
            throw e.Fault($"{Name} has no clip \"{clip}\"");
        return Pose(clip, part);
    }

    /// <summary>Returns all faces in the space of the figure, with those of the figures that it holds.</summary>
    public List<BlockFace> Faces(IReadOnlyDictionary<string, Placement> pose)
    {
        var faces = new List<BlockFace>();
        void Add(IEnumerable<BlockFace> own, Matrix4x4 place) => faces.AddRange(own.Select(face => face.Moved(place)));
        foreach (var joint in Rig.Joints)
            Add(joint.Faces, joint.ToFigure(pose));
        foreach (var held in Held)
            Add(held.Model.Faces(held.Model.Pose(held.Clip)), held.Joint.ToFigure(pose));
        return faces;
    }

    static bool IsComponent(XElement e) => char.IsUpper(e.Name.LocalName[0]);
}
