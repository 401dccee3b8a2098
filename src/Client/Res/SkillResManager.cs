using kq.res;

/// <summary>Copies of skill templates that wait, hidden, until a skill shows them.</summary>
public abstract class SkillResManager
{
    /// <summary>A running preload: how many of its templates are still to come.</summary>
    protected sealed class PreLoad(int count)
    {
        public int Missing = count;
    }

    readonly Dictionary<string, GameObject> mapPreLoadPool = [];

    /// <summary>The preload that was begun last.</summary>
    PreLoad latest = new(0);

    /// <summary>Returns each name once, in the order of its first appearance.</summary>
    public List<string> CheckPreLoadRes(IEnumerable<string> names) => names.Distinct().ToList();

    /// <summary>
    /// Loads a template. For a preloaded name the callback gets the stored copy itself, inside the call, and must not destroy it.
    /// </summary>
    public void LoadRes(string resName, LoadAssetCallback callback, object?[]? param = null)
    {
        if (mapPreLoadPool.TryGetValue(resName, out var copy))
            callback(copy, param);
        else
            Load(resName, callback, param);
    }

    /// <summary>
    /// Stores a hidden copy of a preloaded template. The parameters are the name, the <see cref="Action"/> to call after the last template,
    /// and the preload; by default the latest, whose copies alone are stored. A template that cannot be loaded counts as arrived.
    /// </summary>
    public void OnPreLoadReslLoadOver(EngineObject? template, object?[]? param)
    {
        string name = (string)param![0]!;
        var preLoad = param.ElementAtOrDefault(2) as PreLoad ?? latest;
        if (preLoad == latest && template is GameObject model && model != null)
        {
            var copy = GameObject.Instantiate(model);
            copy.SetActive(false);
            Store(mapPreLoadPool, name, copy);
        }
        if (--preLoad.Missing == 0)
            (param[1] as Action)?.Invoke();
    }

    public void ClearPreLoadRes()
    {
        foreach (var copy in mapPreLoadPool.Values)
            EngineObject.Destroy(copy);
        mapPreLoadPool.Clear();
    }

    protected PreLoad Begin(int count) => latest = new(count);

    protected abstract void Load(string resName, LoadAssetCallback callback, object?[]? param);
    protected abstract void Store(Dictionary<string, GameObject> pool, string name, GameObject copy);
}
