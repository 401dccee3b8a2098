/// <summary>
/// Short coloured texts that rise from a point: gains and losses. The component lies in a panel, and the texts hang on its object.
/// </summary>
[LuaVisible("MessageBox2")]
public partial class MessageBox2 : Component
{
    const int GAIN = 21;
    const int LOSS = 22;

    /// <summary>A pop with an index above 0 appears later and lower on the screen.</summary>
    static readonly RewardPool<LableUIPop> pool = new("common/LableUIPop", pop => !pop.GameObject.ActiveSelf);

    /// <summary>Hides all pops.</summary>
    public static void Init() => pool.HideAll();

    [LuaHidden]
    public static void Destroy() => pool.DestroyAll();

    public static void ShowUIPop(string str, GameObject target) => ShowUIPop(str, target, true);

    public static void ShowUIPop(string str, GameObject target, bool isAdd) =>
        pool.Take()?.Show(str, target, ColorOf(isAdd ? GAIN : LOSS), pool.index);

    public static void ShowUIPop2(string str, bool isAdd) =>
        pool.Take()?.Show1(str, pool.root!.GameObject, ColorOf(isAdd ? GAIN : LOSS), pool.index, 100, 170);

    /// <summary>Shows a pop at (posX, x), and moves the starting point of all pops there too.</summary>
    public static void ShowUIPopNew(string str, int id, int x, int y, int posX)
    {
        if (pool.Take() is not { } pop)
            return;
        var root = pool.root!;
        root.Position = new Vector3(posX, x, 0);
        pop.Show1(str, root.GameObject, ColorOf(id), pool.index, x, y);
    }

    internal static void Reset() => pool.Reset();

    protected override void OnStart() => pool.AddHost(Transform);

    static Color ColorOf(int row)
    {
        string hex = ConfigAsset.Instance.GetById<ColorTableConfig>(row)?.color ?? "";
        return hex == "" ? default : CommonUtil.HexToColor(hex);
    }
}
