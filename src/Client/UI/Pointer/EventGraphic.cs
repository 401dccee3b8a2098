namespace uiext;

/// <summary>Draws nothing and catches every pointer in its rectangle.</summary>
public sealed class EventGraphic : Graphic
{
    protected override void PopulateMesh(UiMesh mesh) { }
}
