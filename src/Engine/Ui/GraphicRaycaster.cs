namespace Engine;

/// <summary>Lets a canvas take input; nested ones need their own.</summary>
public sealed class GraphicRaycaster : Component
{
    /// <summary>The elements of this canvas alone at a screen point, topmost first.</summary>
    public void Raycast(Vector2 screen, List<HitResult> into) => HitTest.Elements(screen, into, this);

    protected override void OnEnabled() => Transform.MarkTreeChanged();

    protected override void OnDisabled() => Transform.MarkTreeChanged();
}
