namespace Engine;

/// <summary>The base of components that cameras draw: sprites, meshes, lines and particles.</summary>
public abstract class Renderer : Component, IDrawable
{
    Material? main;
    bool owned;

    /// <summary>What <see cref="main"/> was before the renderer got a material of its own.</summary>
    Material? shared;

    /// <summary>
    /// The material as shared with other renderers: writes reach every user. Once <see cref="Material"/> has made a copy, this is the copy.
    /// </summary>
    [Authored]
    public Material? SharedMaterial
    {
        get => main;
        set
        {
            main = shared = value;
            owned = false;
        }
    }

    /// <summary>The renderer's own copy of the material, made on first access.</summary>
    public Material? Material
    {
        get
        {
            if (!owned && main != null)
            {
                main = main.Clone();
                owned = true;
            }
            return main;
        }
        set
        {
            main = value;
            owned = true;
        }
    }

    /// <summary>The main material, followed by the materials that draw over it.</summary>
    public IReadOnlyList<Material> SharedMaterials
    {
        get => main is null ? MoreMaterials : [main, .. MoreMaterials];
        set
        {
            SharedMaterial = value.Count > 0 ? value[0] : null;
            MoreMaterials = [.. value.Skip(1)];
        }
    }

    /// <summary>What the renderer draws with while it has no material. It is shared by all such renderers: clone it before writing to it.</summary>
    [LuaHidden]
    public virtual Material DefaultMaterial => Engine.Material.Picture;

    /// <summary>Drops the own material, with all that was written to it.</summary>
    public void RestoreSharedMaterial() => SharedMaterial = shared;

    [Authored]
    internal Material[] MoreMaterials
    {
        get;
        set => field = Array.FindAll(value, static m => m != null);
    } = [];

    /// <summary>The bounding box in world space.</summary>
    public virtual Bounds Bounds => new(Transform.Position, Vector3.Zero);

    [Authored]
    public int SortingOrder { get; set; }

    [Authored]
    public int SortingLayer { get; set; }

    [Authored]
    public int LightmapIndex { get; set; } = -1;

    [Authored]
    public Vector4 LightmapScaleOffset { get; set; } = new(1, 1, 0, 0);

    /// <summary>Sets a value for this renderer alone, overriding that of its material.</summary>
    public void SetOwnFloat(string property, float value) =>
        (OwnValues ??= new()).Set(PropertyIds.Of(property), new Vector4(value, 0, 0, 0));

    internal PropertyValues? OwnValues { get; private set; }

    /// <summary>The transform, cached when the renderer is enabled.</summary>
    internal Transform Place { get; private set; } = null!;

    internal override void OnTransformReplaced() => Place = Transform;

    protected override void OnEnabled()
    {
        Place = Transform;
        RendererList.Add(this);
    }

    protected override void OnDisabled() => RendererList.Remove(this);

    /// <summary>Adds the renderer to the list when the view can see it.</summary>
    internal abstract void Collect(DrawList list, in CameraView view);
    internal abstract void Draw(Painter painter, int part);

    void IDrawable.Draw(Painter painter, int part)
    {
        try
        {
            Draw(painter, part);
        }
        catch (Exception e)
        {
            Failures.Report(this, "drawing", e);
        }
    }

    /// <summary>Adds the renderer to the list as a picture, when the view can see the sphere around it.</summary>
    private protected void AddPicture(DrawList list, in CameraView view, Vector3 centre, float radius)
    {
        if (main is { Effect.CoversView: true } && main.GetFloat("_Transparency") <= 0)
            return; // a fully transparent overlay is skipped: drawing it would still cost every pixel of the view
        if (view.Sees(centre, radius, out float depth))
            list.Add(this, 0, SortingLayer, SortingOrder, main is null ? DrawList.Transparent : main.RenderQueue, depth);
    }
}
