/// <summary>
/// On every pooled model: gives its renderers their template's sorting back at the give-back. Else a model that stood on a panel would be
/// drawn over its next scene, and orders that are added to an effect's own would add up.
/// </summary>
public sealed class TemplateSorting : Component
{
    (Renderer Renderer, int Order, int Layer)[] authored = [];

    [Callable]
    public void OnDespawn()
    {
        foreach (var (renderer, order, layer) in authored)
        {
            renderer.SortingOrder = order;
            renderer.SortingLayer = layer;
        }
    }

    protected override void OnCreated() =>
        authored = Array.ConvertAll(
            GetComponentsInChildren<Renderer>(includeInactive: true),
            renderer => (renderer, renderer.SortingOrder, renderer.SortingLayer)
        );
}
