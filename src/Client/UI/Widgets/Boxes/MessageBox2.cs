/// <summary>
/// Short coloured texts that rise from a point: gains and losses. The component lies in a panel, and the texts hang on its object.
/// </summary>
[LuaVisible("MessageBox2")]
public partial class MessageBox2 : Component
{
    const int GAIN = 21;
    const int LOSS = 22;

    static readonly List<LableUIPop> pools = [];
    static readonly ServiceRoots roots = new();

    /// <summary>The pool index of the pop last taken. A pop with an index above 0 appears later and lower on the screen.</summary>
    static int order;

    /// <summary>Hides all pops.</summary>
    public static void Init()
    {
        DropLost();
        foreach (var pop in pools)
            pop.GameObject.SetActive(false);
    }

    [LuaHidden]
    public static void Destroy()
    {
        for (int i = pools.Count - 1; i >= 0; i--)
            Destroy(pools[i]?.GameObject);
        pools.Clear();
    }

    public static void ShowUIPop(string str, GameObject target) => ShowUIPop(str, target, true);

    public static void ShowUIPop(string str, GameObject target, bool isAdd) =>
        FetchOne()?.Show(str, target, ColorOf(isAdd ? GAIN : LOSS), order);

    public static void ShowUIPop2(string str, bool isAdd) =>
        FetchOne()?.Show1(str, roots.Current!.GameObject, ColorOf(isAdd ? GAIN : LOSS), order, 100, 170);

    /// <summary>Shows a pop at (posX, x), and moves the starting point of all pops there too.</summary>
    public static void ShowUIPopNew(string str, int id, int x, int y, int posX)
    {
        if (FetchOne() is not { } pop)
            return;
        var root = roots.Current!;
        root.Position = new Vector3(posX, x, 0);
        pop.Show1(str, root.GameObject, ColorOf(id), order, x, y);
    }

    protected override void OnStart() => roots.Add(Transform);

    /// <summary>Returns the first free pop, else a new one. Without an open panel that holds the component, logs an error and returns null.</summary>
    static LableUIPop? FetchOne()
    {
        if (roots.Current is not { } root)
        {
            LoggerHelper.Error("no open panel has the service that shows common/LableUIPop");
            return null;
        }
        DropLost();
        order = pools.FindIndex(pop => !pop.GameObject.ActiveSelf);
        if (order >= 0)
        {
            pools[order].Transform.SetParent(root, false);
            return pools[order];
        }
        var made = MessageBox.LoadNow<LableUIPop>("common/LableUIPop");
        made.Transform.SetParent(root, false);
        made.Transform.LocalScale = Vector3.One;
        made.Transform.LocalPosition = Vector3.Zero;
        order = pools.Count;
        pools.Add(made);
        return made;
    }

    /// <summary>Forgets the pops that were destroyed with the panel that they hung on.</summary>
    static void DropLost() => pools.RemoveAll(pop => !pop.IsStaying);

    static Color ColorOf(int row)
    {
        string hex = ConfigAsset.Instance.GetById<ColorTableConfig>(row)?.color ?? "";
        return hex == "" ? default : CommonUtil.HexToColor(hex);
    }
}
