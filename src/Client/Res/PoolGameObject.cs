/// <summary>Ties a copy to the pool that made it.</summary>
[LuaHandle]
public partial class PoolGameObject : Component
{
    public IObjectPool? rootPool;

    /// <summary>When the copy was last given back.</summary>
    public float idleTm;

    /// <summary>Whether the copy is parked in its pool.</summary>
    public bool disposed;
    public int origLayer;

    /// <summary>How often the copy was handed out.</summary>
    public int uses;

    /// <summary>Gives the copy back to its pool; one without a pool is destroyed.</summary>
    [Callable]
    public void Dispose()
    {
        if (disposed)
            return;
        if (rootPool != null)
            rootPool.Despawn(this);
        else
            Destroy(GameObject);
    }

    [Callable]
    public void DoDispose() => Dispose();

    /// <summary>Gives this copy back when an object that holds it is given back.</summary>
    [Callable]
    public void OnDespawn() => Dispose();

    protected override void OnCreated() => origLayer = GameObject.Layer;

    protected override void OnDestroyed() => rootPool?.OnDestroy(GameObject);
}
