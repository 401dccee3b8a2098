/// <summary>Short coloured texts that rise from a point: gains and losses. The component lies in a panel, whose object they hang on.</summary>
[LuaVisible("MessageBox2")]
public partial class MessageBox2 : Component
{
    const int GAIN = 21,
        LOSS = 22;

    static readonly List<LableUIPop> pools = [];
    static Transform? root;

    /// <summary>Place in the pool of the pop last taken: those above 0 come later and lower.</summary>
    static int order;

    /// <summary>Hides all.</summary>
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
        fetchOne().Show(str, target, ColorOf(isAdd ? GAIN : LOSS), order);

    public static void ShowUIPop2(string str, bool isAdd) =>
        fetchOne().Show1(str, root!.GameObject, ColorOf(isAdd ? GAIN : LOSS), order, 100, 170);

    /// <summary>Moves the common starting point too.</summary>
    public static void ShowUIPopNew(string str, int id, int x, int y, int posX)
    {
        var pop = fetchOne();
        root!.Position = new Vector3(posX, x, 0);
        pop.Show1(str, root.GameObject, ColorOf(id), order, x, y);
    }

    protected override void OnStart() => root = Transform;

    /// <summary>The first that is free, else a new one.</summary>
    static LableUIPop fetchOne()
    {
        DropLost();
        order = pools.FindIndex(pop => !pop.GameObject.ActiveSelf);
        if (order >= 0)
            return pools[order];
        var made = MessageBox.LoadNow<LableUIPop>("common/LableUIPop");
        made.Transform.SetParent(root, false);
        made.Transform.LocalScale = Vector3.One;
        made.Transform.LocalPosition = Vector3.Zero;
        order = pools.Count;
        pools.Add(made);
        return made;
    }

    /// <summary>Pops die with the panel that they hang on.</summary>
    static void DropLost() => pools.RemoveAll(pop => pop == null);

    static Color ColorOf(int row)
    {
        string hex = ConfigAsset.Instance.GetById<ColorTableConfig>(row)?.color ?? "";
        return hex == "" ? default : CommonUtil.HexToColor(hex);
    }
}

/// <summary>One text of <see cref="MessageBox2"/>.</summary>
[Authored]
public partial class LableUIPop : Component
{
    public Text txt;

    /// <summary>Height between pops that are shown together.</summary>
    public int LineSpace = 35;

    public void Show(string str, GameObject target, Color c, int order)
    {
        Begin(str, target, c.WithAlpha(0.1f));
        float y = Transform.LocalPosition.Y - order * LineSpace;
        Transform.LocalPosition = Transform.LocalPosition with { Y = y };
        Steps(order)
            .Append(Tween.MoveLocalY(Transform, y + 150, 0.5f))
            .Join(Tween.Color(txt, c.WithAlpha(1), 0.5f))
            .Wait(0.5f)
            .Append(Tween.MoveLocalY(Transform, y + 210, 0.5f))
            .Join(Tween.Color(txt, c.WithAlpha(0.1f), 0.5f))
            .Call(showend);
    }

    /// <summary>Rises to the height x, waits, and goes on to y.</summary>
    public void Show1(string str, GameObject target, Color c, int order, int x, int y)
    {
        Begin(str, target, c);
        int d = order * LineSpace;
        Transform.LocalPosition = Transform.Position - new Vector3(d, d, 0);
        Steps(order).Append(Tween.MoveLocalY(Transform, x, 0.5f)).Wait(0.5f).Append(Tween.MoveLocalY(Transform, y, 0.5f)).Call(showend);
    }

    /// <summary>Free again.</summary>
    public void showend() => GameObject.SetActive(false);

    public void ShowEnd() => Destroy(GameObject);

    void Begin(string str, GameObject target, Color c)
    {
        Tween.KillAll(this); // of a pop that was hidden on its way
        GameObject.SetActive(true);
        Transform.Position = target.Transform.Position;
        txt.text = str;
        txt.Color = c;
    }

    TweenSequence Steps(int order)
    {
        var steps = Tween.Sequence();
        steps.Handle.Owner(this);
        return order > 0 ? steps.Wait(order * 0.2f) : steps;
    }
}
