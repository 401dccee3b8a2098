/// <summary>Colours the graphic beside it from top to bottom.</summary>
[Authored]
public sealed class Gradient : Component, IMeshModifier
{
    public Color topColor = Color.White;
    public Color bottomColor = Color.Black;

    public void ModifyMesh(UiMesh mesh)
    {
        if (!IsActive || mesh.VertexCount == 0) return;
        float low = float.MaxValue, high = float.MinValue;
        for (int i = 0; i < mesh.VertexCount; i++)
        {
            float y = mesh.GetVertex(i).Position.Y;
            (low, high) = (Math.Min(low, y), Math.Max(high, y));
        }
        // Keeps a flat mesh from dividing zero by zero; its vertices then get 0 and take
        // bottomColor.
        float height = Math.Max(high - low, float.Epsilon);
        for (int i = 0; i < mesh.VertexCount; i++)
        {
            var vertex = mesh.GetVertex(i);
            // Replaces the vertex's colour. With heights from 10 to 30, a vertex at 25 gives 0.75,
            // three quarters of the way to topColor.
            mesh.SetVertex(i, vertex with { Color = Color.Lerp(bottomColor, topColor, (vertex.Position.Y - low) / height) });
        }
    }
}
