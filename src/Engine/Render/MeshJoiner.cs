using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>
/// Makes one mesh of the rigid parts of a jointed puppet, so that it is drawn in one go. Copies of a template share the result.
/// </summary>
internal static class MeshJoiner
{
    /// <summary>The joined meshes by their first part. A part that is mirrored at rest has its triangles turned round.</summary>
    static readonly ConditionalWeakTable<Mesh, List<(Mesh[] Parts, bool[] Mirrored, Mesh Joined)>> known = [];

    /// <summary>
    /// Joins the meshes of the filters at and below an object that have no renderer of their own. Returns null when there are none.
    /// </summary>
    public static (Mesh Mesh, Transform[] Bones)? Join(GameObject root)
    {
        var filters = new List<MeshFilter>();
        Collect(root, filters);
        if (filters.Count == 0)
            return null;
        if (filters.Count > EffectSource.MaxBones)
        {
            Log.Warning($"'{root.Name}' has {filters.Count} parts, only {EffectSource.MaxBones} of them can be drawn");
            filters.RemoveRange(EffectSource.MaxBones, filters.Count - EffectSource.MaxBones);
        }
        Mesh[] parts = [.. filters.Select(f => f.Mesh!)];
        Transform[] bones = [.. filters.Select(f => f.Transform)];
        var places = Array.ConvertAll(bones, b => AtRest(root.Transform, b));
        var mirrored = Array.ConvertAll(places, place => place.GetDeterminant() < 0);
        var made = known.GetOrCreateValue(parts[0]);
        foreach (var (others, alike, joined) in made)
            if (others.AsSpan().SequenceEqual(parts) && alike.AsSpan().SequenceEqual(mirrored))
                return (joined, bones);
        var mesh = Join(parts, places, mirrored);
        mesh.Name = root.Name;
        made.Add((parts, mirrored, mesh));
        return (mesh, bones);
    }

    static void Collect(GameObject o, List<MeshFilter> into)
    {
        if (o.GetComponent<MeshFilter>() is { Mesh: { IsDestroyed: false } } filter && o.GetComponent<MeshRenderer>() is null)
            into.Add(filter);
        for (int i = 0; i < o.Transform.ChildCount; i++)
            if (o.Transform.GetChild(i).GameObject is var child && child.GetComponent<SkinnedMeshRenderer>() is null)
                Collect(child, into);
    }

    static Mesh Join(Mesh[] parts, Matrix4x4[] places, bool[] mirrored)
    {
        var vertices = new List<Vector3>();
        var normals = new List<Vector3>();
        var uv = new List<Vector2>();
        var colors = new List<Color>();
        var triangles = new List<int>();
        var skin = new List<(uint, uint)>();
        for (int p = 0; p < parts.Length; p++)
        {
            var part = parts[p];
            for (int i = 0; i < part.Triangles.Length; i += 3)
            {
                if (!part.TryGetTriangle(i, out int a, out int b, out int c))
                    continue;
                if (mirrored[p])
                    (b, c) = (c, b);
                triangles.AddRange([vertices.Count + a, vertices.Count + b, vertices.Count + c]);
            }
            for (int i = 0; i < part.Vertices.Length; i++)
            {
                vertices.Add(Vector3.Transform(part.Vertices[i], places[p]));
                normals.Add(Vector3.TransformNormal(i < part.Normals.Length ? part.Normals[i] : Vector3.UnitY, places[p]));
                uv.Add(i < part.Uv.Length ? part.Uv[i] : default);
                colors.Add(i < part.Colors.Length ? part.Colors[i] : Color.White);
                skin.Add(((uint)p, GpuMesh.FirstBoneOnly));
            }
        }
        return new Mesh
        {
            Vertices = [.. vertices],
            Normals = [.. normals],
            Uv = [.. uv],
            Colors = [.. colors],
            Triangles = [.. triangles],
            Skin = [.. skin],
            HasRigidParts = true,
            BindPoses = Array.ConvertAll(places, m => Matrix4x4.Invert(m, out var inverse) ? inverse : Matrix4x4.Identity),
        };
    }

    /// <summary>
    /// Returns the matrix from a part's space into the joined mesh. A part that is pressed flat at rest may unfold later, so its vertices
    /// are left as they are.
    /// </summary>
    static Matrix4x4 AtRest(Transform root, Transform part)
    {
        var place = Under(root, part);
        return Matrix4x4.Invert(place, out _) ? place : Matrix4x4.Identity;
    }

    /// <summary>Returns the matrix from an object's space to that of its ancestor, whatever the ancestor's current scale.</summary>
    static Matrix4x4 Under(Transform root, Transform t)
    {
        var m = Matrix4x4.Identity;
        for (; !ReferenceEquals(t, root); t = t.Parent!)
            m *=
                Matrix4x4.CreateScale(t.LocalScale)
                * Matrix4x4.CreateFromQuaternion(t.LocalRotation)
                * Matrix4x4.CreateTranslation(t.LocalPosition);
        return m;
    }
}
