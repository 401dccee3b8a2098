using kq.res;

/// <summary>
/// Keeps copies that were given back, inactive below its holder object, and hands the last one out first. Copies and templates
/// that nobody wanted for <c>gcTime</c> seconds are dropped by a sweep. A component that names itself as the user gets only new copies and
/// those that it gave back itself; all who name none share theirs.
/// </summary>
public class CommonObjectPool : IObjectPool
{
    readonly Dictionary<string, List<PoolGameObject>> pools = [];
    readonly Dictionary<string, GameObject?> prefabs = [];

    /// <summary>When an id was last given back; absent while it is in use.</summary>
    readonly Dictionary<string, float> gcTimes = [];
    readonly Dictionary<int, string> idMaps = [];
    readonly Dictionary<string, int> idMaps_num = [];
    readonly GameObject root;
    readonly float gcTime;
    Action<string, GameObject>? onSpawn;
    Action<string, GameObject>? onDespawn;

    /// <param name="gcTime">The seconds after which idle copies are dropped; 0 keeps everything until <see cref="Clear"/>.</param>
    public CommonObjectPool(string name, float gcTime)
    {
        this.gcTime = gcTime;
        root = new GameObject("poolroot_" + name);
        GameObject.DontDestroyOnLoad(root);
        if (gcTime > 0)
            root.AddComponent<GCRunner>().run(this, gcTime * 0.5f);
    }

    public Action<string, GameObject>? OnSpawned
    {
        set => onSpawn = value;
    }
    public Action<string, GameObject>? OnDespawned
    {
        set => onDespawn = value;
    }

    public GameObject? Spawn(string id) => Spawn(id, null);

    internal GameObject? Spawn(string id, Component? user)
    {
        var po = TakeIdle(id, user) ?? Create(id);
        if (po == null)
            return null;
        var copy = po.GameObject;
        po.user = user;
        if (user is null)
            po.RestorePlace();
        po.rootPool = this;
        po.uses++;
        copy.SetActive(true);
        po.disposed = false;
        try
        {
            onSpawn?.Invoke(id, copy);
        }
        catch (Exception e)
        {
            LoggerHelper.Except(e, "on spawn :" + id);
        }
        gcTimes.Remove(id);
        return copy;
    }

    public bool havePrefab(string id) => prefabs.ContainsKey(id);

    public void AddPrefab(string id, GameObject? template)
    {
        if (template == null || havePrefab(id))
            return;
        AssetLoader2.Instance?.AddAssetRef(BundleOf(id));
        prefabs.Add(id, template);
    }

    public void Despawn(PoolGameObject? po)
    {
        if (po == null)
            return;
        if (root == null)
        {
            EngineObject.Destroy(po);
            return;
        }
        var copy = po.GameObject;
        if (!idMaps.TryGetValue(copy.InstanceId, out string? id))
        {
            EngineObject.Destroy(copy);
            return;
        }
        onDespawn?.Invoke(id, copy);
        if (!pools.TryGetValue(id, out var idle))
            pools[id] = idle = [];
        if (idle.Contains(po))
            return;
        po.disposed = true;
        copy.Transform.SetParent(root.Transform, false);
        copy.SetActive(true);
        copy.BroadcastMessage("OnDespawn"); // pooled copies inside go back to their own pools
        copy.SetActive(false);
        po.idleTm = Time.Now;
        idle.Add(po);
        gcTimes[id] = Time.Now;
    }

    public void OnDestroy(GameObject copy)
    {
        if (Forget(copy) is { } id)
            gcTimes[id] = Time.Now;
    }

    /// <summary>Drops idle copies and templates; copies in use stay with their owners.</summary>
    public void Clear()
    {
        foreach (var po in pools.Values.SelectMany(idle => idle))
            if (po != null)
                EngineObject.Destroy(po.GameObject);
        foreach (string id in prefabs.Keys)
            AssetLoader2.Instance?.ReleaseAssetRef(BundleOf(id));
        pools.Clear();
        prefabs.Clear();
        idMaps.Clear();
        idMaps_num.Clear();
        gcTimes.Clear();
    }

    /// <summary>Ends the pool with its holder object and all that is parked there.</summary>
    public void Destroy()
    {
        Clear();
        EngineObject.Destroy(root);
    }

    /// <summary>Sweeps the pool: drops the copies and templates that have been idle for too long.</summary>
    public void doGC()
    {
        LoggerHelper.Debug($"do gc:{gcTimes.Count},prefab count:{prefabs.Count}");
        foreach (string id in gcTimes.Where(entry => Time.Now - entry.Value > gcTime).Select(entry => entry.Key).ToList())
        {
            if (pools.Remove(id, out var idle))
                foreach (var po in idle)
                    if (po != null)
                    {
                        Forget(po.GameObject);
                        EngineObject.Destroy(po.GameObject);
                    }
            if (!prefabs.ContainsKey(id) || idMaps_num.GetValueOrDefault(id) != 0)
                continue;
            prefabs.Remove(id);
            AssetLoader2.Instance?.ReleaseAssetRef(BundleOf(id));
            gcTimes.Remove(id);
        }
    }

    static string BundleOf(string id) => id.ToLowerInvariant() + ".vaskel";

    PoolGameObject? TakeIdle(string id, Component? user)
    {
        if (!pools.TryGetValue(id, out var idle))
            return null;
        for (int i = idle.Count - 1; i >= 0; i--)
        {
            var po = idle[i];
            bool isOrphan = po.user is { IsStaying: false };
            if (!isOrphan && !ReferenceEquals(po.user, user))
                continue;
            idle.RemoveAt(i);
            if (isOrphan)
                EngineObject.Destroy(po.GameObject);
            // skip a copy that was destroyed before it was given back: it is gone at the end of this frame
            else if (po.IsStaying)
                return po;
        }
        return null;
    }

    PoolGameObject? Create(string id)
    {
        if (prefabs.GetValueOrDefault(id) is not { } template || template == null)
            return null;
        var copy = GameObject.Instantiate(template);
        var po = copy.GetComponent<PoolGameObject>() ?? copy.AddComponent<PoolGameObject>();
        po.NotePlace();
        idMaps[copy.InstanceId] = id;
        UpdateIdMapsNum(id, true);
        return po;
    }

    string? Forget(GameObject copy)
    {
        if (!idMaps.Remove(copy.InstanceId, out string? id))
            return null;
        UpdateIdMapsNum(id, false);
        return id;
    }

    void UpdateIdMapsNum(string id, bool add) => idMaps_num[id] = idMaps_num.GetValueOrDefault(id) + (add ? 1 : -1);
}
