using System.Globalization;
using kq.res;
using uiext;

/// <summary>
/// A tap game inside a panel, on its play area: hearts and bombs come up on a fixed beat and go after a while. Hearts in a row count as a
/// combo, and a bomb ends it. The game runs without scripts and reports nothing.
/// </summary>
public partial class LittleGame : Component
{
    const float PopScale = 1.2f;
    const float PopSeconds = 0.1f;

    [Authored]
    public GameObject? itemModel;

    /// <summary>Shows the combo.</summary>
    [Authored]
    public GameObject? popObj;

    /// <summary>The digits of the combo, from the left.</summary>
    [Authored]
    public Image[] scoreItems = [];

    /// <summary>Milliseconds between two items.</summary>
    [Authored]
    public int bornTime = 300;

    /// <summary>Seconds that an untapped item stays.</summary>
    [Authored]
    public float dieTime = 3;

    /// <summary>Seconds that an item stays after its tap.</summary>
    [Authored]
    public float clickTime = 1;

    /// <summary>The chance of a bomb, in percent.</summary>
    [Authored]
    public int boomWeight = 20;

    /// <summary>The amount by which the play area is narrower and lower than the screen.</summary>
    [Authored]
    public int screenBianJie = 25;

    /// <summary>Seconds between two looks for expired items.</summary>
    [Authored]
    public float timeinterval = 0.2f;

    /// <summary>Hearts tapped in a row.</summary>
    public int curClickTimes;

    /// <summary>The items that are up, by id.</summary>
    public readonly Dictionary<int, ItemInfo> allItems = [];

    readonly Stack<ItemInfo> allHeartPools = [];
    readonly Stack<ItemInfo> allBoomPools = [];
    int itemId;
    int screenWidth;
    int screenHeight;
    float curTime;

    protected override void OnStart()
    {
        popObj?.SetActive(false);
        screenWidth = UGUIUtil.getScreenWidth() - screenBianJie;
        screenHeight = UGUIUtil.getScreenHeight() - screenBianJie;
        TimerManager2.AddTimer(0, bornTime, Spawn);
    }

    protected override void OnUpdate()
    {
        curTime += Time.Delta;
        if (curTime <= timeinterval)
            return;
        curTime = 0;
        foreach (var item in allItems.Values.Where(HasExpired).ToArray())
        {
            allItems.Remove(item.id);
            item.clickObj.SetActive(false);
            PoolOf(item.isBoom).Push(item);
        }
    }

    protected override void OnDestroyed() => TimerManager2.DelTimer(Spawn);

    Stack<ItemInfo> PoolOf(bool isBoom) => isBoom ? allBoomPools : allHeartPools;

    bool HasExpired(ItemInfo item) =>
        item.IsTapped ? Time.UnscaledNow - item.clcikTime > clickTime : Time.UnscaledNow - item.bornTime > dieTime;

    void Spawn()
    {
        if (itemModel == null)
        {
            LoggerHelper.Error($"{nameof(LittleGame)} of {Name} has no {nameof(itemModel)}");
            TimerManager2.DelTimer(Spawn);
            return;
        }
        // nothing expires while the panel is hidden, so items would pile up
        if (!IsActive)
            return;
        bool isBoom = Rng.Range(0, 100) < boomWeight;
        var item = PoolOf(isBoom).TryPop(out var used) ? used : NewItem(itemModel, isBoom);
        item.bornTime = Time.UnscaledNow;
        item.clcikTime = 0;
        item.clickObj.SetActive(true);
        item.TakesTaps(true);
        item.ShowEffect();
        item.clickObj.Transform.LocalPosition = new Vector3(AnywhereAlong(screenWidth), AnywhereAlong(screenHeight), 0);
        item.listener.onClick = _ => OnTap(item);
        allItems[item.id] = item;

        static int AnywhereAlong(int length) => Rng.Range(0, length) - length / 2;
    }

    ItemInfo NewItem(GameObject template, bool isBoom)
    {
        var copy = GameObject.Instantiate(template, Transform);
        copy.Transform.LocalScale = Vector3.One;
        var item = new ItemInfo
        {
            id = ++itemId,
            isBoom = isBoom,
            clickObj = copy,
            listener = copy.GetOrAdd<ClickListener>(),
        };
        LoadEffect(item, burst: false);
        return item;
    }

    void OnTap(ItemInfo item)
    {
        if (item.isBoom)
            EndCombo();
        else
            ExtendCombo();
        item.listener.onClick = null;
        item.TakesTaps(false); // while it bursts, the taps go to the hearts below it
        item.clcikTime = Time.UnscaledNow;
        item.ShowEffect();
        if (item.eObj2 == null)
            LoadEffect(item, burst: true);
    }

    void EndCombo()
    {
        if (curClickTimes >= 2)
            popObj?.SetActive(false);
        curClickTimes = 0;
    }

    /// <summary>Counts a heart and shows the combo. The first heart begins the combo and is not counted in the number shown.</summary>
    void ExtendCombo()
    {
        int combo = curClickTimes++;
        if (combo == 0 || popObj == null)
            return;
        popObj.SetActive(true);
        string digits = combo.ToString(CultureInfo.InvariantCulture);
        foreach (var (place, image) in scoreItems.Index())
        {
            image.GameObject.SetActive(place < digits.Length);
            if (place < digits.Length)
                SpritePool.instance.SetSprite("peakui", "DFDJ_dfdj" + digits[place], image);
        }
        var pop = popObj.Transform;
        Tween.KillAll(pop);
        pop.LocalScale = Vector3.One;
        Tween.Scale(pop, new Vector3(PopScale, PopScale, 1), PopSeconds).OnComplete(() => Tween.Scale(pop, Vector3.One, PopSeconds));
    }

    void LoadEffect(ItemInfo item, bool burst)
    {
        string name = (item.isBoom ? "e_ui_zhadan" : "e_ui_aixin") + (burst ? "_bao" : "");
        AssetLoader2.Instance?.LoadAsset($"effect/{name}.vaskel", name, typeof(GameObject), (look, _) => OnEffect(item, burst, look));
    }

    void OnEffect(ItemInfo item, bool burst, EngineObject? look)
    {
        ref var effect = ref burst ? ref item.eObj2 : ref item.eObj;
        if (item.clickObj == null || effect != null || look is not GameObject template)
            return;
        effect = GameObject.Instantiate(template);
        effect.Transform.AttachTo(item.clickObj.Transform);
        if (GetComponentInParent<Canvas>() is { } canvas)
            GameObjectUtil.ChangeObjSorting(effect, canvas.SortingOrder + 1, canvas.SortingLayer);
        item.ShowEffect();
    }
}
