using System.Buffers;
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Engine;

/// <summary>
/// Vertices and triangles; front faces wind clockwise. Fill it anew as often as you like. An array that is set to null, as scripts clear it,
/// is empty.
/// </summary>
public sealed class Mesh : EngineObject
{
    Vector3[] vertices = [];
    int[] triangles = [];
    Bounds? bounds;
    Vector3[]? centreInBones;
    GpuMesh? gpu;
    bool stale = true;

    public Vector3[] Vertices
    {
        get => vertices;
        set
        {
            vertices = value ?? [];
            Apply();
        }
    }
    public Vector3[] Normals
    {
        get;
        set
        {
            field = value ?? [];
            stale = true;
        }
    } = [];
    public Vector2[] Uv
    {
        get;
        set
        {
            field = value ?? [];
            stale = true;
        }
    } = [];
    public Color[] Colors
    {
        get;
        set
        {
            field = value ?? [];
            stale = true;
        }
    } = [];
    public int[] Triangles
    {
        get => triangles;
        set
        {
            triangles = value ?? [];
            stale = true;
        }
    }
    public Bounds Bounds => bounds ??= Bounds.Around(vertices);

    /// <summary>Up to four bones a vertex, and how much each counts.</summary>
    internal (uint Bones, uint Weights)[] Skin { get; set; } = [];

    /// <summary>The matrices from the mesh at rest into the space of each bone.</summary>
    internal Matrix4x4[] BindPoses
    {
        get;
        set
        {
            field = value;
            centreInBones = null;
        }
    } = [];

    /// <summary>Whether each bone carries a part of its own, which is not drawn while the bone's object is hidden or destroyed.</summary>
    internal bool HasRigidParts { get; init; }

    /// <summary>The middle of the mesh at rest, in the space of each bone.</summary>
    internal Vector3[] CentreInBones => centreInBones ??= Array.ConvertAll(BindPoses, pose => Vector3.Transform(Bounds.Center, pose));

    /// <summary>Creates a box of one colour.</summary>
    public static Mesh Box(Vector3 centre, Vector3 size, Color color)
    {
        var vertices = new List<Vector3>();
        var triangles = new List<int>();
        Vector3 Corner(int i) => centre + new Vector3((i & 1) - 0.5f, (i >> 1 & 1) - 0.5f, (i >> 2) - 0.5f) * size;
        ReadOnlySpan<int> faces = [0, 2, 3, 1, 5, 7, 6, 4, 4, 6, 2, 0, 1, 3, 7, 5, 2, 6, 7, 3, 4, 0, 1, 5]; // clockwise from outside
        for (int i = 0; i < faces.Length; i += 4)
        {
            for (int k = 0; k < 4; k++)
                vertices.Add(Corner(faces[i + k]));
            triangles.AddRange([i, i + 1, i + 2, i, i + 2, i + 3]);
        }
        var box = new Mesh
        {
            Vertices = [.. vertices],
            Triangles = [.. triangles],
            Colors = [.. Enumerable.Repeat(color, vertices.Count)],
        };
        box.RecalculateNormals();
        return box;
    }

    public void Clear()
    {
        vertices = [];
        triangles = [];
        Normals = [];
        Uv = [];
        Colors = [];
        Skin = [];
        Apply();
    }

    /// <summary>Marks the mesh for a new upload and new bounds; call it after changing the arrays in place.</summary>
    public void Apply()
    {
        stale = true;
        bounds = null;
        centreInBones = null;
    }

    public void RecalculateNormals()
    {
        var sums = new Vector3[vertices.Length];
        for (int i = 0; i < triangles.Length; i += 3)
        {
            if (!TryGetTriangle(i, out int a, out int b, out int c))
                continue;
            var normal = Vector3.Cross(vertices[b] - vertices[a], vertices[c] - vertices[a]);
            sums[a] += normal;
            sums[b] += normal;
            sums[c] += normal;
        }
        for (int i = 0; i < sums.Length; i++)
            sums[i] = sums[i].LengthSquared() > 0 ? Vector3.Normalize(sums[i]) : Vector3.UnitY;
        Normals = sums;
    }

    /// <summary>
    /// Reads the triangle that begins at an index of <see cref="Triangles"/>. Returns false when the triangle is incomplete or names missing
    /// vertices: such a triangle is neither drawn nor hit.
    /// </summary>
    internal bool TryGetTriangle(int at, out int a, out int b, out int c)
    {
        if (at + 2 >= triangles.Length)
        {
            a = b = c = 0;
            return false;
        }
        (a, b, c) = (triangles[at], triangles[at + 1], triangles[at + 2]);
        return Math.Max((uint)a, Math.Max((uint)b, (uint)c)) < vertices.Length;
    }

