/// <summary>Collects the geometry of a mesh of the hexagonal map. One instance serves many meshes in turn.</summary>
public sealed class MeshLists
{
    readonly List<Vector3> vertices = [];
    readonly List<Vector2> uvs = [];
    readonly List<Color> colors = [];
    readonly List<int> triangles = [];

    public int VertexCount => vertices.Count;

    /// <summary>Returns a new object on the layer of the map's geometry that draws the mesh. Destroying it leaves the mesh.</summary>
    public static GameObject Show(string name, Transform? parent, Mesh mesh, Material? material, int sortingOrder = 0)
    {
        var shown = new GameObject(name) { Layer = Layers.SlgMapObj };
        shown.Transform.SetParent(parent, false);
        shown.AddComponent<MeshFilter>().Mesh = mesh;
        var renderer = shown.AddComponent<MeshRenderer>();
        renderer.SharedMaterial = material;
        renderer.SortingOrder = sortingOrder;
        return shown;
    }

    /// <summary>Adds triangles whose indices count from the vertex that is added next.</summary>
    public void AddTriangles(ReadOnlySpan<int> corners)
    {
        foreach (int corner in corners)
            triangles.Add(vertices.Count + corner);
    }

    public void AddVertex(Vector3 position, Vector2 uv, Color? color = null)
    {
        vertices.Add(position);
        uvs.Add(uv);
        colors.Add(color ?? Color.White);
    }

    /// <summary>Adds a quad around a centre; <paramref name="right"/> and <paramref name="up"/> are half its width and height.</summary>
    public void AddQuad(Vector3 centre, Vector3 right, Vector3 up, Vector4 uv)
    {
        AddTriangles([0, 2, 1, 0, 3, 2]);
        AddVertex(centre - right - up, new(uv.X, uv.Y));
        AddVertex(centre + right - up, new(uv.Z, uv.Y));
        AddVertex(centre + right + up, new(uv.Z, uv.W));
        AddVertex(centre - right + up, new(uv.X, uv.W));
    }

    /// <summary>Replaces the mesh's content with the collected geometry, and clears the lists.</summary>
    public Mesh MoveInto(Mesh mesh)
    {
        mesh.Clear();
        mesh.Vertices = [.. vertices];
        mesh.Uv = [.. uvs];
        mesh.Colors = [.. colors];
        mesh.Triangles = [.. triangles];
        mesh.RecalculateNormals();
        Clear();
        return mesh;
    }

    public void Clear()
    {
        vertices.Clear();
        uvs.Clear();
        colors.Clear();
        triangles.Clear();
    }
}
