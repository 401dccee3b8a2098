using kq.res;

/// <summary>
/// The process-wide pool of interface parts. Every live copy holds what its bundle depends on. Stubs and lists name themselves as the user of
/// their copies: what a script has written, switched off or wired in a copy of one list is never seen in another panel.
/// </summary>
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
    public GameObject? LoadUI(string bundleName, string modelName) => LoadUI(bundleName, modelName, null);

    internal GameObject? LoadUI(string bundleName, string modelName, Component? user) =>
        Spawn(bundleName, user)
        ?? SpawnFirst(bundleName, AssetLoader2.Instance?.loadUIObject(bundleName, modelName, typeof(GameObject)), user);

    public GameObject? Load(string bundleName, string modelName) =>
        Spawn(bundleName) ?? SpawnFirst(bundleName, AssetLoader2.Instance?.LoadAssetSync(bundleName, modelName, typeof(GameObject)), null);

    public GameObject? Spawn(string id) => pool.Spawn(id);

    internal GameObject? Spawn(string id, Component? user) => pool.Spawn(id, user);

    public void AddPrefab(string id, GameObject? template) => pool.AddPrefab(id, template);

    public bool havePrefab(string id) => pool.havePrefab(id);

    public void Despawn(PoolGameObject? po) => pool.Despawn(po);

    public void Clear() => pool.Clear();

    GameObject? SpawnFirst(string bundleName, EngineObject? template, Component? user)
    {
        AddPrefab(bundleName, template as GameObject);
        return Spawn(bundleName, user);
    }

    static void OnSpawned(string key, GameObject copy)
    {
        if (copy.GetComponent<UIResMonitor>() == null)
            UIResMonitor.Hold(copy, key);
    }
}
