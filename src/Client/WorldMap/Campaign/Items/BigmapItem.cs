using kq.bigmap;
using static BigMapItemManager;

/// <summary>Something on the campaign map: an empty holder at its place, which has a child only while it is near the screen.</summary>
[LuaVisible]
public class BigmapItem
{
    [LuaVisible]
    public enum ItemType
    {
        None,
        Map,
        City,
        Effect,
    }

    public ItemType type { get; internal init; }
    public PrefabType prefabType { get; internal init; }
    public string name { get; internal init; } = "";

    /// <summary>The holder; null once the item is disposed.</summary>
    public GameObject? go { get; private set; }
    public GameObject? childGo { get; private set; }
    public bool isLoad => childGo != null;

    /// <summary>False while the item is hidden.</summary>
    public bool isNeedLoadChild { get; private set; } = true;

    internal IMapConfig? config { get; init; }
    internal object?[] loadParams { get; init; } = [];
    internal GameObject? prefab { get; init; }

    /// <summary>Sets a new child up.</summary>
    internal Action<BigmapItem>? loadGoFunc { get; init; }
    internal LuaFunctionRef? loadOverLuaFunc { get; init; }

    /// <summary>Tells the streamer that the item may have come near the screen, or left it.</summary>
    internal Action? moved { get; init; }

    /// <summary>The graphic of the last child, even after that child has gone back to the pool.</summary>
    internal Graphic? param { get; set; }

    /// <summary>The colour that was set last on a territory, for each of its later children.</summary>
    internal Color? keptColor { get; set; }

    /// <summary>The id of a territory's city, by which the pool knows the territory; 0 for other items.</summary>
    int CityId => prefabType == PrefabType.Cell && loadParams is [_, { } id, ..] ? Convert.ToInt32(id) : 0;

    /// <summary>Gives the item a child, unless it has one or is hidden.</summary>
    public void Load()
    {
        if (isLoad || !isNeedLoadChild || go == null)
            return;
        if (BigMapPrefabPool.Instance.GetGameObject(prefabType, prefab, CityId) is not { } child)
            return;
        childGo = child;
        Hang(child, go.Transform, Vector3.Zero);
        loadGoFunc?.Invoke(this);
        Tell(loadOverLuaFunc, child);
    }

    public void DisposeChild()
    {
        if (childGo is null)
            return;
        BigMapPrefabPool.Park(prefabType, childGo, CityId);
        childGo = null;
    }

    /// <summary>Gives the child back. The holder stays in the scene, but is no longer this item's.</summary>
    public void Dispose()
    {
        // clear the texture only while loaded: a picture that went back to the pool may belong to another item by now
        if (isLoad && param is RawImage picture)
            picture.Texture = null;
        DisposeChild();
        isNeedLoadChild = true;
        param = null;
        go = null;
    }

    /// <summary>Shows or hides the item. A shown item gets its child at once, wherever it is.</summary>
    public void SetActive(bool on)
    {
        if (go == null)
            return;
        isNeedLoadChild = on;
        go.SetActive(on);
        Load();
    }

    /// <summary>Sets the holder's position relative to its parent.</summary>
    public void SetPos(Vector3 pos)
    {
        if (go == null)
            return;
        go.Transform.LocalPosition = pos;
        moved?.Invoke();
    }

    /// <summary>Returns the holder's position in the world.</summary>
    public Vector3 GetPos() => go != null ? go.Transform.Position : default;

    internal void Create(Transform? parent, Vector3 pos)
    {
        go = GameObject.NewElement("Item");
        Hang(go, parent, pos);
    }

    /// <summary>Calls a script function with the object and, if the item's record has one, the record's table.</summary>
    internal void Tell(LuaFunctionRef? script, GameObject? about)
    {
        if (config?.luaTable is { } table)
            script.Report(about, table);
        else
            script.Report(about);
    }

    void Hang(GameObject made, Transform? parent, Vector3 pos)
    {
        made.Transform.SetParent(parent, false);
        made.Transform.LocalScale = Vector3.One;
        made.Transform.LocalPosition = pos;
        if (isShowName)
            made.Name = name;
    }
}
