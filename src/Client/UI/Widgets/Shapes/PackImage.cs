/// <summary>
/// Stretches the last quad of the image beside it over the image's whole rectangle: a sprite without its empty rim.
/// Nothing here uses it; kept for templates, which can name it.
/// </summary>
public class PackImage : Component, IMeshModifier
{
    /// <summary>Returns left, bottom, right and top of the image. The sprite's aspect ratio is never kept.</summary>
    public Vector4 GetDrawingDimensions(bool shouldPreserveAspect)
    {
        var rect = GetComponent<Image>()?.PixelAdjustedRect ?? GameObject.Rect!.Rect;
        return new Vector4(rect.X, rect.Y, rect.XMax, rect.YMax);
    }

    public void ModifyMesh(UiMesh mesh)
    {
        int index = mesh.VertexCount - 4;
        if (index < 0)
            return;
        var edges = GetDrawingDimensions(false);
        ReadOnlySpan<Vector2> corners = [new(edges.X, edges.Y), new(edges.X, edges.W), new(edges.Z, edges.W), new(edges.Z, edges.Y)];
        foreach (var corner in corners)
        {
            mesh.SetVertex(index, mesh.GetVertex(index) with { Position = new Vector3(corner, 0) });
            index++;
        }
    }

    protected override void OnEnabled() => GetComponent<Graphic>()?.MarkVerticesDirty();

    protected override void OnDisabled() => GetComponent<Graphic>()?.MarkVerticesDirty();
}
