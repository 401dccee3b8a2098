using kq.res;

public class SuperSkillResManager : SkillResManager
{
    public const int LAYER = 8;

    /// <summary>Loads a model through the model pool; takes path, layer, callback and parameters. Set at start-up.</summary>
    public static Action<string, int, LoadAssetCallback, object?[]?>? LoadModel;

    static SuperSkillResManager? inst;

    public static SuperSkillResManager GetInst() => inst ??= new SuperSkillResManager();

    protected override void Load(string resName, LoadAssetCallback callback, object?[]? param) =>
        LoadModel?.Invoke("superskill/" + resName, LAYER, callback, param);

    /// <summary>Stores a preloaded copy; the first copy of a name stays.</summary>
    protected override void Store(Dictionary<string, GameObject> pool, string name, GameObject copy) => pool.TryAdd(name, copy);
}
