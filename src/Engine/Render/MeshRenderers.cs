namespace Engine;

public sealed class MeshFilter : Component
{
    [Authored]
    public Mesh? Mesh { get; set; }
}

/// <summary>Draws the mesh of the filter beside it.</summary>
public sealed class MeshRenderer : Renderer
{
    MeshFilter? filter;

    public override Bounds Bounds => Mesh is { } mesh ? mesh.Bounds.Transformed(Transform.LocalToWorld) : base.Bounds;
    Mesh? Mesh => (filter ??= GetComponent<MeshFilter>()) is { IsDead: false, Mesh: { IsDead: false } mesh } ? mesh : null;

    internal override void Collect(DrawList list, in CameraView view)
    {
        if (Mesh is not { } mesh)
            return;
        var bounds = mesh.Bounds.Transformed(Place.LocalToWorld);
        float radius = bounds.Extents.Length();
        ModelMaterials.Add(this, list, view, bounds.Center, radius);
    }

    internal override void Draw(Painter painter, int part)
    {
        if (Mesh is not { } mesh)
            return;
        Span<Vector4> place = stackalloc Vector4[3];
        ModelMaterials.ToColumns(Place.LocalToWorld, place);
        ModelMaterials.Draw(this, painter, mesh, place, part);
    }
}

/// <summary>
/// Draws a mesh that follows bones, which are ordinary objects. Without a mesh it takes those of the <see cref="MeshFilter"/>s at and
/// below its object: the rigid parts of a puppet, each of which follows its own joint.
/// </summary>
public sealed class SkinnedMeshRenderer : Renderer
{
    [Authored]
    public Mesh? Mesh { get; set; }

    [Authored]
    public Transform? RootBone { get; set; }

    /// <summary>In the order that the mesh counts them.</summary>
    [Authored]
    public Transform[] Bones { get; set; } = [];

    protected override void OnCreated()
    {
        if (Mesh == null && MeshJoiner.Join(GameObject) is var (mesh, bones))
        {
            Mesh = mesh;
            Bones = bones;
        }
    }

    /// <summary>That of the mesh at rest, where its object is now.</summary>
    public override Bounds Bounds => Mesh is { IsDead: false } mesh ? mesh.Bounds.Transformed(Transform.LocalToWorld) : base.Bounds;

    internal override void Collect(DrawList list, in CameraView view)
    {
        if (Mesh is not { IsDead: false } mesh)
            return;
        var bounds = mesh.Bounds.Transformed(Place.LocalToWorld);
        float radius = bounds.Extents.Length() * 1.3f; // arms reach out
        ModelMaterials.Add(this, list, view, bounds.Center, radius);
    }

    internal override void Draw(Painter painter, int part)
    {
        int count = Math.Min(Bones.Length, EffectSource.MaxBones);
        Span<Vector4> columns = stackalloc Vector4[Math.Max(2, count) * 3];
        columns.Clear();
        var rest = Mesh!.BindPoses;
        for (int i = 0; i < count; i++)
            ModelMaterials.ToColumns(i < rest.Length ? rest[i] * Bones[i].LocalToWorld : Bones[i].LocalToWorld, columns[(i * 3)..]);
        ModelMaterials.Draw(this, painter, Mesh, columns, part);
    }
}

/// <summary>What models have in common when they are drawn.</summary>
internal static class ModelMaterials
{
    public static Material Default { get; } = new(Shader.Find("Custom/role")) { Name = "New Material" };

    /// <summary>Shadows come when all that is solid stands there to take them.</summary>
    const int ShadowQueue = 2501;

    /// <summary>The part number of a shadow's entry in the draw list; the model itself is part 0.</summary>
    const int Shadow = 1;

    public static void Add(Renderer r, DrawList list, in CameraView view, Vector3 centre, float radius)
    {
        var material = r.SharedMaterial ?? Default;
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
