namespace Engine;

/// <summary>The collecting and drawing that mesh renderers and skinned mesh renderers share.</summary>
internal static class ModelMaterials
{
    public static Material Default { get; } = new(Shader.Find("Custom/role")) { Name = "New Material" };

    /// <summary>The render queue of shadows: after everything solid that they fall on.</summary>
    const int ShadowQueue = 2501;

    /// <summary>The part number of a shadow's entry in the draw list; the model itself is part 0.</summary>
    const int Shadow = 1;

    public static void Add(Renderer r, DrawList list, in CameraView view, Vector3 centre, float radius)
    {
        var material = r.SharedMaterial ?? r.DefaultMaterial;
        if (!view.Sees(centre, radius, out float depth))
            return;
        list.AddModel(r, 0, r.SortingLayer, r.SortingOrder, material.RenderQueue, depth, radius);
        if (LightMaps.Shadows && material.Effect.DropsShadow && list.Camera is { SharesDepth: true, Room: null })
            list.Add(r, Shadow, r.SortingLayer, r.SortingOrder, ShadowQueue, depth);
    }

    public static void Draw(Renderer r, Painter painter, Mesh mesh, ReadOnlySpan<Vector4> bones, int part)
    {
        if (part == Shadow)
        {
            painter.Shadow(mesh, r.SharedMaterial ?? Default, r.OwnValues, bones);
            return;
        }
        var maps = LightMaps.All;
        var map = (uint)r.LightmapIndex < maps.Length ? maps[r.LightmapIndex] : null;
        painter.Mesh(mesh, r.SharedMaterial ?? Default, r.OwnValues, bones, r.GameObject.Layer, map, r.LightmapScaleOffset);
        foreach (var more in r.MoreMaterials)
            painter.Mesh(mesh, more, r.OwnValues, bones, r.GameObject.Layer, map, r.LightmapScaleOffset);
    }

    public static void ToColumns(in Matrix4x4 m, Span<Vector4> into)
    {
        into[0] = new(m.M11, m.M21, m.M31, m.M41);
        into[1] = new(m.M12, m.M22, m.M32, m.M42);
        into[2] = new(m.M13, m.M23, m.M33, m.M43);
    }
}
