/*
 * Turns the bytes of a GLB file into a template object tree with its model, or into animation
 * clips. For a model, a new reader holds the state of one file: it creates an object for each node
 * of the scene, then hands joints, vertices and triangles to the builder, and builds last. Clips
 * are read without a reader and name their targets by node path. Both ways mirror positions and
 * rotations by the same helpers, so that clips fit the tree.
 */
using SharpGLTF.Schema2;
using SharpGLTF.Validation;

namespace Engine;

/// <summary>Reads glTF files. The format is right-handed: x is mirrored here, and only here, and triangles are turned round.</summary>
internal sealed class GltfReader
{
    /// <summary>
    /// This matrix is its own inverse, so placing it on both sides of another matrix expresses that
    /// matrix in mirrored space.
    /// </summary>
    static readonly Matrix4x4 mirror = Matrix4x4.CreateScale(-1, 1, 1);

    readonly ModelRoot file;
    readonly GameObject root;
    readonly ModelBuilder builder;
    /// <summary>
    /// Keyed by the node's index in the file. It must be complete before the first mesh is added,
    /// since a skin can name joints anywhere in the tree.
    /// </summary>
    readonly Dictionary<int, Transform> objects = [];
    readonly Dictionary<int, Material> materials = [];
    readonly string name;
    readonly PictureBudget pictures;

    GltfReader(ReadOnlyMemory<byte> bytes, string name, PictureBudget pictures)
    {
        file = Open(bytes);
        this.name = name;
        this.pictures = pictures;
        root = GameObject.NewTemplate(name);
        builder = new(root);
    }

    public static GameObject Read(ReadOnlyMemory<byte> bytes, string name, PictureBudget pictures)
    {
        var reader = new GltfReader(bytes, name, pictures);
        reader.ReadScene();
        return reader.root;
    }

    public static AnimationClip[] ReadClips(ReadOnlyMemory<byte> bytes)
    {
        var file = Open(bytes);
        return [.. file.LogicalAnimations.Select(ReadClip)];
    }

    static ModelRoot Open(ReadOnlyMemory<byte> bytes) =>
        ModelRoot.ReadGLB(new MemoryStream(bytes.ToArray()), new ReadSettings { Validation = ValidationMode.Skip });

    void ReadScene()
    {
        var scene = file.DefaultScene ?? file.LogicalScenes.FirstOrDefault() ?? throw new InvalidDataException("it has no scene");
        foreach (var node in scene.VisualChildren)
            AddObject(node, root.Transform);
        // Nodes outside the chosen scene have no object, so their meshes are left out.
        foreach (var node in file.LogicalNodes)
            if (node.Mesh != null && objects.ContainsKey(node.LogicalIndex))
                AddMesh(node);
        builder.Build();
    }

    void AddObject(Node node, Transform parent)
    {
        var t = GameObject.NewTemplate(node.Name ?? "node", parent: parent).Transform;
        var at = node.LocalTransform.GetDecomposed();
        t.LocalPosition = Mirrored(at.Translation);
        t.LocalRotation = Mirrored(at.Rotation);
        t.LocalScale = at.Scale;
        // A node that is reached twice fails here, which also ends the recursion if the nodes form
        // a loop.
        if (!objects.TryAdd(node.LogicalIndex, t))
            throw new InvalidDataException($"node '{node.Name}' stands in two places");
        foreach (var child in node.VisualChildren)
            AddObject(child, t);
    }

    void AddMesh(Node node)
    {
        var place = objects[node.LogicalIndex];
        int[] joints;
        if (node.Skin is { } skin)
        {
            joints = new int[skin.JointsCount];
            for (int i = 0; i < joints.Length; i++)
            {
                var (joint, bind) = skin.GetJoint(i);
                // The vertices are already mirrored, so the first mirror takes them back to the
                // file's space, the bind matrix applies there, and the last mirror returns the
                // result.
                joints[i] = builder.AddJoint(objects[joint.LogicalIndex], mirror * bind * mirror);
            }
        }
        else
            joints = [builder.AddRigidJoint(place)];
        // A mesh without a skin is moved to its world place vertex by vertex; a skinned one gets
        // null, because its joints alone place it.
        foreach (var primitive in node.Mesh.Primitives)
            AddPrimitive(primitive, joints, node.Skin == null ? place.LocalToWorld : null);
    }

