namespace Engine;

/// <summary>Lets a canvas take input; nested canvases need their own.</summary>
public sealed class GraphicRaycaster : Component
{
    /// <summary>Adds the elements of this canvas alone that lie at a screen point to the list, topmost first.</summary>
    public void Raycast(Vector2 screen, List<HitResult> into) => HitTest.Elements(screen, into, this);

    protected override void OnEnabled() => Transform.MarkTreeChanged();

    protected override void OnDisabled() => Transform.MarkTreeChanged();
}
