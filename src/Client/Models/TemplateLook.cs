/// <summary>
/// On every pooled model: at the give-back its renderers get their template's sorting back, and those that were hidden since are shown.
/// Else a model that stood on a panel would be drawn over its next scene, orders that are added to an effect's own would add up, and a
/// hidden unit would stay unseen for its next owner.
/// </summary>
public sealed class TemplateLook : Component
{
    (Renderer Renderer, int Order, int Layer, bool Shown)[] authored = [];

    [Callable]
    public void OnDespawn()
    {
        foreach (var (renderer, order, layer, shown) in authored)
        {
            if (renderer == null)
                continue;
            renderer.SortingOrder = order;
            renderer.SortingLayer = layer;
            // The model itself is the pool's to show: a weapon is parked by now, and hears of its holder's give-back afterwards.
            if (shown && renderer.GameObject != GameObject)
                renderer.GameObject.SetActive(true);
        }
    }

    protected override void OnCreated() =>
        authored = Array.ConvertAll(
            GetComponentsInChildren<Renderer>(includeInactive: true),
            renderer => (renderer, renderer.SortingOrder, renderer.SortingLayer, renderer.GameObject.ActiveSelf)
        );
}
