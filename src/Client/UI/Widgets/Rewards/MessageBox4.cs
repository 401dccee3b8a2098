/// <summary>
/// Banners that name a gained item and drift away, one after another. The component lies in a panel, and the banners hang on its object.
/// </summary>
[LuaVisible("MessageBox4")]
public sealed class MessageBox4 : Component
{
    static readonly RewardPool<ItemUIPop> pool = new("itemmove/ItemUIPop", pop => !pop.GameObject.ActiveSelf);

    /// <summary>Hides all banners, which frees them.</summary>
    public static void Init() => pool.HideAll();

    [LuaHidden]
    public static void Destroy() => pool.DestroyAll();

    /// <summary>Returns the number of banners that are shown or waiting for their turn.</summary>
    public static int GetCacheNumByActive() => pool.BusyCount;

    /// <param name="y">The local height to which the banner rises.</param>
    /// <param name="tp">The kind of gain, which tells the icon's atlas.</param>
    public static void ShowItemPop(string str, int y, int tp, string icon, string quality)
    {
        if (ItemPop() is not { } pop)
            return;
        pop.GameObject.SetActive(true);
        pop.Run(pop.Show(str, CommonUtil.HexToColor("FBB447"), pool.root!.GameObject, pool.order, y, tp, icon, quality));
    }

    [LuaHidden]
    public static ItemUIPop? ItemPop() => pool.Take();

    internal static void Reset() => pool.Reset();

    protected override void OnStart() => pool.AddHost(Transform);
}
