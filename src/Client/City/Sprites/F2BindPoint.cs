/// <summary>
/// The points and parts of a building or machine made of sprites: where it is hit and shoots from, its parts by name, and their sorting
/// orders. Sits on the model's root.
/// </summary>
[LuaVisible]
public class F2BindPoint : Component
{
    /// <summary>The table of sorting orders, a line for each part: "shadow,s,50" is a fixed order, "main,r,2" adds to the unit's.</summary>
    [Authored]
    public TextAsset? orderConfig;

    [Authored]
    public Sprite?[] flagSprites = [];

    [Authored]
    public F2BuildingScriptable? transScrObjs;

    // found below the child "points"; null without one
    public Transform? point_top;
    public Transform[]? point_hits;
    public Transform[]? point_attacks;

    public Dictionary<string, OrderConfig>? _orderDic;

    /// <summary>Whether <see cref="transScrObjs"/> has been read into <see cref="transDic"/> and <see cref="sprDic"/>.</summary>
    public bool isChecked;
    public Dictionary<string, Transform?> transDic = [];
    public Dictionary<string, SpriteRenderer?> sprDic = [];

    /// <summary>The sorting orders by part name; null without an <see cref="orderConfig"/>.</summary>
    public Dictionary<string, OrderConfig>? orderDic => _orderDic ??= orderConfig != null ? ReadOrders(orderConfig) : null;

    public Transform? getTop() => point_top;

    public Transform[]? getHits() => point_hits;

    public Transform[]? getAttacks() => point_attacks;

    /// <summary>The world position of the object at that path; the unit's own when there is none.</summary>
    public Vector3 getBindPosition(string name) => (Transform.Find(name) ?? Transform).Position;

    /// <summary>The world positions of the children of the object at that path; the unit's own alone when there is none.</summary>
    public Vector3[] getBindPositions(string name) => Array.ConvertAll(ChildrenOrSelf(Transform.Find(name)), point => point.Position);

    /// <summary>Returns a part of the name table, or else the object at that path.</summary>
    public Transform? Find(string name)
    {
        ReadNameTable();
        var known = transDic.GetValueOrDefault(name);
        return known != null ? known : Transform.Find(name);
    }

    /// <summary>Returns the renderer of a part in the name table; paths are not searched.</summary>
    public SpriteRenderer? GetSpriteRenderer(string name)
    {
        ReadNameTable();
        return sprDic.GetValueOrDefault(name);
    }

    /// <summary>Sorts the children and their children. Effects beside or below a part follow that part.</summary>
    public void SetOrders(int baseOrder)
    {
        if (orderConfig == null)
            return;
        for (int i = 0; i < Transform.ChildCount; i++)
        {
            var part = Transform.GetChild(i);
            var renderer = part.GameObject.GetComponent<Renderer>();
            if (SetOrder(renderer, baseOrder))
                Follow(part, renderer);
            for (int j = 0; j < part.ChildCount; j++)
            {
                SetOrder(part.GetChild(j).GameObject.GetComponent<Renderer>(), baseOrder);
                Follow(part.GetChild(j), renderer);
            }
        }
    }

    protected override void OnEnabled()
    {
        if (Transform.Find("points") is not { } points)
            return;
        point_top = points.Find("top");
        point_hits = ChildrenOrSelf(points.Find("hit"));
        point_attacks = ChildrenOrSelf(points.Find("attack"));
    }

    /// <summary>Applies a renderer's line of the order table. Returns false when there is no renderer or no line for it.</summary>
    bool SetOrder(Renderer? renderer, int baseOrder)
    {
        if (renderer == null || !orderDic!.TryGetValue(renderer.Name, out var order))
            return false;
        renderer.SortingOrder = order.stable ? order.value : order.value + baseOrder;
        return true;
    }

    static void Follow(Transform follower, Renderer? leader)
    {
        if (leader == null || follower.GameObject.GetComponent<UIDepth>() is not { } depth)
            return;
        depth.order = leader.SortingOrder;
        depth.setorder();
    }

    Transform[] ChildrenOrSelf(Transform? parent) =>
        parent == null ? [Transform] : [.. Enumerable.Range(0, parent.ChildCount).Select(parent.GetChild)];

    void ReadNameTable()
    {
        if (isChecked || transScrObjs == null)
            return;
        isChecked = true;
        foreach (var (i, name) in transScrObjs.nameList.Index())
        {
            transDic[name] = transScrObjs.transList.ElementAtOrDefault(i);
            sprDic[name] = transScrObjs.sprList.ElementAtOrDefault(i);
        }
    }

    static Dictionary<string, OrderConfig> ReadOrders(TextAsset table)
    {
        var orders = new Dictionary<string, OrderConfig>();
        foreach (string line in table.Text.Split('\n'))
        {
            if (line.Split(',') is not [var name, var kind, var number, ..])
                continue;
            if (int.TryParse(number, out int value))
                orders[name] = new OrderConfig { stable = kind == "s", value = value };
            else
                LoggerHelper.Error($"order table {table.Name}: \"{line.Trim()}\" does not end in a whole number");
        }
        return orders;
    }
}
