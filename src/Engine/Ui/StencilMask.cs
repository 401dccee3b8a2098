namespace Engine;

/// <summary>Clips the drawing and the hits of child elements to the shape of the graphic on the same object.</summary>
public sealed class StencilMask : Component, IHitFilter
{
    [Authored]
    public bool ShowGraphic
    {
        get;
        set
        {
            if (field != value)
            {
                field = value;
                GameObject?.Transform.MarkTreeChanged();
            }
        }
    } = true;

    public bool IsHitValid(Vector2 screen, Camera? camera) => ((RectTransform)Transform).ContainsScreenPoint(screen, camera);

    protected internal override bool NeedsRect => true;

    protected override void OnEnabled() => Transform.MarkTreeChanged();

    protected override void OnDisabled() => Transform.MarkTreeChanged();
}
