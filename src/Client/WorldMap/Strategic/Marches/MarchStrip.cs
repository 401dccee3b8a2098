/*
 * Keeps one scene object and one mesh, and each Draw refills that mesh, so a new strip replaces
 * the last.
 */
namespace SLG;

/// <summary>The mesh form of a march line: one narrow quad on an object of its own.</summary>
sealed class MarchStrip
{
    const float HalfWidth = 0.05f;

    readonly Mesh pathGridMesh = new();

    public MarchStrip()
    {
        var pathGrid = new GameObject("pathgrid") { Layer = Layers.SlgMap };
        pathGrid.Transform.LocalScale = new Vector3(1, 1, -1);
        pathGrid.AddComponent<MeshFilter>().Mesh = pathGridMesh;
        pathGrid.AddComponent<MeshRenderer>().SharedMaterial = Assets.BuiltIn<Material>("New Material");
    }

    public void Draw(Vector3 from, Vector3 to, Color color)
    {
        var way = to - from;
        // The angle is measured from the y axis: a way of (3, 4) gives sin 0.6, cos 0.8 and toLeft
        // (-0.04, 0.03), while equal ends give angle 0.
        var (sin, cos) = MathF.SinCos(MathF.Atan2(way.X, way.Y));
        var toLeft = new Vector3(-cos, sin, 0) * HalfWidth;
        pathGridMesh.Clear();
        pathGridMesh.Vertices = [from + toLeft, to + toLeft, to - toLeft, from - toLeft];
        pathGridMesh.Triangles = [0, 1, 2, 0, 2, 3];
        // U falls from 1 at the start to 0 at the target, whatever the length.
        pathGridMesh.Uv = [new(1, 0), new(0, 0), new(0, 1), new(1, 1)];
        pathGridMesh.Colors = [color, color, color, color];
        pathGridMesh.Apply();
    }
}
