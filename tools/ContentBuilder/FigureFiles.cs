/*
 * Turns a block model into an XML template and a binary mesh for each joint that has faces. Make
 * walks the joints once, nests their objects and has Mesh write the faces; the name it gives a
 * mesh ties the returned bytes to the MeshFilter that refers to them, so callers must store the
 * meshes under those names.
 */
using System.Numerics;
using System.Xml.Linq;

namespace ContentBuilder;

/// <summary>A block model as the client reads it: a tree of joints, each with a rigid mesh of its own.</summary>
public static class FigureFiles
{
    /// <summary>The template, and the mesh of each joint that has blocks.</summary>
    public static (XElement Template, List<(string Name, byte[] Bytes)> Meshes) Make(BlockModel model)
    {
        var meshes = new List<(string, byte[])>();
        var objects = new Dictionary<string, XElement>();
        XElement? root = null;
        foreach (var joint in model.Joints)
        {
            var o = new XElement(
                "object",
                new XAttribute("name", root == null ? model.Name : joint.Name),
                new XAttribute("pos", FormattableString.Invariant($"{joint.At.X},{joint.At.Y},{joint.At.Z}"))
            );
            objects[joint.Name] = o;
            if (joint.Faces.Count > 0)
            {
                // Only joints with faces are counted, so the numbers have no gaps.
                string mesh = "mesh" + meshes.Count;
                meshes.Add((mesh, Mesh(joint.Faces)));
                o.Add(new XElement("MeshFilter", new XAttribute("mesh", "@:" + mesh)));
            }
            // The first joint becomes the root. A parent must come before its children in the
            // list, or this lookup throws; a later joint without a parent hangs on the root.
            if (root == null)
                root = o;
            else
                objects[joint.Parent ?? model.Joints[0].Name].Add(o);
        }
        // one renderer draws the parts of all joints
        if (meshes.Count > 0)
            root!.Add(new XElement("SkinnedMeshRenderer", new XAttribute("sharedMaterial", "@:blocks")));
        if (model.Source.Attribute("animator") is { } animator)
            root!.AddFirst(new XElement("Animator", new XAttribute("controller", animator.Value)));
        // Add copies an element that already has a parent, so the shared model's source stays
        // unchanged.
        foreach (var e in model.Source.Elements())
            if (char.IsUpper(e.Name.LocalName[0]))
                root!.Add(e);
        return (new XElement("template", root), meshes);
    }

    /// <summary>
    /// Layout: tag, corner count, index count, then 36 bytes per corner and 4 per index. A single
    /// quad takes 12 + 4 * 36 + 6 * 4 = 180 bytes.
    /// </summary>
    static byte[] Mesh(List<BlockFace> faces)
    {
        var stream = new MemoryStream();
        using var w = new BinaryWriter(stream);
        w.Write("MESH"u8);
        w.Write(faces.Sum(f => f.Corners.Length));
        w.Write(faces.Sum(f => (f.Corners.Length - 2) * 3));
        void Put(Vector3 v)
        {
            w.Write(v.X);
            w.Write(v.Y);
            w.Write(v.Z);
        }
        foreach (var f in faces)
        foreach (var c in f.Corners)
        {
            Put(c);
            Put(f.Normal);
            w.Write(0f);
            w.Write(0f);
            w.Write(f.Color.Red);
            w.Write(f.Color.Green);
            w.Write(f.Color.Blue);
            w.Write(f.Color.Alpha);
        }
        int first = 0;
        foreach (var f in faces)
        {
            // Cuts the face into a fan around its first corner: a quad that starts at 4 gives
            // 4,5,6 and 4,6,7, which keeps the winding.
            for (int i = 2; i < f.Corners.Length; i++)
            {
                w.Write(first);
                w.Write(first + i - 1);
                w.Write(first + i);
            }
            first += f.Corners.Length;
        }
        w.Flush();
        return stream.ToArray();
    }
}
