namespace Engine;

/// <summary>What outline and shadow share.</summary>
public abstract class MeshEffect : Component, IMeshModifier
{
    [Authored]
    public Color EffectColor
    {
        get;
        set => Set(ref field, value);
    } = new(0, 0, 0, 0.5f);

    [Authored]
    public Vector2 EffectDistance
    {
        get;
        set => Set(ref field, value);
    } = new(1, -1);

    [Authored]
    public bool UseGraphicAlpha
    {
        get;
        set => Set(ref field, value);
    } = true;

    public abstract void ModifyMesh(UiMesh mesh);

    protected override void OnEnabled() => GetComponent<Graphic>()?.MarkVerticesDirty();

    protected override void OnDisabled() => GetComponent<Graphic>()?.MarkVerticesDirty();

    void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        if (IsActive)
            GetComponent<Graphic>()?.MarkVerticesDirty();
    }
}

/// <summary>A rim around the glyphs of the text beside it, or shifted copies around any other graphic.</summary>
public class Outline : MeshEffect
{
    public override void ModifyMesh(UiMesh mesh)
    {
        if (GetComponent<Graphic>() is Text)
            return; // draws the rim itself, from the shape of its glyphs
        var (x, y) = (EffectDistance.X, EffectDistance.Y);
        mesh.AddBelow([new(x, y), new(x, -y), new(-x, y), new(-x, -y)], EffectColor, UseGraphicAlpha);
    }
}

/// <summary>One shifted copy below the graphic beside it.</summary>
public class Shadow : MeshEffect
{
    public override void ModifyMesh(UiMesh mesh) => mesh.AddBelow([EffectDistance], EffectColor, UseGraphicAlpha);
}
