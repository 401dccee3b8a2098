using System.Runtime.InteropServices;

namespace Engine;

/// <summary>
/// Reads a mesh file: "MESH", the number of vertices and of triangle corners, then the vertices (position, normal, UV, colour), then the
/// corners. Every number takes four bytes, little-endian; a colour has one byte for each channel.
/// </summary>
internal static class MeshFile
{
    [StructLayout(LayoutKind.Sequential, Pack = 4)]
    readonly struct Vertex
    {
        public readonly Vector3 Position;
        public readonly Vector3 Normal;
        public readonly Vector2 Uv;
        public readonly uint Color;
    }

    const int HeaderBytes = 12;

    public static unsafe Mesh Read(ReadOnlySpan<byte> file)
    {
        if (file.Length < HeaderBytes || !file.StartsWith("MESH"u8))
            throw new InvalidDataException("is no mesh");
        int vertices = BitConverter.ToInt32(file[4..]);
        int corners = BitConverter.ToInt32(file[8..]);
        long bytes = HeaderBytes + vertices * (long)sizeof(Vertex) + corners * 4L;
        if (vertices < 0 || corners < 0 || bytes != file.Length)
            throw new InvalidDataException($"has {file.Length} bytes instead of {bytes}");

        var read = MemoryMarshal.Cast<byte, Vertex>(file.Slice(HeaderBytes, vertices * sizeof(Vertex)));
        var mesh = new Mesh
        {
            Vertices = new Vector3[vertices],
            Normals = new Vector3[vertices],
            Uv = new Vector2[vertices],
            Colors = new Color[vertices],
            Triangles = MemoryMarshal.Cast<byte, int>(file[^(corners * 4)..]).ToArray(),
        };
        for (int i = 0; i < vertices; i++)
        {
            uint c = read[i].Color;
            mesh.Vertices[i] = read[i].Position;
            mesh.Normals[i] = read[i].Normal;
            mesh.Uv[i] = read[i].Uv;
            mesh.Colors[i] = Color.FromBytes((byte)c, (byte)(c >> 8), (byte)(c >> 16), (byte)(c >> 24));
        }
        return mesh;
    }
}
