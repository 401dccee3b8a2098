/*
 * Reads a model from XML into flat faces, grouped by the joint they hang on. The constructor first
 * collects the joints, shared ones before the model's own, and then turns each box, cone or roof
 * element into faces, because a block must find its joint by name. Each block is added twice: once
 * in its colour, and once a little larger, in ink and inside out, as the shell that makes the
 * outline. Box, Cone and Roof give corners around the block's centre; NormalOf relies on their
 * clockwise order.
 */
using System.Numerics;
using System.Xml.Linq;
using SkiaSharp;

namespace ContentBuilder;

/// <summary>A flat face of a block, wound clockwise as seen from outside, in the space of its joint.</summary>
public readonly record struct BlockFace(Vector3[] Corners, Vector3 Normal, SKColor Color, bool Hull);

/// <summary>A named point that blocks hang on.</summary>
public sealed record Joint(string Name, string? Parent, Vector3 At)
{
    public List<BlockFace> Faces { get; } = [];
}

/// <summary>
/// Everything solid in the sample world: tapered boxes, cones and hipped roofs on named joints. From one source come the 3D model,
/// map sprites and portraits. x is right, y up, z forward.
/// </summary>
public sealed class BlockModel
{
    /// <summary>Width of the ink line, in units of the model.</summary>
    readonly float rim;

    readonly string file;
    readonly Palette palette;
    public string Name { get; }
    public XElement Source { get; }

    /// <summary>Parents before children.</summary>
    public List<Joint> Joints { get; } = [];

    public BlockModel(string file, Palette palette, string partsFolder)
    {
        (this.file, this.palette) = (file, palette);
        Name = Path.GetFileName(file).Split('.')[0];
        Source = XElement.Load(file, LoadOptions.SetLineInfo);
        rim = Source.Number("rim", 0.02f);
        // Shared joints come first, so the first of them is the default joint of blocks and the
        // default parent of joints that name none.
        if (Source.Attribute("parts")?.Value is { } parts)
            ReadJoints(XElement.Load(Path.Combine(partsFolder, parts + ".joints.xml"), LoadOptions.SetLineInfo));
        // Added before the model's own joints, which therefore hang on it unless they say
        // otherwise. It also makes Joints[0] exist for ReadBlock.
        if (Joints.Count == 0)
            Joints.Add(new Joint("bottom", null, Vector3.Zero));
        ReadJoints(Source);
        foreach (var e in Source.Elements())
            ReadBlock(e);
    }

    void ReadJoints(XElement list)
    {
        // The order of the source is kept and not checked, so a joint must be listed after its
        // parent. The very first joint may have no parent at all.
        foreach (var e in list.Elements("joint"))
            Joints.Add(
                new Joint(
                    e.Attribute("name")!.Value,
                    e.Attribute("in")?.Value ?? (Joints.Count > 0 ? Joints[0].Name : null),
                    e.Vector("at")
                )
            );
    }

    void ReadBlock(XElement e)
    {
        string kind = e.Name.LocalName;
        // Other elements, such as the joints themselves, are passed over.
        if (kind is not ("box" or "cone" or "roof"))
            return;
        string jointName = e.Attribute("joint")?.Value ?? Joints[0].Name;
        var joint = Joints.Find(j => j.Name == jointName) ?? throw e.Fault(file, $"no joint \"{jointName}\"");
        var color = palette.Parse(e.Attribute("color")?.Value ?? "stone");
        Vector3 at = e.Vector("at"),
            size = e.Vector("size", Vector3.One);
        float taper = e.Number("taper", kind == "cone" ? 0 : 1);
        // Adds the faces of one shape, with every side of its size moved out by grow: size 1 with
        // rim 0.02 becomes 1.04, still centred on the same point.
        void Add(float grow, bool hull, SKColor c)
        {
            var s = size + new Vector3(grow * 2);
            foreach (
                var face in kind == "roof" ? Roof(s)
                : kind == "cone" ? Cone(s, taper, (int)e.Number("sides", 8))
                : Box(s, taper)
            )
            {
                var corners = face.Select(v => at + v).ToArray();
                // Turned round, the shell's near faces look away from the viewer and are culled.
                // Its far faces stay behind the block and show only where they stick out past its
                // edge, as a line.
                if (hull)
                    Array.Reverse(corners);
                // Corners 0 and 2 lie at the same height only on the flat underside, which gets no
                // tiles.
                if (kind == "roof" && !hull && corners[0].Y != corners[2].Y)
                    AddTiles(joint, corners, c);
                else
                    joint.Faces.Add(new BlockFace(corners, NormalOf(corners), c, hull));
            }
        }
        Add(0, false, color);
        Add(rim, true, palette["ink"]);
    }

    /// <summary>A slope in stripes, like rows of tiles from eave to ridge.</summary>
    void AddTiles(Joint joint, Vector3[] c, SKColor color)
    {
        // An odd number, so that both outer stripes have the plain colour.
        const int columns = 9;
        var normal = NormalOf(c);
        for (int i = 0; i < columns; i++)
        {
            float a = i / (float)columns,
                b = (i + 1) / (float)columns;
            // Corners 0 and 3 are the lower edge, 1 and 2 the upper. Each stripe takes the same
            // share of both, so the stripes of neighbouring bands meet.
            Vector3[] strip =
            [
                Vector3.Lerp(c[0], c[3], a),
                Vector3.Lerp(c[1], c[2], a),
                Vector3.Lerp(c[1], c[2], b),
                Vector3.Lerp(c[0], c[3], b),
            ];
            joint.Faces.Add(new BlockFace(strip, normal, i % 2 == 0 ? color : Palette.Mix(color, palette["ink"], 0.13f), false));
        }
    }

