/*
 * Builds, stores and loads models made of flat faces that each follow one joint. Callers fill
 * Joints and call AddFace, and ToBytes writes the result as a binary file. On loading, IsOne
 * recognises the file by its first bytes, Read rebuilds the model and checks its counts and
 * indices, and ToTemplate turns it into a tree of objects with one mesh. Vertices name joints, and
 * joints name parents, by place in their lists, so the order of those lists must not change once
 * something refers to them.
 */
using System.Text;

namespace Engine;

/// <summary>A named point that parts hang on, placed relative to its parent; -1 is the model itself. Parents come first.</summary>
public readonly record struct ModelJoint(string Name, int Parent, Vector3 Position);

/// <summary>A model of rigid, coloured parts on named joints: jointed puppets and buildings. Tools build and write it.</summary>
public sealed class JointedModel
{
    /// <summary>
    /// Read refuses files beyond these limits. The triangle list may hold six corners for each
    /// allowed vertex, 6,291,456 in all.
    /// </summary>
    const int MaxJoints = 1024, MaxVertices = 1 << 20;
    static ReadOnlySpan<byte> Mark => "JMODEL1\n"u8;

    readonly record struct Vertex(int Joint, Vector3 Position, Vector3 Normal, uint Color);

    readonly List<Vertex> vertices = [];
    readonly List<int> triangles = [];

    public List<ModelJoint> Joints { get; } = [];

    /// <summary>A flat face of three or more corners in the joint's space, clockwise as seen from outside.</summary>
    public void AddFace(int joint, ReadOnlySpan<Vector3> corners, Color color)
    {
        int first = vertices.Count;
        var normal = Vector3.Zero;
        // Each cross product is as long as twice its triangle's area, so slivers hardly count and
        // the sum still works when the first three corners lie on one line. A face without area
        // gets the up vector, since normalizing zero would give NaN.
        for (int i = 2; i < corners.Length; i++) normal += Vector3.Cross(corners[i - 1] - corners[0], corners[i] - corners[0]);
        normal = normal.LengthSquared() > 0 ? Vector3.Normalize(normal) : Vector3.UnitY;
        foreach (var corner in corners) vertices.Add(new(joint, corner, normal, DrawVertex.Pack(color)));
        // Cuts the face into a fan around its first corner: four corners with first = 10 give 10,
        // 11, 12 and 10, 12, 13. This suits convex faces.
        for (int i = 2; i < corners.Length; i++) triangles.AddRange([first, first + i - 1, first + i]);
    }

    /// <summary>
    /// Read takes the fields in exactly this order and with these widths, so change both together.
    /// </summary>
    public byte[] ToBytes()
    {
        var stream = new MemoryStream();
        var w = new BinaryWriter(stream, Encoding.UTF8);
        w.Write(Mark);
        w.Write(Joints.Count);
        foreach (var j in Joints)
        {
            w.Write(j.Name);
            w.Write(j.Parent);
            Write(w, j.Position);
        }
        w.Write(vertices.Count);
        foreach (var v in vertices)
        {
            w.Write(v.Joint);
            Write(w, v.Position);
            Write(w, v.Normal);
            w.Write(v.Color);
        }
        w.Write(triangles.Count);
        foreach (int t in triangles) w.Write(t);
        return stream.ToArray();
    }

    internal static bool IsOne(ReadOnlySpan<byte> file) => file.StartsWith(Mark);

    internal static JointedModel Read(ReadOnlySpan<byte> file)
    {
        var model = new JointedModel();
        var r = new BinaryReader(new MemoryStream(file.ToArray()), Encoding.UTF8);
        // Skips the mark without comparing it; IsOne is the test for that.
        r.ReadBytes(Mark.Length);
        for (int i = 0, n = Count(r, MaxJoints, "joints"); i < n; i++)
        {
            var joint = new ModelJoint(r.ReadString(), r.ReadInt32(), ReadVector(r));
            // ToTemplate looks the parent up among the objects it has already made, so a parent
            // must have a smaller index. Any negative parent passes and means the model itself.
            if (joint.Parent >= i) throw new InvalidDataException($"joint '{joint.Name}' stands before its parent");
            model.Joints.Add(joint);
        }
        for (int i = 0, n = Count(r, MaxVertices, "vertices"); i < n; i++)
            model.vertices.Add(new(Index(r, model.Joints.Count, "joint"), ReadVector(r), ReadVector(r), r.ReadUInt32()));
        for (int i = 0, n = Count(r, MaxVertices * 6, "corners"); i < n; i++) model.triangles.Add(Index(r, model.vertices.Count, "vertex"));
        return model;
    }

    internal GameObject ToTemplate(string name)
    {
        var root = GameObject.NewTemplate(name);
        var objects = new List<Transform>();
        foreach (var j in Joints)
        {
            var joint = GameObject.NewTemplate(j.Name, parent: j.Parent < 0 ? root.Transform : objects[j.Parent]).Transform;
            joint.LocalPosition = j.Position;
            objects.Add(joint);
        }
        var builder = new ModelBuilder(root);
        // Joints go in by list order because the vertices below name them by index.
        foreach (var joint in objects) builder.AddRigidJoint(joint);
        var (into, corners) = builder.PartOf(ModelMaterials.Default);
        // Moves each vertex out of its joint's space and ties it to that joint with full weight.
        // Normals stay as they are, since joints are only shifted, not turned. The colour is
        // unpacked from the low byte up: 0x80FF0010 gives 16, 0, 255, 128.
        foreach (var v in vertices)
            into.Add(new(objects[v.Joint].TransformPoint(v.Position), v.Normal, default, Color.FromBytes((int)(v.Color & 255), (int)(v.Color >> 8 & 255), (int)(v.Color >> 16 & 255), (int)(v.Color >> 24)),
                (v.Joint, 0, 0, 0), Vector4.UnitX));
        corners.AddRange(triangles);
        builder.Build();
        return root;
    }

    static int Count(BinaryReader r, int most, string what) => r.ReadInt32() is var n && n >= 0 && n <= most ? n : throw new InvalidDataException($"{n} {what}");
    static int Index(BinaryReader r, int below, string what) => r.ReadInt32() is var i && i >= 0 && i < below ? i : throw new InvalidDataException($"there is no {what} {i}");
    static Vector3 ReadVector(BinaryReader r) => new(r.ReadSingle(), r.ReadSingle(), r.ReadSingle());

    static void Write(BinaryWriter w, Vector3 v)
    {
        w.Write(v.X);
        w.Write(v.Y);
        w.Write(v.Z);
    }
}
