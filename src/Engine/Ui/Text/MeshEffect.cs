/*
 * Holds the settings that mesh effects share, and marks the graphic on the same object for a new
 * mesh when an active effect changes or is switched on or off.
 */
namespace Engine;

/// <summary>The base of <see cref="Outline"/> and <see cref="Shadow"/>.</summary>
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
        // Setting an equal value again, even in each frame, costs no rebuild.
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        // An inactive effect only stores the value; OnEnabled marks the graphic later, so the
        // change still shows.
        if (IsActive)
            GetComponent<Graphic>()?.MarkVerticesDirty();
    }
}
