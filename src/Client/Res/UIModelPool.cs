using kq.res;

/// <summary>The process-wide pool of interface parts. Every live copy holds what its bundle depends on.</summary>
[LuaVisible("UIModelPool")]
public class UIModelPool
{
    static UIModelPool? inst;
    readonly CommonObjectPool pool = new("ui", 30);

    UIModelPool() => pool.OnSpawned = OnSpawned;

    public static UIModelPool GetInst() => inst ??= new UIModelPool();

    /// <summary>
    /// Destroys the pool for a restart, since its copies are bound to scripts that are gone. The next use makes a new pool.
    /// </summary>
    [LuaHidden]
    public static void Dispose()
    {
        inst?.pool.Destroy();
        inst = null;
    }

    /// <summary>A copy from the pool, or of the template, which is loaded when it is first needed.</summary>
    public GameObject? LoadUI(string bundleName, string modelName) =>
        Spawn(bundleName) ?? SpawnNew(bundleName, AssetLoader2.Instance?.loadUIObject(bundleName, modelName, typeof(GameObject)));

    public GameObject? Load(string bundleName, string modelName) =>
        Spawn(bundleName) ?? SpawnNew(bundleName, AssetLoader2.Instance?.LoadAssetSync(bundleName, modelName, typeof(GameObject)));

    public GameObject? Spawn(string id) => pool.Spawn(id);

    public void AddPrefab(string id, GameObject? template) => pool.AddPrefab(id, template);

    public bool havePrefab(string id) => pool.havePrefab(id);

    public void Despawn(PoolGameObject? po) => pool.Despawn(po);

    public void Clear() => pool.Clear();

    GameObject? SpawnNew(string bundleName, EngineObject? template)
    {
        AddPrefab(bundleName, template as GameObject);
        return Spawn(bundleName);
    }

    static void OnSpawned(string key, GameObject copy)
    {
        if (copy.GetComponent<UIResMonitor>() == null)
            UIResMonitor.Hold(copy, key);
    }
}
