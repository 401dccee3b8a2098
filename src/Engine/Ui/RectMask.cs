namespace Engine;

/// <summary>Clips the drawing and the hits of child elements to the mask's rectangle.</summary>
public sealed class RectMask : Component, IHitFilter
{
    public bool IsHitValid(Vector2 screen, Camera? camera) => ((RectTransform)Transform).ContainsScreenPoint(screen, camera);

    protected internal override bool NeedsRect => true;

    protected override void OnEnabled() => Transform.MarkTreeChanged();

    protected override void OnDisabled() => Transform.MarkTreeChanged();
}
