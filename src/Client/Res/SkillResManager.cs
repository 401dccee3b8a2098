using kq.res;

/// <summary>Copies of skill templates that wait, hidden, until a skill shows them.</summary>
public abstract class SkillResManager
{
    readonly Dictionary<string, GameObject> m_mapPreLoadPool = [];
    int m_nPreLoadCurCount;
    int m_nPreLoadTotalCount;

    /// <summary>Each name once, in the order of its first appearance.</summary>
    public List<string> CheckPreLoadRes(IEnumerable<string> names) => names.Distinct().ToList();

    /// <summary>Answers inside the call with the stored copy itself when the name is preloaded: it is not the caller's to destroy.</summary>
    public void LoadRes(string resName, LoadAssetCallback callback, object?[]? param = null)
    {
        if (m_mapPreLoadPool.TryGetValue(resName, out var copy))
            callback(copy, param);
        else
            Load(resName, callback, param);
    }

    /// <summary>Takes (name, <see cref="Action"/> for the end). A template that cannot be had counts as arrived.</summary>
    public void OnPreLoadReslLoadOver(EngineObject? template, object?[]? param)
    {
        string name = (string)param![0]!;
        if (template is GameObject model && model != null)
        {
            var copy = GameObject.Instantiate(model);
            copy.SetActive(false);
            Store(m_mapPreLoadPool, name, copy);
        }
        if (++m_nPreLoadCurCount == m_nPreLoadTotalCount)
            (param[1] as Action)?.Invoke();
    }

    public void ClearPreLoadRes()
    {
        foreach (var copy in m_mapPreLoadPool.Values)
            EngineObject.Destroy(copy);
        m_mapPreLoadPool.Clear();
    }

    protected void Begin(int count)
    {
        m_nPreLoadCurCount = 0;
        m_nPreLoadTotalCount = count;
    }

    protected abstract void Load(string resName, LoadAssetCallback callback, object?[]? param);
    protected abstract void Store(Dictionary<string, GameObject> pool, string name, GameObject copy);
}
