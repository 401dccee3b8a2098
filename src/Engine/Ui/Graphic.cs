namespace Engine;

/// <summary>Can refuse a hit by place, for elements of any shape. Asked on the element and on all above it.</summary>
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

    /// <summary>Shared with whoever else uses it; null is the canvas's own.</summary>
    [Authored]
    public Material? Material { get; set; }

    [Authored]
    public bool RaycastTarget { get; set; } = true;

    /// <summary>What <see cref="PopulateMesh"/> is drawn with.</summary>
    public virtual Texture? MainTexture => null;

    /// <summary>The nearest enabled one above.</summary>
    public Canvas? Canvas => Canvas.Above(Transform);
    public RectTransform Rect => (RectTransform)Transform;

    /// <summary>The mesh is built anew before the next drawing.</summary>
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
        if (IsActive && Transform is RectTransform rect)
            LayoutRebuilder.MarkForRebuild(rect);
    }

    /// <summary>The mesh is going to be built anew. Whoever listens may still change what it is built from.</summary>
    public event Action? VerticesDirty;

    /// <summary>Fills the mesh, in local units around the pivot. The size may not change here.</summary>
    protected virtual void PopulateMesh(UiMesh mesh) => mesh.AddQuad(Rect.Rect, new(0, 0, 1, 1), Color);

    /// <summary>Builds the mesh now.</summary>
    public void Rebuild()
    {
        dirty = true; // marks made on the way change nothing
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
        if (Transform is RectTransform rect)
            LayoutRebuilder.MarkForRebuild(rect);
    }

    protected override void OnRectChanged() => MarkVerticesDirty();

    protected override void OnParentChanged() => MarkLayoutDirty();

    protected override void OnAnimatedProperties()
    {
        MarkVerticesDirty();
        MarkLayoutDirty();
    }

    /// <summary>What a control lays over the colour while it is pressed or switched off.</summary>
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

    /// <summary>Local corners, four a quad.</summary>
    internal ReadOnlySpan<DrawVertex> Corners => corners.AsSpan(0, cornerCount);

    /// <summary>What the picture itself needs to be drawn with, when nobody chose a material.</summary>
    internal virtual Material? PictureMaterial => null;

    /// <summary>Texture of a quad by the whole part of its first u; only text has several.</summary>
    internal virtual bool HasPages => false;

    /// <summary>Switched off before its turn came.</summary>
    internal void Forget() => dirty = false;

    static readonly Stack<UiMesh> meshes = new();
    DrawVertex[] corners = [];
    int cornerCount;
    bool dirty;
}
