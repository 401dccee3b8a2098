/*
 * Enters the filter's mesh in the draw list in Collect, then paints the listed part in Draw, both
 * through ModelMaterials.
 */
namespace Engine;

/// <summary>Draws the mesh of the <see cref="MeshFilter"/> on the same object.</summary>
public sealed class MeshRenderer : Renderer
{
    public override Material DefaultMaterial => ModelMaterials.Default;

    MeshFilter? filter;

    public override Bounds Bounds => Mesh is { } mesh ? mesh.Bounds.Transformed(Transform.LocalToWorld) : base.Bounds;
    /// <summary>
    /// The lookup repeats until a filter is found; a destroyed filter or mesh counts as none.
    /// </summary>
    Mesh? Mesh => (filter ??= GetComponent<MeshFilter>()) is { IsDestroyed: false, Mesh: { IsDestroyed: false } mesh } ? mesh : null;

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
        // Three columns are one matrix, the length at which Painter.GeometryOf picks
        // Geometry.Rigid over bones.
        Span<Vector4> place = stackalloc Vector4[3];
        ModelMaterials.ToColumns(Place.LocalToWorld, place);
        ModelMaterials.Draw(this, painter, mesh, place, part);
    }
}
