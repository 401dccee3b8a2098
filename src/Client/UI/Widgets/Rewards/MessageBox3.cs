/// <summary>
/// Reward icons that fly to a point, such as the resource bar. The component lies in a panel, and the icons hang on its object.
/// </summary>
[LuaVisible("MessageBox3")]
public sealed class MessageBox3 : Component
{
    static readonly RewardPool<ItemMove> pool = new("itemmove/ItemMove", item => item.IsEnd);

    /// <summary>A root that scripts may set; the service does not read it.</summary>
    public static Transform? gridRoot;

    /// <summary>The component that started last, of those whose panels are left.</summary>
    public static MessageBox3? instance
    {
        get => field is { IsStaying: true } ? field : pool.root?.GameObject.GetComponent<MessageBox3>();
        set;
    }

    [Authored, LuaHidden]
    public Canvas? canvas;

    /// <summary>Hides all icons; their flights go on unseen.</summary>
    public static void Init() => pool.HideAll();

    [LuaHidden]
    public static void Destroy() => pool.DestroyAll();

    /// <summary>Returns the number of icons that are in flight or waiting for their turn.</summary>
    public static int GetCacheNumByActive() => pool.BusyCount;

    /// <summary>
    /// Shows an icon that flies in a curve from (posX, posY) to the world point; icons shown together leave t seconds apart.
    /// </summary>
    public static void ShowItemMove(string quality, string icon, Vector3 vec, int num, int posX, int posY, float t)
    {
        if (Prepare() is { } item)
            item.Run(item.Show(quality, icon, pool.root!.GameObject, pool.order, vec, num, posX, posY, t));
    }

    /// <summary>Shows an icon that waits t seconds at (posX, posY), then shrinks away on a straight line to the world point.</summary>
    public static void ShowItemMoveGrid(string quality, string icon, Vector3 vec, int num, float t, int posX, int posY)
    {
        if (Prepare() is { } item)
            item.Run(item.ShowGrid(quality, icon, pool.root!.GameObject, pool.order, vec, num, t, posX, posY, pool.root));
    }

    /// <summary>Does nothing; kept because scripts call it.</summary>
    public static void ShowGrid(bool show) { }

    /// <summary>Takes an icon, which counts as busy from now on.</summary>
    [LuaHidden]
    public static ItemMove? Itemmove(Transform? root)
    {
        var item = pool.Take(root);
        item?.IsEnd = false;
        return item;
    }

    internal static void Reset()
    {
        pool.Reset();
        gridRoot = null;
        instance = null;
    }

    protected override void OnStart()
    {
        pool.AddHost(Transform);
        instance = this;
    }

    /// <summary>Takes an icon and shows it behind the icons that leave before it.</summary>
    static ItemMove? Prepare()
    {
        var item = Itemmove(pool.root);
        item?.GameObject.SetActive(true);
        item?.Transform.SetAsFirstSibling();
        return item;
    }
}
