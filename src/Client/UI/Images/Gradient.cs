/// <summary>Colours the graphic of its object with a gradient from top to bottom.</summary>
public sealed class Gradient : Component, IMeshModifier
{
    [Authored]
    public Color topColor
    {
        get;
        set
        {
            field = value;
            // The colours are only read in ModifyMesh, so a change shows once the mesh is built
            // again.
            Redraw();
        }
    } = Color.White;

    [Authored]
    public Color bottomColor
    {
        get;
        set
        {
            field = value;
            Redraw();
        }
    } = Color.Black;

    public void ModifyMesh(UiMesh mesh)
    {
        if (!IsActive || mesh.VertexCount == 0)
            return;
        // Starting at the opposite extremes lets the first vertex set both bounds.
        float low = float.MaxValue;
        float high = float.MinValue;
        for (int i = 0; i < mesh.VertexCount; i++)
        {
            float y = mesh.GetVertex(i).Position.Y;
            (low, high) = (Math.Min(low, y), Math.Max(high, y));
        }
        // A flat mesh has no height; the tiny minimum avoids zero divided by zero and gives every
        // vertex bottomColor.
        float height = Math.Max(high - low, float.Epsilon);
        for (int i = 0; i < mesh.VertexCount; i++)
        {
            var vertex = mesh.GetVertex(i);
            mesh.SetVertex(i, vertex with { Color = Color.Lerp(bottomColor, topColor, (vertex.Position.Y - low) / height) });
        }
    }

    protected override void OnEnabled() => Redraw();

    /// <summary>
    /// The rebuilt mesh passes ModifyMesh untouched while inactive, which brings back the graphic's
    /// own colours.
    /// </summary>
    protected override void OnDisabled() => Redraw();

    void Redraw() => GetComponent<Graphic>()?.MarkVerticesDirty();
}
