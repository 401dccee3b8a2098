/// <summary>
/// Reusable copies of one template, for a service whose component may lie in several panels. The copies hang on the panel that serves now, and
/// are destroyed with it.
/// </summary>
sealed class RewardPool<T>(string template, Predicate<T> isFree)
    where T : Component
{
    readonly List<T> pools = [];

    /// <summary>The objects of the service's components, in the order in which these started.</summary>
    readonly List<Transform> hosts = [];

    /// <summary>
    /// The object of the component that started last, of those in open panels. A panel often gives its reward in the moment in which it closes.
    /// Null when no panel is left.
    /// </summary>
    public Transform? root
    {
        get
        {
            hosts.RemoveAll(host => !host.IsStaying);
            return hosts.FindLast(IsShown) ?? hosts.LastOrDefault();
        }
    }

    /// <summary>The index of the copy taken last.</summary>
    public int index { get; private set; }

    /// <summary>The index of the copy taken last; for a new copy, its index plus 1.</summary>
    public int order { get; private set; }

    public int BusyCount => Living.Count(copy => !isFree(copy));

    List<T> Living
    {
        get
        {
            pools.RemoveAll(copy => !copy.IsStaying);
            return pools;
        }
    }

    public void AddHost(Transform host) => hosts.Add(host);

    /// <summary>Returns a copy in the panel that serves now.</summary>
    public T? Take() => Take(root);

    /// <summary>
    /// Returns the first free copy, else a new one, below this parent. Logs an error and returns null when parent or template is missing.
    /// </summary>
    public T? Take(Transform? parent)
    {
        if (parent == null)
        {
            LoggerHelper.Error($"no open panel has the service that shows {template}");
            return null;
        }
        int free = Living.FindIndex(isFree);
        if (free >= 0)
        {
            index = order = free;
            pools[free].Transform.SetParent(parent, false);
            return pools[free];
        }
        if (TemplateCopies.Load<T>(template) is not { } made)
            return null;
        made.Transform.SetParent(parent, false);
        made.Transform.LocalScale = Vector3.One;
        made.Transform.LocalPosition = Vector3.Zero;
        index = pools.Count;
        order = index + 1;
        pools.Add(made);
        return made;
    }

    public void HideAll()
    {
        foreach (var copy in Living)
            copy.GameObject.SetActive(false);
    }

    public void DestroyAll()
    {
        for (int i = Living.Count - 1; i >= 0; i--)
            EngineObject.Destroy(pools[i].GameObject);
        pools.Clear();
    }

    public void Reset()
    {
        DestroyAll();
        hosts.Clear();
        index = 0;
        order = 0;
    }

    static bool IsShown(Transform host) =>
        host.GameObject.ActiveInHierarchy && host.GameObject.GetComponentInParent<CanvasFade>() is not { IsFadingOff: true };
}
