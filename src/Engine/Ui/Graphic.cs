namespace Engine;

public record struct UiVertex(Vector3 Position, Color Color, Vector2 Uv);

/// <summary>The mesh of an element while it is built.</summary>
public sealed class UiMesh
{
    public int VertexCount => throw new NotImplementedException();
    public int IndexCount => throw new NotImplementedException();
    public void Clear() => throw new NotImplementedException();
    public void AddVertex(Vector3 position, Color color, Vector2 uv) => throw new NotImplementedException();
    public void AddTriangle(int a, int b, int c) => throw new NotImplementedException();
    /// <summary>Four corners: bottom left, top left, top right, bottom right.</summary>
    public void AddQuad(ReadOnlySpan<UiVertex> corners) => throw new NotImplementedException();
    public UiVertex GetVertex(int index) => throw new NotImplementedException();
    public void SetVertex(int index, UiVertex vertex) => throw new NotImplementedException();
    /// <summary>Three vertices a triangle.</summary>
    public void GetTriangleStream(List<UiVertex> into) => throw new NotImplementedException();
    public void SetTriangleStream(IReadOnlyList<UiVertex> stream) => throw new NotImplementedException();
}

/// <summary>Changes the mesh of the graphic beside it; several run in component order.</summary>
public interface IMeshModifier
{
    void ModifyMesh(UiMesh mesh);
}

/// <summary>Can refuse a hit by place, for elements of any shape.</summary>
public interface IHitFilter
{
    bool IsHitValid(Vector2 screen, Camera? camera);
}

/// <summary>Base of all that is drawn on a canvas.</summary>
public abstract class Graphic : Component, IHitFilter
{
    [Authored] public Color Color { get; set; } = Color.White;
    /// <summary>Shared with whoever else uses it; null is the canvas's own.</summary>
    [Authored] public Material? Material { get; set; }
    [Authored] public bool RaycastTarget { get; set; } = true;
    /// <summary>What <see cref="PopulateMesh"/> is drawn with.</summary>
    public virtual Texture? MainTexture => null;
    public Canvas? Canvas => throw new NotImplementedException();
    public RectTransform Rect => throw new NotImplementedException();

    public void MarkVerticesDirty() => throw new NotImplementedException();
    public void MarkLayoutDirty() => throw new NotImplementedException();
    public event Action? VerticesDirty { add => throw new NotImplementedException(); remove => throw new NotImplementedException(); }
    /// <summary>Fills the mesh, in local units around the pivot. The size may not change here.</summary>
    protected virtual void PopulateMesh(UiMesh mesh) => throw new NotImplementedException();
    /// <summary>Builds the mesh now.</summary>
    public void Rebuild() => throw new NotImplementedException();
    public virtual bool IsHitValid(Vector2 screen, Camera? camera) => true;
}

public enum ImageType { Simple, Sliced, Tiled, Filled }
public enum FillMethod { Horizontal, Vertical, Radial90, Radial180, Radial360 }

public class Image : Graphic, ILayoutElement
{
    [Authored] public Sprite? Sprite { get; set; }
    public Sprite? OverrideSprite { get; set; }
    [Authored] public ImageType Type { get; set; }
    [Authored] public bool FillCenter { get; set; } = true;
    [Authored] public bool PreserveAspect { get; set; }
    [Authored] public FillMethod FillMethod { get; set; } = FillMethod.Radial360;
    /// <summary>0 to 3: the side or corner where filling begins.</summary>
    [Authored] public int FillOrigin { get; set; }
    [Authored] public bool FillClockwise { get; set; } = true;
    [Authored] public float FillAmount { get; set; } = 1;
    public override Texture? MainTexture => throw new NotImplementedException();
    public void SetNativeSize() => throw new NotImplementedException();
    public Rect PixelAdjustedRect => throw new NotImplementedException();

    public virtual float MinWidth => 0;
    public virtual float PreferredWidth => throw new NotImplementedException();
    public virtual float FlexibleWidth => -1;
    public virtual float MinHeight => 0;
    public virtual float PreferredHeight => throw new NotImplementedException();
    public virtual float FlexibleHeight => -1;
    public virtual int LayoutPriority => 0;
}

public class RawImage : Graphic
{
    [Authored] public Texture? Texture { get; set; }
    [Authored] public Rect UvRect { get; set; } = new(0, 0, 1, 1);
    public override Texture? MainTexture => Texture;
    public void SetNativeSize() => throw new NotImplementedException();
}
