namespace Engine;

/// <summary>One shifted copy below the graphic on the same object.</summary>
public class Shadow : MeshEffect
{
    public override void ModifyMesh(UiMesh mesh) => mesh.AddBelow([EffectDistance], EffectColor, UseGraphicAlpha);
}
