/// <summary>Fills the list of the small map with copies of a template, one each interval, and hands each to a script.</summary>
[LuaVisible]
public partial class BigMapSamllMapList : Component
{
    [Authored]
    public GameObject? prefab;

    Transform? rootTf;
    LuaTableRef? dataTable;
    LuaFunctionRef? loadOverFunc;
    int listCount;
    int curIndex;
    float interval;

    /// <summary>When the last entry was made.</summary>
    float curTime;

    /// <param name="func">Called with the entry, the table, and the entry's index from 0.</param>
    public void InitData(Transform parent, LuaTableRef? table, LuaFunctionRef? func)
    {
        Release();
        rootTf = parent;
        dataTable = table;
        loadOverFunc = func;
        listCount = 0;
    }

    /// <summary>Destroys the entries and starts filling the list anew.</summary>
    public void LoadItem(int count, float interval)
    {
        if (rootTf == null)
            throw new InvalidOperationException("LoadItem needs the parent of InitData");
        for (int i = rootTf.ChildCount - 1; i >= 0; i--)
            Destroy(rootTf.GetChild(i).GameObject);
        this.interval = interval;
        listCount = count;
        curIndex = 0;
        curTime = Time.Now;
    }

    protected override void OnUpdate()
    {
        if (curIndex >= listCount || Time.Now - curTime <= interval || prefab == null || rootTf == null)
            return;
        curTime = Time.Now;
        GameObject entry = GameObject.Instantiate(prefab, rootTf);
        entry.Transform.LocalScale = Vector3.One;
        entry.Transform.LocalPosition = Vector3.Zero;
        loadOverFunc.Report(entry, dataTable, curIndex++);
    }

    protected override void OnDestroyed() => Release();

    void Release()
    {
        loadOverFunc?.Dispose();
        dataTable?.Dispose();
    }
}
