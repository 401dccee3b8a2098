/// <summary>
/// Reusable copies of one template below the object of a service. The copies are destroyed with the panel that they hang on.
/// </summary>
sealed class RewardPool<T>(string template, Predicate<T> isFree)
    where T : Component
{
    readonly List<T> pools = [];

    public readonly ServiceRoots roots = new();

    public Transform? root => roots.Current;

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
        order = Living.FindIndex(isFree);
        if (order >= 0)
        {
            pools[order].Transform.SetParent(parent, false);
            return pools[order];
        }
        if (TemplateCopies.Load<T>(template) is not { } made)
            return null;
        made.Transform.SetParent(parent, false);
        made.Transform.LocalScale = Vector3.One;
        made.Transform.LocalPosition = Vector3.Zero;
        pools.Add(made);
        order = pools.Count;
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
        roots.Clear();
        order = 0;
    }
}
