/// <summary>
/// Keeps components for reuse, and hands out the one that has waited longest. Idle entries are only moved below the pool's parent: whether
/// they are visible there is up to that object. Main thread.
/// </summary>
/// <param name="poolSize">The most idle entries; any more are destroyed.</param>
public class Pool<T>(int poolSize, Transform? parent)
    where T : Component
{
    public delegate T? Action2();

    /// <summary>Makes an entry when none is idle.</summary>
    public Action2? OnNew;

    /// <summary>Called with an entry for which there is no room, before it is destroyed.</summary>
    public Action<T>? OnDestroy;

    readonly Queue<T> pool = new();

    /// <summary>Returns an idle or a new entry; null when none is idle and none can be made.</summary>
    public T? Get()
    {
        while (pool.TryDequeue(out var entry))
            if (entry.IsStaying)
                return entry;
        return OnNew?.Invoke();
    }

    public void Release(T entry)
    {
        if (!entry.IsStaying)
            return;
        if (pool.Count >= poolSize)
        {
            OnDestroy?.Invoke(entry);
            EngineObject.Destroy(entry.GameObject);
            return;
        }
        entry.Transform.SetParent(parent, true);
        pool.Enqueue(entry);
    }
}
