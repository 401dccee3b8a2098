/// <summary>Draws nothing and catches touches.</summary>
[LuaVisible("Empty4Raycast")]
public partial class Empty4Raycast : Graphic
{
    protected override void PopulateMesh(UiMesh mesh) => mesh.Clear();
}