    /// <summary>Left-handed space, clockwise corners: the normal looks outside.</summary>
    static Vector3 NormalOf(Vector3[] c)
    {
        var n = Vector3.Cross(c[1] - c[0], c[2] - c[0]);
        // Where a side runs to a point, corners 1 and 2 coincide and the first triangle is empty,
        // as at the top of a roof; the other half of the face then gives the normal. A face shrunk
        // to a point gets straight up.
        if (n.LengthSquared() < 1e-12f && c.Length > 3)
            n = Vector3.Cross(c[2] - c[0], c[3] - c[0]);
        return n.LengthSquared() > 0 ? Vector3.Normalize(n) : Vector3.UnitY;
    }

    static IEnumerable<Vector3[]> Box(Vector3 s, float taper)
    {
        // Takes signs, not lengths. Size 2 with taper 0.5 reaches from -1 to 1 at the bottom and
        // from -0.5 to 0.5 at the top.
        Vector3 V(int x, int y, int z) => new(x * s.X / 2 * (y > 0 ? taper : 1), y * s.Y / 2, z * s.Z / 2 * (y > 0 ? taper : 1));
        yield return [V(-1, -1, -1), V(-1, 1, -1), V(1, 1, -1), V(1, -1, -1)];
        yield return [V(1, -1, 1), V(1, 1, 1), V(-1, 1, 1), V(-1, -1, 1)];
        yield return [V(-1, -1, 1), V(-1, 1, 1), V(-1, 1, -1), V(-1, -1, -1)];
        yield return [V(1, -1, -1), V(1, 1, -1), V(1, 1, 1), V(1, -1, 1)];
        yield return [V(-1, 1, -1), V(-1, 1, 1), V(1, 1, 1), V(1, 1, -1)];
        yield return [V(-1, -1, 1), V(-1, -1, -1), V(1, -1, -1), V(1, -1, 1)];
    }

    static IEnumerable<Vector3[]> Cone(Vector3 s, float taper, int sides)
    {
        Vector3 V(int i, bool top)
        {
            // The half step turns a flat side, not an edge, towards +x: with 8 sides the corners
            // next to that axis lie at -22.5 and 22.5 degrees.
            float a = MathF.Tau * (i + 0.5f) / sides,
                k = top ? taper : 1;
            return new(MathF.Cos(a) * s.X / 2 * k, top ? s.Y / 2 : -s.Y / 2, MathF.Sin(a) * s.Z / 2 * k);
        }
        // With taper 0 the top ring is a single point, so the sides are triangles and there is no
        // lid.
        for (int i = 0; i < sides; i++)
            yield return taper > 0
                ? [V(i, true), V(i + 1, true), V(i + 1, false), V(i, false)]
                : [V(i, true), V(i + 1, false), V(i, false)];
        yield return Enumerable.Range(0, sides).Select(i => V(i, false)).ToArray();
        // Counted backwards, so that the lid winds the other way from the bottom and looks up.
        if (taper > 0)
            yield return Enumerable.Range(0, sides).Select(i => V(sides - i, true)).ToArray();
    }

    /// <summary>Four slopes that hollow towards lifted eaves; the ridge runs along x.</summary>
    static IEnumerable<Vector3[]> Roof(Vector3 s)
    {
        const int steps = 4;
        // Half the length of the ridge: size 6 by 4 gives 1. A roof no longer than it is deep
        // gives 0 and ends in a point.
        float ridge = MathF.Max(0, s.X - s.Z) / 2;
        Vector3 V(int x, int z, int step)
        {
            float t = step / (float)steps,
                spread = 1 - t;
            // The power makes the slope shallow at the eaves and steep at the ridge: steps 1 to 4
            // reach about 0.11, 0.33, 0.63 and 1 of the height. Step 0 would be 0 and is raised to
            // 0.07.
            float lift = MathF.Pow(t, 1.6f) * s.Y + (step == 0 ? s.Y * 0.07f : 0);
            return new(x * (ridge + (s.X / 2 - ridge) * spread), lift - s.Y / 2, z * s.Z / 2 * spread);
        }
        for (int i = 0; i < steps; i++)
        {
            yield return [V(-1, -1, i), V(-1, -1, i + 1), V(1, -1, i + 1), V(1, -1, i)];
            yield return [V(1, 1, i), V(1, 1, i + 1), V(-1, 1, i + 1), V(-1, 1, i)];
            yield return [V(-1, 1, i), V(-1, 1, i + 1), V(-1, -1, i + 1), V(-1, -1, i)];
            yield return [V(1, -1, i), V(1, -1, i + 1), V(1, 1, i + 1), V(1, 1, i)];
        }
        yield return [V(-1, 1, 0), V(-1, -1, 0), V(1, -1, 0), V(1, 1, 0)];
    }
}
