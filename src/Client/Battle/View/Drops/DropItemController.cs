using kq.res;

/// <summary>Makes the loot of one battle, and pools its models, flying icons and labels. Main thread only.</summary>
public class DropItemController
{
    public const string ICON_BUNDLE = "prefab/Blood/DropItem.vaskel";
    public const string ICON_ASSET = "DropItem";

    /// <summary>The loot that is out, the oldest first.</summary>
    public readonly List<DropItem3D> itemList = [];

    /// <summary>Templates by the path of their bundle.</summary>
    readonly Dictionary<string, GameObject> objDic = [];
    readonly List<DropItem3D> unuseItemList = [];
    readonly List<GameObject> unuseIconList = [];
    readonly List<DropItemPropText> unusePropTextList = [];

    public DropItemController()
    {
        controllerGo = new GameObject("DropItemController");
        controllerGo.SetActive(false);
        GameObject.DontDestroyOnLoad(controllerGo);
    }

    /// <summary>The parent of the pooled objects; inactive, so that all of them are hidden.</summary>
    public GameObject controllerGo { get; }

    /// <summary>Returns an item that waits for its <see cref="DropItem3D.DropOut"/>; null when there is no such model.</summary>
    public DropItem3D? Create(string modelName, string atlas, string iconName, int type, int num, float delay, bool hasChat)
    {
        if (GetDropItem(modelName) is not { } item)
            return null;
        item.modelName = modelName;
        item.atlasName = atlas;
        item.iconName = iconName;
        item.type = type;
        item.num = num;
        item.delay = delay;
        item.hasChat = hasChat;
        item.Begin(this);
        itemList.Add(item);
        return item;
    }

    public void CollectAllItem()
    {
        foreach (var item in itemList)
            item.FlyOut();
    }

    public void RecoverAllItem()
    {
        while (itemList.Count > 0)
            itemList[0].ProcessEnd();
    }

    public void Dispose()
    {
        RecoverAllItem();
        objDic.Clear();
        unuseItemList.Clear();
        unuseIconList.Clear();
        unusePropTextList.Clear();
        EngineObject.Destroy(controllerGo);
    }

    /// <summary>Returns a template of the loot; null when it cannot be loaded.</summary>
    internal static GameObject? LoadTemplate(string bundle, string asset) =>
        AssetLoader2.Instance?.loadUIObject(bundle.ToLowerInvariant(), asset, typeof(GameObject)) as GameObject;

    /// <summary>The picture of a flying icon.</summary>
    internal static Image? ImageOf(GameObject icon) => icon.Transform.Find("icon")?.GameObject.GetComponent<Image>();

    internal GameObject? TakeIcon() => Take(unuseIconList, 0) ?? NewCopy(ICON_BUNDLE, ICON_ASSET);

    internal DropItemPropText? TakePropText() =>
        Take(unusePropTextList, 0) ?? NewCopy("prefab/Blood/DropItemPropText.vaskel", "DropItemPropText")?.GetOrAdd<DropItemPropText>();

    /// <summary>Takes an item back, with the icon and the label that it has.</summary>
    internal void Recover(DropItem3D item, GameObject? icon, DropItemPropText? label)
    {
        itemList.Remove(item);
        if (label != null && Park(label.GameObject))
            unusePropTextList.Add(label);
        if (icon != null && Park(icon))
            unuseIconList.Add(icon);
        if (Park(item.GameObject))
            unuseItemList.Add(item);
    }

    static T? Take<T>(List<T> pool, int index)
        where T : class
    {
        if (index < 0 || index >= pool.Count)
            return null;
        var taken = pool[index];
        pool.RemoveAt(index);
        return taken;
    }

    DropItem3D? GetDropItem(string modelName) =>
        Take(unuseItemList, unuseItemList.FindIndex(item => item.modelName == modelName))
        ?? NewCopy($"prefab/DropItem/{modelName}.vaskel", modelName)?.GetOrAdd<DropItem3D>();

    GameObject? NewCopy(string bundle, string asset) => GetObject(bundle, asset) is { } template ? GameObject.Instantiate(template) : null;

    /// <summary>
    /// Returns a template from the cache, or loads it. A template that could not be loaded is asked for again the next time.
    /// </summary>
    GameObject? GetObject(string bundle, string asset)
    {
        if (objDic.TryGetValue(bundle, out var known) && known != null)
            return known;
        return LoadTemplate(bundle, asset) is { } loaded ? objDic[bundle] = loaded : null;
    }

    /// <summary>
    /// Hides an object below <see cref="controllerGo"/>, or destroys it when either is going. Returns whether the object can be used again.
    /// </summary>
    bool Park(GameObject used)
    {
        if (!used.IsStaying || !controllerGo.IsStaying)
        {
            EngineObject.Destroy(used);
            return false;
        }
        World.EndAllFor(used);
        used.Transform.SetParent(controllerGo.Transform, false);
        return true;
    }
}
