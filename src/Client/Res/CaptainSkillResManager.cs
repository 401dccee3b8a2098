using kq.res;

/// <summary>
/// Preloads and loads the templates of captain skills. Nothing here uses it; templates are loaded through <see cref="AssetLoader2"/>
/// when they are needed.
/// </summary>
public class CaptainSkillResManager : SkillResManager
{
    static CaptainSkillResManager? inst;

    public static CaptainSkillResManager GetInst() => inst ??= new CaptainSkillResManager();

    public void PreLoadRes(IEnumerable<string> names, Action? loadOver)
    {
        ClearPreLoadRes();
        var wanted = CheckPreLoadRes(names);
        var preLoad = Begin(wanted.Count);
        if (wanted.Count == 0)
            loadOver?.Invoke();
        foreach (string name in wanted)
            Load(name, OnPreLoadReslLoadOver, [name, loadOver, preLoad]);
    }

    protected override void Load(string resName, LoadAssetCallback callback, object?[]? param) =>
        AssetLoader2.Instance?.LoadAsset(
            "captainskill/" + resName.ToLowerInvariant() + ".vaskel",
            resName,
            typeof(GameObject),
            callback,
            param
        );

    protected override void Store(Dictionary<string, GameObject> pool, string name, GameObject copy) => pool[name] = copy;
}
