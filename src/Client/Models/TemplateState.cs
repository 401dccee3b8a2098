/// <summary>
/// The component on every pooled model that notes the template's values and, when the model is given back, undoes what the owner did to its
/// objects, renderers and animators. The pool calls <see cref="Restore"/> whoever gives the model back, also when the model only goes along
/// with the one it hangs on, so no owner has to tidy up. A component's "OnDespawn" only has to reset that component's own fields.
/// </summary>
public sealed class TemplateState : Component
{
    readonly List<Renderer> presentRenderers = [];
    int rootLayer;
    (GameObject Part, int Layer)[] layers = [];
    (Renderer Renderer, int Order, int SortingLayer, bool Shown)[] looks = [];
    (Animator Animator, float Speed)[] speeds = [];
    EffectDelay[] delays = [];

    internal void Restore()
    {
        World.EndAllFor(GameObject);
        GetComponent<Animator>()?.ClearRelays();
        EndPause();
        RestoreLayers();
        RestoreMaterials();
        RestoreLooks();
    }

    protected override void OnCreated()
    {
        rootLayer = GameObject.Layer;
        layers = Array.ConvertAll(All<Transform>(), part => (part.GameObject, part.GameObject.Layer));
        looks = Array.ConvertAll(
            All<Renderer>(),
            renderer => (renderer, renderer.SortingOrder, renderer.SortingLayer, renderer.GameObject.ActiveSelf)
        );
        speeds = Array.ConvertAll(All<Animator>(), animator => (animator, animator.Speed));
        delays = All<EffectDelay>();
    }

    T[] All<T>()
        where T : class => GetComponentsInChildren<T>(includeInactive: true);

    /// <summary>
    /// Restores the speeds of animators and resumes delays. Paused particles need nothing: they start anew when the model is shown again.
    /// </summary>
    void EndPause()
    {
        foreach (var (animator, speed) in speeds)
            if (animator != null)
                animator.Speed = speed;
        foreach (var delay in delays)
            delay.OnPause(false);
    }

    void RestoreLayers()
    {
        Layers.SetTree(GameObject, rootLayer); // objects that were added after the layers were noted get the root's layer
        foreach (var (part, layer) in layers)
            if (part != null)
                part.Layer = layer;
    }

    void RestoreMaterials()
    {
        GameObject.GetComponentsInChildren(presentRenderers, includeInactive: true);
        foreach (var renderer in presentRenderers)
            renderer.RestoreSharedMaterial();
        presentRenderers.Clear();
    }

    /// <summary>
    /// Restores sorting orders and shows hidden renderers. Otherwise a model that stood on a panel would be drawn over its next scene,
    /// orders that are added to an effect's own would add up, and a hidden unit would stay unseen for its next owner.
    /// </summary>
    void RestoreLooks()
    {
        foreach (var (renderer, order, sortingLayer, shown) in looks)
        {
            if (renderer == null)
                continue;
            renderer.SortingOrder = order;
            renderer.SortingLayer = sortingLayer;
            if (shown && renderer.GameObject != GameObject) // the pool shows and hides the model itself
                renderer.GameObject.SetActive(true);
        }
    }
}
