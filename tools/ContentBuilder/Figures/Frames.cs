using System.Numerics;
using System.Xml.Linq;
using Engine;
using SkiaSharp;

namespace ContentBuilder;

/// <summary>
/// Sprites painted from a block model: one picture, or the frames of clips in several facings together with the asset that lists them
/// for a frame animation. All have the same size, and the figure's origin at their pivot.
/// </summary>
public sealed class Frames
{
    const string ClipAssetClass = nameof(F2AniInfoScriptable);

    sealed record Frame(string Name, Dictionary<string, Placement> Pose, float Yaw);

    readonly string name;
    readonly XElement source;
    readonly BlockModel model;
    readonly SKColor ink;
    readonly List<Frame> frames = [];
    readonly XElement clipNames = Field("aniNameList");
    readonly XElement clipRecords = Field("aniInfoList");

    public IEnumerable<SpriteSource> Sprites => frames.Select(Paint);

    public Frames(string file, FigureLibrary library)
    {
        name = Path.GetFileName(file).Split('.')[0];
        source = Xml.Load(file);
        source.Allow("of", "colors", "size", "pivot", "centred", "trim", "scale", "yaw", "pitch", "shadow", "plays", "from");
        model = library.Find(source, "of");
        ink = library.Palette["ink"];
        if (!source.HasElements)
            frames.Add(new(name, model.PoseFor(source, source.Number("from")), source.Number("yaw", 45)));
        foreach (var clip in source.Elements())
            ReadClip(clip);
    }

    /// <summary>
    /// Fills in the sprite lists of frame animations that name frames of their own bundle: a frame animation plays nothing without raw
    /// sprites, even with a clip asset.
    /// </summary>
    public static void FillAnimations(XElement tree, string folder, FigureLibrary library)
    {
        foreach (var animation in tree.Descendants("F2Animation").Where(e => !e.HasElements).ToList())
        {
            if (animation.Text("anisScrObj", "").Split(':') is not ["@", var asset])
                continue;
            string file = Path.Combine(folder, asset + ".frames.xml");
            if (File.Exists(file))
                animation.Add(new Frames(file, library).SpriteList("sprites", "v"));
        }
    }

    public void AddTo(BundleWriter bundle)
    {
        foreach (var sprite in Sprites)
            bundle.AddSprite(sprite);
        if (!clipNames.HasElements)
            return;
        var asset = new XElement(ClipAssetClass, clipNames, clipRecords, SpriteList("realSprList", "sprite"));
        bundle.Add(name, ClipAssetClass, name + ".frames.xml", asset);
    }

    XElement SpriteList(string field, string attribute)
    {
        var list = Field(field);
        list.Add(frames.Select(frame => new XElement("item", new XAttribute(attribute, "@:" + frame.Name))));
        return list;
    }

    /// <summary>Reads a clip element. With facings, one clip is made for each facing, numbered from 1.</summary>
    void ReadClip(XElement clip)
    {
        if (clip.Name != "clip")
            throw clip.Fault($"<{clip.Name}> is no clip");
        clip.Allow("name", "plays", "count", "from", "to", "rate", "yaw", "facings", "turns", "event", "eventAt");
        if (clip.Numbers("facings") is not { } facings)
            AddClip(clip, clip.Required("name"), clip.Number("yaw", source.Number("yaw", 45)));
        else
            foreach (var (index, yaw) in facings.Index())
                AddClip(clip, clip.Required("name") + (index + 1), yaw);
    }

    void AddClip(XElement clip, string clipName, float yaw)
    {
        int count = (int)clip.Number("count", 1);
        int eventAt = (int)clip.Number("eventAt");
        if (count < 1 || eventAt < 0 || eventAt >= count)
            throw clip.Fault("a clip has one frame at least, and its event on one of them, counted from 0");
        clipNames.Add(new XElement("item", new XAttribute("v", clipName)));
        var record = new XElement(
            "item",
            new XAttribute("start", frames.Count),
            new XAttribute("length", count - 1),
            new XAttribute("frame", (int)clip.Number("rate", 8))
        );
        if (clip.Attribute("event") is { } method)
            record.Add(new XAttribute("eventFrame", frames.Count + eventAt), new XAttribute("eventName", method.Value));
        clipRecords.Add(record);

        for (int i = 0; i < count; i++)
        {
            float part = float.Lerp(clip.Number("from"), clip.Number("to", 1), i / (float)count);
            var pose = model.PoseFor(clip, part);
            float figureYaw = clip.Attribute("turns") == null ? yaw : TurnJoint(pose, model.Rig.Named(clip, "turns"), yaw);
            frames.Add(new($"{name}_{clipName}_{i}", pose, figureYaw));
        }
    }

    /// <summary>
    /// Turns only one joint to the facing, like the crossbow on a tower. Returns the yaw that the rest of the figure keeps.
    /// </summary>
    float TurnJoint(Dictionary<string, Placement> pose, Joint joint, float facing)
    {
        float yaw = source.Number("yaw", 45);
        var now = joint.In(pose);
        pose[joint.Name] = now with { Rotation = Rotations.Euler(0, facing - yaw, 0) * now.Rotation };
        return yaw;
    }

    SpriteSource Paint(Frame frame)
    {
        var size = source.Pair("size", new(128)) * SpriteSource.Fineness;
        var pivot = source.Pair("pivot", new(0.5f, 0.25f));
        var origin = size * new Vector2(pivot.X, 1 - pivot.Y);
        float scale = source.Number("scale", 40) * SpriteSource.Fineness;
        var picture = SpriteSource.Blank(size.X, size.Y);
        BlockPainter.Shadow(picture, origin.X, origin.Y, source.Number("shadow") * scale, ink);
        BlockPainter.Paint(picture, model.Faces(frame.Pose), origin.X, origin.Y, scale, frame.Yaw, source.Number("pitch", 30), ink);
        return new(frame.Name, picture) { Pivot = source.Flag("centred", false) ? new(0.5f) : pivot, Trim = source.Flag("trim", true) };
    }

    static XElement Field(string name) => new("field", new XAttribute("name", name));
}
