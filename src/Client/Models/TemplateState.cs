/// <summary>
/// The component on every pooled model that notes the template's values and, when the model is given back, undoes what the owner did to its
/// objects, renderers and animators. The pool calls <see cref="Restore"/> whoever gives the model back, also when the model only goes along
/// with the one it hangs on, so no owner has to tidy up. A component's "OnDespawn" only has to reset that component's own fields.
/// </summary>
public sealed class TemplateState : Component
{
    readonly List<Renderer> presentRenderers = [];
    int rootLayer;

    /// <summary>All objects below the model's root, parents first.</summary>
    Part[] parts = [];
    (Renderer Renderer, int Order, int SortingLayer)[] looks = [];
    (Animator Animator, float Speed)[] speeds = [];
    EffectDelay[] delays = [];

    internal void Restore()
    {
        World.EndAllFor(GameObject);
        GetComponent<Animator>()?.ClearRelays();
        EndPause();
        RestoreParts();
        RestoreMaterials();
        RestoreOrders();
    }

    protected override void OnCreated()
    {
        rootLayer = GameObject.Layer;
        parts = [.. All<Transform>().Where(part => part != Transform).Select(part => new Part(part))];
        looks = Array.ConvertAll(All<Renderer>(), renderer => (renderer, renderer.SortingOrder, renderer.SortingLayer));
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

    /// <summary>Restores layers, places and what is shown. The root's place and visibility are the pool's business.</summary>
    void RestoreParts()
    {
        Layers.SetTree(GameObject, rootLayer); // objects that were added after the parts were noted get the root's layer
        foreach (var part in parts)
            part.Restore();
    }

    void RestoreMaterials()
    {
        GameObject.GetComponentsInChildren(presentRenderers, includeInactive: true);
        foreach (var renderer in presentRenderers)
            renderer.RestoreSharedMaterial();
        presentRenderers.Clear();
    }

    /// <summary>
    /// Restores sorting orders. Otherwise a model that stood on a panel would be drawn over its next scene, and orders that are added to an
    /// effect's own would add up.
    /// </summary>
    void RestoreOrders()
    {
        foreach (var (renderer, order, sortingLayer) in looks)
        {
            if (renderer == null)
                continue;
            renderer.SortingOrder = order;
            renderer.SortingLayer = sortingLayer;
        }
    }

    /// <summary>An object of the template, as it was when the copy was first handed out.</summary>
    sealed class Part(Transform place)
    {
        readonly int layer = place.GameObject.Layer;
        readonly bool shown = place.GameObject.ActiveSelf;
        readonly Vector3 position = place.LocalPosition;
        readonly Quaternion rotation = place.LocalRotation;
        readonly Vector3 scale = place.LocalScale;

        /// <summary>Where an interface element hangs on its anchors: its local position follows from its parent's size.</summary>
        readonly Vector2? anchored = (place as RectTransform)?.AnchoredPosition;

        public void Restore()
        {
            if (place == null)
                return;
            place.GameObject.Layer = layer;
            place.GameObject.SetActive(shown);
            place.LocalRotation = rotation;
            place.LocalScale = scale;
            if (anchored is { } at)
                ((RectTransform)place).AnchoredPosition = at;
            else
                place.LocalPosition = position;
        }
    }
}