    internal GpuMesh Ready(GraphicsDevice device)
    {
        if (gpu == null || gpu.Device != device)
        {
            gpu?.Dispose();
            gpu = new GpuMesh(device);
            stale = true;
        }
        if (stale)
            gpu.Fill(this);
        stale = false;
        return gpu;
    }

    private protected override void OnDestroyDone()
    {
        gpu?.Dispose();
        gpu = null;
    }
}

/// <summary>A mesh on the graphics card.</summary>
internal sealed unsafe class GpuMesh : IDisposable
{
    [StructLayout(LayoutKind.Sequential)]
    struct Vertex
    {
        public const uint Size = 44;
        public Vector3 Position;
        public Vector3 Normal;
        public Vector2 Uv;
        public uint Color;
        public uint Bones;
        public uint Weights;
    }

    /// <summary>The packed weights of a vertex that follows its first bone alone.</summary>
    public const uint FirstBoneOnly = 255;

    readonly GpuName array;
    readonly GpuName vertices;
    readonly GpuName indices;
    int count;

    public GpuMesh(GraphicsDevice device)
    {
        Device = device;
        var gl = device.Gl;
        array = new(device, GpuKind.VertexArray, gl.GenVertexArray());
        vertices = new(device, GpuKind.Buffer, gl.GenBuffer());
        indices = new(device, GpuKind.Buffer, gl.GenBuffer());
        gl.BindVertexArray(array.Name);
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, vertices.Name);
        gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, indices.Name);
        for (uint i = 0; i < 6; i++)
            gl.EnableVertexAttribArray(i);
        gl.VertexAttribPointer(0, 3, VertexAttribPointerType.Float, false, Vertex.Size, (void*)0);
        gl.VertexAttribPointer(1, 3, VertexAttribPointerType.Float, false, Vertex.Size, (void*)12);
        gl.VertexAttribPointer(2, 2, VertexAttribPointerType.Float, false, Vertex.Size, (void*)24);
        gl.VertexAttribPointer(3, 4, VertexAttribPointerType.UnsignedByte, true, Vertex.Size, (void*)32);
        gl.VertexAttribIPointer(4, 4, VertexAttribIType.UnsignedByte, Vertex.Size, (void*)36);
        gl.VertexAttribPointer(5, 4, VertexAttribPointerType.UnsignedByte, true, Vertex.Size, (void*)40);
        gl.BindVertexArray(0);
    }

    public GraphicsDevice Device { get; }
    public int TriangleCount => count / 3;

    /// <summary>Whether some vertex follows more than its first bone.</summary>
    public bool BlendsBones { get; private set; }

    /// <summary>
    /// Uploads the mesh. Missing normals point up, missing colours are white, and triangles that name missing vertices are left out.
    /// </summary>
    public void Fill(Mesh mesh)
    {
        var gl = Device.Gl;
        int n = mesh.Vertices.Length;
        var packed = ArrayPool<Vertex>.Shared.Rent(n); // some meshes are filled anew in every frame
        BlendsBones = false;
        for (int i = 0; i < n; i++)
        {
            var (bones, weights) = i < mesh.Skin.Length ? mesh.Skin[i] : (0u, FirstBoneOnly);
            BlendsBones |= weights != FirstBoneOnly;
            packed[i] = new()
            {
                Position = mesh.Vertices[i],
                Normal = i < mesh.Normals.Length ? mesh.Normals[i] : Vector3.UnitY,
                Uv = i < mesh.Uv.Length ? mesh.Uv[i] : default,
                Color = i < mesh.Colors.Length ? DrawVertex.Pack(mesh.Colors[i]) : ~0u,
                Bones = bones,
                Weights = weights,
            };
        }
        var used = ArrayPool<uint>.Shared.Rent(mesh.Triangles.Length);
        count = 0;
        for (int i = 0; i < mesh.Triangles.Length; i += 3)
        {
            if (!mesh.TryGetTriangle(i, out int a, out int b, out int c))
                continue;
            (used[count], used[count + 1], used[count + 2]) = ((uint)a, (uint)b, (uint)c);
            count += 3;
        }
        gl.BindVertexArray(array.Name);
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, vertices.Name);
        gl.BufferData<Vertex>(BufferTargetARB.ArrayBuffer, packed.AsSpan(0, n), BufferUsageARB.StaticDraw);
        gl.BufferData<uint>(BufferTargetARB.ElementArrayBuffer, used.AsSpan(0, count), BufferUsageARB.StaticDraw);
        ArrayPool<Vertex>.Shared.Return(packed);
        ArrayPool<uint>.Shared.Return(used);
    }

    public void Draw(GL gl)
    {
        gl.BindVertexArray(array.Name);
        gl.DrawElements(PrimitiveType.Triangles, (uint)count, DrawElementsType.UnsignedInt, null);
    }

    public void Dispose()
    {
        array.Dispose();
        vertices.Dispose();
        indices.Dispose();
    }
}
