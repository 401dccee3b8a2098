namespace Engine;

/// <summary>A rim around the glyphs of the text on the same object, or shifted copies around any other graphic.</summary>
public class Outline : MeshEffect
{
    public override void ModifyMesh(UiMesh mesh)
    {
        if (GetComponent<Graphic>() is Text)
            return; // a label draws the rim itself, from the shape of its glyphs
        var (x, y) = (EffectDistance.X, EffectDistance.Y);
        mesh.AddBelow([new(x, y), new(x, -y), new(-x, y), new(-x, -y)], EffectColor, UseGraphicAlpha);
    }
}
