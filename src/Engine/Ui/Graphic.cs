namespace Engine;

/// <summary>
/// A filter that can refuse a hit by its position, for elements of any shape. Asked on the element and on all objects above it.
/// </summary>
public interface IHitFilter
{
    bool IsHitValid(Vector2 screen, Camera? camera);
}

/// <summary>Base of all that is drawn on a canvas.</summary>
public abstract class Graphic : Component, IHitFilter
{
    [Authored]
    public Color Color
    {
        get;
        set
        {
            if (field != value)
            {
                field = value;
                MarkVerticesDirty();
            }
        }
    } = Color.White;

    /// <summary>The material, shared with whoever else uses it; null means the canvas's default.</summary>
    [Authored]
    public Material? Material { get; set; }

    [Authored]
    public bool RaycastTarget { get; set; } = true;

    /// <summary>The texture that the mesh of <see cref="PopulateMesh"/> is drawn with.</summary>
    public virtual Texture? MainTexture => null;

    /// <summary>The nearest enabled canvas on the object or above it.</summary>
    public Canvas? Canvas => Canvas.Above(Transform);
    public RectTransform Rect => (RectTransform)Transform;
    protected internal override bool NeedsRect => true;

    /// <summary>Marks the mesh for a rebuild before the next drawing.</summary>
    public void MarkVerticesDirty()
    {
        VerticesDirty?.Invoke();
        if (dirty || !IsActive)
            return;
        dirty = true;
        CanvasFrame.Await(this);
    }

    public void MarkLayoutDirty()
    {
        if (IsActive)
            LayoutRebuilder.MarkForRebuild(Rect);
    }

    /// <summary>Raised when the mesh is marked for a rebuild. A listener may still change what the mesh is built from.</summary>
    public event Action? VerticesDirty;

    /// <summary>Fills the mesh, in local units around the pivot. The size may not change here.</summary>
    protected virtual void PopulateMesh(UiMesh mesh) => mesh.AddQuad(Rect.Rect, new(0, 0, 1, 1), Color);

    /// <summary>Builds the mesh now.</summary>
    public void Rebuild()
    {
        dirty = true; // marks made during the rebuild are ignored
        var mesh = meshes.Count > 0 ? meshes.Pop() : new UiMesh();
        try
        {
            PopulateMesh(mesh);
            foreach (var c in GameObject.Components)
                if (c is IMeshModifier modifier && c.IsActive)
                    modifier.ModifyMesh(mesh);
            mesh.Compile(ref corners, out cornerCount, Tint);
        }
        finally
        {
            dirty = false;
            mesh.Clear();
            meshes.Push(mesh);
        }
    }

    public virtual bool IsHitValid(Vector2 screen, Camera? camera) => true;

    protected override void OnEnabled()
    {
        MarkVerticesDirty();
        MarkLayoutDirty();
        Transform.MarkTreeChanged();
    }

    protected override void OnDisabled()
    {
        Transform.MarkTreeChanged();
        LayoutRebuilder.MarkForRebuild(Rect);
    }

    protected override void OnRectChanged() => MarkVerticesDirty();

    protected override void OnParentChanged() => MarkLayoutDirty();

    protected override void OnAnimatedProperties()
    {
        MarkVerticesDirty();
        MarkLayoutDirty();
    }

    /// <summary>The factor on the colour by which a control shows that it is pressed or disabled.</summary>
    internal Color Tint
    {
        get;
        set
        {
            if (field != value)
            {
                field = value;
                MarkVerticesDirty();
            }
        }
    } = Color.White;

    /// <summary>The vertices of the mesh in local space, four for each quad.</summary>
    internal ReadOnlySpan<DrawVertex> Corners => corners.AsSpan(0, cornerCount);

    /// <summary>The material that the picture itself needs, used when <see cref="Material"/> is not set.</summary>
    internal virtual Material? PictureMaterial => null;

    /// <summary>Whether each quad chooses its glyph page by the whole part of its first u; only text has several textures.</summary>
    internal virtual bool HasPages => false;

    /// <summary>Clears the dirty mark of a graphic that was disabled before its rebuild.</summary>
    internal void Forget() => dirty = false;

    static readonly Stack<UiMesh> meshes = new();
    DrawVertex[] corners = [];
    int cornerCount;
    bool dirty;
}
