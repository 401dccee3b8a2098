using kq.res;

/// <summary>Keeps copies of the interface root's templates for reuse, and loads the templates itself. Main thread.</summary>
/// <param name="poolSize">The most idle copies, of all templates together; any more are destroyed.</param>
public class Pool2(int poolSize, Transform? parent)
{
    const string assetExt = ".vaskel";

    /// <summary>Templates by key: the bundle's path and the asset's name.</summary>
    readonly Dictionary<string, GameObject> gameAsset = [];

    /// <summary>Idle copies by key.</summary>
    readonly Dictionary<string, Queue<GameObject>> pool = [];

    /// <summary>The key of each copy, by its instance id.</summary>
    readonly Dictionary<int, string> idDic = [];

    /// <summary>Returns an idle or a new copy; logs an error and returns null when the template cannot be loaded.</summary>
    /// <param name="asset">The bundle's path without its extension.</param>
    public GameObject? Get(string asset, string assetName)
    {
        string key = asset + assetName;
        if (TakeIdle(key) is { } idle)
            return idle;
        if (TemplateOf(key, asset, assetName) is not { } template)
            return null;
        var copy = GameObject.Instantiate(template);
        AssetLoader2.Instance?.ReplaceUIShader(copy);
        UIResMonitor.Hold(copy, asset + assetExt);
        idDic[copy.InstanceId] = key;
        return copy;
    }

    /// <summary>Takes a copy back. An object that the pool has not made is destroyed.</summary>
    public void Release(GameObject obj)
    {
        if (!idDic.TryGetValue(obj.InstanceId, out string? key) || !obj.IsStaying || pool.Values.Sum(idle => idle.Count) >= poolSize)
        {
            idDic.Remove(obj.InstanceId);
            EngineObject.Destroy(obj);
            return;
        }
        obj.Transform.SetParent(parent, true);
        obj.Transform.LocalPosition = Vector3.Zero;
        if (!pool.TryGetValue(key, out var waiting))
            pool[key] = waiting = new();
        waiting.Enqueue(obj);
    }

    GameObject? TakeIdle(string key)
    {
        while (pool.TryGetValue(key, out var waiting) && waiting.TryDequeue(out var obj))
        {
            if (obj.IsStaying)
                return obj;
            idDic.Remove(obj.InstanceId);
        }
        return null;
    }

    GameObject? TemplateOf(string key, string asset, string assetName)
    {
        if (gameAsset.TryGetValue(key, out var known) && known != null)
            return known;
        if (AssetLoader2.Instance?.loadUIObject(asset + assetExt, assetName, typeof(GameObject)) is not GameObject template)
        {
            Log.Error(asset + "--" + assetName + "not find");
            return null;
        }
        AssetLoader2.Instance.ReplaceUIShader(template);
        return gameAsset[key] = template;
    }
}
