namespace Engine;

/// <summary>
/// Draws a mesh that follows bones, which are ordinary objects. Without a mesh it takes those of the <see cref="MeshFilter"/>s at and
/// below its object: the rigid parts of a puppet, each of which follows its own joint.
/// </summary>
public sealed class SkinnedMeshRenderer : Renderer
{
    public override Material DefaultMaterial => ModelMaterials.Default;

    [Authored]
    public Mesh? Mesh { get; set; }

    [Authored]
    public Transform? RootBone { get; set; }

    /// <summary>The bones, in the order of the mesh's bone indices. What follows a missing bone stays with the renderer's own object.</summary>
    [Authored]
    public Transform[] Bones
    {
        get;
        set => field = value ?? [];
    } = [];

    protected override void OnCreated()
    {
        if (Mesh == null && MeshJoiner.Join(GameObject) is var (mesh, bones))
        {
            Mesh = mesh;
            Bones = bones;
        }
    }

    /// <summary>The bounds of the mesh at rest, at the object's current position.</summary>
    public override Bounds Bounds => Mesh is { IsDestroyed: false } mesh ? mesh.Bounds.Transformed(Transform.LocalToWorld) : base.Bounds;

    internal override void Collect(DrawList list, in CameraView view)
    {
        if (Mesh is not { IsDestroyed: false } mesh)
            return;
        float radius = mesh.Bounds.Transformed(Place.LocalToWorld).Extents.Length() * 1.3f; // limbs reach beyond the bounds at rest
        ModelMaterials.Add(this, list, view, CentreNow(mesh), radius);
    }

    /// <summary>Returns the middle of the mesh as the bones carry it, which a leap may take far from the object.</summary>
    Vector3 CentreNow(Mesh mesh)
    {
        var centres = mesh.CentreInBones;
        int count = Math.Min(Bones.Length, centres.Length);
        if (count == 0)
            return Place.TransformPoint(mesh.Bounds.Center);
        Vector3 sum = default;
        for (int i = 0; i < count; i++)
            sum += BoneAt(i).TransformPoint(centres[i]);
        return sum / count;
    }

    /// <summary>Returns the bone, or the renderer's own object in place of a missing one.</summary>
    Transform BoneAt(int index) => Bones[index] is { IsDestroyed: false } bone ? bone : Place;

    internal override void Draw(Painter painter, int part)
    {
        int count = Math.Min(Bones.Length, EffectSource.MaxBones);
        Span<Vector4> columns = stackalloc Vector4[Math.Max(2, count) * 3];
        columns.Clear();
        var rest = Mesh!.BindPoses;
        bool hasParts = Mesh.HasRigidParts;
        for (int i = 0; i < count; i++)
        {
            if (hasParts && Bones[i] is { GameObject.ActiveInHierarchy: false })
                continue; // a matrix of zeros presses the part to a point
            var place = BoneAt(i).LocalToWorld;
            ModelMaterials.ToColumns(i < rest.Length ? rest[i] * place : place, columns[(i * 3)..]);
        }
        ModelMaterials.Draw(this, painter, Mesh, columns, part);
    }
}
