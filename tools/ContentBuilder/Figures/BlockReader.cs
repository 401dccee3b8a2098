using System.Numerics;
using System.Xml.Linq;
using Engine;

namespace ContentBuilder;

/// <summary>Turns the block elements of a figure into faces on its joints, each block with its hull of ink.</summary>
sealed class BlockReader(Rig rig, Palette palette, float figureRim, IReadOnlyDictionary<string, string> swappedColors)
{
    static readonly string[] common = ["joint", "at", "rot", "color", "rim", "mirror", "around"];
    static readonly Dictionary<string, string[]> attributes = new()
    {
        ["box"] = ["size", "taper", "bevel", "from", "to"],
        ["cone"] = ["size", "taper", "sides", "from", "to"],
        ["ball"] = ["size", "sides"],
        ["dome"] = ["size", "sides"],
        ["roof"] = ["size"],
        ["plate"] = ["points", "thick"],
        ["patch"] = ["size", "taper"],
    };

    public void Read(XElement e)
    {
        string kind = e.Name.LocalName;
        if (!attributes.TryGetValue(kind, out string[]? own))
            throw e.Fault($"<{kind}> is no block");
        e.Allow([.. common, .. own]);
        string colorName = e.Text("color", "stone");
        var color = palette.Parse(swappedColors.GetValueOrDefault(colorName, colorName), e);
        var faces = Faces(e, 0).Select(corners => BlockFace.Of(corners, color, false));
        if (kind == "roof")
            faces = faces.SelectMany(Tiles);

        // the hull is the block again, grown and turned inside out: only its far side is drawn, which shows as a line around
        float rim = e.Number("rim", kind == "patch" ? 0 : figureRim);
        if (rim > 0)
            faces = faces.Concat(Faces(e, rim).Select(corners => BlockFace.Of([.. Reversed(corners)], palette["ink"], true)));

        var place = Place(e);
        var placed = faces.Select(face => face.Moved(place)).ToList();
        var joint = rig.Named(e, "joint");
        int copies = (int)e.Number("around", 1);
        for (int i = 0; i < copies; i++)
        {
            var turn = Matrix4x4.CreateRotationY(MathF.Tau * i / copies);
            joint.Faces.AddRange(placed.Select(face => face.Moved(turn)));
            if (e.Flag("mirror"))
                Opposite(joint).Faces.AddRange(placed.Select(face => Mirrored(face).Moved(turn)));
        }
    }

    static IEnumerable<Vector3[]> Faces(XElement e, float grow)
    {
        var size = Size(e) + new Vector3(grow * 2);
        int sides = (int)e.Number("sides", 8);
        if (sides < 3)
            throw e.Fault("a block has three sides at least");
        return e.Name.LocalName switch
        {
            "box" => Shapes.Box(size, GrownTaper(e, 1, grow), e.Number("bevel")),
            "cone" => Shapes.Cone(size, GrownTaper(e, 0, grow), sides),
            "ball" => Shapes.Ball(size, sides, half: false),
            "dome" => Shapes.Ball(size, sides, half: true),
            "roof" => Shapes.Roof(size),
            "plate" => Shapes.Plate(Outline(e), e.Number("thick", 0.04f), grow),
            _ => [Patch(size, e.Number("taper", 1))],
        };
    }

    /// <summary>One face that looks along z: an eye, a stud, a stripe.</summary>
    static Vector3[] Patch(Vector3 size, float taper)
    {
        var half = size / 2;
        return [new(half.X, -half.Y, 0), new(half.X * taper, half.Y, 0), new(-half.X * taper, half.Y, 0), new(-half.X, -half.Y, 0)];
    }

