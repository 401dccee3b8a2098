/*
 * Draws one tinted quad over the element's rectangle, with UvRect choosing which part of the
 * texture it samples.
 */
namespace Engine;

/// <summary>A texture, or a plain colour without one.</summary>
public class RawImage : Graphic
{
    [Authored]
    public Texture? Texture { get; set; }

    [Authored]
    public Rect UvRect
    {
        get;
        set
        {
            if (field != value)
            {
                field = value;
                // The mesh holds the UV corners, so a new area shows only once the vertices are
                // rebuilt.
                MarkVerticesDirty();
            }
        }
    } = new(0, 0, 1, 1);
    public override Texture? MainTexture => Texture;

    public void SetNativeSize()
    {
        if (Texture == null)
            return;
        // A texture 256 wide with a UvRect width of 0.5 gives 128.
        Rect.SetSize(RectAxis.Horizontal, MathF.Round(Texture.Width * UvRect.Width));
        Rect.SetSize(RectAxis.Vertical, MathF.Round(Texture.Height * UvRect.Height));
    }

    protected override void PopulateMesh(UiMesh mesh) => mesh.AddQuad(Rect.Rect, new(UvRect.X, UvRect.Y, UvRect.XMax, UvRect.YMax), Color);
}