    void AddPrimitive(MeshPrimitive from, int[] joints, Matrix4x4? rigid)
    {
        var (vertices, triangles) = builder.PartOf(MaterialOf(from.Material));
        var positions = from.GetVertexAccessor("POSITION")?.AsVector3Array();
        if (positions == null)
            return;
        var normals = from.GetVertexAccessor("NORMAL")?.AsVector3Array();
        var uv = from.GetVertexAccessor("TEXCOORD_0")?.AsVector2Array();
        var colors = from.GetVertexAccessor("COLOR_0")?.AsColorArray();
        var bones = rigid == null ? from.GetVertexAccessor("JOINTS_0")?.AsVector4Array() : null;
        var weights = rigid == null ? from.GetVertexAccessor("WEIGHTS_0")?.AsVector4Array() : null;
        // The lists may already hold vertices of other primitives, so the indices of this one are
        // shifted by their count.
        int first = vertices.Count;
        // A scale such as (-1, 1, 1) has determinant -1 and turns the triangles round once more,
        // which cancels the turn made by mirroring. For a skinned mesh the comparison with null
        // gives false.
        bool mirrored = rigid?.GetDeterminant() < 0;
        int Joint(float index) => joints[Math.Clamp((int)index, 0, joints.Length - 1)];

        for (int i = 0; i < positions.Count; i++)
        {
            Vector3 position = Mirrored(positions[i]);
            Vector3 normal = normals == null ? Vector3.UnitY : Mirrored(normals[i]);
            if (rigid is { } place)
            {
                position = Vector3.Transform(position, place);
                normal = Vector3.TransformNormal(normal, place);
            }
            var color = colors == null ? Color.White : Shown(colors[i]);
            // The vertical coordinate is turned over: 0.25 becomes 0.75.
            var at = uv == null ? default : new Vector2(uv[i].X, 1 - uv[i].Y);
            // the file may leave weights out, or give some of them to further bones that are not read
            float sum = bones == null || weights == null ? 0 : Vector4.Dot(weights[i], Vector4.One);
            // Weights are scaled to a sum of 1: (0.5, 0.25, 0, 0) becomes about (0.67, 0.33, 0,
            // 0). With a sum of 0, as for rigid meshes, the vertex hangs wholly on the first
            // joint.
            vertices.Add(
                sum > 0
                    ? new(
                        position,
                        normal,
                        at,
                        color,
                        (Joint(bones![i].X), Joint(bones[i].Y), Joint(bones[i].Z), Joint(bones[i].W)),
                        weights![i] / sum
                    )
                    : new(position, normal, at, color, (joints[0], 0, 0, 0), Vector4.UnitX)
            );
        }
        // Mirroring reverses the winding, so two corners are swapped: with first = 10, (0, 1, 2)
        // becomes 10, 12, 11.
        foreach (var (a, b, c) in from.GetTriangleIndices())
            triangles.AddRange(mirrored ? [first + a, first + b, first + c] : [first + a, first + c, first + b]);
    }

    /// <summary>
    /// Made once per material index and then reused, so primitives with the same material share one
    /// object.
    /// </summary>
    Material MaterialOf(SharpGLTF.Schema2.Material? from)
    {
        if (from == null)
            return ModelMaterials.Default;
        if (materials.TryGetValue(from.LogicalIndex, out var known))
            return known;
        var made = new Material(
            Shader.Find(
                from.Unlit ? "Unlit/Transparent"
                : from.Alpha == AlphaMode.BLEND ? "Custom/TextureAlpha"
                : "Custom/role"
            )
        )
        {
            Name = from.Name ?? name,
        };
        // The effect's own default is 0.4, which would fade the model beyond the opacity that the
        // file gives.
        if (from.Alpha == AlphaMode.BLEND)
            made.SetFloat("_Transparency", 1);
        if (from.FindChannel("BaseColor") is { } channel)
        {
            made.Color = Shown(channel.Color);
            // A picture that the budget refuses shows as the missing texture; a material without
            // picture data keeps its texture unset.
            if (channel.Texture?.PrimaryImage?.Content.Content is { Length: > 0 } picture)
                made.MainTexture = ReadPicture(picture.Span, $"{name}/{made.Name}", from.LogicalIndex) ?? Texture2D.Missing;
        }
        return materials[from.LogicalIndex] = made;
    }

    Texture2D? ReadPicture(ReadOnlySpan<byte> picture, string pictureName, int material) =>
        pictures.Allows($"material {material} of {name}", picture) ? Texture2D.Decode(picture, pictureName) : null;

    static AnimationClip ReadClip(SharpGLTF.Schema2.Animation from)
    {
        var clip = new AnimationClip
        {
            Name = from.Name ?? "",
            Length = from.Duration,
            Loop = true,
        };
        foreach (var channel in from.Channels)
        {
            if (channel.TargetNode is not { } node)
                continue;
            string path = PathOf(node);
            if (channel.GetRotationSampler() is { } turns)
                Add(path, TrackKind.Rotation, turns.GetLinearKeys(), q => Mirrored(q).AsVector4());
            // Tracks hold four numbers per key, so vectors are padded with 0. Scales stay
            // unmirrored, since they act along the axes and have no handedness.
            if (channel.GetTranslationSampler() is { } moves)
                Add(path, TrackKind.Position, moves.GetLinearKeys(), v => new(Mirrored(v), 0));
            if (channel.GetScaleSampler() is { } scales)
                Add(path, TrackKind.Scale, scales.GetLinearKeys(), v => new(v, 0));
        }
        return clip;

        void Add<T>(string path, TrackKind kind, IEnumerable<(float Key, T Value)> keys, Func<T, Vector4> convert)
        {
            var all = keys.ToArray();
            clip.Tracks.Add(new(path, kind, Array.ConvertAll(all, k => k.Key), Array.ConvertAll(all, k => convert(k.Value))));
        }
    }

    /// <summary>
    /// Joins the names from the topmost node downwards, such as "hips/spine/head"; the template's
    /// root object is not part of the path.
    /// </summary>
    static string PathOf(Node node) => node.VisualParent is { } parent ? PathOf(parent) + "/" + node.Name : node.Name ?? "node";

    static Vector3 Mirrored(Vector3 v) => new(-v.X, v.Y, v.Z);

    /// <summary>
    /// Mirroring x keeps turns about x and reverses those about y and z: 90 degrees about y, (0,
    /// 0.707, 0, 0.707), becomes (0, -0.707, 0, 0.707).
    /// </summary>
    static Quaternion Mirrored(Quaternion q) => new(q.X, -q.Y, -q.Z, q.W);

    /// <summary>Converts a linear colour, as model files hold it, to sRGB, as textures and screens hold it.</summary>
    static Color Shown(Vector4 light)
    {
        // Dark values follow a straight line, the others a power curve: 0.5 becomes about 0.735.
        // Opacity is no light value and passes unchanged.
        static float Step(float x) => x <= 0.0031308f ? x * 12.92f : 1.055f * MathF.Pow(x, 1 / 2.4f) - 0.055f;
        return new(Step(light.X), Step(light.Y), Step(light.Z), light.W);
    }
}
