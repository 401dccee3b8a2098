using System.Runtime.InteropServices;

namespace Engine;

public record struct UiVertex(Vector3 Position, Color Color, Vector2 Uv);

/// <summary>The mesh of an element while it is built.</summary>
public sealed class UiMesh
{
    public int VertexCount => vertices.Count;

    public void Clear()
    {
        vertices.Clear();
        indices.Clear();
    }

    public void AddVertex(Vector3 position, Color color, Vector2 uv) => vertices.Add(new(position, color, uv));

    public void AddTriangle(int a, int b, int c)
    {
        indices.Add(a);
        indices.Add(b);
        indices.Add(c);
    }

    /// <summary>Joins all vertices into a fan around the first one; a closed fan also joins its last rim vertex with its first.</summary>
    public void AddFan(bool closed)
    {
        int last = vertices.Count - 1;
        for (int i = 1; i < last; i++)
            AddTriangle(0, i, i + 1);
        if (closed && last > 0)
            AddTriangle(0, last, 1);
    }

    /// <summary>Adds a quad of four corners: bottom left, top left, top right, bottom right.</summary>
    public void AddQuad(ReadOnlySpan<UiVertex> corners)
    {
        int first = vertices.Count;
        vertices.AddRange(corners[..4]);
        AddTriangle(first, first + 1, first + 2);
        AddTriangle(first + 2, first + 3, first);
    }

    /// <summary>Adds an upright rectangle; uv is left, bottom, right, top.</summary>
    public void AddQuad(Rect place, Vector4 uv, Color color) =>
        AddQuad([
            new(new(place.X, place.Y, 0), color, new(uv.X, uv.Y)),
            new(new(place.X, place.YMax, 0), color, new(uv.X, uv.W)),
            new(new(place.XMax, place.YMax, 0), color, new(uv.Z, uv.W)),
            new(new(place.XMax, place.Y, 0), color, new(uv.Z, uv.Y)),
        ]);

    public UiVertex GetVertex(int index) => vertices[index];

    public void SetVertex(int index, UiVertex vertex) => vertices[index] = vertex;

    /// <summary>Fills the list with three vertices for each triangle.</summary>
    public void GetTriangleStream(List<UiVertex> into)
    {
        into.Clear();
        foreach (int i in indices)
            into.Add(vertices[i]);
    }

    public void SetTriangleStream(IReadOnlyList<UiVertex> stream)
    {
        Clear();
        for (int i = 0; i < stream.Count; i++)
        {
            vertices.Add(stream[i]);
            indices.Add(i);
        }
    }

    /// <summary>Adds a copy of the mesh for each offset, in one colour and drawn below the original.</summary>
    internal void AddBelow(ReadOnlySpan<Vector2> offsets, Color color, bool timesAlpha)
    {
        int vertexCount = vertices.Count;
        int indexCount = indices.Count;
        for (int copy = 0; copy < offsets.Length; copy++)
        {
            var offset = new Vector3(offsets[copy], 0);
            for (int i = 0; i < vertexCount; i++)
            {
                var v = vertices[i];
                vertices.Add(new(v.Position + offset, timesAlpha ? color with { A = color.A * v.Color.A } : color, v.Uv));
            }
            for (int i = 0; i < indexCount; i++)
                indices.Add(indices[i] + vertexCount * (copy + 1));
        }
        // the originals go last
        var all = CollectionsMarshal.AsSpan(indices);
        all[..indexCount].Reverse();
        all[indexCount..].Reverse();
        all.Reverse();
    }

    /// <summary>
    /// Writes the mesh as quads of four corners: neighbouring triangles with a common diagonal join, single ones get a doubled corner.
    /// </summary>
    internal void Compile(ref DrawVertex[] into, out int count, Color tint)
    {
        var v = CollectionsMarshal.AsSpan(vertices);
        var index = CollectionsMarshal.AsSpan(indices);
        if (into.Length < index.Length / 3 * 4)
            into = new DrawVertex[Math.Max(index.Length / 3 * 4, into.Length * 2)];
        count = 0;
        for (int i = 0; i + 2 < index.Length; i += 3)
        {
            int a = index[i];
            int b = index[i + 1];
            int c = index[i + 2];
            int d = c;
            if (i + 5 < index.Length && Same(v, index[i + 3], c) && Same(v, index[i + 5], a))
            {
                d = index[i + 4];
                i += 3;
            }
            into[count++] = Draw(v[a], tint);
            into[count++] = Draw(v[b], tint);
            into[count++] = Draw(v[c], tint);
            into[count++] = Draw(v[d], tint);
        }
    }

    readonly List<UiVertex> vertices = [];
    readonly List<int> indices = [];

    static bool Same(Span<UiVertex> v, int a, int b) => a == b || v[a] == v[b];

    static DrawVertex Draw(in UiVertex v, Color tint) => new(v.Position, v.Uv, DrawVertex.Pack(v.Color * tint));
}

/// <summary>Changes the mesh of the graphic on the same object; several modifiers run in component order.</summary>
public interface IMeshModifier
{
    void ModifyMesh(UiMesh mesh);
}