    /// <summary>
    /// Returns a block's size. A rod (a block with "from" and "to") gives only width and depth; a patch, only width and height.
    /// </summary>
    static Vector3 Size(XElement e)
    {
        if (e.Name == "patch")
            return new(e.Pair("size", Vector2.One), 0);
        if (e.Attribute("to") == null)
            return e.Vector("size", Vector3.One);
        var across = e.Pair("size", Vector2.One);
        return new(across.X, Vector3.Distance(e.Vector("from"), e.Vector("to")), across.Y);
    }

    /// <summary>Returns the taper of a block's hull, so that the outline is as thick at the top as at the bottom.</summary>
    static Vector2 GrownTaper(XElement e, float fallback, float grow)
    {
        var size = Size(e);
        var bottom = new Vector2(size.X, size.Z);
        var taper = e.Pair("taper", new(fallback));
        var topGrowth = new Vector2(taper.X > 0 ? 2 : 1, taper.Y > 0 ? 2 : 1) * grow;
        return (bottom * taper + topGrowth) / (bottom + new Vector2(2 * grow));
    }

    static Vector2[] Outline(XElement e) =>
        e.Numbers("points") is { Length: >= 6 } numbers && numbers.Length % 2 == 0
            ? [.. numbers.Chunk(2).Select(pair => new Vector2(pair))]
            : throw e.Fault("a plate wants three or more points z,y");

    static Matrix4x4 Place(XElement e)
    {
        var turn = Matrix4x4.CreateFromQuaternion(Rotations.Euler(e.Vector("rot")));
        if (e.Attribute("to") == null)
            return turn * Matrix4x4.CreateTranslation(e.Vector("at"));
        var from = e.Vector("from");
        var along = e.Vector("to") - from;
        var lean =
            Matrix4x4.CreateRotationZ(-MathF.Asin(along.X / along.Length())) * Matrix4x4.CreateRotationX(MathF.Atan2(along.Z, along.Y));
        return turn * lean * Matrix4x4.CreateTranslation(from + along / 2);
    }

    /// <summary>
    /// Cuts a roof's slope into stripes, like rows of tiles from eave to ridge. The two outermost stripes are dark and stand in for the ink
    /// outline, which a concave slope hides.
    /// </summary>
    IEnumerable<BlockFace> Tiles(BlockFace slope)
    {
        const int columns = 9;
        var c = slope.Corners;
        if (c[0].Y == c[2].Y)
            return [slope];
        Vector3 Across(Vector3 from, Vector3 to, int edge)
        {
            float hip = figureRim / MathF.Max(Vector3.Distance(from, to), 2 * figureRim + 0.001f);
            return Vector3.Lerp(
                from,
                to,
                edge < 0 ? 0
                    : edge > columns ? 1
                    : float.Lerp(hip, 1 - hip, edge / (float)columns)
            );
        }
        float Darkness(int stripe) => stripe is -1 or columns ? 0.75f : stripe % 2 * 0.13f;
        return Enumerable
            .Range(-1, columns + 2)
            .Select(i =>
                slope with
                {
                    Corners = [Across(c[0], c[3], i), Across(c[1], c[2], i), Across(c[1], c[2], i + 1), Across(c[0], c[3], i + 1)],
                    Color = Palette.Mix(slope.Color, palette["ink"], Darkness(i)),
                }
            );
    }

    /// <summary>
    /// Returns the left joint for a right one, known by the last letter of its alias; any other joint is its own opposite.
    /// </summary>
    Joint Opposite(Joint joint) => (joint.Alias is [.. var stem, 'R'] ? rig.Find(stem + "L") : null) ?? joint;

    static BlockFace Mirrored(BlockFace face)
    {
        var flipped = face.Moved(Matrix4x4.CreateScale(-1, 1, 1));
        return flipped with { Corners = [.. Reversed(flipped.Corners)] };
    }

    /// <summary>Reverses the winding but keeps the first corner, from which faces are cut into triangles.</summary>
    static IEnumerable<Vector3> Reversed(Vector3[] corners) => corners.Skip(1).Reverse().Prepend(corners[0]);
}
